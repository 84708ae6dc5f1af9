/*
 * Checks that the report of a finished race outlives the game and counts exactly once, that a
 * report which can't be used stays unsent, and which refusal gives one up. The first test kills
 * the game behind the finish line and rebuilds the world on a copy of its data folder. The second
 * writes the reports file by hand, and the last one plays the server's refusals itself.
 */
#include "meta/modes/unanswered_reports.h"
#include "foundation/settings/network_settings.h"
#include "meta/campaign/campaign_manager.h"
#include "meta/challenges/daily_challenge_manager.h"
#include "meta/challenges/weekly_challenge_manager.h"
#include "meta/events/game_events_manager.h"
#include "meta/leagues/league_manager.h"
#include "meta/modes/tests/progression_test.h"
#include "platform/content/storage.h"
#include "race/session/flow/race_result.h"
#include "schema/types/campaign_calls.h"
#include "server/facade/unknown_account.h"
#include "server/tests/game_fixture.h"

namespace zr {
namespace {

// Must be the same name as in unanswered_reports.cpp, or the tests write and watch a file that the
// game doesn't use.
constexpr std::string_view reportsFile = "race_reports.bin";

struct UnansweredReportsTest : ProgressionTest {
  // The game is killed, and starts anew with what its files held.
  void KillAndStartAgain() {
    // The copy is made before the world is destroyed, so nothing that its shutdown writes reaches
    // the new game. The folders are named 1, 2 and so on, one for each start.
    const std::filesystem::path kept = files.Path() / std::to_string(++_starts);
    std::filesystem::copy(world.GetSettings().dataFolder, kept, std::filesystem::copy_options::recursive);
    const std::string server = NetworkSettings::Instance().ServerUrl();
    std::destroy_at(&world);
    std::construct_at(&world, World::Settings{.dataFolder = kept});
    RaceStarter::SetAutopilot(true);
    NetworkSettings::Instance().UseServer(server);
    world.LoadScene("Init");
    AwaitGarage();
  }

  const TemporaryFolder files;

 private:
  int _starts = 0;
};

// The server has either not heard of the race yet, or has counted it in vain.
TEST_F(UnansweredReportsTest, ARaceCountsOnceAlthoughTheGameIsClosedRightBehindTheFinishLine) {
  // The lambdas look up their managers at the time of the call, since the world is rebuilt between
  // the runs.
  const struct {
    const char* name;
    std::function<void()> start;
  } modes[] = {
      {"campaign",
       [] {
         CampaignManager::Instance()->StartRace(CampaignManager::Instance()->GetActiveRaceById("race_1_1"));
       }},
      {"daily challenge",
       [] {
         DailyChallengeManager::Instance()->StartRace(DailyChallengeManager::Instance()->GetDefaultRace());
       }},
      {"weekly challenge", [] { WeeklyChallengeManager::Instance()->StartRace(); }},
      {"championship",
       [] {
         GameEventsManager::Instance()->TryToStartRace(GameEventsManager::Instance()->GetChampionshipEvent());
       }},
      {"league", [] { LeagueManager::Instance()->StartOfflineRace(); }},
  };
  log.Allow("call failed");
  Give({"Ticket#20"});
  for (const auto& mode : modes)
    for (const bool isHeard : {false, true}) {
      SCOPED_TRACE(Format("{0}, heard: {1}", mode.name, isHeard));
      const int races = Profile::Server().completedRaces;
      mode.start();
      ASSERT_NO_FATAL_FAILURE(WinAtOnce());
      ASSERT_TRUE(RaceResult::EndFinishedRace());
      // The frame sends the report and the pause gives the server time to count it, while no frame
      // takes the answer. So the file still exists in both cases.
      if (isHeard) {
        world.Frame(frameSeconds);
        std::this_thread::sleep_for(std::chrono::milliseconds(100));
      }
      EXPECT_TRUE(DataFiles::Exists(reportsFile));
      ASSERT_NO_FATAL_FAILURE(KillAndStartAgain());
      EXPECT_TRUE(FramesUntil([] { return !DataFiles::Exists(reportsFile); }));
      AwaitServer();
      NetworkServiceManager::Instance()->Sync();
      AwaitServer();
      // A lost report would leave races as it was, and one that counted twice would give races +
      // 2.
      EXPECT_EQ(Profile::Server().completedRaces, races + 1);
    }
}

// A damaged file, one of another version, and the report of another account.
TEST_F(UnansweredReportsTest, WhatIsNotForThisGameOrAccountStaysUnsent) {
  const schema::Bytes own = NetworkServiceManager::Instance()->Account().ProfileId(), other{1, 2, 3};
  const std::string request = schema::Encode(schema::TCampaignRaceResultRequest{.raceId = "race_1_1"});
  const schema::Bytes readable(request.begin(), request.end()), unreadable{0xff, 0xff};
  // A new UnansweredReports reads the file in its constructor. A call still awaited from before
  // would also read as sent, so no call may be pending when this is used.
  const auto isSentWith = [](const std::string& bytes) {
    EXPECT_TRUE(DataFiles::Write(reportsFile, bytes));
    UnansweredReports().Send();
    return NetworkServiceManager::IsAwaitingServer();
  };
  const auto fileWith = [](const schema::Bytes& account, schema::TRpcMethod method, schema::Bytes request) {
    schema::RaceReport report{.account = account, .method = int32_t(method), .request = std::move(request)};
    return schema::Encode(
        schema::RaceReports{.reports = {std::make_shared<schema::RaceReport>(std::move(report))}});
  };
  using enum schema::TRpcMethod;
  log.Allow("can't be read");
  EXPECT_FALSE(isSentWith("damaged"));
  // This one and the next two are wrong in one respect each: the request, then the method, then
  // the account.
  EXPECT_FALSE(isSentWith(fileWith(own, campaign_end_race, unreadable)));
  EXPECT_FALSE(isSentWith(fileWith(own, level_up_car, readable)));
  EXPECT_FALSE(isSentWith(fileWith(other, campaign_end_race, readable)));

  // An account that was set aside may come back, and an erased one won't.
  Authenticator& account = NetworkServiceManager::Instance()->Account();
  for (const bool isSetAside : {false, true}) {
    if (isSetAside) {
      // The other account has to be the current one while it is set aside. Then own is current
      // again, so the report belongs to a different account in both rounds.
      account.SetProfileId(other);
      SetAccountAside();
      account.SetProfileId(own);
    }
    EXPECT_TRUE(DataFiles::Write(reportsFile, fileWith(other, campaign_end_race, readable)));
    const UnansweredReports reports;
    // Leads to SendInGarage, which drops the reports of accounts that the device doesn't know.
    GameServerLink::onSyncSuccess.SafetyInvoke();
    EXPECT_EQ(DataFiles::Exists(reportsFile), isSetAside);
  }
  AwaitServer();
  EXPECT_TRUE(isSentWith(fileWith(own, campaign_end_race, readable)));
}

struct RefusedReportTest : GameFixture {};

// A full disk passes, and so does another device that plays on the account. If the server fails over a report each time, the
// player can race nevertheless.
TEST_F(RefusedReportTest, OnlyAReportThatCanNeverCountIsGivenUp) {
  using enum schema::TRpcErrorCode;
  Login();
  log.Allow("campaign_end_race");
  UnansweredReports& reports = UnansweredReports::Current();
  const schema::TCampaignRaceResultRequest request{.raceId = "race_1_1"};
  reports.SendLater(reports.Keep(schema::TRpcMethod::campaign_end_race, schema::Encode(request)));
  // The order matters: after TECHNICAL_ERROR the report is due again and can be sent a second
  // time, while INVALID_REQUEST settles it and leaves nothing to send. Both are answers, so
  // areAnswered is true either way.
  for (const auto reason : {TECHNICAL_ERROR, INVALID_REQUEST}) {
    ASSERT_TRUE(reports.AreDue());
    std::optional<bool> areAnswered;
    reports.Send([&](bool answered) { areAnswered = answered; });
    Next().Refuse(reason);
    ASSERT_TRUE(FramesUntil([&] { return areAnswered.has_value(); }));
    EXPECT_TRUE(*areAnswered);
    EXPECT_EQ(reports.AreDue(), reason == TECHNICAL_ERROR);
  }
}

}  // namespace
}  // namespace zr
