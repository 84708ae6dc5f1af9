/*
 * Turns the stocks of the server's profile into lists of inventory items. Each Load builds its
 * list anew, so pointers from GetItem and references to single items don't outlive the next one.
 */
#include "meta/inventory/inventory_collections.h"

#include "foundation/containers/lists.h"
#include "meta/cards/card_collection_manager.h"
#include "meta/rewards/item_handlers.h"
#include "platform/core/log.h"
#include "schema/types/collections.h"
#include "schema/types/prefabs.h"
#include "schema/types/profile.h"
#include "server/config/remote_prefabs_manager.h"

namespace zr {

const InventoryItem* InventoryCollectionAbstract::GetItem(std::string_view id) const {
  return FindEntry(_items, &InventoryItem::id, id);
}

void UpgradePartsCollection::Load(const schema::ServerProfile& profile) {
  _items.clear();
  auto add = [&](const auto& stocks) {
    // Each item points back to this collection, so a copy of the collection would hold items that
    // still name the old one as their owner.
    for (const auto& [kind, count] : stocks) _items.push_back({ToText(kind), count, this});
  };
  add(profile.upgradeModelParts);
  add(profile.upgradeClassParts);
  add(profile.classMaterials);
  add(profile.tierBlueprints);
  add(profile.tools);
}

int UpgradePartsCollection::GetCount(std::string_view id) const {
  const InventoryItem* item = GetItem(id);
  return item ? item->count : 0;
}

void CardsCollection::Load(const schema::ServerProfile& profile) {
  _items.clear();
  // The counts are taken whole, before unknown cards are dropped, so GetCount also knows cards
  // that get no item.
  _counts = *profile.collectionCards;
  const Ref<CardCollectionManager> cards = CardCollectionManager::Instance();
  for (const auto& [id, count] : profile.collectionCards) {
    const auto card = CollectionItemsHandler::GetCard(id);
    if (!card) {
      LogError("Can't find card collection by id ({0})", id);
      continue;
    }
    _items.push_back({id, count, this, card->carId});
    // A card with a count of 0 stays in the list but isn't handed on.
    if (cards && count > 0) cards->AddCard(id, count);
  }
  // Runs once, after the last card has been handed over.
  if (cards) cards->UpdateCollections();
}

int CardsCollection::GetCount(std::string_view id) const {
  if (_counts) return (*_counts)[std::string(id)];
  LogError("Firstly collection should be loaded");
  return 0;
}

}  // namespace zr
