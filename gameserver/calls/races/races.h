#pragma once

#include <optional>
#include <string>

#include "gameserver/core/handlers.h"
#include "gameserver/core/player.h"
#include "gameserver/goods/wallet.h"
#include "gameserver/store/accounts.h"
#include "schema/enumerations/common.h"
#include "schema/types/events.h"
#include "schema/types/leagues.h"
#include "schema/types/tasks.h"
#include "server/rules/car_limitation.h"

// What all kinds of races share. A player has one open race: a start replaces it, and only its end is believed, once. An
// offline league race is open beside it, since their reports may come late.

namespace zr {

namespace schema {
struct TOfflineLeagueEndRaceRequest;
}

enum class RaceKind { Campaign = 1, League, TutorialLeague, GameEvent, DailyChallenge, WeeklyChallenge };

constexpr double longestRaceSeconds = 3600;  // after which nobody is taken to be racing still

// Takes the tickets and opens the race. False when the player lacks them. A race without a track may end at any time.
[[nodiscard]] bool OpenRace(Player& player, RaceKind kind, const std::string& id, const std::string& track,
                            schema::CarBaseId car, int tickets);
bool IsRaceOpen(Player& player, RaceKind kind, const std::string& id);
// For the tasks, and for what opens after a number of races.
void CountRace(Player& player);
// Closes the open race, counts it and gives what every race earns. Returns the car that it was started
// with. Throws a Refusal when another race is open, or none, or when nobody can have driven it yet. The report may come
// as late as it likes.
schema::CarBaseId CloseRace(Player& player, RaceKind kind, const std::string& id,
                            const schema::TRaceTasksResult& counters);

// Throws a Refusal when the race can't have taken this time, either on its track or since its start.
void CheckRaceTime(const Player& player, const schema::OpenRace& race, double seconds);

// False for one that has counted already, unless its race is open again on the same device and has just ended alike.
bool TakeReportOnce(Player& player, const std::string& raceId, const std::string& report);

// For a call that reports the end of a race. When its answer gets lost it comes again, maybe days later from a game that was
// started anew, while another device has gone on racing. It counts once, and is answered as good each time.
template <auto end, class Request, class Reply>
auto TakeReport(Player& player, const Request& request, Reply& reply) {
  const std::string& raceId = [&]() -> const std::string& {
    if constexpr (requires { request.raceId; })
      return request.raceId;
    else
      return request.eventId;
  }();
  if (!TakeReportOnce(player, raceId, schema::Encode(request)))
    return decltype(detail::InvokeAnswer<end>(player, request, reply))();
  return detail::InvokeAnswer<end>(player, request, reply);
}
template <schema::TRpcMethod method, auto end>
bool AnswerReport() {
  using Records = schema::RecordsOf<method>;
  return Answer<method, TakeReport<end, typename Records::Request, typename Records::Response>>();
}

// What a video after this race will add. By default that is the configuration's reward for event races.
void OfferRaceAd(Player& player, const std::string& raceId, std::optional<Items> rewards = {},
                 bool isTriple = false);

// The rewards with what the player's collections add to blueprints and, unless told otherwise, to materials.
Items WithCollectorBonus(const Player& player, const Items& rewards, bool raisesMaterials = true);

// None when the player doesn't have the car.
std::optional<CarTraits> TraitsOfOwnCar(Player& player, schema::CarBaseId car);

// Checks the car against the event's limitations, then opens its race under `id`.
schema::TGameEventStartRaceState OpenEventRace(Player& player, RaceKind kind, const std::string& id,
                                               const schema::TGameEventPrefab& event, schema::CarBaseId car);

// Judges the value that the client reported for a goal. Throws a Refusal for one that isn't finite.
using GoalResults = Rows<schema::TGameEventRaceGoalResult>;
bool JudgeGoal(schema::TRaceGoalType type, double need, double value);
struct JudgedGoal {
  schema::TGameEventRaceGoalProgress progress;  // with the id and the value
  bool reached;
};
JudgedGoal JudgeGoal(const GoalResults& results, const std::string& goalId, schema::TRaceGoalType type,
                     double need);
JudgedGoal JudgeGoal(const GoalResults& results, const schema::TGameEventRaceGoal& goal,
                     const CarTraits& car);
Rows<schema::TGameEventRaceGoal> GoalsOf(const Player& player, const schema::TGameEventPrefab& event);

// The player's place on a board of weekly points or of a championship. Whoever is alone there is ranked among the
// configuration's HouseResults, of which one is worth `scorePerUnit` on the board.
Leaderboards::Place PlaceOn(Player& player, const std::string& board, const std::string& house,
                            double scorePerUnit);

// The entry of a final standing's bracket: from `byPlace` if the event lists the place, else from `byPercent`.
std::optional<std::string> BracketEntry(const schema::TGameEventPrefab& event, Leaderboards::Place place,
                                        const Items& byPlace, const Items& byPercent);

const schema::League& LeagueOf(const Player& player);
std::string LeagueTrackOf(const Player& player,
                          int slot);  // the code name of the race that the slot shows now
// Gives what an offline league race with this result gives.
void BookOnlineLeagueRace(Player& player, const schema::TOfflineLeagueEndRaceRequest& result);

// Counts a finished league race for the bar of the daily reward and for the tasks that ask for league races.
void CountLeagueRace(Player& player, bool isWon, bool isMvp);

// When a season has ended. Who has never raced in the league gets nothing.
void MailLeagueSeasonReward(Player& player);

// For the daily roll-over.
void RenewLeagueDailyReward(Player& player);
void RenewDailyChallenge(Player& player);
void RenewWeeklyChallenge(Player& player);
void RenewGameEvents(Player& player);

// For developers: reaches every goal of the chapter's races, without their rewards.
void CompleteChapter(Player& player, const std::string& chapterId);

}  // namespace zr
