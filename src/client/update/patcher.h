#pragma once

#include "base/md5.h"

#include <optional>
#include <string_view>

class DownloadWindow;

// Mends the player's files by master.lst and updated.lst (file_list.h). Main thread only.

// Reads the lists and queues each critical file that is missing or different, or its patch. False
// when a list is not valid; one that is missing is fatal. Events are handled meanwhile, so anything
// may be gone afterwards.
[[nodiscard]] bool ParseFileListAndDownload(DownloadWindow* window);

// What these lists say of a path, in any letter case.
std::optional<MD5Digest> ListedDigest(std::string_view path);
