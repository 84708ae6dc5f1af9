/*
 * Finds the processor for an achievement's mechanic, trying the race kind before the profile kind,
 * and holds the filter test that both can use.
 */
#include "meta/achievements/achievement_processor.h"

#include "meta/achievements/collection_achievement.h"
#include "schema/types/achievements.h"
#include "server/profile/fleet.h"
#include "server/profile/owned_car.h"
#include "server/profile/profile.h"

namespace zr {

std::unique_ptr<BaseAchievementProcessor> BaseAchievementProcessor::Create(
    CollectionAchievement& achievement) {
  auto processor = CreateForRaces(achievement);
  if (!processor) processor = CreateForProfile(achievement);
  if (!processor) LogError("Unsupported achievement processor type::{0}", achievement.MechanicType());
  return processor;
}

bool BaseAchievementProcessor::IsPassFilter(int friendsCount) const {
  const schema::AchievementFilter* filter = _achievement.Filter();
  if (!filter) return true;
  const Profile::CarPtr car = Profile::Instance()->Fleets().CurrentFleet().CurrentCar();
  // Without a filter anything passes. With one, a current car is required even if the filter names
  // no car. None and a level below 1 accept any car, while a level of 5 matches exactly 5, not 6.
  return friendsCount >= filter->friendsCount && car &&
         (!filter->isRareCar || car->Rarity() == schema::CarRarity::Rare) &&
         (filter->playerCarModel == schema::CarModel::None || filter->playerCarModel == car->ModelId()) &&
         (filter->carTier == schema::CarTier::None || filter->carTier == car->data->tier) &&
         (filter->carLevel < 1 || filter->carLevel == car->Level());
}

}  // namespace zr
