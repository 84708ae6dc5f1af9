/*
 * Fills in the offer packs that are about one car. Init binds the offer and then looks the car up
 * through the subclass's GetCar; Repaint draws from that stored pointer, so a car that joins the
 * list later is seen only after another Init. The upgrade pack also builds a second car with the
 * offer's levels and stars added, and its campaign variant opens a before-and-after popup once the
 * offer is bought. A failed lookup is logged and leaves a null car, which the repaint of a car
 * view skips.
 */
#include "ui/screens/offers/cars/car_offer_packs.h"

#include <algorithm>
#include <ranges>

#include "meta/offers/offer.h"
#include "platform/core/log.h"
#include "server/cars/rating_manager.h"
#include "server/profile/owned_car.h"
#include "server/profile/profile.h"
#include "ui/screens/offers/cars/car_upgrade_reward_popup.h"
#include "ui/widgets/car_labels/car_rank_view.h"
#include "ui/widgets/car_labels/car_slot.h"
#include "ui/widgets/car_labels/stars_view.h"
#include "ui/widgets/display/optional_parts.h"
#include "ui/widgets/reward_cells/card_holders.h"

namespace zr {

template struct Registered<OfferBeginnerCarPack>;
template struct Registered<OfferNewTierCarObtainedPack>;
template struct Registered<OfferUpgradePack>;
template struct Registered<OfferCampaignNewCarPack>;

namespace {

using OfferedCar = BaseOfferCarPack::CarPtr;

OfferedCar FindOfferedCar(const std::vector<OfferedCar>& cars, const Offer& offer) {
  // The projection is called through the shared pointers, which std::ranges allows for a member
  // function, so the list must hold no null.
  const auto found = std::ranges::find(cars, *offer.Status().carBaseId, &OwnedCar::BaseId);
  if (found != cars.end()) return *found;
  LogError("Can't find car from offer, CarBaseId={0}", *offer.Status().carBaseId);
  return nullptr;
}

}  // namespace

// --- what all share ---

void BaseOfferCarPack::CarView::Repaint(const CarPtr& car) const {
  if (!car) return;
  if (slot) {
    slot->Set(car->BaseId());
    slot->SetLevel(car->Level());
  }
  if (stars) stars->Repaint(car->Stars());
  if (carClass) carClass->Set(car->data->carClass);
  if (rank) rank->Set(*car);
}

void BaseOfferCarPack::CarView::Describe(FieldTable& table) {
  table.Field("slot", &CarView::slot, "none").Field("stars", &CarView::stars, "none");
  table.Field("class", &CarView::carClass, "none").Field("rank", &CarView::rank, "none");
}

void BaseOfferCarPack::Init(OfferPtr offer) {
  // The base has to bind the offer first, because GetCar reads _offer.
  OfferPack::Init(std::move(offer));
  _car = GetCar();
}

void BaseOfferCarPack::Repaint() {
  OfferPack::Repaint();
  RepaintCar();
}

void BaseOfferCarPack::Describe(FieldTable& table) {
  OfferPack::Describe(table);
  table.Field("carView", &BaseOfferCarPack::_carView);
}

// --- a beginner's car ---

OfferedCar OfferBeginnerCarPack::GetCar() const {
  // std::ranges::max needs at least one element, so an empty list has to leave here.
  if (_offer->RewardCars().empty()) {
    LogError("Can't find car from offer rewards!");
    return nullptr;
  }
  // max returns the first of equal elements, so on the reversed list the last one wins: of levels
  // 3, 5 and 5 it takes the third car.
  const RewardCar best = std::ranges::max(_offer->RewardCars() | std::views::reverse, {}, &RewardCar::level);
  return OwnedCar::CreateClientCar(best.baseId, best.level, 0);
}

void OfferBeginnerCarPack::Repaint() {
  BaseOfferCarPack::Repaint();
  RepaintRankAnimation();
}

void OfferBeginnerCarPack::RepaintRankAnimation() {
  if (!Car()) return;
  // Both ratings use the same model and a last argument of 0, so the gain comes from the level
  // alone: ratings of 200 and 260 are shown as "200" and "+60".
  const int first = RatingManager::GetRating(Car()->ModelId(), 1, 0);
  SetTextSafe(_carRankAnim, std::to_string(first));
  const int gain = RatingManager::GetRating(Car()->ModelId(), Car()->Level(), 0) - first;
  SetTextSafe(_carPlusRankAnim, Format("+{0}", gain));
}

void OfferBeginnerCarPack::Describe(FieldTable& table) {
  BaseOfferCarPack::Describe(table);
  table.Field("carRankAnim", &OfferBeginnerCarPack::_carRankAnim, "none");
  table.Field("carPlusRankAnim", &OfferBeginnerCarPack::_carPlusRankAnim, "none");
}

// --- a new tier ---

OfferedCar OfferNewTierCarObtainedPack::GetCar() const {
  return FindOfferedCar(CarInfo::CarAllList(), *_offer);
}

// --- upgrades ---

OfferedCar OfferUpgradePack::GetCar() const {
  // Searches only the profile's cars. For a car that isn't among them this gives null, and
  // GetCarUpgraded then logs and gives null as well.
  return FindOfferedCar(Profile::Instance()->CarList(), *_offer);
}

OfferedCar OfferUpgradePack::GetCarUpgraded() const {
  const schema::TOfferStatus& status = _offer->Status();
  // Made from id, level and stars, so the owned car stays as it is. A car at level 4 with 2 stars
  // and an offer of 3 levels and 1 star give level 7 with 3 stars.
  if (Car())
    return OwnedCar::CreateClientCar(Car()->BaseId(), Car()->Level() + status.upgradeLevels,
                                     Car()->Stars() + status.upgradeStars);
  LogError("Can't create car upgraded from offer car, CarBaseId={0}", *status.carBaseId);
  return nullptr;
}

void OfferUpgradePack::Init(OfferPtr offer) {
  BaseOfferCarPack::Init(std::move(offer));
  // Has to follow the base Init, since GetCarUpgraded starts from the car found there.
  _carUpgraded = GetCarUpgraded();
}

void OfferUpgradePack::Repaint() {
  BaseOfferCarPack::Repaint();
  RepaintCarUpgraded();
  RepaintUpgradeLabel();
  RepaintAdditionalReward();
}

void OfferUpgradePack::RepaintUpgradeLabel() {
  FormatSafe(_upgradeLabel, *_offer->Status().upgradeLevels, *_offer->Status().upgradeStars);
}

void OfferUpgradePack::RepaintAdditionalReward() {
  // Only the first reward is shown, and front() must not be called on an empty list. Both parts
  // get the flag on each repaint, so they hide again when there is no reward.
  const bool hasReward = !_offer->Rewards().empty();
  SetActiveSafe(_additionalReward, hasReward);
  SetActiveSafe(_additionalRewardPlusSign, hasReward);
  if (hasReward && _additionalReward) _additionalReward->SetReward(_offer->Rewards().front());
}

void OfferUpgradePack::Describe(FieldTable& table) {
  using Self = OfferUpgradePack;
  BaseOfferCarPack::Describe(table);
  table.Field("upgradeLabel", &Self::_upgradeLabel).Field("carViewUpgraded", &Self::_carViewUpgraded);
  table.Field("additionalReward", &Self::_additionalReward, "none");
  table.Field("additionalRewardPlusSign", &Self::_additionalRewardPlusSign, "none");
}

void OfferCampaignNewCarPack::OnBuySuccess(const OfferPtr& offer, bool isOptional) {
  OfferPack::OnBuySuccess(offer, isOptional);
  // The popup takes the profile's car as the upgraded one, so it must not open before the purchase
  // has gone through.
  RewardOfferCarUpgradePopup::Open(_offer);
}

}  // namespace zr
