#pragma once

#include <string>

#include "platform/core/format.h"
#include "schema/types/common.h"

namespace zr {

// A name built from two words and a number, as in "BraveComet7". Empty while the player has none.
inline std::string NameText(const schema::GeneratedName& name) {
  return name.first.empty() ? "" : Format("{0}{1}{2}", *name.first, *name.second, *name.number);
}

}  // namespace zr
