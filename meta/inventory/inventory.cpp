/*
 * Keeps the stocks of upgrade parts in step with the server's profile and tells which car they can
 * unlock. LateInit loads a profile that is already there and subscribes to later changes, and both
 * ways lead through Load.
 */
#include "meta/inventory/inventory.h"

#include <ranges>

#include "foundation/containers/lists.h"
#include "meta/rewards/item_handlers.h"
#include "platform/core/log.h"
#include "schema/types/cars.h"
#include "schema/types/collections.h"
#include "schema/types/economy.h"
#include "schema/types/prefabs.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/profile/profile.h"

namespace zr {

template struct Registered<Inventory>;

void Inventory::LateInit() {
  if (Profile::IsServerProfileExists()) Load(Profile::Server());
  Profile::onProfileUpdate.Add(this, [this] { Load(Profile::Server()); });
}

void Inventory::Load(const schema::ServerProfile& profile) {
  upgradeParts.Load(profile);
  // The parts above are read again on each load, but the packs and cards below are registered by
  // the first load only.
  if (std::exchange(_wasProfileInited, true)) return;
  const schema::Prefabs& prefabs = RemotePrefabsManager::Prefabs();
  for (const auto& pack : prefabs.cashPacks) ItemRegistry::RegisterItem(pack->id, DropType::CashPack);
  for (const auto& pack : prefabs.carPacks) ItemRegistry::RegisterItem(pack->id, DropType::CarsPack);
  for (const auto& card : prefabs.collectionCards)
    ItemRegistry::RegisterItem(card->id, DropType::CollectionCard);
}

bool Inventory::HasEnoughPartsForUnlockCar(schema::CarModel model) const {
  // The stock is found by the model's name, because the collection makes its ids with the same
  // ToText.
  return upgradeParts.GetCount(ToText(model)) >= CarInfo::CostCarParts(model);
}

schema::CarBaseId Inventory::HasEnoughPartsForUnlockCar(bool ignoreSkipped) const {
  for (const InventoryItem& parts : upgradeParts.Items()) {
    if (!UpgradeItemsHandler::IsCarPart(parts.id)) continue;
    const std::optional<schema::CarModel> model = ParseEnum<schema::CarModel>(parts.id);
    // An id can pass as a car part and still name no known model. It is logged and passed over, so
    // that the other stocks are still looked at.
    if (!model) {
      LogError("Has incorrect upgade parts::{0}", parts.id);
      continue;
    }
    const schema::CarBaseId car = CarInfo::GetCarBaseId(*model);
    if (car == schema::CarBaseId::None || Profile::HasCar(car)) continue;
    if (ignoreSkipped && Contains(*Profile::Client().playerChoices->unpackLater, car)) continue;
    // Exactly the price is enough. The order of the stocks decides between several cars, not their
    // price.
    if (parts.count >= CarInfo::CostCarParts(*model)) return car;
  }
  return schema::CarBaseId::None;
}

}  // namespace zr
