#include "gfx/textures.h"
#include "gfx/vga565_device.h"
#include "gfx/windowed_display.h"
#include "platform/os_window.h"

#include <SDL.h>
#include <benchmark/benchmark.h>

#include <cstdlib>
#include <cstring>

// A card on a page of 32 bits, beside what memory and SDL need for the same work.

namespace {

constexpr int card_width = 300, card_height = 428;
constexpr int x = 101, y = 100;

// The page, and on it a card whose corners are empty.
struct Scene {
    TextureMap* Card;

    Scene()
    {
        setenv("SDL_VIDEODRIVER", "dummy", 1);
        if (platform::OpenWindow("Benchmark", {0, 0, 1280, 800}, {}))
            std::abort();
        DeviceMakers[DisplayDevice::Software] = MakeDevice<VGA565Device>;
        InitDisplay(DisplayDevice::Software, 1280, 800);
        CurGfxDevice->ClearScreen(90, 110, 130);

        Card = CurGfxDevice->AllocateTexture(card_width, card_height);
        for (int row = 0; row < card_height; ++row)
            for (int column = 0; column < card_width; ++column) {
                const bool empty = (column < 20 || column >= card_width - 20) && row % 100 < 20;
                Pixels()[row * card_width + column] =
                    empty ? Format888::Key : 0xFF000000 | (row * column * 2654435761u >> 8);
            }
    }

    uint32_t* Pixels() const { return reinterpret_cast<uint32_t*>(Card->Pixels.data()); }
};

Scene& TheScene()
{
    static Scene scene;
    return scene;
}

void Memcpy(benchmark::State& state)
{
    const Scene& scene = TheScene();
    for (auto _ : state) {
        PixelRows<uint32_t> page = InvisibleBM.From<uint32_t>(x, y);
        for (int row = 0; row < card_height; ++row) {
            std::memcpy(page.First, scene.Pixels() + row * card_width, card_width * 4);
            page.First += page.Pitch;
        }
        benchmark::ClobberMemory();
    }
}
BENCHMARK(Memcpy);

void Copy(benchmark::State& state)
{
    const Scene& scene = TheScene();
    scene.Card->Attributes = 0;
    for (auto _ : state)
        CurGfxDevice->CopyTMap(x, y, scene.Card);
}
BENCHMARK(Copy);

void KeyedCopy(benchmark::State& state)
{
    const Scene& scene = TheScene();
    scene.Card->Attributes = TextureTransparent;
    for (auto _ : state)
        CurGfxDevice->CopyTMap(x, y, scene.Card);
}
BENCHMARK(KeyedCopy);

void Blend7525(benchmark::State& state)
{
    const Scene& scene = TheScene();
    for (auto _ : state)
        CurGfxDevice->CopyTMapTrans7525(x, y, card_width, card_height, scene.Card);
}
BENCHMARK(Blend7525);

// The same card blitted by SDL onto the same page, after `set_up` has said how.
void BlitBySdl(benchmark::State& state, void (*set_up)(SDL_Surface* card))
{
    const Scene& scene = TheScene();
    SDL_Surface* card = SDL_CreateRGBSurfaceWithFormatFrom(
        scene.Pixels(), card_width, card_height, 32, card_width * 4, SDL_PIXELFORMAT_XRGB8888);
    SDL_Surface* page = SDL_CreateRGBSurfaceWithFormatFrom(
        InvisibleBM.Pixels, GfxDevice::Width, GfxDevice::Height, 32, InvisibleBM.Pitch,
        SDL_PIXELFORMAT_XRGB8888);
    set_up(card);
    for (auto _ : state) {
        SDL_Rect place{x, y, 0, 0};
        SDL_BlitSurface(card, nullptr, page, &place);
    }
    SDL_FreeSurface(card);
    SDL_FreeSurface(page);
}

void SdlCopy(benchmark::State& state)
{
    BlitBySdl(state, [](SDL_Surface* card) { SDL_SetSurfaceBlendMode(card, SDL_BLENDMODE_NONE); });
}
BENCHMARK(SdlCopy);

void SdlKeyedCopy(benchmark::State& state)
{
    BlitBySdl(state, [](SDL_Surface* card) { SDL_SetColorKey(card, SDL_TRUE, Format888::Key); });
}
BENCHMARK(SdlKeyedCopy);

void SdlBlend(benchmark::State& state)
{
    BlitBySdl(state, [](SDL_Surface* card) {
        SDL_SetSurfaceBlendMode(card, SDL_BLENDMODE_BLEND);
        SDL_SetSurfaceAlphaMod(card, 191);
    });
}
BENCHMARK(SdlBlend);

void FillPage(benchmark::State& state)
{
    TheScene();
    for (auto _ : state)
        CurGfxDevice->ClearScreen(90, 110, 130);
}
BENCHMARK(FillPage);

void DarkenPage(benchmark::State& state)
{
    TheScene();
    for (auto _ : state)
        CurGfxDevice->DarkenRect(0, 0, GfxDevice::Width, GfxDevice::Height);
}
BENCHMARK(DarkenPage);

} // namespace
