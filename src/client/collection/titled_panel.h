#pragma once

#include "gui/gui_object.h"

// A part of a window with a brass edge and a heading, which shows its Title. It paints nothing
// between its borders, and passes the messages of its children on to its parent.
class TitledPanel : public GUIObject {
public:
    TitledPanel();

    int TitleRoom = 0; // what buttons take of the heading's right end

    void SetTitle(std::string title);
    void FillWith(GUIObject& child) const; // places it between the borders

    void Draw(int x, int y) override;

protected:
    ~TitledPanel() override = default;
    bool HandleMessage(const GUIMessage& message) override;
};
