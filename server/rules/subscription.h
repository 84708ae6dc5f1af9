#pragma once

#include <algorithm>

#include "schema/types/profile.h"
#include "schema/types/shop.h"

namespace zr {

// Whether the player has a monthly card that has not expired at that time.
inline bool IsSubscriptionActive(const schema::ServerProfile& profile, int32_t unixSeconds) {
  return std::ranges::any_of(*profile.subscriptions,
                             [unixSeconds](const auto& card) { return card->expirationTime > unixSeconds; });
}

}  // namespace zr
