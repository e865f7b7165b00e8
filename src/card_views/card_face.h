#pragma once

#include "card_views/card_frames.h"
#include "card_views/shown_card.h"

#include <optional>

class CardWindow;
class Font2;

constexpr int WidestCardWithoutText = 50; // pixels

// Prints the card of a window, upright: frame, picture, texts and what a duel has put on it. It is
// made for one drawing.
class CardFace {
public:
    CardFace(CardWindow& window, const CardPlace& place);
    void Draw();

private:
    // Some tell where they begin on the page, or what else their neighbours go by.
    bool DrawRulesText(); // true when it overflows
    void DrawCounters() const;
    void DrawLabels() const;
    int DrawCost() const;
    std::optional<int> DrawPowerAndToughness() const;
    Font2* DrawName(int right) const; // its font; null without a name
    void DrawDamageAssigned() const;
    std::optional<int> DrawSetSymbol() const;
    void DrawTypeLine(std::optional<int> set_symbol_left) const;
    void DrawOverflowMark(Font2& font) const;
    void DrawArtist(Font2& font, std::optional<int> numbers_left) const;

    std::string_view NameColour() const;
    void ShadeWhiteFrame(int x, int y, int width, int height) const;
    std::string_view FootColour() const { return frame_.IsWhite ? "@K" : "@Z@W"; }
    bool IsLarge() const { return place_.Width > 100; }

    CardWindow& window_;
    const CardPlace place_;
    const ShownCard card_;
    const CardFrame frame_;
    const CardLayoutInfo& layout_;
    Font2& label_font_;
};

// What was chosen for X, over the picture of a card or an effect. Nothing for 0.
void DrawXValue(int value, const CardBox& picture, const CardPlace& place);

// A line that is too wide ends in dots, behind a letter.
std::string Shortened(Font2& font, const std::string& line, int width);
