#include <cmath>

#include "gameserver/calls/events/events.h"
#include "gameserver/calls/progress/mail.h"
#include "gameserver/calls/progress/tasks.h"
#include "gameserver/calls/races/races.h"
#include "gameserver/core/handlers.h"
#include "gameserver/goods/garage.h"
#include "schema/enumerations/common.h"
#include "schema/enumerations/events.h"
#include "schema/types/events_calls.h"
#include "schema/types/global_events.h"
#include "schema/types/leagues_calls.h"
#include "server/rules/rewards/championship_rewards.h"

// Game events and championships. Each definition runs from its start date for `durationHours`, again every
// `repeatPeriodDays`, or without end if it has no duration. Each run has an id and rewards of its own. The race of a
// limited-time event has only the runs that begin while that event runs: the events take turns.

namespace zr {
namespace {

using schema::EventRun;
using schema::TGameEventPrefab;
using schema::TRpcMethod;

constexpr double scorePerSecond = -1000;  // championships rank race times, and higher scores are better

struct ScheduledEvent {
  std::shared_ptr<TGameEventPrefab> prefab;
  std::string id;
  int32_t start = 0, end = 0;  // Unix seconds; both 0 for an endless one
};

// The run that is under way, or else the next one.
std::optional<ScheduledEvent> NextRun(const Player& player, const std::shared_ptr<TGameEventPrefab>& event) {
  using std::chrono::hours, std::chrono::minutes, std::chrono::sys_days, std::chrono::year;
  if (event->durationHours <= 0) return ScheduledEvent{event, event->id};
  sys_days firstDay = year(event->customStartYear) / *event->customStartMonth / *event->customStartDay;
  int32_t start =
      ToUnixTimestamp(firstDay + hours(event->customStartHour) + minutes(event->customStartMinute));
  int32_t length = event->durationHours * 3600, period = event->repeatPeriodDays * secondsPerDay;
  if (event->repeatable && period > 0)
    start += period * (int32_t(std::floor(double(player.timestamp - start - length) / period)) + 1);
  if (start + length <= player.timestamp) return std::nullopt;
  return ScheduledEvent{event, Format("{0}_{1}", event->id, DayOf(start)), start, start + length};
}

std::vector<ScheduledEvent> ScheduleOf(const Player& player) {
  using enum schema::TGameEventType;
  int32_t horizon =
      player.timestamp + player.prefabs.settingsGameplay->upcomingEventsDaysToShow * secondsPerDay;
  std::vector<ScheduledEvent> schedule;
  for (const auto& event : player.prefabs.gameEventPrefabs) {
    if (event->eventType == DailyChallengeRace || event->eventType == WeeklyChallengeRace) continue;
    if (event->eventType == Campaign && !event->initialEvent && !player.HasTaken(event->id)) continue;
    auto run = NextRun(player, event);
    if (!run || run->start > horizon) continue;
    if (event->globalEvent == schema::UniqueEvent::None ||
        IsEventRunningAt(player, event->globalEvent, run->start))
      schedule.push_back(*run);
  }
  return schedule;
}

// The player's progress in an event that is under way, or null.
EventRun* JoinEvent(Player& player, const std::string& id) {
  std::vector<ScheduledEvent> schedule = ScheduleOf(player);
  const ScheduledEvent* event = FindEntry(schedule, &ScheduledEvent::id, id);
  if (!event || event->start > player.timestamp) return nullptr;
  EventRun& run = RowFor(player.ledger.events, &EventRun::id, id);
  run.prefabId = event->prefab->id;
  run.endsAt = event->end;
  return &run;
}

std::shared_ptr<TGameEventPrefab> PrefabOf(const Player& player, const EventRun& run) {
  return FindRecord(player.prefabs.gameEventPrefabs, &TGameEventPrefab::id, run.prefabId);
}

void WriteGoalCounts(const EventRun& run, const schema::TGameEventRaceGoal& goal,
                     schema::TGameEventRaceGoalProgress& progress) {
  progress.id = goal.id;
  progress.rewardLimit = std::max(*goal.rewardLimit, 1);
  progress.rewardReceivedCount = run.rewardsByGoal[*goal.id];
}

template <class Listed>
Listed& ListEvent(const Player& player, const ScheduledEvent& event, schema::Field<Rows<Listed>>& list) {
  auto known = FindRecord(player.ledger.events, &EventRun::id, event.id);
  const EventRun run = known ? *known : EventRun();
  Listed& listed = AddRow(list, {.id = event.id,
                                 .prefab = event.prefab,
                                 .startsAtSeconds = event.start,
                                 .endsAtSeconds = event.end,
                                 .raceGoalProgresses = Rows<schema::TGameEventRaceGoalProgress>(),
                                 .viewed = *run.viewed,
                                 .endless = event.end == 0});
  for (const auto& goal : GoalsOf(player, *event.prefab))
    WriteGoalCounts(run, *goal, AddRow(listed.raceGoalProgresses, {}));
  return listed;
}

void WriteStanding(Player& player, const std::string& eventId, const std::string& prefabId, auto& standing) {
  Leaderboards::Place place = PlaceOn(player, eventId, prefabId, scorePerSecond);
  standing.score = double(player.call.leaderboards.Score(eventId, player.id).value_or(0)) / scorePerSecond;
  standing.place = place.place;
  standing.placePercentage = place.Percent();
}

bool IsRewardWaiting(Player& player, const EventRun& run) {
  return !run.rewardMailId.empty() &&
         FindRecord(MailboxOf(player).Unread({schema::MailType::EventChampReward}), &schema::Mail::id,
                    run.rewardMailId);
}

// A championship that has ended stays listed until the player takes its reward.
template <class Reply>
void ListEvents(Player& player, Reply& reply) {
  reply.activeAndUpcomingEvents.Edit();
  reply.activeAndUpcomingChampionshipEvents.Edit();
  auto& championships = reply.activeAndUpcomingChampionshipEvents;
  for (const ScheduledEvent& event : ScheduleOf(player)) {
    if (event.prefab->championship)
      WriteStanding(player, event.id, event.prefab->id, ListEvent(player, event, championships));
    else
      ListEvent(player, event, reply.activeAndUpcomingEvents);
  }
  for (const auto& run : player.ledger.events) {
    auto event = PrefabOf(player, *run);
    if (!event || !IsRewardWaiting(player, *run)) continue;
    int32_t start = run->endsAt - event->durationHours * 3600;
    auto& listed = ListEvent(player, {event, run->id, start, run->endsAt}, championships);
    listed.viewed = true;  // the reward for the first view is no longer to be had
    WriteStanding(player, run->id, run->prefabId, listed);
  }
}

schema::TMarkEventViewedCode MarkEventViewed(Player& player, const schema::TMarkEventViewedRequest& request,
                                             schema::TMarkEventViewedResponse& reply) {
  using enum schema::TMarkEventViewedCode;
  EventRun* run = JoinEvent(player, request.eventId);
  auto code = !run ? event_not_available : std::exchange(run->viewed.Edit(), true) ? already_viewed : ok;
  if (code == ok) Grant(player, PrefabOf(player, *run)->rewardsOnView);
  ListEvents(player, reply);
  return code;
}

template <class Request, bool isChampionship>
schema::TGameEventStartRaceState StartEventRace(Player& player, const Request& request) {
  EventRun* run = JoinEvent(player, request.eventId);
  if (!run || PrefabOf(player, *run)->championship != isChampionship)
    return schema::TGameEventStartRaceState::event_not_active;
  const TGameEventPrefab& event = *PrefabOf(player, *run);
  return OpenEventRace(player, RaceKind::GameEvent, run->id, event, request.carId);
}

// Each goal that was reached pays, up to its limit. A race that began in time counts even if the event has ended since.
const EventRun& EndRaceOfEvent(Player& player, const auto& request, auto& reply) {
  schema::CarBaseId carId = CloseRace(player, RaceKind::GameEvent, request.eventId, *request.tasksResult);
  auto run = FindRecord(player.ledger.events, &EventRun::id, request.eventId);
  auto event = run ? PrefabOf(player, *run) : nullptr;
  if (!event) throw Refusal("The event is over");
  for (const auto& goal : GoalsOf(player, *event)) {
    JudgedGoal judged = JudgeGoal(request.raceGoalResults, *goal, TraitsOfOwnCar(player, carId).value());
    if (judged.reached && run->rewardsByGoal[*goal->id] < std::max(*goal->rewardLimit, 1)) {
      run->rewardsByGoal.Edit()[goal->id]++;
      if (!event->initialEvent)  // the tutorial's event pays one-time rewards, which the game asks for
        judged.progress.reward = Grant(player, WithCollectorBonus(player, goal->reward)).Received();
      CountForTasks(player, schema::TDailyTaskType::complete_event_goal);
    }
    WriteGoalCounts(*run, *goal, judged.progress);
    AddRow(reply.raceGoalProgresses, judged.progress);
  }
  if (auto booster = FindActiveBooster(player, schema::BoosterType::Vaziruru))
    Grant(player, {Amount(schema::TCashType::Gear, booster->vaziruruForEvent)});
  CountForTasks(player, schema::TDailyTaskType::play_event_race);
  OfferRaceAd(player, run->id);
  return *run;
}

void EndEventRace(Player& player, const schema::TGameEventEndRaceRequest& request,
                  schema::TGameEventEndRaceResponse& reply) {
  EndRaceOfEvent(player, request, reply);
}

void EndChampionshipRace(Player& player, const schema::TChampionshipEventEndRaceRequest& request,
                         schema::TChampionshipEventEndRaceResponse& reply) {
  if (!(request.raceResult > 0 && request.raceResult < longestRaceSeconds))
    throw Refusal("No race takes this time");
  CheckRaceTime(player, *player.ledger.openRace, request.raceResult);
  const EventRun& run = EndRaceOfEvent(player, request, reply);
  if (!PrefabOf(player, run)->championship) throw Refusal("This event is no championship");
  Leaderboards& boards = player.call.leaderboards;
  int64_t score = std::llround(request.raceResult * scorePerSecond);
  boards.SetScore(run.id, player.id, std::max(score, boards.Score(run.id, player.id).value_or(score)));
  WriteStanding(player, run.id, run.prefabId, reply);
  // Once the goals have nothing left to give, the place is what counts, and the game shows its prize in their stead.
  if (std::ranges::all_of(*reply.raceGoalProgresses, [](const auto& goal) {
        return goal->reward.empty() && goal->rewardReceivedCount >= *goal->rewardLimit;
      }))
    reply.raceGoalProgresses.Clear();
}

// Gives the mail's id; empty for a player without a reward.
std::string MailChampionshipReward(Player& player, const EventRun& run, const TGameEventPrefab& event) {
  Leaderboards::Place place = PlaceOn(player, run.id, event.id, scorePerSecond);
  const std::string reward = GetChampionshipReward(event, int(place.place), int(place.Percent()));
  if (place.place == 0 || reward.empty()) return {};
  schema::ChampionshipRewardInfo info{
      .eventPrefabId = event.id, .placePercentage = int32_t(place.Percent()), .place = int32_t(place.place)};
  return SendMail(
      player,
      {.type = schema::MailType::EventChampReward, .items = {reward}, .content = schema::Encode(info)});
}

[[maybe_unused]] const bool gameEventCalls[] = {
    Answer<TRpcMethod::get_events_state, ListEvents<schema::TGetEventsStateResponse>>(),
    Answer<TRpcMethod::game_event_mark_viewed, MarkEventViewed>(),
    Answer<TRpcMethod::game_event_start_race, StartEventRace<schema::TGameEventStartRaceRequest, false>>(),
    Answer<TRpcMethod::championship_event_start_race,
           StartEventRace<schema::TChampionshipEventStartRaceRequest, true>>(),
    AnswerReport<TRpcMethod::game_event_end_race, EndEventRace>(),
    AnswerReport<TRpcMethod::championship_event_end_race, EndChampionshipRace>(),
};

}  // namespace

// A run that has ended is settled, and forgotten once no reward waits. One whose race may still be under way waits
// another day, and one without a standing waits for its race's report, which may come days later.
void RenewGameEvents(Player& player) {
  std::erase_if(player.ledger.events.Edit(), [&](const std::shared_ptr<EventRun>& run) {
    auto event = PrefabOf(player, *run);
    if (!event) return true;
    if (!run->rewardMailId.empty()) return !IsRewardWaiting(player, *run);
    if (event->resetGoalLimitsEveryDay) run->rewardsByGoal.Clear();
    bool isRacing =
        IsRaceOpen(player, RaceKind::GameEvent, run->id) &&
        (!event->championship || player.timestamp - player.ledger.openRace->startedAt < longestRaceSeconds);
    if (run->endsAt == 0 || run->endsAt > player.timestamp || isRacing) return false;
    run->rewardMailId = MailChampionshipReward(player, *run, *event);
    return run->rewardMailId.empty();
  });
}

}  // namespace zr
