#pragma once

#include "card_views/card_sizes.h"
#include "card_views/fitted_card_text.h"
#include "cards/attribute_lists.h"
#include "gui/gui_object.h"

class GUINumberGadget;

// Bits of CardWindow::CardFlags. The others belong to the derived classes.
enum CardWindowFlag : uint32_t {
    CWF_DIMMED = 0x1,
    CWF_TRANSLUCENT = 0x2,
    CWF_GREEN_FRAME = 0x10,
    CWF_YELLOW_FRAME = 0x20, // unless it is green
    CWF_SPLIT_HALF = 0x40,   // set by the split card; a half is turned the other way round
    CWF_BLUE_NAME = 0x400,
    CWF_GREEN_NAME = 0x1000,
    CWF_DETAIL_VIEW = 0x4000, // the large view: it explains keywords and has three scales
    CWF_NUMERIC_PT = 0x8000,  // in play, numbers stand in place of a printed "*/*"
    CWF_NO_HELP = 0x40000,
};

// Shows one card, token, effect or pack, or without any the back of a card. All that it shows
// stands in its own copy of an attribute list. Whoever changes the card or its flags asks for the
// redraw. Main thread only.
class CardWindow : public GUIObject {
public:
    // Its ThingID is -1, and the halves of a split card are plain card windows, until the next
    // SetCardAttributes.
    CardWindow(int x, int y, int w, int h, const AttrList& card = NoAttributes);
    CardWindow() : CardWindow(0, 0, 1, 1) {}

    int CSize = -1; // until SetCSize
    int MinCSize = 0;
    bool KeepUpright = false; // a tapped card stands, with a label
    bool IsCovered = false;   // in a pile, where only one line of its name shows
    uint32_t CardFlags = 0;
    int ThingID = -1; // of an object in a duel; for the half of a split card its card id

    AttrList CardAttributes; // empty for no card

    // Records that it doesn't own, or null: the card as it is printed, against which changes are
    // shown in blue, and its translation.
    const AttrList* BaseAttributes = nullptr;
    const AttrList* LocalizedAttributes = nullptr;

    // Children
    GUIRef<CardWindow> FirstHalf, SecondHalf;
    GUIRef<GUINumberGadget> DamageGadget;

    // Shows a copy of the card; for an empty list the old one stays, without its halves. The
    // translation is looked up unless one is given.
    void SetCardAttributes(const AttrList& card, const AttrList* localized = nullptr);

    // One of the sizes of card_sizes.h. It lays out and redraws the parent, so size a window before
    // it gets one.
    virtual void SetCSize(int size, bool keep_upright);

    bool LiesSideways() const;  // a tapped card or a half, unless it is kept upright
    bool IAmASplitCard() const; // by its record it is one half of a split card

    // What the player can do with it, without the actions that he has chosen to hide.
    static int NActions(const AttrList& card);
    int NActions() const;    // a half also counts those of its whole card
    int FirstAction() const; // the attribute's id, or -1

    // The id of the attribute that names it among these targets, or -1.
    int Targetable(const AttrList& candidates) const;

    // Takes a gadget as its DamageGadget.
    void MakeDamageAssignmentButton(GUINumberGadget* gadget);
    void LayoutNumberGadget(GUINumberGadget* gadget) const;

    // The GUIObjectType of a card that can be played: its halves share its actions.
    static constexpr int PlayableCardType = 1020;

    void Draw(int x, int y) override;
    void LayoutChildren() override;
    bool HitTest(int x, int y) const override;
    void DoButtonEvent(ButtonEventType type, int x, int y, unsigned modifiers) override;
    void MouseIsNoLongerOverYou() override;
    std::string HelpText() const override;
    int GetHelpDelay() const override;

protected:
    ~CardWindow() override = default;

    // Rings the picture in a chosen colour (COLOR_*).
    virtual void DrawColorOutline(int x1, int x2, int y1, int y2, int colour);

    // Draws an effect in place of a card. It gets what Draw gets.
    virtual void DrawEffect(int x, int y);

    // Lines that stand above the card's own help.
    virtual std::string AdditionalHelpText() const { return {}; }

    // An empty window of the same kind, for a half.
    virtual CardWindow* MakeNewCardWindow() { return new CardWindow; }

    // Where cards are stacked, each half of a split card offers the actions of both.
    virtual bool IsInStackedZone() const { return false; }

private:
    friend class CardFace;

    ShownCard Shown() const;
    CardWindow* AddHalf(int card_id);
    const CardWindow* WholeCard() const; // of a half that can be played, else null

    void DrawCard(const CardPlace& place);
    void DrawUpright(const CardPlace& place);
    void DrawPicture(const AttrList& card, int card_id, const CardBox& box);
    void DrawHighlight(const CardPlace& place) const;
    int HighlightThickness() const;

    void ExplainKeywordAt(int x, int y) const;

    WrappedTextCache text_cache_;
};

// The explanation that is shown while the player presses a keyword on a large card, or null.
extern GUIRef<GUIObject> KeywordPopup;

// The number of a card's actions, hidden ones too.
int ActionsAvailable(const AttrList& card);

// The player's choice about those with ATTR_ACTION_HIDDEN.
bool HidesMarkedActions();

// The attributes of those that the player has not chosen to hide.
std::vector<uint32_t> ShownActions(const AttrList& card);
