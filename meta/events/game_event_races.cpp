// The course of a game event's or championship's race.
#include "foundation/localization/localization.h"
#include "foundation/scenes/loading_scene_manager.h"
#include "meta/challenges/daily_challenge_manager.h"
#include "meta/challenges/weekly_challenge_manager.h"
#include "meta/events/game_events_manager.h"
#include "meta/events/rewards_list.h"
#include "meta/modes/mode_race.h"
#include "meta/modes/race_report.h"
#include "meta/modes/start_request.h"
#include "meta/tutorial/tutorial_processor.h"
#include "meta/upward/fuel_popup.h"
#include "platform/content/storage.h"
#include "race/session/definitions/race_event_utils.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/flow/race_end_utils.h"
#include "race/session/participants/player_context.h"
#include "race/session/scene/race.h"
#include "race/session/scoring/race_stats.h"
#include "race/upward/modes/result_screens.h"
#include "race/upward/race_hud.h"
#include "schema/rows.h"
#include "schema/types/events.h"
#include "schema/types/events_calls.h"
#include "schema/types/leagues_calls.h"
#include "schema/types/prefabs.h"
#include "schema/types/progress_calls.h"
#include "server/calls/race_calls.h"
#include "server/calls/shop_calls.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/profile/profile.h"
#include "services/events/race/race_events.h"

namespace zr {
namespace {

// Both calls answer with the same response type, so starting and restarting can handle events and
// championships alike.
ServerCall<schema::TGameEventStartRaceResponse> RequestEventStart(const ActiveGameEvent& event) {
  return event.IsChampionship() ? server::StartChampionshipRace({.eventId = event.Id()})
                                : server::StartEventRace({.eventId = event.Id()});
}

// Judges the goal on the device from the player's finish and statistics, so that EndTutorialRace
// can hand out rewards without waiting for the reply to its report.
bool IsTutorialGoalReached(const schema::TGameEventRaceGoal& goal) {
  const int position = PlayerContext::Player().positionOnFinish;
  const float limit = RaceEventUtils::NeedOf(goal);
  switch (*goal.type) {
    case schema::TRaceGoalType::FinishFirst: return position == 1;
    case schema::TRaceGoalType::FinishTopNth:
      // A positive paramD narrows the limit further. With param 3, third place passes if paramD is
      // 0 and fails if it is 2.
      return position <= goal.param && (goal.paramD <= 0 || position <= goal.paramD);
    case schema::TRaceGoalType::TimeTrial: return PlayerContext::Player().stoppedTime <= limit;
    default: break;
  }
  // The remaining types are measured by a race statistic that is looked up from the goal type.
  const int value =
      RaceStats::GetStats(PlayerContext::PlayerId()).GetValue(RaceEndUtils::RaceEndTypeToStat(goal.type));
  // Avoiding takedowns demands a count of exactly zero, whatever the limit says. The others need
  // at least the limit: with a limit of 5, a count of 5 passes.
  return goal.type == schema::TRaceGoalType::TakedownAvoid ? value == 0 : float(value) >= limit;
}

// Set once this device's player has won a reward of the tutorial's event.
std::string WonPreference(const std::string& rewardId) {
  // The player tag is part of the key, so two accounts on one device don't share their marks.
  // EndTutorialRace and AskForMissingTutorialRewards must build the same key.
  return "wonReward." + *Profile::Instance()->profile.playerTag + "." + rewardId;
}

}  // namespace

std::shared_ptr<const schema::TGameEventPrefab> GameEventsManager::CurrentEventPrefab() const {
  const Ref<WeeklyChallengeManager> weekly = WeeklyChallengeManager::Instance();
  // An active weekly race takes precedence, because _currentEvent may still hold an event that was
  // started earlier.
  const GameEventPtr event = weekly && weekly->IsRaceActive() ? weekly->StartedRace() : _currentEvent;
  return event ? event->EventPrefab() : nullptr;
}

GameEventPtr GameEventsManager::RacedEvent() const {
  // _currentEvent outlives its race, so being set doesn't prove that it is the one being raced;
  // these conditions do.
  const bool isRaced = LoadingSceneManager::loadingRace && Race::IsEvent() &&
                       !WeeklyChallengeManager::Instance()->IsRaceActive();
  return isRaced ? _currentEvent : nullptr;
}

std::string GameEventsManager::EventName() const {
  // The order matters: the weekly race has a name of its own, then comes the daily challenge's
  // record, and only then the current event's.
  if (const auto weekly = WeeklyChallengeManager::Instance(); weekly && weekly->IsRaceActive())
    return weekly->StartedRaceName();
  const DailyRacePtr daily = RaceEndController::CurrentMode() == schema::TRaceMode::DailyChallenge
                                 ? DailyChallengeManager::Instance()->CurrentRace()
                                 : nullptr;
  const auto record = daily ? daily->gameEventPrefab : CurrentEventPrefab();
  // Without a record the name is empty rather than an error.
  return record ? Localize(record->nameInGame) : std::string();
}

bool GameEventsManager::IsTutorialEventRace(const GameEventPtr& event) {
  Ref<TutorialProcessor> tutorial = TutorialProcessor::Instance();
  const auto record = tutorial ? tutorial->TutorialEventRace() : nullptr;
  // The records are matched by name, not by pointer or id. Without an event, a tutorial or its
  // record the answer is no.
  return event && record && event->EventPrefab()->name == record->name;
}

// --- starting ---

void GameEventsManager::TryToStartRace(GameEventPtr event) {
  // This comes before _currentEvent is replaced: the callbacks of a pending request read that
  // member and would otherwise see another event.
  if (StartRequest::Current().IsAwaited()) return;
  _currentEvent = std::move(event);
  StartRequest::Current().Ask(
      this, _currentEvent->Id(), [this] { return RequestEventStart(*_currentEvent); },
      [this](const schema::TGameEventStartRaceResponse& reply) {
        if (reply.state == schema::TGameEventStartRaceState::ok) {
          // The profile is updated before the race starts, so the race is built on the state that
          // the server has just confirmed.
          if (reply.serverProfile) SetServerHalf(reply.serverProfile);
          StartRace();
        } else if (reply.state == schema::TGameEventStartRaceState::no_tickets) {
          // Lacking tickets is an expected refusal and leads to the fuel popup; other refusals are
          // logged, and the player is told if the event is over.
          Upward<FuelPopupOpener>::Get().Open(false);
        } else {
          LogError("===> Can't start event race: {0}", *reply.state);
          TellIfRaceHasEnded(reply.state);
        }
      });
}

void GameEventsManager::StartRace() {
  LogInfo("Trying to start race!");
  // The race is generated from the event's record and runs in Event mode, which is also used for
  // championships.
  StartLocalRace(RaceEventUtils::GenerateRaceEvent(_currentEvent->Id(), *_currentEvent->EventPrefab()),
                 schema::TRaceMode::Event);
}

void GameEventsManager::TryToRestartRace(std::function<void()> onRestart) {
  if (!_currentEvent) return LogError("===> Can't restart event race: there is none");
  // A restart asks the server again for the same event, and the caller's onRestart takes the place
  // of StartRace.
  StartRequest::Current().AskAgain(
      this, _currentEvent->Id(), "===> Can't restart event race",
      [this] { return RequestEventStart(*_currentEvent); }, std::move(onRestart));
}

// --- ending ---

void GameEventsManager::EndEventRace(std::function<void()> onResult) {
  // Kept as a member because the reply arrives later. Ordinary and championship races call it
  // after the list is refreshed; the tutorial race opens its result screen itself.
  _onResultCallback = std::move(onResult);
  // The sum belongs to one race and starts again here, whereas _hasRewardsToGrab is only added to
  // and keeps what earlier races left.
  _raceRewardInVaziruru = 0;
  if (!_currentEvent)
    return InvokeOnce(_onResultCallback);  // a race that no event started has nothing to report

  LogInfo("--- GameEventsManager: sending {0}RaceOverRequest ---",
          _currentEvent->IsChampionship() ? "Championat" : "Event");
  Upward<RaceHud>::Get().ShowWaitingForServerMessage();
  // Championships are told apart first; the tutorial's event is an ordinary event as far as the
  // server call goes, but its rewards are handled differently.
  if (_currentEvent->IsChampionship())
    EndChampionshipRace();
  else if (IsTutorialEventRace())
    EndTutorialRace();
  else
    EndOrdinaryRace();
}

void GameEventsManager::EndOrdinaryRace() {
  ReportRace(
      server::EventRaceEnd,
      {.eventId = _currentEvent->Id(),
       .raceGoalResults =
           GameEventGoalsHelper::GenerateGoalResults(_currentEvent->Goals(), SelectedCarBaseId())},
      this,
      [this](const schema::TGameEventEndRaceResponse& reply) {
        // The new profile goes in before the rewards are counted and the result is shown, so that
        // later steps see the state after the race.
        if (reply.serverProfile) SetServerHalf(reply.serverProfile);
        ProcessGoalRewards(reply.raceGoalProgresses);
        // The reply is copied because the reference is the callback's parameter, while the result
        // is needed after the callback has ended.
        _endEventRaceResponse = std::make_shared<schema::TGameEventEndRaceResponse>(reply);
        try {
          AnalyticEventRaceEnd::Complete();
        } catch (const std::exception& error) {  // the player's result matters more than its statistics
          LogWarning("The event race's analytics failed: {0}", error.what());
        }
        ShowResultAndRefresh();
      })
      .OnError(this, [this](const std::exception& error) { OnReportFailed(error); });
}

void GameEventsManager::EndChampionshipRace() {
  ReportRace(server::ChampionshipRaceEnd,
             {.eventId = _currentEvent->Id(),
              .raceResult = double(PlayerContext::Player().stoppedTime),
              .raceGoalResults =
                  GameEventGoalsHelper::GenerateGoalResults(_currentEvent->Goals(), SelectedCarBaseId())},
             this,
             [this](const schema::TChampionshipEventEndRaceResponse& reply) {
               _currentEvent->score = float(reply.score);
               // The names differ between the two sides: the server's placePercentage becomes
               // place, and its place becomes placeAbs. With a percentage of 12 and a place of
               // 340, place is 12 and placeAbs 340.
               _currentEvent->place = int(reply.placePercentage);
               _currentEvent->placeAbs = int(reply.place);
               if (reply.serverProfile) SetServerHalf(reply.serverProfile);
               _endChampEventRaceResponse =
                   std::make_shared<schema::TChampionshipEventEndRaceResponse>(reply);
               ProcessGoalRewards(reply.raceGoalProgresses);
               ShowResultAndRefresh();
             })
      .OnError(this, [this](const std::exception& error) { OnReportFailed(error); });
}

void GameEventsManager::ProcessGoalRewards(const GoalProgressList& progresses) {
  for (const auto& progress : progresses) {
    // One goal with a reward is enough to set the flag, and later goals without one can't clear
    // it. Two goals worth 100 and 50 set it and add 150 to the sum.
    _hasRewardsToGrab |= !progress->reward.empty();
    _raceRewardInVaziruru += RewardsList(progress->reward, true).TotalVaziruru();
  }
}

// The result's screens count the goals that are still open, which only the refreshed list knows.
void GameEventsManager::ShowResultAndRefresh() {
  // The request may outlast this manager, so the callback holds a reference and checks it before
  // touching the member.
  GetEventsFromServer([self = Ref(*this)] {
    if (self) InvokeOnce(self->_onResultCallback);
  });
}

void GameEventsManager::OnReportFailed(const std::exception& error) {
  LogError("Event end race request failed!{0}", RefusalDetails(error));
  // The stored callback is dropped because there is no result to show; the player is taken to the
  // garage instead.
  _onResultCallback = {};
  StartRoutine(LeaveRaceForGarageAfterScreenHides());
}

// Each goal with a reward pays once, as a one-time reward that the game asks for. The server counts the race, as any
// other, for the player's tasks.
void GameEventsManager::EndTutorialRace() {
  ReportRace(server::EventRaceEnd,
             {.eventId = _currentEvent->Id(),
              .raceGoalResults =
                  GameEventGoalsHelper::GenerateGoalResults(_currentEvent->Goals(), SelectedCarBaseId())},
             this, [](const schema::TGameEventEndRaceResponse& reply) {
               // Only the profile is taken from this reply. The rewards are worked out below,
               // without waiting for it, so the goal progress in it is not used.
               if (reply.serverProfile) SetServerHalf(reply.serverProfile);
             });
  const TutorialProcessor& tutorial = *TutorialProcessor::Instance();
  for (const std::string& goalId : tutorial.TutorialEventRace()->raceGoalIds) {
    auto goal =
        FindRow(RemotePrefabsManager::Prefabs().gameEventGoals, &schema::TGameEventRaceGoal::id, goalId);
    // Unknown goals, goals without a reward and goals missed in this race are passed over before
    // the reward id is looked up.
    if (!goal || goal->reward.empty() || !IsTutorialGoalReached(*goal)) continue;
    const std::string rewardId = tutorial.OneTimeRewardOverEventGoalId(goalId).value();
    // The race can be driven again, and a reward that was already paid must not be counted or
    // requested a second time.
    if (TutorialProcessor::IsEventRewardComplete(rewardId)) continue;

    // The mark is set before the request goes out. If the request is lost, the mark remains and
    // AskForMissingTutorialRewards can repeat it.
    Preferences::Set(WonPreference(rewardId), 1);
    server::AddOneTimeReward(rewardId);
    _hasRewardsToGrab = true;
    // The goals achieved are collected where the tutorial's own code can read them, next to the
    // flag and the sum that the result uses.
    TutorialProcessor::Utils::EventGoalsAchieved().push_back(goal);
    _raceRewardInVaziruru += RewardsList(goal->reward, true).TotalVaziruru();
  }
  Preferences::Save();  // whoever sees that the connection is lost may well end the game at once
  // The list that comes after the rewards counts the goals again, and the result shows how many are left.
  // Whoever has won nothing learns that there, too.
  GetEventsFromServer([] { Upward<ResultScreens>::Get().Show(ResultScreenKind::EventsRaceReward); });
}

// The player has been shown them, but the connection was lost, or the game closed, before the server had the request.
void GameEventsManager::AskForMissingTutorialRewards() {
  const Ref<TutorialProcessor> tutorial = TutorialProcessor::Instance();
  const auto event = tutorial ? tutorial->TutorialEventRace() : nullptr;
  if (!event) return;
  for (const std::string& goalId : event->raceGoalIds) {
    const std::string rewardId = tutorial->OneTimeRewardOverEventGoalId(goalId).value();
    // The mark is not removed here, so it is the completion test that ends the repeats. A marked
    // reward is requested on each call until it counts as complete; an unmarked one was never won
    // on this device.
    if (Preferences::Has(WonPreference(rewardId)) && !TutorialProcessor::IsEventRewardComplete(rewardId))
      server::AddOneTimeReward(rewardId);
  }
}

}  // namespace zr
