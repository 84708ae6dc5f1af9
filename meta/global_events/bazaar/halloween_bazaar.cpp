/*
 * Ties the shared bazaar logic to the seasonal event: its own stock, its currencies and its own
 * fields in the client profile. As no other event shares its limits, the base's answer that no
 * limit is foreign holds here.
 */
#include "meta/global_events/bazaar/halloween_bazaar.h"

#include "foundation/containers/lists.h"
#include "foundation/text/enum_parsing.h"
#include "meta/global_events/seasonal/halloween_event.h"
#include "schema/find_record.h"
#include "schema/types/prefabs.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/items/item_registry.h"
#include "server/profile/profile.h"

namespace zr {

// The exact price is enough: 50 in cash pays for a cost of 50.
bool HalloweenBazaar::CanAfford(const schema::THalloweenBazaarItem& offer) const {
  return HalloweenEvent::GetCash(offer.currency) >= offer.cost;
}

// The seasonal stock numbers its sections as the global events do. The roulettes close two days before the bazaar, and
// their tickets with them.
HalloweenBazaar::Offers HalloweenBazaar::Section(schema::TGEShopSlotType slot) const {
  Offers offers = FindRecords(RemotePrefabsManager::Prefabs().halloweenBazaarItems,
                              &schema::THalloweenBazaarItem::slot, int32_t(slot));
  // A ticket offer is known by its first item, whose id reads as the name of a seasonal currency,
  // in upper or lower case. Other goods stay on sale.
  if (!HalloweenEvent::IsActive())
    std::erase_if(offers, [](const OfferPtr& offer) {
      return TryParseIgnoreCase<schema::THalloweenCurrency>(ItemRegistry::GetItemId(At(GoodsOf(*offer), 0)))
          .has_value();
    });
  return offers;
}

HalloweenBazaar::Limits& HalloweenBazaar::StoredLimits() const {
  return Profile::Client().halloweenBazaarItemsAvailable;
}

int32_t HalloweenBazaar::StoredRefillTime() const { return Profile::Client().halloweenBazaarTimeUpdate; }

void HalloweenBazaar::StoreRefillTime(int32_t unixSeconds) {
  Profile::Client().halloweenBazaarTimeUpdate = unixSeconds;
}

}  // namespace zr
