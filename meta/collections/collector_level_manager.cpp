/*
 * Follows the player's collector level and points from the profile and turns claimed levels into
 * bonuses. The profile feeds LoadPointsAndLevel, which works out the level that the points reach.
 * ClaimNextLevel asks the server for one level more, and an accepted reply leads to
 * EnrolClaimedLevels. The claimed level is never raised here by hand: it comes back with the
 * profile, and _enrolledLevel keeps a bonus from being added twice.
 */
#include "meta/collections/collector_level_manager.h"

#include "foundation/text/reward_strings.h"
#include "schema/types/collections.h"
#include "schema/types/collections_calls.h"
#include "schema/types/prefabs.h"
#include "server/calls/car_calls.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/profile/profile.h"
#include "services/events/progress/collection_objectives.h"

namespace zr {

void CollectorLevelManager::Init() {
  // Drops an earlier subscription and sets _enrolledLevel back to -1. The profile must then be
  // loaded before the levels are enrolled, since the claimed level bounds that loop.
  Reset();
  LoadPointsAndLevel();
  EnrolClaimedLevels();
  Profile::onProfileUpdate.Add(this, &CollectorLevelManager::LoadPointsAndLevel);
}

void CollectorLevelManager::Reset() {
  Profile::onProfileUpdate.Remove(this, &CollectorLevelManager::LoadPointsAndLevel);
  _collectorLevel = _futureLevel = 1;
  _collectorPoints = 0;
  _enrolledLevel = -1;
}

void CollectorLevelManager::LoadPointsAndLevel() {
  const schema::TCollectorData& data = *Profile::Server().collectionProgress->collectorData;
  _collectorLevel = std::max(1, *data.level);
  _collectorPoints = std::max(0, *data.points);
  _maxLevel = 1;
  for (const auto& row : RemotePrefabsManager::Prefabs().collectorLevels) {
    // The last row within the points decides, so the rows must stand in ascending order. With rows
    // at 0, 100, 250 and 500, 300 points reach level 3.
    if (row->points <= _collectorPoints) _futureLevel = std::max(*row->level, _collectorLevel);
    _maxLevel = std::max(_maxLevel, *row->level);
  }
}

// Levels 0 and 1 are never claimed, but their bonuses count.
void CollectorLevelManager::EnrolClaimedLevels() {
  // Goes on from the last enrolled level, so a repeated call adds nothing. Claimed level 2 enrols
  // 0, 1 and 2 on the first call.
  while (_enrolledLevel < std::min(_collectorLevel, _maxLevel))
    for (const BonusReward& bonus : GetBonusesForLevel(++_enrolledLevel))
      BonusManager::Instance().AddBonus(bonus);
}

std::vector<std::string> CollectorLevelManager::GetBonusesForNextLevel() const {
  const auto next = HasNextLevel() ? GetCollectorLevelByLevel(_collectorLevel + 1) : nullptr;
  return next ? *next->bonuses : std::vector<std::string>();
}

std::optional<CollectorLevelManager::LevelWithBonus> CollectorLevelManager::TryFindNextLevelWithNewBonus()
    const {
  // Looks past the reached level too, up to the end of the table.
  for (int level = _collectorLevel + 1; level <= _maxLevel; level++)
    for (const BonusReward& bonus : GetBonusesForLevel(level))
      if (!BonusManager::Instance().IsCommonBonusSet(bonus.bonusId))
        return LevelWithBonus{level, bonus.bonusId};
  return std::nullopt;
}

void CollectorLevelManager::ClaimNextLevel(ClaimCallbacks callbacks) {
  // Returns without touching the callbacks.
  if (!HasNextLevel()) return;
  AnalyticEventObjectiveCollectionLevelUp::CompleteBefore();
  schema::TClaimCollectorLevelRequest request{.newLevel = _collectorLevel + 1, .points = _collectorPoints};
  if (const auto next = GetCollectorLevelByLevel(request.newLevel)) request.bonuses = next->bonuses;
  AwaitClaim(this, server::ClaimCollectorLevel(std::move(request)), std::move(callbacks),
             [this](const schema::TClaimCollectorLevelResponse& reply) {
               if (reply.code != schema::TClaimCollectorLevelResponseCode::ok) {
                 LogError("OnLevelClaimed: server retured NOT ok code: {0}", *reply.code);
                 return false;
               }
               LogInfo("OnItemClaimed: server returned OK! Claiming level...");
               // The profile may have been loaded, and a rebuild may have enrolled this level,
               // before the reply is handled; the loop then finds nothing left.
               EnrolClaimedLevels();
               AnalyticEventObjectiveCollectionLevelUp::Complete();
               onCollectorLevelClaimed.SafetyInvoke();
               return true;
             });
}

// --- the table ---

std::shared_ptr<schema::CollectorLevel> CollectorLevelManager::GetCollectorLevelByLevel(int level) {
  const schema::Prefabs& prefabs = RemotePrefabsManager::Prefabs();
  return prefabs.collectorLevels.IsSet() ? prefabs.GetCollectorLevelByLevel(level) : nullptr;
}

int CollectorLevelManager::GetPointsForLevelUp(int level) {
  const auto next = GetCollectorLevelByLevel(level + 1);
  return next ? *next->points : -1;
}

float CollectorLevelManager::GetProgressAtLevel(int level, int points) {
  // GetPointsForLevelUp(level - 1) is the level's own threshold. With rows at 0, 100, 250 and 500,
  // level 3 at 300 points gives (300 - 250) / (500 - 250) = 0.2.
  const int from = level == 1 ? 0 : GetPointsForLevelUp(level - 1);
  const int to = GetPointsForLevelUp(level);
  // A last level has -1 as its target and counts as full; equal thresholds would divide by zero.
  return to < 1 || from == to ? 1 : float(std::max(points, from) - from) / float(to - from);
}

std::vector<BonusReward> CollectorLevelManager::GetBonusesForLevel(int level) {
  std::vector<BonusReward> bonuses;
  // A missing level gives an empty list, and a text that doesn't parse is skipped while the others
  // still count.
  if (const auto record = GetCollectorLevelByLevel(level))
    for (const std::string& text : record->bonuses)
      if (const auto bonus = TryToParseIdFloatString(text)) bonuses.push_back({bonus->id, bonus->value});
  return bonuses;
}

}  // namespace zr
