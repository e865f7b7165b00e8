#pragma once

#include "client/purchase/payment_demand.h"
#include "gui/framed_window.h"

class CardWindow;

// Shows a demand and what the player lacks of it. He pays, buys what is missing or
// declines; the window ends with his answer.
class PaymentWindow : public GUIFramedWindow {
public:
    explicit PaymentWindow(PaymentDemand demand);

    const PaymentDemand& Demand() const { return demand_; } // as it was last checked

    // Checks the demand against the collection anew, and shows the result.
    void CalculatePayabilityState();

    // The test player's answer: buys what the first side lacks, or else pays with it.
    void AutomaticBuy();

    void DrawChildren(int x, int y) override;
    void LayoutChildren() override;

protected:
    ~PaymentWindow() override = default;
    bool HandleMessage(const GUIMessage& message) override;

private:
    // A fan of cards with their names: a side's objects, or the missing ones. Not shown when empty.
    struct Section {
        std::vector<int> CardIDs;
        std::vector<CardWindow*> Pictures;

        bool IsShown() const { return !CardIDs.empty(); }
    };
    struct SideView {
        Section Objects, Missing;
        GUIButton *Pay, *Buy;    // in the same place; the one that is disabled is hidden
        int Top = 0, Bottom = 0; // of its frame
    };

    GUIButton* Add(GUIButton* button);
    void Fill(Section& section, std::vector<int> card_ids);
    void PlacePictures(const Section& section, int top) const;
    int PlaceSections();
    void DrawSection(
        const Section& section, int x, int y, std::string_view heading, size_t name_steps) const;

    void Buy(size_t side);
    void Answer(const PaymentSide& side);

    PaymentDemand demand_;
    std::array<SideView, 2> sides_;
    GUIButton* const cancel_;
};
