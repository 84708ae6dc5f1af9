/*
 * Keeps one offer for each group in a map sorted by group name and reads its first three entries
 * as the two single offers and the bundle. The questions about availability and cars first check
 * that a bundle is there, so they answer false while fewer than three groups are filled.
 */
#include "meta/offers/super_offers.h"

#include <algorithm>

#include "foundation/containers/lists.h"
#include "platform/core/log.h"
#include "server/profile/profile.h"

namespace zr {

void SuperOffers::Add(const OfferPtr& offer) {
  if (!_byGroup.emplace(offer->Group(), offer).second)
    LogError("The super offer '{0}' repeats the group '{1}'", offer->Id(), offer->Group());
}

bool SuperOffers::Contains(std::string_view offerId) const {
  return std::ranges::any_of(_byGroup, [&](const auto& entry) { return entry.second->Id() == offerId; });
}

OfferPtr SuperOffers::AtPosition(int position) const {
  return position < std::ssize(_byGroup) ? std::next(_byGroup.begin(), position)->second : nullptr;
}

bool SuperOffers::IsSuperOfferAvailable() const {
  // An available offer without cars counts as it is; one with cars needs at least one that the
  // player lacks.
  const auto isWorthShowing = [](const OfferPtr& offer) {
    const auto isOwned = [](const RewardCar& car) { return Profile::HasCar(car.baseId); };
    return offer->IsAvailable() &&
           (offer->RewardCars().empty() || !std::ranges::all_of(offer->RewardCars(), isOwned));
  };
  return Bundle() && (isWorthShowing(First()) || isWorthShowing(Second()));
}

bool SuperOffers::IsSuperOfferContainCar(schema::CarBaseId car) const {
  auto hasCar = [&](const OfferPtr& offer) {
    return FindEntry(offer->RewardCars(), &RewardCar::baseId, car) != nullptr;
  };
  return Bundle() && (hasCar(First()) || hasCar(Second()) || hasCar(Bundle()));
}

}  // namespace zr
