/*
 * Turns the player's cars into the descriptions that the car list draws, and carries out the
 * purchase of a skin. Data passes through three steps: a cached list of cars, a grouping by tier
 * under the filter and the condition, and a description built anew for each card on request. The
 * cached groups serve the current filter alone and change only in Update, so a new condition shows
 * in them after the next Update. Init loads the filter and the cars but leaves the grouping to
 * Update.
 */
#include "ui/screens/garage/car_list/car_list_service.h"

#include "foundation/containers/lists.h"
#include "meta/bonuses/bonus_lists.h"
#include "meta/campaign/active_campaign_chapter.h"
#include "meta/challenges/daily_challenge_table.h"
#include "meta/collections/collections_manager.h"
#include "meta/events/game_events_manager.h"
#include "meta/inventory/inventory.h"
#include "meta/leagues/trophy_road.h"
#include "meta/offers/offers_helper.h"
#include "meta/rewards/rewards_manager.h"
#include "meta/upgrades/upgrade_manager.h"
#include "schema/enumerations/achievements.h"
#include "schema/find_record.h"
#include "schema/types/cars.h"
#include "schema/types/prefabs.h"
#include "server/calls/shop_calls.h"
#include "server/cars/car_limitations.h"
#include "server/cars/car_utils.h"
#include "server/cars/rating_manager.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/profile/fleet.h"
#include "server/profile/profile.h"
#include "server/upward/car_unpacking.h"
#include "ui/framework/popups/wait_popup_screen.h"
#include "ui/framework/screens/menu_selection.h"
#include "ui/screens/profile/road/roadmap.h"
#include "ui/screens/rewards/rewards_screen.h"
#include "ui/screens/shop/shop_screen_with_tabs.h"

namespace zr {
namespace {

// The result is null when no record belongs to the event, so both callers test it before they read
// a name or a badge.
std::shared_ptr<schema::TCarUniqueSkin> FindUniqueSkins(schema::UniqueEvent event) {
  return FindRecord(RemotePrefabsManager::Prefabs().carUniqueSkins, &schema::TCarUniqueSkin::event, event);
}

// In any skin, because the list has one card for each model.
bool IsFirstCarOfFirstFleet(const OwnedCar& car) {
  // Only the first car of the first fleet counts. An empty profile, an empty fleet or an id
  // without data means that no card is selected.
  const auto& fleets = Profile::Client().fleet;
  if (fleets.empty() || fleets[0]->cars.empty()) return false;
  const CarInfo::DataPtr first = CarInfo::GetDataById(fleets[0]->cars[0]);
  return first && first->model == car.ModelId();
}

void CallIfSet(const std::function<void()>& action) {
  if (action) action();
}

}  // namespace

CarListService& CarListService::Instance() { return WorldState<CarListService>(); }

void CarListService::Init() {
  const LocalSavesData& saves = LocalSaves::Saves();
  // A saved class that can't be parsed becomes None, which filters nothing out, so a bad save
  // still gives a full list.
  _filterData = {saves.carListFilter,
                 ParseEnum<schema::CarClass>(saves.carListClassFilter).value_or(schema::CarClass::None)};
  TryRebuildCarsData(true);
}

void CarListService::Update() {
  TryRebuildCarsData(false);
  // This runs even if the cars were not rebuilt, because the condition may have changed since the
  // last call and SetCondition doesn't regroup.
  _carsByTiers = GetCarGroupsByTier(_filterData);
}

void CarListService::TryRebuildCarsData(bool force) {
  const size_t owned = Profile::Instance()->CarList().size();
  // A changed count reveals a gained or lost car without any notice. A change that leaves the
  // count alone, such as a new level, is noticed only through UpdateCars.
  if (!force && !_updateCars && owned == _carsCount) return;
  _updateCars = false;
  _carsCount = owned;
  _allCars = CarUtils::GetAvailableProfileCarList();
  // Both reward maps are emptied before they are filled, otherwise a model that is no longer a
  // reward would keep its old entry.
  _intCarModelRewardToMilestoneTrophy.clear();
  Roadmap::FillCarModelRewardToMilestoneTrophy(_intCarModelRewardToMilestoneTrophy);
  _intCarModelRewardToUniqueEventData.clear();
  for (const auto& [model, reward] : GameEventsManager::Instance()->GetCarModelRewardToUniqueEvent())
    _intCarModelRewardToUniqueEventData[model] = {reward.uniqueEvent, reward.startsAtTimestamp};
}

CarListService::CarsByTier CarListService::GetCarGroupsByTier(const CarListFilterData& filter) const {
  const CarListConditionDesc& condition = _conditionDesc;
  // The class that a condition imposes wins over the one that the player picked. With Truck
  // imposed and Sport picked, only trucks pass.
  const schema::CarClass carClass =
      condition.classFilter != schema::CarClass::None ? condition.classFilter : filter.carClassFilter;
  CarsByTier groups;
  for (const CarPtr& car : _allCars) {
    const CarListFilter lock = IsHaveCar(car->BaseId()) ? CarListFilter::Unlocked : CarListFilter::Locked;
    if (filter.carLockFilter != CarListFilter::All && filter.carLockFilter != lock) continue;
    if (carClass != schema::CarClass::None && car->data->carClass != carClass) continue;
    // An empty list in the condition means no restriction, not that nothing is allowed.
    if (!condition.tierFilter.empty() && !Contains(condition.tierFilter, car->data->tier)) continue;
    if (!condition.modelsFilter.empty() && !Contains(condition.modelsFilter, car->ModelId())) continue;
    groups[car->data->tier].push_back(car);
  }
  for (auto& [tier, cars] : groups)
    std::ranges::stable_sort(cars, {}, [](const CarPtr& car) {
      // The tuple is compared from left to right, and false sorts before true: owned cars come
      // first, then higher ranks, then titles in order. An owned car of rank 300 gives (false,
      // -300) and so stands before a locked one of rank 900 with (true, -900). Cars equal in all
      // three keep their order from _allCars.
      return std::tuple(!IsHaveCar(car->BaseId()), -car->Rank(), std::string_view(car->data->title));
    });
  return groups;
}

void CarListService::SwitchToFilter(CarListFilter lock, schema::CarClass carClass) {
  // Picking the same filter again neither writes the save nor regroups.
  if (_filterData == CarListFilterData{lock, carClass}) return;
  _filterData = {lock, carClass};
  LocalSaves::Saves().carListFilter = lock;
  // The class is saved as text, which Init parses back, so the two conversions have to agree.
  LocalSaves::Saves().carListClassFilter = ToText(carClass);
  LocalSaves::Save();
  Update();
}

CarListService::Groups CarListService::GetCarListDesc(CarListFilter lock, schema::CarClass carClass) const {
  const CarListFilterData filter{lock, carClass};
  // The map is copied, so the lookup by tier below may insert empty entries without touching the
  // cache. Any filter other than the current one is grouped on the spot.
  CarsByTier cars = filter == _filterData ? _carsByTiers : GetCarGroupsByTier(filter);
  Groups groups;
  for (int tier = int(schema::CarTier::Tier1); tier <= int(schema::CarTier::Tier5); tier++) {
    // The group is added before its cars are looked up, so the answer has five groups in tier
    // order even if the filter leaves some of them empty.
    groups.push_back({schema::CarTier(tier), {}});
    for (const CarPtr& car : cars[schema::CarTier(tier)])
      groups.back().cars.push_back(GetCarDescription(*car));
  }
  return groups;
}

CarListCardDesc CarListService::GetCarDescription(const OwnedCar& car) const {
  // Null for a car that the player doesn't own. This pointer decides below which car is rated,
  // whether upgrades are offered and whether ways to obtain the car are added.
  const CarPtr owned = Profile::GetCarById(car.id);
  const Ref<Inventory> inventory = Inventory::Instance();
  CarListCardDesc desc;
  desc.name = car.data->title;
  desc.carModel = car.ModelId();
  desc.baseId = car.BaseId();
  desc.skinBaseId = Profile::Instance()->GetWornSkin(desc.carModel);
  desc.carClass = car.data->carClass;
  desc.tier = car.data->tier;
  desc.isRare = int(car.Rarity()) == 1;
  desc.haveCar = owned != nullptr;
  desc.isNewCar = Profile::IsNewCar(desc.baseId);
  desc.isSelected = IsFirstCarOfFirstFleet(car);
  desc.isAvailable = IsAvailableForRace(car);
  desc.isForConvertation = _conditionDesc.forConvertation;

  desc.level = car.Level();
  desc.stars = car.Stars();
  // Ownership is tested first, so a locked car is never marked as ready for an upgrade, however
  // many parts have been gathered for it.
  desc.canUpgradeLevel = owned && UpgradeManager::CanUpgradeLevel(car, true);
  desc.canUpgradeStar = owned && UpgradeManager::CanUpgradeStar(car, true);
  desc.partsHave = inventory ? inventory->upgradeParts.GetCount(ToText(desc.carModel)) : 0;
  desc.partsStarTarget = UpgradeManager::GetPartsForNextStar(desc.stars);

  desc.maxRank = RatingManager::GetRankMinMax(desc.carModel, desc.tier).max +
                 CollectionsUtils::GetCarMaxBonusesRank(desc.baseId);
  desc.rankCollectorBonus = BonusManager::Instance().GetOverallBonusCarRankGain(desc.baseId);
  desc.recommendedRankRaceType = _conditionDesc.recommendedCarRankRaceType;
  using Mode = schema::TRaceMode;
  // Only these modes compare a car with a recommended class and rank. In the others the fields set
  // here keep their defaults.
  if (Contains({Mode::Campaign, Mode::Event, Mode::DailyChallenge}, _conditionDesc.raceMode)) {
    desc.rankClassBonus = RatingManager::GetBonusRating(desc.carModel, _conditionDesc.recommendedCarClass);
    desc.rankDelta =
        RatingManager::GetNormilizeBonusRating(desc.carClass, _conditionDesc.recommendedCarClass);
    desc.recommendedRank = _conditionDesc.recommendedCarRank;
  }
  // This has to follow the block above, because the class bonus is part of the sum. A rating of
  // 500 with a class bonus of 50 and a collector bonus of 20 shows as 570.
  desc.rank = RatingManager::GetRating(owned ? *owned : car) + desc.rankClassBonus + desc.rankCollectorBonus;
  if (owned) return desc;

  // From here on the description tells how a locked car can be obtained: by an offer, on the
  // trophy road or in a unique event. Several of these may be filled at once.
  desc.canBuyInOfferId = OffersHelper::GetOfferForBuyCar(desc.carModel);
  if (const auto milestone = _intCarModelRewardToMilestoneTrophy.find(int(desc.carModel));
      milestone != _intCarModelRewardToMilestoneTrophy.end())
    desc.trophyRoadDesc = {TrophyRoad::TrophiesLeftTo(milestone->second), milestone->second};
  if (const auto award = _intCarModelRewardToUniqueEventData.find(desc.carModel);
      award != _intCarModelRewardToUniqueEventData.end()) {
    const auto [event, startsAt] = award->second;
    // Without a skin record the event has no name or icon to show, so the card gets no event part
    // at all.
    if (const auto record = FindUniqueSkins(event))
      desc.uniqueEventDesc = {event, record->name, GetUniqueEventLabelIconId(event), startsAt};
  }
  return desc;
}

bool CarListService::IsAvailableForRace(const OwnedCar& car) const {
  const MenuSelection& selection = MenuSelection::Current();
  // A car is held back only by a race that is actually chosen. If the mode is set but its chapter,
  // event or challenge is missing, each car counts as available.
  switch (_conditionDesc.raceMode) {
    case schema::TRaceMode::Campaign:
      return !selection.campaignChapter || car.data->carClass == selection.campaignChapter->Class();
    case schema::TRaceMode::Event: {
      // The challenges use this mode, too, perhaps after an event that closed its page as it ended.
      const GameEventPtr event = selection.OpenEvent();
      return !event || IsCarAllowed(event->CarLimitations(), car);
    }
    case schema::TRaceMode::DailyChallenge:
      return !selection.dailyChallengeRace || car.data->carClass == selection.dailyChallengeRace->Class();
    default: return true;
  }
}

CarListService::CarPtr CarListService::GetCarByBaseId(schema::CarBaseId baseId) const {
  return At(CarUtils::Select(_allCars, baseId), 0);
}

bool CarListService::IsHaveCar(schema::CarBaseId baseId) { return Profile::HasCar(baseId); }

schema::CarBaseId CarListService::FocusCar() const {
  // The condition may name a skin, while the list has cards for base cars only, so the id is
  // converted. A new car keeps its mark in this case.
  if (_conditionDesc.focusCar != schema::CarBaseId::None)
    return CarInfo::GetBaseIdBySkin(_conditionDesc.focusCar);
  if (const schema::CarBaseId newCar = Profile::GetFirstNewCar(); newCar != schema::CarBaseId::None) {
    // Asking uses the mark up: the next call moves on to another new car or answers None. Cards
    // described after this no longer show the car as new.
    Profile::Instance()->RemoveNewCarMark(newCar);
    return newCar;
  }
  return schema::CarBaseId::None;
}

std::string CarListService::GetUniqueEventLabelIconId(schema::UniqueEvent event) {
  const auto record = FindUniqueSkins(event);
  if (!record) return {};
  // The Android badge is preferred, and the common one is used only if that is empty.
  return record->android_badge.empty() ? *record->badge : *record->android_badge;
}

CarSkinDesc CarListService::GetCarSkinDesc(schema::CarBaseId baseId) {
  // The shop item is found by a naming rule, the text of the base id followed by "_skin", so the
  // shop's ids have to keep to it.
  const ShopItemPtr item = ShopItems::GetItem(ToText(baseId) + "_skin");
  if (!item) return {};
  const std::vector<DropItem> parts =
      DropItemsInfo::SplitByDropType(item->dropItemsIds, {DropType::UpgradePart});
  // Only the first drop of upgrade parts is counted, and an item without any gives 0.
  return {baseId, item->id, ShopItemPrice::GetPrice(item).vaziruru, GetUniqueEventOfSkin(baseId),
          parts.empty() ? 0 : parts.front().count};
}

schema::UniqueEvent CarListService::GetUniqueEventOfSkin(schema::CarBaseId baseId) {
  // The first record that lists the skin decides, so the order of the records matters if a skin
  // stands in two of them.
  for (const auto& record : RemotePrefabsManager::Prefabs().carUniqueSkins)
    if (Contains(*record->skins, baseId)) return record->event;
  return schema::UniqueEvent::None;
}

// The wait popup closes before anything else opens, so that it never lies below another screen.
void CarListService::BuyCarSkin(schema::CarBaseId baseId, std::function<void()> onSuccessUnpackScreenPassed,
                                std::function<void()> onSuccess, std::function<void()> onError) {
  const CarSkinDesc skin = GetCarSkinDesc(baseId);
  // The error callback runs before the shop opens, and no purchase is sent. Having exactly the
  // price is enough.
  if (Profile::Coins() < skin.price) {
    CallIfSet(onError);
    return ShopScreenWithTabs::Open(ShopScreens::CenteredOn::Gold);
  }
  RewardsScreen::Request extras;
  extras.onCollect = std::move(onSuccess);
  // Parts that come with the skin are shown on a rewards screen of their own after the unpacking,
  // and onSuccess then waits for them to be collected.
  if (skin.upgradeParts > 0)
    extras.rewards = RewardsManager::GetGainedParts(CarInfo::TryGetModelByBaseId(baseId), skin.upgradeParts);
  // The captures are copies, because this runs long after the function has returned. The order is
  // fixed: first the callback for the passed unpacking, then the rewards screen, or onSuccess at
  // once if there are no rewards.
  const auto afterUnpacking = [onSuccessUnpackScreenPassed, extras] {
    CallIfSet(onSuccessUnpackScreenPassed);
    extras.rewards.empty() ? CallIfSet(extras.onCollect) : void(RewardsScreen::Open(extras));
  };
  WaitPopupScreen::Open(false);
  server::BuyFunds(skin.shopItemId, schema::TCashType::Coin, 1)
      .OnResult([baseId, afterUnpacking] {
        WaitPopupScreen::Hide();
        CollectionsManager::Instance().OnCarAdded(baseId);
        // If no unpacking screen opens, its follow-up is called directly, so the caller still gets
        // its callbacks.
        if (!Upward<CarUnpacking>::Get().OpenNewCar(afterUnpacking)) afterUnpacking();
      })
      .OnError([onError] {
        WaitPopupScreen::Hide();
        CallIfSet(onError);
      });
}

}  // namespace zr
