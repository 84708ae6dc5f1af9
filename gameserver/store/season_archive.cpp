#include "gameserver/store/season_archive.h"

#include "schema/find_record.h"
#include "schema/records.h"
#include "schema/types/prefabs.h"
#include "schema/types/seasons.h"
#include "schema/types/tasks.h"

namespace zr {

void SeasonArchive::Keep(const schema::Prefabs& prefabs) {
  for (const auto& season : prefabs.seasonsConfig) {
    const std::string& id = season->seasonId;
    const schema::SeasonRewards rewards{
        .levels = FindRecords(prefabs.seasonPass, &schema::TSeasonReward::seasonId, id),
        .dailyTasks = FindRecords(prefabs.dailyTasks, &schema::TDailyTaskPrefab::seasonId, id)};
    _database.Run("INSERT OR REPLACE INTO seasons VALUES (?, ?)", id, schema::Encode(rewards));
  }
}

schema::SeasonRewards SeasonArchive::RewardsOf(const std::string& seasonId) {
  auto rows = _database.Run("SELECT rewards FROM seasons WHERE id = ?", seasonId);
  return rows ? schema::Decode<schema::SeasonRewards>(rows.Bytes(0)) : schema::SeasonRewards();
}

bool SeasonArchive::LacksPast() {
  return _database.Run("SELECT EXISTS (SELECT 1 FROM accounts) AND NOT EXISTS (SELECT 1 FROM seasons)")
             .Integer(0) != 0;
}

}  // namespace zr
