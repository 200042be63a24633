@echo off
rem Called by play and test in their folder, where dotnet answers only if it has an SDK that global.json accepts.
dotnet --version >nul 2>nul && exit /b 0
echo The .NET SDK 10 is missing. Install it from https://dotnet.microsoft.com/download and try again.
exit /b 1
