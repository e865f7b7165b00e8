#include "base/keyboard.h"

#include "base/process.h"

#include <algorithm>
#include <deque>
#include <string_view>

using namespace std::string_view_literals;

bool KeyState[256];

namespace {

// Characters by scan code, up to Caps Lock.
constexpr std::string_view ASCIIMap = "\0\x1B"
                                      "1234567890-=\b\t"
                                      "qwertyuiop[]\n\0"
                                      "asdfghjkl;'`\0"
                                      "\\zxcvbnm,./\0\0\0 \0"sv;
constexpr std::string_view ShiftedMap = "\0\x1B"
                                        "!@#$%^&*()_+\b\t"
                                        "QWERTYUIOP{}\n\0"
                                        "ASDFGHJKL:\"~\0"
                                        "|ZXCVBNM<>?\0\0\0 \0"sv;
static_assert(ASCIIMap.size() == 0x3B && ShiftedMap.size() == 0x3B);

constexpr size_t most_waiting = 16;
std::deque<int> waiting; // scan codes of keys pressed

void KeyboardMessageHandler(const platform::Event& event)
{
    if (const auto* pressed = std::get_if<platform::KeyPressed>(&event)) {
        KeyState[pressed->ScanCode] = true;
        if (waiting.size() < most_waiting)
            waiting.push_back(pressed->ScanCode);
    } else if (const auto* released = std::get_if<platform::KeyReleased>(&event)) {
        KeyState[released->ScanCode] = false;
    } else if (const auto* activated = std::get_if<platform::Activated>(&event)) {
        ProgramNeedsToSleep = !activated->Active;
        std::ranges::fill(KeyState, false);
    }
}

} // namespace

int ScanCodeToExtendedKey(int scan_code)
{
    const bool shift = KeyState[0x2A] || KeyState[0x36];
    const int others = (KeyState[0x38] || KeyState[0xB8] ? AltDown : 0) +
                       (KeyState[0x1D] || KeyState[0x9D] ? CtrlDown : 0);
    if (scan_code >= 0 && scan_code < int(ASCIIMap.size()))
        if (const char character = (shift ? ShiftedMap : ASCIIMap)[size_t(scan_code)])
            return character + others;
    return scan_code + RawKey + (shift ? ShiftDown : 0) + others;
}

void InitKeyboardHandler()
{
    AddWindozeMessageHandler(KeyboardMessageHandler);
}

void CleanupKeyboardHandler()
{
    RemoveWindozeMessageHandler(KeyboardMessageHandler);
}

int GetKey()
{
    if (waiting.empty())
        return 0;
    const int scan_code = waiting.front();
    waiting.pop_front();
    return ScanCodeToExtendedKey(scan_code);
}
