/*
 * Answers the calls that show, start and finish weekly challenge races, and settles a player's
 * week once a new one is due. The shared state is the player's ledger: the Monday of the week
 * being played, the kept results by weekday and the open race. A finished race is judged goal by
 * goal, its points enter the day's best results, these can unlock instant rewards, and the new
 * weekly sum goes to that week's leaderboard. RenewWeeklyChallenge moves the week on; the state
 * call runs it before building its reply, the end call afterwards.
 */
#include "foundation/containers/lists.h"
#include "gameserver/calls/progress/mail.h"
#include "gameserver/calls/progress/tasks.h"
#include "gameserver/calls/races/races.h"
#include "gameserver/core/handlers.h"
#include "schema/enumerations/common.h"
#include "schema/enumerations/events.h"
#include "schema/types/challenges_calls.h"
#include "schema/types/cheats.h"

// The weekly challenge: a race for each day from Monday to Sunday, whose goals give points. The best results of three
// different models count each day, and the week's total is ranked.

namespace zr {
namespace {

using schema::TGameEventPrefab;
using schema::TGameEventStartRaceState;
using schema::TRpcMethod;
using schema::TWeeklyChallengeBestResult;
using schema::TWeeklyChallengeDailyProgress;

constexpr size_t bestResultsPerDay = 3;

// The board is named after the ledger's week, not today's, so a player whose week has not been
// renewed still scores and ranks on the old board.
std::string WeeklyBoard(const Player& player) { return Format("week {0}", player.ledger.week); }
Leaderboards::Place WeeklyPlace(Player& player) { return PlaceOn(player, WeeklyBoard(player), "weekly", 1); }

// The challenge's races take turns in the order of the configuration, beginning on Monday. Null when it has none.
std::shared_ptr<const TGameEventPrefab> WeeklyRaceOf(const Player& player, int32_t day) {
  auto races = FindRecords(player.prefabs.gameEventPrefabs, &TGameEventPrefab::eventType,
                           schema::TGameEventType::WeeklyChallengeRace);
  // With three races, Monday gives (1 - 1) % 3 = 0 and Thursday (4 - 1) % 3 = 0, so both run the
  // first race.
  return races.empty() ? nullptr : races[size_t(WeekdayOf(day) - 1) % races.size()];
}

int32_t PointsOf(const TWeeklyChallengeDailyProgress& day) {
  int32_t points = 0;
  for (const auto& result : day.bestResults) points += result->points;
  return points;
}

int32_t WeeklyPoints(const Player& player) {
  int32_t points = 0;
  for (const auto& [weekday, day] : player.ledger.weeklyProgress) points += PointsOf(*day);
  return points;
}

schema::TWeeklyChallengeState WeeklyState(Player& player) {
  auto race = WeeklyRaceOf(player, player.today);
  Leaderboards::Place place = WeeklyPlace(player);
  // The week is stored as the day number of its Monday, so adding seven days gives the start of
  // the next Monday.
  int32_t end = TimestampOfDay(player.ledger.week + daysPerWeek);
  return {.isActive = race != nullptr,
          .endChallengeTimestamp = end,
          .startChallengeTimestamp = end,  // of the next one
          .nextDayTimestamp = TimestampOfDay(player.today + 1),
          .activeCarTier = race ? *race->allowedCarTier : schema::CarTier::None,
          .dailyProgress = *player.ledger.weeklyProgress,
          .totalPoints = WeeklyPoints(player),
          .eventId = race ? *race->id : "",
          .leaderBoardPos = int32_t(place.place),
          .leaderBoardSize = int32_t(place.players),
          .dayIndex = WeekdayOf(player.today)};
}

void GetWeeklyChallengeState(Player& player, schema::TGetWeeklyChallengeStateResponse& reply) {
  RenewWeeklyChallenge(player);
  reply.state = WeeklyState(player);
}

TGameEventStartRaceState StartWeeklyRace(Player& player,
                                         const schema::TWeeklyChallengeStartRaceRequest& request) {
  const auto openRace = player.ledger.openRace;
  // Without an open race, RenewWeeklyChallenge cannot take the player for racing and hold back the
  // new week. The race is put back before anything else looks at it.
  player.ledger.openRace.Clear();  // or the old week goes on
  RenewWeeklyChallenge(player);
  player.ledger.openRace = openRace;
  auto race = WeeklyRaceOf(player, player.today);
  // The renewal above stands even when the start is turned down here, for instance because the
  // client still names yesterday's race.
  if (!race || race->id != request.eventId) return TGameEventStartRaceState::event_not_active;
  return OpenEventRace(player, RaceKind::WeeklyChallenge, race->id, *race, request.carId);
}

// Keeps one result for each model, best first. With 90, 70 and 50 stored, 60 from a fourth model
// pushes out the 50, while 95 from the model that had 70 leaves 95, 90 and 50.
void KeepBestResult(const Player& player, TWeeklyChallengeDailyProgress& day, schema::CarBaseId car,
                    int32_t points) {
  auto modelOf = [&](schema::CarBaseId id) { return *player.catalogue.FindCar(id)->carModel; };
  Rows<TWeeklyChallengeBestResult>& results = day.bestResults.Edit();
  auto same = std::ranges::find_if(
      results, [&](const auto& result) { return modelOf(result->carId) == modelOf(car); });
  // A model without a stored result counts as 0, so a result without points is never stored. The
  // old result is erased only once the new one has proved better.
  if (points <= (same == results.end() ? 0 : *(*same)->points)) return;
  if (same != results.end()) results.erase(same);
  AddRow(day.bestResults, {.points = points, .carId = car});
  // The new row stands last and the sort is stable, so on a tie the older result stays ahead and a
  // newcomer equal to the third is the one dropped.
  std::ranges::stable_sort(results, std::greater(), [](const auto& result) { return *result->points; });
  if (results.size() > bestResultsPerDay) results.pop_back();
}

void GrantInstantRewards(Player& player, const TGameEventPrefab& race, TWeeklyChallengeDailyProgress& day,
                         schema::TWeeklyChallengeEndRaceResponse& reply) {
  for (const std::string& id : race.weeklyChallengeInstantRewardIds) {
    auto reward = FindRecord(player.prefabs.weeklyChallengeInstantRewards,
                             &schema::TWeeklyChallengeInstantReward::id, id);
    // The threshold is compared with the day's kept points, not with this race alone. It must come
    // before AddOnce, which would otherwise mark a reward as received before it is earned.
    if (PointsOf(day) < reward->points || !AddOnce(day.instantRewardsReceived.Edit(), id)) continue;
    for (const auto& [item, instead] : Grant(player, reward->rewards).entries) {
      reply.instantRewards.Edit().push_back(item);
      // One row is added for each granted item, so both reply lists run in step.
      AddRow(reply.convertedInstantRewads, {.ids = instead});
    }
  }
}

// A race counts for the day on which it began.
void EndWeeklyRace(Player& player, const schema::TWeeklyChallengeEndRaceRequest& request,
                   schema::TWeeklyChallengeEndRaceResponse& reply) {
  // Read while the race is still open, since the weekday and week it counts for depend on its
  // start.
  int32_t raceDay = DayOf(player.ledger.openRace->startedAt);
  schema::CarBaseId carId =
      CloseRace(player, RaceKind::WeeklyChallenge, request.eventId, *request.tasksResult);
  CarTraits car = TraitsOfOwnCar(player, carId).value();
  const auto found = FindRecord(player.prefabs.gameEventPrefabs, &TGameEventPrefab::id, request.eventId);
  if (!found) throw Refusal("The race has left the configuration");
  const TGameEventPrefab& race = *found;

  int32_t points = 0;
  for (const auto& goal : GoalsOf(player, race)) {
    JudgedGoal judged = JudgeGoal(request.raceGoalResults, *goal, car);
    bool isFeatured = Contains(*race.weeklyChallengeBonusCars, car.model);
    judged.progress.score = *goal->wcPoints;
    // Whole-number division drops fractions: 15 points at 25 percent give 375 / 100 = 3 extra.
    judged.progress.bonusScore = isFeatured ? goal->wcPoints * player.rules.weeklyBonusPercent / 100 : 0;
    // Goals that were missed are still reported with their possible score, but add nothing to the
    // total.
    if (judged.reached) points += judged.progress.score + judged.progress.bonusScore;
    AddRow(reply.raceGoalProgresses, judged.progress);
  }
  reply.instantRewards.Edit();
  reply.convertedInstantRewads.Edit();
  // A race begun in another week than the ledger's earns neither points nor instant rewards.
  if (points > 0 && MondayOf(raceDay) == player.ledger.week) {
    TWeeklyChallengeDailyProgress& day = EntryFor(player.ledger.weeklyProgress, WeekdayOf(raceDay));
    day.instantRewardsReceived.Edit();
    KeepBestResult(player, day, carId, points);
    GrantInstantRewards(player, race, day, reply);
    // The full weekly sum is sent, not the race's points, so it has to follow KeepBestResult.
    player.call.leaderboards.SetScore(WeeklyBoard(player), player.id, WeeklyPoints(player));
  }
  CountForTasks(player, schema::TDailyTaskType::play_weekly_event_race);
  OfferRaceAd(player, race.id);
  // The state is taken before the renewal, so the reply still shows the week in which the race was
  // counted.
  reply.state = WeeklyState(player);
  RenewWeeklyChallenge(player);
}

// Any race of the challenge with the player's first car, without a look at day or tickets.
TGameEventStartRaceState CheatStartWeeklyRace(Player& player,
                                              const schema::TCheatWeeklyChallengeStartRaceRequest& request) {
  auto race = FindRecord(player.prefabs.gameEventPrefabs, &TGameEventPrefab::id, request.eventId);
  bool opened = race && race->eventType == schema::TGameEventType::WeeklyChallengeRace &&
                OpenRace(player, RaceKind::WeeklyChallenge, race->id, race->track,
                         player.Server().cars->at(0)->baseId, 0);
  return opened ? TGameEventStartRaceState::ok : TGameEventStartRaceState::not_available;
}

void MailRankReward(Player& player) {
  // The rank rewards come from the race of the week's Monday, whichever races the other days had.
  auto race = WeeklyRaceOf(player, player.ledger.week);
  if (!race) return;
  auto id = BracketEntry(*race, WeeklyPlace(player), race->weeklyChallengeRankAbsRewardIds,
                         race->weeklyChallengeRankPercentRewardIds);
  if (!id) return;
  auto bracket =
      FindRecord(player.prefabs.weeklyChallengeRankRewards, &schema::TWeeklyChallengeRankRewards::id, *id);
  SendMail(player, {schema::MailType::WeeklyChallengeRewards, bracket->rewards});
}

// Nothing reads the array; it exists so that its initialisers run. Ending a race has the same
// handler for both its methods.
[[maybe_unused]] const bool weeklyChallengeCalls[] = {
    Answer<TRpcMethod::weekly_challenge_state, GetWeeklyChallengeState>(),
    Answer<TRpcMethod::weekly_challenge_start_race, StartWeeklyRace>(),
    AnswerReport<TRpcMethod::weekly_challenge_end_race, EndWeeklyRace>(),
    AnswerDevelopers<TRpcMethod::cheat_weekly_challenge_start_race, CheatStartWeeklyRace>(),
    AnswerDevelopers<TRpcMethod::cheat_weekly_challenge_end_race, EndWeeklyRace>(),
};

}  // namespace

// A race that goes on over Sunday's midnight still counts, so the player's next week begins with its end.
void RenewWeeklyChallenge(Player& player) {
  const schema::OpenRace& race = *player.ledger.openRace;
  const bool isRacing = race.kind == int32_t(RaceKind::WeeklyChallenge) &&
                        player.timestamp - race.startedAt < longestRaceSeconds;
  if (player.ledger.week == MondayOf(player.today) || isRacing) return;
  // The mail must go out before the week changes, because the place is looked up on the board of
  // the ledger's week. After a longer absence only that stored week is rewarded, and the ledger
  // jumps straight to the current Monday.
  MailRankReward(player);
  player.ledger.week = MondayOf(player.today);
  player.ledger.weeklyProgress.Edit().clear();
}

}  // namespace zr
