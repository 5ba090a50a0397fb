@echo off
rem Plays Streetlore on Windows: a double click builds the game when something has changed, and opens its window.
dotnet --version >nul 2>nul
if %errorlevel% neq 0 (echo Streetlore needs the .NET 10 SDK: https://dot.net & pause & exit /b 1)
echo Streetlore is on its way. The first time, this takes a minute or two.
dotnet build "%~dp0src\Desktop" -c Release -v q -nologo
if %errorlevel% neq 0 (pause & exit /b 1)
rem By itself the game looks for .NET only where that usually lies.
for %%i in (dotnet.exe) do if not defined DOTNET_ROOT if exist "%%~dp$PATH:ihost\fxr" set "DOTNET_ROOT=%%~dp$PATH:i"
rem It goes on without this window, which can close.
start "" "%~dp0src\Desktop\bin\Release\net10.0\Streetlore.exe" %*
