// The Player's client and server, and the time that passes for them.
#include "client/player.h"

#include "build_folders.h"
#include "client/child_process.h"
#include "client/guest.h"
#include "client/test_server.h"
#include "client/wires.h"
#include "gallery/png_file.h"
#include "gfx/gfx_device.h"
#include "gui/animation.h"
#include "gui/event_routing.h"
#include "gui/redraw.h"
#include "session/login_session.h"
#include "shell/startup.h"
#include "temp_folder.h"

#include <algorithm>
#include <cstdio>
#include <thread>

using namespace std::chrono_literals;

namespace {

constexpr int64_t start_time = 1'800'000'000;
constexpr platform::nanoseconds tick = 1'000'000'000ns / 64;
constexpr platform::nanoseconds longest_step = 500ms;
constexpr int gave_up = 3; // the exit status; the client's own are 0 and 1

// What other threads and programs get, by the real clock.
constexpr auto patience = 20s;

constexpr char opened_pages[] = "browser/opened";

Player* the_player = nullptr;

// Stands in for the player's browser.
void InstallBrowser(const std::string& folder)
{
    std::filesystem::create_directories("browser");
    std::ofstream("browser/xdg-open")
        << "#!/bin/sh\necho \"$1\" >> '" << folder << "/" << opened_pages << "'\n";
    std::filesystem::permissions("browser/xdg-open", std::filesystem::perms::owner_all);
    std::filesystem::remove(opened_pages);
    setenv("PATH", (folder + "/browser:" + std::getenv("PATH")).c_str(), 1);
}

bool IsUnderWay(const std::vector<WireEnd>& ends)
{
    return std::ranges::any_of(ends, [](const WireEnd& end) { return end.UndeliveredBytes > 0; });
}

// One that has been woken counts, also while it waits for a processor. The sound card's doesn't.
bool AnotherThreadWorks()
{
    for (const auto& thread : std::filesystem::directory_iterator("/proc/self/task")) {
        std::string status; // "id (name) state ..."
        std::getline(std::ifstream(thread.path() / "stat"), status);
        const bool is_another = std::atoi(status.c_str()) != gettid();
        if (is_another && status.find("(SDL") == status.npos && status.find(") R ") != status.npos)
            return true;
    }
    return false;
}

} // namespace

Player::Player(const PlayerOptions& options) : options_(options)
{
    if (std::exchange(the_player, this)) {
        std::fputs("There is one Player in a process: see child_process.h\n", stderr);
        std::_Exit(gave_up);
    }
    EnterFolder();
    if (!options.RunningClocks) {
        platform::StopClocks();
        platform::SetWallTime(start_time);
    }

    std::vector<std::string> words = {"", "-M", address_text};
    words.insert(words.end(), options.Client.begin(), options.Client.end());
    std::vector<char*> arguments;
    for (std::string& word : words)
        arguments.push_back(word.data());
    Session.Be_MultiThreaded = options.ReceiveThread;
    BeginProgram(ClientProgram({}));
    StartClient(arguments);
    StartServer(options.Server);
    Settle();
}

Player::~Player()
{
    ExitCallback();
    server_ = nullptr;
    std::filesystem::current_path("/");
    on_exit([](int status, void*) { EndTestProcess(status); }, nullptr);
}

void Player::EnterFolder()
{
    if (options_.Folder.empty())
        own_folder_ = std::make_unique<TempFolder>();
    std::filesystem::current_path(own_folder_ ? own_folder_->Path() : options_.Folder);
    const std::string folder = std::filesystem::current_path();
    const bool is_installation = std::filesystem::exists("default");
    setenv("FAKECD", (is_installation ? folder : WorldFolder).c_str(), 1);
    setenv("LOGFILENAME", (folder + "/game.log").c_str(), 1);
    setenv("VALDRIN_SETTINGS", (folder + "/settings").c_str(), 1);
    setenv("VALDRIN_MESSAGES", "stderr", 1);
    setenv("SDL_VIDEODRIVER", "dummy", 0); // a benchmark may want a real screen
    setenv("SDL_AUDIODRIVER", "dummy", 0); // a test may have a sound card of its own
    InstallBrowser(folder);
}

void Player::Settle()
{
    // Some never stop talking, such as the test player in a game.
    constexpr int most_passes = 300, quiet_passes = 3;
    std::vector<WireEnd> wires = FlushWires();
    const auto wires_change = [&] {
        const std::vector<WireEnd> before = std::exchange(wires, FlushWires());
        return wires != before || IsUnderWay(wires);
    };
    for (int pass = 0, quiet = 0; pass < most_passes && quiet < quiet_passes; ++pass) {
        DoMainLoopPass(true);
        bool busy = wires_change();
        // Pictures are loaded a few at a time. What moves always has something to redraw.
        busy |= SomethingMoves() ? NTexturesLoadedThisFrame > 0 : SomethingToRedraw();
        for (Server* const server : Server::running)
            server->Serve(0ns);
        busy |= wires_change();
        Guest::LetAllReceive();
        quiet = busy ? 0 : quiet + 1;
        if (IsUnderWay(wires))
            std::this_thread::sleep_for(1ms);
        while (options_.ReceiveThread && AnotherThreadWorks())
            std::this_thread::sleep_for(100us);
    }
}

void Player::LetTimePass(platform::nanoseconds most)
{
    const platform::nanoseconds step = SomethingMoves() ? TicksToNextStep() * tick : longest_step;
    platform::AdvanceClocks(std::min({step, longest_step, most}));
    Settle();
}

void Player::Wait(platform::nanoseconds time)
{
    // Of a long wait nobody needs to see each move but those at its end.
    for (; time > 20s; time -= longest_step) {
        platform::AdvanceClocks(longest_step);
        Settle();
    }
    const platform::nanoseconds end = platform::MonotonicTime() + time;
    for (platform::nanoseconds left; (left = end - platform::MonotonicTime()) > 0ns;)
        LetTimePass(left);
}

void Player::WaitUntilNothingMoves(Caller caller)
{
    Until([] { return !SomethingMoves(); }, 60s, caller);
}

void Player::Until(const std::function<bool()>& holds, platform::seconds limit, Caller caller)
{
    Settle();
    for (const auto end = platform::MonotonicTime() + limit; !holds();) {
        const platform::nanoseconds left = end - platform::MonotonicTime();
        if (left <= 0ns)
            GiveUp("what the player waits for does not happen in time", caller);
        LetTimePass(left);
    }
}

void Player::UntilInRealTime(const std::function<bool()>& holds, Caller caller)
{
    for (const auto end = std::chrono::steady_clock::now() + patience; !holds(); Settle()) {
        if (std::chrono::steady_clock::now() > end)
            GiveUp("what the player waits for does not happen", caller);
        std::this_thread::sleep_for(5ms);
    }
}

void Player::StartServer(const std::vector<std::string>& command_line)
{
    server_ = nullptr;
    server_ = std::make_unique<WholeServer>(command_line);
}

void Player::StopServer()
{
    server_ = nullptr;
    Settle();
}

Server& Player::TheServer()
{
    return *server_;
}

void Player::ServerSends(const ByteWriter& packet)
{
    server_->SendToAll(packet);
    Settle();
}

std::vector<Bytes> Player::ServerGot(int type) const
{
    return server_->Got(type);
}

std::string Player::ReadFile(const std::string& name) const
{
    std::ifstream file(name, std::ios::binary);
    return {std::istreambuf_iterator<char>(file), {}};
}

std::string Player::OpenedPage(Caller caller)
{
    const auto end_of_line = [this] { return ReadFile(opened_pages).find('\n', pages_seen_); };
    UntilInRealTime([&] { return end_of_line() != std::string::npos; }, caller);
    const size_t end = end_of_line(), start = std::exchange(pages_seen_, end + 1);
    return ReadFile(opened_pages).substr(start, end - start);
}

void Player::SavePicture(const std::string& path, Caller caller)
{
    Settle();
    if (!WritePng(*CurGfxDevice->ScreenCapture(), path))
        GiveUp(path + " cannot be written", caller);
}

void Player::GiveUp(const std::string& reason, Caller caller)
{
    std::fflush(stdout);
    std::fprintf(stderr, "%s:%u: %s\n", caller.file_name(), caller.line(), reason.c_str());
    std::fputs("The screen shows:", stderr);
    for (const std::string& text : ShownTexts())
        std::fprintf(stderr, " [%s]", text.c_str());
    const std::string picture = std::filesystem::absolute("screen.png");
    if (WritePng(*CurGfxDevice->ScreenCapture(), picture))
        std::fprintf(stderr, "\nSee %s, and game.log beside it.", picture.c_str());
    std::fputs("\n", stderr);
    std::_Exit(gave_up);
}
