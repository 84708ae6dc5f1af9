#pragma once

#include <string_view>

namespace zr {

// Kinds of things that cars are upgraded with.
enum class UpgradePartType { Unknown, CarClass, CarModel, ClassMaterial, TierBlueprint, Tool };

// By the item's id, in any letter case: the ids are the members' names.
// With `parseCount`, a hash sign and what follows it are ignored.
UpgradePartType GetItemTypeByName(std::string_view item, bool parseCount = false);

}  // namespace zr
