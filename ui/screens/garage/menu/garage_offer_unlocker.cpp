/*
 * Counts visits to the garage and answers whether offers may be shown. The count lives in
 * WorldState, goes up only while offers are unlocked, and stops at two.
 */
#include "ui/screens/garage/menu/garage_offer_unlocker.h"

#include "foundation/saves/local_saves.h"
#include "meta/features/features_locker.h"
#include "meta/offers/offers_helper.h"
#include "platform/core/world_state.h"
#include "ui/screens/garage/menu/garage_starter.h"

namespace zr {
namespace {

constexpr int visitsBeforeOffers = 2;

struct GarageVisits {
  int count = 0;
};

int& GarageOpenCounter() { return WorldState<GarageVisits>().count; }

}  // namespace

void GarageOfferUnlocker::FirstUpdateOpenCounter() {
  // Before the first load of the garage, offers that are already unlocked skip the wait.
  if (!GarageStarter::IsFirstLoaded() && FeaturesLocker::IsUnlocked(Feature::Offers))
    GarageOpenCounter() = visitsBeforeOffers;
}

void GarageOfferUnlocker::IncreaseOpenCounter() {
  if (!FeaturesLocker::IsUnlocked(Feature::Offers) || GarageOpenCounter() >= visitsBeforeOffers) return;
  // The equality holds once on the way up, so the offers are updated only on the visit that opens
  // them.
  if (++GarageOpenCounter() == visitsBeforeOffers) OffersHelper::TryUpdateOffers();
}

bool GarageOfferUnlocker::CanShowOffers() {
  return FeaturesLocker::IsUnlocked(Feature::Offers) && GarageOpenCounter() >= visitsBeforeOffers;
}

void GarageOfferUnlocker::OnOffersLocked() {
  // With the count at 0, CanShowOffers already says no when the offers are updated below.
  GarageOpenCounter() = 0;
  LocalSaves::Saves().startedOffers.clear();
  LocalSaves::Save();
  OffersHelper::TryUpdateOffers();
}

}  // namespace zr
