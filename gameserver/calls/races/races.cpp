/*
 * Opens, times and closes races, judges their goals and works out places for the handlers of the
 * different kinds of race. OpenRace charges the tickets and writes a record to the ledger;
 * CloseRace demands that record, clears it, and counts the race and its tasks. A check that needs
 * the record, such as CheckRaceTime with a reported time, therefore has to come before CloseRace,
 * and OfferRaceAd after it, since closing wipes the earlier offer. The goal and place functions
 * leave the ledger alone and just answer their caller.
 */
#include "gameserver/calls/races/races.h"

#include <cmath>
#include <limits>

#include "foundation/containers/lists.h"
#include "gameserver/calls/progress/tasks.h"
#include "gameserver/core/handlers.h"
#include "gameserver/goods/garage.h"
#include "gameserver/goods/tickets.h"
#include "schema/enumerations/cars.h"
#include "schema/enumerations/collections.h"
#include "schema/enumerations/common.h"
#include "schema/types/matchmaking.h"
#include "schema/types/sync.h"
#include "server/rules/race_goals.h"

namespace zr {
namespace {

constexpr int64_t highestRaceCounter = 1000;  // no race reaches more of anything that tasks count
constexpr int64_t airTimePerSecond = 100;     // races count it in hundredths, tasks in whole seconds

// Gives the car's rank at its level. A row for the current stars replaces the model's basic row,
// and a level beyond the list takes the last entry: level 12 with ten ranks reads the tenth.
int RankOf(Player& player, schema::CarModel model) {
  const schema::TPlayerModelUpgradeInfo& upgrades = UpgradesOf(player, model);
  std::vector<double> ranks = FindRecord(player.prefabs.carRanks, &schema::TCarRank::carModel, model)->levels;
  for (const auto& row : player.prefabs.carStarRanks)
    if (row->carModel == model && row->numStars == upgrades.stars) ranks = row->levels;
  return ToInt(At(ranks, std::min(*upgrades.level, int(ranks.size())) - 1));
}

// Since the race's start. Both moments are cut to whole seconds, so it may be one more.
double MostSecondsPassed(const Player& player, const schema::OpenRace& race) {
  const int32_t passed = player.timestamp - race.startedAt;
  // A race from 10.0 to 15.9 is stored as 10 and 15. The clock shows 5 seconds where 5.9 went by,
  // so 6 are allowed. Infinity means that no reported time counts as too long.
  return passed < 0 ? std::numeric_limits<double>::infinity() : passed + 1;  // the clock was put back
}

// The answer to a start came when the player had given up waiting. He gets the tickets back, and the run that he drives
// counts as if it had never been replaced. Nothing happens when the start never arrived or was withdrawn before.
void WithdrawStart(Player& player, const schema::TTimeoutOfflineStartRaceRequest& request) {
  schema::OpenRace& race = player.ledger.openRace.Edit();
  const int32_t earlierStart = race.earlierStart;
  // A player who is driving needs an earlier run to go back to; without one the request changes
  // nothing.
  if (race.id != request.raceId || (request.isDriving && earlierStart == 0)) return;
  ChangeTickets(player, race.tickets);
  CountForTasks(player, schema::TDailyTaskType::spend_tickets, -int64_t(race.tickets));
  if (earlierStart == 0) return player.ledger.openRace.Clear();
  // The clock goes back to the run being driven: started at 1000 and again at 1060, it is timed
  // from 1000. With 1060 kept, its true time could be longer than CheckRaceTime allows.
  race.startedAt = earlierStart;
  // Zeroed so that the same request, sent twice, does not pay the tickets back twice.
  race.tickets = race.earlierStart = 0;
}

[[maybe_unused]] const bool startCalls[] = {
    Answer<schema::TRpcMethod::timeout_offline_start_race, WithdrawStart>(),
};

// League races have a record of their own, so one can be open beside another race. Two races that
// share a record replace each other.
schema::Field<std::shared_ptr<schema::OpenRace>>& RaceRecord(Player& player, RaceKind kind) {
  const bool isLeague = kind == RaceKind::League || kind == RaceKind::TutorialLeague;
  return isLeague ? player.ledger.leagueRace : player.ledger.openRace;
}

}  // namespace

bool OpenRace(Player& player, RaceKind kind, const std::string& id, const std::string& track,
              schema::CarBaseId car, int tickets) {
  // Charged first: a player without the tickets keeps the race that he had open.
  if (!Charge(player, {Amount(schema::TCashType::Ticket, tickets)})) return false;
  auto& record = RaceRecord(player, kind);
  // The new value is built from the old record before it replaces it. Starting the open race again
  // under the same kind and id thus keeps its former start for WithdrawStart.
  record = schema::OpenRace{.kind = int32_t(kind),
                            .id = id,
                            .car = car,
                            .startedAt = player.timestamp,
                            .track = track,
                            .tickets = tickets,
                            .earlierStart = IsRaceOpen(player, kind, id) ? *record->startedAt : 0,
                            .device = ToBytes(player.call.device)};
  return true;
}

// Developers' races are simulated faster than the server's clock goes.
void CheckRaceTime(const Player& player, const schema::OpenRace& race, double seconds) {
  if (player.call.services.isForDevelopers) return;
  const auto shortest = FindRecord(player.rules.shortestRaces, &schema::ShortestRace::track, race.track);
  // With a shortest time of 30 and a start 40 seconds ago, times from 30 to 41 pass. A track
  // without a shortest time has just the upper limit.
  if ((shortest && seconds < shortest->seconds) || seconds > MostSecondsPassed(player, race))
    throw Refusal("The race can't have taken this time");
}

bool IsRaceOpen(Player& player, RaceKind kind, const std::string& id) {
  const schema::OpenRace& race = *RaceRecord(player, kind);
  return race.kind == int32_t(kind) && race.id == id;
}

bool TakeReportOnce(Player& player, const std::string& raceId, const std::string& report) {
  constexpr size_t mostRemembered = 8;
  const schema::Bytes hash = ToBytes(Sha256(report));
  std::vector<schema::Bytes>& counted = player.ledger.countedReports.Edit();
  const auto isOpenHere = [&](const schema::OpenRace& race) {
    // Older servers have not noted the device.
    return race.id == raceId && (race.device.empty() || race.device == ToBytes(player.call.device));
  };
  // A report seen before still counts while its race is open here, since a race run again under
  // the same id may end with the very same text. True does not mean that the race is open;
  // CloseRace checks that.
  if (!isOpenHere(*player.ledger.openRace) && !isOpenHere(*player.ledger.leagueRace) &&
      Contains(counted, hash))
    return false;
  counted.push_back(hash);
  if (counted.size() > mostRemembered) counted.erase(counted.begin());
  return true;
}

void CountRace(Player& player) {
  player.Server().completedRaces.Edit()++;
  player.Server().totalCompletedRaces.Edit()++;
  CountForTasks(player, schema::TDailyTaskType::play_n_races);
}

schema::CarBaseId CloseRace(Player& player, RaceKind kind, const std::string& id,
                            const schema::TRaceTasksResult& counters) {
  using enum schema::TDailyTaskType;
  if (!IsRaceOpen(player, kind, id)) throw Refusal("This race was not started");
  auto& record = RaceRecord(player, kind);
  // No time is claimed here, so the longest possible one is tested: a race closed sooner than its
  // track's shortest time is refused.
  CheckRaceTime(player, *record, MostSecondsPassed(player, *record));
  schema::CarBaseId car = record->car;
  record.Clear();
  player.ledger.raceAdReward.Clear();
  CountRace(player);
  // The hundredths left over from earlier races are added, so they are not lost: a rest of 40 and
  // 275 reported make 315, which counts 3 seconds and leaves 15.
  const int64_t airTime =
      player.ledger.airTimeRest +
      std::clamp<int64_t>(counters.spendTimeInAir, 0, highestRaceCounter * airTimePerSecond);
  player.ledger.airTimeRest = int32_t(airTime % airTimePerSecond);
  for (auto [type, count] : {std::pair(spend_time_in_air, airTime / airTimePerSecond),
                             {perform_perfect_drifts, counters.performPerfectDrifts},
                             {perform_takedowns, counters.performTakedowns},
                             {flash_or_triple_nitro_usage, counters.flashOrTripleNitroUsage},
                             {drive_distance, counters.driveDistance}})
    CountForTasks(player, type, std::clamp<int64_t>(count, 0, highestRaceCounter));
  Grant(player, player.rules.raceRewards);
  return car;
}

// Missing rewards mean the usual ad item, or nothing if none is set; an empty list given by the
// caller stays empty. The offer is just noted here, not granted.
void OfferRaceAd(Player& player, const std::string& raceId, std::optional<Items> rewards, bool isTriple) {
  const std::string& usual = player.prefabs.adsRewardsSettings->eventRaceRewardItemId;
  player.ledger.raceAdReward =
      schema::RaceAdReward{.raceId = raceId,
                           .rewards = rewards.value_or(usual.empty() ? Items() : Items{usual}),
                           .isTriple = isTriple};
}

Items WithCollectorBonus(const Player& player, const Items& rewards, bool raisesMaterials) {
  using schema::TCollectionBonusType;
  Items raised;
  for (const std::string& text : rewards) {
    Item item = player.catalogue.ItemOf(text);
    const bool isMaterial = item.Is<schema::ClassMaterial>();
    if (item.count < 1 || !(isMaterial ? raisesMaterials : item.Is<schema::TierBlueprint>())) {
      raised.push_back(text);
      continue;
    }
    // Both enumerations list the grades anew for each class or tier, and the bonuses follow the grades.
    const int bonus = isMaterial ? int(TCollectionBonusType::ExtraBasicMaterials) +
                                       item.value % int(EnumOf<schema::ClassMaterialType>().Members().size())
                                 : int(TCollectionBonusType::ExtraFactoryBlueprints) +
                                       item.value % int(EnumOf<schema::TierBlueprintType>().Members().size());
    // The remainder picks the grade: with five grades to a class, value 7 leaves 2 and gets the
    // bonus two after the first.
    item.count += CollectorBonusOf(player, TCollectionBonusType(bonus));
    raised.push_back(item.Text());
  }
  return raised;
}

std::optional<CarTraits> TraitsOfOwnCar(Player& player, schema::CarBaseId id) {
  const schema::TCarInfo* car = player.catalogue.FindCar(id);
  if (!car || !FindOwnedCar(player, id)) return std::nullopt;
  return CarTraits{car->carModel, car->carRarity, car->carClass, car->carTier, RankOf(player, car->carModel)};
}

schema::TGameEventStartRaceState OpenEventRace(Player& player, RaceKind kind, const std::string& id,
                                               const schema::TGameEventPrefab& event, schema::CarBaseId car) {
  using enum schema::TGameEventStartRaceState;
  std::optional<CarTraits> traits = TraitsOfOwnCar(player, car);
  if (!traits ||
      !IsCarAllowed(InternalCarLimitation::CreateLimitationsFromEventPrefab(event, player.prefabs), *traits))
    return requirement_failed_for_car;
  // OpenRace takes the tickets, so the car has to be checked before this.
  return OpenRace(player, kind, id, event.track, car, event.costInTickets) ? ok : no_tickets;
}

bool JudgeGoal(schema::TRaceGoalType type, double need, double value) {
  if (!std::isfinite(value)) throw Refusal("A goal's value is no number");
  return IsRaceGoalReached(type, need, value);
}

JudgedGoal JudgeGoal(const GoalResults& results, const std::string& goalId, schema::TRaceGoalType type,
                     double need) {
  auto result = FindRecord(results, &schema::TGameEventRaceGoalResult::id, goalId);
  // A goal that the results don't mention is not reached and has progress 0.
  const bool isReached = result && JudgeGoal(type, need, result->progressD);  // may throw: not within braces
  return {{.id = goalId, .reward = Items(), .progressD = result ? *result->progressD : 0}, isReached};
}

JudgedGoal JudgeGoal(const GoalResults& results, const schema::TGameEventRaceGoal& goal,
                     const CarTraits& car) {
  JudgedGoal judged = JudgeGoal(results, goal.id, goal.type, goal.paramD > 0 ? *goal.paramD : *goal.param);
  InternalCarLimitation limitation{.carLimitation = goal.carLimitation,
                                   .allowedCarRarity = goal.allowedCarRarity,
                                   .allowedCarClass = goal.allowedCarClass,
                                   .allowedCarModels = {goal.allowedCarModel}};
  // A goal restricts cars only in these three ways.
  judged.reached &= limitation.IsCarAllowed(car.model) && limitation.IsCarAllowed(car.rarity) &&
                    limitation.IsCarAllowed(car.carClass);
  return judged;
}

Rows<schema::TGameEventRaceGoal> GoalsOf(const Player& player, const schema::TGameEventPrefab& event) {
  Rows<schema::TGameEventRaceGoal> goals;
  // Callers dereference each entry, so each id needs a row among the goals.
  for (const std::string& id : event.raceGoalIds)
    goals.push_back(FindRecord(player.prefabs.gameEventGoals, &schema::TGameEventRaceGoal::id, id));
  return goals;
}

Leaderboards::Place PlaceOn(Player& player, const std::string& board, const std::string& house,
                            double scorePerUnit) {
  Leaderboards::Place place = player.call.leaderboards.PlaceOn(board, player.id);
  const auto rivals = FindRecord(player.rules.houseResults, &schema::HouseResults::board, house);
  if (place.place == 0 || place.players > 1 || !rivals) return place;
  const double score = double(player.call.leaderboards.Score(board, player.id).value());
  // A player alone on the board is ranked against set results. With -1000 per second, rivals at
  // 50, 60 and 70 seconds and a score of -62000, two are better: place 3 of 4. Equal scores leave
  // the player ahead.
  place.place +=
      std::ranges::count_if(*rivals->results, [&](double result) { return result * scorePerUnit > score; });
  place.players += std::ssize(*rivals->results);
  return place;
}

std::optional<std::string> BracketEntry(const schema::TGameEventPrefab& event, Leaderboards::Place place,
                                        const Items& byPlace, const Items& byPercent) {
  if (place.place < 1) return std::nullopt;
  // Places are tried before percents, and both lists of limits have to rise. With limits 1 and 3,
  // place 2 takes the second entry. Limits beyond the last entry are passed over.
  for (size_t i = 0; i < std::min(event.placeAbs.size(), byPlace.size()); i++)
    if (place.place <= event.placeAbs[i]) return byPlace[i];
  for (size_t i = 0; i < std::min(event.placePercent.size(), byPercent.size()); i++)
    if (place.Percent() <= event.placePercent[i]) return byPercent[i];
  return std::nullopt;
}

}  // namespace zr
