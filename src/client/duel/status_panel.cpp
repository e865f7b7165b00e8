#include "client/duel/status_panel.h"

#include "base/localised_text.h"
#include "base/log.h"
#include "card_views/card_face.h"
#include "client/duel/play_window.h"
#include "client/duel/question.h"
#include "client/games/table_seats.h"
#include "gfx/font2.h"
#include "gfx/textures.h"
#include "gfx/true_color_bitmap.h"
#include "gui/animation.h"
#include "gui/balloon_help.h"
#include "gui/fonts.h"
#include "gui/number_gadget.h"
#include "gui/painting.h"
#include "preferences/preferences.h"

#include <algorithm>

namespace {

// The kinds of mana from the top down: white, blue, black, red, green, colourless.
constexpr std::array<int, 6> MapToManaDisplay = {5, 2, 1, 4, 3, 0};
constexpr int mana_rows = int(MapToManaDisplay.size());

constexpr int counts_percent = 60; // of the width; the mana has the rest
constexpr int full_graveyard = 7;  // from here on its count is green
constexpr int small_print = 5;     // of CardTextRenderingFonts
constexpr int most_squeeze = 6;    // pixels that a name can lose between its letters
constexpr int own_volume = 127, others_volume = 95;

// By PanelSize
constexpr struct {
    const char *Pool, *ManaHighlight;
    int ManaX, ManaY;           // nudge the amounts
    int HighlightX, HighlightY; // from there
    int CountX, CountY;
    const char* GraveyardHighlight;
    int GraveyardX, GraveyardY;
} looks[] = {
    {"icons/manalarg.tga", "icons/manahllg.tga", -2, -8, -8, -3, 4, -3, "icons/grvhlarg.tga", 5,
     103},
    {"icons/manasmal.tga", "icons/manahlsm.tga", -1, -5, -3, -1, 0, -2, "icons/grvhsmal.tga", 1,
     56},
};

const char* ColourWord(int colour)
{
    switch (colour) {
    case COLOR_BLACK:
        return "blk";
    case COLOR_BLUE:
        return "blu";
    case COLOR_GREEN:
        return "grn";
    case COLOR_RED:
        return "red";
    case COLOR_WHITE:
        return "wht";
    default:
        return "nut";
    }
}

// The first of the panel's fonts, from this one on, that will do; else the smallest.
Font2& FirstFont(int from, auto will_do)
{
    return **std::find_if(
        StatusRenderingFonts.begin() + from, StatusRenderingFonts.end() - 1, will_do);
}

Font2& FontOfHeight(int from, int height)
{
    return FirstFont(from, [&](const Font2* font) { return font->LineHeight <= height; });
}

// There is no smaller print, so the letters of a name that is a little too wide move together. Only
// what is wider still ends in dots.
void PrintName(Font2& font, int x, int y, int room, const char* colour, const std::string& name)
{
    const bool can_fit = font.TextWidth(name) <= room + most_squeeze;
    const std::string shown = can_fit ? name : Shortened(font, name, room);
    const int width = font.TextWidth(shown);
    CurGfxDevice->DarkenRect(x, y + 1, std::min(width, room) - 1, font.LineHeight - 1);
    if (width <= room)
        return font.Print(x, y, colour + shown);

    const std::vector<CaretPlace> places = font.CaretPlaces(shown);
    const int letters = int(places.size()) - 1;
    for (int letter = 0; letter < letters; ++letter) {
        const int left = x - (width - room) * (letter + 1) / letters;
        const NarrowClip clip(
            left + places[letter].X, y, left + places[letter + 1].X - 1, y + 2 * font.LineHeight);
        font.Print(left, y, colour + shown);
    }
}

GUIObject* AddHelp(GUIObject& panel, const char* text)
{
    auto* const help = new GUITransparentHelpObject(0, 0, 0, 0, GetString(text));
    panel.AddChild(help);
    return help;
}

} // namespace

std::array<PictureSize, 2> PanelPictureSizes()
{
    const auto size_of = [](PanelSize size) {
        const TextureMap* const picture = CurGfxDevice->LoadTexture(looks[size].Pool);
        return PictureSize{picture->Width, picture->Height};
    };
    return {size_of(LargePanel), size_of(SmallPanel)};
}

PlayerStatusWindow::PlayerStatusWindow(const Seating& seats, int seat)
    : GUIObject(0, 0, 1, 1), Seat(seat), seats_(seats),
      life_(seat == seats.LocalSeat ? own_volume : others_volume),
      pool_(CurGfxDevice->LoadTexture(looks[size_].Pool)),
      library_help_(AddHelp(*this, "Cards in library")), hand_help_(AddHelp(*this, "Hand size")),
      graveyard_help_(AddHelp(*this, "Graveyard"))
{
    Flags = FlagFixed;
}

void PlayerStatusWindow::Leaving()
{
    life_.Stop();
    GUIObject::Leaving();
}

void PlayerStatusWindow::SetAvatar(int avatar)
{
    const std::string picture = PortraitName(avatar);
    const bool is_there = ReadImage(picture).Width > 0;
    if (!is_there)
        Log("can't open %s, substituting", picture.c_str());
    avatar_ = is_there ? avatar : 1;
}

void PlayerStatusWindow::TakeStatus(const SeatStatus& status, bool is_active)
{
    status_ = status;
    is_active_ = is_active;
    life_.SetLives(status.Life, GlobalPrefs.GamePlaySounds && !seats_.SoundsOff);
    look_ = life_.Now();
    Redraw();
}

void PlayerStatusWindow::SetMana(const ManaAmounts& mana)
{
    if (std::exchange(mana_, mana) != mana)
        Redraw();
}

void PlayerStatusWindow::OfferMana(uint32_t prompt_flags)
{
    if (std::exchange(prompt_flags_, prompt_flags) != prompt_flags)
        Redraw();
}

void PlayerStatusWindow::SetField(GUINumberGadget* field)
{
    if (Field != field) {
        Field = field;
        AddChildToHead(field);
        Redraw();
    }
    const int face = FaceHeight[size_];
    field->Y = (face_on_top_ ? 0 : Height - face) + (size_ == LargePanel ? face * 3 / 10 : 0);
}

Area PlayerStatusWindow::FaceOnScreen() const
{
    const int y = AbsoluteY() + (face_on_top_ ? 0 : Height - FaceHeight[size_]);
    return {AbsoluteX(), y, FaceWidths[size_], FaceHeight[size_]};
}

void PlayerStatusWindow::Place(const SeatLayout& layout)
{
    PlaceAt(layout.Panel);
    size_ = layout.PanelKind;
    face_on_top_ = layout.InTopRow;
    pool_ = CurGfxDevice->LoadTexture(looks[size_].Pool);

    const int row = pool_->Height / mana_rows, width = pool_->Width * counts_percent / 100;
    const auto place_help = [&](GUIObject* help, int rows_up, int nudge, int height) {
        const int y = pool_->Height - rows_up * row + (face_on_top_ ? FaceHeight[size_] : nudge);
        help->PlaceAt({0, y, width, height});
    };
    place_help(library_help_, 6, 12, int(row * 1.4));
    place_help(hand_help_, 4, 10, int(row * 1.65));
    place_help(graveyard_help_, 2, 12, 2 * row);
}

void PlayerStatusWindow::UpdateLifeAnimsAndSounds()
{
    life_.Update();
    if (const LifeCounter::Look look = life_.Now(); std::exchange(look_, look) != look)
        Redraw();
}

void PlayerStatusWindow::Animate()
{
    if (life_.Moves())
        CallAnimateAgainIn(2);
}

// Pressing

int PlayerStatusWindow::GUIObjectType(int x, int y)
{
    return ItemAt(x - AbsoluteX(), y - AbsoluteY());
}

int PlayerStatusWindow::ItemAt(int x, int y) const
{
    const auto between = [](int low, int value, int high) { return low < value && value < high; };
    const int face = FaceHeight[size_], base = Height - face;
    if (!between(0, x, Width))
        return 0;
    if (face_on_top_ ? between(0, y, face) : between(pool_->Height, y, Height))
        return FaceItem;
    if (x < Width * counts_percent / 100) {
        const bool on_graveyard = face_on_top_ ? between(pool_->Height * 65 / 100 + face, y, Height)
                                               : between(base * 65 / 100, y, base);
        return on_graveyard ? GraveyardItem : 0;
    }
    const int row = pool_->Height / mana_rows;
    for (int up = 0; up < mana_rows && Seat == seats_.LocalSeat; ++up)
        if (between(base - (up + 1) * row, y, base - 12 * up))
            return int(ManaBit(MapToManaDisplay[mana_rows - 1 - up]));
    return 0;
}

void PlayerStatusWindow::DoButtonEvent(ButtonEventType type, int x, int y, unsigned modifiers)
{
    for (GUIObject* child : EachChild())
        if (child->HitTest(x, y))
            return child->DoButtonEvent(type, x - child->X, y - child->Y, modifiers);

    GUIObject* const duel = Parent->Parent;
    const int item = ItemAt(x, y);
    // A second quick click means more mana, but not another choice of the face.
    const bool is_pressed =
        item == FaceItem ? type == ButtonEventType::LeftPress : IsAnyLeftPress(type);
    if (item == GraveyardItem && is_pressed)
        Send(duel, {.Code = ValdrinPlayWindow::MessageOpenGraveyard, .P1 = ZONE_GRAVEYARD + Seat});
    else if (item != 0 && is_pressed)
        Send(duel, {.Code = ValdrinPlayWindow::MessagePanelPressed, .P1 = item, .P2 = Seat});
    else if (item != 0 && type == ButtonEventType::RightPress)
        Send(duel, {.Code = ValdrinPlayWindow::MessagePanelRightPressed, .P1 = item, .P2 = Seat});
}

// Drawing

void PlayerStatusWindow::Draw(int x, int y)
{
    x += X;
    y += Y;
    const NarrowClip clip(x, y, x + Width - 1, y + Height - 1);
    if (clip.IsEmpty())
        return;
    const int border = StatusTexBorderWidths[size_];
    const int pool_y = face_on_top_ ? y + FaceHeight[size_] - border : y + 3 * border - 1;
    const int face_y = face_on_top_ ? y : pool_y + pool_->Height + 4 - 2 * border;
    const int name_y = face_on_top_ ? y + border : pool_y + pool_->Height;

    // The lower of the two pictures lies over the edge of the upper one.
    if (face_on_top_)
        DrawFace(x, face_y);
    CurGfxDevice->CopyTMap(x, pool_y, pool_);
    if (!face_on_top_)
        DrawFace(x, face_y);

    const std::string name = MarkupOf(seats_.Names[Seat]);
    const int name_room = FaceWidths[size_] - border;
    Font2& name_font = NameFont(name, name_room);
    const int name_x = name_font.TextWidth(name) <= name_room ? border : 1;
    PrintName(
        name_font, x + name_x, name_y, FaceWidths[size_] - name_x, is_active_ ? "@Z@G" : "@Z@W",
        name);
    Font2& count_font = FontOfHeight(1, pool_->Height / mana_rows);
    DrawMana(x, pool_y, count_font);
    if (const auto& look = looks[size_]; Marks.GraveyardIsLit)
        CurGfxDevice->CopyTMap(
            x + look.GraveyardX, pool_y + look.GraveyardY,
            CurGfxDevice->LoadTexture(look.GraveyardHighlight));
    if (!seats_.UpdatesOff)
        DrawCounts(x, pool_y, count_font);
    DrawLife(x, y, std::max(name_font.LineHeight, StatusRenderingFonts.back()->LineHeight));
    if (Marks.FaceIsDark)
        CurGfxDevice->DarkenRect25Percent(x, face_y, FaceWidths[size_] - 1, FaceHeight[size_] - 1);
    DrawChildren(x, y);
}

// A name that is too long for all the panel's fonts gets the small print of the cards.
Font2& PlayerStatusWindow::NameFont(std::string_view name, int room) const
{
    Font2& font = FirstFont(0, [&](Font2* each) {
        return each->LineHeight <= 0.068 * Parent->Height && each->TextWidth(name) <= room;
    });
    return font.TextWidth(name) <= room ? font : *CardTextRenderingFonts[small_print];
}

std::string PlayerStatusWindow::FacePicture() const
{
    if (look_.Flashes) {
        const std::string wounded =
            StringPrintF("damage/%02d%s.tga", avatar_, ColourWord(status_.DamageColour));
        if (CurGfxDevice->LoadTextureIfThere(wounded))
            return wounded;
    }
    return PortraitName(avatar_, look_.Mood);
}

void PlayerStatusWindow::DrawFace(int x, int y) const
{
    const int right = x + FaceWidths[size_] - 1, bottom = y + FaceHeight[size_] - 1;
    TextureMap* const face = CurGfxDevice->LoadTexture(FacePicture());
    if (size_ == LargePanel)
        CurGfxDevice->CopyTMap(x, y, face);
    else
        CurGfxDevice->TmapBlit(x, right, y, bottom, face);
    if (look_.GainFrame)
        CurGfxDevice->TmapBlit(
            x, right, y, bottom,
            CurGfxDevice->LoadTexture(StringPrintF("damage/life000%d.tga", *look_.GainFrame)));
}

void PlayerStatusWindow::DrawMana(int x, int y, Font2& font) const
{
    const auto& look = looks[size_];
    const int column_x = x + pool_->Width * counts_percent / 100 + look.ManaX;
    const int column_width = pool_->Width * (100 - counts_percent) / 100;
    const auto centred = [&](size_t digits) {
        return column_x + (column_width - font.TextWidth("0") * int(digits)) / 2;
    };
    y += font.LineHeight / 2 + look.ManaY;
    for (const int kind : MapToManaDisplay) {
        const bool may_choose = mana_[kind] != 0 || !(prompt_flags_ & PromptOnlyManaInPool);
        if (prompt_flags_ & ManaBit(kind) && may_choose)
            CurGfxDevice->CopyTMap(
                centred(1) + look.HighlightX, y + look.HighlightY,
                CurGfxDevice->LoadTexture(look.ManaHighlight));
        if (const int64_t total = int64_t(mana_[kind]) + Marks.ExtraMana[kind]) {
            const std::string amount = std::to_string(total);
            font.Print(centred(amount.size()), y, "@W@Z" + amount);
        }
        y += pool_->Height / mana_rows;
    }
}

void PlayerStatusWindow::DrawCounts(int x, int y, Font2& font) const
{
    const auto& look = looks[size_];
    const auto print = [&](int count, int indent, int percent_down, char colour) {
        if (count != 0)
            font.PrintF(
                x + pool_->Width * 18 / 100 + indent,
                y + pool_->Height * percent_down / 100 + look.CountY, "@%c@Z%d", colour, count);
    };
    print(status_.LibrarySize, 0, 8, 'W');
    print(status_.HandSize, look.CountX, 42, 'W');
    print(
        status_.GraveyardSize, look.CountX, 80,
        status_.GraveyardSize >= full_graveyard ? 'G' : 'W');
}

// In what the name leaves of the face, towards its lower right.
void PlayerStatusWindow::DrawLife(int x, int y, int name_height) const
{
    if (!look_.ShownLife)
        return;
    const int border = StatusTexBorderWidths[size_];
    const int room = FaceHeight[size_] - name_height - 2 * border + 5;
    Font2& font = FontOfHeight(0, room);
    const bool largest = &font == StatusRenderingFonts[0], small = size_ == SmallPanel;
    const std::string text = std::to_string(*look_.ShownLife);
    const TextExtent size = font.TextSize(text);
    const int spare_height = room * 140 / 100 - size.Height;

    x += (FaceWidths[size_] - size.Width) * 3 / 4 + (largest ? 5 : 0) - (small ? 2 : 0);
    y += name_height;
    if (face_on_top_)
        y += spare_height / 2 - border + 5 + (largest ? 8 : 0) - (small ? 13 : 6);
    else
        y += pool_->Height + spare_height * 3 / 4 + 1;
    CurGfxDevice->DarkenRect(x - 1, y + 2, size.Width + 2, size.Height - 4); // faces are light
    font.Print(x, y, "@W@Z" + text);
}
