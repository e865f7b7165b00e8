#pragma once

#include "card_views/card_collection.h"

struct GUIMessage;

// Keeps MyCollection, its file, its windows and the server in step. Packets change the model at
// once; the rest follows at most once a second. Main thread only.

// Reads the collection of the player who has signed in, or before that the last player's.
void LoadCollectionOf(const std::string& user_name);
void LoadLastLoginCollection();

// Tells the server what the client has. It sends the whole collection if that is wrong.
void SendCollectionSums();

// The player offers a copy, or keeps it after all. UpdateDirtyCollection follows.
void MarkForTrade(uint32_t serial, bool for_trade);
void SendUpdateTradePacket(); // the marks that he has changed

// Sends the marks, writes the file and brings the windows up to date: now, or when it is time.
void SyncCollectionAndDeckEditor();
void UpdateDirtyCollection();
void SyncCollectionWhenDue(); // in each pass of the main loop

// Marks and file, at the end of a session and before the server is told of it.
void FlushCollection();

// The preferences have changed what is written on cards.
void ChangeCollectionTexts(const GUIMessage&);

// Shows cards that the player has got over whichever tab is shown. Nothing for none.
void ShowCards(std::span<const CardCopy> copies);

// From the login server. Those about a partner's cards go on to his trade window.
void HandleCollectionMismatch(ByteView packet);
void HandleCardsAdded(ByteView packet);
void HandleCardsRemoved(ByteView packet);
void HandleTradeMarks(ByteView packet);
