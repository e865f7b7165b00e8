#include "platform/os_events.h"
#include "platform/os_window.h"
#include "temp_folder.h"

#include <SDL.h>
#include <gtest/gtest.h>

#include <cstdint>

using namespace platform;

namespace {

// SDL's driver without a screen stores each picture that it is to show.
struct WindowTest : testing::Test {
    const TempFolder folder;
    int frames = 0;

    WindowTest()
    {
        std::filesystem::current_path(folder.Path());
        setenv("SDL_VIDEO_DUMMY_SAVE_FRAMES", "1", 1);
        EXPECT_EQ(OpenWindow("Test", {0, 0, 4, 2}, {}), nullptr);
        while (NextEvent())
            ;
    }
    ~WindowTest() override { std::filesystem::current_path("/"); }

    // The next stored picture, with a line for each row; empty when there is none.
    std::string NextFrame()
    {
        char name[40];
        std::snprintf(name, sizeof name, "SDL_window1-%08d.bmp", ++frames);
        SDL_Surface* stored = SDL_LoadBMP(name);
        SDL_Surface* frame = SDL_ConvertSurfaceFormat(stored, SDL_PIXELFORMAT_XRGB8888, 0);
        std::string text;
        for (int y = 0; frame && y < frame->h; ++y, text += "\n") {
            const auto* row = static_cast<const char*>(frame->pixels) + y * frame->pitch;
            for (int x = 0; x < frame->w; ++x) {
                const uint32_t colour = reinterpret_cast<const uint32_t*>(row)[x] & 0xFFFFFF;
                text += colour > 0xFFFF ? "R" : colour > 0xFF ? "G" : colour ? "B" : ".";
            }
        }
        SDL_FreeSurface(stored);
        SDL_FreeSurface(frame);
        return text;
    }
};

TEST_F(WindowTest, ShowsTheAskedRectangleInEachFormat)
{
    const uint16_t in_565[] = {0xF800, 0x07E0, 0x001F, 0xF800, 0x07E0, 0x001F, 0xF800, 0x07E0};
    const uint16_t in_555[] = {0x7C00, 0x03E0, 0x001F, 0x7C00, 0x03E0, 0x001F, 0x7C00, 0x03E0};
    const uint32_t in_888[] = {0xFF0000, 0xFF00, 0xFF, 0xFF0000, 0xFF00, 0xFF, 0xFF0000, 0xFF00};
    Present({in_565, 8, {4, 2}, PixelFormat::Rgb565}, 1, 0, 2, 1);
    EXPECT_EQ(NextFrame(), ".GB.\n....\n");
    Present({in_555, 8, {4, 2}, PixelFormat::Rgb555}, -2, 1, 3, 9); // partly outside
    EXPECT_EQ(NextFrame(), ".GB.\nG...\n");
    Present({in_888, 16, {4, 2}, PixelFormat::Rgb32}, 0, 0, 4, 2);
    EXPECT_EQ(NextFrame(), "RGBR\nGBRG\n");
}

TEST_F(WindowTest, BringsThePictureBackWhenTheWindowIsUncovered)
{
    const uint32_t picture[] = {0xFF, 0xFF, 0, 0, 0, 0, 0xFF, 0xFF};
    Present({picture, 16, {4, 2}, PixelFormat::Rgb32}, 0, 0, 4, 2);
    EXPECT_EQ(NextFrame(), "BB..\n..BB\n");

    SDL_Event uncovered{};
    uncovered.window = {.type = SDL_WINDOWEVENT, .windowID = 1, .event = SDL_WINDOWEVENT_EXPOSED};
    SDL_PushEvent(&uncovered);
    const auto event = NextEvent();
    EXPECT_TRUE(event && std::holds_alternative<Exposed>(*event));
    EXPECT_EQ(NextFrame(), "BB..\n..BB\n");
}

} // namespace
