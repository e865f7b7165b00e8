#pragma once

#include "base/bytes.h"
#include "gui/framed_window.h"

#include <map>

class GUIButton;
class GUIStringGadget;
class GUITextBox;

// Where an administrator approves or declines new clans. It is MainWindow->ClanRequest from the
// first request on, and hidden while none is left. Main thread only.
class ClanRequestWindow : public GUIFramedWindow {
public:
    ClanRequestWindow();

    void AddRequest(uint32_t user_id, const std::string& requester, const std::string& clan);

    void DrawChildren(int x, int y) override;
    void LayoutChildren() override;

protected:
    ~ClanRequestWindow() override = default;
    bool HandleMessage(const GUIMessage& message) override;

private:
    void Decide(bool approved);
    void ShowRequester(std::string_view name);

    GUITextBox* const requests_; // the clans' names, with the requesters' ids
    GUIButton *const approve_, *const decline_;
    GUIStringGadget *const reason_, *const requester_;
    std::map<intptr_t, std::string> names_; // of the requesters
};

void HandleClanRequest(ByteView packet);
