#pragma once

class GUIObject;

// Chats, tables and the choice of a file.
void FillWithChat(GUIObject& page);
void FillWithTable(GUIObject& page);
void FillWithFileChoice(GUIObject& page);
