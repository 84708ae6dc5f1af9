#include "meta/tutorial/tutorial_processor.h"

#include "foundation/containers/lists.h"
#include "foundation/scenes/race_role.h"
#include "foundation/time/coroutine_starter.h"
#include "meta/leagues/league_manager.h"
#include "meta/leagues/trophy_road.h"
#include "meta/lootboxes/lootbox_status.h"
#include "meta/tutorial/scripted/tutorial_step_base.h"
#include "meta/upgrades/upgrade_manager.h"
#include "meta/upward/garage_repaint.h"
#include "platform/core/log.h"
#include "platform/core/world_state.h"
#include "schema/enumerations/rpc.h"
#include "schema/rows.h"
#include "schema/types/events.h"
#include "schema/types/leagues.h"
#include "schema/types/prefabs.h"
#include "schema/types/tasks.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/profile/owned_car.h"
#include "server/profile/profile.h"

namespace zr {

template struct Registered<TutorialProcessor>;

namespace {

constexpr int eventRewardCount = 6;

std::string EventRewardId(int number) { return Format("{0}{1}", TutorialProcessor::eventRewardId, number); }

struct AchievedEventGoals : std::vector<std::shared_ptr<schema::TGameEventRaceGoal>> {};

}  // namespace

void TutorialProcessor::Settings::Describe(FieldTable& table) {
  table.Field("endRaceStep", &Settings::endRaceStep)
      .Field("endAllStep", &Settings::endAllStep)
      .Field("tutorialCarModelVisual", &Settings::tutorialCarModelVisual)
      .Field("tutorialCarModelParams", &Settings::tutorialCarModelParams)
      .Field("finishAdditionalDelay", &Settings::finishAdditionalDelay)
      .Field("introRace", &Settings::introRace)
      .Field("firstLeagueRace", &Settings::firstLeagueRace)
      .Field("offlineRaces", &Settings::offlineRaces)
      .Field("timeDifficulty", &Settings::timeDifficulty)
      .Field("eventRace", &Settings::eventRace);
}

void TutorialProcessor::Describe(FieldTable& table) { table.Field("settings", &TutorialProcessor::settings); }

void TutorialProcessor::Init() {
  SingletonDontdestroy::Init();
  InitRaces();
  Upward<TutorialState>::Offer(this);
  Upward<TutorialRaces>::Offer(this);
}

// --- steps ---

bool TutorialProcessor::EnableTutorial() const {
  return !IsTutorialComplete() && !RaceRole::Current().isClient && !RaceRole::Current().isServer &&
         !RaceRole::Current().isConnected && Profile::IsServerProfileExists();
}

bool TutorialProcessor::IsTutorialComplete() const { return Profile::Client().tutorialComplete; }

bool TutorialProcessor::IsStepComplete(TutorialStepName step) const {
  return EnableTutorial() &&
         (Contains(*Profile::Client().tutorialCompleteSteps, ToText(step)) || Contains(_stepsToSave, step));
}

void TutorialProcessor::CompleteStep(TutorialStepName step, bool isDebug) {
  _stepsToSave.push_back(step);
  if (step != settings.endAllStep) {
    if (!_processedStep || !_processedStep->isSavePoint) return;
    SaveCompletedSteps();
    return ReleaseProcessedStep();
  }
  Profile::Client().tutorialEnabled = false;
  Profile::Client().tutorialComplete = true;
  SaveCompletedSteps();
  Clear();
  _justFinishTutorial = true;
  if (!isDebug)
    CoroutineStarter::InvokeAfterFrames(1, [] { Upward<GarageRepaint>::Get().StartRepaintAsync(); });
}

void TutorialProcessor::SaveCompletedSteps() {
  for (TutorialStepName step : std::exchange(_stepsToSave, {}))
    if (AddOnce(Profile::Client().tutorialCompleteSteps.Edit(), ToText(step)))
      Profile::Instance()->SaveProfile();
}

void TutorialProcessor::RemoveSavedStep(TutorialStepName step) {
  std::erase(Profile::Client().tutorialCompleteSteps.Edit(), ToText(step));
}

void TutorialProcessor::CompleteTutorial() {
  Profile::Client().tutorialComplete = true;
  Profile::Instance()->SaveProfile();
}

// --- the tutorial's game event ---

std::shared_ptr<schema::TGameEventPrefab> TutorialProcessor::TutorialEventRace() const {
  if (settings.eventRace.empty()) return nullptr;
  return FindRow(RemotePrefabsManager::Prefabs().gameEventPrefabs, &schema::TGameEventPrefab::name,
                 settings.eventRace);
}

std::optional<std::string> TutorialProcessor::OneTimeRewardOverEventGoalId(std::string_view goalId) const {
  auto event = TutorialEventRace();
  for (size_t i = 0; event && i < event->raceGoalIds.size(); i++)
    if (event->raceGoalIds[i] == goalId) return EventRewardId(int(i) + 1);
  return std::nullopt;
}

bool TutorialProcessor::IsEventRewardComplete(int number) {
  const std::string id = EventRewardId(number);
  if (FindRow(RemotePrefabsManager::Prefabs().oneTimeRewards, &schema::TLeagueRewardGroup::id, id))
    return IsEventRewardComplete(id);
  LogError("incorrect tutorial reward id!");
  return false;
}

bool TutorialProcessor::IsEventRewardComplete(std::string_view id) { return Profile::HasOneTimeReward(id); }

float TutorialProcessor::EventCompletion() {
  int complete = 0;
  for (int number = 1; number <= eventRewardCount; number++) complete += IsEventRewardComplete(number);
  return float(complete) / eventRewardCount;
}

// --- questions ---

bool TutorialProcessor::Utils::IsLeagueManagerExists() {
  return LeagueManager::Instance() && LeagueManager::Instance()->LeagueStatus();
}

bool TutorialProcessor::Utils::IsTutorialBoxAvailable() {
  const LootboxStatus::Status first = LootboxStatus::StatusFor(0);
  return first.state != LootboxStatus::State::Empty && first.cfg && first.cfg->tutorial;
}

bool TutorialProcessor::Utils::IsRoadmapRewardAvailable() {
  return IsLeagueManagerExists() && TrophyRoad::CanCollectAnyReward();
}

bool TutorialProcessor::Utils::CanUpgradeAnyCar() {
  return std::ranges::any_of(Profile::Instance()->CarList(), [](const Profile::CarPtr& car) {
    return UpgradeManager::CanUpgradeLevel(*car, true);
  });
}

bool TutorialProcessor::Utils::IsTutorialBoxClaimed() {
  return Profile::HasOneTimeReward(ToText(schema::TRpcMethod::end_tutorial_race));
}

bool TutorialProcessor::Utils::IsTutorialFakeEventOpenRewardReceived() {
  return Profile::HasOneTimeReward(tutorialFakeEventOpenReward);
}

bool TutorialProcessor::Utils::IsAnyDailyTaskCompletedAndNotRewarded() {
  return std::ranges::any_of(Profile::Server().dailyTasksState->currentProgresses, [](const auto& progress) {
    auto task = FindRow(RemotePrefabsManager::Prefabs().taskPrefabs, &schema::TTaskPrefab::id, progress->id);
    return !progress->rewarded && task && progress->value >= task->parameter;
  });
}

std::vector<std::shared_ptr<schema::TGameEventRaceGoal>>& TutorialProcessor::Utils::EventGoalsAchieved() {
  return WorldState<AchievedEventGoals>();
}

}  // namespace zr
