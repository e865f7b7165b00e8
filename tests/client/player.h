#pragma once

#include "base/bytes.h"
#include "client/spot.h"
#include "platform/os_events.h"

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

class GUITextBox;
class TempFolder;
struct Server; // client/test_server.h
struct WholeServer;

struct PlayerOptions {
    std::vector<std::string> Server; // the practice server's command line: {"--busy", "2"}
    std::vector<std::string> Client; // the client's
    std::string Folder;              // of the player, else a new one; may hold a data folder
    int Width = 0, Height = 0;       // of the window after SignIn, if not the program's own choice
    bool ReceiveThread = false;
    bool RunningClocks = false;
};

// A person in front of the whole client, which runs beside a practice server in the same thread:
//
//     Player player;
//     player.SignIn();
//     player.ServerSends(Packet(PacketServerQuestion).U32(7).Text("Shall we?"));
//     player.Click("Yes");
//     EXPECT_EQ(player.ServerGot(PacketResign).size(), 1u);
//
// After each action both sides work until they have nothing more to say. The clocks stand still
// meanwhile. What cannot be done, such as a click on something hidden, ends the process with the
// reason, the texts on the screen and a picture of it.
//
// There is one client in a process, since its globals are never reset. For a restart and for the
// program's end see child_process.h, for a second player guest.h.
class Player {
public:
    using Steps = std::function<void()>;
    using Texts = std::vector<std::string>;

    explicit Player(const PlayerOptions& options = {});
    ~Player();
    Player(const Player&) = delete;
    Player& operator=(const Player&) = delete;

    // The mouse. `held` is platform::ShiftHeld, CtrlHeld or both.
    void PointAt(const Spot& spot, unsigned held = 0);
    void Press(const Spot& spot, unsigned held = 0);
    void Release(unsigned held = 0); // where the pointer is
    void Click(const Spot& spot, unsigned held = 0);
    void DoubleClick(const Spot& spot, unsigned held = 0);
    void RightClick(const Spot& spot, unsigned held = 0);
    void Drag(const Spot& from, const Spot& to, unsigned held = 0);

    // The keyboard. A text may have \n, \t and \b, and \1 to \32 for Ctrl and a letter. Other keys
    // go by their scan codes, or by names like GUIKeyEscape.
    void Type(std::string_view text);
    void PressKey(unsigned key, unsigned held = 0);
    void Fill(const Spot& field, std::string_view text); // in place of what stands there

    void Resize(int width, int height);
    void OpenTab(const GUIObject* window, Caller caller = Caller::current()); // of the main window
    [[noreturn]] void CloseProgram();

    // Fills in the sign-in window. SignIn also waits until the player is in.
    void TryToSignIn(
        std::string_view name = "tester", std::string_view password = "secret",
        Caller caller = Caller::current());
    void SignIn(
        std::string_view name = "tester", std::string_view password = "secret",
        Caller caller = Caller::current());

    // Time passes half a second at a time, or a tick at a time while something moves.
    void Wait(platform::nanoseconds time);
    void WaitUntilNothingMoves(Caller caller = Caller::current());
    void Until(
        const std::function<bool()>& holds, platform::seconds limit = platform::seconds(60),
        Caller caller = Caller::current());
    void UntilShown(std::string_view text, Caller caller = Caller::current());

    // For what another thread or program does: the clocks stay as they are.
    void UntilInRealTime(const std::function<bool()>& holds, Caller caller = Caller::current());

    // Lets both sides work, after the test has done something behind the player's back.
    void Settle();

    // What can be seen, without markup and with single blanks between words and lines. Shows asks
    // for a part of a text. Texts go from top to bottom, and from left to right.
    bool Shows(std::string_view text, const GUIObject* within = nullptr);
    Texts ShownTexts(const GUIObject* within = nullptr);
    Texts Boxes() const;                         // the texts of dialog boxes, the front one last
    Texts LinesOf(const GUITextBox* list) const; // also those that one has to scroll to

    // The objects of a class that aren't hidden, the front one first; the only one; the one nearest
    // to a spot, such as the check box of a label.
    template <class Object>
    std::vector<Object*> All(const GUIObject* within = nullptr) const
    {
        std::vector<Object*> found;
        for (GUIObject* object : Objects(within, Is<Object>))
            found.push_back(dynamic_cast<Object*>(object));
        return found;
    }
    template <class Object>
    Object* The(const GUIObject* within = nullptr, Caller caller = Caller::current())
    {
        return dynamic_cast<Object*>(Only(Objects(within, Is<Object>), caller));
    }
    template <class Object>
    Object* Near(const Spot& spot)
    {
        return dynamic_cast<Object*>(Nearest(Objects(nullptr, Is<Object>), spot));
    }

    // What has this in its balloon help, for buttons without words.
    GUIObject* WithHelp(std::string_view text, Caller caller = Caller::current());

    // The server. A new one knows nobody.
    Server& TheServer();
    void StartServer(const std::vector<std::string>& command_line = {});
    void StopServer();
    void ServerSends(const ByteWriter& packet);   // on the login line, to all who are signed in
    std::vector<Bytes> ServerGot(int type) const; // on any line, the oldest first

    // The player's folder is the running one.
    std::string ReadFile(const std::string& name) const; // empty when it isn't there
    std::string ClientLog() const { return ReadFile("game.log"); }
    std::string OpenedPage(Caller caller = Caller::current()); // the next that the browser got
    void SavePicture(const std::string& path, Caller caller = Caller::current());

    [[noreturn]] void GiveUp(const std::string& reason, Caller caller = Caller::current());

private:
    template <class Object>
    static bool Is(const GUIObject* object)
    {
        return dynamic_cast<const Object*>(object);
    }
    static std::vector<GUIObject*> Objects(const GUIObject* within, bool (*is)(const GUIObject*));
    GUIObject* Only(const std::vector<GUIObject*>& objects, Caller caller);
    GUIObject* Nearest(const std::vector<GUIObject*>& objects, const Spot& spot);

    void EnterFolder();
    void LetTimePass(platform::nanoseconds most);

    ScreenPoint Find(const Spot& spot);
    void MoveTo(ScreenPoint point, unsigned held);
    void Aim(const Spot& spot, unsigned held);
    void Button(platform::MouseButton button, bool down, unsigned held, bool second = false);
    void Hold(unsigned held);
    void Do(const platform::Event& event);

    const PlayerOptions options_;
    std::unique_ptr<TempFolder> own_folder_;
    std::unique_ptr<WholeServer> server_;
    ScreenPoint pointer_{};
    bool button_is_down_ = false;
    unsigned held_ = 0;
    size_t pages_seen_ = 0;
};
