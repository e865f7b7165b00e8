#include "base/files.h"
#include "card_views/card_collection.h"
#include "client/decks/deck_card_window.h"
#include "client/decks/deck_helpers.h"
#include "client/decks/land_selection.h"
#include "client/decks/visual_deck_window.h"
#include "gui/buttons.h"
#include "gui/file_requestor.h"
#include "practice/server/serve_deck_building.h"
#include "preferences/preferences.h"
#include "session/game_types.h"
#include "tour/tour.h"

namespace {

ConstructedEditorWindow& OpenWithDeck(Player& player)
{
    player.SignIn();
    ConstructedEditorWindow& editor = OpenDeckEditor(player);
    LoadDeck(player, "decks/Red Tape.dec");
    player.PointAt(CardIn(player, *editor.Own->Main, "Registrar of Wonders"));
    return editor;
}

// Each size of the window, and with them each size of the cards.
void TakePicturesInAllSizes(Player& player, DeckEditorWindow& editor)
{
    constexpr struct {
        int Width, Height, CardSize;
    } sizes[] = {{800, 580, 0},  {800, 580, 1},  {800, 580, 3},
                 {1280, 800, 1}, {1280, 800, 2}, {1920, 1080, 3}};
    for (const auto [width, height, card_size] : sizes) {
        GlobalPrefs.DeckEditorCardSize = card_size;
        editor.RefreshPanels();
        player.Resize(width, height);
        TakePicture(player, std::to_string(width) + "_" + std::to_string(card_size));
    }
}

void ShowPictures(Player& player)
{
    TakePicturesInAllSizes(player, OpenWithDeck(player));
}

// Only then the window is as small as it gets.
void ShowBeforeSignIn(Player& player)
{
    OpenDeckEditor(player);
    TakePicture(player, "empty");
    LoadDeck(player, "decks/Bonfire Night.dec");
    player.Click(player.Near<GUIToggleButton>("Only display cards I own."));
    TakePicture(player);
}

void ShowRows(Player& player)
{
    ConstructedEditorWindow& editor = OpenWithDeck(player);
    player.Click(player.Near<GUIToggleButton>("Only display cards I own."));
    for (const Panel* panel : {&PoolOf(editor), editor.Own->Main, editor.Own->Sideboard})
        SwitchView(player, *panel);
    for (int i = 0; i < 2; ++i)
        player.DoubleClick(CardIn(player, PoolOf(editor), "Bank Holiday"));
    player.RightClick(CardIn(player, *editor.Own->Main, "Gull with a Plan"));
    TakePicture(player);
    player.Click("Move to sideboard");
    player.Click("New");
    TakePicture(player, "question");
}

void ShowFiles(Player& player)
{
    OpenWithDeck(player);
    player.Click("Save As");
    player.Type("More Red Tape");
    TakePicture(player, "save");
    player.Type("\n");
    player.Click("Save As");
    player.Type("More Red Tape\n");
    TakePicture(player, "replace");
    player.Click("No");
    player.Click("Load");
    player.Click("More Red Tape.dec");
    TakePicture(player, "load");
    player.Click("Cancel");
    LoadDeck(player, "decks/Lost.dec");
    TakePicture(player, "missing");
    player.Click("Yes");
    const std::pair<std::string, const char*> refused[] = {
        {GetCDPath() + "/Mine.dec", "data_folder"}, {"game.log/Mine.dec", "not_written"}};
    for (const auto& [file, picture] : refused) {
        PresetFileAnswer = file;
        player.Click("Save As");
        TakePicture(player, picture);
        player.Click("Yes");
    }
}

void ShowDrag(Player& player)
{
    ConstructedEditorWindow& editor = OpenWithDeck(player);
    Panel& deck = *editor.Own->Main;
    player.Press({deck.Pictures, 88, 3});
    player.PointAt(Spot::OnScreen(deck.AbsoluteX() + 220, deck.AbsoluteY() + 70));
    TakePicture(player, "band");
    player.Release();
    player.Press(CardIn(player, deck, "Gull with a Plan"));
    player.PointAt({deck.Pictures, deck.Width - 130, deck.Height / 2});
    TakePicture(player);
}

void ShowPilesMenu(Player& player)
{
    player.RightClick({OpenWithDeck(player).Own->Main->Pictures, 2, 2});
    player.UntilShown("Piles by");
}

void ShowSealed(Player& player)
{
    player.SignIn();
    GameEditorWindow& editor = *player.The<GameEditorWindow>();
    for (const char* name : {"Queue Warden", "Gull with a Plan", "Brass Usher", "Plains", "Island"})
        player.DoubleClick(CardIn(player, *editor.Own->Sideboard, name));
    player.Type("Good luck!\n");
    TakePicturesInAllSizes(player, editor);
}

void ShowAddedCards(Player& player)
{
    player.SignIn();
    player.Click("Add Lands");
    TakePicture(player, "lands");
    player.Click(player.The<LandSelectionWindow>()->DragBar->CloseGadget);
    player.Click("Submit");
    TakePicture(player, "too_few");
    player.Click("Yes");
    const CardCopy copies[] = {{.CardID = 1001}, {.CardID = 1009}, {.CardID = 1015}};
    player.The<GameEditorWindow>()->ShowNewCards(copies);
    TakePicture(player, "new_cards");
}

void ShowTooManyLands(Player& player)
{
    constexpr int plains = 1025;
    CardsForLimitedGamePacket cards = {.GameID = 8, .GameType = GameTypeSealed};
    cards.Deck.assign(MostAddedLands, {0, plains});
    player.SignIn();
    player.ServerSends(practice::LimitedCardsPacket(cards));
    player.Click("Add Lands");
    player.DoubleClick(player.All<DeckEditCardWindow>(player.The<LandSelectionWindow>()).front());
    player.UntilShown("Maximum number of land additions");
}

void ShowTeam(Player& player)
{
    player.SignIn();
    player.Wait(platform::seconds(30));
    player.Click("Torvald");
}

const Station stations[] = {
    {"deck_pictures", ShowPictures},
    {"deck_signed_out", ShowBeforeSignIn},
    {"deck_rows", ShowRows, {.Width = 1280, .Height = 800}},
    {"deck_files", ShowFiles},
    {"deck_drag", ShowDrag, {.Width = 1280, .Height = 800}},
    {"deck_piles_menu", ShowPilesMenu},
    {"deck_sealed", ShowSealed, {.Server = {"--sealed"}}},
    {"deck_additions", ShowAddedCards, {.Server = {"--sealed"}}},
    {"deck_too_many_lands", ShowTooManyLands},
    {"deck_team", ShowTeam, {.Server = {"--team"}, .Width = 1280, .Height = 800}},
};

} // namespace
