#pragma once

// Within this library: what windows, events and messages share.
namespace platform {

// Starts the connection to the desktop. Gives the reason when there is none, else null. Later
// calls cost nothing.
const char* StartVideo();

// Shows again what the window last showed, if it still has that size.
void RestorePicture();

// Makes the signals that ask the program to end arrive as CloseRequested, or end it again.
void CatchEndSignals();
void ReleaseEndSignals();

} // namespace platform
