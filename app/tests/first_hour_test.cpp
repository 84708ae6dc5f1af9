/*
 * Plays one long game through the intro, campaign, leagues, shop, daily reward and daily
 * challenge. The test hands PlayUntil a goal and an errand; an errand looks at the top screen,
 * taps at most one control and returns, so it gets anywhere only by being called again and again.
 * The errands share hasImprovedCar, which the upgrade screen sets and a race clears. Possessions
 * are compared across the restart before the daily reward is taken, as that could change them.
 */
#include "app/race_server_program.h"
#include "app/tests/fast_race_servers.h"
#include "foundation/upward/tutorial_state.h"
#include "meta/campaign/campaign_manager.h"
#include "meta/features/features_locker.h"
#include "meta/login/daily_reward_service.h"
#include "meta/registry/services_manager.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/scene/race.h"
#include "race/session/scene/race_starter.h"
#include "server/profile/profile.h"
#include "testing/event_calendar.h"
#include "ui/framework/screens/screens_by_name.h"
#include "ui/matchmaking/network_game.h"
#include "ui/tutorial/lessons/tests/lesson_player.h"
#include "ui/tutorial/scripted/tests/intro_player.h"

namespace zr {
namespace {

// What a new player does first, as one game on one account, against a real game server and real race servers. The player
// drives the intro race, does what the lessons point at, and otherwise only taps named controls. The AI drives the other
// races, and some are lost.
class FirstHour : public LessonPlayer {
 protected:
  void Frame(double seconds) override {
    // The game server is a process on the wall clock, so frames during a search must last their
    // real length; otherwise game time would rush ahead of its answer.
    if (NetworkGame::Instance().IsSearching())
      std::this_thread::sleep_for(std::chrono::duration<double>(seconds));
    raceServers.Frame(world, seconds);
    if (Race::Instance()) hasImprovedCar = false;
  }

  void StartGameAndPlayIntro() {
    constexpr double longestIntro = 240;  // seconds
    BeginSession();
    StartServer(raceServers.GameServerOptions(0));
    // At speed 6, six game seconds pass in one real second, so a timeout counted in game time
    // would run out after a sixth of its length.
    StretchNetworkTimeouts(FastRaceServers::speed);
    world.LoadScene("Init");
    ASSERT_NO_FATAL_FAILURE(PassAgeGate());
    IntroPlayer player;
    // The comma expression gives the player one order per check and yields false, so frames go on
    // until IsDone.
    ASSERT_TRUE(FramesUntil([&] { return IntroPlayer::IsDone() || (player.Obey(), false); }, longestIntro));
    drivesRaces = true;
    RaceStarter::SetAutopilot(true);
  }

  // --- the player's errands, one tap at a time ---

  // On a screen that the way names, the tap goes to its control. Any other screen is left.
  void GoOn(const std::map<std::string_view, std::string>& way) {
    // The named control goes in front of the closing ones, so it wins whenever it is tappable; if
    // it isn't, the screen is closed instead. Names match by their ending: ".buyBtn" fits any
    // view's buyBtn, while "CarListCardView.button" doesn't fit "CarListCardView.button[1]".
    std::vector<std::string> wanted{"closeBtn", "btnClose", "closeButton", "buttonClose", "btnBack"};
    for (const auto& [screen, control] : way)
      if (ScreensByName::IsTop(screen)) wanted.insert(wanted.begin(), control);
    const std::vector<std::string> controls = NamedControls::Tappable();
    for (const std::string& ending : wanted)
      for (const std::string& control : controls)
        if (control.ends_with(ending)) return Click(control);
  }

  // Needs the full name, unlike GoOn, which compares endings.
  static bool IsTappable(const std::string& control) {
    return std::ranges::count(NamedControls::Tappable(), control) > 0;
  }

  void ImproveCar() {
    const std::string upgrade = "UpgradeScreenView.upgradeLevelBtn";
    const std::string confirmation = "UpgradeScreenView.confirmLevelupBtn";
    // Judged only on this screen; elsewhere the flag keeps its value. When it turns true, GoOn
    // below finds neither button and falls back to closing the screen.
    if (ScreensByName::IsTop("UpgradeScreen"))
      hasImprovedCar = !IsTappable(upgrade) && !IsTappable(confirmation);  // the money is spent
    GoOn({{"GarageScreen", "VehiclesButtonView.button"},
          {"CarListScreen", "CarListCardView.button"},
          {"UpgradeScreen", IsTappable(confirmation) ? confirmation : upgrade}});
  }

  void RaceInCampaign() {
    // Until the car list is unlocked there is no way to the upgrade screen, so the player races
    // with the car as it is.
    if (!hasImprovedCar && FeaturesLocker::IsUnlocked(Feature::CarListScreen)) return ImproveCar();
    const std::string race = "CampaignChapterRaceView.button";
    std::string newestRace = race;
    // Stops at the first gap: with the plain name, [1] and [2] tappable, i ends at 3 and [2] is
    // chosen.
    for (int i = 1; IsTappable(Format("{0}[{1}]", race, i)); ++i) newestRace = Format("{0}[{1}]", race, i);
    GoOn({{"GarageScreen", "CampaignButtonView.button"},
          {"CampaignMainScreen", "CampaignChapterView.button"},
          {"CampaignChapterScreen", newestRace},
          {"CampaignRaceInfoPopUp", "CampaignRaceInfoPopUpView.raceButton"}});
  }

  // The lessons wait in the garage, to which the player returns after each race.
  void RaceInLeague() {
    if (!hasImprovedCar) return ImproveCar();
    GoOn({{"GarageScreen", "LeaguesButtonUnlockedView.button"},
          {"LeagueModeScreen", "LeagueModeView.button"},
          {"LeagueScreenV4", "LeagueScreenV4.playBtn"}});
  }

  void BuyGears() {
    GoOn({{"GarageScreen", "WidgetsTopInfoController.btnGlintgold"},
          {"ShopScreenWithTabs", "ShopItemBox.button[3]"},
          {"ShopApprovePopUp", ".buyBtn"}});
  }

  void TakeDailyReward() {
    GoOn({{"GarageScreen", "DailyRewardsButtonView.button"},
          {"DailyRewardScreen", "DailyRewardScreen.buttonGet"}});
  }

  void RaceInDailyChallenge() {
    GoOn({{"GarageScreen", "ChallengesButtonView.button"},
          {"EventHUBScreen", "EventHUBView.dailyChalenge"},
          {"DailyChallengeScreen", "DailyChallengeView.raceButton"}});
  }
  static bool IsInDailyChallenge() {
    return Race::Instance() && RaceEndController::CurrentMode() == schema::TRaceMode::DailyChallenge;
  }

  void GoToGarage() {
    // The garage on top is not enough: the game must also have left the race server before the
    // next errand starts. The empty way leaves GoOn only the closing controls.
    ASSERT_TRUE(PlayUntil([] { return !UNetwork::IsClient() && ScreensByName::IsTop("GarageScreen"); },
                          [this] { GoOn({}); }));
  }

  EventCalendar calendar{EventCalendar::winterEnded};  // a Friday; any car may enter Saturday's challenge
  FastRaceServers raceServers;
  bool hasImprovedCar = false;  // since the last race
};

TEST_F(FirstHour, LeadsFromTheAgeGateThroughEveryModeIntoTheNextDay) {
  ASSERT_NO_FATAL_FAILURE(StartGameAndPlayIntro());
  ASSERT_TRUE(
      PlayUntil([] { return FeaturesLocker::IsUnlocked(Feature::Leagues); }, [this] { RaceInCampaign(); }));
  ASSERT_TRUE(PlayUntil([] { return Tutorial().IsTutorialComplete(); }, [this] { RaceInLeague(); }));
  EXPECT_EQ(tutorialBoxesGot, 1);
  // This goal is met as soon as the game is a client, so GoToGarage has to follow.
  ASSERT_TRUE(PlayUntil(&UNetwork::IsClient, [this] { RaceInLeague(); }));
  ASSERT_NO_FATAL_FAILURE(GoToGarage());

  ASSERT_TRUE(PlayUntil(
      [] { return CampaignManager::Instance()->GetChapterById("chapter_1")->IsLastRaceCompleted(); },
      [this] { RaceInCampaign(); }));
  ASSERT_NO_FATAL_FAILURE(GoToGarage());
  EXPECT_GT(Profile::Instance()->CarList().size(), 1u);
  const int gears = Profile::Gears();
  // Any rise will do, so the test doesn't depend on the size of the pack.
  ASSERT_TRUE(PlayUntil([=] { return Profile::Gears() > gears; }, [this] { BuyGears(); }));
  ASSERT_NO_FATAL_FAILURE(GoToGarage());

  const auto possessions = [] {
    return std::tuple(Profile::Gears(), Profile::Coins(), Profile::Instance()->CarList().size());
  };
  const auto before = possessions();
  calendar.MoveTo(EventCalendar::winterEnded + 1);
  Restart();
  EXPECT_EQ(possessions(), before);
  const Living collector;
  bool hasCollected = false;
  DailyRewardService& dailyReward = *ServicesManager::GetDailyRewardService();
  // Counts as collected only when no further reward is waiting; until then the errand goes on.
  dailyReward.onRewardCollected.Add(&collector, [&] { hasCollected = !dailyReward.HasReward(); });
  ASSERT_TRUE(PlayUntil([&] { return hasCollected; }, [this] { TakeDailyReward(); }));
  ASSERT_TRUE(PlayUntil(&IsInDailyChallenge, [this] { RaceInDailyChallenge(); }));
  ASSERT_NO_FATAL_FAILURE(GoToGarage());
}

}  // namespace
}  // namespace zr
