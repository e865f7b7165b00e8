#include "gui/web_pages.h"

#include "base/files.h"
#include "base/log.h"
#include "base/text_edit.h"
#include "platform/os_desktop.h"

#include <filesystem>
#include <optional>

namespace {

// What the desktop is asked to open, or nothing.
std::optional<std::string> Openable(std::string address)
{
    StrReplC(address, '\\', '/');
    const std::string lower = LowerCase(address);
    for (const char* scheme : {"http:", "https:", "mailto:"})
        if (lower.starts_with(scheme))
            return address;
    constexpr std::string_view file = "file:";
    if (!lower.starts_with(file))
        return {};
    // With a slash in front it lies below the program's folder, too.
    const std::string page = address.substr(file.size() + lower.starts_with("file:/"));
    if (!IsSafeRelativePath(page))
        return {};
    // The desktop opens other files with whatever it chooses, and they may have been downloaded.
    if (!lower.ends_with(".htm") && !lower.ends_with(".html"))
        return {};
    const auto found = FindFile(page);
    std::error_code error;
    return found ? std::optional(std::filesystem::absolute(*found, error).string()) : std::nullopt;
}

} // namespace

void ShowURL(const std::string& address)
{
    const auto page = Openable(address);
    if (!page || !platform::OpenPage(*page))
        Log("Error opening page %s!!!", address.c_str());
}
