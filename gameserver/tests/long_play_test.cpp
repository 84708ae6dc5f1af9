/*
 * Plays thirty days of game time with random calls and checks after each step that rewards are not
 * granted twice and that deadlines lie in the future. Each round first syncs both players, because
 * the moves draw cars, tasks and offers from the profile stored by that sync; then come some moves
 * of the main player, raw nonsense from a second one, and a jump of the clock. Successful claims
 * are remembered for the whole run, so a repeated grant is noticed even weeks later. Two load
 * tests, disabled by default, measure answer times of a separate server process.
 */
#include <set>
#include <thread>

#include "gameserver/tests/server_test.h"
#include "schema/enumerations/common.h"
#include "schema/types/ads_calls.h"
#include "schema/types/campaign.h"
#include "schema/types/campaign_calls.h"
#include "schema/types/cars_calls.h"
#include "schema/types/challenges_calls.h"
#include "schema/types/economy_calls.h"
#include "schema/types/events.h"
#include "schema/types/events_calls.h"
#include "schema/types/global_events.h"
#include "schema/types/global_events_calls.h"
#include "schema/types/leagues_calls.h"
#include "schema/types/lootboxes_calls.h"
#include "schema/types/mail.h"
#include "schema/types/mail_calls.h"
#include "schema/types/matchmaking.h"
#include "schema/types/offers.h"
#include "schema/types/progress_calls.h"
#include "schema/types/seasonal_event.h"
#include "schema/types/seasonal_event_calls.h"
#include "schema/types/seasons.h"
#include "schema/types/seasons_calls.h"
#include "schema/types/shop_calls.h"
#include "schema/types/tasks.h"
#include "schema/types/tasks_calls.h"
#include "testing/server_process.h"

namespace zr {
namespace {

using schema::TRpcMethod;

// Plays every feature at random, mostly as a client would, and watches what must always hold.
class LongPlayTest : public ServerTest {
 protected:
  template <class List>
  auto Any(const List& list) {
    return DrawOne(*list, random);
  }
  int Index(int count) { return random.Range(-1, count + 1); }  // sometimes out of range
  // As part of a claim's key, the day lets the same reward be granted again on the next day but
  // not twice on one.
  std::string Day() const { return std::to_string(DayOf(timestamp)); }
  schema::CarBaseId AnyOwnCar() { return Any(player->half.cars)->baseId; }

  // A missing reply and a reply that reports failure both become nullopt. Callers ignore the
  // result where a refusal is acceptable and take value() where the call has to succeed, which
  // throws otherwise and so fails the test.
  template <TRpcMethod method>
  std::optional<ReplyOf<method>> Attempt(const RequestOf<method>& request = {}) {
    calls++;
    std::optional<ReplyOf<method>> reply = player->Try<method>(request);
    return reply && HasSucceeded(*reply) ? reply : std::nullopt;
  }

  // The server may grant what `key` names only once.
  template <TRpcMethod method>
  void Claim(const std::string& key, const RequestOf<method>& request = {}) {
    // A refusal is fine at any time, as many claims are drawn without regard to whether they are
    // due. Only a second success with the same key is an error, so the key must hold everything
    // that makes a grant distinct, such as the day or the season.
    if (!Attempt<method>(request)) return;
    EXPECT_TRUE(granted[method].insert(key).second) << ToText(method) << " granted " << key << " twice";
  }

  // Gives each named goal a progress of its own, drawn at random.
  Rows<schema::TGameEventRaceGoalResult> AnyResults(const Items& goals) {
    schema::Field<Rows<schema::TGameEventRaceGoalResult>> results;
    for (const std::string& goal : goals) AddRow(results, {.id = goal, .progressD = random.Range(1, 5)});
    return results;
  }

  void PlayCampaign() {
    auto chapter = Any(prefabs.campaignChapters);
    std::string race = Any(chapter->normalRaces);
    double place = random.Range(1, 4);
    // A refused start is acceptable, but once the race has started its end must succeed, hence the
    // value() below. The car is drawn anew for the end and may differ from the one at the start.
    if (Attempt<TRpcMethod::campaign_start_race>({.raceId = race, .carBaseId = AnyOwnCar()})) {
      auto end = Attempt<TRpcMethod::campaign_end_race>({.raceId = race,
                                                         .carBaseId = AnyOwnCar(),
                                                         .oneStarParam = place,
                                                         .twoStarsParam = place,
                                                         .threeStarsParam = place,
                                                         .hiddenParam = 1,
                                                         .tricksParam = 5,
                                                         .additionalGoalParam = 5});
      if (!end.value().firstTimeRewards.empty()) {
        // Recorded by hand and not through Claim, because ending a race may succeed many times
        // while only its first-time rewards are limited to once per race.
        EXPECT_TRUE(granted[TRpcMethod::campaign_end_race].insert(race).second);
      }
    }
    Attempt<TRpcMethod::campaign_autorace>({.raceId = race});
    Attempt<TRpcMethod::claim_race_ad_rewards>({.raceId = race});
    // Both claims share the index without disturbing each other, since `granted` keeps a separate
    // set for each method. The cast below also passes on numbers outside the enumeration, such as
    // -1.
    int index = Index(3);
    Claim<TRpcMethod::claim_campaign_chapter_reward>(
        Format("{0} {1}", chapter->id, index),
        {.chapterId = chapter->id, .rewardIndex = index, .carForUVP = Any(player->half.cars)->carModel});
    Claim<TRpcMethod::claim_campaign_progress_reward>(
        Format("{0} {1}", chapter->id, index),
        {.chapterId = chapter->id, .rewardType = schema::CampaignProgressRewardType(index)});
  }

  void PlayLeague() {
    std::string race = Attempt<TRpcMethod::start_league_race>().value().raceId;
    int place = random.Range(1, 9);
    const schema::TOfflineLeagueEndRaceRequest report{
        .raceId = race, .positionInTeam = place, .winnerTeam = place <= 4};
    // The race id is the key, so a second report of the same race must not succeed as a new one.
    Claim<TRpcMethod::offline_end_race>(race, report);
    // The count is read from the local copy of the profile, so it needs a sync before the repeated
    // report and another after it. Without the first, the race just finished could look like the
    // effect of the repetition.
    player->Sync();
    const int races = player->half.completedRaces;
    Attempt<TRpcMethod::offline_end_race>(report);  // again, because the answer got lost
    player->Sync();
    EXPECT_EQ(player->half.completedRaces, races);
    Attempt<TRpcMethod::restore_lost_trophies>({.withVaziruru = place == 8});
    Claim<TRpcMethod::pick_up_league_daily_reward>(Day());
    // Any milestone of the road may be drawn, whether reached or not; once granted, it must stay
    // refused for the rest of the run.
    int32_t milestone = Any(prefabs.trophyRoad)->trophy;
    Claim<TRpcMethod::get_trophy_road_reward>(std::to_string(milestone), {.trophyRoadMilestone = milestone});
    EXPECT_GT(Attempt<TRpcMethod::league_status>().value().endsAtSeconds, timestamp);
  }

  void PlayChallenges() {
    EXPECT_GT(Attempt<TRpcMethod::daily_challenge_state>().value().state->nextDayTimestamp, timestamp);
    std::string daily = Any(prefabs.dailyChallenge)->gameEventId;
    Attempt<TRpcMethod::daily_challenge_start_race>({.eventId = daily, .carId = AnyOwnCar()});
    Attempt<TRpcMethod::daily_challenge_end_race>({.eventId = daily, .raceGoalResults = AnyResults({daily})});

    // Copied out, because the reply that holds the state lives only until the end of this
    // statement.
    schema::TWeeklyChallengeState week = *Attempt<TRpcMethod::weekly_challenge_state>().value().state;
    // Comparing the earlier of the two times covers both: neither the challenge nor its current
    // day may already be over when the state is handed out.
    EXPECT_GT(std::min(*week.endChallengeTimestamp, *week.nextDayTimestamp), timestamp);
    Attempt<TRpcMethod::weekly_challenge_start_race>({.eventId = week.eventId, .carId = AnyOwnCar()});
    if (auto end = Attempt<TRpcMethod::weekly_challenge_end_race>(
            {.eventId = week.eventId, .raceGoalResults = AnyResults({"weekly_top4", "weekly_top1"})})) {
      // One answer can carry several rewards, so each is entered under its own key of day and
      // name.
      for (const std::string& reward : end->instantRewards)
        EXPECT_TRUE(granted[TRpcMethod::weekly_challenge_end_race].insert(Day() + reward).second);
    }

    auto event = Any(Attempt<TRpcMethod::get_events_state>().value().activeAndUpcomingEvents);
    // An endless event needs no end in the future; any other one must not be listed after it is
    // over.
    EXPECT_TRUE(event->endless || event->endsAtSeconds > timestamp);
    // What may happen only once here is the marking itself: a second success for the same event
    // would count as a repeated grant.
    Claim<TRpcMethod::game_event_mark_viewed>(event->id, {.eventId = event->id});
    Attempt<TRpcMethod::game_event_start_race>({.eventId = event->id, .carId = AnyOwnCar()});
    Attempt<TRpcMethod::game_event_end_race>(
        {.eventId = event->id, .raceGoalResults = AnyResults(event->prefab->raceGoalIds)});
  }

  void OpenMailAndBoxes() {
    Attempt<TRpcMethod::check_daily_login_v2>();
    auto latest = Attempt<TRpcMethod::get_mail>({.maxCount = 3, .daysAgo = 30});
    for (const auto& mail : latest.value().mails) {
      // The server must not hand out mail that has already expired by the test's clock.
      EXPECT_GT(mail->expiresAt, timestamp);
      Claim<TRpcMethod::mark_mail_read>(mail->id, {.mailId = mail->id});
    }
    // One slot goes through starting, speeding up and picking up, so that a box can make the whole
    // way within a single move. The slot may also be out of range.
    int slot = Index(4);
    Attempt<TRpcMethod::start_open_lootbox>({.boxIdx = slot});
    Attempt<TRpcMethod::speed_up_lootbox>({.boxIdx = slot});
    // The seed has to be read before the pickup and identifies the box, as a slot number alone
    // would not tell one box from the next in the same place. Without a box the key is 0.
    auto box = At(*player->half.lootboxInventory->slots, slot);
    Claim<TRpcMethod::pick_up_lootbox>(std::to_string(box ? *box->seed : 0), {.boxIdx = slot});
    Attempt<TRpcMethod::pick_up_lootbox>({.instant = true});
    Attempt<TRpcMethod::open_auxiliary_lootbox>();
  }

  void Shop() {
    Attempt<TRpcMethod::level_up_car>({.carId = AnyOwnCar()});
    Attempt<TRpcMethod::star_up_car>({.carId = AnyOwnCar()});
    // The first draw chooses the price list, with -1 and 0 leading to the gold packs. The second
    // is the count, so zero and negative amounts are tried as well.
    Attempt<TRpcMethod::buy_funds>(
        {.shopItemId = Any(Index(2) > 0 ? prefabs.shopItems : prefabs.goldPacks)->id, .count = Index(2)});
    auto boxes = Any(Attempt<TRpcMethod::get_lootbox_season_slots>().value().lootboxSeasonSlots);
    // This end time is in milliseconds while the test's clock counts seconds, hence the division.
    EXPECT_GT(boxes->endTimeMs / 1000, timestamp);
    Attempt<TRpcMethod::buy_lootbox>({.shopItemId = boxes->lootboxShopItemId});
    Attempt<TRpcMethod::update_daily_items>();
    int index = Index(5);
    // The key stays the same for the whole day, so the update of the daily items just above must
    // not make a bought position available once more.
    Claim<TRpcMethod::buy_daily_item>(Format("{0} {1}", Day(), index), {.itemIdx = index});
    Attempt<TRpcMethod::buy_shop_skin>({.slotIdx = index});
    std::string offer = Any(player->half.offerStatusList)->id;
    Claim<TRpcMethod::add_one_time_reward>(offer, {.rewardId = offer});
    Claim<TRpcMethod::claim_daily_hc_offer_reward>(Day());
  }

  void CollectRewards() {
    std::string task = Any(player->half.dailyTasksState->currentProgresses)->id;
    Claim<TRpcMethod::get_daily_task_reward>(Day() + task, {.id = task});
    auto newUser = Any(prefabs.newUserTasks);
    // Day and task together form the key, so the same task id on two different days counts as two
    // rewards.
    Claim<TRpcMethod::nut_claim_task_reward>(Format("{0} {1}", newUser->day, newUser->taskId),
                                             {.day = newUser->day, .taskId = newUser->taskId});
    Claim<TRpcMethod::claim_first_day_login_rewards>(Day());

    auto season = Attempt<TRpcMethod::get_season_status>().value();
    EXPECT_GT(season.endTime, timestamp);
    auto level = Any(prefabs.seasonPass);
    // With the season in the key, a level can be claimed afresh in the next season but only once
    // in each.
    Claim<TRpcMethod::claim_season_level_reward>(Format("{0} {1}", season.seasonId, level->level),
                                                 {.level = level->level, .reward = level->freeReward[0]});
    auto trial = Any(prefabs.seasonTrialTaskPrefab);
    Claim<TRpcMethod::trial_task_reward>(*season.seasonId + *trial->trialId + *trial->taskId,
                                         {.trialId = trial->trialId, .taskId = trial->taskId});

    constexpr auto winter = schema::GlobalEvent::Christmas2019;
    Attempt<TRpcMethod::ge_update_bingo_rewards>({.event = winter});
    std::string cell = Any(prefabs.globalEventsBingo)->type;
    Claim<TRpcMethod::ge_bingo_reward>(Day() + cell, {.event = winter, .type = cell});
    Claim<TRpcMethod::ge_reward>(Day(), {.id = "winter_daily", .event = winter});
    // Draws may be repeated, so they are merely attempted and not recorded as claims.
    Attempt<TRpcMethod::ge_draw_roulette>({.rouletteId = "winter_wheel", .count = 1, .event = winter});
    Claim<TRpcMethod::halloween_get_daily_reward>(Day());
    Attempt<TRpcMethod::halloween_draw_roulette>();
  }

  // Any call, whose first fields are numbers, texts or flags without regard to its record. The server must never fail
  // at it with an error of its own, which the log watcher would see.
  void SendNonsense() {
    const Items texts = {
        "",           "race_1_1",   "chapter_1", "daily_muscle_1", "weekly_monday", "tutorial_event",
        "supply_box", "street_set", "finishes",  "winter_wheel",   "spooky_gears",  "Week 1",
        "07.01.2027", "1",          "\xff#@%"};
    const std::vector<int32_t> numbers = {0, 1, 2, -1, 10, 250, INT32_MAX, INT32_MIN};
    constexpr char nextField = 0x10, isTrue = 1, integer = 5, text = 8;  // of the compact protocol
    auto method = TRpcMethod(DrawOne(EnumOf<TRpcMethod>().Members(), random).value);
    // Methods without a handler are passed over and do not count as calls. The stranger has to
    // remain usable for the checks of later rounds.
    if (!FindHandler(method) || method == TRpcMethod::forget_me) return;
    std::string body;
    for (int field = 1; field <= 4; field++) {
      // The high half of the byte moves on by one field and the low half is the type. A flag has
      // its value in the type itself, so no bytes follow it.
      char type = DrawOne<char>({isTrue, integer, integer, text, text}, random);
      body += char(nextField | type);
      std::string word = type == text ? DrawOne(texts, random) : "";
      int32_t number = DrawOne(numbers, random);
      // Numbers are zigzag coded so that small negative ones stay short: -1 becomes 1, 2 becomes 4
      // and 250 becomes 500. The length of a text is written as it is.
      uint32_t value = type == text ? uint32_t(word.size()) : uint32_t(number) << 1 ^ uint32_t(number >> 31);
      // Seven bits go into each byte, lowest first, and the top bit says that more follow. 500
      // gives 0xF4 and then 0x03; INT32_MIN takes five bytes.
      for (; type != isTrue && value >= 0x80; value >>= 7) body += char(value | 0x80);
      if (type != isTrue) body += char(value) + word;
    }
    calls++;
    // Goes out on the wire directly, because typed requests could not carry such fields. The zero
    // byte ends the record, and the answer is not examined.
    stranger->wire.Exchange(method, body + '\0');
  }

  void CheckProfile(TestPlayer& of) {
    schema::TSyncResponse sync = of.Do<TRpcMethod::sync>({.configLastPersisted = fingerprint});
    // Both players share this value. It is sent with the next sync, and when a reply brings no
    // config the old one stays.
    if (sync.clientConfig) fingerprint = sync.clientConfig->lastPersisted;
    // Stores the fresh profile in the player and checks that copy, which is also what the
    // following moves draw from.
    const schema::ServerProfile& half = of.half = *sync.profile->serverPart;
    auto noneBelowZero = [](const auto&... tables) {
      // Checks every table given; an empty one passes.
      return (std::ranges::all_of(*tables, [](const auto& entry) { return entry.second >= 0; }) && ...);
    };
    EXPECT_TRUE(noneBelowZero(half.fund->values, half.upgradeModelParts, half.classMaterials, half.tools,
                              half.collectionCards, half.geCash, half.halloweenInfo->cash));
    EXPECT_GE(half.tickets->value, 0);
    EXPECT_GT(half.skinShopSection->nextUpdateTimestamp, timestamp);
    // An end in the past is allowed once the tasks are no longer available.
    EXPECT_TRUE(!half.newUserTasksState->available || half.newUserTasksState->endTimestamp > timestamp);
    for (const auto& offer :
         FindRecords(half.offerStatusList, &schema::TOfferStatus::state, schema::TOfferState::available))
      EXPECT_TRUE(offer->activePeriod == 0 || offer->time + offer->activePeriod > timestamp) << *offer->id;
    std::set<schema::CarBaseId> cars;
    // The insertion fails for a car that is already in the set, so owning the same one twice is
    // noticed.
    for (const auto& car : half.cars) EXPECT_TRUE(cars.insert(car->baseId).second);
  }

  // The fixed seed keeps the drawn choices the same from run to run, which helps to repeat a
  // failure.
  Random random{16};
  std::unique_ptr<TestPlayer> stranger = Join();  // sends the nonsense
  std::map<TRpcMethod, std::set<std::string>> granted;
  int64_t fingerprint = 0;
  int calls = 0;
};

TEST_F(LongPlayTest, ThirtyDaysOfRandomCalls) {
  constexpr int days = 30, roundsPerDay = 6;
  player->Cheat({"mid_game"});
  stranger->Cheat({"mid_game"});
  // Up to 30 * 6 = 180 rounds. The first round with a failure ends the play, since later ones
  // would mostly repeat its consequences.
  for (int round = 0; round < days * roundsPerDay && !HasFailure(); round++) {
    SCOPED_TRACE(ToDateTimeText(FromUnixTimeStampSeconds(timestamp)));
    CheckProfile(*player);
    CheckProfile(*stranger);
    // The campaign is listed twice, which gives it two of the seven chances when five moves are
    // drawn.
    std::vector<std::function<void()>> moves = {[&] { PlayCampaign(); },     [&] { PlayCampaign(); },
                                                [&] { PlayLeague(); },       [&] { PlayChallenges(); },
                                                [&] { OpenMailAndBoxes(); }, [&] { Shop(); },
                                                [&] { CollectRewards(); }};
    for (const auto& move : DrawSome(moves, 5, random)) move();
    for (int i = 0; i < 20; i++) SendNonsense();
    // 86400 / 6 gives four hours, shifted by up to ten minutes either way, so the rounds drift
    // through the day and meet its change at varying distances.
    Pass(std::chrono::seconds(secondsPerDay / roundsPerDay + random.Range(-600, 600)));
  }
  // Nonsense accounts for at most 180 * 20 = 3600 calls, so more than 1400 have to come from the
  // moves. The syncs of CheckProfile are not counted.
  EXPECT_GT(calls, 5000);
  // A method gets its entry only with its first success, so the size is the number of kinds that
  // were really granted.
  EXPECT_GE(granted.size(), 18u) << "The play should reach most kinds of claims";
}

// On request: --gtest_also_run_disabled_tests --gtest_filter=*Soak*
TEST(Soak, DISABLED_FourThousandPlayersLeaveAtOnce) {
  TemporaryFolder folder;
  ServerProcess server(folder.Path(), 0, {"--developer"});
  TestPlayer witness(server.port, folder.Path());
  std::vector<std::unique_ptr<TestPlayer>> crowd;
  for (int i = 0; i < 4000; i++) crowd.push_back(std::make_unique<TestPlayer>(server.port, folder.Path()));
  // Destroys all 4000 players before the clock starts, so the times below show how the server
  // serves the witness after the crowd has gone.
  crowd.clear();
  double longest = 0;
  const auto start = std::chrono::steady_clock::now();
  for (auto end = start; end - start < std::chrono::seconds(20);) {
    // The exchange puts the time after the call into `end` and returns the previous one. The
    // measured spans therefore join without gaps, and the loop stops after 20 seconds.
    const auto before =
        std::exchange(end, (witness.Do<TRpcMethod::get_time>(), std::chrono::steady_clock::now()));
    longest = std::max(longest, std::chrono::duration<double, std::milli>(end - before).count());
  }
  std::printf("Meanwhile the others waited for up to %.0f ms\n", longest);
}

TEST(Soak, DISABLED_FiftyPlayersInTheMiddleOfTheGame) {
  using Clock = std::chrono::steady_clock;
  constexpr int playerCount = 50, rounds = 40;
  TemporaryFolder folder;
  ServerProcess server(folder.Path(), 0, {"--developer"});
  std::vector<std::unique_ptr<TestPlayer>> players;
  for (int i = 0; i < playerCount; i++) {
    players.push_back(std::make_unique<TestPlayer>(server.port, folder.Path()));
    players.back()->Cheat({"mid_game", "Ticket#1000", "Coin#100000"});
  }
  schema::ClientProfile half;
  // Two hundred steps give each save a profile of some size. The threads only read this shared
  // record.
  for (int i = 0; i < 200; i++)
    half.tutorialCompleteSteps.Edit().push_back(Format("Step{0}OfTheTutorial", i));

  std::mutex mutex;
  std::vector<double> milliseconds;
  // Runs on a thread of its own for each player. The list of times is the one thing the threads
  // change in common, so the mutex guards it.
  auto play = [&](TestPlayer& player) {
    auto timed = [&](const auto& call) {
      auto start = Clock::now();
      call();
      std::lock_guard lock(mutex);
      milliseconds.push_back(std::chrono::duration<double, std::milli>(Clock::now() - start).count());
    };
    for (int round = 0; round < rounds; round++) {
      std::string race, mail;
      timed([&] { race = player.Do<TRpcMethod::start_league_race>().raceId; });
      timed([&] {
        player.Do<TRpcMethod::offline_end_race>({.raceId = race, .positionInTeam = 1 + round % 8});
      });
      timed([&] { player.Do<TRpcMethod::league_status>(); });
      timed([&] {
        // Relies on the race just ended having left an unread reward mail. The next call marks it
        // read, so the following round looks for a new one.
        mail =
            player.Do<TRpcMethod::get_unread_mail>({.type = schema::MailType::OnlineRaceReward}).mails[0]->id;
      });
      timed([&] { player.Do<TRpcMethod::mark_mail_read>({.mailId = mail}); });
      timed([&] { player.Do<TRpcMethod::save>({.clientProfile = half}); });
      timed([&] {
        player.Do<TRpcMethod::campaign_start_race>(
            {.raceId = "race_1_1", .carBaseId = schema::CarBaseId::Slugward_V02});
      });
      timed([&] { player.Do<TRpcMethod::campaign_end_race>({.raceId = "race_1_1", .oneStarParam = 6}); });
      timed([&] { player.Do<TRpcMethod::buy_lootbox>({.shopItemId = "materialbox_test"}); });
      timed([&] { player.Do<TRpcMethod::get_season_status>(); });
    }
  };
  // Taken after all players have joined and received their cheats, so the preparation does not
  // lower the rate.
  auto start = Clock::now();
  std::vector<std::thread> threads;
  // std::ref is needed because a thread otherwise copies its arguments, and play has to work on
  // the player itself.
  for (const auto& player : players) threads.emplace_back(play, std::ref(*player));
  for (std::thread& thread : threads) thread.join();
  double seconds = std::chrono::duration<double>(Clock::now() - start).count();

  std::ranges::sort(milliseconds);
  // 50 players * 40 rounds * 10 timed calls make 20000 values, so index 19800 of the sorted list
  // starts the slowest 200.
  std::printf("%.0f calls a second, the slowest hundredth takes %.1f ms or more\n",
              double(milliseconds.size()) / seconds, milliseconds[milliseconds.size() * 99 / 100]);
}

}  // namespace
}  // namespace zr
