/*
 * Plays races against a real test server through its calls and checks what each kind of race
 * costs, pays, unlocks and refuses. Most tests follow one path: a start call opens the race and
 * takes tickets, an end call reports the result, and then the reply, the mail or the player's
 * state in `player->half` is compared with the configuration in `prefabs`. Time is moved by hand
 * with Pass and PassDays, so days, seasons and late reports take no real waiting. The steps of a
 * test build on each other: tickets, stars, open races and the date carry over from line to line,
 * so moving one step changes the numbers expected after it.
 */
#include "gameserver/calls/races/races.h"
#include "foundation/containers/lists.h"
#include "foundation/text/text.h"
#include "gameserver/tests/server_test.h"
#include "schema/enumerations/cars.h"
#include "schema/enumerations/common.h"
#include "schema/types/ads_calls.h"
#include "schema/types/analytics.h"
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
#include "schema/types/progress_calls.h"
#include "schema/types/tasks.h"
#include "server/rules/car_limitation.h"
#include "server/rules/currencies.h"
#include "server/rules/rewards/championship_rewards.h"

namespace zr {
namespace {

using schema::CampaignProgressRewardType;
using schema::CarBaseId;
using schema::MailType;
using schema::TCashType;
using schema::TRpcMethod;

// A new player can race this car without being given it first. It is of the Muscle class, so it
// fits the first chapter and the muscle steps of the daily challenge.
constexpr CarBaseId firstCar = CarBaseId::Slugward_V02;

// The helpers play a whole race in one call. They rely on the fixture's default server accepting a
// report right after the start; a test that sets isForDevelopers to false has to let time pass
// between the two.
class RacesTest : public ServerTest {
 protected:
  // One place answers for all three star goals, so the number alone decides the stars: on race_1_1
  // a 1 reaches all three, a 2 reaches two, and a 0 counts as no finish and reaches none.
  static schema::TCampaignRaceResultRequest Finish(const std::string& race, double place) {
    return {.raceId = race,
            .oneStarParam = place,
            .twoStarsParam = place,
            .threeStarsParam = place,
            .tricksParam = -1};
  }
  // Each call is a start of its own and costs what a start costs, even when the place earns
  // nothing. The start must succeed, so use it only when the race is unlocked, tickets are left
  // and the day's rewards aren't used up.
  schema::TCampaignRaceResultResponse RaceCampaign(const std::string& race, double place,
                                                   CarBaseId car = firstCar) {
    player->Do<TRpcMethod::campaign_start_race>({.raceId = race, .carBaseId = car});
    return player->Do<TRpcMethod::campaign_end_race>(Finish(race, place));
  }

  schema::TOfflineLeagueEndRaceRequest RaceLeague(int place) {
    // The server makes up the id of a league race at its start, and the report must carry that id.
    // First place is reported as a win and as the best player at once, which the tests' 30
    // trophies and "mvp" boxes depend on; any other place is reported as a defeat.
    schema::TOfflineLeagueEndRaceRequest result{.raceId = player->Do<TRpcMethod::start_league_race>().raceId,
                                                .positionInTeam = place,
                                                .winnerTeam = place == 1,
                                                .mvp = place == 1};
    player->Do<TRpcMethod::offline_end_race>(result);
    // Tests read `player->half` right after this helper, so the changes that the race made must
    // have arrived by then.
    player->Sync();
    return result;
  }

  // The same value for each of the goals.
  static Rows<schema::TGameEventRaceGoalResult> Results(const Items& goals, double value) {
    schema::Field<Rows<schema::TGameEventRaceGoalResult>> results;
    for (const std::string& goal : goals) AddRow(results, {.id = goal, .progressD = value});
    return results;
  }

  // Mail whose attachment was taken with mark_mail_read no longer shows up here, so the index of a
  // letter may shift between two calls. Ask again instead of keeping an index.
  Rows<schema::Mail> Unread(MailType type) {
    return player->Do<TRpcMethod::get_unread_mail>({.type = type}).mails;
  }
};

TEST_F(RacesTest, ACarFromAnywhereOpensTheChapterOfItsClass) {
  // Swaps the condition that opens the second chapter: it no longer asks for the first one to be
  // complete, but for a car of the Racing class.
  StartChanged("campaign.json", R"("ChapterComplete", "unlockEntityId": "chapter_1")",
               R"("CarClassObtained", "unlockClass": "Racing")");
  // The server was started anew with the changed configuration, so the test goes on with a player
  // that joins this one.
  player = Join();
  player->Do<TRpcMethod::cheat_complete_chapter_races>({.chapterId = "chapter_1"});
  // The chapter's reward brings the racing car. Completing the races doesn't open chapter_2 under
  // the changed condition, so the single push expected below must come from the car.
  player->Do<TRpcMethod::claim_campaign_progress_reward>({.chapterId = "chapter_1"});
  const auto pushes = player->Pushes<schema::TEventType::campaign_chapter_unlocked>();
  ASSERT_EQ(pushes.size(), 1u);
  EXPECT_EQ(pushes[0].unlocks[0]->elementId, "chapter_2");
  EXPECT_TRUE(pushes[0].campaignProgress->racesProgress["race_2_1"]->unlocked);
}

TEST_F(RacesTest, ACampaignRacePaysOnceAndThenAFewTimesADay) {
  // Nothing has been started yet, so there is no race to close.
  player->Refused<TRpcMethod::campaign_end_race>(Finish("race_1_1", 1), "race_locked");
  player->Refused<TRpcMethod::campaign_start_race>({.raceId = "race_1_2", .carBaseId = firstCar},
                                                   "race_locked");
  player->Refused<TRpcMethod::campaign_start_race>(
      {.raceId = "race_1_1", .carBaseId = CarBaseId::Brawnstreak_V01}, "wrong_car_class");
  player->Refused<TRpcMethod::campaign_autorace>({.raceId = "race_1_1"}, "not_available");
  // A lost race still costs its ticket. With the start below that makes two, which is why 8 of the
  // 10 tickets are left there.
  EXPECT_FALSE(RaceCampaign("race_1_1", 0).oneStarReached);

  player->Do<TRpcMethod::campaign_start_race>({.raceId = "race_1_1", .carBaseId = firstCar});
  EXPECT_EQ(player->Tickets(), 8);
  // A refused report must leave the race open, since the next line ends the same race without
  // starting it again.
  player->Refused<TRpcMethod::campaign_end_race>(Finish("race_1_1", NAN), "failed");
  auto won = player->Do<TRpcMethod::campaign_end_race>(Finish("race_1_1", 2));
  EXPECT_TRUE(won.twoStarsReached && !won.threeStarsReached);
  // Second place reaches two stars in one run, and yet only the reward of the first star is paid.
  EXPECT_EQ(won.firstTimeRewards, *prefabs.campaignRacesPrefab[0]->oneStarGoalRewards);
  ASSERT_EQ(won.campaignProgress->unlocks.size(), 1u);
  EXPECT_EQ(won.campaignProgress->unlocks[0]->elementId, "race_1_2");
  // The report names another place than the one that counted, so it isn't taken for a repeat of
  // it. It meets a closed race and is refused, while the same report sent again would be answered
  // as good.
  player->Refused<TRpcMethod::campaign_end_race>(Finish("race_1_1", 1), "race_locked");

  // The offer of a video belongs to the race just finished: another race's id is refused, and the
  // right one pays once.
  player->Refused<TRpcMethod::claim_race_ad_rewards>({.raceId = "race_1_2"}, "incorrect_race_id");
  player->Do<TRpcMethod::claim_race_ad_rewards>({.raceId = "race_1_1"});
  player->Refused<TRpcMethod::claim_race_ad_rewards>({.raceId = "race_1_1"}, "reward_already_claimed");

  // Third place is worse than the second place before. The replay pays its own rewards in place of
  // the first-time ones, and the star that was won earlier stays.
  auto replay = RaceCampaign("race_1_1", 3);
  EXPECT_TRUE(replay.firstTimeRewards.empty() && !replay.replayRewards.empty());
  EXPECT_TRUE(replay.campaignProgress->racesProgress["race_1_1"]->twoStarsGoalReached);
  // The replay above and these four automatic races use up what the race pays in one day, so that
  // even a start is refused afterwards.
  for (int i = 0; i < 4; i++) player->Do<TRpcMethod::campaign_autorace>({.raceId = "race_1_1"});
  player->Refused<TRpcMethod::campaign_start_race>({.raceId = "race_1_1", .carBaseId = firstCar},
                                                   "all_rewards_received");
  // The new day brings back the paid repeats, but the automatic races have tickets of their own.
  // Four were used before, the fifth still works and the sixth finds none, so the reason for the
  // refusal changes.
  PassDays(1);
  player->Do<TRpcMethod::campaign_autorace>({.raceId = "race_1_1"});
  player->Refused<TRpcMethod::campaign_autorace>({.raceId = "race_1_1"}, "no_autorace_tickets");

  // A negative amount takes away. The day that passed had filled the tickets up again, so ten have
  // to go before a start fails; ten minutes later there is enough for one race.
  player->Cheat({"Ticket#-10"});
  player->Refused<TRpcMethod::campaign_start_race>({.raceId = "race_1_2", .carBaseId = firstCar},
                                                   "no_tickets");
  Pass(std::chrono::minutes(10));
  player->Do<TRpcMethod::campaign_start_race>({.raceId = "race_1_2", .carBaseId = firstCar});
}

// In an hour, a new player either comes through two chapters, or tries whatever else is open after the first one and
// begins the second. Each day is somebody's first, and all of the events' turns fall on one of every third day.
TEST_F(RacesTest, NoRouteComesMoreThanTwiceInAFirstHour) {
  using RacesByRoute = std::map<std::string, Items>;
  // Gathers every route that has more than two races, with the date on the test's clock and the
  // races' names, since a failure may come from any day of the year. Two races on a route pass,
  // three fail.
  const auto expectVariety = [this](const RacesByRoute& routes) {
    for (const auto& [route, races] : routes)
      EXPECT_LE(races.size(), 2u) << ToDateText(FromUnixTimeStampSeconds(timestamp)) << ' ' << route << ": "
                                  << zr::Join(races, ", ");
  };
  // Before the campaign stands the tutorial.
  RacesByRoute twoChapters, open{{"NY_School", {"intro race"}}, {"NY_Sprint", {"first league race"}}};
  for (const auto& race : prefabs.campaignRacesPrefab) {
    // race_2_1 is added because the player in question begins the second chapter. The other list
    // takes the whole first tier instead and is checked by itself, since the two ways to spend the
    // hour exclude each other.
    if (race->chapterId == "chapter_1" || race->id == "race_2_1") open[race->track].push_back(race->id);
    if (race->tierId == "tier_1") twoChapters[race->track].push_back(race->id);
  }
  expectVariety(twoChapters);
  // The leagues' first mode is always open, on one of its tracks.
  for (const auto& league : FindRecords(prefabs.tracks, &schema::Track::slot, 1)) {
    const std::string& id = *league->id;
    // The route is the id without this ending, so that X_race_cup_MP is filed under X. Without the
    // check, an id of another form would be filed whole under a route of its own and never add to
    // a real one.
    ASSERT_TRUE(id.ends_with("_race_cup_MP")) << id;
    open[id.substr(0, id.find("_race_cup_MP"))].push_back(id);
  }

  // The first car, the truck from the lesson's vehicle box, and the racing car that the first chapter brings.
  const std::vector firstClasses{schema::CarClass::Muscle, schema::CarClass::Truck, schema::CarClass::Racing};
  // The first step of each class's daily challenge, and the one that a win in it opens.
  for (const auto& step : prefabs.dailyChallenge) {
    const std::string& id = *step->gameEventId;
    // Steps from the third on are left out, as they open only after more wins than are counted
    // here. The same goes for classes of which the player has no car yet.
    if (Contains(firstClasses, *step->carClass) && (id.ends_with("_1") || id.ends_with("_2")))
      open[FindRecord(prefabs.gameEventPrefabs, &schema::TGameEventPrefab::id, id)->track].push_back(id);
  }
  // The clock moves after each round, so the first one looks at the starting day. 365 days in
  // steps of 3 make 122 looks. Each begins with a fresh copy of what is open every day, so one
  // day's events don't add up with the next day's.
  for (int day = 0; day < 365; day += 3, Pass(std::chrono::days(3))) {
    RacesByRoute today = open;
    const auto add = [&](const auto& events) {
      for (const auto& event : events) {
        const auto rules = InternalCarLimitation::CreateLimitationsFromEventPrefab(*event->prefab, prefabs);
        // The limitations are asked about a car of which nothing but the class is given. The event
        // counts when at least one of the three classes gets through.
        const bool isOpen = std::ranges::any_of(firstClasses, [&](schema::CarClass carClass) {
          return IsCarAllowed(rules, {.carClass = carClass});
        });
        // The server lists upcoming events together with the running ones, so those that begin
        // later are left out. They are counted on the day when they run.
        if (isOpen && event->startsAtSeconds <= timestamp) today[event->prefab->track].push_back(event->id);
      }
    };
    const auto state = player->Do<TRpcMethod::get_events_state>();
    add(*state.activeAndUpcomingEvents);
    add(*state.activeAndUpcomingChampionshipEvents);
    expectVariety(today);
  }
}

TEST_F(RacesTest, AVideoDoublesTheRewardOfABonusRace) {
  player->Do<TRpcMethod::cheat_unlock_campaign_race>({.raceId = "race_1_4_1"});
  player->Do<TRpcMethod::campaign_start_race>({.raceId = "race_1_4_1", .carBaseId = firstCar});
  // A bonus race is judged by its additional goal instead of the stars, and pays in
  // additionalRewards. The video then gives the same list once more, which makes the double.
  const Items won =
      player->Do<TRpcMethod::campaign_end_race>({.raceId = "race_1_4_1", .additionalGoalParam = 2})
          .additionalRewards;
  EXPECT_FALSE(won.empty());
  EXPECT_EQ(player->Do<TRpcMethod::claim_race_ad_rewards>({.raceId = "race_1_4_1"}).rewards, won);
}

TEST_F(RacesTest, ChapterRewardsAreEarnedAndClaimedOnce) {
  // The index counts from zero, so 1 asks for the second reward. Gillrider is a car that this
  // reward can't be for, but that shows only later.
  schema::TClaimChapterRewardRequest parts{
      .chapterId = "chapter_1", .rewardIndex = 1, .carForUVP = schema::CarModel::Gillrider};
  schema::TClaimCampaignProgressRewardRequest tier{.tierId = "tier_1",
                                                   .rewardType = CampaignProgressRewardType::tier_progress_2};
  RaceCampaign("race_1_1", 1);
  // The same request is refused for its stars here and for its car further down, which fixes the
  // order of the checks: stars first, then the car.
  player->Refused<TRpcMethod::claim_campaign_chapter_reward>(parts, "not_enough_stars");
  player->Refused<TRpcMethod::claim_campaign_chapter_reward>({.chapterId = "chapter_2"}, "chapter_is_locked");
  player->Refused<TRpcMethod::claim_campaign_chapter_reward>({.chapterId = "chapter_1", .rewardIndex = -1},
                                                             "unavailable");
  player->Refused<TRpcMethod::claim_campaign_progress_reward>({.chapterId = "chapter_1"}, "not_enough_stars");

  player->Do<TRpcMethod::cheat_complete_chapter_races>({.chapterId = "chapter_1"});
  // A bonus race can't be repeated, unlike a main race. Completing it by the developers' call
  // counts as well.
  player->Refused<TRpcMethod::campaign_start_race>({.raceId = "race_1_4_1", .carBaseId = firstCar},
                                                   "already_completed");
  player->Refused<TRpcMethod::claim_campaign_chapter_reward>(parts, "uvp_car_not_set");
  parts.carForUVP = schema::CarModel::Whiskdash;
  const auto claimed = player->Do<TRpcMethod::claim_campaign_chapter_reward>(parts);
  EXPECT_TRUE(claimed.campaignProgress->chaptersProgress["chapter_1"]->secondRewardReceived);
  EXPECT_EQ(player->half.upgradeModelParts[schema::CarModel::Whiskdash], 15);
  player->Refused<TRpcMethod::claim_campaign_chapter_reward>(parts, "already_received");

  // One complete chapter is enough for the first step of the tier's progress and not for the
  // second. The refused claim must not use anything up, since the first step is claimed right
  // after it.
  player->Refused<TRpcMethod::claim_campaign_progress_reward>(tier, "not_enough_stars");
  tier.rewardType = CampaignProgressRewardType::tier_progress_1;
  player->Do<TRpcMethod::claim_campaign_progress_reward>(tier);
  player->Refused<TRpcMethod::claim_campaign_progress_reward>(tier, "already_received");
}

// A player who always comes second, spends on nothing but upgrades, and waits only for tickets.
TEST_F(RacesTest, TheSponsorPaysAShareForEachCampaignWin) {
  player->Cheat({"Exp#60000"});
  player->Do<TRpcMethod::add_one_time_reward>({.rewardId = "campaign_bonus"});
  EXPECT_TRUE(RaceCampaign("race_1_1", 0).bonusGrowInvestRewards.empty());
  // Looks the offer up anew each time, since its state changes with the races. The record has to
  // stay in the list even when the last share is paid, because it is read without a check for its
  // absence.
  auto isAnnounced = [&] {
    auto offer = FindRecord(player->half.offerStatusList, &schema::TOfferStatus::id, "campaign_bonus");
    return !offer->bonusRewardsPerRace.empty() && offer->activePeriod == 0;  // it has no deadline any more
  };
  // Six wins pay 10 coins each, 60 in all, and the offer must still be announced before each of
  // them. The lost race above paid nothing and took no share: otherwise the sixth round would
  // already fail.
  for (int share = 1; share <= 6; share++) {
    EXPECT_TRUE(isAnnounced());
    EXPECT_EQ(RaceCampaign("race_1_1", 1).bonusGrowInvestRewards, Items{"Coin#10"});
    PassDays(1);  // a race can be repeated a few times a day
  }
  EXPECT_FALSE(isAnnounced());
  EXPECT_TRUE(RaceCampaign("race_1_1", 1).bonusGrowInvestRewards.empty());
}

TEST_F(RacesTest, TheBoosterAddsToTheCampaignAndToTenLeagueRacesADay) {
  player->Cheat({"coin_booster"});
  Items won = RaceCampaign("race_1_1", 1).firstTimeRewards;
  const int64_t usual =
      Currencies::FromItemsList(prefabs.campaignRacesPrefab[0]->oneStarGoalRewards, true).glintgold;
  // The booster adds a quarter, rounded down by the integer division: 200 would become 250, and
  // 203 would become 253. The video below repeats the raised amount, not the usual one.
  EXPECT_EQ(Currencies::FromItemsList(won, true).glintgold, usual + usual / 4);
  EXPECT_EQ(player->Do<TRpcMethod::claim_race_ad_rewards>({.raceId = "race_1_1"}).rewards, won);

  // One race more than the booster covers in a day. All the letters stay unread, so they can be
  // counted together: ten with the raised amount and the eleventh without it. The campaign race
  // before them took nothing from the ten.
  for (int i = 0; i < 11; i++) RaceLeague(1);
  const auto isBoosted = [](const auto& letter) {
    return Contains(*letter->attachment->itemIds, std::string("Gear#250"));
  };
  EXPECT_EQ(std::ranges::count_if(Unread(MailType::OnlineRaceReward), isBoosted), 10);
  // A second booster on the same day must not bring the used races back. Only the next day does:
  // it begins with ten, and one race leaves 9.
  player->Cheat({"coin_booster"});
  EXPECT_EQ(player->half.boosters[schema::BoosterType::Vaziruru]->leftLeagueRacesPerDay->value, 0);
  PassDays(1);
  RaceLeague(1);
  EXPECT_EQ(player->half.boosters[schema::BoosterType::Vaziruru]->leftLeagueRacesPerDay->value, 9);
}

TEST_F(RacesTest, CollectionBonusesAddToBoxesAndRaces) {
  // Each claim needs a car of the model, so the catalogue's base car is given first. The
  // collector's levels below depend on these claims and are taken one after another, from 2 to 8.
  for (const auto& entry : prefabs.carsCollection) {
    player->Cheat({ToText(catalogue.FindBaseCar(entry->carModel)->carBaseId)});
    player->Do<TRpcMethod::collections_claim_car_model>({.carModel = *entry->carModel});
  }
  for (int level = 2; level <= 8; level++)
    player->Do<TRpcMethod::collections_claim_collector_level>({.newLevel = level});
  player->Cheat({"tutorial_box", "Coin#100"});
  player->Do<TRpcMethod::buy_open_lootbox>({.boxIdx = 0});
  EXPECT_EQ(player->Do<TRpcMethod::get_lootbox_preview>({.boxIdx = 0}).firstLootbox->gears, 203);
  // The first win pays the first-time rewards. It is run only so that the next one is a replay,
  // whose amounts are compared.
  RaceCampaign("race_1_1", 1);
  EXPECT_EQ(RaceCampaign("race_1_1", 1).replayRewards, (Items{"Gear#80", "MuscleBasic#3"}));
  player->Do<TRpcMethod::daily_challenge_start_race>({.eventId = "daily_muscle_1", .carId = firstCar});
  const auto daily = player->Do<TRpcMethod::daily_challenge_end_race>(
      {.eventId = "daily_muscle_1", .raceGoalResults = Results({"daily_muscle_1"}, 1)});
  // Without collections this win brings Tier1Factory#2, as the test of the daily challenge shows;
  // the bonus makes it 3. So it raises materials as well as blueprints.
  EXPECT_TRUE(Contains(*daily.rewards, std::string("Tier1Factory#3")));
}

// Plays the main races of the campaign in their order with nothing but what they bring. A change
// of rewards, prices, ranks or ticket times in the configuration can make this test fail, which
// then tells where a player would get stuck.
TEST_F(RacesTest, TheShippedCampaignLeadsFromTheFirstRaceToTheLast) {
  constexpr int racesBeforeOtherModes = 5 * 7;  // the later chapters need what these give, too
  int races = 0;
  for (const auto& chapter : prefabs.campaignChapters) {
    // The chapter before must have brought a car of this class by now, through the claim at the
    // end of the loop. The last one in the list is driven for the whole chapter.
    auto cars = FindRecords(player->half.cars, &schema::TPlayerCar::carClass, chapter->carClass);
    ASSERT_FALSE(cars.empty()) << *chapter->id;
    CarBaseId car = cars.back()->baseId;
    int mainRaces = 0;
    for (const std::string& id : chapter->normalRaces) {
      auto race = FindRecord(prefabs.campaignRacesPrefab, &schema::TCampaignRacePrefab::id, id);
      if (race->raceType != schema::TCampaignRaceType::Main) continue;
      // Ten tickets at the start cover the races counted 0 to 9. From then on, each race first
      // waits for its ticket.
      if (races >= 10) Pass(std::chrono::minutes(10));
      auto upgrades = FindRecord(player->half.modelUpgrades, &schema::TPlayerModelUpgradeInfo::carModel,
                                 cars.back()->carModel);
      double rank = FindRecord(prefabs.carRanks, &schema::TCarRank::carModel, upgrades->carModel)
                        ->levels[size_t(upgrades->level - 1)];
      if (races < racesBeforeOtherModes) {
        // A car may lag behind the recommendation by less than 50: a race that recommends 300
        // passes with 251 and fails with 250.
        EXPECT_GT(rank, race->recommendedRank - 50)
            << id << " is too hard with what the races before it give";
      }
      ASSERT_TRUE(RaceCampaign(id, 2, car).oneStarReached) << id;
      // Buys upgrades until the server says no, for want of money, of parts or of further levels.
      // The rank at the next race is thus the best that this car can have by then.
      while (player->Try<TRpcMethod::level_up_car>({.carId = car})->code ==
             schema::TCarUpgradeResponseCode::ok) {
      }
      mainRaces++;
      // Milestones of the beginning: after the third race an upgrade must have been affordable,
      // and after the tenth a second car must be there.
      if (++races == 3) {
        EXPECT_GT(player->half.modelUpgrades[0]->level, 1);
      }
      if (races == 10) {
        EXPECT_GT(player->half.cars.size(), 1u);
      }
    }
    EXPECT_EQ(mainRaces, 7);
    // Besides its reward, this claim brings what the next round of the loop needs, so it has to
    // come after the chapter's last race.
    player->Do<TRpcMethod::claim_campaign_progress_reward>(
        {.chapterId = chapter->id, .rewardType = CampaignProgressRewardType::chapter_complete});
  }
}

TEST_F(RacesTest, ALeagueRaceBringsTrophiesAndItsBoxByMail) {
  // A league report needs an id that a start has given out. Nothing is booked for an invented one,
  // so the trophies below are those of a single race.
  player->Refused<TRpcMethod::offline_end_race>({.raceId = "invented", .positionInTeam = 1}, "failed");
  player->Refused<TRpcMethod::get_trophy_road_reward>({.trophyRoadMilestone = 30}, "not_enough_trophies");
  RaceLeague(1);
  auto status = player->Do<TRpcMethod::league_status>();
  EXPECT_EQ(status.trophies, 30);
  EXPECT_EQ(status.standings[0]->name, *player->half.name);
  // Whoever isn't among the best isn't listed, since a row's index is its place.
  const auto best = Join()->Do<TRpcMethod::league_status>({.standingsPlayersCount = 1}).standings;
  ASSERT_EQ(best.size(), 1u);
  EXPECT_EQ(best[0]->name, *player->half.name);

  Rows<schema::Mail> mails = Unread(MailType::OnlineRaceReward);
  ASSERT_EQ(mails.size(), 1u);
  // A letter's id is of use to its owner alone. "false" is the reason that the server gives for
  // the refusal here, and for a letter that was taken already.
  Join()->Refused<TRpcMethod::mark_mail_read>({.mailId = mails[0]->id}, "false");
  player->Do<TRpcMethod::mark_mail_read>({.mailId = mails[0]->id});
  // Taking the attachment puts the box into the first free slot, which is slot 0 for a new player.
  // The letter stays in the full list, marked as applied, though it is no longer unread.
  EXPECT_EQ(player->half.lootboxInventory->slots[0]->type, mails[0]->attachment->itemIds[0]);
  EXPECT_TRUE(player->half.lootboxInventory->slots[0]->type->starts_with("mvp"));
  player->Refused<TRpcMethod::mark_mail_read>({.mailId = mails[0]->id}, "false");
  EXPECT_TRUE(Unread(MailType::OnlineRaceReward).empty());
  EXPECT_EQ(player->Do<TRpcMethod::get_mail>({.maxCount = 500, .daysAgo = 500}).mails[0]->state,
            schema::TMailState::AttachmentApplied);

  // The 30 trophies would be enough for 29, but the road has no such milestone. Each milestone has
  // to be named exactly and pays once.
  player->Refused<TRpcMethod::get_trophy_road_reward>({.trophyRoadMilestone = 29}, "wrong_milestone");
  player->Do<TRpcMethod::get_trophy_road_reward>({.trophyRoadMilestone = 30});
  player->Refused<TRpcMethod::get_trophy_road_reward>({.trophyRoadMilestone = 30}, "already_received");

  // With full slots the box waits in the auxiliary one, and its mail doesn't bring it again.
  player->Cheat({"small_box_1#4"});
  RaceLeague(1);
  // The box can be opened from the auxiliary slot before its letter is read. The letter must then
  // be accepted without putting the box there again, which the refusal below shows.
  player->Do<TRpcMethod::open_auxiliary_lootbox>();
  player->Do<TRpcMethod::mark_mail_read>({.mailId = Unread(MailType::OnlineRaceReward).at(0)->id});
  player->Refused<TRpcMethod::open_auxiliary_lootbox>({}, "no_lootbox");

  // Two races so far don't fill the bar of the daily reward, and the third does. After it was
  // collected, three more races on the same day don't earn another one.
  player->Refused<TRpcMethod::pick_up_league_daily_reward>({}, "no_reward_to_pick_up");
  RaceLeague(1);
  player->Do<TRpcMethod::pick_up_league_daily_reward>({.carForUVP = schema::CarModel::Finsnap});
  EXPECT_EQ(player->half.upgradeModelParts[schema::CarModel::Finsnap], 10);
  for (int i = 0; i < 3; i++) RaceLeague(1);
  player->Refused<TRpcMethod::pick_up_league_daily_reward>({}, "no_reward_to_pick_up");
  PassDays(1);
  // Even the eighth place adds a point. That the bar stands at 1 shows that the new day began it
  // from zero.
  RaceLeague(8);
  EXPECT_EQ(player->half.leagueDailyReward->points, 1);

  // The reached league pays when the season ends.
  EXPECT_TRUE(Unread(MailType::EndSeasonReward).empty());
  PassDays(28);
  mails = Unread(MailType::EndSeasonReward);
  ASSERT_EQ(mails.size(), 1u);
  // The letter's content holds the league's id as plain bytes, so it is turned into text before
  // the comparison.
  EXPECT_EQ(std::string(mails[0]->content->begin(), mails[0]->content->end()), player->half.league->leagueId);
  EXPECT_EQ(mails[0]->attachment->itemIds, Items{"supply_box"});
}

// A bar that was filled yesterday and is collected today must not count as today's. The second
// filling on the first day finds nothing to claim, while the one after the late collection does.
TEST_F(RacesTest, ALeagueBarCollectedLateLeavesTheNewDaysBar) {
  const auto fillsBar = [&] {
    for (int i = 0; i < 3; i++) RaceLeague(1);
    return *player->half.leagueDailyReward->canClaim;
  };
  const auto collect = [&] {
    player->Do<TRpcMethod::pick_up_league_daily_reward>({.carForUVP = schema::CarModel::Finsnap});
  };
  EXPECT_TRUE(fillsBar());
  collect();
  EXPECT_FALSE(fillsBar());
  PassDays(1);
  EXPECT_TRUE(fillsBar());
  PassDays(1);
  collect();
  EXPECT_TRUE(fillsBar());
}

TEST_F(RacesTest, LostTrophiesCanBeRestoredOnceAndSoon) {
  // 205 trophies are just inside league_2, so that a single defeat leads back to league_1 and
  // leaves something to restore.
  player->Cheat({"LeagueTrophies#205", "Gear#200"});
  EXPECT_EQ(player->half.league->leagueId, "league_2");
  player->Refused<TRpcMethod::restore_lost_trophies>({}, "not_defeated");
  RaceLeague(8);
  EXPECT_EQ(player->half.league->leagueId, "league_1");
  // The trophies come back in full, to 205, and the defeat is settled, so that asking again finds
  // none. The gear is enough for this one time; after the next defeat it is lacking.
  player->Do<TRpcMethod::restore_lost_trophies>({.withVaziruru = true});
  EXPECT_EQ(player->Has(TCashType::LeagueTrophies), 205);
  player->Refused<TRpcMethod::restore_lost_trophies>({}, "not_defeated");
  RaceLeague(8);
  player->Refused<TRpcMethod::restore_lost_trophies>({.withVaziruru = true}, "not_enough_funds");
  // An hour after the defeat the offer is over, also for the way that isn't paid with gear.
  Pass(std::chrono::hours(1));
  player->Refused<TRpcMethod::restore_lost_trophies>({}, "expired");
}

TEST_F(RacesTest, TheDailyChallengeOpensStepByStep) {
  auto start = [](const std::string& race) {
    return schema::TDailyChallengeStartRaceRequest{.eventId = race, .carId = firstCar};
  };
  // Used for the ordinary race and for the lesson's race alike, since both have the same event id
  // and end with the same call.
  const schema::TDailyChallengeEndRaceRequest win{.eventId = "daily_muscle_1",
                                                  .raceGoalResults = Results({"daily_muscle_1"}, 1)};
  player->Refused<TRpcMethod::daily_challenge_end_race>(win, "failed");
  // The day belongs to the muscle class. Within it the second step waits for a win in the first,
  // and so does the automatic race, which only repeats what was won.
  player->Refused<TRpcMethod::daily_challenge_start_race>(start("daily_racing_1"), "event_not_active");
  player->Refused<TRpcMethod::daily_challenge_start_race>(start("daily_muscle_2"), "difficulty_not_unlocked");
  player->Refused<TRpcMethod::daily_challenge_autorace>({.eventId = "daily_muscle_1"},
                                                        "difficulty_not_unlocked");

  auto started = player->Do<TRpcMethod::daily_challenge_start_race>(start("daily_muscle_1"));
  EXPECT_EQ(player->Tickets(), 8);
  // The start's answer carries just the parts of the profile that it changed, and the cars aren't
  // among them.
  EXPECT_FALSE(started.partialServerProfile->cars.IsSet());
  EXPECT_EQ(player->Do<TRpcMethod::daily_challenge_end_race>(win).rewards,
            (Items{"MuscleBasic#6", "Gear#200", "ToolCommon#1", "Tier1Factory#2", "Tier1Advanced#1",
                   "Tier1Prototype#1"}));
  // The video adds twice the reward, 12 after 6 blueprints for example, so that race and video
  // together make three times. It uses up one of the day's three.
  auto tripled = player->Do<TRpcMethod::claim_race_ad_rewards>({.raceId = "daily_muscle_1"});
  EXPECT_EQ(tripled.rewards, (Items{"MuscleBasic#12", "Gear#400", "ToolCommon#2", "Tier1Factory#4",
                                    "Tier1Advanced#2", "Tier1Prototype#2"}));
  EXPECT_EQ(tripled.dailyChallegeState->tripleRewardsLeft, 2);
  player->Do<TRpcMethod::daily_challenge_autorace>({.eventId = "daily_muscle_1"});
  player->Do<TRpcMethod::daily_challenge_start_race>(start("daily_muscle_2"));
  const int tickets = player->Tickets();
  // The win in the ordinary race above didn't count for the lesson. So the first round is free,
  // and its win makes the second cost 2 tickets, like the ordinary race.
  for (const int price : {0, 2}) {  // the lesson's race is free until it is won
    player->Do<TRpcMethod::daily_challenge_start_tutorial_race>(
        {.eventId = "daily_muscle_1", .carId = firstCar});
    EXPECT_EQ(player->Tickets(), tickets - price);
    player->Do<TRpcMethod::daily_challenge_end_race>(win);
  }

  PassDays(1);
  schema::TDailyChallengeState state = *player->Do<TRpcMethod::daily_challenge_state>().state;
  EXPECT_EQ(state.activeClass, schema::CarClass::None) << "the day is for a class that the player lacks";
  EXPECT_EQ(state.tripleRewardsLeft, 3);
  player->Refused<TRpcMethod::daily_challenge_start_race>(start("daily_racing_1"),
                                                          "requirement_failed_for_car");

  const auto beginner = Join();
  beginner->Cheat({"Whiskdash_V01"});
  PassDays(7);  // to a day of Whiskdash's class, while the lesson's race is for another
  EXPECT_EQ(beginner->Do<TRpcMethod::daily_challenge_state>().state->activeClass, schema::CarClass::Racing);
  // The lesson's race stays open on a day of another class, and after a defeat it can be tried
  // again. Winning it doesn't open the ordinary race of the same id, which still keeps to the
  // day's class.
  for (const double place : {8, 1}) {
    beginner->Do<TRpcMethod::daily_challenge_start_tutorial_race>(
        {.eventId = "daily_muscle_1", .carId = firstCar});
    beginner->Do<TRpcMethod::daily_challenge_end_race>(
        {.eventId = "daily_muscle_1", .raceGoalResults = Results({"daily_muscle_1"}, place)});
  }
  beginner->Refused<TRpcMethod::daily_challenge_start_race>(start("daily_muscle_1"), "event_not_active");
}

TEST_F(RacesTest, TheWeeklyChallengeCountsEachModelsBestAndRanksTheWeek) {
  // Sends the same place for both goals: 1 reaches the two of them, and 4 reaches just
  // weekly_top4.
  auto race = [&](TestPlayer& racer, CarBaseId car, double place) {
    racer.Do<TRpcMethod::weekly_challenge_start_race>({.eventId = "weekly_monday", .carId = car});
    return racer.Do<TRpcMethod::weekly_challenge_end_race>(
        {.eventId = "weekly_monday", .raceGoalResults = Results({"weekly_top4", "weekly_top1"}, place)});
  };
  player->Cheat({"Whiskdash_V01", "Gillrider_V01"});
  player->Refused<TRpcMethod::weekly_challenge_end_race>({.eventId = "weekly_monday"}, "failed");
  player->Refused<TRpcMethod::weekly_challenge_start_race>({.eventId = "weekly_tuesday", .carId = firstCar},
                                                           "event_not_active");
  player->Refused<TRpcMethod::weekly_challenge_start_race>(
      {.eventId = "weekly_monday", .carId = CarBaseId::Gillrider_V01}, "requirement_failed_for_car");
  // This goal's name is too long to lie within its string, so that freeing it twice would show.
  player->Do<TRpcMethod::weekly_challenge_start_race>({.eventId = "weekly_monday", .carId = firstCar});
  player->Refused<TRpcMethod::weekly_challenge_end_race>(
      {.eventId = "weekly_monday", .raceGoalResults = Results({"weekly_takedowns"}, NAN)}, "failed");
  EXPECT_EQ(race(*player, firstCar, 1).instantRewards, Items{"Gear#400"});
  auto worse = race(*player, firstCar, 4);
  // The first win gave 300 points and a quarter more, 375. The fourth place with the same model is
  // worse, so it neither adds to nor replaces them, and brings no reward of its own.
  EXPECT_EQ(worse.state->totalPoints, 375);  // with a quarter more for the featured car
  EXPECT_TRUE(worse.instantRewards.empty());
  // Another model has a best of its own, which is added: 375 + 100 = 475. The other player's 375
  // below is therefore second.
  EXPECT_EQ(race(*player, CarBaseId::Whiskdash_V01, 4).state->totalPoints, 475);
  EXPECT_EQ(race(*Join(), firstCar, 1).state->leaderBoardPos, 2);

  PassDays(7);
  // The new week begins at 0, while the old one's rank is paid by mail. 475 points were the most,
  // so it is the first entry of the rank rewards.
  EXPECT_EQ(player->Do<TRpcMethod::weekly_challenge_state>().state->totalPoints, 0);
  EXPECT_EQ(Unread(MailType::WeeklyChallengeRewards).at(0)->attachment->itemIds,
            *prefabs.weeklyChallengeRankRewards[0]->rewards);
}

// A cup that asks for a tier must be within reach of every car of that tier without upgrades, so
// the comparison takes the rank of the first level.
TEST_F(RacesTest, NoWeeklyCupCallsACarOfItsTierTooWeak) {
  for (const auto& ranks : prefabs.carRanks) {
    const auto tier = catalogue.FindBaseCar(ranks->carModel)->carTier;
    for (const auto& cup :
         FindRecords(prefabs.gameEventPrefabs, &schema::TGameEventPrefab::allowedCarTier, tier)) {
      if (cup->eventType != schema::TGameEventType::WeeklyChallengeRace) continue;
      EXPECT_GE(ranks->levels->front(), *cup->recommendedRank)
          << *cup->id << ", " << ToText(*ranks->carModel);
    }
  }
}

TEST_F(RacesTest, AWeeklyRaceCountsOverMidnightAndWhoIsAloneHasRivals) {
  const schema::TWeeklyChallengeEndRaceRequest win{
      .eventId = "weekly_sunday", .raceGoalResults = Results({"weekly_top4", "weekly_top1"}, 1)};
  // The tests begin on a Monday at noon. 6 days, 11 hours and 59 minutes later it is one minute
  // before the end of Sunday, and the two minutes below lead into the next week.
  Pass(std::chrono::hours(6 * 24) + std::chrono::minutes(11 * 60 + 59));
  const auto& sunday = *FindRecord(prefabs.gameEventPrefabs, &schema::TGameEventPrefab::id, "weekly_sunday");
  // Takes a car that the event features, so that the win counts 300 + 75 = 375 points.
  const CarBaseId car = catalogue.FindBaseCar(sunday.weeklyChallengeBonusCars->at(0))->carBaseId;
  player->Cheat({ToText(car)});
  player->Do<TRpcMethod::weekly_challenge_start_race>({.eventId = "weekly_sunday", .carId = car});
  Pass(std::chrono::minutes(2));
  player->Sync();
  // The race counts for the week in which it was started: the answer shows that week's points and
  // place, while the state asked for afterwards is the new week's and has none.
  const auto state = *player->Do<TRpcMethod::weekly_challenge_end_race>(win).state;
  EXPECT_EQ(state.totalPoints, 375);
  // Nobody else has raced, so the place comes from the house results of the configuration, among
  // which 375 points are eighth.
  EXPECT_EQ(state.leaderBoardPos, 8);
  EXPECT_EQ(player->Do<TRpcMethod::weekly_challenge_state>().state->totalPoints, 0);
  EXPECT_EQ(Unread(MailType::WeeklyChallengeRewards).at(0)->attachment->itemIds, Items{"Gear#1000"});
}

TEST_F(RacesTest, WhoIsAloneOnABoardCanWinEachOfItsPrizes) {
  for (const auto& house : catalogue.rules.houseResults) {
    const bool isWeekly = house->board == "weekly";
    const auto& event = *FindRecord(prefabs.gameEventPrefabs, &schema::TGameEventPrefab::id,
                                    isWeekly ? "weekly_monday" : *house->board);
    const Items& byPlace = isWeekly ? event.weeklyChallengeRankAbsRewardIds : event.placeAbsReward;
    const Items& byPercent = isWeekly ? event.weeklyChallengeRankPercentRewardIds : event.placeReward;
    Items won;
    // The player is ranked together with the house results, hence one more than there are. The
    // loop then tries each place from the first to the last and collects what it brings.
    Leaderboards::Place place{.place = 1, .players = std::ssize(*house->results) + 1};
    for (; place.place <= place.players; ++place.place)
      won.push_back(isWeekly ? BracketEntry(event, place, byPlace, byPercent).value_or("")
                             : GetChampionshipReward(event, int(place.place), int(place.Percent())));
    // A prize that no place wins would be one that a lone player can never get. Adding a prize to
    // an event may therefore need more house results, or other limits of the brackets.
    for (const Items& prizes : {byPlace, byPercent})
      for (const std::string& prize : prizes) EXPECT_TRUE(Contains(won, prize)) << *event.id << ": " << prize;
  }
}

TEST_F(RacesTest, EventGoalsPayUpToTheirLimitInEachRun) {
  // Each run of an event has an id of its own, so the tests look it up by the prefab's id. The
  // text is empty when the event isn't in the list.
  auto listed = [&](const std::string& prefabId) {
    auto state = player->Do<TRpcMethod::get_events_state>();
    for (const auto& event : state.activeAndUpcomingEvents)
      if (event->prefab->id == prefabId) return *event->id;
    return std::string();
  };
  auto paidGoals = [&](const std::string& event) {
    player->Do<TRpcMethod::game_event_start_race>({.eventId = event, .carId = firstCar});
    auto end = player->Do<TRpcMethod::game_event_end_race>(
        {.eventId = event,
         .raceGoalResults = Results({"sprint_top4", "sprint_top3", "sprint_top1", "sprint_top1"}, 1)});
    return std::ranges::count_if(*end.raceGoalProgresses,
                                 [](const auto& goal) { return !goal->reward.empty(); });
  };
  std::string sprint = listed("city_sprint");
  // The list also has events that haven't begun. Such a one can be seen but not raced.
  player->Refused<TRpcMethod::game_event_start_race>(
      {.eventId = listed("wrecking_weekend"), .carId = firstCar}, "event_not_active");
  player->Refused<TRpcMethod::game_event_end_race>({.eventId = sprint}, "failed");
  player->Do<TRpcMethod::game_event_mark_viewed>({.eventId = sprint});
  player->Refused<TRpcMethod::game_event_mark_viewed>({.eventId = sprint}, "already_viewed");
  // All three goals are reached each time, so the numbers show their limits: one pays once, one
  // twice and one three times. That gives 3, 2, 1 and then 0.
  for (int expected : {3, 2, 1, 0}) EXPECT_EQ(paidGoals(sprint), expected);

  std::string cup = player->Do<TRpcMethod::get_events_state>().activeAndUpcomingChampionshipEvents[0]->id;
  auto raceCup = [&](TestPlayer& racer, double seconds) {
    racer.Do<TRpcMethod::championship_event_start_race>({.eventId = cup, .carId = firstCar});
    // The impossible result is refused without closing the race, so the real one can follow on the
    // same start.
    racer.Refused<TRpcMethod::championship_event_end_race>({.eventId = cup, .raceResult = -1}, "failed");
    return racer.Do<TRpcMethod::championship_event_end_race>({.eventId = cup, .raceResult = seconds});
  };
  raceCup(*Join(), 50);
  raceCup(*player, 61.5);
  auto slower = raceCup(*player, 70);
  // The shortest time counts, so the 70 seconds don't replace 61.5. The other player's 50 stays
  // ahead.
  EXPECT_EQ(slower.score, 61.5);
  EXPECT_EQ(slower.place, 2);

  PassDays(7);
  // The cup stays in the list, closed, until its reward is taken.
  const auto reward = Unread(MailType::EventChampReward).at(0);
  EXPECT_EQ(reward->attachment->itemIds, Items{"Coin#60"});
  auto isCupListed = [&] {
    const auto cups = player->Do<TRpcMethod::get_events_state>().activeAndUpcomingChampionshipEvents;
    return FindRecord(cups, &schema::TChampionshipEvent::id, cup) != nullptr;
  };
  EXPECT_TRUE(isCupListed());
  player->Refused<TRpcMethod::championship_event_start_race>({.eventId = cup, .carId = firstCar},
                                                             "event_not_active");
  player->Do<TRpcMethod::mark_mail_read>({.mailId = reward->id});
  EXPECT_FALSE(isCupListed());
  // The id of last week's run is no longer valid. The new run has a new id, and its limits begin
  // anew, so it pays all three goals again.
  player->Refused<TRpcMethod::game_event_start_race>({.eventId = sprint, .carId = firstCar},
                                                     "event_not_active");
  EXPECT_EQ(paidGoals(listed("city_sprint")), 3);
}

TEST_F(RacesTest, ARaceIsPaidOnceItCanHaveBeenDrivenHoweverLateItIsReported) {
  // This is what turns on the checks of the driving time. The server reads it when it starts, so a
  // restart and a new player have to follow.
  isForDevelopers = false;
  Start();
  player = Join();
  schema::TOfflineLeagueEndRaceRequest league{.positionInTeam = 1};
  // The report right after the start comes too early and must leave the race open. After a minute
  // it is accepted, and after six hours as well: a race has a shortest time but no deadline for
  // its report.
  for (auto wait : {std::chrono::seconds(60), std::chrono::seconds(6 * 3600)}) {
    league.raceId = player->Do<TRpcMethod::start_league_race>().raceId;
    player->Refused<TRpcMethod::offline_end_race>(league, "failed");
    Pass(wait);
    player->Do<TRpcMethod::offline_end_race>(league);
  }

  const std::string cup =
      player->Do<TRpcMethod::get_events_state>().activeAndUpcomingChampionshipEvents[0]->id;
  player->Do<TRpcMethod::championship_event_start_race>({.eventId = cup, .carId = firstCar});
  Pass(std::chrono::seconds(70));
  // The first two are too short for the track. The last is longer than the 70 seconds that have
  // passed since the start. 66 fits both limits.
  for (double seconds : {1e-300, 5.0, 200.0})
    player->Refused<TRpcMethod::championship_event_end_race>({.eventId = cup, .raceResult = seconds},
                                                             "failed");
  player->Do<TRpcMethod::championship_event_end_race>({.eventId = cup, .raceResult = 66});

  const auto events = player->Do<TRpcMethod::get_events_state>().activeAndUpcomingEvents;
  const auto isSprint = [](const auto& event) { return event->prefab->id == "city_sprint"; };
  const std::string sprint = (*std::ranges::find_if(*events, isSprint))->id;
  player->Do<TRpcMethod::game_event_start_race>({.eventId = sprint, .carId = firstCar});
  // The run that the race belongs to is over by now. What counts is that it was running at the
  // start.
  PassDays(7);
  const auto goals = player
                         ->Do<TRpcMethod::game_event_end_race>(
                             {.eventId = sprint, .raceGoalResults = Results({"sprint_top1"}, 1)})
                         .raceGoalProgresses;
  EXPECT_TRUE(std::ranges::any_of(*goals, [](const auto& goal) { return !goal->reward.empty(); }))
      << "the event has ended meanwhile";

  // The same race for tickets pays a video, but not as a lesson, which is free.
  player->Do<TRpcMethod::daily_challenge_start_race>({.eventId = "daily_muscle_1", .carId = firstCar});
  Pass(std::chrono::seconds(70));
  player->Do<TRpcMethod::daily_challenge_end_race>({.eventId = "daily_muscle_1"});
  player->Do<TRpcMethod::daily_challenge_start_tutorial_race>(
      {.eventId = "daily_muscle_1", .carId = firstCar});
  Pass(std::chrono::seconds(70));
  player->Do<TRpcMethod::daily_challenge_end_race>({.eventId = "daily_muscle_1"});
  player->Refused<TRpcMethod::claim_race_ad_rewards>({.raceId = "daily_muscle_1"}, "no_race_reward");
}

// The answers got lost, and each race is reported after the start of the other.
TEST_F(RacesTest, AReportThatComesAgainAfterAnotherStartCountsOnce) {
  const auto startLeagueRace = [&] { return *player->Do<TRpcMethod::start_league_race>().raceId; };
  const auto startCampaignRace = [&] {
    player->Do<TRpcMethod::campaign_start_race>({.raceId = "race_1_1", .carBaseId = firstCar});
  };
  // The campaign race that starts next doesn't replace this one, since a league race is kept open
  // beside the others.
  const schema::TOfflineLeagueEndRaceRequest league{.raceId = startLeagueRace(), .positionInTeam = 1};
  startCampaignRace();
  for (int i = 0; i < 2; i++) player->Do<TRpcMethod::offline_end_race>(league);
  startLeagueRace();
  // Both sendings are answered as good, but just the first one counts. With the league race that
  // makes two completed races and the trophies of one.
  for (int i = 0; i < 2; i++) player->Do<TRpcMethod::campaign_end_race>(Finish("race_1_1", 1));
  player->Sync();
  EXPECT_EQ(player->half.completedRaces, 2);
  EXPECT_EQ(player->Has(TCashType::LeagueTrophies), 30);

  // The report is the same to the letter as the one that has counted. It counts again because its
  // race was started again on this device.
  startCampaignRace();
  player->Do<TRpcMethod::campaign_end_race>(Finish("race_1_1", 1));
  EXPECT_EQ(player->half.completedRaces, 3) << "another race may end alike";

  // Another device has gone on racing.
  player->Do<TRpcMethod::daily_challenge_start_race>({.eventId = "daily_muscle_1", .carId = firstCar});
  player->Do<TRpcMethod::daily_challenge_end_race>({.eventId = "daily_muscle_1"});
  // By now this race isn't the open one, so the same report is a repeat. The count of 4 comes from
  // the daily race before it.
  player->Do<TRpcMethod::campaign_end_race>(Finish("race_1_1", 1));
  player->Sync();
  EXPECT_EQ(player->half.completedRaces, 4);

  // It drives the same race.
  const std::string token = player->Do<TRpcMethod::gen_auth_token>().token;
  // A second connection signs in to the same account with a token and starts the race as another
  // device would.
  Wire other(server->Port());
  other.Exchange(TRpcMethod::registration,
                 schema::Encode(schema::TRegistrationRequest{.authenticationToken = token}));
  other.Exchange(TRpcMethod::campaign_start_race, schema::Encode(RequestOf<TRpcMethod::campaign_start_race>{
                                                      .raceId = "race_1_1", .carBaseId = firstCar}));
  player = Join(player.get());
  player->Do<TRpcMethod::get_time>();
  // The race is open again and the report matches an earlier one, but the start came from the
  // other device. So it is taken for a repeat, and the count stays.
  player->Do<TRpcMethod::campaign_end_race>(Finish("race_1_1", 1));
  player->Sync();
  EXPECT_EQ(player->half.completedRaces, 4);
}

TEST_F(RacesTest, RacesThatAnOlderServerStartedCount) {
  Database database(folder.Path() / "accounts.sqlite");
  // Changes the stored ledger behind the server's back. Neither statement names an account, which
  // works because the test has a single player; with a second one, the first one's ledger would be
  // written over both.
  const auto editLedger = [&](void (*edit)(schema::Ledger&)) {
    auto ledger = schema::Decode<schema::Ledger>(database.Run("SELECT ledger FROM accounts").Bytes(0));
    edit(ledger);
    database.Run("UPDATE accounts SET ledger = ?", schema::Encode(ledger));
  };
  const std::string race = player->Do<TRpcMethod::start_league_race>().raceId;
  // Puts the league race where the other kinds of races are kept and empties its own place. Its
  // report must be found there, too.
  editLedger([](schema::Ledger& ledger) { ledger.openRace = std::exchange(ledger.leagueRace, {}); });
  player->Do<TRpcMethod::offline_end_race>({.raceId = race, .positionInTeam = 1});

  for (int i = 0; i < 2; i++) {  // both end alike
    player->Do<TRpcMethod::campaign_start_race>({.raceId = "race_1_1", .carBaseId = firstCar});
    // Takes away the note of the device that started the race. Each of the two starts must still
    // count once, although the four reports are alike: with the league race that makes 3.
    editLedger([](schema::Ledger& ledger) { ledger.openRace.Edit().device.Clear(); });
    for (int report = 0; report < 2; report++)
      player->Do<TRpcMethod::campaign_end_race>(Finish("race_1_1", 1));
  }
  player->Sync();
  EXPECT_EQ(player->half.completedRaces, 3);
}

TEST_F(RacesTest, ALateReportOfARaceThatHasLeftTheConfigurationIsRefused) {
  player->Do<TRpcMethod::weekly_challenge_start_race>({.eventId = "weekly_monday", .carId = firstCar});
  // The renamed event is gone from the new server's configuration, but the player's race under the
  // old id is still open. The report has to end in a plain refusal.
  StartChanged("weekly_challenge.json", "weekly_monday", "weekly_new");
  player = Join(player.get());
  player->Refused<TRpcMethod::weekly_challenge_end_race>({.eventId = "weekly_monday"}, "failed");
}

TEST_F(RacesTest, AStartThatNobodyWaitsForAnyMoreIsTakenBackOnce) {
  PassDays(3);  // until a new player's tasks ask for tickets
  player->Cheat({"Ticket#10"});
  isForDevelopers = false;
  Start();
  player = Join(player.get());
  const auto start = [&] {
    player->Do<TRpcMethod::campaign_start_race>({.raceId = "race_1_1", .carBaseId = firstCar});
  };
  // isDriving tells whether the game is still driving an earlier run of the same race, which
  // decides what is left open after the withdrawal.
  const auto withdraw = [&](bool isDriving) {
    player->Do<TRpcMethod::timeout_offline_start_race>({.raceId = "race_1_1", .isDriving = isDriving});
  };
  // The index 3 is the fourth day of the new player's tasks, which fits the three days passed
  // above.
  const auto spentForTask = [&] {
    player->Sync();
    return *FindRecord(player->half.newUserTasksState->dailyTasksProgress[3], &schema::TDailyTaskProgress::id,
                       "spend_tickets_5")
                ->value;
  };
  start();
  const int tickets = player->Tickets();
  withdraw(true);  // a restart that never arrived
  Pass(std::chrono::seconds(70));
  start();
  // Just one ticket less than after the first start: the withdrawal before had nothing to take
  // back, so it must not have returned the first run's ticket.
  EXPECT_EQ(player->Tickets(), tickets - 1);
  // The second withdrawal repeats the first and must not return another ticket. The task for spent
  // tickets follows: two were spent, one came back, so it stands at 1.
  for (int i = 0; i < 2; ++i) withdraw(true);
  EXPECT_EQ(player->Tickets(), tickets);
  EXPECT_EQ(spentForTask(), 1);
  // The first run goes on: it has taken long enough.
  EXPECT_TRUE(player->Do<TRpcMethod::campaign_end_race>(Finish("race_1_1", 1)).oneStarReached);

  start();
  // Here no earlier run is being driven, so the withdrawal closes the race altogether. The ticket
  // comes back once, and a report finds nothing to close.
  for (int i = 0; i < 2; ++i) withdraw(false);
  EXPECT_EQ(player->Tickets(), tickets);
  // The same place would be the counted run's report again.
  player->Refused<TRpcMethod::campaign_end_race>(Finish("race_1_1", 2), "race_locked");
}

// Rounds of two weeks belong to the winter event or to the seasonal one, by the month in which they begin.
TEST_F(RacesTest, AYearLongEachLimitedEventsRaceRunsOnlyWithItsEvent) {
  // The month of a round's first day decides for all of its 14 days. A round that begins on the
  // last of November belongs to winter, even though most of it lies in December.
  const std::set<unsigned> winterMonths = {11, 12, 1, 2, 4, 6, 8};
  const int32_t firstDay = DayOf(timestamp);
  // The event expected on a day, or an empty text for none. Day 15 is day 1 of the second round:
  // in a winter round nothing runs yet, as its race has days 2 to 8, while the other race, with
  // days 0 to 6, is running.
  const auto raceOn = [&](int32_t day) -> std::string {
    const int dayOfRound = (day - firstDay) % 14;
    const std::chrono::year_month_day begin{std::chrono::sys_days(std::chrono::days(day - dayOfRound))};
    if (winterMonths.contains(unsigned(begin.month())))
      return dayOfRound >= 2 && dayOfRound < 9 ? "winter_race" : "";
    return dayOfRound < 7 ? "spooky_race" : "";
  };
  for (int days = 0; days < 365; days += 3) {  // with which each day of a round has its turn within six weeks
    SCOPED_TRACE(ToDateText(FromUnixTimeStampSeconds(timestamp)));
    std::string running;
    for (const auto& event : player->Do<TRpcMethod::get_events_state>().activeAndUpcomingEvents) {
      if (event->prefab->globalEvent == schema::UniqueEvent::None) continue;
      // Upcoming events are checked too, against the day on which they begin, so a wrong plan
      // shows before it takes effect.
      EXPECT_EQ(event->prefab->id, raceOn(DayOf(event->startsAtSeconds)));
      if (event->startsAtSeconds <= timestamp) running += *event->prefab->id;
    }
    // The names of the running events are joined, so the comparison fails for a wrong event, for
    // two at once, and for one that is missing or runs on a day without any.
    EXPECT_EQ(running, raceOn(DayOf(timestamp)));
    Pass(std::chrono::days(3));
  }
}

}  // namespace
}  // namespace zr
