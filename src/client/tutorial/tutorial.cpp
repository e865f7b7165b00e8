#include "client/tutorial/tutorial.h"

#include "base/files.h"
#include "base/text_format.h"
#include "client/duel/in_play_window.h"
#include "client/duel/play_window.h"
#include "client/duel/zone_frames.h"
#include "client/tutorial/script_popup.h"
#include "net/packet_types.h"
#include "preferences/preferences.h"
#include "sound/sound_effects.h"

namespace {

constexpr uint32_t tutorial_auto_yields = 13;

} // namespace

std::optional<SExpr> ReadGameScript(const GameServerHandoffPacket& handoff)
{
    if (!(handoff.Flags & GameServerHandoffPacket::Recorded))
        return {};
    const std::optional<Bytes> file =
        ReadFile(StringPrintF("scripts/%d.scr", int(handoff.ScriptNumber)));
    if (!file)
        return {};
    const std::string text(file->begin(), file->end());
    std::string_view rest = text;
    return OrFail(ParseSExprFromFile(rest));
}

Tutorial::Tutorial(
    SExpr script, ValdrinPlayWindow& duel, GameLine& line, const GUIObject& prompt_bar,
    const CardDrag& drag)
    : Script(std::move(script), duel.Seats().NSeats, *this), duel_(duel), line_(line), drag_(drag),
      arrows_(duel, prompt_bar)
{
}

void Tutorial::Start()
{
    popup_ = new ScriptPopupDialog(duel_, Script);
    duel_.AddChild(popup_);
    Script.NextScriptCommand();
}

void Tutorial::PlaceArrows()
{
    const bool awaited_card_is_dragged = Script.Awaited().WaitFor & WaitForCard && drag_.IsOn();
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
    if (const bool now = Script.Has(UpdatesSuppressed);
        std::exchange(drawn_suppressed_, now) != now)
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

// What the duel asks

bool ScriptLetsPass(Tutorial* tutorial, const TableInput& input)
{
    return !tutorial || tutorial->Script.Judge(input) == InputVerdict::GoOn;
}

bool ScriptLetsPass(Tutorial* tutorial, TableInput::Kind what, ValdrinCardWindow& card)
{
    return ScriptLetsPass(
        tutorial, {.What = what, .On = card.Whole().ThingID, .OnHalf = card.ThingID});
}

bool ScriptSoundsEnabled(const Tutorial* tutorial)
{
    return !tutorial || !tutorial->Script.Has(SoundsSuppressed);
}

bool ScriptSuppressesUpdates(const Tutorial* tutorial)
{
    return tutorial && tutorial->Script.Has(UpdatesSuppressed);
}
