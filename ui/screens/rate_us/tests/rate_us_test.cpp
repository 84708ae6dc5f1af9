/*
 * Drives the plea for a rating through the screen stack and checks what the answers leave behind.
 * The first test opens the plea directly and reads the client profile, the second buries it under
 * other screens, and the third lets a won league race bring it up in the garage.
 */
#include "foundation/settings/network_settings.h"
#include "schema/enumerations/events.h"
#include "server/profile/profile.h"
#include "ui/screens/garage/menu/garage_screen.h"
#include "ui/screens/rate_us/rate_us_screen.h"
#include "ui/screens/results/tests/results_test.h"

namespace zr {
namespace {

using RateUsTest = ScreenTest;

TEST_F(RateUsTest, RemembersAPostponementAndARating) {
  StartGame();
  EXPECT_GT(*Profile::Client().lastSessionTimestamp, 0);
  const auto answer = [this](std::string_view button) {
    RateUsScreen::Open(AnalyticEventRate::ShowReason::Race);
    Pass(0.5f);
    Click(button);
  };

  answer("RateUsScreen.notNowBtn");
  constexpr int day = 86400;
  // 86399 seconds into a day is 23:59:59 UTC, the last second of the day of the answer.
  EXPECT_EQ(int(Profile::Client().unlockRateusTimestamp) % day, day - 1);
  EXPECT_FALSE(Profile::Client().wasRated);

  // Two days ahead lies beyond the end of today, so closing the plea must not pull the later date
  // back.
  const double afterAnAbsence = UnbiasedTime::ToUnixSeconds() + 2 * day;
  Profile::Client().unlockRateusTimestamp = afterAnAbsence;
  answer("RateUsScreen.closeBtn");
  EXPECT_EQ(Profile::Client().unlockRateusTimestamp, afterAnAbsence);

  answer("RateUsScreen.rateBtn");
  EXPECT_TRUE(Profile::Client().wasRated);
}

TEST_F(RateUsTest, AnAnswerAlsoCountsForABoxThatWasUnpackedAboveThePlea) {
  StartMidGame();
  NetworkSettings::Instance().storeLink = "https://store.example/apps";
  Profile::Client().canShowRateUs = true;
  RateUsScreen::Open(AnalyticEventRate::ShowReason::Race);
  for (const char* page : {"LeagueScreenV4", "UnpackScreen"}) {
    Pass(1);
    ScreensByName::Push(page);
  }
  // Both covering screens go, so the single answer below must leave the garage on top, with no
  // second plea over it.
  for (int page = 0; page < 2; page++) {
    Pass(1);
    Stack().PopScreen();
  }
  Pass(1);
  Click("RateUsScreen.notNowBtn");
  Pass(1);
  EXPECT_TRUE(ScreensByName::IsTop("GarageScreen"));
}

using RateUsAfterARace = ResultsTest;

TEST_F(RateUsAfterARace, TheBestOfALeagueRaceIsAskedBackInTheMenu) {
  NetworkSettings::Instance().storeLink = "https://store.example/apps";
  Await(ExampleRaces::RaceLeague(schema::TRaceGoalType::RaceCup, Outcome::Win));
  ClickTo("LeagueSoloBottomView.nextButton", "LeaguesRewardScreen_V2");
  Pass(2);
  Click("LeaguesRewardScreen_V2.btnNext");
  AwaitGarage();
  // Brings the garage to the top, where the plea is expected to appear.
  Stack().PopScreenTo<GarageScreen>();
  AwaitScreen("RateUsScreen");
}

}  // namespace
}  // namespace zr
