@echo off
rem Opens the game, and builds it first if its sources have changed. Options: play --help
setlocal
rem A window that was open before the SDK was installed doesn't know where it is.
set "PATH=%PATH%;%ProgramFiles%\dotnet"
set "program=%~dp0artifacts\publish\Desktop\release\Desktop.dll"
set "built=artifacts\publish\built"
pushd "%~dp0"
if not exist "%program%" goto build
call :asks_for_help %* && goto run
if exist %built% powershell -NoProfile -Command "$t = (gi %built%).LastWriteTime; exit [int][bool](@(gci src -r) + @(gi src, Directory.*, global.json) | ? LastWriteTime -gt $t)" && goto run

:build
call tools\prepare.cmd || goto failed
if exist "%program%" (echo The sources have changed; building the game again ...) else (
    echo Building the game for its first start. It downloads up to 240 MB, and then takes a minute ...
)
dotnet msbuild tools\play.proj -nologo -v quiet -clp:ErrorsOnly || goto failed

:run
popd
dotnet "%program%" %*
exit /b %errorlevel%

:failed
rem After a double click, the message would vanish together with the window.
pause
exit /b 1

:asks_for_help
if "%~1"=="" exit /b 1
if "%~1"=="--help" exit /b 0
if "%~1"=="-h" exit /b 0
shift
goto asks_for_help
