#include "client/decks/deck_requester.h"

#include "base/files.h"
#include "base/localised_text.h"
#include "base/log.h"
#include "client/decks/deck_file.h"
#include "gui/file_requestor.h"

void AskForDeckFile(DeckFileChosen answer, std::string_view english_title, bool save)
{
    if (!MakeFolders(DecksFolder))
        Log("The folder %s cannot be made", DecksFolder);
    const FileFilter decks = {GetString("Valdrin Decks (*.dec)"), "*.dec"};
    GUIFileRequestor({GetString(english_title), {decks}, DecksFolder, save, std::move(answer)});
}
