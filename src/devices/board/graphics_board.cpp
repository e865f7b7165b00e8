#include "devices/board/graphics_board.h"

#include "gfx/display_modes.h"

#include <cmath>
#include <cstdio>

GraphicsBoard TheBoard;

std::vector<BoardMode> UsualBoardModes()
{
    std::vector<BoardMode> modes;
    for (int res = 0; res <= int(DisplayRes::Res1600x1200); ++res) {
        const platform::Size size = SizeOfResolution(DisplayRes(res));
        for (const int bits : {8, 16, 24, 32})
            modes.push_back({size.Width, size.Height, bits});
    }
    return modes;
}

BoardProfile SmallBoardProfile()
{
    BoardProfile profile;
    profile.VideoMemory = 2560 << 10;
    profile.TakesSquareTexturesOnly = true;
    std::erase(profile.TextureFormats, SurfaceFormat::Palette8);
    profile.HasTableFog = false;
    profile.TextureUnits = {2 << 20};
    return profile;
}

uint32_t GraphicsBoard::Note(std::string_view name, std::initializer_list<double> numbers)
{
    std::string line(name);
    for (const double number : numbers) {
        constexpr int digits_of_words = 10, digits_of_floats = 6;
        const int digits = number == std::floor(number) ? digits_of_words : digits_of_floats;
        char text[32];
        std::snprintf(text, sizeof text, " %.*g", digits, number);
        line += text;
    }
    if (Record)
        Record->push_back(line);

    line += ' ';
    uint32_t result = 0;
    for (PlannedFailure& failure : Profile.Failures) {
        if (failure.Times <= 0 || !line.starts_with(failure.Call + ' ') || --failure.Nth > 0)
            continue;
        --failure.Times;
        result = failure.Result;
    }
    return result;
}
