@echo off
rem Opens the game. Options: play --help
cd /d "%~dp0"
where dotnet >nul 2>nul || (echo The .NET SDK 10 is missing. Install it from https://dotnet.microsoft.com/download and try again.& exit /b 1)
rem Compiled ahead of time, the first picture comes sooner.
dotnet publish src\Desktop -c Release --use-current-runtime --no-self-contained -p:PublishReadyToRun=true -nologo -v quiet -clp:ErrorsOnly || exit /b 1
dotnet artifacts\publish\Desktop\release\Desktop.dll %*
