#include "client/duel/effect_arrows.h"

#include "cards/attribute_families.h"

#include <algorithm>
#include <cmath>
#include <set>

namespace {

constexpr size_t most_arrows = 32;
constexpr float half_width = 14, widest = 1.5f * half_width;
constexpr int head_inset = 16; // from the card's upper edge, where its name stands
constexpr float tiny = 0.00001f;

struct Look {
    int Colour;
    const char* Picture;
    std::array<int, 3> Tint;
};

const Look& LookOf(int colours)
{
    constexpr const char* tinted = "icons/arrow.tga";
    static constexpr Look gold = {-1, tinted, {72, 60, 16}};
    static constexpr Look looks[] = {
        {0, "icons/arrow1.tga", {0, 0, 0}}, {COLOR_BLACK, "icons/arrowb.tga", {0, 0, 0}},
        {COLOR_BLUE, tinted, {0, 0, 255}},  {COLOR_GREEN, tinted, {0, 180, 0}},
        {COLOR_RED, tinted, {255, 0, 0}},   {COLOR_WHITE, tinted, {102, 102, 84}},
    };
    colours &= COLOR_BLACK | COLOR_BLUE | COLOR_GREEN | COLOR_RED | COLOR_WHITE;
    const auto look = std::ranges::find(looks, colours, &Look::Colour);
    return look != std::end(looks) ? *look : gold;
}

float Length(const vec2& way)
{
    return std::hypot(way.X, way.Y);
}

// Of length 1, at a right angle to the way.
vec2 Across(const vec2& way)
{
    return vec2{way.Y, -way.X} * (1 / Length(way));
}

vec2 At(int x, int y)
{
    return {float(x), float(y)};
}

vec2 TailOn(const ArrowEnd& from)
{
    return At(from.Place.X + from.Place.Width / 2, from.Place.Y + from.Place.Height / 3);
}

vec2 HeadOn(const ArrowEnd& to)
{
    const Area& place = to.Place;
    if (!to.Card)
        return At(place.X + place.Width / 2, place.Y + place.Height / 2);
    return to.Sideways ? At(place.Right() - head_inset, place.Y + place.Height / 2)
                       : At(place.X + place.Width / 2, place.Y + head_inset);
}

// A card that is scrolled out of sight has its end at the edge of its zone.
vec2 Clamped(const vec2& point, const std::optional<Area>& zone)
{
    if (!zone)
        return point;
    return {
        std::max(float(zone->X), std::min(point.X, float(zone->Right()))),
        std::max(float(zone->Y), std::min(point.Y, float(zone->Bottom())))};
}

float HalfWidthOf(const vec2& way)
{
    if (std::abs(way.X) <= tiny)
        return widest;
    if (way.Y == 0)
        return half_width;
    const float slope = std::abs(way.Y / way.X);
    return std::min(half_width * std::max(slope, 1 / slope), widest);
}

// Level and upright arrows are straight; a diagonal one bends by a third of its length.
vec2 GetArrowMidPoint(const vec2& start, const vec2& end)
{
    const vec2 middle = (start + end) * 0.5f, half = end - middle;
    if (std::abs(half.X) <= tiny)
        return middle;
    const float slope = half.Y / half.X;
    const float bend = Length(end - start) / 3 * (std::abs(slope) > 1 ? 1 / slope : slope);
    return middle - Across(half) * bend;
}

int GetDamageAmount(const AttrList& card, int target)
{
    for (const AttributeElement& each : AttrFamily(ATTR_TARGET, card))
        if (each.Value == target)
            return GetAttrValue(ATTR_TARGET_AMOUNT + (each.AttrType - ATTR_TARGET), 0, card);
    return 0;
}

std::optional<DrawArrow> ArrowBetween(const ArrowEnd& from, const ArrowEnd& to, int target)
{
    const float width = HalfWidthOf(HeadOn(to) - TailOn(from));
    const vec2 start = Clamped(TailOn(from), from.Within), end = Clamped(HeadOn(to), to.Within);
    if (Length(end - start) < 1)
        return {};
    const vec2 middle = GetArrowMidPoint(start, end);
    const vec2 at_start = Across(middle - start) * width, at_end = Across(end - middle) * width;
    const Look& look = LookOf(GetAttrValue(ATTR_COLOR, 0, *from.Card));
    return DrawArrow{
        .Starts = {start + at_start, start - at_start},
        .Ends = {end + at_end, end - at_end},
        .Control = middle + Across(end - start) * width,
        .Picture = look.Picture,
        .Tint = look.Tint,
        .GreenAmount = look.Colour == COLOR_WHITE,
        .Amount = GetDamageAmount(*from.Card, target),
        .OverPopUps = to.Card && (from.InPopUp || to.InPopUp),
    };
}

// An aura lies beside its host, so it needs no arrow but to what it sets going.
bool IsWorthAnArrow(const ArrowEnd& from, const ArrowEnd& to)
{
    return !to.Card || !FindAttr(ATTR_LINKED_TO, *from.Card) ||
           FindAttr(ATTR_ANIM_SOURCE2, *to.Card) ||
           GetAttrValue(ATTR_ZONE, 0, *to.Card) == ZONE_STACK;
}

std::vector<int> SourcesOf(const ValdrinThing& thing)
{
    if (const int source = thing.Value(ATTR_ANIM_SOURCE2, -1); source != -1)
        return {source, thing.Value(ATTR_ARROW_FROM, -1)};
    if (const int source = thing.Value(ATTR_ANIM_SOURCE, -1); source != -1)
        return {source};
    return {thing.Value(ATTR_BLOCKS, -1)};
}

std::vector<int> DestinationsOf(const ValdrinThing& thing)
{
    std::vector<int> destinations = TargetsIn(*thing.Attributes);
    for (const uint32_t attribute : {ATTR_ARROW_TO, ATTR_ARROW_TO2})
        destinations.push_back(thing.Value(attribute, -1));
    return destinations;
}

} // namespace

// In whole pixels from the start.
vec2 DrawArrow::Point(int edge, int segment) const
{
    const auto towards = [&](float from, float to) {
        return from + float(int(to - from) * segment / Segments);
    };
    const auto on_curve = [&](float start, float control, float end) {
        return towards(towards(start, control), towards(control, end));
    };
    return {
        on_curve(Starts[edge].X, Control.X, Ends[edge].X),
        on_curve(Starts[edge].Y, Control.Y, Ends[edge].Y)};
}

Area DrawArrow::Bounds() const
{
    const auto [left, right] =
        std::minmax({Starts[0].X, Starts[1].X, Ends[0].X, Ends[1].X, Control.X});
    const auto [top, bottom] =
        std::minmax({Starts[0].Y, Starts[1].Y, Ends[0].Y, Ends[1].Y, Control.Y});
    return {int(left), int(top), int(right) - int(left) + 1, int(bottom) - int(top) + 1};
}

void EffectArrows::Take(const std::vector<ValdrinThing>& things, int seats)
{
    std::set<std::pair<int, int>> known;
    links_.clear();
    const auto add = [&](int from, int to) {
        if (known.emplace(from, to).second)
            links_.push_back({from, to});
    };
    for (const ValdrinThing& thing : things) {
        const auto is_another = [&](int id) {
            return id != -1 && id != thing.ThingId && FindThing(id, things);
        };
        for (const int source : SourcesOf(thing))
            if (is_another(source))
                add(source, thing.ThingId);
        for (const int to : DestinationsOf(thing))
            if (((to >= 0 && to < seats) || is_another(to)) && !known.contains({to, thing.ThingId}))
                add(thing.ThingId, to);
    }
    std::ranges::reverse(links_);
}

struct EffectArrows::Walk {
    const std::vector<TargetArrow>& Links;
    const WhereIs& Where;
    std::vector<bool> Handled = std::vector<bool>(Links.size());
    std::vector<DrawArrow> Arrows = {};

    void From(int thing_id)
    {
        for (size_t at = 0; at < Links.size() && Arrows.size() < most_arrows; ++at) {
            const TargetArrow& link = Links[at];
            if (Handled[at] || (link.FromId != thing_id && link.ToId != thing_id))
                continue;
            Handled[at] = true;
            const std::optional<ArrowEnd> from = Where(link.FromId), to = Where(link.ToId);
            if (!from || !from->Card || !to || !IsWorthAnArrow(*from, *to))
                continue;
            if (const std::optional<DrawArrow> arrow = ArrowBetween(*from, *to, link.ToId))
                Arrows.push_back(*arrow);
            if (link.FromId == thing_id && to->Card)
                From(link.ToId);
        }
    }
};

std::vector<DrawArrow> EffectArrows::From(int thing_id, const WhereIs& where_is) const
{
    Walk walk = {links_, where_is};
    walk.From(thing_id);
    return std::move(walk.Arrows);
}
