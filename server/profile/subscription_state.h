#pragma once

#include <memory>

#include "schema/enumerations/common.h"
#include "schema/types/shop.h"

namespace zr {

// The player's monthly card. Only the game server starts and extends subscriptions; this settles which of them counts,
// from the profile and the server's clock.
class SubscriptionState {
 public:
  static bool IsActive() { return ActiveSubscription() != nullptr; }
  static std::shared_ptr<schema::Subscription> ActiveSubscription();  // null when none runs
  // The card of the running subscription, else of the last one that ran, else the configuration's first. Null, with an
  // error, when there never was any.
  static std::shared_ptr<schema::MonthlyCard> CurrentCard();
  static bool IsSubscriptionSkin(schema::CarBaseId car);  // it is sold only to subscribers
};

}  // namespace zr
