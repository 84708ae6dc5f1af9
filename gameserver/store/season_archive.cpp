/*
 * Archives the rewards of each configured season, so that they can still be read once the
 * configuration has dropped them. Keep merges the current configuration with the stored record,
 * and RewardsOf gives an empty one for an unknown season.
 */
#include "gameserver/store/season_archive.h"

#include <algorithm>

#include "schema/find_record.h"
#include "schema/records.h"
#include "schema/types/prefabs.h"
#include "schema/types/seasons.h"
#include "schema/types/tasks.h"

namespace zr {

void SeasonArchive::Keep(const schema::Prefabs& prefabs) {
  for (const auto& season : prefabs.seasonsConfig) {
    const std::string& id = season->seasonId;
    schema::SeasonRewards rewards{
        .levels = FindRecords(prefabs.seasonPass, &schema::TSeasonReward::seasonId, id),
        .dailyTasks = FindRecords(prefabs.dailyTasks, &schema::TDailyTaskPrefab::seasonId, id),
        .trialTasks = prefabs.seasonTrialTaskPrefab};
    // Tasks that the configuration no longer has are appended from the stored record. For a task
    // in both, the configured version wins, and levels come from the configuration alone.
    const schema::SeasonRewards known = RewardsOf(id);
    for (const auto& task : known.dailyTasks)
      if (!FindRecord(rewards.dailyTasks, &schema::TDailyTaskPrefab::id, task->id))
        rewards.dailyTasks.Edit().push_back(task);
    for (const auto& task : known.trialTasks) {
      const auto isSame = [&](const auto& row) {
        return row->trialId == task->trialId && row->taskId == task->taskId;
      };
      if (std::ranges::none_of(rewards.trialTasks, isSame)) rewards.trialTasks.Edit().push_back(task);
    }
    // With equal bytes the WHERE skips the update, so an unchanged season isn't written again.
    _database.Run(R"(INSERT INTO seasons VALUES (?1, ?2)
                       ON CONFLICT DO UPDATE SET rewards = ?2 WHERE rewards != ?2)",
                  id, schema::Encode(rewards));
  }
}

schema::SeasonRewards SeasonArchive::RewardsOf(const std::string& seasonId) {
  auto rows = _database.Run("SELECT rewards FROM seasons WHERE id = ?", seasonId);
  return rows ? schema::Decode<schema::SeasonRewards>(rows.Bytes(0)) : schema::SeasonRewards();
}

// Once Keep has stored a season this is false, so it has to be asked before. A database without
// accounts has no past to lack.
bool SeasonArchive::LacksPast() {
  return _database.Run("SELECT EXISTS (SELECT 1 FROM accounts) AND NOT EXISTS (SELECT 1 FROM seasons)")
             .Integer(0) != 0;
}

}  // namespace zr
