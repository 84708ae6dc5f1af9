/*
 * Holds one campaign race: its goals come from the configured record, and their completion from
 * the stored progress. InitGoals must run before UpdateProgress, which marks the goals that exist.
 * While the race is driven, the goals measure the run, and GenerateResult puts those measurements
 * into the request for the server. Whether a race is main or optional decides which goals exist,
 * which one wins it and what it pays.
 */
#include "meta/campaign/active_campaign_race.h"

#include "meta/modes/mode_race.h"
#include "platform/core/log.h"
#include "race/session/definitions/race_event_utils.h"
#include "schema/enumerations/events.h"
#include "schema/types/campaign.h"
#include "schema/types/campaign_calls.h"
#include "server/rules/car_limitation.h"

namespace zr {
namespace {

// `measure` gives the number to report for one of the race's goals.
template <class Measure>
schema::TCampaignRaceResultRequest ResultRequestOf(const ActiveCampaignRace& race, Measure measure) {
  // A goal that the race doesn't have is reported as 0, so main and optional races share one form
  // of request.
  auto param = [&](const ActiveCampaignRace::Goal& goal) { return goal ? double(measure(*goal)) : 0.0; };
  return {.raceId = race.Id(),
          .carBaseId = SelectedCarBaseId(),
          .oneStarParam = param(race.OneStarGoal()),
          .twoStarsParam = param(race.TwoStarGoal()),
          .threeStarsParam = param(race.ThreeStarGoal()),
          .hiddenParam = param(race.HiddenObjectGoal()),
          .tricksParam = param(race.TricksGoal()),
          .additionalGoalParam = param(race.AdditionalRaceGoal())};
}

}  // namespace

bool ActiveCampaignRaceGoal::IsCarMatch() const { return raceGoal.IsCarMatch(SelectedCarBaseId()); }

// Skips UpdateProgress, so the goals stay uncompleted and the race counts as not yet won.
ActiveCampaignRace::ActiveCampaignRace(std::shared_ptr<schema::TCampaignRacePrefab> prefab)
    : _prefab(std::move(prefab)) {
  InitGoals();
}

ActiveCampaignRace::ActiveCampaignRace(std::shared_ptr<schema::TCampaignRacePrefab> prefab,
                                       std::weak_ptr<ActiveCampaignChapter> chapter, Numbers numbers)
    : _prefab(std::move(prefab)), _chapter(std::move(chapter)), _numbers(numbers) {
  InitGoals();
  UpdateProgress();
}

const std::string& ActiveCampaignRace::Id() const { return _prefab->id; }
const std::string& ActiveCampaignRace::Scene() const { return _prefab->scene; }
const std::vector<int32_t>& ActiveCampaignRace::ScoreMask() const { return _prefab->scoreMask; }
bool ActiveCampaignRace::IsMainRace() const { return _prefab->raceType == schema::TCampaignRaceType::Main; }

std::string ActiveCampaignRace::RaceSerialId() const {
  // A main race's format has no place for the third number, which is then ignored: "2.4" against
  // "2.4.1".
  return Format(IsMainRace() ? "{0}.{1}" : "{0}.{1}.{2}", _numbers.chapter, _numbers.main,
                _numbers.additional);
}

void ActiveCampaignRace::InitGoals() {
  auto goal = [](schema::TRaceGoalType type, int need, const std::vector<int32_t>& scoreMask,
                 std::vector<std::string> rewards) {
    return ActiveCampaignRaceGoal{RaceGoal::CreateEventRaceRewardGoal(type, float(need), scoreMask),
                                  std::move(rewards)};
  };
  const schema::TCampaignRacePrefab& race = *_prefab;
  if (!IsMainRace()) {
    _additionalRaceGoal =
        goal(race.optionalRaceGoal, race.optionalRaceGoalParam, race.scoreMask, race.optionalRaceGoalRewards);
    // The main race's goals stay empty here. GetKeyGoal dereferences its goal unchecked and relies
    // on this same split by IsMainRace.
    return;
  }
  _oneStarGoal = goal(race.oneStarGoalType, race.oneStarGoalParam, race.scoreMask, race.oneStarGoalRewards);
  // Among the star goals only the first carries rewards; the second and third get an empty list.
  _twoStarGoal = goal(race.twoStarsGoalType, race.twoStarsGoalParam, race.scoreMask, {});
  _threeStarGoal = goal(race.threeStarsGoalType, race.threeStarsGoalParam, race.scoreMask, {});
  // One object is always enough: the target is fixed here, not read from the record.
  _hiddenObjectGoal = goal(schema::TRaceGoalType::CollectHiddenObject, 1, {}, {*race.hiddenReward});
  _tricksGoal = goal(race.tricksGoalType, race.tricksGoalParam, {}, {*race.tricksReward});
  const auto limitation = std::make_shared<InternalCarLimitation>(InternalCarLimitation::ForTricksGoal(race));
  // Set only when the record really restricts the car, so that otherwise the tricks goal keeps no
  // limitation.
  if (limitation->IsHaveLimitations()) _tricksGoal->raceGoal.SetCarLimitation(limitation);
}

void ActiveCampaignRace::UpdateProgress() {
  _progress = CampaignRaceProgress::GetProgress(Id());
  // Passes over goals that this race doesn't have, so the calls below serve both kinds of race.
  auto mark = [](Goal& goal, bool isReached) {
    if (goal) goal->isCompleted = isReached;
  };
  mark(_oneStarGoal, _progress.oneStarReached);
  mark(_twoStarGoal, _progress.twoStarsReached);
  mark(_threeStarGoal, _progress.threeStarsReached);
  mark(_hiddenObjectGoal, _progress.hiddenGoalReached);
  mark(_tricksGoal, _progress.tricksGoalReached);
  mark(_additionalRaceGoal, _progress.additionalGoalReached);

  // Cleared first, so that an old time doesn't outlive the day's change. With 3 tries a day and 3
  // used, it becomes the start of tomorrow. A race with 0 tries can't be replayed either, but has
  // nothing to wait for, hence the check for at least 1.
  _replaysPerDayRefreshTime.reset();
  if (_prefab->oneStarGoalTimesPerDay >= 1 && !CanBeReplayed())
    _replaysPerDayRefreshTime = StartOfDay(UnbiasedTime::Now()) + std::chrono::days(1);
}

bool ActiveCampaignRace::CanBeReplayed() const {
  return _progress.replaysToday < _prefab->oneStarGoalTimesPerDay;
}

// The first win pays the key goal's rewards. After that a main race pays its repeatable ones and
// an optional race nothing. The day's tries are not looked at here; CanBeReplayed tells about
// those.
std::vector<std::string> ActiveCampaignRace::GetCurrentRewards() const {
  if (!AlreadyWon()) return GetKeyGoal().rewards;
  return IsMainRace() ? *_prefab->oneStarRepeatableRewards : std::vector<std::string>();
}

bool ActiveCampaignRace::IsGoalReached(const ActiveCampaignRaceGoal& goal) {
  // Compares what the goal has measured in the current run, unlike isCompleted, which comes from
  // the stored progress.
  return RaceEventUtils::IsRaceGoalReached(goal.raceGoal, goal.raceGoal.Have());
}

schema::TCampaignRaceResultRequest ActiveCampaignRace::GenerateResult() const {
  schema::TCampaignRaceResultRequest request = ResultRequestOf(*this, [](const ActiveCampaignRaceGoal& goal) {
    // A goal without a type, or one whose condition the selected car doesn't meet, is reported as
    // 0 whatever was measured.
    return goal.raceGoal.type != schema::TRaceGoalType::None && goal.IsCarMatch() ? goal.raceGoal.Have() : 0;
  });
  LogInfo(
      "[ActiveCampaignRace] Generated result request:\n\t\t id = {0}\n\t\t car = {1}\n\t\t one star param: {2}\n"
      "\t\t two star param: {3}\n\t\t three star param: {4}\n\t\t hidden object param: {5}\n"
      "\t\t tricks goal param: {6}\n\t\t additional goal param: {7}\n-------------------------------",
      request.raceId, *request.carBaseId, request.oneStarParam, request.twoStarsParam,
      request.threeStarsParam, request.hiddenParam, request.tricksParam, request.additionalGoalParam);
  return request;
}

schema::TCampaignRaceResultRequest ActiveCampaignRace::GenerateCheatWinResult() const {
  // Reports each existing goal's target as if just met, without asking about its type or the car.
  return ResultRequestOf(*this, [](const ActiveCampaignRaceGoal& goal) { return goal.raceGoal.need; });
}

}  // namespace zr
