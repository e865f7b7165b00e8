#include "base/keyboard.h"
#include "base/process.h"

#include <gtest/gtest.h>

namespace {

constexpr int left_shift = 0x2A, right_ctrl = 0x9D;

TEST(KeyboardTest, KeysBecomeCharactersOrRawKeys)
{
    const struct {
        int scan_code, held, key;
    } cases[] = {
        {0x1C, 0, 10},
        {0x39, 0, ' '},
        {0x10, 0, 'q'},
        {0x28, 0, '\''},
        {0x35, left_shift, '?'},
        {0x10, left_shift, 'Q'},
        {0x10, right_ctrl, CtrlDown + 'q'},
        {0x3B, 0, RawKey + 0x3B},
        {0xC8, left_shift, RawKey + ShiftDown + 0xC8},
        {0, 0, RawKey},
    };
    for (const auto& [scan_code, held, key] : cases) {
        KeyState[held] = held != 0;
        EXPECT_EQ(ScanCodeToExtendedKey(scan_code), key) << scan_code;
        KeyState[held] = false;
    }
}

TEST(KeyboardTest, KeepsPressedKeysUntilAsked)
{
    InitKeyboardHandler();
    OurWindowProc(platform::KeyPressed{left_shift, 0});
    OurWindowProc(platform::KeyPressed{0x1E, 0});
    EXPECT_EQ(GetKey(), RawKey + ShiftDown + left_shift);
    EXPECT_EQ(GetKey(), 'A');
    EXPECT_EQ(GetKey(), 0);
    OurWindowProc(platform::KeyReleased{left_shift});
    EXPECT_FALSE(KeyState[left_shift]);
    CleanupKeyboardHandler();
    OurWindowProc(platform::KeyPressed{0x1E, 0});
    EXPECT_EQ(GetKey(), 0);
}

} // namespace
