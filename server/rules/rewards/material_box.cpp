/*
 * Chooses between a beginner's list and the box's own. The beginner's applies only while
 * newPlayerDropAvailable is set and an entry has exactly the player's opensCount.
 */
#include "server/rules/rewards/material_box.h"

#include "schema/find_record.h"
#include "schema/types/lootboxes.h"
#include "schema/types/prefabs.h"

namespace zr {

ItemList GetMaterialBoxDrop(const schema::Prefabs& prefabs, const schema::LootboxOpenInfo& opened,
                            const schema::LootboxWithUnifiedDrop& box) {
  const auto forNewPlayer = FindRecord(prefabs.newPlayerMaterialBoxDropSettings,
                                       &schema::MaterialBoxDropSettings::opensCount, *opened.opensCount);
  return opened.newPlayerDropAvailable && forNewPlayer ? *forNewPlayer->dropItems : *box.dropItems;
}

}  // namespace zr
