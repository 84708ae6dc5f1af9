/*
 * Runs the daily challenge, from opening a race to judging it, paying for it and opening the next
 * step. A request's event id leads through FindDailyRace to the step, the event and the goal, and
 * the checks compare these with the player's daily state in the ledger. That state holds the class
 * of the day and, for each car class, the hardest open step and the hardest one won.
 * RenewDailyChallenge sets up the day's part of it, and wins driven by hand move the steps
 * forward.
 */
#include <algorithm>

#include "gameserver/calls/progress/tasks.h"
#include "gameserver/calls/races/races.h"
#include "gameserver/core/handlers.h"
#include "gameserver/goods/garage.h"
#include "schema/enumerations/challenges.h"
#include "schema/enumerations/common.h"
#include "schema/types/challenges_calls.h"
#include "schema/types/cheats.h"
#include "server/rules/daily_lesson.h"

// The daily challenge: races of one car class a day, in steps of difficulty that each win opens one further.

namespace zr {
namespace {

using schema::CarClass;
using schema::DailyChallengeDifficulty;
using schema::TDailyChallengePrefab;
using schema::TGameEventStartRaceState;
using schema::TRpcMethod;

// Holds references to the player's configuration records, so it must not outlive them.
struct DailyRace {
  const TDailyChallengePrefab& step;
  const schema::TGameEventPrefab& event;
  const schema::TDailyChallengeGoal& goal;
};

std::optional<DailyRace> FindDailyRace(const Player& player, const std::string& eventId) {
  auto step = FindRecord(player.prefabs.dailyChallenge, &TDailyChallengePrefab::gameEventId, eventId);
  if (!step) return std::nullopt;
  // The step and the event share one id, and the event names the goal. Every step needs its event
  // prefab, because event is used unchecked in the next lookup; an unknown goal makes the whole
  // race unknown.
  auto event = FindRecord(player.prefabs.gameEventPrefabs, &schema::TGameEventPrefab::id, eventId);
  auto goal =
      FindRecord(player.prefabs.dailyChallengeGoals, &schema::TDailyChallengeGoal::id, event->dcGoalId);
  return goal ? std::optional(DailyRace{*step, *event, *goal}) : std::nullopt;
}

schema::TDailyChallengeState& DailyState(Player& player) { return player.ledger.dailyChallenge.Edit(); }

// A car record of the class is not enough; the player must also own that car's model.
bool HasCarOfClass(const Player& player, CarClass carClass) {
  return std::ranges::any_of(*player.Server().cars, [&](const auto& car) {
    return car->carClass == carClass && OwnsModel(player, car->carModel);
  });
}

bool IsClassOfToday(Player& player, CarClass carClass) {
  // None stands for a day without a fixed class, on which the steps of every class may be raced.
  return DailyState(player).activeClass == CarClass::None || DailyState(player).activeClass == carClass;
}

// While triple rewards are left, a video adds the race's rewards twice more.
Items GrantDailyRewards(Player& player, const DailyRace& race) {
  const Items rewards = WithCollectorBonus(player, race.goal.rewards, false);
  // Holds only the extra for the video, as the plain rewards are granted below in any case. A
  // reward of 50 is offered as 100 more, which makes 150 in total.
  Items twice;
  for (const std::string& text : rewards) {
    Item item = player.catalogue.ItemOf(text);
    item.count *= 2;
    twice.push_back(item.Text());
  }
  bool isTriple = DailyState(player).tripleRewardsLeft > 0;
  OfferRaceAd(player, race.event.id, isTriple ? std::optional(twice) : std::nullopt, isTriple);
  // Counted here rather than in EndDailyRace, so that an autorace counts as a win as well.
  CountForTasks(player, schema::TDailyTaskType::win_daily_challenge_race);
  return Grant(player, rewards).Received();
}

TGameEventStartRaceState OpenDailyRace(Player& player, const DailyRace& race, schema::CarBaseId carId,
                                       int tickets) {
  using enum TGameEventStartRaceState;
  // The state keeps the hardest open step of each class, so that step and all easier ones pass.
  if (race.step.difficulty > DailyState(player).difficulties[*race.step.carClass])
    return difficulty_not_unlocked;
  std::optional<CarTraits> car = TraitsOfOwnCar(player, carId);
  // The car must match the step even on a day that is open to every class.
  if (!car || car->carClass != race.step.carClass) return requirement_failed_for_car;
  return OpenRace(player, RaceKind::DailyChallenge, race.event.id, race.event.track, carId, tickets)
             ? ok
             : no_tickets;
}

void GetDailyChallengeState(Player& player, schema::TGetDailyChallengeStateResponse& reply) {
  reply.state = player.ledger.dailyChallenge;
}

TGameEventStartRaceState StartDailyRace(Player& player,
                                        const schema::TDailyChallengeStartRaceRequest& request) {
  std::optional<DailyRace> race = FindDailyRace(player, request.eventId);
  if (!race || !IsClassOfToday(player, race->step.carClass))
    return TGameEventStartRaceState::event_not_active;
  return OpenDailyRace(player, *race, request.carId, race->event.costInTickets);
}

// The lesson's race is open whatever the class of the day, and free until the player has won it, also for who has won
// another daily challenge before the lesson began.
TGameEventStartRaceState StartDailyTutorialRace(
    Player& player, const schema::TDailyChallengeStartTutorialRaceRequest& request) {
  std::optional<DailyRace> race = FindDailyRace(player, request.eventId);
  if (!race) return TGameEventStartRaceState::not_available;
  const bool isFree = IsDailyLessonFree(player.Server());
  const TGameEventStartRaceState state =
      OpenDailyRace(player, *race, request.carId, isFree ? 0 : *race->event.costInTickets);
  // EndDailyRace goes by this mark: a win records the lesson as won, and a loss gets no video
  // offer.
  player.ledger.openRace.Edit().isLesson = isFree;
  return state;
}

void EndDailyRace(Player& player, const schema::TDailyChallengeEndRaceRequest& request,
                  schema::TDailyChallengeEndRaceResponse& reply) {
  // Has to be read before CloseRace, which ends the open race that carries the mark.
  const bool isLesson = player.ledger.openRace->isLesson;
  CloseRace(player, RaceKind::DailyChallenge, request.eventId, *request.tasksResult);
  const std::optional<DailyRace> found = FindDailyRace(player, request.eventId);
  if (!found) throw Refusal("The race has left the configuration");
  const DailyRace& race = *found;
  JudgedGoal goal = JudgeGoal(request.raceGoalResults, race.goal.id, race.goal.type, race.goal.paramD);
  // Every finished race counts as played, won or lost. The win has its own task in
  // GrantDailyRewards.
  CountForTasks(player, schema::TDailyTaskType::play_daily_event_race);
  if (goal.reached) {
    CarClass carClass = race.step.carClass;
    // At the hardest step, next is a value that no configured step has, so the loop below finds
    // nothing and opens nothing.
    DailyChallengeDifficulty won = race.step.difficulty, next = DailyChallengeDifficulty(int(won) + 1);
    if (isLesson) player.TakeOnce(wonDailyLesson);
    schema::TDailyChallengeState& state = DailyState(player);
    // The maximum keeps progress from falling: whoever has won step 3 and wins step 1 again can
    // still autorace up to 3.
    state.autoraceEnabledDifficulties.Edit()[carClass] =
        std::max(state.autoraceEnabledDifficulties[carClass], won);
    // The next step opens only if the class really has one. Winning step 1 opens 2, but if 3 is
    // open already, it stays at 3.
    for (const auto& step : player.prefabs.dailyChallenge)
      if (step->carClass == carClass && step->difficulty == next)
        state.difficulties.Edit()[carClass] = std::max(state.difficulties[carClass], next);
    goal.progress.reward = GrantDailyRewards(player, race);
  } else if (isLesson) {
    player.ledger.raceAdReward.Clear();  // it costs nothing, so that its videos would have no limit
  } else {
    // A lost race passes no rewards of its own to the offer.
    OfferRaceAd(player, race.event.id);
  }
  reply.rewards = goal.progress.reward;
  // Read after the branches above, because they decide which video offer stands.
  reply.tripleReward = *player.ledger.raceAdReward->isTriple;
  reply.state = player.ledger.dailyChallenge;
  AddRow(reply.raceGoalProgresses, goal.progress);
}

schema::TDailyChallengeAutoraceResponseCode DailyAutorace(
    Player& player, const schema::TDailyChallengeAutoraceRequest& request,
    schema::TDailyChallengeAutoraceResponse& reply) {
  using enum schema::TDailyChallengeAutoraceResponseCode;
  // Filled in before the checks, so that refusals carry the state too.
  reply.state = player.ledger.dailyChallenge;
  std::optional<DailyRace> race = FindDailyRace(player, request.eventId);
  if (!race) return not_available;
  if (!IsClassOfToday(player, race->step.carClass)) return invalid_race_class;
  const DailyChallengeDifficulty* won =
      DailyState(player).autoraceEnabledDifficulties->Find(race->step.carClass);
  // No entry means that no step of this class was ever won. Otherwise every step up to the hardest
  // win can be skipped, which is stricter than being open: a step just opened must first be won by
  // hand.
  if (!won || race->step.difficulty > *won) return difficulty_not_unlocked;
  // The last check, so that a refused request costs no ticket.
  if (!Charge(player, {Amount(schema::TCashType::AutoraceTicket, race->event.costInAutoTickets)}))
    return no_autorace_tickets;
  reply.rewards = GrantDailyRewards(player, *race);
  return ok;
}

// Any race of the challenge, without a look at day, step, car or tickets.
TGameEventStartRaceState CheatStartDailyRace(Player& player,
                                             const schema::TCheatDailyChallengeStartRaceRequest& request) {
  bool opened = FindDailyRace(player, request.eventId) &&
                OpenRace(player, RaceKind::DailyChallenge, request.eventId, {}, schema::CarBaseId::None, 0);
  return opened ? TGameEventStartRaceState::ok : TGameEventStartRaceState::not_available;
}

// Registers the handlers at program start. The developers' end call shares EndDailyRace with the
// normal one, so it judges and pays in the same way.
[[maybe_unused]] const bool dailyChallengeCalls[] = {
    Answer<TRpcMethod::daily_challenge_state, GetDailyChallengeState>(),
    Answer<TRpcMethod::daily_challenge_start_race, StartDailyRace>(),
    Answer<TRpcMethod::daily_challenge_start_tutorial_race, StartDailyTutorialRace>(),
    AnswerReport<TRpcMethod::daily_challenge_end_race, EndDailyRace>(),
    Answer<TRpcMethod::daily_challenge_autorace, DailyAutorace>(),
    AnswerDevelopers<TRpcMethod::cheat_daily_challenge_start_race, CheatStartDailyRace>(),
    AnswerDevelopers<TRpcMethod::cheat_daily_challenge_end_race, EndDailyRace>(),
};

}  // namespace

// Whoever has no car of the day's class, as in the first days, may race with any.
void RenewDailyChallenge(Player& player) {
  const schema::TDailyChallengeConfig& plan = *player.prefabs.dailyChallengeConfig->at(0);
  // Ordered from Monday, while WeekdayOf counts from 1: a Wednesday is 3 and picks index 2.
  const CarClass classes[] = {plan.mondayClass, plan.tuesdayClass,  plan.wednesdayClass, plan.thursdayClass,
                              plan.fridayClass, plan.saturdayClass, plan.sundayClass};
  schema::TDailyChallengeState& state = DailyState(player);
  const CarClass planned = classes[WeekdayOf(player.today) - 1];
  // Decided once for the day, so a car of the planned class won later that day does not narrow the
  // choice until the next renewal.
  state.activeClass = HasCarOfClass(player, planned) ? planned : CarClass::None;
  state.nextDayTimestamp = TimestampOfDay(player.today + 1);
  // Triple rewards left over from the day before are not carried over.
  state.tripleRewardsLeft = state.maxTripleRewards = *plan.maxTripleRewards;
  // These two calls clear nothing: steps opened or won on earlier days remain.
  state.difficulties.Edit();
  state.autoraceEnabledDifficulties.Edit();
}

}  // namespace zr
