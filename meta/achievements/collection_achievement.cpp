/*
 * Holds one achievement's count and its claimed stages, and writes both to the profile. A new
 * count comes in through SetCount, which saves it if it differs; a claim comes in through
 * MarkClaimedUpTo, which grants the bonuses first and then saves. On construction the count is
 * read from the client's progress but the claimed stages from the server's, so only stages that
 * the server has recorded bring their bonuses back.
 */
#include "meta/achievements/collection_achievement.h"

#include "foundation/containers/lists.h"
#include "race/session/scene/race.h"
#include "schema/rows.h"
#include "schema/types/achievements.h"
#include "schema/types/collections.h"
#include "server/profile/profile.h"

namespace zr {
namespace {

std::shared_ptr<schema::AchievementStateItem> FindStateItem(const schema::TCollectionProgress& progress,
                                                            const std::string& id) {
  return FindRow(progress.achievementStates, &schema::AchievementStateItem::id, id);
}

}  // namespace

CollectionAchievement::CollectionAchievement(std::shared_ptr<schema::AchievementsTableItem> prefab,
                                             std::vector<StagePtr> stages,
                                             std::shared_ptr<schema::AchievementFilter> filter)
    : _prefab(std::move(prefab)), _stages(std::move(stages)), _filter(std::move(filter)) {
  // A stage's index is its place in ascending order of count, which CanBeClaimed relies on by
  // looking only at the next one. Stages with equal counts keep the configured order.
  std::ranges::stable_sort(_stages, {}, [](const StagePtr& stage) { return *stage->count; });
  _processor = BaseAchievementProcessor::Create(*this);
  if (auto counted = FindStateItem(*Profile::Client().collectionProgress, Id())) _count = counted->count;
  if (auto granted = FindStateItem(*Profile::Server().collectionProgress, Id()))
    EnrolUpTo(granted->lastClaimedStage);
}

void CollectionAchievement::Reset() {
  // Ends the counting, then clears the count directly; SetCount would write the 0 into the
  // profile.
  _processor = nullptr;
  _count = 0;
}

const std::string& CollectionAchievement::Id() const { return _prefab->id; }
schema::AchievementMechanicType CollectionAchievement::MechanicType() const { return _prefab->mechanicType; }

void CollectionAchievement::SetCount(int count) {
  if (std::exchange(_count, count) != count) SaveState();
}

void CollectionAchievement::KeepCount() {
  const auto state = FindStateItem(*Profile::Client().collectionProgress, Id());
  const int stored = state ? *state->count : 0;
  // The higher count wins: 12 here against a stored 9 is saved, while against a stored 15 the 15
  // is taken over.
  if (_count > stored)
    SaveState();
  else
    _count = stored;
}

void CollectionAchievement::SaveState() const {
  schema::TCollectionProgress& progress = Profile::Client().collectionProgress.Edit();
  auto state = FindStateItem(progress, Id());
  if (!state)
    state = progress.achievementStates.Edit().emplace_back(std::make_shared<schema::AchievementStateItem>());
  *state = {.id = Id(), .count = _count, .lastClaimedStage = _lastClaimedStageIndex};
  // The driver would feel the file being written. AchievementsManager saves what a race has counted.
  if (!Race::IsOn()) Profile::Instance()->SaveProfile();
}

BonusReward CollectionAchievement::BonusOfStage(int index) const {
  return {GetStage(index).bonusId, float(GetStage(index).bonusValue)};
}

CollectionAchievement::StagePtr CollectionAchievement::PrevStage() const {
  return At(_stages, _lastClaimedStageIndex);
}
CollectionAchievement::StagePtr CollectionAchievement::NextStageForClaim() const {
  return At(_stages, _lastClaimedStageIndex + 1);
}

bool CollectionAchievement::CanBeClaimed() const {
  const StagePtr next = NextStageForClaim();
  // After the last stage there is no next one, so nothing can be claimed.
  return next && _count >= next->count;
}

void CollectionAchievement::MarkClaimedUpTo(int stageIndex) {
  EnrolUpTo(stageIndex);
  SaveState();
}

void CollectionAchievement::EnrolUpTo(int stageIndex) {
  // Grants each stage once: from index 0 up to 2 it adds the bonuses of stages 1 and 2, and a
  // repeated call adds nothing. An index beyond the configured stages stops at the last one.
  while (_lastClaimedStageIndex < std::min(stageIndex, StagesCount() - 1))
    GrantStageBonus(++_lastClaimedStageIndex);
}

void CollectionAchievement::GrantStageBonus(int index) const {
  BonusManager& bonuses = BonusManager::Instance();
  // A city's bonus needs a filter whose city parses as a scene, and a car model's needs a filter;
  // otherwise the stage counts as claimed without a bonus.
  switch (*_prefab->type) {
    case schema::AchievementType::CITY:
      if (const auto scene = _filter ? ParseEnum<SceneName>(_filter->city) : std::nullopt)
        bonuses.AddBonus(*scene, BonusOfStage(index));
      break;
    case schema::AchievementType::CAR_MODEL:
      if (_filter)
        bonuses.AddBonus(CarInfo::GetSameClassAndTierCarModels(_filter->playerCarModel), BonusOfStage(index));
      break;
    default: bonuses.AddBonus(BonusOfStage(index));
  }
}

}  // namespace zr
