@echo off
rem Opens the game, and builds it first if its sources have changed. Options: play --help
setlocal
rem A window that was open before the SDK was installed doesn't know where it is.
set "PATH=%PATH%;%ProgramFiles%\dotnet"
set "program=%~dp0artifacts\publish\Desktop\release\Desktop.dll"
set "built=artifacts\publish\built"
pushd "%~dp0"
if exist %built% powershell -NoProfile -Command "$t = (gi %built%).LastWriteTime; exit [int][bool](@(gci src -r) + @(gi src, Directory.*, global.json) | ? LastWriteTime -gt $t)" && goto run

call tools\prepare.cmd || goto failed
if exist "%program%" (echo The sources have changed; building the game again ...) else (
    echo Building the game for its first start. It downloads up to 240 MB, and then takes a minute ...
)
rem The mark bears the time of the beginning, so that what is changed meanwhile is built the next time.
if not exist artifacts\publish md artifacts\publish
type nul >%built%.new
rem Compiled ahead of time, the first picture comes sooner. Warnings are for those who change the game, not for players.
dotnet publish src\Desktop --use-current-runtime --no-self-contained -p:PublishReadyToRun=true -p:TreatWarningsAsErrors=false -nologo -v quiet -clp:ErrorsOnly || goto failed
move /y %built%.new %built% >nul

:run
popd
dotnet "%program%" %*
exit /b %errorlevel%

:failed
rem After a double click, the message would vanish together with the window.
pause
exit /b 1
