#pragma once

#include <memory>
#include <string>

#include "platform/core/format.h"
#include "schema/types/common.h"

namespace zr {

// A name built from two words and a number, as in "BraveComet7".
inline std::string NameText(const schema::GeneratedName& name) {
  return Format("{0}{1}{2}", *name.first, *name.second, *name.number);
}

// Empty while the player has none.
inline std::string NameText(const std::shared_ptr<schema::GeneratedName>& name) {
  return name ? NameText(*name) : "";
}

}  // namespace zr
