// The whole client, with files to mend and servers that answer well or badly.
#include "base/files.h"
#include "base/ticks.h"
#include "build_folders.h"
#include "client/child_process.h"
#include "client/outer_main_window.h"
#include "client/player.h"
#include "client/tutorial/pupil.h"
#include "client/update/download_error_window.h"
#include "client/update/download_window.h"
#include "client/update/scripted_web.h"
#include "client/update/updates.h"
#include "gfx/gfx_device.h"
#include "gfx/textures.h"
#include "gui/animation.h"
#include "gui/buttons.h"
#include "practice/pack/packer.h"
#include "practice/world/updates/list_writer.h"
#include "session/login_session.h"
#include "temp_folder.h"

#include <gmock/gmock.h>
#include <sys/prctl.h>
#include <sys/wait.h>

#include <csignal>

using namespace std::chrono_literals;
using namespace testing;
namespace fs = std::filesystem;

namespace {

std::string TextOf(const Bytes& bytes)
{
    return {bytes.begin(), bytes.end()};
}

std::string WorldFile(const std::string& name)
{
    std::ifstream file(WorldFolder + "/" + name, std::ios::binary);
    return {std::istreambuf_iterator<char>(file), {}};
}

// Somebody else's web server, for the files of a folder.
class ForeignWebServer {
public:
    explicit ForeignWebServer(const std::string& folder) : process_(fork())
    {
        if (process_ != 0)
            return;
        prctl(PR_SET_PDEATHSIG, SIGKILL);
        execlp(
            "python3", "python3", "-m", "http.server", "--bind", address_text.c_str(),
            "--directory", folder.c_str(), std::to_string(port).c_str(), nullptr);
        std::_Exit(1);
    }
    ~ForeignWebServer()
    {
        kill(process_, SIGKILL);
        waitpid(process_, nullptr, 0);
    }

    bool Listens() const { return SocketConnection().InitSocket(port, address, true); }

    const std::string Url = "http://" + address_text + ":" + std::to_string(port) + "/";

private:
    static constexpr uint16_t port = 9880;
    const pid_t process_;
};

class UpdatesTest : public Test {
protected:
    // Gives the player a data folder of their own, to take files out of.
    void CopyDataFolder()
    {
        fs::copy(WorldFolder + "/default", folder.Path("default"), fs::copy_options::recursive);
    }

    // In place of the world's.
    void List(const Lines& lines)
    {
        folder.Write("master.lst", WriteFileList(lines));
        folder.Write("updated.lst", WriteFileList({}));
    }

    void Start()
    {
        player.emplace(PlayerOptions{
            .Server = {"--files", WorldFolder + "/download"}, .Folder = folder.Path()});
    }

    ScriptedWeb& StartWithScript()
    {
        Start();
        return ScriptedWeb::Join(player->TheServer());
    }

    void SignInAndWait()
    {
        player->SignIn();
        player->Wait(2s);
    }

    void SignOut()
    {
        Session.LogOut();
        player->Settle();
    }

    // What the practice server has sent since the last call.
    Lines TakeDownloads()
    {
        Lines downloads;
        for (const std::string& line : std::exchange(player->TheServer().Log, {}))
            if (line.starts_with("download "))
                downloads.push_back(line.substr(line.find('/')));
        return downloads;
    }

    // The files whose names have this in them, in all folders.
    Lines FilesWith(std::string_view part) const
    {
        Lines names;
        for (const auto& entry : fs::recursive_directory_iterator(folder.Path()))
            if (entry.path().filename().string().find(part) != std::string::npos)
                names.push_back(fs::relative(entry.path(), folder.Path()));
        return names;
    }

    FileDownload::Status Finish(FileDownload& download)
    {
        using enum FileDownload::Status;
        player->UntilInRealTime([&] {
            const auto status = download.Update();
            return status != Connecting && status != Receiving;
        });
        return download.Update();
    }

    static DownloadWindow& Strip() { return *OuterMainWindow->DownloadWin; }
    void OpenLog() { player->Click(player->The<GUIButton>(&Strip())); }

    const TempFolder folder;
    std::optional<Player> player;
};

TEST_F(UpdatesTest, MendsWhatIsOldDamagedOrMissingOnce)
{
    CopyDataFolder();
    fs::remove(folder.Path("default/webhelp/store.htm"));
    folder.Write("DefStrings.txt", WorldFile("old/defstrings.txt"));
    folder.Write("legality.cfg", WorldFile("default/legality.cfg") + "\n");
    fs::create_directory(folder.Path("WebHelp"));
    Start();
    player->SignIn();
    EXPECT_TRUE(player->Shows("0%", &Strip()));
    player->UntilShown("Welcome!");
    EXPECT_TRUE(Strip().IsHidden());
    EXPECT_THAT(
        TakeDownloads(), UnorderedElementsAre(
                             MatchesRegex("/patches/defstrings.dif: 200 OK, [0-9]{3} bytes"),
                             StartsWith("/legality.cfg: 200"), StartsWith("/brklinks.txt: 200"),
                             StartsWith("/webhelp/store.htm: 200")));
    EXPECT_EQ(folder.Read("DefStrings.txt"), WorldFile("default/defstrings.txt"));
    EXPECT_EQ(folder.Read("legality.cfg"), WorldFile("default/legality.cfg"));
    EXPECT_EQ(folder.Read("WebHelp/store.htm"), WorldFile("default/webhelp/store.htm"));
    EXPECT_THAT(FilesWith("store.htm"), SizeIs(1));
    EXPECT_THAT(FilesWith(".dif"), IsEmpty());

    SignOut();
    SignInAndWait();
    EXPECT_THAT(TakeDownloads(), ElementsAre(StartsWith("/brklinks.txt")));
    for (int tick = 0; tick < 3601; ++tick)
        GUITick();
    player->Wait(1s);
    EXPECT_THAT(TakeDownloads(), ElementsAre(StartsWith("/brklinks.txt")));
}

TEST_F(UpdatesTest, MissingPicturesComeByThemselves)
{
    CopyDataFolder();
    const std::string early = "cardpics/new/01001.png", late = "cardpics/new/01002.png";
    fs::remove(folder.Path("default/" + early));
    fs::remove(folder.Path("default/" + late));
    const std::string packed = TextOf(PackFile(AsBytes(WorldFile("default/" + late))));
    folder.Write(late, packed.substr(0, packed.size() - 1)); // a damaged one is as good as none
    Start();
    const TextureMap* const missed = CurGfxDevice->LoadTexture(early);
    EXPECT_TRUE(missed->Attributes & TexturePlaceholder);
    CurGfxDevice->LoadTexture("roombms/100000000.rle"); // no file can stand for this one
    CurGfxDevice->LoadTexture("decks/main.dec");        // and this is no picture
    SignInAndWait();
    EXPECT_GT(missed->Width, 1);

    auto* const shown = new GUIBackdropWindow(CurGfxDevice->LoadTexture(late), 0, 0);
    shown->Width = shown->Height = 100;
    OuterMainWindow->AddChildToHead(shown);
    player->Wait(1s);
    EXPECT_GT(shown->Texture->Width, 1);
    EXPECT_THAT(
        TakeDownloads(), UnorderedElementsAre(
                             StartsWith("/" + early + ": 200"), StartsWith("/" + late + ": 200"),
                             StartsWith("/brklinks.txt")));
    const std::string log = player->ClientLog(), line = "missing picture cardpics\\new\\01001.png";
    EXPECT_THAT(log, HasSubstr(line));
    EXPECT_EQ(log.find(line), log.rfind(line));
}

TEST_F(UpdatesTest, APictureIsCheckedAgainstItsLine)
{
    List({FileLine("D", "CardPics\\new\\77777.png", "another picture")});
    StartWithScript().Answers["/cardpics/new/77777.png"] = ScriptedWeb::File("a picture");
    player->SignIn();
    CurGfxDevice->LoadTexture("cardpics/new/77777.png");
    player->Wait(1s);
    EXPECT_THAT(Strip().Errors(), ElementsAre(StartsWith("Checksum failure")));
}

TEST_F(UpdatesTest, EachBadAnswerGivesOneErrorAndChangesNothing)
{
    const std::string ok = "HTTP/1.1 200 OK\r\n";
    const struct {
        std::string Name;
        ScriptedWeb::Answer Answer;
        std::string Error;
    } cases[] = {
        {"a", {"HTTP/1.1 404 x\r\n\r\nnew"}, "HTTP error .* a.tmp[0-9]+: Code 404, Not Found."},
        {"b", {"HTTP/1.1 500 x\r\n\r\nnew"}, ".* Code 500, Internal Server Error."},
        {"c", {"HTTP/1.1 302 x\r\nLocation: /good\r\n\r\n"}, ".* Code 302, Found."},
        {"d", {"HTTP/1.1 fine\r\n\r\nnew"}, ".* Code 0, Unknown HTTP Error."},
        {"e", ScriptedWeb::File("nEw"), "Checksum failure while downloading e, .*"},
        {"f", {ok + "Content-Length: 4\r\n\r\nnew"}, "Lost connection .* file: f."},
        {"g", {ok + "Transfer-Encoding: chunked\r\n\r\n3\r\nnew\r\nx\r\n"}, "Lost .* file: g."},
        {"h", {ok + std::string(20'000, 'x'), false}, "Bad ContentLength Header Information."},
        {"i", {ok + "Content-Length: 3\r\n\r\nn", false}, "Receiving file i.tmp.* timed out, .*"},
    };
    Lines lines;
    for (const auto& bad : cases) {
        lines.push_back(FileLine("C", bad.Name, "new"));
        folder.Write(bad.Name, "old");
    }
    for (const char* good : {"chunks", "endless"})
        lines.push_back(FileLine("C", good, "new"));
    List(lines);
    ScriptedWeb& web = StartWithScript();
    for (const auto& bad : cases)
        web.Answers["/" + bad.Name] = bad.Answer;
    web.Answers["/chunks"] = {
        ok + "Transfer-Encoding: chunked\r\n\r\n3\r\nnew\r\n0\r\n\r\n", false};
    web.Answers["/endless"] = {ok + "\r\nnew"};

    SignInAndWait();
    EXPECT_TRUE(player->Shows("33%", &Strip()));
    for (int leap = 0; leap < 7; ++leap) { // the login server must be heard in between
        EXPECT_THAT(Strip().Errors(), SizeIs(std::size(cases) - 1));
        platform::AdvanceClocks(52s);
        player->ServerSends(Packet(PacketLoginAccepted));
    }
    ASSERT_THAT(Strip().Errors(), SizeIs(std::size(cases)));
    for (size_t i = 0; i < std::size(cases); ++i) {
        EXPECT_THAT(Strip().Errors()[i], MatchesRegex(cases[i].Error));
        EXPECT_EQ(folder.Read(cases[i].Name), "old");
    }
    player->Wait(1s);
    EXPECT_EQ(folder.Read("chunks"), "new");
    EXPECT_EQ(folder.Read("endless"), "new");
    EXPECT_THAT(FilesWith(".tmp"), IsEmpty());
}

TEST_F(UpdatesTest, TheLogPagesAndFailedFilesAreTriedAgain)
{
    List({FileLine("C", "a@Rb", "new"), FileLine("C", "second", "new")});
    ScriptedWeb& web = StartWithScript();
    SignInAndWait();
    OpenLog();
    OpenLog();
    const auto* const log = player->The<DownloadErrorReportingWindow>();
    EXPECT_TRUE(player->Shows("a@Rb", log));
    EXPECT_FALSE(player->Shows("Prev"));
    player->Click("Next");
    EXPECT_TRUE(player->Shows("second", log));
    EXPECT_FALSE(player->Shows("Next", log));
    player->Click("Prev");
    EXPECT_TRUE(player->Shows("a@Rb", log));
    player->Click("OK");
    EXPECT_FALSE(OuterMainWindow->DownloadErrors);
    EXPECT_TRUE(Strip().IsHidden());

    web.Answers["/a@rb"] = ScriptedWeb::File("new");
    for (int tick = 0; tick < 3590; ++tick)
        Strip().HandleTimerTick();
    player->Wait(1s);
    EXPECT_EQ(folder.Read("a@Rb"), "");
    player->Wait(5s);
    EXPECT_EQ(folder.Read("a@Rb"), "new");
    EXPECT_THAT(Strip().Errors(), ElementsAre(HasSubstr("second")));
}

TEST_F(UpdatesTest, WithoutAServerOrAPlaceThereIsAnError)
{
    const ScriptedWeb& web = StartWithScript();
    const std::string occupied = "b.tmp" + std::to_string(GetTimerCount());
    folder.Write(occupied, "of another client");
    folder.Write("b.tmp7", "of one that was killed");
    fs::last_write_time(folder.Path("b.tmp7"), fs::file_time_type::clock::now() - 2h);
    folder.Write("c/file", "");
    const struct {
        std::string Url, Name, Error;
    } cases[] = {
        {"http://" + address_text + ":1/a", "a", "Server is unavailable."},
        {"http://", "a", "Could not resolve server address http://, "},
        {web.Url + "a\r\nX: y", "a", "Unable to open destination file a for output."},
        {web.Url + "brklinks.txt", "b", "Temp file " + occupied + " exists, "},
        {web.Url + "brklinks.txt", "c", "c is either open by another application or "},
        {web.Url + "brklinks.txt", "c/file/d", "Unable to open tmp file c/file/d.tmp"},
    };
    for (const auto& [url, name, error] : cases) {
        FileDownload download(url, name, DownloadAlways);
        EXPECT_EQ(Finish(download), FileDownload::Status::Failed);
        EXPECT_THAT(download.ErrorText(), StartsWith(error));
    }
    EXPECT_THAT(FilesWith(".tmp"), ElementsAre(occupied));
}

TEST_F(UpdatesTest, AnInvalidListIsReportedAndThePlayerGoesOn)
{
    std::string list = WorldFile("default/updated.lst");
    list[list.find("defstrings")] = 'D';
    CopyDataFolder();
    folder.Write("default/updated.lst", list);
    folder.Write("legality.cfg", WorldFile("default/legality.cfg") + "\n");
    Start();
    player->SignIn();
    EXPECT_THAT(player->Boxes(), ElementsAre(StartsWith("Validity check of download list failed")));
    player->Click("OK");
    player->UntilShown("Welcome!");
    EXPECT_THAT(TakeDownloads(), ElementsAre(StartsWith("/brklinks.txt")));
}

TEST_F(UpdatesTest, AFailedPatchEndsInTheWholeFileAndInNoMorePatches)
{
    List({
        FileLine("C", "a", "new a"),
        FileLine("C", "b", "new b"),
        PatchLine("a.dif", "a", "old a", "new a"),
        PatchLine("b.dif", "b", "old b", "new b"),
    });
    folder.Write("a", "old a");
    folder.Write("b", "old b");
    ScriptedWeb& web = StartWithScript();
    web.Answers["/a.dif"] = ScriptedWeb::File("\5bad a");
    web.Answers["/b.dif"] = ScriptedWeb::File("\5new b");
    web.Answers["/a"] = ScriptedWeb::File("not a");
    web.Answers["/b"] = ScriptedWeb::File("new b");
    SignInAndWait();
    player->Wait(1s);
    EXPECT_THAT(web.Paths, IsSupersetOf({"/a.dif", "/a", "/b.dif", "/b"}));
    EXPECT_THAT(Strip().Errors(), ElementsAre(StartsWith("Checksum failure while downloading a")));
    EXPECT_EQ(folder.Read("a"), "old a");
    EXPECT_EQ(folder.Read("b"), "new b");
    EXPECT_THAT(FilesWith(".dif"), IsEmpty());

    SignOut();
    web.Paths.clear();
    SignInAndWait();
    EXPECT_THAT(web.Paths, UnorderedElementsAre("/a", "/brklinks.txt"));
}

TEST_F(UpdatesTest, NamesThatLeadElsewhereAskForNothing)
{
    CopyDataFolder();
    List({FileLine("C", "..\\x", ""), FileLine("C", "Default\\x", "")});
    const ScriptedWeb& web = StartWithScript();
    player->SignIn();
    for (const char* name : {"..\\icons\\x1.tga", "/icons/x2.tga", "c:\\icons\\x3.tga"})
        CurGfxDevice->LoadTexture(name);
    player->Wait(3s);
    EXPECT_THAT(web.Paths, ElementsAre("/brklinks.txt"));
    EXPECT_THAT(Strip().Errors(), AllOf(SizeIs(4), Each(StartsWith("Unable to open destination"))));
}

// A name in a list, and one that a patch would have on its way, must not cost the player a deck.
TEST_F(UpdatesTest, WhatThePlayerMakesIsNeverFetched)
{
    const Lines own = {
        "decks\\Mine.dec", "autosave\\unsaved.dec", "trades\\bob.dat", "mygames.Tester.dat",
        "tester.DAT",      "valdrin.pref",          "win.cfg",         "lastlogin.txt"};
    Lines lines = {
        FileLine("C", "Decks\\ThemeDecks\\new.dec", "new"), FileLine("C", "default.pref", "new"),
        FileLine("C", "a", "new a"), PatchLine("decks/Mine.dec", "a", "old a", "new a")};
    for (const std::string& name : own)
        lines.push_back(FileLine("C", name, "new"));
    List(lines);
    folder.Write("a", "old a");
    folder.Write("decks/mine.dec", "mine");
    ScriptedWeb& web = StartWithScript();
    SignInAndWait();
    EXPECT_THAT(
        web.Paths,
        UnorderedElementsAre("/decks/themedecks/new.dec", "/default.pref", "/a", "/brklinks.txt"));
    EXPECT_EQ(folder.Read("decks/mine.dec"), "mine");
    for (const std::string& name : own) {
        EXPECT_THAT(player->ClientLog(), HasSubstr(" " + name + "\n"));
        EXPECT_FALSE(WriteInPlace(name, AsBytes("new"), platform::Permissions::OfNewFile)) << name;
    }
}

// Pictures of the program itself, too.
TEST_F(UpdatesTest, NoDamagedFileKeepsThePlayerOut)
{
    Lines names = {
        "buttons/icnok.png", "sounds/bell.wav", "webhelp/store.htm", "scripts/1.scr",
        "scripts/2.scr"};
    for (const auto& entry : fs::directory_iterator(WorldFolder + "/default"))
        if (entry.is_regular_file())
            names.push_back(entry.path().filename());
    const std::string packed = TextOf(PackFile(AsBytes("content")));
    for (const std::string& damaged :
         {std::string(), std::string(3000, '\0'), "{\n(\xFF" + packed, packed.substr(0, 40)}) {
        const TempFolder own_folder;
        for (const std::string& name : names)
            own_folder.Write(name, damaged);
        EXPECT_EQ(0, InChildProcess([&] {
                      Player alone({
                          .Server = {"--files", WorldFolder + "/download"},
                          .Folder = own_folder.Path(),
                      });
                      alone.SignIn();
                      alone.UntilShown("Welcome!");
                      EXPECT_THAT(alone.Boxes(), IsEmpty());
                      StartTutorial(alone, 1);
                      EXPECT_TRUE(ThePopup(alone)) << "the data folder has this script, too";
                      StartTutorial(alone, 2);
                      EXPECT_TRUE(TheDuel().Seats().Replaying);
                      alone.CloseProgram();
                  }));
        for (const char* name : {"cards.dat", "strconst.dat", "legality.cfg", "webhelp/store.htm"})
            EXPECT_EQ(own_folder.Read(name), WorldFile("default/" + std::string(name))) << name;
    }
}

TEST_F(UpdatesTest, FilesCountUnpackedAndUntranslated)
{
    const std::string packed = TextOf(PackFile(AsBytes("content")));
    const std::string damaged = packed.substr(0, packed.size() - 2);
    folder.Write("language.dat", "German\n1\n");
    folder.Write("fine", packed);
    folder.Write("damaged", damaged);
    folder.Write("old", TextOf(PackFile(AsBytes("con"))));
    for (const char* name : {"German/fine", "German/damaged", "German/old"})
        folder.Write(name, "Inhalt");
    List({
        FileLine("C", "fine", "content"),
        FileLine("C", "damaged", "content"),
        FileLine("C", "old", "content"),
        PatchLine("old.dif", "old", "con", "content"),
    });
    ScriptedWeb& web = StartWithScript();
    web.Answers["/damaged"] = ScriptedWeb::File(packed);
    web.Answers["/old.dif"] = ScriptedWeb::File({"\x83\0\4tent", 7});
    web.Answers["/brklinks.txt"] = ScriptedWeb::File(damaged);
    SignInAndWait();
    EXPECT_THAT(web.Paths, UnorderedElementsAre("/damaged", "/old.dif", "/brklinks.txt"));
    EXPECT_EQ(folder.Read("damaged"), packed);
    EXPECT_EQ(folder.Read("old"), "content");
    EXPECT_EQ(folder.Read("German/old"), "Inhalt");
    EXPECT_THAT(Strip().Errors(), ElementsAre(HasSubstr("while downloading brklinks.txt")));
}

TEST_F(UpdatesTest, OnlyACheckedFileStaysAProgram)
{
    List({FileLine("C", "checked", "new"), FileLine("C", "added", "new")});
    for (const char* name : {"checked", "brklinks.txt"}) {
        folder.Write(name, "old");
        fs::permissions(folder.Path(name), fs::perms::owner_all);
    }
    ScriptedWeb& web = StartWithScript();
    web.Answers["/checked"] = web.Answers["/added"] = ScriptedWeb::File("new");
    SignInAndWait();
    EXPECT_EQ(folder.Read("checked") + folder.Read("added"), "newnew");
    EXPECT_EQ(access("checked", X_OK), 0);
    EXPECT_NE(access("added", X_OK), 0);
    EXPECT_NE(access("brklinks.txt", X_OK), 0);
}

TEST_F(UpdatesTest, NoWorkingFileOutlivesTheSessionOrTheProgram)
{
    const int status = InChildProcess([&] {
        StartWithScript().Answers["/brklinks.txt"] = {"HTTP/1.1 200 OK\r\n\r\nslow", false};
        SignInAndWait();
        EXPECT_THAT(FilesWith(".tmp"), SizeIs(1));
        SignOut();
        EXPECT_THAT(FilesWith(".tmp"), IsEmpty());
        SignInAndWait();
        EXPECT_THAT(FilesWith(".tmp"), SizeIs(1));
        player->CloseProgram();
    });
    EXPECT_EQ(status, 0);
    EXPECT_THAT(FilesWith(".tmp"), IsEmpty());
}

TEST_F(UpdatesTest, TheCheckStopsWhenTheSessionEndsMeanwhile)
{
    Start();
    player->SignIn();
    Destroy(&Strip());
    AddWindozeMessageHandler([](const platform::Event&) { Session.DoPass(); });
    Session.LogOut(); // wakes the loop that the check runs between its files
    EXPECT_FALSE(BeginUpdates());
    EXPECT_FALSE(Session.IsLoggedIn);
    player->UntilShown("User Name");
}

TEST_F(UpdatesTest, DownloadsGoThroughTheProxyOfTheSettings)
{
    RealTCPConnection proxy;
    proxy.Listen(0, address);
    folder.Write(
        "settings", "UseProxy=1\nProxyAddress=" + address_text + "\nProxyPort=" +
                        std::to_string(proxy.Port()) + "\nProxyAuthorization=c2VjcmV0\n");
    StartWithScript().Url = "http://files.example/";
    SignInAndWait();
    const auto line = proxy.Accept();
    ASSERT_TRUE(line);
    Bytes request(1000);
    request.resize(line->Receive(request));
    EXPECT_THAT(TextOf(request), StartsWith("GET http://files.example/brklinks.txt HTTP/1.1\r\n"));
    EXPECT_THAT(TextOf(request), HasSubstr("\nProxy-Authorization: basic c2VjcmV0\r\n"));
    EXPECT_THAT(player->ClientLog(), Not(HasSubstr("c2VjcmV0")));
}

TEST_F(UpdatesTest, GetsAlongWithAForeignWebServer)
{
    const TempFolder served;
    served.Write("brklinks.txt", "");
    served.Write("help/a page.htm", "text");
    const ForeignWebServer foreign(served.Path());
    List({FileLine("C", "Help\\A Page.htm", "text"), FileLine("C", "lacking", "")});
    StartWithScript().Url = foreign.Url;
    player->UntilInRealTime([&] { return foreign.Listens(); });
    SignInAndWait();
    player->UntilInRealTime([] { return !Strip().Errors().empty(); });
    EXPECT_EQ(folder.Read("Help/A Page.htm"), "text");
    EXPECT_THAT(Strip().Errors(), ElementsAre(MatchesRegex(".*lacking.*Code 404, Not Found.")));

    const auto fetch = [&] {
        FileDownload download(foreign.Url + "help/a page.htm", "copy", 0);
        return Finish(download);
    };
    EXPECT_EQ(fetch(), FileDownload::Status::Stored);
    EXPECT_EQ(fetch(), FileDownload::Status::NotModified);
    EXPECT_EQ(folder.Read("copy"), "text");
    fs::remove(folder.Path("copy"));
    EXPECT_EQ(fetch(), FileDownload::Status::Stored);
}

} // namespace
