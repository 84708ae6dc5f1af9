/*
 * Gathers what the upgrade screen shows about one car into plain values: its description, its
 * ranks now and after the next level, the price of that level and the effect of the next star. The
 * model is built anew by each call and keeps no link to the car, so it has to be rebuilt after a
 * purchase or a tap.
 */
#include "ui/screens/garage/upgrade/upgrade_screen_view_model.h"

#include "meta/bonuses/bonus_lists.h"
#include "meta/events/active_game_event.h"
#include "meta/upgrades/upgrade_manager.h"
#include "server/cars/rating_manager.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/profile/owned_car.h"
#include "ui/framework/screens/menu_selection.h"
#include "ui/screens/garage/car_list/car_list_service.h"

namespace zr {

UpgradeScreenViewModel UpgradeScreenViewModel::Of(const OwnedCar& car, bool waitForConfirmation,
                                                  bool starGetFX) {
  const CarListCardDesc desc = CarListService::Instance().GetCarDescription(car);
  const int maxLevel = UpgradeManager::MaxCarLevel();
  UpgradeScreenViewModel model;
  model.carName = desc.name;
  model.carBaseId = desc.baseId;
  model.carClass = desc.carClass;
  model.carLevel = desc.level;
  model.hasCar = desc.haveCar;
  model.stars = desc.stars;
  model.carPartsCount = desc.partsHave;
  model.starsUpgradePrice = desc.partsStarTarget;
  model.canUpgradeStar = desc.canUpgradeStar;
  model.canUpgradeSelectedTab = desc.canUpgradeLevel;
  model.collectionBonusRank = desc.rankCollectorBonus;
  // Both flags look at the level alone. A car at the top level counts as fully improved even with
  // stars left to buy, which isMaxStars tells separately.
  model.isFullyImproved = model.isMaxLevel = desc.level == maxLevel;
  model.isMaxStars = desc.stars >= maxStars;
  model.waitForConfirmation = waitForConfirmation;
  model.starGetFX = starGetFX;

  const int rank = RatingManager::GetRating(car);
  // With a top level of 10, level 4 previews 5, and level 10 previews 10 again.
  const int previewLevel = std::clamp(desc.level + 1, 0, maxLevel);
  // The stars stay the same, so this is the gain of the level alone: 520 after it and 500 now give
  // 20.
  const int levelGain = RatingManager::GetRating(desc.carModel, previewLevel, desc.stars) - rank;
  const auto event = MenuSelection::Current().OpenEvent();
  // While the player picks a car for an open event, the arrows show how its class suits the event;
  // otherwise they show the level's gain, even before the first tap.
  if (event && MenuSelection::Current().isWaitingForEventCar) {
    const schema::CarClass recommended = event->ClassRecommendation();
    model.eventBonusRank = RatingManager::GetBonusRating(desc.carClass, recommended);
    model.eventDelta = RatingManager::GetNormilizeBonusRating(desc.carClass, recommended);
  } else {
    model.eventDelta = levelGain;
  }
  // Outside an event the event bonus is 0. A rating of 500 with 10 from collections and 40 from
  // the event shows as 550; the maximum below leaves the event's part out.
  model.currentRank = model.eventBonusRank + rank + model.collectionBonusRank;
  model.maxRank = RatingManager::GetRating(desc.carModel, maxLevel, maxStars) +
                  CollectionsUtils::GetCarMaxBonusesRank(desc.baseId);
  model.levelDelta = waitForConfirmation ? levelGain : 0;
  model.carParameters =
      UpgradeDisplay::GetParametersViewModel(car, previewLevel, desc.stars, waitForConfirmation);
  // There is no price to ask for beyond the top level.
  if (!model.isMaxLevel) model.levelUpgradePrice = UpgradeManager::GetLevelUpPrice(desc.carModel, desc.level);
  // Looks one star ahead but not past the last one. A fraction of 0.05 becomes 5 per cent, and a
  // missing entry becomes 0.
  const std::optional<double> influence =
      TryToGetStarInfluence(RemotePrefabsManager::Prefabs(), desc.tier, std::min(desc.stars + 1, maxStars));
  model.starEffect = float(100 * influence.value_or(0));
  return model;
}

std::string UpgradeScreenViewModel::ModelName() const {
  return ToText(CarInfo::TryGetModelByBaseId(carBaseId));
}

}  // namespace zr
