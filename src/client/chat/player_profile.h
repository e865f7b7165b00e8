#pragma once

#include "base/bytes.h"
#include "gui/framed_window.h"

#include <optional>

// What the login server tells about another player, and the window that shows it. Main thread only.

struct PlayerProfile {
    std::string Name, RealName, EMail, Comment, Clan;
    uint16_t Constructed = 0, Limited = 0, Composite = 0; // ratings
    uint16_t Avatar = 0;
    uint32_t LogInTime = 0; // of this or the last log-in; 0 when it is not known
    uint32_t UserID = 0;
    bool IsLoggedIn = false;
};

// Nothing when the packet is too short.
std::optional<PlayerProfile> ReadProfile(ByteView packet);

// A link for a mail to this one address, whatever its owner has put into it.
std::string MailLink(std::string_view address);

// It goes when it is closed.
class PlayerInformationWindow : public GUIFramedWindow {
public:
    explicit PlayerInformationWindow(PlayerProfile profile);

    const PlayerProfile Profile;

    void DrawChildren(int x, int y) override;
    void DoButtonEvent(ButtonEventType type, int x, int y, unsigned modifiers) override;

protected:
    ~PlayerInformationWindow() override = default;
    void Leaving() override;
    bool HandleMessage(const GUIMessage& message) override;

private:
    int TextColumn() const; // beside the portrait
    void DrawPerson(int x, int y) const;
    void DrawRatings(int x, int y) const;
    bool IsOnEMail(int x, int y) const;

    TextureMap* const portrait_; // or null
};

constexpr size_t MostProfileWindows = 6;
extern std::vector<PlayerInformationWindow*> PInfoWins; // those that are open

// Opens the window of a profile, or brings back the one that shows this player.
void HandlePlayerProfile(ByteView packet);
