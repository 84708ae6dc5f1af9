/*
 * Builds the list of achievements from the configured records and the profile's saved states, and
 * keeps the two in step. Each achievement shares its state object with the profile, so progress
 * counted on it is what gets saved. The list is rebuilt after a sync, after an achievement is
 * collected and, if a sync came during a race, once that race is left. Apart from that, progress
 * can be reported to the platform's games service when the player is signed in there.
 */
#include "meta/achievements/achievement_controller.h"

#include <algorithm>

#include "race/session/flow/race_end_controller.h"
#include "race/session/scene/race.h"
#include "schema/rows.h"
#include "schema/types/achievements.h"
#include "schema/types/prefabs.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/facade/network_service_manager.h"
#include "server/profile/profile.h"
#include "services/games/games_service.h"
#include "services/outside.h"

namespace zr {

template struct Registered<AchievementController>;

namespace {

std::shared_ptr<schema::AchievementState> FindAchievementState(const std::string& id) {
  return FindRow(Profile::Client().achievements->achievementStates, &schema::AchievementState::id, id);
}

void TryReportAchievementProgress(const GamesService::Achievement& platform) {
  auto record = FindRow(RemotePrefabsManager::Prefabs().achievements,
                        &schema::AchievementPrefab::googleAchievId, platform.id);
  if (!record) return LogError("Achievement '{0}' prefab not found", platform.id);
  auto state = FindAchievementState(record->id);
  if (!state) return LogError("Achievement '{0}' state not found", platform.id);

  // 3 of 8 gives 37.5, and 12 of 8 is cut from 150 to 100. A count of 0 is taken as 1 to avoid
  // dividing by zero.
  const double percent = std::min(100.0 * state->current / std::max(1, *record->count), 100.0);
  // Only progress ahead of the platform's is sent: if it already has 40, a local 37.5 is just
  // logged.
  if (platform.percentCompleted >= percent)
    return LogInfo("Achievement '{0}' percentCompleted={1} less than percent={2}", platform.id,
                   platform.percentCompleted, percent);
  // Both values are captured as copies, since the answer may come after this function has
  // returned.
  Outside<GamesService>::Get().ReportProgress(platform.id, percent, [platform, percent](bool success) {
    LogText(success ? LogLevel::Info : LogLevel::Error,
            Format("Achievement '{0}' progress report - {1}completed. percentCompleted={2} percent={3}",
                   platform.id, success ? "" : "not ", platform.percentCompleted, percent));
  });
}

}  // namespace

// The mechanic is built from the members, because the parameters have been moved from by then.
// _data and _state must therefore be declared before _mechanic in the class.
Achievement::Achievement(std::shared_ptr<schema::AchievementPrefab> data,
                         std::shared_ptr<schema::AchievementState> state)
    : _data(std::move(data)), _state(std::move(state)), _mechanic(_data, _state) {
  _mechanic.Init();
}

bool Achievement::IsCollected() const { return _state->collected; }

std::vector<std::string> Achievement::GetPrizes() const {
  return IsCollected() ? std::vector<std::string>() : *_data->dropItemsIds;
}

// After a sync the profile may hold another object for this id, while the mechanic still counts on
// its own. The higher count wins, so 4 here and 7 stored give 7, and then this object takes the
// stored one's place so that later progress still reaches the profile.
void Achievement::KeepStateIn(std::vector<std::shared_ptr<schema::AchievementState>>& states) const {
  const auto stored = std::ranges::find(states, Id(), [](const auto& state) { return *state->id; });
  if (stored == states.end()) return states.push_back(_state);
  _state->current = std::max(*_state->current, *(*stored)->current);
  *stored = _state;
}

void Achievement::SetupCollected() {
  _state->collected = true;
  Profile::Instance()->SaveProfile();
  // Must stay last: the restart drops the list's pointer to this achievement, which may be the one
  // that keeps it alive.
  AchievementController::Instance()->RestartAchievements();
}

void AchievementController::OnEnabled() {
  GameServerLink::onSyncSuccess.Add(this, &AchievementController::OnSync);
  Race::onDisable.Add(this, &AchievementController::OnRaceLeft);
}
void AchievementController::OnDisabled() {
  GameServerLink::onSyncSuccess.Remove(this, &AchievementController::OnSync);
  Race::onDisable.Remove(this, &AchievementController::OnRaceLeft);
}

// New counters would begin in the middle of the running race. The login may have brought another configuration, though, so
// the list is made anew after it.
void AchievementController::OnSync() {
  // A race end controller exists only while a race is on, and then the rebuild waits for
  // OnRaceLeft.
  _isRestartDue = bool(RaceEndController::Instance());
  if (!_isRestartDue) return RestartAchievements();
  auto& states = Profile::Client().achievements.Edit().achievementStates.Edit();
  for (const auto& achievement : achievementList) achievement->KeepStateIn(states);
}

void AchievementController::OnRaceLeft() {
  // Clearing the flag in the same step means one delayed sync causes one restart, and races left
  // without a sync cause none.
  if (std::exchange(_isRestartDue, false)) RestartAchievements();
}

void AchievementController::CheckPlatformAchievements() {
  GamesService& games = Outside<GamesService>::Get();
  if (!games.IsSignedIn()) return;
  games.LoadAchievements({this, [](const std::vector<GamesService::Achievement>& achievements) {
                            std::ranges::for_each(achievements, TryReportAchievementProgress);
                          }});
}

// Although const, this writes to the profile: the one-time rewards decide what counts as
// collected, and the states are corrected to match before the list is filtered. The profile is
// saved once, and only if a state differed.
AchievementController::List AchievementController::GetActivateAchievementList() const {
  bool hasChanged = false;
  for (const auto& state : Profile::Client().achievements->achievementStates) {
    const bool isCollected = Profile::HasOneTimeReward(state->id);
    hasChanged = hasChanged || state->collected != isCollected;
    state->collected = isCollected;
  }
  if (hasChanged) Profile::Instance()->SaveProfile();
  List active = achievementList;
  // Leaves what can be worked on now. If B follows A, only A is listed until it is collected; then
  // A drops out and B takes its place. An achievement whose predecessor has no state stays hidden.
  std::erase_if(active, [](const std::shared_ptr<Achievement>& achievement) {
    if (const std::string& previousId = achievement->Data().previousAchievementId; !previousId.empty()) {
      const auto previous = FindAchievementState(previousId);
      if (!previous) LogError("Prev achievement not found::{0}", achievement->Id());
      if (!previous || !previous->collected) return true;
    }
    return achievement->IsCollected();
  });
  return active;
}

std::shared_ptr<Achievement> AchievementController::GetNextLevelAchievement(
    const Achievement& current) const {
  // Achievements without a predecessor have an empty previous id, so an empty current id would
  // match the first of them; hence the test.
  for (const auto& achievement : achievementList)
    if (!current.Id().empty() && achievement->Data().previousAchievementId == current.Id())
      return achievement;
  return nullptr;
}

std::shared_ptr<Achievement> AchievementController::GetAchievementById(std::string_view id) const {
  auto found = std::ranges::find(achievementList, id, &Achievement::Id);
  return found == achievementList.end() ? nullptr : *found;
}

void AchievementController::RestartAchievements() {
  // The old mechanics are shut down first, so that no two work on the same state.
  ClearAchievements();
  auto& states = Profile::Client().achievements.Edit().achievementStates.Edit();
  for (const auto& record : *RemotePrefabsManager::Prefabs().achievements) {
    // A record seen for the first time gets a fresh state, which goes into the profile as well as
    // to the achievement, so both hold the same object.
    auto state = FindAchievementState(record->id);
    if (!state) {
      state = std::make_shared<schema::AchievementState>(schema::AchievementState{.id = *record->id});
      states.push_back(state);
    }
    achievementList.push_back(std::make_shared<Achievement>(record, state));
  }
}

void AchievementController::ClearAchievements() {
  // The list is emptied before the first DeInit, and the loop runs over the contents taken out of
  // it, so it isn't disturbed if the list changes meanwhile.
  for (const auto& achievement : std::exchange(achievementList, {})) achievement->DeInit();
}

}  // namespace zr
