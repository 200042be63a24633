@echo off
rem Called by play and test in their folder, where dotnet answers only if it has an SDK that global.json accepts.

rem .NET divides lists of files at semicolons, also in their names, and takes the %%20 in one for a space.
for /f "delims=;%%" %%a in ("%cd%") do if not "%%a"=="%cd%" goto rename

rem Without a fitting SDK it answers with a negative number, which "if errorlevel 1" would let pass.
dotnet --version >nul 2>nul
if %errorlevel%==0 exit /b 0
echo The .NET SDK 10 is missing. Install it from https://dotnet.microsoft.com/download and try again, in a new window.
exit /b 1

:rename
echo The game can't be built in a folder with a semicolon or a %% in its name. Rename it: "%cd%"
exit /b 1
