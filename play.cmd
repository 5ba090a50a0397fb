@echo off
rem Plays Streetlore on Windows: a double click builds the game when something has changed, and opens its window.
setlocal
set "here=%~dp0"
set "game=%~dp0src\Desktop\bin\Release\net10.0"
powershell -NoProfile -Command "$ErrorActionPreference = 'Stop'; cd -LiteralPath $env:here; $built = (gi -LiteralPath $env:game\built, $env:game\Streetlore.exe)[0].LastWriteTime; $all = @(gi content, world, play.cmd, Directory.*) + @(gi src\*\* -Exclude bin, obj); if ($all + @($all | gci -Recurse) | ? LastWriteTime -gt $built | select -First 1) { exit 1 }" 2>nul
if %errorlevel% equ 0 goto play
dotnet --version >nul 2>nul
if %errorlevel% neq 0 (echo Streetlore needs the .NET 10 SDK: https://dot.net & pause & exit /b 1)
echo Building Streetlore. The first time, this takes a minute or two.
md "%game%" 2>nul
rem What changes during the build counts for the next time.
type nul >"%game%\built.next"
dotnet build "%~dp0src\Desktop" -c Release -v q -nologo
if %errorlevel% neq 0 (pause & exit /b 1)
move /y "%game%\built.next" "%game%\built" >nul
:play
rem By itself the game looks for .NET only where that usually lies.
for %%i in (dotnet.exe) do if not defined DOTNET_ROOT if exist "%%~dp$PATH:ihost\fxr" set "DOTNET_ROOT=%%~dp$PATH:i"
rem It goes on without this window, which can close.
start "" "%game%\Streetlore.exe" %*
