#pragma once

class TextureMap;

// Pictures that are not installed come from the server when they are first shown. Main thread only.

// The client's `notgahook` (gfx/textures.h). Before the log-in it only marks the texture.
void DownloadMissingTGA(TextureMap* texture);

// Queues those that were missed while there was no download window.
void DownloadPicturesMissedSoFar();
