#pragma once

class GUIObject;

// The practice cards as the client shows them.

// The cards and what drawing them needs, for the display that there is.
void PrepareCards();

void FillWithCardSizes(GUIObject& page);
void FillWithCardStates(GUIObject& page);
void FillWithLongTexts(GUIObject& page);
void FillWithAllCards(GUIObject& page);
void FillWithGermanCards(GUIObject& page);
void FillWithCardPopups(GUIObject& page);
