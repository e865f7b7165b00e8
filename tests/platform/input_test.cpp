#include "platform/os_desktop.h"
#include "platform/os_events.h"

#include <SDL.h>
#include <gtest/gtest.h>

using namespace platform;

namespace {

std::string Show(const Event& event)
{
    if (const auto* key = std::get_if<KeyPressed>(&event))
        return "key " + std::to_string(key->ScanCode) + "+" + std::to_string(key->Modifiers) + " ";
    if (const auto* text = std::get_if<TextTyped>(&event))
        return "text " + std::to_string(text->Character) + " ";
    if (const auto* press = std::get_if<MousePressed>(&event))
        return press->Double ? "double " : "press ";
    if (std::holds_alternative<MouseReleased>(event))
        return "release ";
    return "";
}

std::string Everything()
{
    std::string all;
    while (const auto event = NextEvent())
        all += Show(*event);
    return all;
}

TEST(InputTest, KeysGiveScanCodesAndControlCharacters)
{
    ASSERT_EQ(SDL_Init(SDL_INIT_VIDEO), 0);
    const struct {
        SDL_Scancode code;
        SDL_Keycode sym;
        unsigned held;
        const char* events;
    } cases[] = {
        {SDL_SCANCODE_Q, 'q', 0, "key 16+0 "},
        {SDL_SCANCODE_C, 'c', KMOD_RCTRL, "key 46+2 text 3 "},
        {SDL_SCANCODE_X, 'x', KMOD_LALT, "key 45+4 "},
        {SDL_SCANCODE_KP_ENTER, SDLK_KP_ENTER, KMOD_NUM, "key 156+0 text 13 "},
        {SDL_SCANCODE_RETURN, SDLK_RETURN, KMOD_CTRL, "key 28+2 "},
        {SDL_SCANCODE_F12, SDLK_F12, KMOD_SHIFT, "key 88+1 "},
        {SDL_SCANCODE_KP_7, SDLK_KP_7, KMOD_NUM, "key 71+0 "},
        {SDL_SCANCODE_KP_7, SDLK_KP_7, 0, "key 199+0 "},
        {SDL_SCANCODE_RALT, SDLK_RALT, 0, "key 184+0 "},
        {SDL_SCANCODE_MUTE, SDLK_MUTE, 0, ""},
    };
    Everything();
    for (const auto& [code, sym, held, events] : cases) {
        SDL_Event event{};
        event.key.type = SDL_KEYDOWN;
        event.key.keysym = {code, sym, uint16_t(held), 0};
        SDL_PushEvent(&event);
        EXPECT_EQ(Everything(), events) << code;
    }
}

TEST(InputTest, TextArrivesInTheProgramsCodePage)
{
    ASSERT_EQ(SDL_Init(SDL_INIT_VIDEO), 0);
    Everything();
    SDL_Event event{};
    event.type = SDL_TEXTINPUT;
    SDL_strlcpy(event.text.text, "a\u00E9\u20AC\u4E00", sizeof event.text.text);
    SDL_PushEvent(&event);
    EXPECT_EQ(Everything(), "text 97 text 233 text 128 text 63 ");

    SetClipboard("\xE9 costs \x80 5");
    char* const utf8 = SDL_GetClipboardText();
    EXPECT_STREQ(utf8, "\u00E9 costs \u20AC 5");
    SDL_free(utf8);
    EXPECT_EQ(GetClipboard(), "\xE9 costs \x80 5");
}

TEST(InputTest, AltMakesCommandsAndAltGrCharacters)
{
    ASSERT_EQ(SDL_Init(SDL_INIT_VIDEO), 0);
    const struct {
        SDL_Keymod held;
        const char *text, *events;
    } cases[] = {
        {KMOD_LALT, "n", "key 49+4 "},
        {KMOD_RALT, "n", "key 49+4 "}, // a keyboard without AltGr
        {KMOD_RALT, "\u00F1", "text 241 "},
        {KMOD_NONE, "n", "key 49+0 text 110 "},
    };
    Everything();
    for (const auto& [held, text, events] : cases) {
        SDL_Event key{}, typed{};
        key.type = SDL_KEYDOWN;
        key.key.keysym = {SDL_SCANCODE_N, 'n', uint16_t(held), 0};
        typed.type = SDL_TEXTINPUT;
        SDL_strlcpy(typed.text.text, text, sizeof typed.text.text);
        SDL_PushEvent(&key);
        SDL_PushEvent(&typed);
        EXPECT_EQ(Everything(), events) << held << text;
    }
}

TEST(InputTest, EverySecondPressIsADoubleClick)
{
    ASSERT_EQ(SDL_Init(SDL_INIT_VIDEO), 0);
    Everything();
    for (uint8_t clicks = 1; clicks <= 3; ++clicks) {
        for (const uint32_t type : {SDL_MOUSEBUTTONDOWN, SDL_MOUSEBUTTONUP}) {
            SDL_Event event{};
            event.button.type = type;
            event.button.button = SDL_BUTTON_LEFT;
            event.button.clicks = clicks;
            SDL_PushEvent(&event);
        }
    }
    EXPECT_EQ(Everything(), "press release double release press release ");
}

} // namespace
