/*
 * Builds the list whose indexes SortOffersByPriority uses as ranks; without a configuration
 * manager or configured order it stays empty, and all types rank alike.
 */
#include "meta/offers/offers_settings.h"

#include "schema/types/prefabs.h"
#include "server/config/remote_prefabs_manager.h"

namespace zr {

OffersSettings::Types OffersSettings::PrioritiesList() {
  Types order;
  for (const auto& item : RemotePrefabsManager::Prefabs().offersPriority) order.push_back(item->offerType);
  if (!order.empty() || !RemotePrefabsManager::Instance()) return order;
  for (const Types& group : {starterOfferTypes, Types{glint_gold}, dailyOfferTypes, weeklyOfferTypes})
    order.insert(order.end(), group.begin(), group.end());
  return order;
}

}  // namespace zr
