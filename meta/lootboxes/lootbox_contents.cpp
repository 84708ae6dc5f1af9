/*
 * Turns box data into what the screens show: a flat list of rewards, and the rates of a vehicle
 * box looked up in the configuration.
 */
#include "meta/lootboxes/lootbox_contents.h"

#include "foundation/containers/lists.h"
#include "foundation/text/reward_strings.h"
#include "schema/find_record.h"
#include "schema/types/prefabs.h"
#include "server/config/remote_prefabs_manager.h"

namespace zr {

ItemList GetLootboxRewards(const schema::LootboxInfo& box, bool isCompact) {
  ItemList items;
  // Parts and other items come before the currencies in the result.
  for (const auto* list : {&box.upgradeClassParts, &box.upgradeModelParts, &box.otherItems})
    items.insert(items.end(), list->begin(), list->end());
  // The box's coins go into vaziruru and its gears into glintgold. For the compact list the
  // tickets are set to zero before the conversion.
  const Currencies cash{
      .vaziruru = box.coins, .glintgold = box.gears, .tickets = isCompact ? 0 : *box.tickets};
  for (const auto& [type, amount] : cash.ToCurrenciesDictionary())
    items.push_back(ComposeIdCountString(ToText(type), amount));
  return items;
}

VehicleBoxRates VehicleBoxRates::Of(const schema::LootboxWithUnifiedDrop& box) {
  auto config = FindRecord(RemotePrefabsManager::Prefabs().vehicleBoxConfigs,
                           &schema::TVehicleBoxConfig::configId, box.configId);
  // An unknown id gets a default configuration, which keeps config non-null for callers and for
  // the next line.
  if (!config) config = std::make_shared<schema::TVehicleBoxConfig>();
  // Only the entry at index 0 is used, whatever the number of opens.
  return {config, At(*config->promotedVehicleProbabilityByOpensCount, 0)};
}

}  // namespace zr
