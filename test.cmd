@echo off
rem Builds everything and runs all tests.
cd /d "%~dp0"
where dotnet >nul 2>nul || (echo The .NET SDK 10 is missing. Install it from https://dotnet.microsoft.com/download and try again.& exit /b 1)
dotnet build -c Release -nologo -v quiet -clp:ErrorsOnly || exit /b 1
dotnet test -c Release --no-build -nologo -v quiet
