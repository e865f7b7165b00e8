#include "base/files.h"
#include "base/log.h"
#include "practice/scene_pack/mip_writer.h"
#include "practice/scene_pack/palette_maker.h"

#include <algorithm>
#include <cstdio>
#include <fstream>
#include <sstream>

// Cuts the scene's textures from sheets. It writes them and their palettes into the folder "scene"
// of a data folder, and ltables.dat beside that. Each line of the list is one of
//     NAME SHEET.png LEFT TOP WIDTH HEIGHT
//     NAME SHEET.png LEFT TOP WIDTH HEIGHT soft
//     NAME SHEET.png LEFT TOP WIDTH HEIGHT lp8       (or cp8: it has a part in that palette only)
//     NAME SHEET.png LEFT TOP WIDTH HEIGHT font CELL_WIDTH CELL_HEIGHT

namespace {

struct Entry {
    std::string Name, Sheet;
    int Left = 0, Top = 0, Width = 0, Height = 0;
    std::string Kind;
    int CellWidth = 1, CellHeight = 1;

    int Palette() const { return Kind == "lp8" ? 1 : Kind == "cp8" ? 2 : 0; }
    PixelFile ExtraFile() const
    {
        return Palette() ? PixelFile(Palette()) : Kind == "soft" ? PixelFile::Ap8 : PixelFile::None;
    }
};

Entry ReadEntry(const std::string& line)
{
    Entry entry;
    std::istringstream(line) >> entry.Name >> entry.Sheet >> entry.Left >> entry.Top >>
        entry.Width >> entry.Height >> entry.Kind >> entry.CellWidth >> entry.CellHeight;
    return entry;
}

Result<TrueColorBitmap> Cut(const Entry& entry)
{
    auto sheet = DecodePng(ReadFile(entry.Sheet).value_or(Bytes()), entry.Sheet);
    if (!sheet)
        return Error{sheet.Reason()};
    if (std::min({entry.Left, entry.Top, entry.Width - 1, entry.Height - 1}) < 0 ||
        entry.Left + entry.Width > sheet->Width || entry.Top + entry.Height > sheet->Height)
        return Error{"the texture must lie within the sheet"};

    TrueColorBitmap picture(entry.Width, entry.Height);
    for (int i = 0; i < entry.Width * entry.Height; ++i) {
        const int from =
            (entry.Top + i / entry.Width) * sheet->Width + entry.Left + i % entry.Width;
        std::copy_n(&sheet->RGBData[3 * from], 3, &picture.RGBData[3 * i]);
        picture.AlphaData.push_back(sheet->AlphaData.empty() ? 255 : sheet->AlphaData[from]);
    }
    return picture;
}

Members FilesOf(const std::vector<Entry>& entries, const std::vector<TrueColorBitmap>& pictures)
{
    Palettes palettes;
    Members files;
    for (int number = 0; const char* name : {"palette", "palette1", "palette2"}) {
        std::vector<TrueColorBitmap> sharing;
        for (size_t i = 0; i < entries.size(); ++i)
            if (entries[i].Palette() == number)
                sharing.push_back(pictures[i]);
        palettes[number] = MakePalette(sharing);
        files.emplace_back("scene/" + std::string(name) + ".rgb", palettes[number++]);
    }
    for (size_t i = 0; i < entries.size(); ++i) {
        const Entry& entry = entries[i];
        const std::string path = "scene/" + entry.Name;
        for (auto& [extension, content] :
             PrecomputedFiles(pictures[i], palettes, entry.ExtraFile()))
            files.emplace_back(path + extension, std::move(content));
        if (entry.Kind == "font")
            files.emplace_back(
                path + ".fnt", FontFile(pictures[i], entry.CellWidth, entry.CellHeight));
    }
    files.emplace_back("ltables.dat", MakeColourTables(palettes[0])); // last: the build goes by it
    return files;
}

} // namespace

int main(int count, char** arguments)
{
    LogEnabled = false;
    std::ifstream list(count == 3 ? arguments[1] : "");
    if (!list) {
        std::fputs("scene_pack LIST DATA_FOLDER\n", stderr);
        return 1;
    }
    std::vector<Entry> entries;
    std::vector<TrueColorBitmap> pictures;
    for (std::string line; std::getline(list, line);) {
        auto picture = Cut(entries.emplace_back(ReadEntry(line)));
        if (!picture) {
            std::fprintf(stderr, "%s: %s\n", line.c_str(), picture.Reason().c_str());
            return 1;
        }
        pictures.push_back(std::move(*picture));
    }
    for (const auto& [name, content] : FilesOf(entries, pictures)) {
        if (!SaveFile(arguments[2] + ("/" + name), content)) {
            std::fprintf(stderr, "cannot write %s\n", name.c_str());
            return 1;
        }
    }
}
