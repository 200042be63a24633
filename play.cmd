@echo off
rem Opens the game. Options: play --help
cd /d "%~dp0"
where dotnet >nul 2>nul || (echo The .NET SDK 10 is missing. Install it from https://dotnet.microsoft.com/download and try again.& exit /b 1)
dotnet build src\Desktop -c Release -nologo -v quiet -clp:ErrorsOnly || exit /b 1
dotnet artifacts\bin\Desktop\release\Desktop.dll %*
