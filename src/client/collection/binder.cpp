#include "client/collection/binder.h"

#include "base/localised_text.h"
#include "card_views/card_pictures.h"
#include "card_views/card_rows.h"
#include "card_views/card_window.h"
#include "client/collection/collection_window.h"
#include "gfx/font2.h"
#include "gfx/textures.h"
#include "gui/default_fonts.h"
#include "gui/fonts.h"
#include "gui/painting.h"

#include <algorithm>

using enum CollectionWindow::Message;

namespace {

// Cards are large where that leaves enough columns.
constexpr int small_cards = 3, large_cards = 4, fewest_columns = 5;
constexpr int pocket_rim = 3;                    // around a card
constexpr int tag_height = 14, tag_overhang = 5; // the counts stand on its lower edge
constexpr int spine_width = 24;

constexpr int PocketWidth(int card_size)
{
    return CardWidths[card_size] + 2 * pocket_rim;
}

// A small label of the two ends of a picture, as wide as its text. The result is that width.
int DrawTag(int x, int y, const char* picture, const std::string& text)
{
    constexpr int padding = 4;
    TextureMap* const texture = CurGfxDevice->LoadTexture(picture);
    const int width = SmallFont->TextWidth(text) + 2 * padding;
    const auto draw_part = [&](int from, int to, int picture_x) {
        const NarrowClip part(x + from, y, x + to - 1, y + tag_height - 1);
        CurGfxDevice->CopyTMap(picture_x, y, texture);
    };
    draw_part(0, width / 2, x);
    draw_part(width / 2, width, x + width - texture->Width);
    SmallFont->Print(x + padding, y, text);
    return width;
}

} // namespace

// A card in its pocket.
class CollectionCardWindow : public CardWindow {
public:
    explicit CollectionCardWindow(int size)
    {
        SetCSize(size, true);
        CardFlags |= CWF_NO_HELP; // the large card says it all
    }

    CollectionRow Row;

    void Show(const CollectionRow& row)
    {
        if (row.CardID != Row.CardID)
            SetCardAttributes(*row.Record);
        for (GUIObject* half : Children())
            half->Flags |= FlagMouseTransparent;
        Row = row;
    }

    void Draw(int x, int y) override
    {
        CardWindow::Draw(x, y);
        if (GetAttrValue(ATTR_DIGITAL_OBJECT, 0, CardAttributes))
            DrawName(x + X, y + Y);
    }

    void MouseIsOverYou(int, int) override { Tell(MessageCardPointedAt); }

    void DoButtonEvent(ButtonEventType type, int, int, unsigned) override
    {
        if (IsAnyLeftPress(type))
            Tell(MessageCardSelected);
        if (type == ButtonEventType::LeftDoubleClick)
            Tell(MessageCardDoubleClicked);
    }

private:
    // The picture of a pack has none.
    void DrawName(int x, int y) const
    {
        constexpr int padding = 3;
        std::string name = ShownCardName(Row.CardID);
        const int height = SmallFont->TextSizeAndWrap(name, Width - 2 * padding).Height;
        const NarrowClip clip(x, y, x + Width - 1, y + Height - 1);
        CurGfxDevice->DarkenRect(x, y, Width, height + 2 * padding);
        SmallFont->Print(x + padding, y + padding, "@W@Z" + name);
    }

    void Tell(CollectionWindow::Message code) { Send(Parent, {.Code = code, .P1 = Row.CardID}); }
};

// The pockets of a page share the room that is left over.
struct Binder::Grid {
    Grid(int width, int height)
        : CardSize(width / PocketWidth(large_cards) < fewest_columns ? small_cards : large_cards),
          Columns(std::max(width / PocketWidth(CardSize), 1)),
          Rows(std::max(height / RowHeight(), 1)),
          SpareWidth(width - Columns * PocketWidth(CardSize)),
          SpareHeight(height - Rows * RowHeight())
    {
    }

    const int CardSize;
    const int Columns, Rows;
    const int SpareWidth, SpareHeight;

    int Size() const { return Columns * Rows; }
    int RowHeight() const { return CardHeights[CardSize] + pocket_rim + tag_overhang; }

    // Of a pocket's upper left corner
    int X(int pocket) const
    {
        const int column = pocket % Columns;
        return spine_width + column * PocketWidth(CardSize) +
               SpareWidth * (column + 1) / (Columns + 1);
    }
    int Y(int pocket) const
    {
        const int row = pocket / Columns;
        return row * RowHeight() + SpareHeight * (row + 1) / (Rows + 1);
    }
};

Binder::Grid Binder::Pockets() const
{
    return Grid(Width - spine_width, Height);
}

void Binder::SetRows(std::vector<CollectionRow> rows)
{
    rows_ = std::move(rows);
    std::erase_if(rows_, [](const CollectionRow& row) { return row.Count == 0; });
    FillPage();
}

void Binder::Select(int card_id)
{
    selected_ = card_id;
    Redraw();
}

int Binder::NPages() const
{
    return std::max(int(rows_.size()) - 1, 0) / Pockets().Size() + 1;
}

int Binder::Page() const
{
    return std::min(open_at_ / Pockets().Size(), NPages() - 1);
}

void Binder::TurnTo(int page)
{
    open_at_ = std::clamp(page, 0, NPages() - 1) * Pockets().Size();
    FillPage();
}

void Binder::TurnToSelection()
{
    const auto row = std::ranges::find(rows_, selected_, &CollectionRow::CardID);
    if (row != rows_.end())
        TurnTo(int(row - rows_.begin()) / Pockets().Size());
}

void Binder::LayoutChildren()
{
    FillPage();
    GUIObject::LayoutChildren();
}

void Binder::FillPage()
{
    const Grid grid = Pockets();
    const int first = Page() * grid.Size();
    const int count = std::min(grid.Size(), int(rows_.size()) - first);
    const bool resized = !cards_.empty() && cards_.front()->CSize != grid.CardSize;
    for (const int kept = resized ? 0 : count; int(cards_.size()) > kept; cards_.pop_back())
        Destroy(cards_.back());
    while (int(cards_.size()) < count)
        AddChild(cards_.emplace_back(new CollectionCardWindow(grid.CardSize)));
    for (int i = 0; i < count; ++i) {
        const CollectionRow& row = rows_[first + i];
        cards_[i]->Show(row);
        cards_[i]->X = grid.X(i) + pocket_rim;
        cards_[i]->Y = grid.Y(i) + pocket_rim;
    }
    Redraw();
}

void Binder::Draw(int x, int y)
{
    const int left = x + X, top = y + Y, right = left + Width - 1, bottom = top + Height - 1;
    const NarrowClip clip(left, top, right, bottom);
    if (clip.IsEmpty())
        return;
    TileTexture(CurGfxDevice->LoadTexture("backgrnd/binder.tga"), left, top, right, bottom);
    TileTexture(CurGfxDevice->LoadTexture("backgrnd/bindring.tga"), left, top, left, bottom);

    const Grid grid = Pockets();
    for (int i = 0; i < grid.Size(); ++i) {
        const bool selected = i < int(cards_.size()) && cards_[i]->Row.CardID == selected_;
        const char* const pocket = selected ? "backgrnd/pocket1.tga" : "backgrnd/pocket0.tga";
        const int pocket_x = left + grid.X(i), pocket_y = top + grid.Y(i);
        StretchOver(
            {pocket_x, pocket_y, pocket_x + PocketWidth(grid.CardSize) - 1,
             pocket_y + CardHeights[grid.CardSize] + 2 * pocket_rim - 1},
            CurGfxDevice->LoadTexture(pocket));
    }
    GUIObject::Draw(x, y);

    for (const CollectionCardWindow* card : cards_) {
        const CollectionRow& row = card->Row;
        const int tag_x = left + card->X - 1;
        const int tag_y = top + card->Y + card->Height + tag_overhang - tag_height;
        const int width = DrawTag(tag_x, tag_y, "icons/tagcount.tga", SPrintF("@Wx%d", row.Count));
        if (shows_marks_ && row.ForTrade)
            DrawTag(
                tag_x + width + 1, tag_y, "icons/tagtrade.tga",
                SPrintF(GetFormat("@K%d for trade"), row.ForTrade));
    }
    if (cards_.empty() && !EmptyText.empty()) {
        constexpr int padding = 12;
        const int width = MedFont->TextWidth(EmptyText), height = MedFont->LineHeight;
        const int text_x = left + (spine_width + Width - width) / 2,
                  text_y = top + (Height - height) / 2;
        CurGfxDevice->DarkenRect(
            text_x - padding, text_y - padding, width + 2 * padding, height + 2 * padding);
        MedFont->Print(text_x, text_y, "@W@Z" + EmptyText);
    }
}
