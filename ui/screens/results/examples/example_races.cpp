/*
 * Brings the game to its result screens without anyone driving. A race routine selects a fitting
 * race or car, starts the race, waits until it runs, ends it for the racers one after another and
 * waits for the result to be on top. Two championship routines skip the race and send its start
 * and end straight to the server. Steps that change the profile through the server wait for its
 * answer before the next step relies on them.
 */
#include "ui/screens/results/examples/example_races.h"

#include <algorithm>

#include "foundation/scenes/loading_scene_manager.h"
#include "meta/challenges/daily_challenge_manager.h"
#include "meta/challenges/weekly_challenge_manager.h"
#include "meta/events/game_event_goals.h"
#include "meta/events/game_events_manager.h"
#include "meta/leagues/league_manager.h"
#include "meta/lootboxes/lootbox_status.h"
#include "race/session/definitions/race_list.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/participants/player_context.h"
#include "race/session/scene/race.h"
#include "race/session/scene/race_starter.h"
#include "race/session/scoring/race_score_manager.h"
#include "race/session/scoring/race_stats.h"
#include "schema/types/events.h"
#include "schema/types/events_calls.h"
#include "schema/types/leagues.h"
#include "schema/types/leagues_calls.h"
#include "schema/types/prefabs.h"
#include "server/calls/developer_calls.h"
#include "server/calls/race_calls.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/facade/network_service_manager.h"
#include "server/profile/fleet.h"
#include "server/profile/owned_car.h"
#include "server/profile/profile.h"
#include "server/upward/car_unpacking.h"
#include "testing/event_calendar.h"
#include "ui/framework/screens/screens_by_name.h"
#include "ui/screens/leagues/home/league_screen.h"

namespace zr {

namespace {

// Loading must be over, the game started and the player seated in a car. The last condition also
// holds it back while the player's state is still that of an ended race.
Routine UntilRaceRuns() {
  co_await While([] {
    return LoadingSceneManager::IsLoading() || !RaceEndController::IsGameStarted() || !PlayerContext::Car() ||
           PlayerContext::Player().isRaceEnded;
  });
  co_await Seconds(0.2f);
}

// The player's team arrives first, or last. In a win the last two racers stay on the track.
Routine Finish(ExampleRaces::Outcome outcome) {
  co_await UntilRaceRuns();
  std::vector<ParticipantPtr> order = Race::Instance()->Opponents();
  // Racers who aren't playable must not be ended here, as they would take up places in the order
  // of arrival.
  std::erase_if(order, [](const ParticipantPtr& racer) { return racer->isNotPlayable; });
  // The player goes to the front and the partition is stable, so the player leads the own team.
  // With a mate A and rivals B and C the order is player, A, B, C. A win ends the race for the
  // player and A only; a loss runs C, B, A, player.
  order.insert(order.begin(), PlayerContext::SharedPlayer());
  std::ranges::stable_partition(
      order, [](const ParticipantPtr& racer) { return racer->team == PlayerContext::Player().team; });
  // A win needs at least three racers, or the player would be among the two who are cut off. A
  // loss keeps them all, so the player arrives as the very last.
  if (outcome == ExampleRaces::Outcome::Loss)
    std::ranges::reverse(order);
  else
    order.resize(order.size() - 2);
  // The pause between two racers keeps their arrivals apart, in the order of the list.
  for (const ParticipantPtr& racer : order) {
    RaceEndController::Instance()->CarEndRace(*racer, true);
    co_await Seconds(0.1f);
  }
}

// The challenges ask for another class or tier on every day.
Routine DriveFirstCarThat(std::function<bool(const CarInfo::Data&)> fits) {
  // At least one car of the list has to fit, as the result of the search is dereferenced at once.
  const Profile::CarPtr car =
      *std::ranges::find_if(CarInfo::CarAllList(), [&](const auto& base) { return fits(*base->data); });
  // Only a car that the profile lacks is added. The wait comes before the selection below, which
  // needs the car to be owned.
  if (!Profile::HasCar(car->BaseId())) {
    server::CheatAdd(car->id);
    co_await ExampleRaces::UntilServerAnswered();
    Upward<CarUnpacking>::Get().ClearQueueCars();  // or the next garage would unbox it
  }
  Profile::Instance()->Fleets().CurrentFleet().SelectCurrentCar(car->BaseId());
}

}  // namespace

// The name is taken by value because it must outlive the suspensions. Find is reached only once
// the screen is on top, and a screen that still has a repaint due is not accepted yet.
Routine ExampleRaces::UntilTopScreen(std::string className) {
  while (!ScreensByName::IsTop(className) || ScreensByName::Find(className)->IsRepaint())
    co_await NextFrame();
}

// Looks only from the next frame on, so a call that doesn't count as awaited at once isn't missed.
Routine ExampleRaces::UntilServerAnswered() {
  co_await NextFrame();
  co_await While(NetworkServiceManager::IsAwaitingServer);
}

// Edits the loaded prefabs in place, and nothing here puts them back. Tracks with the goal go to
// slot 1, and the others that were there move to slot 2. So a fitting track in slot 3 gets 1,
// another in slot 1 gets 2, and another in slot 3 stays.
void ExampleRaces::SelectLeagueRace(schema::TRaceGoalType goal) {
  auto& tracks = const_cast<schema::Prefabs&>(RemotePrefabsManager::Prefabs()).tracks.Edit();
  for (const auto& track : tracks) {
    if (LeagueSlotManager::GetRaceEventByTrack(track)->goal.type == goal)
      track->slot = 1;
    else if (*track->slot == 1)
      track->slot = 2;
  }
  // Selected last, when slot 1 holds nothing but tracks with the goal.
  LeagueManager::Instance()->GetLeagueSlotManager().SelectSlot(1);
}

Routine ExampleRaces::RaceLeague(schema::TRaceGoalType goal, Outcome outcome) {
  SelectLeagueRace(goal);
  LeagueScreenV4::GoToMatch(false);
  co_await FinishLeagueRace(outcome);
}

// Which of the two screens to wait for is decided after the finish, from the race that was really
// run.
Routine ExampleRaces::FinishLeagueRace(Outcome outcome) {
  co_await Finish(outcome);
  co_await UntilTopScreen(RaceEndController::IsTeamRace() ? "LeagueTeamResultScreen"
                                                          : "LeagueSoloResultScreen");
}

// The car is settled before the start, because the race is open to one class only.
Routine ExampleRaces::RaceDailyChallenge(Outcome outcome) {
  const DailyRacePtr race = DailyChallengeManager::Instance()->CurrentClassRaces()->Races().front();
  co_await DriveCarOfClass(race->Class());
  DailyChallengeManager::Instance()->StartRace(race);
  co_await Finish(outcome);
  co_await UntilTopScreen("DailyChallengeResultScreen");
}

Routine ExampleRaces::RaceWeeklyChallenge(Outcome outcome) {
  co_await DriveCarOfTier(WeeklyChallengeManager::Instance()->ActiveTier());
  WeeklyChallengeManager::Instance()->StartRace();
  co_await Finish(outcome);
  co_await UntilTopScreen("WeeklyChallengeResultScreen");
}

// Not a coroutine itself: it hands on the routine of the helper. The lambda therefore copies the
// tier, as it runs after this call has returned.
Routine ExampleRaces::DriveCarOfTier(schema::CarTier tier) {
  return DriveFirstCarThat([tier](const CarInfo::Data& car) { return car.tier == tier; });
}

Routine ExampleRaces::DriveCarOfClass(schema::CarClass carClass) {
  return DriveFirstCarThat([carClass](const CarInfo::Data& car) { return car.carClass == carClass; });
}

Routine ExampleRaces::RaceChampionship(Outcome outcome) {
  const GameEventPtr event = GameEventsManager::Instance()->GetChampionshipEvent();
  co_await DriveCarOfClass(event->ClassLimitation());
  GameEventsManager::Instance()->TryToStartRace(event);
  co_await FinishEventRace(outcome);
}

// Each round reports one race with a progress of 1 for every goal, then fetches the events again.
// The loop ends only when the server has counted the tasks down to 0.
Routine ExampleRaces::CollectChampionshipGoals() {
  GameEventsManager& events = *GameEventsManager::Instance();
  co_await DriveCarOfClass(events.GetChampionshipEvent()->ClassLimitation());
  while (events.GetChampionshipEvent()->GetTasksLeftToComplete() > 0) {
    // Fetched anew in each round, since the refresh at the end of the last one may have replaced
    // the event.
    const GameEventPtr event = events.GetChampionshipEvent();
    schema::TChampionshipEventEndRaceRequest win{.eventId = event->Id(), .raceResult = 60};
    for (const ActiveGameEventGoal& goal : event->Goals())
      win.raceGoalResults.Edit().push_back(std::make_shared<schema::TGameEventRaceGoalResult>(
          schema::TGameEventRaceGoalResult{.id = goal.id, .progressD = 1}));
    server::StartChampionshipRace({.eventId = event->Id()});
    server::ChampionshipRaceEnd(win);
    events.GetEventsFromServer();
    co_await UntilServerAnswered();
  }
}

// Sends a result of 55, lower than the 60 that CollectChampionshipGoals reports.
Routine ExampleRaces::WinChampionship() {
  constexpr int daysPerWeek = 7;
  const GameEventPtr event = GameEventsManager::Instance()->GetChampionshipEvent();
  co_await DriveCarOfClass(event->ClassLimitation());
  server::StartChampionshipRace({.eventId = event->Id()});
  server::ChampionshipRaceEnd({.eventId = event->Id(), .raceResult = 55});
  co_await UntilServerAnswered();
  // The result must have been answered before the calendar moves, or it could reach the server in
  // the new week. The sync then brings the profile up to the new date.
  EventCalendar::Current()->MoveTo(daysPerWeek);
  NetworkServiceManager::Instance()->Sync();
  co_await UntilServerAnswered();
}

Routine ExampleRaces::FinishEventRace(Outcome outcome) { return FinishRace(outcome, "ResultScreenV6Event"); }

Routine ExampleRaces::FinishRace(Outcome outcome, std::string resultScreen) {
  co_await Finish(outcome);
  co_await UntilTopScreen(resultScreen);
}

// The statistics are set once the race is over and its result shown, so the scores have to be
// computed again afterwards.
Routine ExampleRaces::RaceForPoints() {
  using enum RaceStatsType;
  constexpr std::pair<RaceStatsType, int> statistics[] = {
      {Coin, 25}, {Bonus, 8}, {AirTrick, 4}, {DestroyCar, 1}, {DriftGreat, 3}};
  co_await RaceChampionship(Outcome::Win);
  for (const auto& [type, value] : statistics)
    RaceStats::SetStatsForCar(PlayerContext::PlayerId(), type, value);
  RaceScoreManager::Instance()->UpdateScores();
  PlayerContext::UsedCars().push_back(Profile::Instance()->GetPlayerSelectedCar()->BaseId());
}

// Adds one box for each empty slot: if one of four is filled, the loop runs for 1, 2 and 3. With
// no slot empty it adds none.
Routine ExampleRaces::FillBoxSlots() {
  for (int slot = LootboxStatus::GetFilledSlotsCount(); slot < LootboxStatus::slotsNumber; slot++)
    server::CheatAdd("small_box_1");
  co_await UntilServerAnswered();
}

}  // namespace zr
