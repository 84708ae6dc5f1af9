/*
 * Each offer search walks a list in its stored order and takes the first match. For the current
 * offers that order is the priority that UpdateCurrentOffers gave them, so it decides between
 * several that fit. GetOfferPrefabByType reads the configuration instead and can find a kind that
 * nobody was granted. The functions that show offers leave marks behind, and later searches and
 * updates read the daily one.
 */
#include <algorithm>
#include <cmath>

#include "foundation/containers/lists.h"
#include "foundation/saves/local_saves.h"
#include "foundation/text/text.h"
#include "foundation/time/calendar.h"
#include "foundation/upward/tutorial_state.h"
#include "meta/offers/offers_helper.h"
#include "meta/upward/offer_screens.h"
#include "schema/find_record.h"
#include "schema/types/prefabs.h"
#include "server/cars/car_info.h"
#include "server/config/remote_prefabs_manager.h"
#include "services/events/economy/analytic_event_offer.h"
#include "services/events/first_run/analytic_event_ftue_funnel.h"

namespace zr {

// The part of OffersHelper that finds offers and records that they were shown.

using schema::TOfferType;

namespace {

template <class Test>
OfferPtr FirstOffer(const std::vector<OfferPtr>& offers, Test test) {
  // The test gets a reference, so the lists must hold no null. The result shares ownership and
  // stays valid when an update replaces the list's entry, though it is stale then.
  const auto found = std::ranges::find_if(offers, [&](const OfferPtr& offer) { return test(*offer); });
  return found == offers.end() ? nullptr : *found;
}

// The trigger lists days of the pack's run, from 1, and "last" for its final 24 hours. A pack that has opened by itself
// in this run or on the day before is never due.
bool IsWeeklyPackDue(const Offer& pack) {
  // A pack that never opened has 0 here and passes. One that opened 10 hours before the start
  // gives 36000, less than 86400, and one that opened after the start gives a negative number;
  // both stop here.
  if (pack.StartTimestamp() - pack.LastAutoOpenTimestamp() < secondsPerDay) return false;
  const double elapsed = TotalSeconds(UnbiasedTime::Now() - FromUnixTimeStampSeconds(pack.StartTimestamp()));
  // Rounding up makes the days count from 1: 90000 seconds after the start is 1.04 days, so today
  // is 2.
  const int today = ToInteger<int>(std::ceil(elapsed / secondsPerDay));
  const bool isLastDay = pack.ActivePeriodSeconds() - elapsed < secondsPerDay;
  return std::ranges::any_of(Split(pack.Trigger(), ","), [&](std::string_view day) {
    // A field that isn't a number parses to an empty optional, which equals no day, so "last" can
    // match only through the second test.
    return ParseInt(day) == today || (isLastDay && ToLower(day) == "last");
  });
}

// Parts alone don't make a car.
std::vector<RewardCar> WholeCarsAndSkins(const Offer& offer) {
  std::vector<RewardCar> cars = RewardsManager::TryGetRewardCars(offer.Rewards(), false);
  std::erase_if(cars, [](const RewardCar& car) { return car.baseId == schema::CarBaseId::None; });
  return cars;
}

template <class Test>
std::string FindIntroducedOffer(Test test) {
  // A super offer counts as introduced without having opened; any other must have opened by itself
  // in this run. The cars are worked out only for offers that pass this.
  const OfferPtr found = FirstOffer(OffersHelper::CurrentOffers(), [&](const Offer& offer) {
    return (offer.IsSuperOffer() || Upward<OfferScreens>::Get().IsAutoOpenedPerAppStart(offer)) &&
           test(WholeCarsAndSkins(offer));
  });
  return found ? found->Id() : std::string();
}

}  // namespace

OfferPtr OffersHelper::FindOfferById(std::string_view id) {
  return FirstOffer(CurrentOffers(), [&](const Offer& offer) { return offer.Id() == id; });
}

OfferPtr OffersHelper::GetOfferByType(TOfferType type) {
  return FirstOffer(CurrentOffers(), [&](const Offer& offer) { return offer.Type() == type; });
}

// Reads the separate list of bought offers, which isn't sorted by priority. MarkPurchased doesn't
// move an offer into it; only the next update does.
OfferPtr OffersHelper::GetPurchasedOfferByType(TOfferType type) {
  return FirstOffer(CurrentPurchasedOffers(), [&](const Offer& offer) { return offer.Type() == type; });
}

std::shared_ptr<schema::TOffer> OffersHelper::GetOfferPrefabByType(TOfferType type) {
  return FindRecord(RemotePrefabsManager::Prefabs().offers, &schema::TOffer::type, type);
}

bool OffersHelper::IsStarterOffer(TOfferType type) {
  return Contains(OffersSettings::starterOfferTypes, type);
}

bool OffersHelper::IsDailyOffer(TOfferType type) { return Contains(OffersSettings::dailyOfferTypes, type); }

bool OffersHelper::IsWeeklyOffer(TOfferType type) { return Contains(OffersSettings::weeklyOfferTypes, type); }

OfferPtr OffersHelper::GetCurrentPriorityOffer(const OffersSettings::Types& types) {
  // Without the component there is no set of super offers to ask, so super offers are then passed
  // over.
  const bool hasSuperOffers = Instance() && Instance()->_superOffers.IsSuperOfferAvailable();
  auto isCandidate = [&](const Offer& offer) {
    return !offer.IsPurchased() && Contains(types, offer.Type()) && (hasSuperOffers || !offer.IsSuperOffer());
  };
  const OfferPtr weekly = FirstOffer(CurrentOffers(), [&](const Offer& offer) {
    return isCandidate(offer) && offer.Type() == TOfferType::weekly_pack;
  });
  // A weekly pack that isn't due loses only its precedence. It is still a candidate in the second
  // search and can be returned from its ordinary place. It must be among the given types in both
  // cases.
  return weekly && IsWeeklyPackDue(*weekly) ? weekly : FirstOffer(CurrentOffers(), isCandidate);
}

std::string OffersHelper::GetOfferForBuyCar(schema::CarModel model) {
  return FindIntroducedOffer([&](const std::vector<RewardCar>& cars) {
    return FindEntry(cars, &RewardCar::baseId, CarInfo::GetCarBaseId(model)) != nullptr;
  });
}

std::string OffersHelper::GetOfferForBuyCar(schema::CarBaseId car) {
  const schema::CarModel model = CarInfo::TryGetModelByBaseId(car);
  return FindIntroducedOffer([&](const std::vector<RewardCar>& cars) {
    // An offer of several skins of one model doesn't count as selling the plain car.
    return FindEntry(cars, &RewardCar::baseId, car) &&
           (!CarInfo::IsBaseSkin(car) || std::ranges::count(cars, model, &RewardCar::model) == 1);
  });
}

void OffersHelper::TryShowExclusiveOffer(schema::CarBaseId car, bool searchCarParts) {
  const CarInfo::DataPtr baseCar = CarInfo::GetDataByModel(CarInfo::TryGetModelByBaseId(car));
  if (Tutorial().EnableTutorial() || !baseCar) return;
  auto isPart = [&](const std::string& item) {
    return item.find(ToText(baseCar->model)) != std::string::npos;
  };
  const OfferPtr found = FirstOffer(CurrentOffers(), [&](const Offer& offer) {
    if (offer.Type() != TOfferType::exclusive_event) return false;
    // The daily mark holds back only the match by car. With searchCarParts, an offer whose rewards
    // contain the model's name opens again even if it has opened today. The car is compared by the
    // base id of its model's data, not by the id passed in.
    return (!offer.IsAutoOpenedPerDay() && Contains(offer.Rewards(), ToText(baseCar->baseId))) ||
           (searchCarParts && std::ranges::any_of(offer.Rewards(), isPart));
  });
  if (!found) return;
  found->SetAutoOpenedPerDay(true);
  Upward<OfferScreens>::Get().OpenOffersPopup(found);
}

void OffersHelper::OnOfferViewed(const OfferPtr& offer) {
  if (!offer) return;
  AnalyticEventOffer::LogServerOfferShownEvent(offer->ForAnalytics());
  AnalyticEventFtueFunnel::OnOfferViewed(offer->Type());
}

void OffersHelper::OnShopOfferViewed(const OfferPtr& offer) {
  if (offer) LocalSaves::Saves().UpdateShownShopOffers(offer->Id());
  OnOfferViewed(offer);
}

// For the types in showOncePerRepeatPeriodTypes this mark also takes the offer out of the current
// ones, but not until the next update rebuilds the list.
void OffersHelper::OnOfferAutoOpening(const OfferPtr& offer) {
  if (offer) offer->SetAutoOpenedPerDay(true);
}

}  // namespace zr
