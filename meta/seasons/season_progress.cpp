/*
 * Picks out of the profile's records the one whose id the server has named, and counts the trial
 * rewards that wait in it. The id comes from SetSeason and the records from Init, in either order,
 * and each call looks the season up again. The season becomes active only when both are there and
 * match.
 */
#include "meta/seasons/season_progress.h"

#include <algorithm>

#include "platform/core/log.h"
#include "schema/find_record.h"
#include "schema/types/prefabs.h"
#include "schema/types/tasks.h"
#include "server/config/remote_prefabs_manager.h"

namespace zr {

void SeasonProgress::Init(const schema::Field<Records>& progresses) {
  _progresses = progresses;
  UpdateCurrentSeason();
}

void SeasonProgress::SetSeason(const std::string& seasonId) {
  _runningSeasonId = seasonId;
  // A record of its own: the current one belongs to the profile and may be that of the season which has just ended.
  _currentSeason = schema::TSeasonProgress{.id = seasonId};
  UpdateCurrentSeason();
}

void SeasonProgress::Reset() {
  // The server's id and the records are kept, so a later Init can find the season again without a
  // new status.
  _currentSeason = nullptr;
  _seasonIsActive = false;
}

void SeasonProgress::UpdateCurrentSeason() {
  if (!_runningSeasonId || !_progresses.IsSet()) {
    _seasonIsActive = false;
    return LogInfo("SeasonProgress.UpdateCurrentSeason: status or progress is NULL! (Season inactive?)");
  }
  _currentSeason = _runningSeasonId->empty()
                       ? nullptr
                       : FindRecord(_progresses, &schema::TSeasonProgress::id, *_runningSeasonId);
  _seasonIsActive = bool(_currentSeason);
  const int count = GetTrialTaskRewardToCollectCount();
  // The new count is stored before the listeners run, so they read it from
  // TrialTasksNotificationsCount. An unchanged count tells nobody.
  if (std::exchange(_trialTasksNotificationsCount, count) != count)
    onNotificationsCountUpdated.SafetyInvoke();
  LogInfo("SeasonProgress.UpdateCurrentSeason: Season is active: {0}!", _seasonIsActive);
}

schema::TSeasonPassStatus SeasonProgress::Status() const {
  // Raises a status below basic to basic. HasPremiumPass tests for anything other than basic and
  // would otherwise take it for premium.
  return std::max(*_currentSeason->status, schema::TSeasonPassStatus::SeasonPassBasic);
}

int SeasonProgress::GetTrialTaskRewardToCollectCount() const {
  int count = 0;
  for (const auto& trial : TrialProgress()) count += GetTrialTaskRewardToCollectCount(*trial);
  return _seasonIsActive ? count : 0;
}

int SeasonProgress::GetTrialTaskRewardToCollectCount(std::string_view trialId) const {
  const auto trial = FindRecord(TrialProgress(), &schema::TTrialProgress::trialId, trialId);
  return _seasonIsActive && trial ? GetTrialTaskRewardToCollectCount(*trial) : 0;
}

int SeasonProgress::GetTrialTaskRewardToCollectCount(const schema::TTrialProgress& trial) {
  const auto shown = FindRecords(RemotePrefabsManager::Prefabs().seasonTrialTaskPrefab,
                                 &schema::TSeasonTrialTaskPrefab::trialId, trial.trialId);
  return int(std::ranges::count_if(*trial.currentProgresses, [&](const auto& task) {
    // A finished task counts only while the configuration still lists it under this trial.
    return task->completed && !task->rewarded &&
           FindRecord(shown, &schema::TSeasonTrialTaskPrefab::taskId, task->id);
  }));
}

}  // namespace zr
