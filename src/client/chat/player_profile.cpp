#include "client/chat/player_profile.h"

#include "base/localised_text.h"
#include "client/chat/user_texts.h"
#include "client/games/table_seats.h"
#include "client/main_window.h"
#include "client/outer_main_window.h"
#include "gfx/font2.h"
#include "gfx/textures.h"
#include "gui/buttons.h"
#include "gui/default_fonts.h"
#include "gui/form_layout.h"
#include "gui/painting.h"
#include "gui/toolkit_messages.h"
#include "gui/web_pages.h"
#include "session/packet_table.h"

std::vector<PlayerInformationWindow*> PInfoWins;

namespace {

constexpr int message_okay = 0x400F4244;
constexpr int first_line = 12, line_step = 24; // the former below the title bar

// A byte tells its length.
std::string CountedText(ByteReader& reader, size_t longest)
{
    return reader.Part(reader.U8()).Text(longest);
}

TextureMap* LoadPortrait(int avatar)
{
    constexpr int last_avatar = 99; // a picture's name has room for no more
    if (avatar > last_avatar)
        return nullptr;
    return CurGfxDevice->LoadTextureIfThere(PortraitName(avatar));
}

std::string LogInText(const PlayerProfile& profile)
{
    if (!profile.LogInTime)
        return GetString("Not logged in.");
    const char* const format =
        profile.IsLoggedIn ? "Logged in since %s" : "Not logged in. Last login time: %s.";
    return SPrintF(GetFormat(format), LogInTimeText(profile.LogInTime));
}

} // namespace

std::optional<PlayerProfile> ReadProfile(ByteView packet)
{
    constexpr size_t longest_name = 29, longest_text = 127;
    ByteReader reader(packet);
    reader.At(12);
    const PlayerProfile profile = {
        .Name = CountedText(reader, longest_name),
        .RealName = CountedText(reader, longest_name),
        .EMail = CountedText(reader, longest_text),
        .Comment = CountedText(reader, longest_text),
        .Clan = CountedText(reader, longest_text),
        .Constructed = reader.U16(),
        .Limited = reader.U16(),
        .Composite = reader.U16(),
        .Avatar = reader.U16(),
        .LogInTime = reader.U32(),
        .UserID = reader.U32(),
        .IsLoggedIn = reader.U8() != 0,
    };
    // One more text follows, which nothing shows.
    return reader.Ok() ? std::optional(profile) : std::nullopt;
}

std::string MailLink(std::string_view address)
{
    constexpr std::string_view harmless =
        "abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789@._-+";
    std::string link = "mailto:";
    for (const char character : address) {
        if (harmless.find(character) != harmless.npos)
            link += character;
        else
            link += StringPrintF("%%%02X", uint8_t(character));
    }
    return link;
}

PlayerInformationWindow::PlayerInformationWindow(PlayerProfile profile)
    : GUIFramedWindow(0, 0, 480, 348, GetString("Player profile"), TitleBar::Both),
      Profile(std::move(profile)), portrait_(LoadPortrait(Profile.Avatar))
{
    X = (OuterMainWindow->Width - Width) / 2;
    Y = (OuterMainWindow->Height - Height) / 2;
    ResizableEdges = 0;
    Background = CurGfxDevice->LoadTexture("backgrnd/menublue.tga");
    GUIButton* const okay = AddAButton(0, 0, 90, message_okay, StandardOkay);
    GUIButton* const help = AddAHelpButton(0, 0, 90, "file:webhelp/information.htm");
    PlaceButtons(*this, {help, okay}, {.Right = 4, .Bottom = 4, .Between = 4});
    AddChild(okay);
    AddChild(help);
    PInfoWins.push_back(this);
}

void PlayerInformationWindow::Leaving()
{
    std::erase(PInfoWins, this);
    GUIFramedWindow::Leaving();
}

int PlayerInformationWindow::TextColumn() const
{
    return LeftBorder + 20 + (portrait_ ? portrait_->Width : 0);
}

void PlayerInformationWindow::DrawChildren(int x, int y)
{
    DrawPerson(x, y);
    DrawRatings(x, y);
    GUIFramedWindow::DrawChildren(x, y);
}

void PlayerInformationWindow::DrawPerson(int x, int y) const
{
    const int left = x + LeftBorder, top = y + TopBorder;
    const int text_width = Width - LeftBorder - RightBorder - 16;
    if (portrait_)
        CurGfxDevice->CopyTMap(left + 10, y + 40, portrait_);

    const NarrowClip clip(left, top, left + text_width - 1, y + Height - BottomBorder - 1);
    int line_y = top + first_line;
    const auto print = [&](std::string_view format, const std::string& text) {
        MedFont->PrintF(x + TextColumn(), line_y, format, text);
        line_y += line_step;
    };
    print("@z@Y%s", Profile.Name);
    if (!Profile.RealName.empty())
        print("@z@Y(%s)", Profile.RealName);
    if (!Profile.EMail.empty())
        print("@z@C%s", MarkupOf(Profile.EMail));
    if (!Profile.Clan.empty())
        print(GetFormat("@zMember of clan @Y%s."), Profile.Clan);

    MedFont->PrintF(left + 12, top + 108, "@z%s", LogInText(Profile));
    const FittedText comment =
        AttemptToFitStringToBox(Profile.Comment, {&MedFont, 1}, text_width - 12, 64);
    MedFont->PrintF(left + 12, top + 132, "@z@Y%s", comment.Text);
}

void PlayerInformationWindow::DrawRatings(int x, int y) const
{
    const int left = x + LeftBorder + 10, top = y + 222;
    const int right = left + Width - LeftBorder - RightBorder - 23, bottom = top + 79;
    const auto fill = [](int x1, int y1, int x2, int y2) {
        CurGfxDevice->ClearRegion(176, 146, 84, x1, y1, x2, y2); // brass
    };
    fill(left, top, right, top + 1);
    fill(left, bottom - 1, right, bottom);
    fill(left, top, left + 1, bottom);
    fill(right - 1, top, right, bottom);

    MedFont->Print(left, top - MedFont->LineHeight - 4, GetString("@zRATINGS"));
    const std::pair<const char*, int> ratings[] = {
        {"@zComposite: @Y%d", Profile.Composite},
        {"@zConstructed: @Y%d", Profile.Constructed},
        {"@zLimited: @Y%d", Profile.Limited},
    };
    int line_y = top + 8;
    for (const auto& [format, rating] : ratings) {
        MedFont->PrintF(left + 22, line_y, GetFormat(format), rating);
        line_y += line_step;
    }
}

bool PlayerInformationWindow::IsOnEMail(int x, int y) const
{
    const int top = TopBorder + first_line + line_step * (Profile.RealName.empty() ? 1 : 2);
    const int right = TextColumn() + MedFont->TextWidth(MarkupOf(Profile.EMail));
    return x >= TextColumn() + MedFont->SpaceWidth && x < right && y >= top &&
           y < top + MedFont->LineHeight;
}

void PlayerInformationWindow::DoButtonEvent(ButtonEventType type, int x, int y, unsigned modifiers)
{
    if (type == ButtonEventType::LeftRelease && IsOnEMail(x, y))
        ShowURL(MailLink(Profile.EMail));
    GUIFramedWindow::DoButtonEvent(type, x, y, modifiers);
}

bool PlayerInformationWindow::HandleMessage(const GUIMessage& message)
{
    if (message.Code != message_okay && message.Code != MessageCloseWindow)
        return GUIFramedWindow::HandleMessage(message);
    Destroy(this);
    return true;
}

void HandlePlayerProfile(ByteView packet)
{
    std::optional<PlayerProfile> profile = ReadProfile(packet);
    if (!profile)
        return LogShortPacket(packet);
    for (PlayerInformationWindow* window : PInfoWins) {
        if (window->Profile.UserID == profile->UserID) {
            window->UnMinimize();
            return ShowInFront(OuterMainWindow, window);
        }
    }
    if (PInfoWins.size() == MostProfileWindows)
        return;
    auto* const window = new PlayerInformationWindow(std::move(*profile));
    ShowInFront(OuterMainWindow, window);
    ActivateWindowAndOrBeep(window, "sounds/bell.wav");
}
