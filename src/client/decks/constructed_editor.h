#pragma once

#include "client/decks/autosave.h"
#include "client/decks/card_pool.h"
#include "client/decks/deck_editor_window.h"

class CardFilterBar;

// The editor in which a player builds decks from his cards or from all cards, and keeps them in
// files. It works before he has signed in. Unsaved changes stand in an autosave, which the next
// editor takes up.
class ConstructedEditorWindow : public DeckEditorWindow {
public:
    ConstructedEditorWindow();

    // After a change of the collection.
    void SyncronizeDeckEditor();

    // After cards have joined the database.
    void ReloadCardDatabaseAndRefresh();

    // Before the program ends: the deck's file may have gone since the last change.
    void KeepSafe() { (void)KeepDeck(); }

protected:
    ~ConstructedEditorWindow() override = default;
    void Leaving() override;
    bool HandleMessage(const GUIMessage& message) override;

    void LayOutParts(const Area& side, const Area& rest) override;
    Status KeepDeck() override;
    bool TakeKey(unsigned key, unsigned modifiers) override;
    bool AttemptAddCardToList(const ValdrinCardEntry& entry, Panel& from, Panel& to) const override;
    bool EndsIn(Panel& to, ValdrinCardEntry& copy) override;
    void FollowMoves(const std::set<int>& names) override;

private:
    // The messages of its buttons, and of its questions, whose P1 is the command that follows.
    enum Command {
        Nothing = 0,
        New = 0x40000290,
        Load,
        Save,
        SaveAs = 0x40000294,
        DropChanges = 0x400002A0,
        SaveChanges,
        ReplaceFile,
    };

    // constructed_files.cpp
    bool HandleCommand(const GUIMessage& message);
    bool HasUnsavedChanges() const;
    std::string DeckName() const; // markup
    void AskAboutChanges(Command next);
    void Do(Command next);
    void LoadDeck();
    void LoadDeckFrom(const std::string& file);
    void BeginDeck(const std::string& file);
    void NoteFile(const std::string& file);
    bool FileHasChanged() const;
    void SaveDeck(Command next);
    void SaveDeckAs(Command next);
    void SaveDeckIn(std::string file, Command next);
    void AskToReplace(const std::string& file, std::string_view english_format, Command next);
    void WriteDeck(const std::string& file, Command next);

    CardListSwitches switches_ = {.MultipleSets = 0, .OnlyOwned = 1};
    CardFilterBar* const filter_bar_;
    CardPool pool_;
    Panel* const pool_panel_;
    GUIObject* const emblem_; // under the large card

    std::string file_;                      // empty for a deck without a name
    std::optional<std::string> file_place_; // where it stood when it was read or written
    std::string file_text_;                 // and what it held
    std::string saved_text_;                // of the deck as that file has it
    std::string file_to_replace_;
    Autosave& autosave_ = AutosaveOfThisClient();
};
