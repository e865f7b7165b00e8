#pragma once

// The second program, autoorvo. It starts the client in the folder that the setting
// InstallationDirectory names, with its closing slash, and ends. Where there is no client, it
// starts `setup` from the running folder. It writes no file.
[[noreturn]] void RunLauncher(int count, char** arguments);
