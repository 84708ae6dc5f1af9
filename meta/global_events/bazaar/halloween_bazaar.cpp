#include "meta/global_events/bazaar/halloween_bazaar.h"

#include "meta/global_events/seasonal/halloween_event.h"
#include "schema/find_record.h"
#include "schema/types/prefabs.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/profile/profile.h"

namespace zr {

bool HalloweenBazaar::CanAfford(const schema::THalloweenBazaarItem& offer) const {
  return HalloweenEvent::GetCash(offer.currency) >= offer.cost;
}

// The seasonal stock numbers its sections as the global events do.
HalloweenBazaar::Offers HalloweenBazaar::Section(schema::TGEShopSlotType slot) const {
  return FindRecords(RemotePrefabsManager::Prefabs().halloweenBazaarItems,
                     &schema::THalloweenBazaarItem::slot, int32_t(slot));
}

HalloweenBazaar::Limits& HalloweenBazaar::StoredLimits() const {
  return Profile::Client().halloweenBazaarItemsAvailable;
}

int32_t HalloweenBazaar::StoredRefillTime() const { return Profile::Client().halloweenBazaarTimeUpdate; }

void HalloweenBazaar::StoreRefillTime(int32_t unixSeconds) {
  Profile::Client().halloweenBazaarTimeUpdate = unixSeconds;
}

}  // namespace zr
