#pragma once

#include <functional>
#include <string>

#include "foundation/time/unbiased_time.h"
#include "schema/types/prefabs.h"

namespace zr {

class Json;

// Reads the configuration as people write it: the JSON files of one folder, each with some of a record's fields.
// content/prefabs/README.md describes the notation. `now` selects the rounds of the files that repeat.
//
// `inspect` sees each file's fields as they are read, with defaults and rounds filled in. Throws
// std::runtime_error when a file is damaged or has a field that doesn't fit.
using ConfigInspector = std::function<void(const std::string& file, const Json& fields)>;
void ReadConfigFolder(const std::string& folder, DateTime now, const TypeInfo& type, void* record,
                      const ConfigInspector& inspect = {});

schema::Prefabs ReadPrefabs(const std::string& contentFolder, DateTime now,
                            const ConfigInspector& inspect = {});

}  // namespace zr
