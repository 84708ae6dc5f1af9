/*
 * Gives the claims of collections their ids and passes them on to the objective event, which holds
 * all the state between the two calls. Each CompleteBefore builds a lower-case id from the claimed
 * thing and opens the pending event; fields such as the stage are added afterwards, because
 * opening the event sets them to null. Complete names the same type again and so finds that event.
 */
#include "services/events/progress/collection_objectives.h"

#include "foundation/text/text.h"
#include "platform/core/format.h"
#include "schema/types/achievements.h"
#include "schema/types/collections.h"
#include "schema/types/prefabs.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/profile/profile.h"
#include "services/events/progress/analytic_event_objective.h"

namespace zr {

namespace {

using Objective = AnalyticEventObjective;

// Both steps of an achievement's claim derive the type here, so they agree as long as the
// achievement's type is the same. Achievements that map to the same type share one pending event.
Objective::ObjectiveType ObjectiveTypeOf(const schema::AchievementsTableItem& achievement) {
  switch (*achievement.type) {
    case schema::AchievementType::CAR_MODEL: return Objective::ObjectiveType::AchievementCoiler;
    case schema::AchievementType::CITY: return Objective::ObjectiveType::AchievementExplorer;
    default: return Objective::ObjectiveType::AchievementCommon;
  }
}

// The conditions that the filter sets, each with a hyphen before it.
std::string AchievementFilterId(const schema::AchievementFilter& filter) {
  // A city "Tokyo", an obstacle "None" and a car tier of 2 give
  // "-city_Tokyo-rare_car_0-car_tier_3"; the caller lowers the case.
  std::string id;
  auto add = [&id](bool isSet, std::string_view name, const auto& value) {
    if (isSet) id += Format("-{0}_{1}", name, value);
  };
  auto addText = [&](std::string_view name, const std::string& text) {
    // The text "none", in whatever case, means no condition, just as an empty text does.
    add(!text.empty() && ToLower(text) != "none", name, text);
  };
  // A field can be set and still hold -1, which counts as no choice.
  auto isChosen = [](const auto& field) { return field.IsSet() && static_cast<int>(*field) != -1; };
  add(filter.friendsCount > 0, "friends", filter.friendsCount);
  addText("city", filter.city);
  add(isChosen(filter.playerCarModel), "player_car", filter.playerCarModel);
  add(isChosen(filter.opponentCarModel), "opponent_car", filter.opponentCarModel);
  addText("obstacle", filter.obstacleType);
  // Added for both values, so an achievement with a filter has a longer id than one without, even
  // if no other condition is set.
  add(true, "rare_car", filter.isRareCar ? 1 : 0);
  // Tiers are stored from 0 and reported from 1.
  add(isChosen(filter.carTier), "car_tier", static_cast<int>(*filter.carTier) + 1);
  add(filter.carLevel > 0, "car_level", filter.carLevel);
  add(isChosen(filter.carClass), "car_class", filter.carClass);
  add(isChosen(filter.raceMode), "race_mode", filter.raceMode);
  add(isChosen(filter.raceGoal), "race_goal", filter.raceGoal);
  return id;
}

}  // namespace

void AnalyticEventObjectiveCollectionCar::CompleteBefore(schema::CarModel model) {
  Objective::CompleteBefore(Objective::ObjectiveType::CollectionCar, ToLower("collect_" + ToText(model)), 1);
}
void AnalyticEventObjectiveCollectionCar::Complete() {
  Objective::Complete(Objective::ObjectiveType::CollectionCar);
}

void AnalyticEventObjectiveCollectionSkin::CompleteBefore(schema::CarBaseId skin) {
  Objective::CompleteBefore(Objective::ObjectiveType::CollectionSkin, ToLower("collect_" + ToText(skin)), 1);
}
void AnalyticEventObjectiveCollectionSkin::Complete() {
  Objective::Complete(Objective::ObjectiveType::CollectionSkin);
}

void AnalyticEventObjectiveCollectionCarSet::CompleteBefore(const std::vector<schema::CarModel>& cars,
                                                            int nextLevelIndex, int pointsToGain) {
  // The order of `cars` goes into the id, so the same set must come in the same order to keep its
  // id. Two cars and a next level index of 1 give "upgrade_collection_car_set_", the two models
  // joined by "_", and "_2".
  std::string id = "upgrade_collection_car_set";
  for (const schema::CarModel model : cars) id += "_" + ToText(model);
  const int stage = nextLevelIndex + 1;
  Objective::CompleteBefore(Objective::ObjectiveType::CollectionCarSet, ToLower(Format("{0}_{1}", id, stage)),
                            pointsToGain);
  // Has to follow CompleteBefore: before it there may be no pending event to update, and it would
  // set the stage back to null.
  Objective::UpdateEventParamsFrom(Objective::ObjectiveType::CollectionCarSet, {{"stage", stage}});
}
void AnalyticEventObjectiveCollectionCarSet::Complete() {
  Objective::Complete(Objective::ObjectiveType::CollectionCarSet);
}

void AnalyticEventObjectiveCollectionLevelUp::CompleteBefore() {
  // Spares the reads of profile and configuration when there is no event to fill.
  if (!Objective::Instance()) return;
  const int next = Profile::Server().collectionProgress->collectorData->level + 1;
  // The configuration may have no entry for the next level; the objective is then reported with 0
  // points.
  const auto level = RemotePrefabsManager::Prefabs().GetCollectorLevelByLevel(next);
  Objective::CompleteBefore(Objective::ObjectiveType::CoilerLevelUp, Format("level_up_{0}", next),
                            level ? *level->points : 0);
}
void AnalyticEventObjectiveCollectionLevelUp::Complete() {
  Objective::Complete(Objective::ObjectiveType::CoilerLevelUp);
}

void AnalyticEventObjectiveCollectionAchievement::CompleteBefore(
    const schema::AchievementsTableItem& achievement, const schema::AchievementFilter* filter, int stageIndex,
    int stageCount) {
  const Objective::ObjectiveType type = ObjectiveTypeOf(achievement);
  // The filter's part brings its own leading hyphen, so none is left over without a filter. A
  // stage index of 2 gives "city-collect_coin-3" for a CITY achievement that collects coins.
  const std::string id = Format("{0}-{1}-{2}{3}", achievement.type, achievement.mechanicType, stageIndex + 1,
                                filter ? AchievementFilterId(*filter) : "");
  Objective::CompleteBefore(type, ToLower(id), stageCount);

  Json extra = Json::Object{{"stage", stageIndex + 1}};
  // The car's details go into fields of their own for AchievementCoiler alone. Other types with a
  // filter show them just within the id, and these fields stay null.
  if (filter && type == Objective::ObjectiveType::AchievementCoiler)
    UpdateFrom(extra, {{"tier", static_cast<int>(*filter->carTier) + 1},
                       {"class", ToText(filter->carClass)},
                       {"car_id", ToText(filter->playerCarModel)}});
  // Taken from the filter as it stands, so the case is kept here while the id has it lowered.
  if (filter && type == Objective::ObjectiveType::AchievementExplorer) extra.Set("world_name", *filter->city);
  Objective::UpdateEventParamsFrom(type, extra.Members());
}

void AnalyticEventObjectiveCollectionAchievement::Complete(const schema::AchievementsTableItem& achievement) {
  Objective::Complete(ObjectiveTypeOf(achievement));
}

}  // namespace zr
