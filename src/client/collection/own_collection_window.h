#pragma once

#include "client/collection/collection_window.h"

// The browser on MyCollection, in which the player marks copies for trade and opens packs.
class OwnCollectionWindow : public CollectionWindow {
public:
    explicit OwnCollectionWindow(GUIObject* parent);

protected:
    ~OwnCollectionWindow() override = default;
    bool HandleMessage(const GUIMessage& message) override;

private:
    std::string ReviewSelection(const CollectionRow& row) override;
    void ActOnDoubleClick() override { AskToOpen(); }
    std::string EmptyText() const override;

    void Mark(bool for_trade, bool all);
    void AskToOpen();

    GUIButton *const for_trade_, *const keep_, *const open_;
};
