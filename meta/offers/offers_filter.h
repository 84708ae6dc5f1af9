#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "schema/types/offers.h"

namespace zr {

using OfferStatuses = std::vector<std::shared_ptr<schema::TOfferStatus>>;

// Decides which of the offers that the game server has granted this player may see on this device now.
struct OffersFilter {
  // Keeps the order. It completes the statuses from their records (Offer::InitStatus).
  static OfferStatuses FilterOffers(OfferStatuses statuses, const std::vector<std::string>& audiences);

  // --- its steps ---
  static void RemoveAllButAvailableBeforeUnlockOffers(OfferStatuses& statuses);
  static bool IsAvailableBeforeUnlockOffer(const schema::TOffer& record);
  // Versions have two to four numbers, and a missing one is lower than 0. One that can't be read is logged and fails.
  static bool CheckVersion(const schema::TOffer& record, std::string_view appVersion);
  static bool IsSkipByPlatform(const schema::TOffer& record);
  // The player's cars rule it out.
  static bool HasFilterByCars(const schema::TOfferStatus& status, const schema::TOffer& record);
  static std::shared_ptr<schema::TOffer> GetOfferPrefabById(std::string_view id);  // in any letter case
};

}  // namespace zr
