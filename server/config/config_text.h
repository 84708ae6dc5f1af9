#pragma once

#include <string>

#include "foundation/time/unbiased_time.h"
#include "schema/types/prefabs.h"

namespace zr {

// The game's configuration as people write it: the files of content/prefabs/, each with some of the record's fields.
// Nothing in it may expire, so every moment is relative to the day on which it is read: "@0" is the start of that day,
// "@+3d" three days later, "@-12h" twelve hours earlier. It becomes Unix seconds; "@ms+3d" milliseconds.
//
// Throws std::runtime_error when a file is damaged or has a field that doesn't fit.
schema::Prefabs ReadPrefabs(const std::string& contentFolder, DateTime today);

}  // namespace zr
