/*
 * Builds the achievements of the collections from configuration rows, keeps them in one list and
 * answers questions about groups by filtering copies of it. Init fills the list and must come
 * before the lookups; each achievement then counts by itself through its processor. Claim sends
 * the next stage to the server and marks it only when the reply agrees, so the claimed stages
 * follow the server. The constructor's hooks save the profile after a race, because the
 * achievements put off saving while one is on.
 */
#include "meta/achievements/achievements_manager.h"

#include "foundation/containers/lists.h"
#include "meta/cars/car_skin_disable_manager.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/scene/race.h"
#include "schema/rows.h"
#include "schema/types/achievements.h"
#include "schema/types/achievements_calls.h"
#include "schema/types/prefabs.h"
#include "server/calls/car_calls.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/profile/profile.h"
#include "services/events/progress/collection_objectives.h"

namespace zr {
namespace {

// None for one without stages or about a car that is switched off.
AchievementPtr CreateAchievement(const std::shared_ptr<schema::AchievementsTableItem>& record) {
  const schema::Prefabs& prefabs = RemotePrefabsManager::Prefabs();
  std::vector<CollectionAchievement::StagePtr> stages;
  // A missing stage is logged and skipped, and the achievement goes on with the others: with two
  // of three ids found it has two stages.
  for (const std::string& id : record->stages) {
    if (auto stage = FindRow(prefabs.achievementStages, &schema::AchievementStage::stageId, id))
      stages.push_back(stage);
    else
      LogError(
          "==== Bad data in prefab <achievementsCollection>: stage <{0}> not found for achievement <{1}>", id,
          record->name);
  }
  if (stages.empty()) {
    LogError("AchievementManager: Can't add achievement {0} because stages count is 0!", record->name);
    return nullptr;
  }
  auto filter = FindRow(prefabs.achievementFilters, &schema::AchievementFilter::filterId, record->filter);
  // One switched-off car in the filter, the player's or the opponent's, is enough to leave the
  // achievement out.
  if (filter && (CarSkinDisableManager::IsDisabledCar(filter->playerCarModel) ||
                 CarSkinDisableManager::IsDisabledCar(filter->opponentCarModel)))
    return nullptr;
  return std::make_shared<CollectionAchievement>(record, std::move(stages), filter);
}

template <class Test>
AchievementList SelectAchievements(AchievementList achievements, Test test) {
  // Works on the copy passed by value, so the manager's own list stays whole. The achievements
  // themselves are shared, not copied.
  std::erase_if(achievements, [&](const AchievementPtr& achievement) { return !test(*achievement); });
  return achievements;
}

int CountClaimedStages(const AchievementList& achievements) {
  int claimed = 0;
  // An index of 2 means that stages 0, 1 and 2 are claimed, so it adds 3.
  for (const AchievementPtr& achievement : achievements) claimed += achievement->ClaimedStageIndex() + 1;
  return claimed;
}

int CountAllStages(const AchievementList& achievements) {
  int stages = 0;
  for (const AchievementPtr& achievement : achievements) stages += achievement->StagesCount();
  return stages;
}

}  // namespace

AchievementsManager::AchievementsManager() {
  auto save = [] {
    if (Ref<Profile> profile = Profile::Instance()) profile->SaveProfile();
  };
  RaceEndController::onRaceFinish.Add(this, save);
  Race::onDisable.Add(this, save);  // a race that was left has counted too
}

void AchievementsManager::Init() {
  // Stops the old achievements before new ones are made, so that two processors don't count the
  // same event. If a table is missing, the list stays empty.
  Reset();
  const schema::Prefabs& prefabs = RemotePrefabsManager::Prefabs();
  if (!prefabs.achievementsCollection.IsSet() || !prefabs.achievementStages.IsSet())
    return LogError("Achievements || Stages is NULL");
  for (const auto& record : prefabs.achievementsCollection)
    if (AchievementPtr achievement = CreateAchievement(record))
      _achievements.push_back(std::move(achievement));
}

void AchievementsManager::Reset() {
  // Empties the list before the loop. Each achievement is reset explicitly because others may
  // still share it, and its processor would go on counting for as long as they do.
  for (const AchievementPtr& achievement : std::exchange(_achievements, {})) achievement->Reset();
}

void AchievementsManager::KeepCounts() const {
  for (const AchievementPtr& achievement : _achievements) achievement->KeepCount();
}

AchievementPtr AchievementsManager::GetAchievementById(std::string_view id) const {
  auto found = std::ranges::find(_achievements, id, &CollectionAchievement::Id);
  return found == _achievements.end() ? nullptr : *found;
}

bool AchievementsManager::Claim(std::string_view achievementId, ClaimCallbacks callbacks) {
  const AchievementPtr asked = GetAchievementById(achievementId);
  // A refused claim gives the caller both the callback and false; true at the end means only that
  // the claim was sent.
  if (!asked || !asked->CanBeClaimed()) {
    callbacks.End(false);
    return false;
  }
  const int stageIndex = asked->AvailableStageIndex();
  const schema::AchievementStage& stage = asked->Stage();
  AnalyticEventObjectiveCollectionAchievement::CompleteBefore(asked->Prefab(), asked->Filter(), stageIndex,
                                                              stage.count);
  // The bonus value goes through float, as in BonusOfStage, so the server is sent the same rounded
  // number that is enrolled here.
  const auto call = server::ClaimAchievementStage({.achievementId = asked->Id(),
                                                   .stageIndex = stageIndex,
                                                   .count = asked->Count(),
                                                   .collectorPoints = *stage.collectorPoints,
                                                   .dropItems = *stage.dropItemsIds,
                                                   .bonusId = *stage.bonusId,
                                                   .bonusValue = double(float(stage.bonusValue))});
  // Keeps the id and not the pointer: Init may rebuild the list while the call is under way, and
  // the reply has to mark the achievement that is in the list now.
  AwaitClaim(this, call, std::move(callbacks),
             [this, id = asked->Id(), stageIndex](const schema::TClaimAchievementStageResponse& reply) {
               const AchievementPtr achievement = GetAchievementById(id);
               if (reply.code != schema::TClaimAchievementStageResponseCode::ok) {
                 LogError("Server retured NOT OK code: {0} for '{1}'", *reply.code, reply.achievementId);
               } else if (!achievement || reply.achievementId != id) {
                 LogError("Server returned OK, but achievement Id is WRONG: '{0}'", reply.achievementId);
               } else if (reply.stageIndex < stageIndex || reply.stageIndex >= achievement->StagesCount()) {
                 // The server may answer with a later stage than the one asked for, but not with
                 // an earlier one. With stage 1 asked for and four stages in all, 1 to 3 are
                 // accepted, and 0 and 4 are refused. All stages up to the accepted one are then
                 // marked.
                 LogError("Server returned OK, but stage index is out of range: '{0}' for '{1}'",
                          reply.stageIndex, id);
               } else {
                 LogInfo("Collect achievement '{0}'", id);
                 achievement->MarkClaimedUpTo(reply.stageIndex);
                 AnalyticEventObjectiveCollectionAchievement::Complete(achievement->Prefab());
                 return true;
               }
               return false;
             });
  return true;
}

// --- sections ---

AchievementList AchievementsManager::GetAchievements(Section section, SubSection subSection) const {
  return SelectAchievements(_achievements, [&](const CollectionAchievement& achievement) {
    return (section == Section::NONE || achievement.Prefab().section == section) &&
           (subSection == SubSection::NONE || achievement.Prefab().subSection == subSection);
  });
}

// Reads the configuration and not the list, so it doesn't depend on Init and may name a subsection
// whose achievements were all left out by CreateAchievement.
std::vector<AchievementsManager::SubSection> AchievementsManager::GetAchievementSubSections(Section section) {
  std::vector<SubSection> subSections;
  for (const auto& record : RemotePrefabsManager::Prefabs().achievementsCollection)
    if (record->section == section) AddOnce(subSections, *record->subSection);
  return subSections;
}

// For two achievements of three stages, with 0 and 1 as their last claimed indexes, this gives 1 +
// 2 = 3 where the maximum is 6.
int AchievementsManager::GetAchievementGroupCurrentValue(Section section, SubSection subSection) const {
  return CountClaimedStages(GetAchievements(section, subSection));
}

int AchievementsManager::GetAchievementGroupMaxValue(Section section, SubSection subSection) const {
  return CountAllStages(GetAchievements(section, subSection));
}

int AchievementsManager::GetAchievementGroupCanClaimValue(Section section) const {
  return int(std::ranges::count_if(GetAchievements(section), &CollectionAchievement::CanBeClaimed));
}

std::string AchievementsManager::GetFirstCommonAchievementIdToClaim() const {
  for (const AchievementPtr& achievement : _achievements)
    if (achievement->Prefab().type == schema::AchievementType::COMMON && achievement->CanBeClaimed())
      return achievement->Id();
  return {};
}

AchievementList AchievementsManager::GetCityAchievements(std::string_view sceneName) const {
  return SelectAchievements(_achievements, [&](const CollectionAchievement& achievement) {
    // Goes by the filter's city and not by the achievement's type; one without a city isn't
    // chosen, even for an empty name.
    const schema::AchievementFilter* filter = achievement.Filter();
    return filter && !filter->city.empty() && (sceneName.empty() || filter->city == sceneName);
  });
}

// --- Coiler achievements ---

AchievementList AchievementsManager::GetCoilerAchievements(schema::CarTier tier,
                                                           schema::CarClass carClass) const {
  return SelectAchievements(_achievements, [&](const CollectionAchievement& achievement) {
    const schema::AchievementFilter* filter = achievement.Filter();
    // An achievement without a filter shows up only when both tier and class are None, as it has
    // neither to compare.
    return achievement.Prefab().type == schema::AchievementType::CAR_MODEL &&
           (tier == schema::CarTier::None || (filter && filter->carTier == tier)) &&
           (carClass == schema::CarClass::None || (filter && filter->carClass == carClass));
  });
}

AchievementList AchievementsManager::GetCoilerActiveAchievements(schema::CarTier tier,
                                                                 schema::CarClass carClass) const {
  // Filter returns a pointer, and a null one counts as a failed test.
  return SelectAchievements(GetCoilerAchievements(tier, carClass),
                            std::mem_fn(&CollectionAchievement::Filter));
}

bool AchievementsManager::HasCoilerActiveAchievementsCars(schema::CarTier tier,
                                                          schema::CarClass carClass) const {
  return std::ranges::any_of(GetCoilerActiveAchievements(tier, carClass),
                             [](const AchievementPtr& achievement) {
                               // Filter can't be null here, since GetCoilerActiveAchievements has
                               // removed those without one.
                               return Profile::HasCarModel(achievement->Filter()->playerCarModel);
                             });
}

int AchievementsManager::GetCoilerGroupCurrentValue(schema::CarTier tier, schema::CarClass carClass) const {
  return CountClaimedStages(GetCoilerAchievements(tier, carClass));
}

int AchievementsManager::GetCoilerGroupMaxValue(schema::CarTier tier, schema::CarClass carClass) const {
  return CountAllStages(GetCoilerAchievements(tier, carClass));
}

bool AchievementsManager::HasCoilerToClaim(schema::CarTier tier, schema::CarClass carClass) const {
  // Asks the whole group and not just the active ones, so one without a filter can count too when
  // both arguments are None.
  return std::ranges::any_of(GetCoilerAchievements(tier, carClass), &CollectionAchievement::CanBeClaimed);
}

}  // namespace zr
