/*
 * Ties the shared bazaar logic to one global event by picking that event's offers and its refill
 * time. The limits of the events share one map, so a refill has to recognise and keep the entries
 * of the others.
 */
#include "meta/global_events/bazaar/global_event_bazaar.h"

#include "meta/global_events/engine/global_event_manager.h"
#include "schema/find_record.h"
#include "schema/types/prefabs.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/profile/profile.h"

namespace zr {

// The base notes the offers as seen but leaves the flag alone until the next SeekNotification.
void GlobalEventBazaar::UpdateNotification() {
  EventBazaar::UpdateNotification();
  _hasNew = false;
}

GlobalEventBazaar::Offers GlobalEventBazaar::Section(schema::TGEShopSlotType slot) const {
  const Offers stock = FindRecords(RemotePrefabsManager::Prefabs().globalEventShop,
                                   &schema::TGEShopItem::event, _globalEventType);
  return FindRecords(stock, &schema::TGEShopItem::slot, slot);
}

bool GlobalEventBazaar::CanAfford(const schema::TGEShopItem& offer) const {
  return GlobalEventManager::HaveEnoughCurrencyForBuy(offer);
}

GlobalEventBazaar::Limits& GlobalEventBazaar::StoredLimits() const {
  return Profile::Client().GEBazaarItemsAvailable;
}

// Searches the shop of all events. An id that no offer has gives false, so a refill drops it
// unless it is a car's.
bool GlobalEventBazaar::IsLimitOfOtherEvent(const std::string& bazaarId) const {
  const OfferPtr offer =
      FindRecord(RemotePrefabsManager::Prefabs().globalEventShop, &schema::TGEShopItem::id, bazaarId);
  return offer && offer->event != _globalEventType;
}

int32_t GlobalEventBazaar::StoredRefillTime() const {
  return Profile::Client().GEBazaarTimeUpdate[ToText(_globalEventType)];
}

// Doesn't save; the refill that follows in Update does.
void GlobalEventBazaar::StoreRefillTime(int32_t unixSeconds) {
  Profile::Client().GEBazaarTimeUpdate.Edit()[ToText(_globalEventType)] = unixSeconds;
}

}  // namespace zr
