#include "shell/startup.h"

#include "base/base_steps.h"
#include "base/files.h"
#include "base/ticks.h"
#include "base/window_geometry.h"
#include "card_views/card_pictures.h"
#include "cards/card_database.h"
#include "cards/card_terms.h"
#include "client/chat/buddy_list.h"
#include "client/collection/my_collection.h"
#include "client/collection/trading.h"
#include "client/decks/constructed_editor.h"
#include "client/draft/drafts.h"
#include "client/duel/duels.h"
#include "client/duel/game_record.h"
#include "client/game_servers/pending_handoffs.h"
#include "client/lobby/room_text_code.h"
#include "client/lobby/room_window.h"
#include "client/main_window.h"
#include "client/settings/preference_effects.h"
#include "client/tournaments/my_games.h"
#include "client/update/http_request.h"
#include "client/update/missing_pictures.h"
#include "client/update/updates.h"
#include "client/update/working_file.h"
#include "gfx/gfx_steps.h"
#include "gfx/texture_control.h"
#include "gfx/textures.h"
#include "gfx/true_color_bitmap.h"
#include "gfx/vga565_device.h"
#include "gui/animation.h"
#include "gui/event_routing.h"
#include "gui/fonts.h"
#include "gui/redraw.h"
#include "gui/toolkit_textures.h"
#include "platform/os_window.h"
#include "preferences/backgrounds.h"
#include "preferences/preferences.h"
#include "preferences/proxy_settings.h"
#include "session/game_types.h"
#include "session/login_session.h"
#include "session/test_player.h"
#include "session/voice_chat.h"
#include "shell/command_line.h"
#include "shell/message_routes.h"
#include "shell/session_windows.h"
#include "shell/sign_in_window.h"
#include "sound/sound_steps.h"

#include <algorithm>
#include <iterator>
#include <span>
#include <utility>

namespace {

// The window opens at this size; the player's own applies from log-in on.
constexpr int sign_in_width = 731, sign_in_height = 556;

constexpr int ticks_divisor = 18532; // 64 ticks a second

SessionWindows windows;

void UseStoredProxies()
{
    const ProxyServerInformation proxies = GetProxyServerInformation();
    if (proxies.UseProxy) {
        ProxyServer = proxies.ProxyAddress;
        ProxyPort = proxies.ProxyPort;
        ProxyAuthentication = proxies.ProxyAuthorization;
    }
    if (proxies.GameUsesProxy && !proxies.SocksProxyAddress.empty())
        UseSocksProxy(proxies.SocksProxyAddress, proxies.SocksProxyPort);
}

void ReadSwitches(std::span<char* const> arguments)
{
    ReadCommandLine(arguments);
    if (Autobot && !Autobot->Valid)
        Autobot = nullptr;
}

void ReadPreferences()
{
    GlobalPrefs.ReadPrefsFromDisk(PreferencesFile);
    UseInterfaceSoundPreference();
    LoadBackgroundImages();
}

// Later archives are searched first.
void OpenArchives(const std::string& folder, ArchiveList& archives)
{
    for (const std::string& name : FindMatchingFileNames(folder + "*.pig")) {
        ArchiveList opened = LoadArchiveList(folder + name);
        std::ranges::move(archives, std::back_inserter(opened));
        archives = std::move(opened);
    }
}

void OpenDisplay()
{
    OpenArchives("roombms/", RLEPig);
    OpenArchives("cardpics/new/", PNGPig);
    DeviceMakers[DisplayDevice::Software] = MakeDevice<VGA565Device>;
    notgahook = DownloadMissingTGA;
    InitDisplay(DisplayDevice::Software, MainWindowWidth, MainWindowHeight);
    if (!GlobalPrefs.SkinName.empty())
        CurGfxDevice->SetSkinPathName(GlobalPrefs.SkinName);
    const bool has_32_bits = GfxDevice::ScreenFormat == MemoryPixelFormat::Rgb888;
    CurGfxDevice->SetTextureCacheAttributes((Autobot ? 5 : has_32_bits ? 40 : 20) << 20);
    ReadTextureControlFile("txtr.ctl");
}

void PrepareDrawing()
{
    InitFonts();
    UseSpreadsheetFontPreference();
    LoadToolkitTextures();
    PrepareCardDrawing();
}

void LoadTerms()
{
    LoadCardSetInfo();
    LoadAbilityDefs();
    LoadCTypes();
    LoadLocalizationInformation();
    ReadTypesFromDisk();
    InitSHC();
}

void SetMainWindowVars()
{
    Update_wincfg = true;
    ReadCustomWindow();
    const platform::Size screen = platform::ScreenSize();
    MainWindowWidth = sign_in_width;
    MainWindowHeight = sign_in_height;
    MainWindowLeft = (screen.Width - MainWindowWidth) / 2;
    MainWindowTop = (screen.Height - MainWindowHeight) / 2;
}

void RealMain(int count, char** arguments)
{
    StartClient({arguments, size_t(count)});
    for (;;)
        DoMainLoopPass(false);
}

// The player has closed the window. The server hears nothing after the log-out.
void OSSaysExitProgram()
{
    EndVoiceChat();
    if (MainWindow && MainWindow->ConstructedDeckEditor)
        MainWindow->ConstructedDeckEditor->KeepSafe();
    FlushCollection();
    WriteGamesList();
    Session.SendLogOut();
}

// The test player signs in by itself in the first pass.
void LetTestPlayerSignIn()
{
    if (!Autobot || std::exchange(Autobot->HasSignedIn, true))
        return;
    Autobot->StartWaiting();
    MainWindow->SignIn->LogOn(Autobot->UserName, Autobot->Password);
}

// What the subjects do in each pass, before the events: read their lines and look at the clock.
void LetSubjectsWork()
{
    const KeepDestroyed keep;
    LetTestPlayerSignIn();
    Session.DoPass();
    AdvanceHandOffs();
    AdvanceDownloads();
    HandleDuelPackets();
    HandleDraftPackets();
    MainWindow->ShowWaitingTab();
    MainWindow->Room->ShowWaitingState();
    RefreshBuddiesWhenDue();
    SyncCollectionWhenDue();
    RefreshTradesWhenDue();
}

} // namespace

Program ClientProgram(std::span<const unsigned char> icon)
{
    static const LibrarySteps libraries[] = {BaseSteps, GfxSteps, SoundSteps, UpdateSteps};
    return {
        .ApplicationName = "Valdrin Dorure V1.0.962.1",
        .Icon = icon,
        .Libraries = libraries,
        .SetMainWindowVars = SetMainWindowVars,
        .RealMain = RealMain,
        .OSSaysExitProgram = OSSaysExitProgram,
    };
}

void StartClient(std::span<char* const> arguments)
{
    SetTimerRate(ticks_divisor);
    ExitCallback = [] { Session.Shut(); };
    Session.Shell = &windows;
    RouteMainWindowMessage = RouteToSubjects;
    UseStoredProxies();
    ReadSwitches(arguments);
    ReadPreferences();
    OpenDisplay();
    PrepareDrawing();
    LoadTerms();
    windows.OpenSignIn();
    SetupGUIObjEventHandler();
    GUIRedrawWindows(); // so that the window never shows up black
    platform::ShowWindow();
}

void DoMainLoopPass(bool no_wait)
{
    LetSubjectsWork();
    GUIDoEvents(no_wait);
    GUIRedrawWindows();
    SaveGameRecordPicture();
    GUIAnimateWindows();
    UpdateDuelLifeAnimations();
}
