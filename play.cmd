@echo off
rem Plays Streetlore on Windows: a double click builds the game when something has changed, and opens its window.
dotnet --version >nul 2>nul || (echo Streetlore needs the .NET 10 SDK: https://dot.net & pause & exit /b 1)
echo Streetlore is on its way. The first time, this takes a minute or two.
dotnet run -c Release -v q --project "%~dp0src\Desktop" -- %* || pause
