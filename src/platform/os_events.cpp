#include "platform/os_events.h"
