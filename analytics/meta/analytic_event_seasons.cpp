/*
 * Turns notifications of the season and the profile into analytics events. Season events go
 * straight out, while task events come from a comparison: an accepted profile update sets the
 * stored record against the server's daily tasks or the trials, reports the differences and stores
 * the record again. OnStarted loads that record before it subscribes, so that the first update
 * compares with what was reported earlier. The trials are looked at only in an update where the
 * daily tasks have changed nothing.
 */
#include "analytics/meta/analytic_event_seasons.h"

#include <algorithm>

#include "meta/seasons/seasons_manager.h"
#include "meta/tasks/trial_tasks_service.h"
#include "platform/content/field_io.h"
#include "platform/content/storage.h"
#include "platform/core/log.h"
#include "server/profile/profile.h"

namespace zr {

namespace {

constexpr std::string_view seasonTasksKey = "Analytics_Seasons_Tasks";

const std::string& CurrentSeasonId() { return SeasonsManager::Instance()->Progress().SeasonId(); }

}  // namespace

void AnalyticEventSeasons::OnStarted() {
  try {
    FieldReader(std::string(seasonTasksKey))
        .Read(Json::Parse(Preferences::GetText(seasonTasksKey, "{}")), _tasksData);
  } catch (const JsonError& error) {
    LogWarning("{0} is damaged and starts anew: {1}", seasonTasksKey, error.what());
  }
  SeasonsManager::onStartNewSeason.Add(this, [] { SendSeasonEvent("season_start", CurrentSeasonId()); });
  // The finished season's id comes with the notification, while the other two handlers ask for the
  // current one.
  SeasonsManager::onFinishSeason.Add(this,
                                     [](const std::string& id) { SendSeasonEvent("season_finish", id); });
  SeasonsManager::onLevelUp.Add(this, [] { SendSeasonEvent("season_step_finish", CurrentSeasonId()); });
  Profile::onProfileUpdate.Add(this, &AnalyticEventSeasons::OnProfileUpdate);
}

void AnalyticEventSeasons::SendSeasonEvent(std::string_view name, const std::string& seasonId) {
  LogAtOnce(name,
            {{"season_id", seasonId}, {"season_step_id", SeasonsManager::Instance()->Progress().Level()}});
}

// Until the game server has told the season's status, no season counts as active. Acting on that would report the
// running tasks as failed at every start of the game.
void AnalyticEventSeasons::OnProfileUpdate() {
  const Ref<SeasonsManager> seasons = SeasonsManager::Instance();
  if (!Profile::IsAgeChecked() || !seasons || !seasons->Progress().HasStatus()) return;
  const bool isActive = SeasonsManager::IsSeasonActiveAndUnlocked();
  // An update that finds no season in the record only notes it; tasks are reported from the next
  // update on.
  if (_tasksData.seasonId.empty() && seasons->CurrentConfig())
    _tasksData.seasonId = CurrentSeasonId();
  else if (!UpdateDailyTasks(isActive) && !UpdateTrialTasks(isActive))
    return;
  // The events are already out at this point. Without this record the next start would report the
  // same tasks again.
  Preferences::Set(seasonTasksKey, WriteFields(_tasksData).Write());
}

bool AnalyticEventSeasons::UpdateDailyTasks(bool isActive) {
  const schema::TDailyTasksState& state = *Profile::Server().dailyTasksState;
  if (isActive && state.refreshedTimestamp == _tasksData.refreshTime)
    return EndCompleted(_tasksData.ids, state.currentProgresses);

  // Runs before seasonId changes, so that the old tasks end under the season they began in.
  FailAll(_tasksData.ids);
  // Zeroing the time lets only the first inactive update count as a change; the next one gets past
  // here to the trials.
  if (!isActive) return std::exchange(_tasksData.refreshTime, 0) >= 1;
  _tasksData.seasonId = CurrentSeasonId();
  _tasksData.refreshTime = state.refreshedTimestamp;
  for (const auto& task : state.currentProgresses) Activate(_tasksData.ids, task->id);
  return true;
}

bool AnalyticEventSeasons::UpdateTrialTasks(bool isActive) {
  if (!isActive) {
    FailAll(_tasksData.idsTrials);
    return std::exchange(_tasksData.refreshTimeTrials, 0) >= 1;
  }
  const int now = UnbiasedTime::ToUnixSeconds();
  // With a start at 1000, a look at 1000 skips the trial and stores 1000. A look at 1005 then
  // activates its tasks, and later looks only check for completions, as the stored 1005 is above
  // 1000.
  for (const auto& trial : TrialTasksService::GetAllTrialPrefab(CurrentSeasonId())) {
    // A trial without a start time gets now, and so is skipped like one that lies ahead.
    const int start = TasksServiceHelper::GetStartTimestamp(*trial).value_or(now);
    if (start >= now) continue;
    // A look in the very second of the start has passed the trial over.
    if (_tasksData.refreshTimeTrials > start) {
      EndCompleted(_tasksData.idsTrials, TrialTasksService::GetAllTaskProgress(trial->id));
      continue;
    }
    for (const TrialTaskPrefabData& task : TrialTasksService::GetAllTaskPrefabData(trial->id))
      Activate(_tasksData.idsTrials, task.taskPrefab->id);
  }
  _tasksData.refreshTimeTrials = now;
  return true;
}

// Doesn't look for duplicates: the callers rely on the stored times to activate a set once.
void AnalyticEventSeasons::Activate(Ids& ids, const std::string& id) const {
  ids.push_back(id);
  LogAtOnce("task_activated", {{"season_id", _tasksData.seasonId}, {"task_id", id}});
}

// The readers of these events expect the two odd spellings.
bool AnalyticEventSeasons::EndCompleted(
    Ids& ids, const std::vector<std::shared_ptr<schema::TDailyTaskProgress>>& progresses) const {
  const size_t before = ids.size();
  for (const auto& task : progresses) {
    const auto active = std::ranges::find(ids, *task->id);
    if (!task->completed || active == ids.end()) continue;
    // Erasing invalidates the iterator, hence the event takes the id from the task.
    ids.erase(active);
    SendTaskEnd(task->id, "complite");
  }
  return ids.size() != before;
}

void AnalyticEventSeasons::FailAll(Ids& ids) const {
  for (const std::string& id : std::exchange(ids, {})) SendTaskEnd(id, "faild");
}

void AnalyticEventSeasons::SendTaskEnd(const std::string& id, std::string_view how) const {
  LogAtOnce("task_completed", {{"season_id", _tasksData.seasonId}, {"task_id", id}, {"complete_type", how}});
}

void AnalyticEventSeasons::Tasks::Describe(FieldTable& table) {
  // These names are the keys in the stored text, so renaming one would leave a value stored
  // earlier unread.
  table.Field("seasonId", &Tasks::seasonId)
      .Field("refreshTime", &Tasks::refreshTime)
      .Field("ids", &Tasks::ids)
      .Field("refreshTimeTrials", &Tasks::refreshTimeTrials)
      .Field("idsTrials", &Tasks::idsTrials);
}
template struct Registered<AnalyticEventSeasons>;

}  // namespace zr
