/*
 * Plays short races through the game's managers and compares the events that come out with exact
 * values. The race tests let the race run for two seconds, raise signals by hand and end the race
 * directly, so the numbers are known beforehand. The matchmaking test needs no race and sends
 * signals alone. The meter test drives a meter with frames of a chosen length.
 */
#include "services/events/race/race_events.h"
#include "analytics/race/meters.h"
#include "meta/campaign/campaign_manager.h"
#include "meta/leagues/league_manager.h"
#include "platform/core/time.h"
#include "race/car/controller/car_controller.h"
#include "race/car/processor/car_drift_manager.h"
#include "race/gameplay/collidables/collidable.h"
#include "race/session/definitions/race_list.h"
#include "race/session/events/race_events_mediator.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/participants/player_context.h"
#include "race/session/scene/race.h"
#include "race/session/scene/race_starter.h"
#include "schema/types/campaign.h"
#include "schema/types/leagues_calls.h"
#include "schema/types/matchmaking.h"
#include "schema/types/rpc.h"
#include "services/upward/online_race_facts.h"
#include "testing/analytics_test.h"

namespace zr {
namespace {

// Sets up what the race tests share. They send no driving input, so the autopilot is switched on
// before a race starts.
class RaceEventsTest : public AnalyticsTest {
 protected:
  RaceEventsTest() {
    StartAsAdult();
    RaceStarter::SetAutopilot(true);
  }
  void DriveTwoSeconds() {
    // A failed ASSERT leaves this helper but not the test that called it, which then runs on.
    ASSERT_TRUE(FramesUntil([] { return RaceEndController::RaceTime() >= 2; }));
  }
  // Ends the race through the controller, so that no test has to drive a whole lap.
  static void Finish() {
    RaceEndController::Instance()->EndRace(PlayerContext::Player(), RaceEndType::ReachFinish);
  }
};

TEST_F(RaceEventsTest, ReportsACampaignRaceOnceWithHowItWasDriven) {
  const CampaignRacePtr race = CampaignManager::Instance()->Tiers().at(0)->Chapters().at(0)->Races().at(0);
  // A leftover id of 28 characters. This race does not run as a network client, so the start must
  // replace it, which the check for 36 characters below proves.
  AnalyticEventRaceStart::GameSessionId() = "a match that came to nothing";
  CampaignManager::Instance()->StartRace(race);
  DriveTwoSeconds();

  CarController& car = *PlayerContext::Car();
  // Three drifts go in and two come out. The first is rounded from 1.254 to 1.25 and its stage 3
  // is reported as "green_zone". The second was not made by input and is left out. The third has
  // no bonus data and becomes "overdrift".
  const DriftBonusData best{.stage = 3};
  for (const DriftApplyData& drift :
       {DriftApplyData{.time = 1.254f, .isByInput = true, .bonusData = &best}, DriftApplyData{.time = 2},
        DriftApplyData{.time = 99, .isByInput = true}})
    CarDriftManager::onStopDrift.SafetyInvoke(car, drift);
  AnalyticEventRaceEnd::onRefillNitroBar.SafetyInvoke();
  RaceEventsMediator& bus = *RaceEventsMediator::Instance();
  // Two crash signals are raised, yet the event must hold a single crash, put down to a bot and
  // not to a wall.
  bus.onDestructed.SafetyInvoke(*car.GetCollidable(), {});
  bus.onTakedownByCar.SafetyInvoke(Race::Instance()->Opponents().at(0)->currentCarController, car);
  Finish();
  // A campaign race completes by itself at the finish, so this is a second call. One event must
  // still be all that is sent, even after five more frames.
  AnalyticEventRaceEnd::Complete();
  Frames(5);

  // Stops the test here unless there is one event of each kind, since the next line reads the
  // first of both.
  ASSERT_EQ(std::pair(SentEvents("race_start").size(), SentEvents("race_end").size()),
            std::pair(size_t(1), size_t(1)));
  const Json start = SentEvents("race_start")[0], end = SentEvents("race_end")[0];
  EXPECT_EQ(Pick(start, {"game_mode", "campaign_race_id", "campaign_tier", "targets_count", "controls"}),
            R"(["Campaign","1.1",1,3,"buttons"])");
  EXPECT_EQ(start["number_bots"].AsInteger(), std::ssize(Race::Instance()->Opponents()));
  EXPECT_EQ(start["race_uid"].AsText().size(), 36u);
  EXPECT_EQ(end["race_uid"], start["race_uid"]);
  // The ping median is 0 because that meter starts only for a connected network client. The
  // trophies are 0 because this is no league race.
  EXPECT_EQ(Pick(end, {"nitro_bars", "died_by_bots", "died_by_walls", "fps_median", "ping_median",
                       "trophies_earned"}),
            "[1,1,0,50,0,0]");
  EXPECT_EQ(Json::Parse(end["died_data"].AsText()).Items().size(), 1u);
  EXPECT_EQ(end["drift_data"].AsText(), R"([{"num":1,"drift_time":1.25,"drift_minigame":"green_zone"},)"
                                        R"({"num":2,"drift_time":99.0,"drift_minigame":"overdrift"}])");
  EXPECT_EQ(Json::Parse(end["campaign_objective_detail"].AsText()).Items().size(), 2u);
  EXPECT_EQ(SentEvents("expense").size(), race->Prefab().costInTickets > 0 ? 1u : 0u);
  EXPECT_EQ(SentEvents("ftue_funnel_campaign_race_1.1_start").size(), 1u);
}

TEST_F(RaceEventsTest, ALeagueRaceWaitsForItsTrophiesAndItsResultScreen) {
  LeagueManager& league = *LeagueManager::Instance();
  // The status must be there before the race starts. Without it the recorder would not treat this
  // as a league race and would not wait for the trophies.
  league.UpdateStatus();
  ASSERT_TRUE(FramesUntil([&] { return league.LeagueStatus() != nullptr; }));
  league.SetLeagueRaceStartTrophies(100);
  RaceEndController::SetMode(schema::TRaceMode::League);
  RaceStarter::StartLocalRace(
      RaceListAsset::AllRaces().GetRaceByCodeName(RaceListAsset::multiplayerRaceCodeName));
  DriveTwoSeconds();
  Finish();
  // The trophies are now known, but a league race must still hold its event back until Complete is
  // called.
  LeagueManager::onUpdateLeagueStatus.SafetyInvoke({.trophies = 130});
  EXPECT_TRUE(SentEvents("race_end").empty());

  AnalyticEventRaceEnd::Complete();
  // 130 trophies less the 100 at the start give 30, and seven bots and the player make 8. The
  // objectives are null because only campaign races fill them.
  EXPECT_EQ(
      Last("race_end", {"trophies_earned", "number_players", "number_bots", "campaign_objective_detail"}),
      "[30,8,7,null]");
  EXPECT_EQ(All("mm_to_race", "step_name"), R"(["RaceStart"])");
}

// Of the five signals that could end a search, two may count. The error comes before any search,
// the cancel with `false` reports no end, and the cancel after the timeout finds the search
// already ended. That leaves the timeout for the first search and the last cancel for the second.
TEST_F(RaceEventsTest, EndsEachMatchmakingOnce) {
  schema::TStartRaceSearchResponse timedOut{.searchResult = schema::TRaceSearchResult::timed_out};
  OnlineRaceFacts::onMatchmakingError.SafetyInvoke({});  // none is in progress
  OnlineRaceFacts::onMatchmakingStart.SafetyInvoke();
  OnlineRaceFacts::onMatchmakingUserCancel.SafetyInvoke(false);
  NetworkServiceManager::onRaceSearchResult.SafetyInvoke(timedOut);
  OnlineRaceFacts::onMatchmakingUserCancel.SafetyInvoke(true);
  OnlineRaceFacts::onMatchmakingStart.SafetyInvoke();
  OnlineRaceFacts::onMatchmakingUserCancel.SafetyInvoke(true);

  EXPECT_EQ(SentEvents("matchmaking_start").size(), 2u);
  EXPECT_EQ(All("matchmaking_end", "reason"), R"(["timed_out","user_canceled"])");
  EXPECT_FALSE(SentEvents("matchmaking_end").at(0)["objective"].AsText().empty());
}

using MeterTest = WorldTest;

// At half time scale the frames are skipped, so average and median are 0. At full scale four
// frames of 1/256 second give an average of 256, while the median stops at the last slot, 119. A
// 256th is exact in binary, so the average can be compared as text. Using one meter twice also
// shows that StartMeter begins afresh.
TEST_F(MeterTest, SkipsSlowedFramesAndCountsVeryFastOnesInTheLastSlot) {
  AnalyticsFPSMeter& meter = SceneObject::Create("meter").Add<AnalyticsFPSMeter>();
  for (const auto& [scale, expected] : {std::pair{0.5f, "[0.0,0]"}, {1.0f, "[256.0,119]"}}) {
    Time::SetScale(scale);
    meter.StartMeter();
    Frames(4, 1.0 / 256);
    Json event;
    meter.StopMeterAndFillFPS(event);
    EXPECT_EQ(Pick(event, {"fps_avg", "fps_median"}), expected);
  }
}

}  // namespace
}  // namespace zr
