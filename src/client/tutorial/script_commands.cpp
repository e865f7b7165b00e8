#include "client/tutorial/script_commands.h"

#include "base/files.h"
#include "base/settings_file.h"
#include "base/text_edit.h"
#include "base/text_format.h"
#include "cards/attributes.h"
#include "client/duel/question.h"

#include <algorithm>
#include <span>

namespace {

using Command = ScriptCommand;
using Effect = ScriptCommand::Effect;
using enum ScriptArea::Kind;

constexpr int library_item = 0x408; // can only be pointed at

constexpr ScriptArea Areas[] = {
    {"plifetotal", PanelItem, 0, FaceItem},
    {"olifetotal", PanelItem, 1, FaceItem},
    {"pmana_z", PanelItem, 0, ManaBit(0)},
    {"pmana_b", PanelItem, 0, ManaBit(1)},
    {"pmana_u", PanelItem, 0, ManaBit(2)},
    {"pmana_g", PanelItem, 0, ManaBit(3)},
    {"pmana_r", PanelItem, 0, ManaBit(4)},
    {"pmana_w", PanelItem, 0, ManaBit(5)},
    {"pgraveyardicon", PanelItem, 0, GraveyardItem},
    {"ograveyardicon", PanelItem, 1, GraveyardItem},
    {"stack", CardZone, 0, ZONE_STACK},
    {"hand0", CardZone, 0, ZONE_HAND},
    {"hand1", CardZone, 0, ZONE_HAND + 1},
    {"pgraveyard", CardZone, 0, ZONE_GRAVEYARD},
    {"ograveyard", CardZone, 0, ZONE_GRAVEYARD + 1},
    {"pinplay", CardZone, 0, ZONE_IN_PLAY},
    {"oinplay", CardZone, 1, ZONE_IN_PLAY},
    {"plibraryicon", PanelItem, 0, library_item},
    {"olibraryicon", PanelItem, 1, library_item},
    {"trigger", CardZone, 0, ZONE_TRIGGERS},
    {"prompt", PromptBar, 0, 0},
};

// Scripts are timed by these numbers, though the first three and the last two lie one off the
// servers' stages.
constexpr struct {
    std::string_view Name;
    int Step;
} Steps[] = {
    {"upkeep", 0},
    {"draw", 1},
    {"main0", 2},
    {"combat", 3},
    {"beginning combat", 4},
    {"declare attackers", 5},
    {"declare blockers", 6},
    {"combat damage", 7},
    {"end of combat", 8},
    {"main1", 9},
    {"end of turn", 11},
    {"cleanup", 12},
};

constexpr struct {
    std::string_view Name;
    PromptFlag Answer;
} PromptMessages[] = {
    {"yes", PromptYes}, {"no", PromptNo}, {"done", PromptHotKey}, {"ok", PromptOkay}};

// The row with this name, in any case; or null.
template <class Row, size_t Count>
const Row* Find(const Row (&table)[Count], std::string_view name)
{
    const Row* const row = std::ranges::find(table, LowerCase(name), &Row::Name);
    return row == std::end(table) ? nullptr : row;
}

bool IsMana(const ScriptArea& area)
{
    return area.Name.starts_with("pmana");
}

int WholeNumber(const SExpr& number)
{
    constexpr float largest = 1e9;
    return int(std::clamp(number.Value, -largest, largest));
}

// Hands out the elements of a list. It keeps the reason for the first that is wrong, and gives
// something harmless in its place; so a command is read through and judged once.
class Arguments {
public:
    Arguments(std::span<const SExpr> all, int seats, std::optional<std::string>& failure)
        : Seats(seats), all_(all), failure_(failure)
    {
    }

    const int Seats; // of the table

    size_t Count() const { return all_.size(); }
    bool IsString(size_t at) const { return at < Count() && all_[at].Type == SExpr::String; }
    bool IsWord(size_t at) const { return at < Count() && all_[at].Type == SExpr::Symbol; }
    bool IsNumber(size_t at) const { return at < Count() && all_[at].Type == SExpr::Number; }
    const std::string& AsWritten(size_t at) const { return all_[at].Text; }

    // Without a reason the command fails silently.
    Command::Nothing Refuse(std::string reason = {})
    {
        if (!failure_)
            failure_ = std::move(reason);
        return {};
    }

    std::string String(size_t at, const char* otherwise = "")
    {
        if (!IsString(at))
            Refuse(otherwise);
        return IsString(at) ? all_[at].Text : "";
    }

    int Number(size_t at, const char* otherwise = "")
    {
        if (!IsNumber(at))
            Refuse(otherwise);
        return IsNumber(at) ? WholeNumber(all_[at]) : 0;
    }

    // Scripts are downloaded, so they name nothing outside the program's folders.
    std::string File(size_t at, const char* otherwise = "")
    {
        const std::string name = String(at, otherwise);
        if (!IsSafeRelativePath(name))
            Refuse(StringPrintF("a script may not open \"%s\"", name.c_str()));
        return name;
    }

    Arguments List(size_t at, const char* otherwise)
    {
        if (at < Count() && all_[at].Type == SExpr::List)
            return {all_[at].Children, Seats, failure_};
        Refuse(otherwise);
        return {{}, Seats, failure_};
    }

private:
    std::span<const SExpr> all_;
    std::optional<std::string>& failure_;
};

// Card, zone, n

// How a command refuses each part. The two about a zone's name may have a place for it.
struct CardComplaints {
    const char *Name, *NoZone, *UnknownZone, *NotACardZone, *Position;
};

NamedCard ReadCard(Arguments& args, size_t at, const CardComplaints& complaints)
{
    NamedCard card = {.Name = args.String(at, complaints.Name)};
    const std::string zone = args.String(at + 1, complaints.NoZone);
    const ScriptArea* const area = Find(Areas, zone);
    if (!area || area->Type != CardZone) {
        std::string reason = area ? complaints.NotACardZone : complaints.UnknownZone;
        if (const size_t place = reason.find("%s"); place != reason.npos)
            reason.replace(place, 2, zone);
        args.Refuse(reason);
        return card;
    }
    card.Zone = area->ID;
    card.Seat = area->Seat;
    if (complaints.Position)
        card.Index = args.Number(at + 2, complaints.Position) - 1;
    return card;
}

// Going on with the game

Effect ReadStep(Arguments& args)
{
    if (args.Count() == 0)
        return Command::Nothing{};
    return Command::PlaySteps{std::max(args.Number(0), 1)};
}

Effect ReadPlayUntil(Arguments& args)
{
    if (!args.IsString(0) && !args.IsWord(0))
        return args.Refuse(args.Count() == 0 ? "" : "no arg for playuntil");
    const std::string& name = args.AsWritten(0);
    if (LowerCase(name) == "turn")
        return Command::PlayUntilTurn{args.Number(1)};
    const auto* const step = Find(Steps, name);
    if (!step)
        return args.Refuse(StringPrintF("PLAYUNTIL - unknown step %s", name.c_str()));
    if (args.Count() == 1)
        return Command::PlayUntilStep{step->Step, {}};
    const int player = args.Number(1);
    if (player >= args.Seats)
        return args.Refuse(StringPrintF("unknown player %d for PLAYUNTIL", player));
    return Command::PlayUntilStep{step->Step, player};
}

Effect ReadPlayUntilChat(Arguments& args)
{
    return Command::PlayUntilChat{args.String(0)};
}

// Pop-ups

enum class Button { None, Okay, Last };

template <Button With>
Effect ReadPopup(Arguments& args)
{
    if (args.Count() > 3)
        return args.Refuse(StringPrintF("no %zu arg for POPUPDIALOG", args.Count()));
    PopupContent content = {.Text = args.String(0), .HasOkay = With != Button::None};
    const bool has_picture = args.Count() == 3 || args.IsString(1);
    if (has_picture)
        content.Picture = args.File(1);
    if (const size_t at = has_picture ? 2 : 1; at < args.Count())
        content.Mode = args.Number(at);
    return Command::ShowPopup{content, With == Button::Last};
}

PopupContent ReadReply(Arguments list, const char* complaint)
{
    PopupContent reply = {.Text = list.String(0, complaint), .HasOkay = true};
    size_t at = 1;
    if (list.IsString(at))
        reply.Picture = list.File(at++);
    const int mode = list.IsNumber(at) ? list.Number(at) : 0;
    reply.Mode = mode != 0 ? mode : PopupContent::AtTheRight;
    return reply;
}

Effect ReadQuery(Arguments& args)
{
    constexpr const char* no_list = "POPUPQUERY: expected list";
    Command::Query query{};
    PopupContent& question = query.Question;
    question.Text = args.String(0, "POPUPQUERY: expected string for arg1");
    question.Mode = PopupContent::Asks;
    size_t at = 1;
    if (args.IsString(at))
        question.Picture = args.File(at++);

    Arguments answers = args.List(at, no_list);
    for (size_t i = 0; i < answers.Count(); ++i) {
        const bool has_text = answers.IsString(i) || answers.IsWord(i);
        if (has_text && question.Answers.size() < MostPopupAnswers)
            question.Answers.push_back(answers.AsWritten(i));
        else if (answers.IsNumber(i))
            query.CorrectAnswer = answers.Number(i) - 1;
    }
    query.RightReply =
        ReadReply(args.List(at + 1, no_list), "POPUPQUERY: expected string for response 1");
    query.WrongReply =
        ReadReply(args.List(at + 2, no_list), "POPUPQUERY: expected string for response 2");
    return query;
}

// Waiting for the player

AwaitedInput ClickOnItem(const ScriptArea& item)
{
    return {.WaitFor = WaitForCard | WaitForClick, .ClickId = item.ID, .Seat = item.Seat};
}

NamedCard AtLeastTheFirst(NamedCard card)
{
    card.Index = std::max(card.Index, 0);
    return card;
}

Effect ReadWaitForClick(Arguments& args)
{
    if (args.Count() > 3)
        return args.Refuse(StringPrintF("no %zu arg function for WAITFORCLICK", args.Count()));
    const bool area_alone = args.Count() < 2;
    const std::string first =
        args.String(0, area_alone ? "" : "WAITFORCLICK: expected number or string for arg1");
    const std::string name = area_alone ? first : args.String(1);
    const ScriptArea* const area = Find(Areas, name);
    if (!area)
        return args.Refuse(StringPrintF("WAITFORCLICK: unknown area %s", name.c_str()));
    if (IsMana(*area) || (area_alone && area->ID == FaceItem))
        return ClickOnItem(*area);
    if (area_alone)
        return args.Refuse(StringPrintF("WAITFORCLICK: %s is invalid", name.c_str()));
    if (area->Type == PanelItem)
        return args.Refuse();

    if (area->Type == PromptBar) {
        const auto* const button = Find(PromptMessages, first);
        if (!button)
            return args.Refuse(
                StringPrintF("WAITFORCLICK: unknown message for prompt area: %s", first.c_str()));
        return AwaitedInput{.WaitFor = WaitForCard | WaitForButton, .ClickId = int(button->Answer)};
    }
    NamedCard card = {first, area->ID, area->Seat};
    if (args.Count() == 3)
        card.Index = args.Number(2, "WAITFORCLICK: expecting <string> <string> <num>") - 1;
    return AwaitedInput{.WaitFor = WaitForCard, .Card = AtLeastTheFirst(card)};
}

Effect ReadWaitForMenu(Arguments& args)
{
    // An argument that is missing fails silently.
    const auto if_there = [&](size_t at, const char* text) {
        return at < args.Count() ? text : "";
    };
    const CardComplaints complaints = {
        .Name = if_there(0, "WAITFORCLICKMENU: expected cardname string for arg 1"),
        .NoZone = if_there(1, "WAITFORCLICKMENU: expected area string for arg 2"),
        .UnknownZone = "WAITFORCLICKMENU: unknown area %s",
        .NotACardZone = "%s is not a cardzone",
        .Position = if_there(2, "WAITFORCLICKMENU: expecting nth card <num> for arg 3"),
    };
    return AwaitedInput{
        .WaitFor = WaitForCard,
        .Card = AtLeastTheFirst(ReadCard(args, 0, complaints)),
        .MenuEntry =
            args.Number(3, if_there(3, "WAITFORCLICKMENU: expecting nth menu <num> for arg 4")),
    };
}

Effect ReadWaitForTargeting(Arguments& args)
{
    constexpr CardComplaints of_card = {
        .Name = "WAITFORTARGET: expected string for arg1",
        .NoZone = "WAITFORTARGET: expecting zone for arg2",
        .UnknownZone = "WAITFORTARGET: expecting zone for arg2",
        .NotACardZone = "WAITFORTARGET: %s is not a cardzone",
        .Position = "Wrong args for WAITFORTARGET(0): <cardname> <cardzone> <nth> <tarcname> "
                    "<tarczone> <tarnth>",
    };
    constexpr CardComplaints of_target = {
        .Name = "WAITFORTARGET: expected string for arg4",
        .NoZone = "WAITFORTARGET: expecting zone for arg5",
        .UnknownZone = "WAITFORTARGET: expecting zone for arg5",
        .NotACardZone = of_card.NotACardZone,
        .Position = "Wrong args for WAITFORTARGET(1): <cardname> <cardzone> <nth> <tarcname> "
                    "<tarczone> <tarnth>",
    };
    AwaitedInput input = {
        .WaitFor = WaitForCard, .Card = AtLeastTheFirst(ReadCard(args, 0, of_card))};
    const std::string target = LowerCase(args.String(3, of_target.Name));
    input.Drag = target == "player"     ? AwaitedInput::AtPlayer
                 : target == "opponent" ? AwaitedInput::AtOpponent
                                        : AwaitedInput::AtCard;
    if (input.Drag == AwaitedInput::AtCard)
        input.Target = AtLeastTheFirst(ReadCard(args, 3, of_target));
    return input;
}

// Arrows

constexpr const char* no_name_to_point_to = "POINTTO: expected number or string for arg1";
constexpr const char* no_zone_to_point_to = "POINTTO: expecting zone for arg2";

Effect ArrowAtCard(Arguments& args, PendingArrow::Variant look, const CardComplaints& complaints)
{
    const NamedCard card = ReadCard(args, 0, complaints);
    if (!complaints.Position)
        return Command::Nothing{};
    return PendingArrow{Find(Areas, args.String(1)), look, card};
}

template <PendingArrow::Variant Look>
Effect ReadPointTo(Arguments& args)
{
    const size_t count = args.Count();
    if (count == 0 || count > 3)
        return args.Refuse(count ? StringPrintF("no %zu arg function for POINTTO", count) : "");
    const std::string name =
        args.String(0, count == 1 ? "POINTTO: string for arg1" : no_name_to_point_to);
    const ScriptArea* const area = Find(Areas, name);
    if (!area && count == 1)
        return args.Refuse(StringPrintF("POINTTO: unknown area %s", name.c_str()));
    if (!area) {
        constexpr const char* no_card_zone = "POINTTO: %s is not a cardzone";
        return ArrowAtCard(
            args, Look,
            {no_name_to_point_to, no_zone_to_point_to, no_card_zone, no_card_zone,
             count == 3 ? "POINTTO: expecting <string> <string> <num>" : nullptr});
    }
    if (area->Type == CardZone)
        return Command::Nothing{};
    PendingArrow arrow = {area, Look};
    if (area->Type == PromptBar && count > 1) {
        arrow.Button = args.Number(1, "expecting num of button number for POINTTO prompt") - 1;
        if (arrow.Button != 0 && arrow.Button != 1)
            return Command::Nothing{};
    }
    return arrow;
}

Effect ReadPointToCorner(Arguments& args)
{
    constexpr const char* wrong = "Wrong args for HandlePointToPower: <cardname> <cardzone> <nth>";
    if (args.Count() != 3)
        return args.Refuse(wrong);
    return ArrowAtCard(
        args, PendingArrow::AtCorner,
        {no_name_to_point_to, no_zone_to_point_to, no_zone_to_point_to,
         "POINTTOPOWER: %s is not a cardzone", wrong});
}

// The rest

Effect ReadPlaySound(Arguments& args)
{
    if (args.Count() == 0)
        return Command::Nothing{};
    return Command::PlaySound{args.File(0)};
}

Effect ReadSetPrefs(Arguments& args)
{
    return Command::SetPrefs{args.File(0, "Invalid arg for SetPrefs")};
}

template <bool Shown>
Effect ReadGraveyard(Arguments& args)
{
    const int seat = args.IsNumber(0) ? args.Number(0) - 1 : -1;
    if (seat < 0 || seat >= args.Seats)
        return Command::Nothing{};
    return Command::ShowGraveyard{seat, Shown};
}

template <ScriptOption Option, bool On>
Effect Switch(Arguments&)
{
    return Command::SetOption{Option, On};
}

constexpr struct {
    std::string_view Name;
    Effect (*Read)(Arguments& args); // null for a word that is only reserved
} script_commands[] = {
    {"nextturn", [](Arguments&) -> Effect { return Command::PlayUntilTurn{}; }},
    {"step1", [](Arguments&) -> Effect { return Command::PlaySteps{1}; }},
    {"playuntil", ReadPlayUntil},
    {"popupdialog", ReadPopup<Button::None>},
    {"popupdialogwait", ReadPopup<Button::Okay>},
    {"waitforclick", ReadWaitForClick},
    {"waitforctrlclick", nullptr},
    {"statusmessage",
     [](Arguments&) -> Effect { return Command::Nothing{"Obsolete command StatusMessage"}; }},
    {"playsound", ReadPlaySound},
    {"setprefs", ReadSetPrefs},
    {"pointto", ReadPointTo<PendingArrow::Plain>},
    {"pointto1", ReadPointTo<PendingArrow::Red>},
    {"showgraveyard", ReadGraveyard<true>},
    {"hidegraveyard", ReadGraveyard<false>},
    {"supressupdates", Switch<UpdatesSuppressed, true>},
    {"enableupdates", Switch<UpdatesSuppressed, false>},
    {"step", ReadStep},
    {"playuntilchatstring", ReadPlayUntilChat},
    {"waitforclickmenu", ReadWaitForMenu},
    {"waitfortargeting", ReadWaitForTargeting},
    {"pointtopower", ReadPointToCorner},
    {"popupdialogend", ReadPopup<Button::Last>},
    {"supresssounds", Switch<SoundsSuppressed, true>},
    {"enablesounds", Switch<SoundsSuppressed, false>},
    {"popupquery", ReadQuery},
    {"pointtocc", ReadPointToCorner},
};

} // namespace

ScriptCommand ReadScriptCommand(const SExpr& command, int seats)
{
    if (command.Children.empty())
        return {
            "",
            Command::Failure{"tried to ParseScriptExpression on empty or finished script", false}};
    const std::string& word = command.Children[0].Text;
    if (command.Children[0].Type != SExpr::Symbol)
        return {word, Command::Failure{"command " + word + " not an atom?!?!?!?", false}};
    const auto* const known = Find(script_commands, word);
    if (!known || !known->Read)
        return {word, Command::Failure{"unknown command " + word, false}};

    std::optional<std::string> failure;
    Arguments args(std::span(command.Children).subspan(1), seats, failure);
    Effect effect = known->Read(args);
    if (failure)
        return {word, Command::Failure{*failure, known->Read == ReadPlayUntil}};
    return {word, std::move(effect)};
}

Result<ScriptPrefs>
ReadScriptPrefs(const std::string& name, ByteView content, const ScriptPrefs& before)
{
    constexpr int largest_card = 7;
    const auto number = [](std::string_view keyword, int otherwise) {
        return ConfigRecord{.Keyword = keyword, .DefaultValue = otherwise, .Value = otherwise};
    };
    // The other keywords of the player's preferences may stand in the file, but change nothing.
    ConfigRecord records[] = {
        {.Keyword = "PlayerBackground=", .Type = ConfigRecord::ByteString},
        number("HandSize=", 1),
        number("PlayerInGameSize=", 1),
        number("PlayerStacking=", 1),
        number("PlayerCardTapping=", 0),
        number("OpponentInGameSize=", 0),
        number("OpponentStacking=", 0),
        number("OpponentCardTapping=", 0),
        number("CreatureAboveLands=", 1),
        number("AutosizeCards=", 1),
        number("PlayerAutoStopPrefs=", 0x764),
        number("OpponentAutoStopPrefs=", 0x260),
    };
    if (const auto parsed = ParseConfig(name, content, records); !parsed)
        return Error{parsed.Reason()};

    const auto value = [&](std::string_view keyword) {
        return std::ranges::find(records, keyword, &ConfigRecord::Keyword)->Value;
    };
    const auto look_of = [&](const std::string& whose, bool creatures_above_lands) {
        return PrefVars{
            .TappedCards = value(whose + "CardTapping=") != 0,
            .LandArrangement =
                uint8_t(std::clamp(value(whose + "Stacking="), 0, int(PrefVars::Vertical))),
            .CardSize = uint8_t(std::clamp(value(whose + "InGameSize="), 0, largest_card)),
            .AutoResize = value("AutosizeCards=") != 0,
            .CreaturesAboveLands = creatures_above_lands,
        };
    };
    const std::string& background = records[0].Data;
    return ScriptPrefs{
        .Background = background.empty() ? before.Background : background,
        .HandSize = std::clamp(value("HandSize="), 0, largest_card),
        .Own = look_of("Player", value("CreatureAboveLands=") != 0),
        .Opponents = look_of("Opponent", false),
        .MyTurnStops = uint32_t(value("PlayerAutoStopPrefs=")),
        .OthersTurnStops = uint32_t(value("OpponentAutoStopPrefs=")),
    };
}
