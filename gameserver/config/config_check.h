#pragma once

#include <string>
#include <vector>

#include "platform/core/json.h"

namespace zr {

class Catalogue;

struct ConfigFile {
  std::string path;
  Json fields;
};

// Follows every reference of the configuration: to items, cars, boxes and the rows of other tables. Throws
// std::runtime_error with one line, naming file and entry, for each that leads nowhere, for each repeated id or
// number, for a gap in a table of levels, for a date that can't be read and for what no page shows (page_check.h).
void CheckConfiguration(const std::vector<ConfigFile>& files, const Catalogue& catalogue);

}  // namespace zr
