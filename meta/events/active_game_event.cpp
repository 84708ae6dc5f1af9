/*
 * Turns a scheduled event or a bare event prefab into the state that the game asks about:
 * schedule, goals, allowed cars and weekly rewards. The constructors fill in the prefab and the
 * server's progress, then PopulateGoalsList joins both with the configured goals, and
 * CheckStartedAndFinished sets the schedule flags. Later questions are answered from these lists.
 * The result of a weekly race is stored separately by SetResultResponse and doesn't change the
 * goals.
 */
#include "meta/events/active_game_event.h"

#include <limits>

#include "foundation/containers/lists.h"
#include "meta/rewards/rewards_manager.h"
#include "meta/tutorial/tutorial_processor.h"
#include "platform/core/log.h"
#include "race/session/definitions/race_event_utils.h"
#include "race/session/definitions/scene_tracks_storage.h"
#include "schema/enumerations/cars.h"
#include "schema/rows.h"
#include "schema/types/challenges.h"
#include "schema/types/challenges_calls.h"
#include "schema/types/events.h"
#include "schema/types/leagues.h"
#include "schema/types/prefabs.h"
#include "server/config/remote_prefabs_manager.h"

namespace zr {

using schema::TCarLimitation;

namespace {

// Gives nothing when no tutorial processor exists or the goal has no one-time reward.
std::optional<std::string> TutorialRewardOf(const std::string& goalId) {
  const Ref<TutorialProcessor> tutorial = TutorialProcessor::Instance();
  return tutorial ? tutorial->OneTimeRewardOverEventGoalId(goalId) : std::nullopt;
}

}  // namespace

// Shared by the two kinds of scheduled event, whose fields have the same names. The prefab and the
// progress must be set before the goals are built from them, and the times before the schedule is
// checked.
template <class Scheduled>
void ActiveGameEvent::InitScheduled(const Scheduled& event) {
  _id = event.id;
  _eventPrefab = event.prefab;
  // An empty prefab takes the place of a missing one, because the methods dereference it without
  // asking.
  if (!_eventPrefab) _eventPrefab = std::make_shared<schema::TGameEventPrefab>();
  _startsAtSeconds = event.startsAtSeconds;
  _endsAtSeconds = event.endsAtSeconds;
  _goalProgress = event.raceGoalProgresses;
  _isViewed = event.viewed;
  _carLimitations =
      InternalCarLimitation::CreateLimitationsFromEventPrefab(*_eventPrefab, RemotePrefabsManager::Prefabs());
  PopulateGoalsList();
  CheckStartedAndFinished();
}

// _endless is set before the body runs, since the schedule check at its end reads it.
ActiveGameEvent::ActiveGameEvent(const schema::TGameEvent& event) : _endless(event.endless) {
  InitScheduled(event);
}

ActiveGameEvent::ActiveGameEvent(const schema::TChampionshipEvent& event)
    : score(float(event.score)),
      place(int(event.placePercentage)),
      placeAbs(int(event.place)),
      _isChampionship(true) {
  InitScheduled(event);
}

ActiveGameEvent::ActiveGameEvent(std::shared_ptr<schema::TGameEventPrefab> eventPrefab)
    : _id(eventPrefab->id), _eventPrefab(std::move(eventPrefab)) {
  PopulateGoalsList();
  CheckStartedAndFinished();
}

// --- schedule ---

void ActiveGameEvent::CheckStartedAndFinished() {
  const int32_t now = UnbiasedTime::ToUnixSeconds();
  // Both flags stick once set. The comparison is strict: an event that starts at 100 is not
  // started at 100 but at 101. An endless one starts at once and isn't finished by its end time.
  _isStarted |= _endless || _startsAtSeconds < now;
  _isFinished |= !_endless && _endsAtSeconds < now;
}

ActiveGameEvent::EventStates ActiveGameEvent::GetCurrentState() const {
  // Being finished outranks the rest, so a viewed event that is over is reported as Finished.
  if (_isFinished) return EventStates::Finished;
  if (!_isStarted) return EventStates::Disabled;
  return _isViewed ? EventStates::Viewed : EventStates::Started;
}

// --- goals ---

void ActiveGameEvent::PopulateGoalsList() {
  for (const std::string& id : _eventPrefab->raceGoalIds) {
    auto record =
        FindRow(RemotePrefabsManager::Prefabs().gameEventGoals, &schema::TGameEventRaceGoal::id, id);
    // A goal id without a row in the configuration is left out of both lists.
    if (!record) continue;
    ActiveGameEventGoal goal{.id = id,
                             .raceGoal = RaceGoal::CreateEventRaceRewardGoal(
                                 record->type, RaceEventUtils::NeedOf(*record), _eventPrefab->scoreMask,
                                 record->objectiveTemplate, record->objectiveTemplateTimed),
                             .rewards = record->reward,
                             .weeklyChallengePoints = record->wcPoints};
    if (auto progress = FindRow(_goalProgress, &schema::TGameEventRaceGoalProgress::id, id)) {
      // Held at 1 or more, so a goal with a progress row has at least one reward to give.
      goal.rewardLimit = std::max(1, *progress->rewardLimit);
      goal.rewardReceived = progress->rewardReceivedCount;
    }
    // The tutorial's event pays one-time rewards, of which the server's progress knows nothing.
    if (const auto reward = _eventPrefab->initialEvent ? TutorialRewardOf(id) : std::nullopt)
      goal.rewardReceived = TutorialProcessor::IsEventRewardComplete(*reward);
    // The copy has to be taken before the next line moves the goal away.
    if (record->type == _eventPrefab->mainGoal) _mainGoals.push_back(goal);
    _goals.push_back(std::move(goal));
  }
  // Ascending by need, so the front is the easiest main goal and the back the hardest, as
  // MainGoalProgress expects. Equal needs keep the prefab's order.
  std::ranges::stable_sort(_mainGoals, {},
                           [](const ActiveGameEventGoal& goal) { return goal.raceGoal.need; });
}

// Weighs goals by their number of rewards: 1 of 2 received and 0 of 3 give 1 / 5 = 0.2. Without
// progress from the server it is 0, even if the tutorial has marked a reward as received.
float ActiveGameEvent::GoalsProgress() const {
  if (_goalProgress.empty() || _goals.empty()) return 0;
  int received = 0, limit = 0;
  for (const ActiveGameEventGoal& goal : _goals) {
    received += goal.rewardReceived;
    limit += goal.rewardLimit;
  }
  return float(received) / float(limit);
}

bool ActiveGameEvent::HasRewardsLeft() const {
  return std::ranges::any_of(_goals, &ActiveGameEventGoal::HasRewardsLeft);
}

bool ActiveGameEvent::HasCompletedGoals() const {
  return std::ranges::any_of(_mainGoals, [this](const ActiveGameEventGoal& goal) {
    // Asks the server's progress and not the goal's own count, so a one-time reward of the
    // tutorial doesn't count as completion here.
    auto progress = FindRow(_goalProgress, &schema::TGameEventRaceGoalProgress::id, goal.id);
    return progress && progress->rewardReceivedCount >= progress->rewardLimit;
  });
}

int ActiveGameEvent::GetTasksLeftToComplete() const {
  int left = 0;
  // Walks the goals that RewardsManager names and looks each up in _goals. One without rewards or
  // without an entry is logged and adds nothing.
  for (const auto& record : RewardsManager::GetEventRaceGoals(*_eventPrefab)) {
    if (record->reward.empty())
      LogError("Race event goal without rewards, Id::{0}", record->id);
    else if (const ActiveGameEventGoal* goal = FindEntry(_goals, &ActiveGameEventGoal::id, *record->id))
      left += std::max(0, goal->rewardLimit - goal->rewardReceived);
    else
      LogError("Active game event goal not found, id::{0}", record->id);
  }
  return left;
}

float ActiveGameEvent::MainGoalProgress() const {
  // The lowest float marks an event without main goals, which 0 would confuse with one not yet
  // begun.
  if (_mainGoals.empty()) return std::numeric_limits<float>::lowest();
  return GameEventGoalsHelper::GetMainGoalProgress(_eventPrefab->mainGoal, _mainGoals.front().raceGoal,
                                                   _mainGoals.back().raceGoal);
}

// --- which cars ---

schema::CarClass ActiveGameEvent::ClassRecommendation() const {
  const SceneTracks::Data* track =
      SceneTracksStorage::Shipped().GetTrackData(*_eventPrefab->scene, *_eventPrefab->track);
  // None stands for a track without shipped data, not for a recommendation.
  return track ? track->recommendedCarClass : schema::CarClass::None;
}

schema::CarClass ActiveGameEvent::ClassLimitation() const {
  const auto* rule =
      FindEntry(_carLimitations, &InternalCarLimitation::carLimitation, TCarLimitation::CarClass);
  return rule ? rule->allowedCarClass : schema::CarClass::None;
}

// Empty when no rule limits the tier. An equality rule gives its one tier; a lower bound gives
// each tier from there to Tier5, so a bound two steps below Tier5 gives three.
std::vector<schema::CarTier> ActiveGameEvent::TierLimitation() const {
  auto tierOf = [this](TCarLimitation kind) {
    const auto* rule = FindEntry(_carLimitations, &InternalCarLimitation::carLimitation, kind);
    return rule ? rule->allowedCarTier : schema::CarTier::None;
  };
  std::vector<schema::CarTier> tiers;
  if (schema::CarTier only = tierOf(TCarLimitation::CarTierEquality); only != schema::CarTier::None)
    tiers.push_back(only);
  if (schema::CarTier lowest = tierOf(TCarLimitation::CarTierMoreOrEquals); lowest != schema::CarTier::None)
    for (int tier = int(lowest); tier <= int(schema::CarTier::Tier5); tier++)
      tiers.push_back(schema::CarTier(tier));
  return tiers;
}

std::vector<schema::CarModel> ActiveGameEvent::ModelsLimitation() const {
  const auto* rule =
      FindEntry(_carLimitations, &InternalCarLimitation::carLimitation, TCarLimitation::CarModel);
  return rule ? rule->allowedCarModels : std::vector<schema::CarModel>();
}

// --- of a weekly race ---

void ActiveGameEvent::InitWeeklyChallengeInstantRewards(
    const schema::TWeeklyChallengeDailyProgress* todaysProgress) {
  // Cleared first, so that a repeated call replaces the rewards and doesn't append them again.
  _wcInstantRewards.clear();
  for (const std::string& id : _eventPrefab->weeklyChallengeInstantRewardIds) {
    auto record = FindRow(RemotePrefabsManager::Prefabs().weeklyChallengeInstantRewards,
                          &schema::TWeeklyChallengeInstantReward::id, id);
    if (!record) {
      LogError(
          "Can't find instant reward with id {0} for weekly challenge {1}! Probably something is wrong with prefabs!",
          id, _id);
      continue;
    }
    // Without today's progress nothing counts as received.
    const bool received = todaysProgress && Contains(*todaysProgress->instantRewardsReceived, id);
    _wcInstantRewards.push_back({id, record->points, record->rewards, received});
  }
}

void ActiveGameEvent::SetResultResponse(std::shared_ptr<schema::TWeeklyChallengeEndRaceResponse> response) {
  LogInfo("WC_DEBUG: Set result responce {0}", response ? "not null" : "null");
  // A null response clears the result; the two methods below then answer false and zero points.
  _resultResponse = std::move(response);
}

bool ActiveGameEvent::IsAnyGoalReachedByResultResponse() const {
  return _resultResponse && GameEventGoalsHelper::IsAnyCompleted(_goals, _resultResponse->raceGoalProgresses);
}

ActiveGameEvent::Points ActiveGameEvent::GetPointsDataOfResultResponse() const {
  Points points;
  if (!_resultResponse) return points;
  for (const auto& progress : _resultResponse->raceGoalProgresses) {
    // Points of unfinished goals are left out: a completed goal with 100 and 10 beside an
    // unfinished one with 50 and 5 gives a score of 100 and a bonus of 10.
    if (!GameEventGoalsHelper::IsRaceGoalProgressCompleted(_goals, *progress)) continue;
    points.score += progress->score;
    points.bonusScore += progress->bonusScore;
  }
  return points;
}

}  // namespace zr
