/*
 * Holds one list of picture types for the whole program, matched by the address of their table,
 * while each Pictures has its own switch.
 */
#include "platform/content/pictures.h"

#include <algorithm>
#include <vector>

namespace zr {

static std::vector<const TypeInfo*>& PictureTypes() {
  static std::vector<const TypeInfo*> types;
  return types;
}

bool Pictures::AddType(const TypeInfo& type) {
  PictureTypes().push_back(&type);
  return true;
}

bool Pictures::AreLeftOut(const TypeInfo& type) const {
  return areLeftOut && std::ranges::find(PictureTypes(), &type) != PictureTypes().end();
}

}  // namespace zr
