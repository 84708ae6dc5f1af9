/*
 * Plays through many days as two kinds of player and prints a table that shows how fast each gets
 * on. LiveThrough lives one day: it sets the clock, races, claims, opens boxes and spends, and
 * player->half holds the account that the next decision reads. The price of the next level for the
 * campaign's car is set aside, so upgrades of other cars don't delay the campaign. Accounts noted
 * on the way are written to a file for another program. Without JOURNEY_DAYS the test is skipped.
 */
#include <fstream>

#include "foundation/containers/lists.h"
#include "gameserver/tests/server_test.h"
#include "schema/types/achievements.h"
#include "schema/types/achievements_calls.h"
#include "schema/types/ads_calls.h"
#include "schema/types/campaign.h"
#include "schema/types/campaign_calls.h"
#include "schema/types/cars_calls.h"
#include "schema/types/challenges_calls.h"
#include "schema/types/collections.h"
#include "schema/types/collections_calls.h"
#include "schema/types/economy_calls.h"
#include "schema/types/events.h"
#include "schema/types/events_calls.h"
#include "schema/types/leagues_calls.h"
#include "schema/types/lootboxes_calls.h"
#include "schema/types/mail.h"
#include "schema/types/mail_calls.h"
#include "schema/types/matchmaking.h"
#include "schema/types/offers.h"
#include "schema/types/offers_calls.h"
#include "schema/types/progress_calls.h"
#include "schema/types/seasons.h"
#include "schema/types/seasons_calls.h"
#include "schema/types/shop_calls.h"
#include "schema/types/tasks.h"
#include "schema/types/tasks_calls.h"
#include "server/rules/car_limitation.h"
#include "server/rules/upgrade_costs.h"

namespace zr {
namespace {

using schema::CarModel;
using schema::TCashType;
using schema::TRpcMethod;

// The share of races whose goal a player reaches, unless his car is below the recommended rank.
struct GoalsReached {
  // Each value is a share from 0 to 1; 0.97 means 97 races out of 100, which Finish turns into
  // places.
  float firstRaces;  // of the campaign, up to 1.3
  float chapterOne;  // the rest of it
  float campaign;    // the rest of it
  float otherRaces;  // challenges, events and leagues
};

// The name also becomes part of the test's name and of a file's name, so it has to consist of
// letters, digits or underscores.
struct Habits {
  const char* name;
  int sessionsPerDay, racesPerSession;
  // With 3, the days 2, 5, 8 and so on are without play, counted from 0.
  int restsEvery;  // a day without play in so many; 0: none
  bool buysPass;
  GoalsReached goalsReached;
};

// Two players go through the days of the server's clock. They race, take every reward that is due, open their boxes and put
// what they earn into their cars; videos earn nothing here. They reach a race's goal as often as the races are tuned for:
// the diligent player uses nitro and drifts, the casual one only nitro. app/tests/fair_races_test.cpp measures that with the
// accounts that they have by then, which this test leaves in build/journey_Diligent.txt and build/journey_Casual.txt.
//
//   JOURNEY_DAYS=60 build/gameserver_tests --gtest_filter='*Journey.*Diligent'
//   JOURNEY_DAYS=180 build/gameserver_tests --gtest_filter='*Journey.*Casual'
//
// JOURNEY_SEED draws other races and boxes. Without it, the days are always the same.
class Journey : public ServerTest, public testing::WithParamInterface<Habits> {
 protected:
  // A copy of the account's state at the moment Cars built it. A level-up doesn't change it, so
  // code that needs the new level or rank has to ask Cars again.
  struct Drive {  // a car that may enter the race
    schema::CarBaseId id = schema::CarBaseId::None;
    CarModel model = CarModel::None;
    int level = 0, stars = 0, rank = 0;
  };

  // The day counts from 0, which is the day on which the fixture was made.
  void LiveThrough(int day) {
    constexpr auto breakfast = std::chrono::hours(8), betweenSessions = std::chrono::hours(5);
    // The time is set and not added to, so the length of the races on one day doesn't shift the
    // next. It comes before the return for a day of rest, which therefore moves the clock too.
    timestamp = TimestampOfDay(DayOf(_start) + day) + int32_t(std::chrono::seconds(breakfast).count());
    if (_habits.restsEvery > 0 && day % _habits.restsEvery == _habits.restsEvery - 1) return;
    // A session of 12 races takes 12 times 150 seconds, half an hour, so with five hours between
    // them the sessions begin at 8:00, 13:30 and 19:00.
    for (int session = 0; session < _habits.sessionsPerDay; ++session, Pass(betweenSessions)) {
      player->Sync();
      TakeRewards();
      for (int race = 0; race < _habits.racesPerSession; ++race) {
        Race();
        NoteCarsForEvents();
        OpenBoxes();
        PrepareForNextRace();
      }
      // The second round takes what the races of this session completed. Shop comes before
      // SpendRest, so deals and the pass have their turn before spare gears go into other cars and
      // coins.
      TakeRewards();
      Shop();
      SpendRest();
    }
  }

  // The twelve columns have to match the values in PrintPossessions, in number and in order.
  void PrintHeading() const {
    std::printf(
        "\n%s\n| Day | Cars | Best rank | Campaign races | Stars | Trophies | Level | Collector | Gears a day | "
        "Gears left | Coins left | Vehicle boxes |\n|%s\n",
        _habits.name, "---|---|---|---|---|---|---|---|---|---|---|---|");
  }

  // Either goal makes a race won, because a race may be decided by its additional goal and then
  // has no stars. Each race counts once, however often it is repeated.
  size_t CampaignRacesWon() const {
    return size_t(std::ranges::count_if(_campaign->racesProgress, [](const auto& race) {
      return race.second->oneStarGoalReached || race.second->additionalGoalReached;
    }));
  }
  bool HasEndedCampaign() const { return CampaignRacesWon() == prefabs.campaignRacesPrefab.size(); }

  void PrintPossessions(int day) {
    player->Sync();
    int stars = 0;
    // The three flags add up to 0 to 3 stars for a race.
    for (const auto& [id, race] : _campaign->racesProgress)
      stars += race->oneStarGoalReached + race->twoStarsGoalReached + race->threeStarsGoalReached;
    const schema::ServerProfile& half = player->half;
    // Gears a day is the average since the last row: between the rows for day 3 and day 7 the
    // difference is divided by 4. The days passed in must therefore rise, and the first must be
    // above 0.
    std::printf("| %d | %d | %d | %d | %d | %d | %d | %d | %d | %d | %d | %d |\n", day, int(Cars().size()),
                Cars().front().rank, int(CampaignRacesWon()), stars, int(half.league->maxStageTrophies),
                int(half.level), int(half.collectionProgress->collectorData->level),
                int((GearsEarned() - _gearsBefore) / (day - _dayBefore)), int(player->Has(TCashType::Gear)),
                int(player->Has(TCashType::Coin)), _vehicleBoxes);
    // A long run shows its rows as they come, also when the output goes to a file or a pipe.
    std::fflush(stdout);
    _gearsBefore = GearsEarned();
    _dayBefore = day;
  }

  // What the player waits for in the campaign.
  std::string WhatIsMissing() {
    // Stays empty when the car is good enough or everything is at hand. With 300 needed and 120
    // held, the text gets the id followed by #180.
    std::string missing;
    for (const auto& [id, count] : PriceToSave())
      if (const int64_t lack = count - Held(id); lack > 0) missing += Format(" {0}#{1}", id, lack);
    return missing;
  }

  // For the program that measures whether the races are fair.
  void LeaveLineUps() const {
    // The path is relative to the working directory. If there is no build folder in it, the stream
    // doesn't open and nothing is written.
    std::ofstream file(Format("build/journey_{0}.txt", _habits.name));
    for (const auto& [race, lineUp] : _lineUps) file << lineUp << '\n';
  }

 private:
  // A refused call and a reply that reports no success both give nullopt. Many loops here end on
  // that, leaving it to the server to say when something is used up.
  template <TRpcMethod method>
  std::optional<ReplyOf<method>> Try(const RequestOf<method>& request = {}) {
    std::optional<ReplyOf<method>> reply = player->Try<method>(request);
    return reply && HasSucceeded(*reply) ? reply : std::nullopt;
  }

  // For purchases that may cost gears: the difference is added to _gearsSpent, so 5,000 before and
  // 3,800 after add 1,200. A purchase that brings in more gears than it costs adds 0. Gears that
  // are spent without this method are missing from GearsEarned.
  template <TRpcMethod method>
  bool Buy(const RequestOf<method>& request) {
    const int64_t before = player->Has(TCashType::Gear);
    if (!Try<method>(request)) return false;
    _gearsSpent += std::max<int64_t>(before - player->Has(TCashType::Gear), 0);
    return true;
  }

  // --- cars ---

  // One of each model, the best first.
  std::vector<Drive> Cars(const std::function<bool(const schema::TCarInfo&)>& fits = {}) const {
    std::vector<Drive> cars;
    for (const auto& owned : player->half.cars) {
      const schema::TCarInfo& car = *catalogue.FindCar(owned->baseId);
      // Several owned cars may be of one model. The first in the garage stands for all, as level
      // and stars belong to the model.
      if ((fits && !fits(car)) || FindEntry(cars, &Drive::model, *car.carModel)) continue;
      const auto upgrades =
          FindRecord(player->half.modelUpgrades, &schema::TPlayerModelUpgradeInfo::carModel, *car.carModel);
      cars.push_back({owned->baseId, car.carModel, upgrades->level, upgrades->stars});
      // The rank comes last because RankOf looks it up by the model, level and stars just stored.
      cars.back().rank = RankOf(cars.back());
    }
    // Stable, so cars of equal rank keep the garage's order and a run with the same seed makes the
    // same choices.
    std::ranges::stable_sort(cars, std::greater(), &Drive::rank);
    return cars;
  }

  int RankOf(const Drive& car) const {
    // The model's own row holds the ranks without regard to stars. A row for exactly this number
    // of stars replaces it; without one, the first stays.
    std::vector<double> ranks = FindRecord(prefabs.carRanks, &schema::TCarRank::carModel, car.model)->levels;
    for (const auto& row : prefabs.carStarRanks)
      if (row->carModel == car.model && row->numStars == car.stars) ranks = row->levels;
    // Level 1 is the first entry. A level outside the row makes at() throw instead of giving a
    // wrong rank.
    return ToInt(ranks.at(size_t(car.level - 1)));
  }

  bool LevelUp(const Drive& car) { return Buy<TRpcMethod::level_up_car>({.carId = car.id}); }

  // What the car's next level costs; nothing at the highest one.
  std::map<std::string, int64_t> PriceOfLevel(const Drive& car) const {
    // With an empty price LevelUpOther finds nothing lacking and makes the call, so its callers'
    // loops then end on the server's refusal.
    if (car.level == GetMaxCarLevel(prefabs)) return {};
    const schema::TCarInfo& info = *catalogue.FindCar(car.id);
    std::map<std::string, int64_t> price;
    for (const std::string& cost : GetResourcesToLevelUp(prefabs, info.carTier, info.carClass, car.level)) {
      // A cost is text with an id and a count: Coin#5 becomes 5 under the id Coin.
      const Item item = catalogue.ItemOf(cost);
      price[item.id] = item.count;
    }
    return price;
  }

  int64_t Held(const std::string& id) const {
    const schema::ServerProfile& half = player->half;
    // The id alone tells in which part of the account the amount lies. What is neither material,
    // blueprint nor tool is read as a currency.
    const Item item = catalogue.ItemOf(id);
    if (item.Is<schema::ClassMaterial>()) return half.classMaterials[item.As<schema::ClassMaterial>()];
    if (item.Is<schema::TierBlueprint>()) return half.tierBlueprints[item.As<schema::TierBlueprint>()];
    if (item.Is<schema::Tool>()) return half.tools[item.As<schema::Tool>()];
    return player->Has(item.As<TCashType>());
  }

  // The one for the next campaign race, until it is as good as recommended; after the campaign the best one.
  std::optional<Drive> CarToImprove() {
    const auto next = NextCampaignRace();
    if (!next) return Cars().front();
    // There is a first car, because NextCampaignRace passes over chapters for which the player has
    // none.
    const Drive car = CarsOfChapter(next->chapterId).front();
    return car.rank < next->recommendedRank ? std::optional(car) : std::nullopt;
  }

  std::map<std::string, int64_t> PriceToSave() {
    const auto car = CarToImprove();
    return car ? PriceOfLevel(*car) : std::map<std::string, int64_t>();
  }

  // Takes nothing that the car to improve needs.
  bool LevelUpOther(const Drive& car) {
    // An id that isn't being saved for counts as 0 here. If the level costs 300 and 500 are set
    // aside, 800 must be held. The car to improve would need its own price twice, so it is
    // levelled with LevelUp instead.
    auto saved = PriceToSave();
    for (const auto& [id, count] : PriceOfLevel(car))
      if (Held(id) < count + saved[id]) return false;
    return LevelUp(car);
  }

  void PrepareForNextRace() {
    // The car is chosen anew after each level, since its rank has changed. The loop ends when it
    // is good enough for the next race or the server refuses; only then does the best car get what
    // isn't set aside.
    while (const auto car = CarToImprove())
      if (!LevelUp(*car)) break;
    while (LevelUpOther(Cars().front())) continue;
  }

  // Who is rich raises the other cars too, and changes what is left into coins.
  void SpendRest() {
    // Both amounts are gears. Coins are bought above 20,000 + 37,500 = 57,500, so that a pack at
    // that price leaves more than the 20,000 in hand.
    constexpr int64_t riches = 20'000, coinPack = 37'500;
    // For each car stars come before levels. The order is that of the moment the loop began, even
    // if an upgrade changes the ranks.
    for (const Drive& car : Cars()) {
      while (Try<TRpcMethod::star_up_car>({.carId = car.id})) continue;
      while (player->Has(TCashType::Gear) > riches && LevelUpOther(car)) continue;
    }
    while (player->Has(TCashType::Gear) > riches + coinPack &&
           Buy<TRpcMethod::buy_funds>({.shopItemId = "coin_pack_3"}))
      continue;
  }

  // --- racing ---

  // Among the first `goal` in that share of the races, and a place worse for each `ranksPerPlace` that the car lacks. A
  // better car meets faster opponents.
  int Finish(float share, int goal, int ranksAhead = 0) {
    constexpr float ranksPerPlace = 30, places = 7;
    // With share 0.73 and goal 4 the lead is 5.11 - 4 = 1.11. Drawn evenly from 0.5 to 7.5, a
    // value below 5.61 rounds to place 4 or better, which is 5.11 of 7, or 73 in 100. A car that
    // lacks 45 ranks loses 1.5 places, which leaves about 52 in 100; ranks above the recommended
    // one add nothing.
    const float lead = share * places - float(goal) + std::min(float(ranksAhead) / ranksPerPlace, 0.f);
    return std::clamp(RoundToInt(_random.Range(0.5f, places + 0.5f) - lead), 1, 8);
  }

  // In any race but the campaign's.
  int FinishOther(int ranksAhead = 0) {
    return Finish(_habits.goalsReached.otherRaces, goalOfOtherRaces, ranksAhead);
  }

  int FinishCampaignRace(const schema::TCampaignRacePrefab& race, int rank) {
    const GoalsReached& reached = _habits.goalsReached;
    // The first three races are tested by id before the chapter, so the chapter's own share
    // applies to the rest.
    const float share = Contains({"race_1_1", "race_1_2", "race_1_3"}, race.id) ? reached.firstRaces
                        : race.chapterId == "chapter_1"                         ? reached.chapterOne
                                                                                : reached.campaign;
    const bool isMain = race.raceType == schema::TCampaignRaceType::Main;
    // A main race is won by the place in its table, the others by place 4. The share of the habits
    // refers to that place, and the difference is negative when the car is too weak.
    return Finish(share, isMain ? ToInt(race.oneStarGoalParam) : goalOfOtherRaces,
                  rank - race.recommendedRank);
  }

  // Nobody begins a race that his car can't win.
  static bool IsFit(const Drive& car, int recommendedRank) {
    // For a recommended rank of 500 a car of 455 may start and one of 454 may not. By the rule in
    // Finish, 45 missing ranks cost one and a half places.
    constexpr int tolerance = 45;
    return car.rank >= recommendedRank - tolerance;
  }

  // The car for a race, and the account as it is now. The campaign's races count once. The others come again and again, so
  // they count at several ages, which are farther apart from time to time.
  void NoteCar(const std::string& race, const Drive& car) {
    // Each doubling of the races adds two ages: 1 race gives 2, 3 give 4, 7 give 6 and 15 give 8.
    // Notes are thus dense at the start and sparse later, and the file stays small on a long run.
    const int age = race.starts_with("race_") ? 0 : ToInt(2 * std::log2(1 + _races));
    std::string& lineUp = _lineUps[{race, age}];
    // The first account of an age is kept, and later ones aren't even encoded.
    if (!lineUp.empty()) return;
    const std::string account = schema::Encode(player->half);
    // The encoded account may contain line breaks, so the heading line ends with its size in bytes
    // and a reader can take exactly that many.
    lineUp = Format("{0} {1} {2} {3} {4} {5} {6}\n", IsNewcomer() ? "Newcomer" : _habits.name, race, car.id,
                    car.level, car.stars, player->Has(TCashType::LeagueTrophies), account.size()) +
             account;
  }

  // True on the first day and the day after it.
  bool IsNewcomer() const { return DayOf(timestamp) - DayOf(_start) < 2; }

  // The best that the event admits.
  std::optional<Drive> CarFor(const schema::TGameEventPrefab& event) const {
    const auto limits = InternalCarLimitation::CreateLimitationsFromEventPrefab(event, prefabs);
    // Cars come with the best first, so the first one allowed is the best one allowed.
    for (const Drive& car : Cars()) {
      const schema::TCarInfo& info = *catalogue.FindCar(car.id);
      if (IsCarAllowed(limits,
                       CarTraits{info.carModel, info.carRarity, info.carClass, info.carTier, car.rank}))
        return car;
    }
    return std::nullopt;
  }

  // Also for those that aren't on today: one that comes every few weeks meets other players today.
  void NoteCarsForEvents() {
    constexpr int levelThatOpensThem = 4;
    // Nothing is noted until one of the cars has reached level 4.
    if (std::ranges::max(Cars(), {}, &Drive::level).level < levelThatOpensThem) return;
    for (const auto& event : prefabs.gameEventPrefabs) {
      const bool isOfDailyChallenge = !event->dcGoalId.empty();
      // Races of the daily challenge are noted when they are driven. An initial event is for
      // beginners, so it is noted during the first two days and not later.
      if (isOfDailyChallenge || (event->initialEvent && !IsNewcomer())) continue;
      if (const auto car = CarFor(*event)) NoteCar(event->id, *car);
    }
  }

  // Each call draws from the shared generator. Another call, or one less, therefore changes all
  // later places and luck of a run with the same seed.
  schema::TRaceTasksResult WhatHappened() {
    return {.spendTimeInAir = 200,
            .performPerfectDrifts = _random.Range(0, 3),
            .performTakedowns = _random.Range(0, 3),
            .flashOrTripleNitroUsage = _random.Range(0, 4),
            .driveDistance = 2};
  }

  // Belongs between the start and the end of a race, so that 150 seconds go by on the server's
  // clock. The count then decides the next mode in Race and the age in NoteCar, which is why a car
  // is noted before this.
  void PassRace() {
    constexpr auto raceAndMenus = std::chrono::seconds(150);
    Pass(raceAndMenus);
    ++_races;
  }

  // The best comes first, and the list is empty when the player has no car of the chapter's class.
  std::vector<Drive> CarsOfChapter(const std::string& id) const {
    const schema::CarClass needed =
        FindRecord(prefabs.campaignChapters, &schema::TCampaignChapter::id, id)->carClass;
    return Cars([=](const schema::TCarInfo& car) { return car.carClass == needed; });
  }

  // The first that is open and not won; when there is none, the one with the fewest stars.
  std::shared_ptr<const schema::TCampaignRacePrefab> NextCampaignRace() {
    std::shared_ptr<const schema::TCampaignRacePrefab> next;
    // A race must have fewer stars than the best found so far. One with three is therefore not
    // chosen, and among equals the first in the table wins; an open race without stars can't be
    // beaten.
    int fewest = 3;
    for (const auto& race : prefabs.campaignRacesPrefab) {
      const auto state = _campaign->racesProgress[*race->id];
      // Passed over are races without progress or still locked, chapters without a suitable car,
      // and races whose additional goal is reached, as a repeat would win nothing more there.
      if (!state || !state->unlocked || CarsOfChapter(race->chapterId).empty() ||
          state->additionalGoalReached)
        continue;
      const int stars = state->oneStarGoalReached + state->twoStarsGoalReached + state->threeStarsGoalReached;
      if (stars < fewest) {
        next = race;
        fewest = stars;
      }
    }
    return next;
  }

  bool RaceInCampaign() {
    // Each false below comes before a race has begun, so Race can still try another mode without
    // losing time.
    const auto race = NextCampaignRace();
    if (!race) return false;
    const Drive car = CarsOfChapter(race->chapterId).front();
    if (!IsFit(car, race->recommendedRank)) return false;
    if (!Try<TRpcMethod::campaign_start_race>({.raceId = race->id, .carBaseId = car.id})) return false;
    // After the start is accepted and before any reward, so the note shows the account with which
    // the race is driven.
    NoteCar(race->id, car);
    PassRace();
    const int place = FinishCampaignRace(*race, car.rank);
    const bool isLucky = _random.Value() < 0.5f;
    // The same place is sent for all three stars, and the server judges each by its own goal.
    // Tricks and the additional goal get exactly the value asked for, or one that falls short: -1
    // and 0.
    const auto reply = player->Do<TRpcMethod::campaign_end_race>(
        {.raceId = race->id,
         .oneStarParam = place,
         .twoStarsParam = place,
         .threeStarsParam = place,
         .hiddenParam = isLucky,
         .tricksParam = isLucky ? *race->tricksGoalParam : -1,
         .additionalGoalParam = place <= goalOfOtherRaces ? *race->optionalRaceGoalParam : 0,
         .tasksResult = WhatHappened()});
    // NextCampaignRace and the rewards read this copy, so it has to be replaced before either is
    // asked again.
    _campaign = reply.campaignProgress;
    TakeCampaignRewards();  // the next chapter needs the car that this one gives
    return true;
  }

  void RaceInLeague() {
    NoteCar("league_race", Cars().front());
    // The server names the race, and the end call has to give the same id back.
    const std::string id = player->Do<TRpcMethod::start_league_race>().raceId;
    PassRace();
    const int place = FinishOther();
    player->Do<TRpcMethod::offline_end_race>({.raceId = id,
                                              .positionInTeam = place,
                                              .winnerTeam = place <= goalOfOtherRaces,
                                              .mvp = place == 1,
                                              .tasksResult = WhatHappened()});
    // The reward of a league race comes by mail and is taken by marking the mail as read.
    for (const auto& mail :
         player->Do<TRpcMethod::get_unread_mail>({.type = schema::MailType::OnlineRaceReward}).mails)
      Try<TRpcMethod::mark_mail_read>({.mailId = mail->id});
    // A place among the first four is a win for the team and adds 1.
    _leagueWins += place <= goalOfOtherRaces;
  }

  // All goals of a race get the same value, so one place is judged against each of them.
  static Rows<schema::TGameEventRaceGoalResult> Results(const Items& goals, double value) {
    schema::Field<Rows<schema::TGameEventRaceGoalResult>> results;
    for (const std::string& goal : goals) AddRow(results, {.id = goal, .progressD = value});
    return results;
  }

  std::shared_ptr<schema::TDailyChallengeGoal> GoalOf(const schema::TGameEventPrefab& dailyRace) const {
    return FindRecord(prefabs.dailyChallengeGoals, &schema::TDailyChallengeGoal::id, dailyRace.dcGoalId);
  }

  // Of the steps that are open and suit the car, the one whose material the player has least of, or else the hardest.
  bool RaceInDailyChallenge() {
    const auto state = player->Do<TRpcMethod::daily_challenge_state>().state;
    // The best car whose class is admitted settles it. If no step suits that car or the start is
    // refused, the method gives up and doesn't try the next car. While no class is active yet,
    // this is simply the best car.
    for (const Drive& car : Cars()) {
      const schema::CarClass carClass = catalogue.FindCar(car.id)->carClass;
      if (state->activeClass != schema::CarClass::None && state->activeClass != carClass) continue;
      std::shared_ptr<const schema::TGameEventPrefab> event;
      int fewest = INT_MAX;
      for (const auto& step :
           FindRecords(prefabs.dailyChallenge, &schema::TDailyChallengePrefab::carClass, carClass)) {
        const auto race =
            FindRecord(prefabs.gameEventPrefabs, &schema::TGameEventPrefab::id, step->gameEventId);
        // The steps open one after another for each class, and the car must come near enough to
        // the recommended rank.
        if (step->difficulty > state->difficulties[carClass] || !IsFit(car, race->recommendedRank)) continue;
        const Item material = catalogue.ItemOf(GoalOf(*race)->rewards->front());
        const int has = player->half.classMaterials[material.As<schema::ClassMaterial>()];
        // Equal amounts replace the choice, so the later step wins: with 40, 25 and 25 held, the
        // third is taken. INT_MAX lets the first suitable step through.
        if (has > fewest) continue;
        event = race;
        fewest = has;
      }
      if (!event || !Try<TRpcMethod::daily_challenge_start_race>({.eventId = event->id, .carId = car.id}))
        return false;
      NoteCar(event->id, car);
      PassRace();
      const auto goal = GoalOf(*event);
      const int place = FinishOther(car.rank - event->recommendedRank);
      // Lower is better in both cases. A time trial expects a time, so success is sent as 1 and
      // failure as 999; other goals get the place itself.
      const double value =
          goal->type == schema::TRaceGoalType::TimeTrial ? (place <= goalOfOtherRaces ? 1 : 999) : place;
      player->Do<TRpcMethod::daily_challenge_end_race>({.eventId = event->id,
                                                        .raceGoalResults = Results({goal->id}, value),
                                                        .tasksResult = WhatHappened()});
      return true;
    }
    return false;
  }

  bool RaceInWeeklyChallenge() {
    const auto week = Try<TRpcMethod::weekly_challenge_state>()->state;
    const auto cars = Cars([&](const schema::TCarInfo& car) { return car.carTier == week->activeCarTier; });
    // Either reason comes before the clock moves, so Race can go on to the league.
    if (cars.empty() ||
        !Try<TRpcMethod::weekly_challenge_start_race>({.eventId = week->eventId, .carId = cars.front().id}))
      return false;
    const auto event = FindRecord(prefabs.gameEventPrefabs, &schema::TGameEventPrefab::id, week->eventId);
    PassRace();
    player->Do<TRpcMethod::weekly_challenge_end_race>(
        {.eventId = week->eventId,
         .raceGoalResults = Results(event->raceGoalIds, FinishOther()),
         .tasksResult = WhatHappened()});
    return true;
  }

  // One that has a reward left.
  bool RaceInEvent() {
    const auto events = Try<TRpcMethod::get_events_state>().value();
    // The course shared by both kinds of event, with their own start and end calls passed in. It
    // returns false only while nothing has begun; after the start the race counts, even if the end
    // call is refused.
    const auto race = [&](const auto& event, auto start, auto end) {
      // One goal that was rewarded less often than its limit is enough.
      const bool hasReward = std::ranges::any_of(*event.raceGoalProgresses, [](const auto& goal) {
        return goal->rewardReceivedCount < goal->rewardLimit;
      });
      // The lists also hold events that are still to come.
      if (event.startsAtSeconds > timestamp || !hasReward) return false;
      const auto car = CarFor(*event.prefab);
      if (!car || !start(event, *car)) return false;
      PassRace();
      end(event, Results(event.prefab->raceGoalIds, FinishOther()));
      return true;
    };
    // Championships come first, and the method ends after one race of either kind.
    for (const auto& event : events.activeAndUpcomingChampionshipEvents)
      if (race(
              *event,
              [&](const auto& cup, const Drive& car) {
                return bool(
                    Try<TRpcMethod::championship_event_start_race>({.eventId = cup.id, .carId = car.id}));
              },
              [&](const auto& cup, const auto& results) {
                Try<TRpcMethod::championship_event_end_race>({.eventId = cup.id,
                                                              .raceResult = 80,
                                                              .raceGoalResults = results,
                                                              .tasksResult = WhatHappened()});
              }))
        return true;
    for (const auto& event : events.activeAndUpcomingEvents) {
      // Marked before it is known whether the event can be driven, so events without a fitting car
      // count as viewed too.
      Try<TRpcMethod::game_event_mark_viewed>({.eventId = event->id});
      if (race(
              *event,
              [&](const auto& run, const Drive& car) {
                return bool(Try<TRpcMethod::game_event_start_race>({.eventId = run.id, .carId = car.id}));
              },
              [&](const auto& run, const auto& results) {
                Try<TRpcMethod::game_event_end_race>(
                    {.eventId = run.id, .raceGoalResults = results, .tasksResult = WhatHappened()});
              }))
        return true;
    }
    return false;
  }

  // The campaign's first races open the leagues, and the next day the rest. Then the modes take turns.
  void Race() {
    constexpr int racesBeforeLeagues = 5;
    const bool isFirstDay = DayOf(timestamp) == DayOf(_start);
    // Turns 0, 2 and 4 are for the campaign, 1 for the daily challenge, 3 for events or the weekly
    // challenge and 5 for the league. A mode that can't start gives its turn to the league, so
    // exactly one race is driven per call.
    const int turn = _races % 6;
    if (_races < racesBeforeLeagues && RaceInCampaign()) return;
    if (!isFirstDay && turn == 1 && RaceInDailyChallenge()) return;
    if (!isFirstDay && turn == 3 && (RaceInEvent() || RaceInWeeklyChallenge())) return;
    if (turn % 2 == 0 && RaceInCampaign()) return;
    RaceInLeague();
  }

  // --- rewards ---

  void TakeRewards() {
    Try<TRpcMethod::check_daily_login_v2>();
    // Mail that was read may still be in the list for 30 days, and TakeOnce keeps it from being
    // claimed again.
    for (const auto& mail : player->Do<TRpcMethod::get_mail>({.maxCount = 100, .daysAgo = 30}).mails)
      TakeOnce<TRpcMethod::mark_mail_read>(mail->id, {.mailId = mail->id});
    Try<TRpcMethod::claim_first_day_login_rewards>();
    TakeTasks();
    TakeSeasonRewards();
    // The highest number of trophies counts, so a milestone stays due after later losses.
    for (const auto& milestone : prefabs.trophyRoad)
      if (milestone->trophy <= player->half.league->maxStageTrophies)
        TakeOnce<TRpcMethod::get_trophy_road_reward>(Format("{0} trophies", milestone->trophy),
                                                     {.trophyRoadMilestone = milestone->trophy});
    if (player->half.leagueDailyReward->canClaim)
      Try<TRpcMethod::pick_up_league_daily_reward>({.carForUVP = Cars().front().model});
    TakeCampaignRewards();
    TakeOffers();
    Collect();
    // Comes last because the rewards above may have brought boxes.
    OpenBoxes();
  }

  static bool IsDue(const schema::TDailyTaskProgress& task) { return task.completed && !task.rewarded; }

  void TakeTasks() {
    // A copy of the list, since a claim can change the one in the account while the loop runs.
    for (const auto& task :
         Rows<schema::TDailyTaskProgress>(player->half.dailyTasksState->currentProgresses)) {
      if (IsDue(*task)) Try<TRpcMethod::get_daily_task_reward>({.id = task->id});
    }
    const auto beginners = player->half.newUserTasksState;
    if (!beginners->available) return;
    // The table gives the day and the id, and the player's progress for that day tells whether the
    // task is due.
    for (const auto& row : prefabs.newUserTasks)
      for (const auto& task : beginners->dailyTasksProgress[*row->day])
        if (task->id == row->taskId && IsDue(*task))
          Try<TRpcMethod::nut_claim_task_reward>({.day = row->day, .taskId = row->taskId});
    // All steps are tried and the server refuses those that aren't reached or were taken before.
    for (const auto& row : prefabs.newUserTasksRewards)
      Try<TRpcMethod::nut_claim_points_reward>({.points = row->points});
  }

  void TakeSeasonRewards() {
    const auto season = player->half.seasonProgressList->back();
    for (const auto& trial : season->trialProgress)
      for (const auto& task : trial->currentProgresses)
        if (IsDue(*task)) Try<TRpcMethod::trial_task_reward>({.trialId = trial->trialId, .taskId = task->id});
    const bool hasPass = season->status != schema::TSeasonPassStatus::SeasonPassBasic;
    for (const auto& level : prefabs.seasonPass) {
      // Only the season of the table's first row counts, up to the level reached. The loop begins
      // at the first level each time, so a pass bought late still brings the premium rewards of
      // earlier levels.
      if (level->seasonId != prefabs.seasonPass[0]->seasonId || level->level > season->level) continue;
      // Empty until something of this level was claimed, in which case everything on it is still
      // due.
      const auto taken = season->rewardsInfo[*level->level];
      for (const std::string& reward : level->freeReward)
        if (!taken || !taken->claimedFreeRewards->contains(reward))
          Try<TRpcMethod::claim_season_level_reward>({.level = level->level, .reward = reward});
      for (const std::string& reward : level->premiumReward)
        if (hasPass && (!taken || !taken->claimedPremiumRewards->contains(reward)))
          Try<TRpcMethod::claim_season_level_reward>(
              {.level = level->level, .reward = reward, .premium = true});
    }
  }

  void TakeCampaignRewards() {
    using enum schema::CampaignProgressRewardType;
    for (const auto& tier : prefabs.campaignTiers) {
      for (const std::string& chapter : tier->chapterIds) {
        // A chapter without any progress entry is still tried; one that is known to be locked is
        // passed over.
        if (_campaign->chaptersProgress[chapter] && !_campaign->chaptersProgress[chapter]->unlocked) continue;
        for (int i = 0; i < 3; ++i)
          TakeOnce<TRpcMethod::claim_campaign_chapter_reward>(
              Format("{0} {1}", chapter, i), {.chapterId = chapter, .rewardIndex = i}, tier->carTier);
        for (const auto type : {chapter_complete, all_tricks, all_hidden})
          TakeOnce<TRpcMethod::claim_campaign_progress_reward>(Format("{0} {1}", chapter, type),
                                                               {.chapterId = chapter, .rewardType = type});
      }
      for (const auto type : {tier_progress_1, tier_progress_2, tier_progress_3})
        TakeOnce<TRpcMethod::claim_campaign_progress_reward>(Format("{0} {1}", tier->id, type),
                                                             {.tierId = tier->id, .rewardType = type});
    }
  }

  // A reward may hold parts for a car of the player's choice, of any tier or of the given one.
  template <TRpcMethod method>
  void TakeOnce(const std::string& name, RequestOf<method> request,
                schema::CarTier tier = schema::CarTier::None) {
    // The name has to be different for each reward, since it is what _taken remembers. A refused
    // claim isn't remembered and is tried again in the next round.
    if (_taken.contains(name)) return;
    const auto cars = Cars(
        [=](const schema::TCarInfo& car) { return tier == schema::CarTier::None || car.carTier == tier; });
    // The parts go to the best car of the tier. Without such a car the field stays unset and the
    // claim is made all the same.
    if (!cars.empty()) request.carForUVP = cars.front().model;
    if (Try<method>(request)) _taken.insert(name);
  }

  void TakeOffers() {
    for (const auto& offer : FindRecords(player->half.offerStatusList, &schema::TOfferStatus::state,
                                         schema::TOfferState::available))
      Try<TRpcMethod::add_one_time_reward>({.rewardId = offer->id});
    Try<TRpcMethod::claim_daily_hc_offer_reward>();
  }

  void Collect() {
    // A copy, so the checks below compare with the state before this round of claims.
    const schema::TCollectionProgress before = *player->half.collectionProgress;
    for (const auto& car : Cars())
      if (!Contains(*before.claimedCars, car.model))
        Try<TRpcMethod::collections_claim_car_model>({.carModel = car.model});
    for (const auto& car : Rows<schema::TPlayerCar>(player->half.cars))
      if (!Contains(*before.claimedCarSkins, *car->baseId))
        Try<TRpcMethod::collections_claim_car_skin>({.carBaseId = car->baseId});
    // A set without progress counts as level 1 and asks for level 2; one at level 3 asks for 4.
    // Each set rises by at most one level in a round.
    for (const auto& set : prefabs.upgradesCollection)
      Try<TRpcMethod::collections_claim_car_set_level>(
          {.carSetId = set->id, .setLevel = std::max(before.upgradesCollectionProgress[*set->id], 1) + 1});
    for (const auto& achievement : prefabs.achievementsCollection) {
      const auto state =
          FindRecord(before.achievementStates, &schema::AchievementStateItem::id, *achievement->id);
      // Stages count from 0. An unset value means that none was claimed, and after stage 2 the
      // next is 3.
      const int next = state && state->lastClaimedStage.IsSet() ? state->lastClaimedStage + 1 : 0;
      const auto stage = FindRecord(prefabs.achievementStages, &schema::AchievementStage::stageId,
                                    At(*achievement->stages, next));
      if (const int count = CountFor(*achievement); stage && count >= stage->count)
        player->Do<TRpcMethod::collections_claim_achievement_stage>(
            {.achievementId = achievement->id, .stageIndex = next, .count = count});
    }
    // The level is read again for each claim, so several levels can be taken in a row until the
    // server refuses.
    while (Try<TRpcMethod::collections_claim_collector_level>(
        {.newLevel = player->half.collectionProgress->collectorData->level + 1}))
      continue;
  }

  // Only the client counts achievements. Most happen about once in a race, and those of one city or car more rarely.
  int CountFor(const schema::AchievementsTableItem& achievement) const {
    using enum schema::AchievementMechanicType;
    int levels = 0;
    // A car begins at level 1, so levels 5 and 3 make 4 + 2 = 6 upgrades.
    for (const Drive& car : Cars()) levels += car.level - 1;
    switch (*achievement.mechanicType) {
      // With a filter about a fifth of the cars are taken to match: 12 cars count as 2.
      case CARS_COUNT: return int(achievement.filter.empty() ? Cars().size() : Cars().size() / 5);
      case CAR_UPGRADE: return levels;
      case FRIENDS_COUNT: return 0;
      case TROPHY_COUNT: return int(player->half.league->maxStageTrophies);
      case GEARS_COUNT:
      case GLINTGOLD_ON_UPGRADES: return int(_gearsSpent);
      case LEAGUE_WIN_COUNT: return _leagueWins;
      case UPGRADE_SPEED:
      // Gives 1 or 0, as a single car above rank 600 is enough for this kind.
      case UPGRADE_ACCELERATION: return Cars().front().rank > 600;
      // With a filter one race in eight counts, so 40 races give 5.
      default: return achievement.filter.empty() ? _races : _races / 8;
    }
  }

  // --- boxes and the shop ---

  // One box opens at a time.
  void OpenBoxes() {
    // The number is taken once and counted down even when a call is refused, so the loop ends. The
    // index stays 0 because an opened box leaves the list and the next moves up.
    for (size_t boxes = player->half.lootboxInventory->instantBoxes.size(); boxes > 0; --boxes)
      Try<TRpcMethod::open_instant_lootbox>({.boxIdx = 0});
    std::optional<int> next;
    const Rows<schema::LootboxSlot> slots = player->half.lootboxInventory->slots;
    for (int i = 0; i < std::ssize(slots); ++i) {
      const schema::LootboxSlot& box = *slots[static_cast<size_t>(i)];
      // A refusal means that the started box isn't ready. As one opens at a time, nothing else can
      // be started and the method ends.
      if (box.startTime > 0 && !Try<TRpcMethod::pick_up_lootbox>({.boxIdx = i})) return;
      // The last full slot that isn't started wins.
      if (box.startTime == 0 && !box.type.empty()) next = i;
    }
    if (next) player->Do<TRpcMethod::start_open_lootbox>({.boxIdx = *next});
  }

  void Shop() {
    constexpr int64_t forPass = 500, forTokens = 120;
    // Goes through all deals, and those that are too dear or already bought are refused. Buy is
    // used because a deal may cost gears.
    for (int deal = 0; deal < std::ssize(*player->half.dailyItems->generatedItems); ++deal)
      Buy<TRpcMethod::buy_daily_item>({.itemIdx = deal, .carModel = Cars().front().model});
    const auto season = player->half.seasonProgressList->back();
    const bool wantsPass = _habits.buysPass && season->status == schema::TSeasonPassStatus::SeasonPassBasic;
    if (wantsPass) Try<TRpcMethod::buy_funds>({.shopItemId = "season_pass"});
    // A player who wants the pass keeps 500 + 120 = 620 coins and spends what is above; the other
    // keeps 120. The wish was settled before the purchase, so the larger sum stays reserved for
    // this visit even if the pass was just bought.
    while (player->Has(TCashType::Coin) > forTokens + (wantsPass ? forPass : 0))
      if (!Try<TRpcMethod::buy_funds>({.shopItemId = "Tokens_Steel", .count = 10})) break;
    // Boxes are bought from each slot until the server refuses, and the successful purchases are
    // counted for the table.
    for (const auto& slot : player->Do<TRpcMethod::get_lootbox_season_slots>().lootboxSeasonSlots)
      while (Try<TRpcMethod::buy_lootbox>({.shopItemId = slot->lootboxShopItemId})) ++_vehicleBoxes;
  }

  static constexpr int goalOfOtherRaces = 4;  // the place that mostly reaches the first goal

  // With 3,000 in hand and 12,000 spent, 15,000 came in so far. Gears from the start are included,
  // so the table works with differences.
  int64_t GearsEarned() const { return player->Has(TCashType::Gear) + _gearsSpent; }

  const Habits _habits = GetParam();
  // Read while the fixture is made, before LiveThrough sets the clock. The first day and the
  // newcomer's days are measured from it.
  const int32_t _start = timestamp;
  // A seed that isn't a number is read as 0. Without the variable it is 7.
  Random _random{std::getenv("JOURNEY_SEED") ? uint64_t(std::atoi(std::getenv("JOURNEY_SEED"))) : 7};
  int _races = 0, _leagueWins = 0, _vehicleBoxes = 0, _dayBefore = 0;
  int64_t _gearsSpent = 0, _gearsBefore = 0;
  // The base class has made the player by now, so the call can be made here. Afterwards each
  // finished campaign race replaces the progress.
  std::shared_ptr<schema::TCampaignProgress> _campaign =
      player->Do<TRpcMethod::get_campaign_progress>().campaignProgress;
  std::set<std::string> _taken;
  std::map<std::pair<std::string, int>, std::string> _lineUps;  // by race and age
};

TEST_P(Journey, HasSomethingAheadOnEachDay) {
  const char* wanted = std::getenv("JOURNEY_DAYS");
  if (!wanted) GTEST_SKIP() << "JOURNEY_DAYS is not set";
  // Text that isn't a number gives 0 days; then only the headings are printed and the final
  // expectations run on a new account.
  const int days = std::atoi(wanted);
  PrintHeading();
  int lastCampaignDay = 0;
  std::string waits;
  // Counted from 1 for the reader and from 0 for LiveThrough. The run stops after the first day
  // with a failed expectation.
  for (int day = 1; day <= days && !HasFailure(); ++day) {
    const size_t racesBefore = CampaignRacesWon();
    LiveThrough(day - 1);
    if (Contains({1, 3, 7, 14, 30, 60, 120, 180}, day)) PrintPossessions(day);
    // Once the campaign has ended, days without a campaign win no longer say anything about a
    // lack.
    if (lastCampaignDay) continue;
    if (HasEndedCampaign())
      lastCampaignDay = day;
    else if (CampaignRacesWon() == racesBefore)
      waits += Format("\n{0}:{1}", day, WhatIsMissing());
  }
  std::printf("Days on which no campaign race was won, and what the car lacked in the evening:%s\n",
              waits.c_str());
  if (lastCampaignDay) std::printf("The campaign ends on day %d.\n", lastCampaignDay);
  LeaveLineUps();
  const schema::ServerProfile& half = player->half;
  // The journey fails if the player has reached the end of the trophy road or of the collector's
  // levels, because then nothing would be left to look forward to.
  EXPECT_LT(half.league->maxStageTrophies, prefabs.trophyRoad->back()->trophy);
  EXPECT_LT(half.collectionProgress->collectorData->level, prefabs.collectorLevels->back()->level);
}

// The diligent player has 3 times 12 = 36 races a day, no day of rest and the pass. The casual one
// has 6 races and rests every third day, so 60 days hold 40 days of play and 240 races. The names
// returned below are those that the test filter matches.
INSTANTIATE_TEST_SUITE_P(, Journey,
                         testing::Values(Habits{"Diligent", 3, 12, 0, true, {0.97f, 0.71f, 0.8f, 0.73f}},
                                         Habits{"Casual", 1, 6, 3, false, {0.9f, 0.56f, 0.54f, 0.5f}}),
                         [](const auto& habits) { return std::string(habits.param.name); });

}  // namespace
}  // namespace zr
