#include "client/tutorial/tutorial_arrows.h"

#include "base/text_edit.h"
#include "client/duel/in_play_window.h"
#include "client/duel/play_window.h"
#include "client/duel/status_panel.h"
#include "gfx/gfx_device.h"
#include "gfx/textures.h"
#include "gui/redraw.h"

#include <algorithm>

namespace {

using enum PointToArrow::Direction;

constexpr int with_texture = 0x80;

// What an arrow's place follows from. All is on the screen.
struct Scene {
    PictureSize Arrow;
    Area At; // the prompt bar, the card, or the area of a panel's seat

    int ButtonsLeft = 0;   // of the bar
    bool IsTapped = false; // of a card
    Area Panel;
    bool IsLarge = false; // the panel
    PictureSize Pool;     // its picture
};

// `a` is measured across a down arrow and down any other; `b` is the other side.
PointToArrow Arrow(PointToArrow::Direction points, double x, double y, int a, int b)
{
    return {int(x), int(y), points == Down ? a : b, points == Down ? b : a, points};
}

std::pair<int, int> Scaled(int a, double a_part, int b, double b_part)
{
    return {int(a * a_part), int(b * b_part)};
}

std::pair<int, int> SizeAtBar(const Scene& scene)
{
    return Scaled(scene.Arrow.Height, 0.4, scene.Arrow.Width, 0.5);
}

std::pair<int, int> SizeAtPanel(const Scene& scene)
{
    return Scaled(scene.Arrow.Width, 0.35, scene.Arrow.Height, 0.65);
}

PointToArrow AboveBar(const Scene& scene)
{
    const auto [a, b] = SizeAtBar(scene);
    return Arrow(Down, scene.At.X + (scene.At.Width - a) / 2, scene.At.Y - b - 6, a, b);
}

PointToArrow BelowButtons(const Scene& scene)
{
    const auto [a, b] = SizeAtBar(scene);
    return Arrow(Up, scene.At.Right() - 32, scene.At.Bottom(), a, b);
}

PointToArrow BeforeButtons(const Scene& scene)
{
    const auto [a, b] = SizeAtBar(scene);
    return Arrow(Right, std::max(scene.ButtonsLeft - a - 8, 4), scene.At.Bottom() - b + 4, a, b);
}

int BesidePanel(const Scene& scene)
{
    return scene.At.X + scene.Panel.Width + 2;
}

PointToArrow AtOwnLife(const Scene& scene)
{
    const auto [a, b] = SizeAtPanel(scene);
    return Arrow(Left, BesidePanel(scene), scene.At.Bottom() - b + 18, a, b);
}

PointToArrow AtOpponentsLife(const Scene& scene)
{
    const auto [a, b] = SizeAtPanel(scene);
    return Arrow(Left, BesidePanel(scene), scene.At.Y + 14 + (scene.IsLarge ? 28 : 0), a, b);
}

template <int PercentDown>
PointToArrow AtCount(const Scene& scene)
{
    const auto [a, b] = SizeAtPanel(scene);
    const int y = scene.Panel.Y + scene.Panel.Height * PercentDown / 100;
    return Arrow(Right, scene.At.X - a * 1.5, y, a, b);
}

template <int Row> // from 1
PointToArrow AtMana(const Scene& scene)
{
    const auto [a, b] = Scaled(scene.Pool.Width, 0.4, scene.Pool.Height, 0.2);
    const int y = scene.Panel.Y + scene.Pool.Height * Row / 6 - (scene.IsLarge ? 18 : 8);
    return Arrow(Left, BesidePanel(scene), y, a, b);
}

PointToArrow AtSpell(const Scene& scene)
{
    return Arrow(Right, scene.At.X - 40, scene.At.Y - 8, 30, 42);
}

PointToArrow AboveCard(const Scene& scene)
{
    const auto [a, b] = Scaled(scene.At.Width, 0.65, scene.At.Height, 0.65);
    return Arrow(Down, scene.At.X + (scene.At.Width - a) / 2, scene.At.Y - b * 1.1, a, b);
}

PointToArrow BeforeCard(const Scene& scene)
{
    auto [a, b] = Scaled(scene.At.Width, 0.5, scene.At.Height, 0.5);
    if (scene.IsTapped)
        std::swap(a, b);
    return Arrow(Right, scene.At.X - a * 1.3, scene.At.Y - 8, a, b);
}

PointToArrow AtCorner(const Scene& scene)
{
    const auto [a, b] = Scaled(scene.At.Width, 0.4, scene.At.Height, 0.4);
    return Arrow(Left, scene.At.Right(), scene.At.Y - b * 0.25, a, b);
}

constexpr int any = -2;

// The first row that suits. Which is a button of the bar, or the look of an arrow at a card.
constexpr struct {
    std::string_view Area; // empty for all
    int Which;
    PointToArrow (*Place)(const Scene& scene);
} places[] = {
    {"prompt", PendingArrow::WholeBar, AboveBar},
    {"prompt", 0, BelowButtons},
    {"prompt", 1, BeforeButtons},
    {"plifetotal", any, AtOwnLife},
    {"olifetotal", any, AtOpponentsLife},
    {"pgraveyardicon", any, AtCount<55>},
    {"ograveyardicon", any, AtCount<78>},
    {"plibraryicon", any, AtCount<5>},
    {"olibraryicon", any, AtCount<30>},
    {"pmana_w", any, AtMana<1>},
    {"pmana_u", any, AtMana<2>},
    {"pmana_b", any, AtMana<3>},
    {"pmana_r", any, AtMana<4>},
    {"pmana_g", any, AtMana<5>},
    {"pmana_z", any, AtMana<6>},
    {"stack", any, AtSpell},
    {"hand0", PendingArrow::Plain, AboveCard},
    {"", PendingArrow::Plain, BeforeCard},
    {"", any, AtCorner},
};

TextureMap* PictureOf(bool red)
{
    return CurGfxDevice->LoadTexture(red ? "icons/tutared.tga" : "icons/tutablu.tga");
}

// The picture points down. For another direction its corners go round.
void DrawATutorialArrow(const PointToArrow& arrow)
{
    TextureMap* const picture = PictureOf(arrow.IsRed);
    const int right = arrow.X + arrow.Width - 1, bottom = arrow.Y + arrow.Height - 1;
    if (arrow.Points == Down)
        return CurGfxDevice->TmapBlit(arrow.X, right, arrow.Y, bottom, picture);

    float across, along;
    picture->GetTextureMapScales(across, along);
    const std::pair<float, float> in_picture[] = {
        {0, 0}, {across, 0}, {across, along - 1}, {0, along - 1}};
    const auto corner = [&](int number, int x, int y) {
        const auto [u, v] = in_picture[(number + 4 - arrow.Points) % 4];
        return VertexT{float(x), float(y), 1, u, v};
    };
    const VertexT corners[] = {
        corner(0, arrow.X, arrow.Y), corner(1, right, arrow.Y), corner(2, right, bottom),
        corner(3, arrow.X, bottom)};
    CurGfxDevice->SetTextureMode(picture, with_texture, nullptr);
    CurGfxDevice->TmapLEPoly(corners, int(std::size(corners)));
}

} // namespace

// Cards are counted down the columns, from the left.
ValdrinCardWindow*
FindNamedCard(const ValdrinPlayWindow& duel, const NamedCard& named, Halves halves)
{
    const auto is_zone = [&](const PlayAreaWindow* window) {
        const Zone& zone = window->Content;
        return zone.Number() == named.Zone &&
               (zone.Kind != ZoneKind::InPlay || zone.Seat == named.Seat);
    };
    const std::vector<PlayAreaWindow*>& zones = duel.ZoneWindows().PlayAreas();
    const auto zone = std::ranges::find_if(zones, is_zone);
    if (zone == zones.end())
        return nullptr;

    std::vector<ValdrinCardWindow*> cards;
    const auto add_if_named = [&](CardWindow* card, std::string_view name_of_nameless) {
        const std::string_view name = GetAttrValueString(ATTR_CARD_NAME, card->CardAttributes);
        if (LowerCase(name.empty() ? name_of_nameless : name) == LowerCase(named.Name))
            cards.push_back(static_cast<ValdrinCardWindow*>(card));
    };
    for (ValdrinCardWindow* card : (*zone)->CardWindows()) {
        if (!card)
            continue;
        for (CardWindow* half : {card->FirstHalf.Get(), card->SecondHalf.Get()})
            if (half && halves == Halves::Counted)
                add_if_named(half, "");
        add_if_named(card, "effect");
    }
    std::ranges::stable_sort(cards, {}, [](ValdrinCardWindow* card) {
        const ValdrinCardWindow& whole = card->Whole();
        return std::tuple(whole.GridColumn, whole.GridRow, whole.GridDepth);
    });
    return named.Index >= 0 && named.Index < std::ssize(cards) ? cards[named.Index] : nullptr;
}

std::optional<PointToArrow> TutorialArrows::ArrowFor(const PendingArrow& pending) const
{
    const ScriptArea& area = *pending.Area;
    const bool is_red = pending.Look == PendingArrow::Red;
    Scene scene = {.Arrow = {PictureOf(is_red)->Width, PictureOf(is_red)->Height}};
    if (area.Type == ScriptArea::PromptBar) {
        if (prompt_bar_.Flags & FlagDisabled)
            return {};
        scene.At = PlaceOnScreen(prompt_bar_);
        scene.ButtonsLeft = scene.At.Right();
        for (const GUIObject* child : prompt_bar_.Children())
            if (!(child->Flags & FlagDisabled))
                scene.ButtonsLeft = std::min(scene.ButtonsLeft, child->AbsoluteX());
    } else if (area.Type == ScriptArea::CardZone) {
        const ValdrinCardWindow* const card = FindNamedCard(duel_, pending.Card, Halves::Ignored);
        if (!card || card->IsInFlight)
            return {};
        scene.At = PlaceOnScreen(*card);
        scene.IsTapped = GetAttrValue(ATTR_TAPPED, 0, card->CardAttributes);
    } else {
        if (!duel_.Seats().IsSeat(area.Seat))
            return {};
        const InPlayWindow& seat =
            *duel_.ZoneWindows().InPlayAreas()[duel_.Seats().SeatAt(area.Seat)];
        scene.At = PlaceOnScreen(seat);
        scene.Panel = PlaceOnScreen(*seat.StatusPanel);
        scene.IsLarge = seat.StatusPanel->Size() == LargePanel;
        scene.Pool = PanelPictureSizes()[seat.StatusPanel->Size()];
    }

    const int which = area.Type == ScriptArea::PromptBar ? pending.Button : pending.Look;
    const auto suits = [&](const auto& row) {
        return (row.Area.empty() || row.Area == area.Name) &&
               (row.Which == any || row.Which == which);
    };
    PointToArrow arrow = std::ranges::find_if(places, suits)->Place(scene);
    arrow.IsRed = is_red;
    return arrow;
}

void TutorialArrows::Place(const std::vector<PendingArrow>& pending)
{
    std::vector<PointToArrow> arrows;
    for (const PendingArrow& wanted : pending)
        if (const std::optional<PointToArrow> arrow = ArrowFor(wanted))
            arrows.push_back(*arrow);
    if (arrows == arrows_)
        return;
    Redraw();
    arrows_ = std::move(arrows);
    Redraw();
}

void TutorialArrows::Redraw() const
{
    for (const PointToArrow& arrow : arrows_)
        RedrawRegionAbs(arrow.X, arrow.Y, arrow.X + arrow.Width, arrow.Y + arrow.Height);
}

void TutorialArrows::Draw() const
{
    std::ranges::for_each(arrows_, DrawATutorialArrow);
}
