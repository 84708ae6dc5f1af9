/*
 * Works out a car's rank from the configuration in RemotePrefabsManager, with the extra that its
 * class earns where another class is needed. A rating starts from a list of ranks by level, chosen
 * by model and stars; the level picks an entry and the class bonus is added. Nothing is kept
 * between calls, so each sees the configuration then in place. RatingManagerData is apart from
 * this and searches its own list of measured ratings.
 */
#include "server/cars/rating_manager.h"

#include <algorithm>

#include "platform/core/log.h"
#include "schema/types/cars.h"
#include "schema/types/prefabs.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/profile/owned_car.h"

namespace zr {

using schema::TCarRankBonus;

namespace {

constexpr int maxNormalizedBonus = 2;

using ClassBonus = schema::Field<double> TCarRankBonus::*;
// Pairs a needed class with the column of a bonus row that holds its value. A class that isn't
// listed here earns no bonus.
constexpr std::pair<schema::CarClass, ClassBonus> classBonuses[] = {
    {schema::CarClass::Racing, &TCarRankBonus::racing},
    {schema::CarClass::Sport, &TCarRankBonus::sport},
    {schema::CarClass::Muscle, &TCarRankBonus::muscle},
    {schema::CarClass::Experimental, &TCarRankBonus::experimental},
    {schema::CarClass::Truck, &TCarRankBonus::truck},
};

}  // namespace

int RatingManager::GetRating(const OwnedCar& car) {
  return GetRating(car.ModelId(), car.Level(), car.Stars());
}

int RatingManager::GetRating(schema::CarModel model, int level, int stars, Class needed) {
  const std::vector<double> ranks = GetRanksForLevels(model, stars);
  if (ranks.empty()) return -1;
  // Levels count from 1, entries from 0. A level outside the list takes the nearest end: with 10
  // ranks, level 0 reads entry 0 and level 12 reads entry 9.
  const double rank =
      ranks[static_cast<size_t>(std::clamp(level - 1, 0, static_cast<int>(ranks.size()) - 1))];
  return ToInteger<int>(rank + GetBonusRating(model, needed));
}

std::vector<double> RatingManager::GetRanksForLevels(schema::CarModel model, int stars) {
  const schema::Prefabs& prefabs = RemotePrefabsManager::Prefabs();
  // A wrong number of stars isn't fatal: the search goes on to the ranks by model alone, as it
  // does when no row fits both model and stars.
  if (stars < 0 || stars > maxStars) {
    if (prefabs.carStarRanks.IsSet()) LogError("Invalid number of stars: {0}!", stars);
  } else {
    if (stars == 0) stars = CarInfo::GetBaseStars(model);
    for (const auto& ranks : prefabs.carStarRanks)
      if (ranks->carModel == model && ranks->numStars == stars) return ranks->levels;
  }
  for (const auto& ranks : prefabs.carRanks)
    if (ranks->carModel == model) return ranks->levels;
  return {};
}

RatingManager::Range RatingManager::GetRankMinMax(schema::CarModel model, schema::CarTier tier) {
  const CarInfo::DataPtr base = CarInfo::GetDataByModel(model);
  if (!base) return {};
  const LevelsRange levels = GetCarLevelsRange(RemotePrefabsManager::Prefabs(), {model, base->rarity, tier});
  // From the tier's lowest level at base stars to its highest level at maxStars. Either end is -1
  // if the model has no ranks.
  return {GetRating(model, levels.min, 0), GetRating(model, levels.max, maxStars)};
}

int RatingManager::GetBonusRating(Class carClass, Class needed) {
  const auto bonus = std::ranges::find(classBonuses, needed, &std::pair<Class, ClassBonus>::first);
  if (bonus == std::end(classBonuses)) return 0;
  for (const auto& entry : RemotePrefabsManager::Prefabs().carRanksBonus)
    if (entry->carClass == carClass) return ToInteger<int>(double((*entry).*(bonus->second)));
  return 0;
}
int RatingManager::GetBonusRating(schema::CarModel model, Class needed) {
  return needed == Class::None ? 0 : GetBonusRating(CarInfo::GetClassByCarModel(model), needed);
}

int RatingManager::GetNormilizeBonusRating(Class carClass, Class needed) {
  const int bonus = GetBonusRating(carClass, needed);
  if (bonus == 0) return 0;
  double greatest = 0;  // to the same side
  for (const auto& entry : RemotePrefabsManager::Prefabs().carRanksBonus)
    for (auto [_, value] : classBonuses)
      greatest = std::max(greatest, double((*entry).*value) * (bonus > 0 ? 1 : -1));
  // Rounds up, so that a small bonus still shows one step: with a greatest of 50, a bonus of 20
  // gives 0.8 and so 1, while 30 gives 1.2 and so 2. The bonus went through ToInteger and greatest
  // didn't, so the quotient may pass 2, which the limit below cuts off.
  const int steps = ToInteger<int>(std::ceil(std::abs(bonus) * maxNormalizedBonus / greatest));
  return std::min(steps, maxNormalizedBonus) * (bonus > 0 ? 1 : -1);
}
int RatingManager::GetNormilizeBonusRating(schema::CarModel model, Class needed) {
  return GetNormilizeBonusRating(CarInfo::GetClassByCarModel(model), needed);
}

const RatingManagerData::UpgradeRatingData* RatingManagerData::Find(schema::CarModel model) const {
  const auto found = std::ranges::find(upgradeDataList, model, &UpgradeRatingData::model);
  return found == upgradeDataList.end() ? nullptr : &*found;
}

int RatingManagerData::GetRatingByLevel(schema::CarModel model, int level) const {
  const UpgradeRatingData* data = Find(model);
  if (!data || level <= 0 || level > static_cast<int>(data->rating.size())) return -1;
  return data->rating[static_cast<size_t>(level - 1)];
}

int RatingManagerData::GetLevelByRating(schema::CarModel model, int rating) const {
  const UpgradeRatingData* data = Find(model);
  if (!data) return -1;
  // The first entry that isn't below the rating, so ratings are expected to rise with the level.
  // With 100, 120 and 150, a rating of 110 gives 1, which GetRatingByLevel calls level 2.
  const auto level = std::ranges::find_if(data->rating, [rating](int reached) { return reached >= rating; });
  return level == data->rating.end() ? -1 : static_cast<int>(level - data->rating.begin());
}

void RatingManagerData::UpgradeRatingData::Describe(FieldTable& table) {
  table.Field("model", &UpgradeRatingData::model).Field("rating", &UpgradeRatingData::rating);
  table.Field("time", &UpgradeRatingData::time);
  table.Field("accelerationTime", &UpgradeRatingData::accelerationTime);
}
void RatingManagerData::Describe(FieldTable& table) {
  table.Field("upgradeDataList", &RatingManagerData::upgradeDataList);
}
template struct Registered<RatingManagerData>;

}  // namespace zr
