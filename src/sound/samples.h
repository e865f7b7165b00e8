#pragma once

#include "base/bytes.h"

#include <string>

// The sound files that have been read. They stay until the process ends, since a sound may play as
// long. Main thread only.

// A sound file's content. Neither folder nor extension nor letter case of the name count. Null when
// there is no such file, which the log tells, and while the program is without sound.
const Bytes* FindSample(const std::string& name);
