#include "client/lobby/news_ticker.h"

#include "base/files.h"
#include "base/text.h"
#include "client/update/download_queue.h"
#include "client/update/file_download.h"
#include "client/update/updates.h"
#include "gfx/font2.h"
#include "gui/balloon_help.h"
#include "gui/fonts.h"
#include "gui/painting.h"
#include "gui/web_pages.h"

#include <algorithm>
#include <utility>

namespace {

constexpr int tile_size = 90, gap_at_bottom = 4;
constexpr char news_file[] = "brklinks.txt";
constexpr int ticks_between_rotations = 21, ticks_between_downloads = 3601;
constexpr Colour frame_colour = {255, 30, 30};
constexpr size_t title_size = 128, link_size = 256, text_size = 512; // bytes, with their ends

bool new_items_loaded = false;

// A new file has come: the lobby reads it at its next tick.
void ReloadTickerItems()
{
    new_items_loaded = true;
}

// Ends a wrapped text with dots after so many lines, if there is more to come.
void CutAfterLines(std::string& text, int lines)
{
    constexpr std::string_view dots = "...";
    size_t end = text.npos;
    for (int line = 0; line < lines; ++line) {
        end = text.find('\n', end + 1);
        if (end == text.npos)
            return;
    }
    if (end != text.npos && text.size() - end > dots.size())
        text.replace(end, text.npos, dots);
}

} // namespace

std::vector<TickerData> ReadTickerItems(ByteView file)
{
    const std::vector<std::string> lines = SplitLines(file);
    const auto with_line_feed = [&](size_t line, size_t size) {
        const bool has_one = line + 1 < lines.size() || file.back() == '\n';
        return std::string(FitText(lines[line] + (has_one ? "\n" : ""), size).Text);
    };
    std::vector<TickerData> items;
    for (size_t line = 0; line + 3 <= lines.size(); line += 3) {
        items.push_back({
            .Title = with_line_feed(line, title_size),
            .Link = std::string(FitText(lines[line + 1], link_size).Text),
            .Text = with_line_feed(line + 2, text_size),
        });
    }
    return items;
}

TickerWindow::TickerWindow(NewsTicker& ticker, TickerData item)
    : GUIBackdropWindow(CurGfxDevice->LoadTexture("backgrnd/menupink.tga"), 0, 0),
      Item(std::move(item)), ticker_(ticker)
{
    Width = Height = tile_size;
    HelpString = SPrintF("%s\n%s", Item.Title, Item.Text);
}

void TickerWindow::Draw(int x, int y)
{
    GUIBackdropWindow::Draw(x, y);
    x += X;
    y += Y;
    const int right = x + Width - 1, bottom = y + Height - 1;
    const auto line = [](int x1, int y1, int x2, int y2) {
        const auto [red, green, blue] = frame_colour;
        CurGfxDevice->ClearRegion(red, green, blue, x1, y1, x2, y2);
    };
    line(x, y, x + 1, bottom);
    line(right, y, right, bottom);
    line(x, y, right, y + 1);
    line(x, bottom, right, bottom);

    const NarrowClip inside(x + 2, y, right - 1, bottom);
    Font2& font = *CardTextRenderingFonts[3];
    const int room = Width - 5;
    std::string title = Item.Title, text = Item.Text;
    const int text_top = font.TextSizeAndWrap(title, room).Height;
    font.PrintF(x + 2, y + 2, "@Y%s", title);
    font.TextSizeAndWrap(text, room);
    CutAfterLines(text, (Height - text_top) / font.LineHeight);
    font.PrintF(x + 2, y + text_top, Highlighted ? "@G%s" : "@W@Z%s", text);
}

void TickerWindow::MouseIsOverYou(int, int)
{
    ticker_.Highlight(this);
}

void TickerWindow::MouseIsNoLongerOverYou()
{
    Highlighted = false;
    Redraw();
}

void TickerWindow::DoButtonEvent(ButtonEventType type, int, int, unsigned)
{
    if (type == ButtonEventType::LeftRelease)
        ShowURL(Item.Link);
}

void NewsTicker::HandleTimerTick()
{
    if (++rotation_ticks_ == ticks_between_rotations) {
        rotation_ticks_ = 0;
        Rotate();
    }
    DownloadQueue* const downloads = SessionDownloads();
    if (downloads && --ticks_to_download_ <= 0) {
        ticks_to_download_ = ticks_between_downloads;
        downloads->AddNewDownload({news_file, ReloadTickerItems, DownloadAlways});
    }
    if (std::exchange(new_items_loaded, false))
        LoadTickerData();
}

void NewsTicker::Highlight(const TickerWindow* highlighted)
{
    for (TickerWindow* tile : tiles_)
        if (std::exchange(tile->Highlighted, tile == highlighted) != (tile == highlighted))
            tile->Redraw();
}

void NewsTicker::Rotate()
{
    if (tiles_.empty())
        return;
    start_ = (start_ + 1) % tiles_.size();
    if (std::ranges::find(tiles_, BalloonHelpObject.Get()) != tiles_.end())
        KillBalloonHelp();
    const auto highlighted = std::ranges::find(tiles_, true, &TickerWindow::Highlighted);
    if (highlighted != tiles_.end())
        Highlight(tiles_[(highlighted - tiles_.begin() + 1) % tiles_.size()]);
    TickerLayout(top_);
}

void NewsTicker::LoadTickerData()
{
    std::vector<TickerData> items = ReadTickerItems(ReadRequiredFile(news_file));
    for (TickerWindow* tile : std::exchange(tiles_, {}))
        Destroy(tile);
    start_ = 0;
    for (TickerData& item : items)
        lobby_.AddChild(tiles_.emplace_back(new TickerWindow(*this, std::move(item))));
    TickerLayout(top_);
    lobby_.Redraw();
}

void NewsTicker::TickerLayout(int top)
{
    top_ = top;
    const int count = int(tiles_.size());
    const int shown = std::clamp((lobby_.Height - top) / tile_size, 0, count);
    for (int place = 0; place < count; ++place) {
        TickerWindow& tile = *tiles_[(start_ + place) % count];
        tile.X = lobby_.LeftBorder;
        tile.Y = lobby_.Height - gap_at_bottom - (shown - place) * tile_size;
        if (place < shown) {
            tile.Enable();
            tile.Redraw();
        } else {
            tile.Disable();
            tile.Highlighted = false;
        }
    }
}
