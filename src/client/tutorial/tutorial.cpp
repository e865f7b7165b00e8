#include "client/tutorial/tutorial.h"

#include "base/files.h"
#include "base/localised_text.h"
#include "base/log.h"
#include "base/text_format.h"
#include "client/duel/in_play_window.h"
#include "client/duel/play_window.h"
#include "client/duel/zone_frames.h"
#include "client/tutorial/script_popup.h"
#include "net/packet_types.h"
#include "preferences/preferences.h"
#include "session/login_session.h"
#include "sound/sound_effects.h"

namespace {

constexpr uint32_t tutorial_auto_yields = 13;

std::optional<SExpr> ReadGameScript(const GameServerHandoffPacket& handoff)
{
    const std::string name = StringPrintF("scripts/%d.scr", int(handoff.ScriptNumber));
    if (!(handoff.Flags & GameServerHandoffPacket::Recorded) || !ReadFile(name))
        return {};
    const auto parse = [](ByteView file) {
        const std::string text(file.begin(), file.end());
        std::string_view rest = text;
        return ParseSExprFromFile(rest);
    };
    Result<SExpr> script = ReadEitherCopy(parse, name);
    if (script)
        return std::move(*script);
    Log("%s is no script: %s", name.c_str(), script.Reason().c_str());
    return {};
}

} // namespace

std::unique_ptr<GameScript>
OpenGameScript(ValdrinPlayWindow& duel, Seating& seats, GameLine& line, const GUIObject& prompt_bar)
{
    std::optional<SExpr> script = ReadGameScript(duel.Handoff);
    if (!script)
        return std::make_unique<GameScript>();
    return std::make_unique<Tutorial>(std::move(*script), duel, seats, line, prompt_bar);
}

// A recorded game with a script is no replay: the player takes part in it.
Tutorial::Tutorial(
    SExpr script, ValdrinPlayWindow& duel, Seating& seats, GameLine& line,
    const GUIObject& prompt_bar)
    : Script(std::move(script), seats.NSeats, *this), duel_(duel), seats_(seats), line_(line),
      arrows_(duel, prompt_bar)
{
    seats_.Scripted = true;
    seats_.Replaying = false;
    std::fill_n(seats_.Names.begin(), seats_.NSeats, GetString("Opponent"));
    seats_.Names[seats_.LocalSeat] = Session.MyName;
}

void Tutorial::Start()
{
    popup_ = new ScriptPopupDialog(duel_, Script);
    duel_.AddChild(popup_);
    Script.NextScriptCommand();
}

bool Tutorial::LetsPass(const TableInput& input)
{
    return Script.Judge(input) == InputVerdict::GoOn;
}

void Tutorial::TakeStep(const TurnStep& step)
{
    Script.HandleScriptedGameStep(step.Turn, step.Stage);
}

void Tutorial::PlaceArrows()
{
    const bool awaited_card_is_dragged =
        Script.Awaited().WaitFor & WaitForCard && duel_.DragsCard();
    if (Script.Has(FastForward) || awaited_card_is_dragged)
        arrows_.Place({});
    else
        arrows_.Place(Script.PendingArrows());
}

// What the script does

void Tutorial::SendStep()
{
    line_.Send(Packet(PacketReplayStep));
}

void Tutorial::ShowPopup(const PopupContent& content)
{
    popup_->Show(content);
}

void Tutorial::HidePopup()
{
    popup_->Hide();
}

// Only this table gets them: the player's own stay as they are.
Result<Done> Tutorial::ApplyPreferences(const std::string& file)
{
    const std::optional<Bytes> content = ReadFile(file);
    if (!content)
        return Error{"couldn't find prefs file " + file};
    Result<ScriptPrefs> read = ReadScriptPrefs(file, *content, prefs_);
    if (!read)
        return Error{read.Reason()};
    prefs_ = std::move(*read);

    const std::vector<InPlayWindow*>& areas = duel_.ZoneWindows().InPlayAreas();
    InPlayWindow* const own = areas[duel_.Seats().LocalSeat];
    for (InPlayWindow* area : areas)
        area->Prefs = area == own ? prefs_.Own : prefs_.Opponents;
    own->SetBackground(prefs_.Background);
    duel_.LayoutChildren();
    line_.SendPreferences(
        prefs_.Background, prefs_.MyTurnStops, prefs_.OthersTurnStops, tutorial_auto_yields);
    return Done();
}

void Tutorial::ShowGraveyard(int seat, bool shown)
{
    FramedPlayWindow& graveyard = *duel_.ZoneWindows().Window(ZoneKind::Graveyard, seat).Frame;
    if (!shown)
        return graveyard.Disable();
    graveyard.Enable();
    graveyard.BringToFront();
    graveyard.LayoutChildren();
    graveyard.RedrawRegion();
}

void Tutorial::PlaySound(const std::string& file)
{
    if (GlobalPrefs.GamePlaySounds)
        SoundEffect(file).Play();
}

void Tutorial::ScriptHasRun()
{
    seats_.SoundsOff = Script.Has(SoundsSuppressed);
    if (const bool off = Script.Has(UpdatesSuppressed);
        std::exchange(seats_.UpdatesOff, off) != off)
        duel_.Redraw();
    if (!(popup_->Flags & FlagDisabled)) {
        popup_->BringToFront();
        popup_->RedrawRegion();
    }
    PlaceArrows();
}

void Tutorial::EndTutorial()
{
    Send(&duel_, {.Code = DuelCommands::MessageStopReplaying});
}

int Tutorial::ActivePlayer() const
{
    return duel_.ActivePlayer();
}

std::optional<int> Tutorial::ThingOf(const NamedCard& card) const
{
    const ValdrinCardWindow* const window = FindNamedCard(duel_, card, Halves::Counted);
    return window ? std::optional(window->ThingID) : std::nullopt;
}
