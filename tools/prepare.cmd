@echo off
rem Called by play and test in their folder, where dotnet answers only if it has an SDK that global.json accepts.

rem .NET divides lists of files at semicolons, also in their names: whatever is built in such a folder never starts.
if not "%cd%"=="%cd:;=%" (echo The game can't run in a folder with a semicolon in its name. Rename it: "%cd%"& exit /b 1)

rem Without a fitting SDK it answers with a negative number, which "if errorlevel 1" would let pass.
dotnet --version >nul 2>nul
if %errorlevel%==0 exit /b 0
echo The .NET SDK 10 is missing. Install it from https://dotnet.microsoft.com/download and try again, in a new window.
exit /b 1
