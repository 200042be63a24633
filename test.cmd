@echo off
rem Builds everything, then runs all tests and the scripts under tests\Driver\Scripts, whose pictures stay in artifacts\pictures.
rem test NAME... runs only the test projects, test classes and scripts with one of these in their names, and always the content's
rem tests. It builds only what these need.
rem test --long plays whole careers, hours of wandering and every purchase instead.
rem test --looks takes all pictures wide, in Turkish, and in a window that is resized again and again.
setlocal
set "PATH=%PATH%;%ProgramFiles%\dotnet"
cd /d "%~dp0"
call tools\prepare.cmd || goto failed
dotnet build tests\Runner -c Release -nologo -v quiet -clp:ErrorsOnly || (echo failed: build& echo 0 passed, 1 failed& goto failed)
dotnet artifacts\bin\Runner\release\Runner.dll %*
exit /b %errorlevel%

:failed
exit /b 1
