#pragma once

#include "client/collection/collection_rows.h"
#include "gui/gui_object.h"

class CollectionCardWindow;

// Pages of cards in pockets, as many to a page as fit, each with its counts. Only the page that is
// shown has windows. The parent hears what the player does (CollectionViewMessage). Main thread
// only.
class Binder : public GUIObject {
public:
    // In a trade all copies are for trade, and only the one count is shown.
    explicit Binder(bool shows_marks) : GUIObject(0, 0, 0, 0), shows_marks_(shows_marks) {}

    std::string EmptyText; // stands on the page when there are no cards

    // The page stays, as far as there are cards for it.
    void SetRows(std::vector<CollectionRow> rows);
    void Select(int card_id); // 0 for none

    // From 0
    int Page() const;
    int NPages() const;
    void TurnTo(int page);
    void TurnToSelection();

    void Draw(int x, int y) override;
    void LayoutChildren() override;

protected:
    ~Binder() override = default;
    bool HandleMessage(const GUIMessage& message) override { return Send(Parent, message); }

private:
    struct Grid;
    Grid Pockets() const;
    void FillPage();

    const bool shows_marks_;
    std::vector<CollectionRow> rows_;
    int open_at_ = 0; // a row that is on the page, or would be if there were so many
    int selected_ = 0;
    std::vector<CollectionCardWindow*> cards_;
};
