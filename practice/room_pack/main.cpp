#include "base/files.h"
#include "base/log.h"
#include "base/text_format.h"
#include "practice/pack/packer.h"
#include "practice/room_pack/rle_file.h"

#include <cstdio>
#include <fstream>
#include <map>
#include <sstream>

// Cuts pictures from sheets and packs them as an archive of .rle files. Each line of the list is
//     NUMBER SHEET.png                                        for a whole sheet, or
//     NUMBER SHEET.png LEFT TOP WIDTH HEIGHT X Y WIDTH HEIGHT  for a cell and its place.

namespace {

bool Fits(int x, int y, const SheetCell& cell, int width, int height)
{
    return x >= 0 && y >= 0 && x + cell.Width <= width && y + cell.Height <= height;
}

class Cutter {
public:
    // From a line without its number.
    Result<Bytes> Cut(const std::string& line)
    {
        if (const auto known = files_.find(line); known != files_.end())
            return known->second;

        std::istringstream words(line);
        std::string name;
        words >> name;
        if (!sheets_.contains(name)) {
            auto sheet = DecodePng(ReadFile(name).value_or(Bytes()), name);
            if (!sheet)
                return Error{sheet.Reason()};
            sheets_[name] = std::move(*sheet);
        }
        const TrueColorBitmap& sheet = sheets_[name];

        SheetCell cell = {0, 0, sheet.Width, sheet.Height};
        CellPlace place = {0, 0, sheet.Width, sheet.Height};
        if (!words.eof())
            words >> cell.Left >> cell.Top >> cell.Width >> cell.Height >> place.X >> place.Y >>
                place.Width >> place.Height;
        if (!words || !Fits(cell.Left, cell.Top, cell, sheet.Width, sheet.Height) ||
            !Fits(place.X, place.Y, cell, place.Width, place.Height))
            return Error{"the cell must lie within the sheet and the picture"};
        return files_[line] = RleFile(sheet, cell, place);
    }

private:
    std::map<std::string, TrueColorBitmap> sheets_;
    std::map<std::string, Bytes> files_; // many frames repeat
};

int Complain(const std::string& problem)
{
    std::fprintf(stderr, "%s\n", problem.c_str());
    return 1;
}

} // namespace

int main(int count, char** arguments)
{
    LogEnabled = false;
    if (count != 3)
        return Complain("room_pack LIST OUT.pig");
    const std::string list_name = arguments[1], archive_name = arguments[2];

    std::ifstream list(list_name);
    Cutter cutter;
    Members members;
    int number = 0;
    for (std::string line; list >> number && std::getline(list, line);) {
        auto file = cutter.Cut(line);
        if (!file)
            return Complain(std::to_string(number) + line + ": " + file.Reason());
        members.emplace_back(StringPrintF("%08d.rle", number), std::move(*file));
    }
    if (!list.eof())
        return Complain("cannot read " + list_name);
    if (!SaveFile(archive_name, PackArchive(members)))
        return Complain("cannot write " + archive_name);
    return 0;
}
