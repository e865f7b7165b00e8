#include "platform/os_desktop.h"

#include "platform/code_page.h"
#include "platform/video.h"

#include <SDL.h>
#include <spawn.h>
#include <unistd.h>

#include <cstdio>
#include <cstdlib>
#include <fstream>
#include <optional>
#include <string_view>

namespace platform {
namespace {

std::string SettingsPath()
{
    if (const char* path = std::getenv("VALDRIN_SETTINGS"))
        return path;
    if (const char* folder = std::getenv("XDG_CONFIG_HOME"))
        return std::string(folder) + "/valdrin/settings";
    const char* home = std::getenv("HOME");
    return std::string(home ? home : ".") + "/.config/valdrin/settings";
}

std::optional<std::string> FindSetting(const std::string& name)
{
    std::ifstream file(SettingsPath());
    for (std::string line; std::getline(file, line);)
        if (line.starts_with(name + "="))
            return line.substr(name.size() + 1);
    return {};
}

} // namespace

void ShowMessage(const char* title, const char* text)
{
    // While the message stands nobody takes events, so a signal ends the program by itself.
    ReleaseEndSignals();
    const char* messages = std::getenv("VALDRIN_MESSAGES");
    const bool plain = messages && messages == std::string_view("stderr");
    if (plain || StartVideo() ||
        SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_ERROR, title, text, nullptr) != 0)
        std::fprintf(stderr, "%s\n", text);
}

void SetClipboard(const std::string& text)
{
    SDL_SetClipboardText(ToUtf8(text).c_str());
}

std::string GetClipboard()
{
    char* text = SDL_GetClipboardText();
    std::string copy = FromUtf8(text ? text : "");
    SDL_free(text);
    return copy;
}

bool OpenPage(const std::string& address)
{
    return SDL_OpenURL(address.c_str()) == 0;
}

bool StartProgram(const std::string& path, const std::string& folder)
{
    posix_spawn_file_actions_t actions;
    if (posix_spawn_file_actions_init(&actions) != 0)
        return false;
    std::string name = path;
    char* const arguments[] = {name.data(), nullptr};
    const bool started =
        posix_spawn_file_actions_addchdir_np(&actions, folder.c_str()) == 0 &&
        posix_spawn(nullptr, path.c_str(), &actions, nullptr, arguments, environ) == 0;
    posix_spawn_file_actions_destroy(&actions);
    return started;
}

std::string ReadSetting(const std::string& name, const std::string& otherwise)
{
    return FindSetting(name).value_or(otherwise);
}

int ReadSetting(const std::string& name, int otherwise)
{
    const auto value = FindSetting(name);
    return value ? std::atoi(value->c_str()) : otherwise;
}

} // namespace platform
