#include "base/files.h"
#include "base/localised_text.h"
#include "base/text_edit.h"
#include "base/text_format.h"
#include "client/decks/constructed_editor.h"
#include "client/decks/deck_requester.h"
#include "client/decks/visual_deck_window.h"
#include "client/message_boxes.h"
#include "gfx/text_markup.h"
#include "platform/code_page.h"
#include "platform/os_files.h"

#include <filesystem>

// New, Load, Save and Save As. Each may have to ask first, and goes on when the answer comes.

namespace {

constexpr std::string_view extension = ".dec";

bool HasExtension(std::string_view file)
{
    return LowerCase(file).ends_with(extension);
}

std::string ShownName(std::string_view file)
{
    file = BaseName(file);
    file.remove_suffix(HasExtension(file) ? extension.size() : 0);
    return MarkupOf(platform::FromUtf8(std::string(file)));
}

bool LiesIn(const std::string& folder, const std::string& file)
{
    const auto whole = [](const std::string& path) {
        return LowerCase(std::filesystem::absolute(path).lexically_normal().string());
    };
    return whole(file).starts_with(whole(folder));
}

// By its mode: replacing it would succeed all the same.
bool IsWriteProtected(const std::string& file)
{
    using std::filesystem::perms;
    const auto path = platform::FindPath(file);
    std::error_code error;
    return path && (std::filesystem::status(*path, error).permissions() & perms::owner_write) ==
                       perms::none;
}

} // namespace

bool ConstructedEditorWindow::HandleCommand(const GUIMessage& message)
{
    switch (message.Code) {
    case New:
    case Load:
        HasUnsavedChanges() ? AskAboutChanges(Command(message.Code)) : Do(Command(message.Code));
        return true;
    case Save:
        SaveDeck(Nothing);
        return true;
    case SaveAs:
        SaveDeckAs(Nothing);
        return true;
    case DropChanges:
        Do(Command(message.P1));
        return true;
    case SaveChanges:
        SaveDeck(Command(message.P1));
        return true;
    case ReplaceFile:
        WriteDeck(file_to_replace_, Command(message.P1));
        return true;
    }
    return false;
}

bool ConstructedEditorWindow::HasUnsavedChanges() const
{
    const ValdrinDeck& deck = Own->Deck;
    if (file_.empty())
        return deck.Main.NCopies() + deck.Sideboard.NCopies() > 0;
    return deck.Text() != saved_text_ || FindFile(file_, false) != file_place_;
}

std::string ConstructedEditorWindow::DeckName() const
{
    return file_.empty() ? GetString("Untitled") : ShownName(file_);
}

void ConstructedEditorWindow::AskAboutChanges(Command next)
{
    AskToConfirm({
        .Text = SPrintF(GetFormat("Do you want to save your changes to @Y%s@W?"), DeckName()),
        .Yes = SaveChanges,
        .No = DropChanges,
        .Cancel = DialogOnlyCloses,
        .Close = DialogOnlyCloses,
        .Target = this,
        .P1 = next,
    });
}

void ConstructedEditorWindow::Do(Command next)
{
    if (next == New) {
        Own->Deck.Clear();
        BeginDeck("");
    } else if (next == Load) {
        LoadDeck();
    }
}

void ConstructedEditorWindow::LoadDeck()
{
    const auto load = [this](const std::string& file) {
        if (!file.empty())
            LoadDeckFrom(file);
    };
    AskForDeckFile(load, "Load Deck");
}

void ConstructedEditorWindow::LoadDeckFrom(const std::string& file)
{
    if (const Result<Done> read = Own->Deck.Read(file); !read)
        return ShowWarningBox(
            SPrintF(GetFormat("@Y%s@W cannot be loaded. %s"), ShownName(file), read.Reason()));
    if (LiesIn(AutosaveFolder, file))
        return BeginDeck("");
    LastDeckLoaded = file;
    BeginDeck(file);
}

// The lists have been replaced.
void ConstructedEditorWindow::BeginDeck(const std::string& file)
{
    Own->Main->Pictures->Rule = Own->Sideboard->Pictures->Rule = PileRule::Colour;
    Own->ShowNewDeck();
    NoteFile(file);
    SyncronizeDeckEditor();
}

// It has just been read or written.
void ConstructedEditorWindow::NoteFile(const std::string& file)
{
    file_ = file;
    file_place_ = FindFile(file, false);
    saved_text_ = Own->Deck.Text();
    Result<std::string> text = ReadDeckFile(file);
    file_text_ = text ? std::move(*text) : "";
}

bool ConstructedEditorWindow::FileHasChanged() const
{
    Result<std::string> text = ReadDeckFile(file_);
    return platform::FindPath(file_) && (!text || *text != file_text_);
}

void ConstructedEditorWindow::SaveDeck(Command next)
{
    const bool is_his_own = !file_.empty() && !LiesIn(ThemeDecksFolder, file_) &&
                            !LiesIn(GetCDPath(), file_place_.value_or(file_));
    if (!is_his_own)
        SaveDeckAs(next);
    else if (FileHasChanged())
        AskToReplace(
            file_, "@Y%s@W has changed since you opened it. Do you want to replace it?", next);
    else if (IsWriteProtected(file_))
        AskToReplace(file_, "@Y%s@W is write-protected. Do you want to replace it?", next);
    else
        WriteDeck(file_, next);
}

void ConstructedEditorWindow::SaveDeckAs(Command next)
{
    const auto save = [this, next](const std::string& file) {
        if (!file.empty())
            SaveDeckIn(file, next);
    };
    AskForDeckFile(save, "Save Deck", true);
}

void ConstructedEditorWindow::SaveDeckIn(std::string file, Command next)
{
    if (!HasExtension(file))
        file += extension;
    if (LiesIn(GetCDPath(), file))
        ShowWarningBox(GetString("Decks cannot be saved in the game's data folder."));
    else if (LiesIn(AutosaveFolder, file))
        ShowWarningBox(GetString("Decks cannot be saved in the folder of unsaved decks."));
    else if (LiesIn(ThemeDecksFolder, file))
        ShowWarningBox(GetString("Decks cannot be saved in the folder of theme decks."));
    else if (platform::FindPath(file))
        AskToReplace(
            file, "There is a deck named @Y%s@W already. Do you want to replace it?", next);
    else
        WriteDeck(file, next);
}

void ConstructedEditorWindow::AskToReplace(
    const std::string& file, std::string_view english_format, Command next)
{
    file_to_replace_ = file;
    AskToConfirm({
        .Text = SPrintF(GetFormat(english_format), ShownName(file)),
        .Yes = ReplaceFile,
        .Target = this,
        .P1 = next,
    });
}

void ConstructedEditorWindow::WriteDeck(const std::string& file, Command next)
{
    if (const Result<Done> written = Own->Deck.Write(file); !written)
        return ShowWarningBox(written.Reason());
    LastDeckLoaded = file;
    NoteFile(file);
    GetDeckStatus();
    Do(next);
}
