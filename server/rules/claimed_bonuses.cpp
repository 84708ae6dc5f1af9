/*
 * Adds up the bonuses that a player has claimed in the collections and turns the sums into numbers
 * for a car model. ClaimedBonusesFor runs a BonusTally through collector levels, cars and skins,
 * car sets and achievements, merging equal bonuses as it goes. SumOfBonus then takes one id from
 * that list, for one scene, and caps the sum. BonusProduct makes a factor of such a sum, and
 * BonusRankGain makes car rank of it.
 */
#include "server/rules/claimed_bonuses.h"

#include <algorithm>
#include <cmath>
#include <ranges>

#include "foundation/containers/lists.h"
#include "foundation/text/reward_strings.h"
#include "schema/find_record.h"
#include "schema/types/achievements.h"
#include "schema/types/cars.h"
#include "schema/types/collections.h"
#include "schema/types/prefabs.h"
#include "server/cars/car_info.h"

namespace zr {

namespace {

// Keeps references to the tables and claims, so it mustn't outlive them; ClaimedBonusesFor uses it
// within one expression.
class BonusTally {
 public:
  BonusTally(const schema::Prefabs& prefabs, const schema::TCollectionProgress& claims,
             schema::CarModel model)
      : _prefabs(prefabs), _claims(claims), _model(model) {}

  // Moves the list out, so it can be called only on an object that is given up.
  std::vector<ClaimedBonus> Count() && {
    AddCollectorLevels();
    AddCarsAndSkins();
    AddCarSets();
    for (const auto& state : _claims.achievementStates) AddAchievement(*state);
    return std::move(_bonuses);
  }

 private:
  // Bonuses merge by id and scene: 2 and 3 of the same pair become one entry of 5, while the same
  // id for another scene stays apart. Zero and negative values leave no entry.
  void Add(const std::string& id, double value, const std::string& scene = {}) {
    if (value <= 0) return;
    auto known = std::ranges::find_if(
        _bonuses, [&](const ClaimedBonus& bonus) { return bonus.id == id && bonus.scene == scene; });
    (known == _bonuses.end() ? _bonuses.emplace_back(ClaimedBonus{id, 0, scene}) : *known).value +=
        float(value);
  }

  void AddCollectorLevels() {
    for (const auto& level : _prefabs.collectorLevels) {
      // Level 1 counts for everyone, even when the claimed level is 0.
      if (level->level > std::max(*_claims.collectorData->level, 1)) continue;
      for (const std::string& text : level->bonuses)
        if (const auto bonus = TryToParseIdFloatString(text)) Add(bonus->id, bonus->value);
    }
  }

  // A car's bonus holds for all models, a skin's only for its own.
  void AddCarsAndSkins() {
    for (const auto& car : _prefabs.carsCollection)
      if (Contains(*_claims.claimedCars, *car->carModel)) Add(car->bonusId, car->bonusValue);
    for (const auto& skin : _prefabs.skinsCollection) {
      if (!Contains(*_claims.claimedCarSkins, *skin->carId)) continue;
      const auto car = FindRecord(_prefabs.carInfoList, &schema::TCarInfo::carBaseId, *skin->carId);
      if (car && car->carModel == _model) Add(skin->bonusId, skin->bonusValue);
    }
  }

  // A set stands at level 1 with nothing claimed.
  void AddCarSets() {
    for (const auto& set : _prefabs.upgradesCollection) {
      if (!Contains(*set->cars, _model)) continue;
      // Progress 3 gives the first two levels. The max matters for progress 0, because take
      // mustn't get a negative count.
      const int steps = std::max(_claims.upgradesCollectionProgress[*set->id] - 1, 0);
      for (const std::string& id : *set->levels | std::views::take(steps))
        if (const auto step =
                FindRecord(_prefabs.upgradesCollectionLevels, &schema::UpgradesCollectionLevel::id, id))
          Add(step->bonusId, step->bonusValue);
    }
  }

  void AddAchievement(const schema::AchievementStateItem& state) {
    const auto achievement =
        FindRecord(_prefabs.achievementsCollection, &schema::AchievementsTableItem::id, *state.id);
    // The stage is an index from 0, so an unset one, not 0, means that nothing is claimed.
    if (!achievement || !state.lastClaimedStage.IsSet()) return;
    const auto filter =
        FindRecord(_prefabs.achievementFilters, &schema::AchievementFilter::filterId, *achievement->filter);
    const bool isForCity = achievement->type == schema::AchievementType::CITY;
    // Without a city the scene would be empty, and the bonus would hold everywhere.
    if (isForCity && (!filter || filter->city.empty())) return;
    if (achievement->type == schema::AchievementType::CAR_MODEL &&
        (!filter || !IsOfSameClassAndTier(filter->playerCarModel)))
      return;

    std::vector<std::shared_ptr<schema::AchievementStage>> stages;
    for (const std::string& id : achievement->stages)
      if (auto stage = FindRecord(_prefabs.achievementStages, &schema::AchievementStage::stageId, id))
        stages.push_back(stage);
    // lastClaimedStage follows the order of rising count, not the listed one: 1 takes the two
    // stages with the lowest counts.
    std::ranges::stable_sort(stages, {}, [](const auto& stage) { return *stage->count; });
    for (const auto& stage : stages | std::views::take(std::max(*state.lastClaimedStage + 1, 0)))
      Add(stage->bonusId, stage->bonusValue, isForCity ? *filter->city : "");
  }

  bool IsOfSameClassAndTier(schema::CarModel model) const {
    const auto own = FindRecord(_prefabs.carInfoList, &schema::TCarInfo::carModel, _model),
               other = FindRecord(_prefabs.carInfoList, &schema::TCarInfo::carModel, model);
    // A model without a car record matches nothing, not even itself.
    return own && other && *own->carClass == *other->carClass && *own->carTier == *other->carTier;
  }

  const schema::Prefabs& _prefabs;
  const schema::TCollectionProgress& _claims;
  schema::CarModel _model;
  std::vector<ClaimedBonus> _bonuses;
};

}  // namespace

std::vector<ClaimedBonus> ClaimedBonusesFor(const schema::Prefabs& prefabs,
                                            const schema::TCollectionProgress& claims,
                                            schema::CarModel model) {
  return BonusTally(prefabs, claims, model).Count();
}

float SumOfBonus(const schema::Prefabs& prefabs, std::span<const ClaimedBonus> bonuses, std::string_view id,
                 std::string_view scene) {
  const auto definition =
      FindRecord(prefabs.collectionBonuses, &schema::CollectionBonus::id, std::string(id));
  if (!definition || !*definition->isEnabled) return 0;
  float sum = 0;
  // A bonus without a scene holds in every scene; an empty scene argument leaves out those tied to
  // one.
  for (const ClaimedBonus& bonus : bonuses)
    if (bonus.id == id && (bonus.scene.empty() || bonus.scene == scene)) sum += bonus.value;
  return std::min(sum, float(definition->maxValue));
}

float BonusProduct(schema::TCollectionBonusType type, float sum) {
  using enum schema::TCollectionBonusType;
  // A sum of 20 gives 0.8 for the reducing types, 1.2 for the increasing ones and 0.2 for
  // SurfaceFlotation. The rest return 20 itself.
  const float share = sum / 100;
  // clang-format off
  switch (type) {
    case DriftDeceleration: case DriftReduceRedTime: case DriftReduceYellowTime: case NitroRecoveryOnNitro:
    case FrictionSpeedLoss: case NitroRestoreTime: case LaunchReduceWhiteZone: case LaunchReduceYellowZone:
    case TurningDeceleration: case LiftingDeceleration:
      return 1 - share;
    case SpeedAfterRespawn: case LaunchAcceleration: case AcceleratorsEffect: case AccelerationAfterLanding:
    case NitroTime: case DriftEffectTime: case SlopeAcceleration:
      return 1 + share;
    case SurfaceFlotation:
      return share;
    default:
      return sum;
  }
  // clang-format on
}

int BonusRankGain(const schema::CollectionBonus& definition, float sum) {
  const float maxValue = float(definition.maxValue);
  if (sum <= 0 || !definition.isEnabled || maxValue <= 0) return 0;
  // Rounds up: 1 out of 10 with a full gain of 5 is 0.5, hence 1.
  return sum >= maxValue ? *definition.maxCarRankGain
                         : ToInt(std::ceil(sum / maxValue * float(definition.maxCarRankGain)));
}

int BonusRankGain(const schema::Prefabs& prefabs, std::span<const ClaimedBonus> bonuses) {
  int gain = 0;
  // No scene is passed, so bonuses tied to a city don't raise the rank.
  for (const auto& definition : prefabs.collectionBonuses)
    gain += BonusRankGain(*definition, SumOfBonus(prefabs, bonuses, *definition->id, {}));
  return gain;
}

}  // namespace zr
