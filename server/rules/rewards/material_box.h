#pragma once

#include "server/rules/currencies.h"

namespace zr {

namespace schema {
struct LootboxOpenInfo;
struct LootboxWithUnifiedDrop;
struct Prefabs;
}  // namespace schema

// What a player's next material box can give. A beginner's first boxes have lists of their own.
ItemList GetMaterialBoxDrop(const schema::Prefabs& prefabs, const schema::LootboxOpenInfo& opened,
                            const schema::LootboxWithUnifiedDrop& box);

}  // namespace zr
