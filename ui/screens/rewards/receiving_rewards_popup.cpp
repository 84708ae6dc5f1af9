/*
 * Works out what a claimed bonus does and shows it in a popup. Each way to open it turns its kind
 * of claim into one description, or into none when there is nothing to tell. OpenWith then either
 * calls back directly or stores the description and the callback in the popup, whose repaint hands
 * the description to the view. Closing travels the other way: the view is disabled, calls the
 * popup, and that calls the opener. The claim must already be booked, since ranks and levels are
 * read as they stand after it.
 */
#include "ui/screens/rewards/receiving_rewards_popup.h"

#include "foundation/containers/lists.h"
#include "meta/bonuses/bonus_lists.h"
#include "meta/bonuses/bonus_texts.h"
#include "meta/collections/collections_manager.h"
#include "schema/types/achievements.h"
#include "schema/types/collections.h"
#include "server/cars/car_utils.h"
#include "server/profile/owned_car.h"
#include "server/profile/profile.h"
#include "ui/screens/collections/achievements/explorer_views.h"
#include "ui/screens/collections/profile/profile_shield_view.h"
#include "ui/screens/garage/car_cards/car_card_parts.h"
#include "ui/widgets/car_labels/car_rank_view.h"
#include "ui/widgets/display/optional_parts.h"

namespace zr {

template struct Registered<ReceivingRewardsView>;
template struct Registered<ReceivingRewardsPopup>;

namespace {

using BonusDesc = ReceivingRewardsPopupDesc;
using BonusCars = std::vector<std::shared_ptr<OwnedCar>>;

// Both conditions must hold: a named bonus of 0 is still described, and so is a "None" with a
// value of 0.5.
bool IsEmptyBonus(const BonusReward& bonus) {
  constexpr float tolerance = 1e-6f;
  const std::string& id = *BonusManager::Instance().GetBonusData(bonus.bonusId).id;
  return (id.empty() || id == "None") && std::abs(bonus.bonusValue) < tolerance;
}

// By how much the claimed bonus has raised the car's rank. That is rounded for the sum of all bonuses of a kind, so the
// bonus alone would promise too much. Without a model, for the bonuses that all cars have.
int RankGainOf(const BonusReward& bonus, schema::CarModel model = schema::CarModel::None) {
  constexpr float tolerance = 1e-5f;  // the difference of two sums may lie just above a whole rank
  const BonusManager& bonuses = BonusManager::Instance();
  // This sum must already contain the claimed bonus, because the state before the claim is found
  // by subtracting it.
  const float sum = bonuses.GetBonus(model, bonus.bonusId);
  // If sums round up to whole ranks, 2.4 before and 2.9 after both give 3, so a bonus of 0.5 gains
  // 0. With a bonus of 1 and a sum of 3, an earlier sum of 2.0000002 would also give 3 and hide
  // the gain; the tolerance brings it below 2.
  return bonuses.GetBonusCarRankGain(bonus.bonusId, sum) -
         bonuses.GetBonusCarRankGain(bonus.bonusId, sum - bonus.bonusValue - tolerance);
}

// Fills only the part about the bonus itself. The callers add whom it helps.
BonusDesc DescribeBonus(const BonusReward& bonus) {
  const schema::CollectionBonus& data = BonusManager::Instance().GetBonusData(bonus.bonusId);
  BonusDesc desc;
  desc.showProperties = true;
  desc.propertiesDesc = data.description;
  desc.propetiesValueStr = BonusTexts::GetUIStringForBonus(data, bonus.bonusValue);
  desc.bonusShieldType = CollectionsUtils::TryParseBonusCategoryType(*data.categoryId);
  desc.bonusShieldValue = BonusManager::Instance().GetCategoryLevel(desc.bonusShieldType);
  desc.bonusShieldMaxValue = CollectionsUtils::GetCountBonusesByCategory(desc.bonusShieldType);
  // The level already counts this claim, so 1 means that the category was empty before.
  desc.isFirstBonusInCategory = desc.bonusShieldValue == 1;
  return desc;
}

// Adds a card for each car. With no cars the bonus is still described, just without the cards.
BonusDesc DescribeBonus(const BonusReward& bonus, BonusCars cars) {
  BonusDesc desc = DescribeBonus(bonus);
  desc.showCarCards = !cars.empty();
  for (auto& car : cars) {
    // One delta is pushed for each car in the order of the list, which lets the view read both
    // lists by the same index.
    desc.carRankDeltas.push_back(RankGainOf(bonus, car->ModelId()));
    // The player knows the rank of his own, not that of a new one.
    if (const Profile::CarPtr owned = Profile::GetCarById(ToText(car->BaseId()))) car = owned;
  }
  // Moved only now, as the check for an empty list and the loop above still needed the cars.
  desc.carCardModels = std::move(cars);
  return desc;
}

// A model that none of the default cars has simply yields no car.
BonusCars CarsOfModels(const std::vector<schema::CarModel>& models) {
  BonusCars cars = CarUtils::GetAllAvailableDefaultCars();
  std::erase_if(cars, [&](const auto& car) { return !Contains(models, car->ModelId()); });
  return cars;
}

// Without a filter the bonus helps all default cars. A class or tier of None sets no limit, so a
// filter with a class and no tier compares the class alone.
BonusCars CarsOfFilter(const schema::AchievementFilter* filter) {
  BonusCars cars = CarUtils::GetAllAvailableDefaultCars();
  if (!filter) return cars;
  std::erase_if(cars, [&](const auto& car) {
    return (*filter->carClass != schema::CarClass::None && car->data->carClass != *filter->carClass) ||
           (*filter->carTier != schema::CarTier::None && car->data->tier != *filter->carTier);
  });
  // The model named by the filter is added even if its class or tier has just removed it.
  const schema::CarModel model = filter->playerCarModel;
  if (const BonusCars named = CarsOfModels({model}); !named.empty() && !Contains(cars, named.front()))
    cars.push_back(named.front());
  return cars;
}

// Gives nothing for a missing achievement, for one without a previous stage, and for types other
// than car models and cities. The opener is then called back without a popup.
std::optional<BonusDesc> DescribeStage(const AchievementPtr& achievement) {
  // The claim has already moved the achievement on, so the stage that brought the bonus is the
  // previous one.
  const auto stage = achievement ? achievement->PrevStage() : nullptr;
  if (!stage) return {};
  const BonusReward bonus{stage->bonusId, float(*stage->bonusValue)};
  const schema::AchievementType type = achievement->Prefab().type;
  if (type == schema::AchievementType::CAR_MODEL)
    return DescribeBonus(bonus, CarsOfFilter(achievement->Filter()));
  if (type != schema::AchievementType::CITY) return {};
  BonusDesc desc = DescribeBonus(bonus);
  // Without a filter there is no city to name, and that part stays hidden while the bonus is still
  // shown.
  const std::string city = achievement->Filter() ? *achievement->Filter()->city : "";
  desc.showCityItem = !city.empty();
  desc.cityDesc = {city, Localize(city)};
  return desc;
}

}  // namespace

// Switches every part on or off each time, because the view is used again and would otherwise keep
// parts of the popup before. The contents of a hidden part are left as they were.
void ReceivingRewardsView::Repaint(const ReceivingRewardsPopupDesc& desc) {
  _properties->SetActive(desc.showProperties);
  if (desc.showProperties) {
    _desc->text = Localize(desc.propertiesDesc);
    _value->text = desc.propetiesValueStr;
    _shieldView->Repaint(desc.bonusShieldType, desc.bonusShieldValue, desc.bonusShieldMaxValue);
    _firstBonusAnim->SetActive(desc.isFirstBonusInCategory);
  }

  _allVehicles->SetActive(desc.showAllVehicles);
  if (desc.showAllVehicles) _rankView->SetWithDelta(0, desc.allVehiclesDelta);

  _carCards->SetActive(desc.showCarCards);
  if (desc.showCarCards) {
    const Ref<SceneObject> list = _carCardProrotype->Object().Parent();
    // The pool outlives a single popup, so it is set up only the first time.
    if (!_carCardPool.IsInitialized()) _carCardPool.Init(_carCardProrotype, list);
    SetActiveSafe(_carCardProrotype, false);
    // Cards of the previous popup go back first, or they would stay in the list beside the new
    // ones.
    _carCardPool.ReleaseAll();
    // Needs a delta for each car: the deltas are read by the index of the cars without a check of
    // their own.
    for (size_t i = 0; i < desc.carCardModels.size(); i++)
      _carCardPool.GetItem(list)->Repaint(*desc.carCardModels[i], desc.carRankDeltas[i]);
  }

  _city->SetActive(desc.showCityItem);
  if (desc.showCityItem) _cityView->Repaint({.id = desc.cityDesc.id, .title = desc.cityDesc.title});
}

// The callback is taken out before it is called. Being disabled again does nothing until the next
// Init, and a callback set during the call isn't wiped.
void ReceivingRewardsView::OnDisabled() {
  // Without a profile the program is ending, and nothing is left to repaint.
  if (const auto onClose = std::exchange(_onClose, {}); onClose && Profile::Instance()) onClose();
}

void ReceivingRewardsView::Describe(FieldTable& table) {
  using T = ReceivingRewardsView;
  table.Field("properties", &T::_properties).Field("desc", &T::_desc).Field("value", &T::_value);
  table.Field("shieldView", &T::_shieldView);
  table.Field("firstBonusAnim", &T::_firstBonusAnim).Field("allVehicles", &T::_allVehicles);
  table.Field("rankView", &T::_rankView).Field("carCards", &T::_carCards);
  table.Field("carCardProrotype", &T::_carCardProrotype).Field("city", &T::_city);
  table.Field("cityView", &T::_cityView);
}

// --- the popup ---

void ReceivingRewardsPopup::Open(const std::string& achievementId, OnComplete onClose) {
  OpenWith(DescribeStage(CollectionsManager::Instance().Achievements().GetAchievementById(achievementId)),
           std::move(onClose));
}

void ReceivingRewardsPopup::Open(const CarsCollection::CollectionItem& car, OnComplete onClose) {
  if (IsEmptyBonus(car.bonus)) return OpenWith({}, std::move(onClose));
  BonusDesc desc = DescribeBonus(car.bonus);
  // No model is passed, as the bonus for a collected car counts for all cars.
  desc.allVehiclesDelta = RankGainOf(car.bonus);
  // A gain of 0 is still shown, for instance when the bonus is too small to lift the rounded rank.
  // Only a negative one hides the part.
  desc.showAllVehicles = desc.allVehiclesDelta >= 0;
  OpenWith(std::move(desc), std::move(onClose));
}

void ReceivingRewardsPopup::Open(const SkinsCollectionItem& skin, OnComplete onClose) {
  if (IsEmptyBonus(skin.bonus)) return OpenWith({}, std::move(onClose));
  // A skin belongs to one version of a car, so the model is looked up through the default version,
  // and the cards show that model alone.
  const schema::CarModel model = CarInfo::TryGetModelByBaseId(CarUtils::GetDefaultBaseId(skin.carBaseId));
  OpenWith(DescribeBonus(skin.bonus, CarsOfModels({model})), std::move(onClose));
}

// The set's levels add up, as far as they give the same bonus as the claimed one. The ranks of the earlier levels are
// there already.
void ReceivingRewardsPopup::Open(const CarsSet& set, OnComplete onClose) {
  const BonusReward claimed = At(set.levels, set.ClaimedIndexLevel()).bonus;
  BonusReward sum{claimed.bonusId};
  // If the levels up to the claimed one give 2 of a bonus, 5 of another and 3 of the first again,
  // the sum is 2 + 3 = 5.
  for (int i = 0; i <= set.ClaimedIndexLevel(); i++)
    if (const BonusReward bonus = At(set.levels, i).bonus; bonus.bonusId == sum.bonusId)
      sum.bonusValue += bonus.bonusValue;
  if (IsEmptyBonus(sum)) return OpenWith({}, std::move(onClose));
  // The rank gains on the cards come from the claimed level alone, while the text shows the sum.
  // In the example the cards count 3 and the text says 5.
  BonusDesc desc = DescribeBonus(claimed, CarsOfModels(set.Models()));
  desc.propetiesValueStr = DescribeBonus(sum).propetiesValueStr;
  OpenWith(std::move(desc), std::move(onClose));
}

void ReceivingRewardsPopup::OpenWith(std::optional<ReceivingRewardsPopupDesc> desc, OnComplete onClose) {
  if (!desc) return onClose ? onClose() : void();
  // An open popup is closed before its state is replaced. Once `_onClose` is overwritten, the
  // earlier opener could no longer be called back.
  if (InStack()) Close();
  const Ref<ReceivingRewardsPopup> popup = ScreenController::Instance().GetScreen<ReceivingRewardsPopup>();
  popup->_desc = std::move(*desc);
  popup->_onClose = std::move(onClose);
  OpenAsync();
}

Routine ReceivingRewardsPopup::RepaintAsync() {
  // Set again on each repaint, because the view gives its callback up when it is disabled.
  _view->Init([this] { OnClose(); });
  co_return _view->Repaint(_desc);
}

void ReceivingRewardsPopup::OnClose() {
  // Emptied before the call, since the callback may open this popup again and store a new one,
  // which must survive.
  if (const OnComplete onClose = std::exchange(_onClose, {})) onClose();
}

void ReceivingRewardsPopup::Describe(FieldTable& table) {
  // The base class adds its own fields first, so they aren't lost by overriding this.
  BaseScreen::Describe(table);
  table.Field("view", &ReceivingRewardsPopup::_view);
}

}  // namespace zr
