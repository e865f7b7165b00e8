#pragma once

#include "client/decks/constructed_editor.h"
#include "client/decks/game_editor.h"
#include "client/player.h"

#include <string_view>

// What the tests and the tour of the deck editors do again and again.

using Panel = FramedValdrinCardListBox;

// The constructed editor, in front.
ConstructedEditorWindow& OpenDeckEditor(Player& player);
void LoadDeck(Player& player, const std::string& file);

Panel& PoolOf(const ConstructedEditorWindow& editor);

std::vector<int> CardIDsOf(const ValdrinCardList& list); // in its order

// The picture or the row of a card, which is brought into view; in a pile that of the top copy.
Spot CardIn(Player& player, Panel& panel, std::string_view name);

// Where a panel of pictures has no card, near its lower right corner.
Spot EmptyPlaceIn(const Panel& panel);

void SwitchView(Player& player, const Panel& panel);

StatisticsWindow& OpenStatistics(Player& player); // of the editor in front
void OpenStatisticsTab(Player& player, const StatisticsWindow& window, int tab); // from 0

// The counts of the editor's status, as "Cards 60 Lands 24 ...".
std::string ShownCounts(Player& player);
