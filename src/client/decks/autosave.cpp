#include "client/decks/autosave.h"

#include "base/files.h"
#include "base/localised_text.h"
#include "base/log.h"
#include "base/text_format.h"
#include "client/decks/deck_file.h"
#include "client/message_boxes.h"
#include "gfx/text_markup.h"
#include "platform/os_files.h"

namespace {

std::string Numbered(const std::string& name, int number)
{
    return number > 1 ? name + std::to_string(number) : name;
}

std::string NameForDamaged(const std::string& file)
{
    const std::string name = file.substr(0, file.rfind('.')) + " damaged";
    int number = 1;
    while (platform::FindPath(Numbered(name, number) + ".dec"))
        ++number;
    return Numbered(name, number) + ".dec";
}

// A file beside the autosave holds its name, since the autosave is a new file after each change.
std::string HoldName()
{
    constexpr int most_clients = 100; // whose decks are looked for
    const std::string name = std::string(AutosaveFolder) + "unsaved";
    const auto hold = [&](int number) {
        return platform::KeepFileToOurselves(Numbered(name, number) + ".lock");
    };
    if (!MakeFolders(AutosaveFolder))
        Log("The folder %s cannot be made", AutosaveFolder);
    for (int number = 1; number <= most_clients; ++number)
        if (platform::FindPath(Numbered(name, number) + ".dec") && hold(number))
            return Numbered(name, number) + ".dec";
    int number = 1;
    while (!hold(number))
        ++number;
    return Numbered(name, number) + ".dec";
}

} // namespace

bool Autosave::Read(ValdrinDeck& deck)
{
    if (!is_written_)
        return bool(deck.ReadText(text_));
    if (!platform::FindPath(name_))
        return false;
    const Result<Done> read = deck.Read(name_);
    if (read) {
        text_ = deck.Text();
        return true;
    }
    const std::string aside = NameForDamaged(name_);
    if (!platform::ReplaceFile(name_, aside))
        Log("The autosave %s cannot be renamed", name_.c_str());
    ShowWarningBox(SPrintF(
        GetFormat("The deck that you were building cannot be read. %s It is kept as @Y%s@W."),
        read.Reason(), MarkupOf(aside)));
    return false;
}

bool Autosave::Keep(const ValdrinDeck& deck)
{
    std::string text = deck.Text();
    if (text == text_ && is_written_)
        return true;
    text_ = std::move(text);
    const bool was_written = std::exchange(is_written_, bool(deck.Write(name_)));
    if (was_written && !is_written_)
        ShowWarningBox(SPrintF(
            GetFormat("This deck cannot be kept in @Y%s@W. When the program ends, it is lost."),
            MarkupOf(name_)));
    return is_written_;
}

void Autosave::Remove()
{
    if (text_.empty())
        return;
    if (!RemoveFile(name_))
        Log("The autosave %s cannot be removed", name_.c_str());
    text_.clear();
    is_written_ = true;
}

Autosave& AutosaveOfThisClient()
{
    static Autosave own(HoldName());
    return own;
}
