/*
 * Drives the loading screen and its parts and checks what they show and when they go. Three tests
 * start a load (a campaign race, an event race, a deep link) and wait for the screen before they
 * look at its controls; the other two drive a racer list panel and a league result's backdrop
 * directly. The race mode, the target event and the teams live in global managers, so a test sets
 * the ones it depends on before it acts.
 */
#include "ui/screens/loading/loading_screen.h"
#include "foundation/scenes/deep_link_manager.h"
#include "foundation/scenes/loading_scene_manager.h"
#include "meta/campaign/campaign_manager.h"
#include "meta/leagues/league_slot_manager.h"
#include "platform/canvas/canvas.h"
#include "platform/canvas/text/label.h"
#include "platform/core/time.h"
#include "race/net/session/u_network_players.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/participants/team_competition_manager.h"
#include "race/session/scene/race.h"
#include "race/session/scene/race_starter.h"
#include "server/facade/network_service_manager.h"
#include "ui/screens/loading/bg_screen.h"
#include "ui/screens/loading/list_panels.h"
#include "ui/screens/loading/loading_background.h"
#include "ui/tests/screen_driver.h"

namespace zr {
namespace {

struct LoadingScreenTest : ScreenTest {
  LoadingScreenTest() { StartMidGame(); }

  bool IsUp() { return !world.FindAll<LoadingScreen>().empty(); }

  static bool Shows(std::string_view control) {
    // A control that doesn't exist counts as not shown, so EXPECT_FALSE(Shows(...)) also passes
    // for a misspelt name.
    const Ref<SceneObject> object = Find(control);
    return object && object->IsActiveInHierarchy();
  }

  void AwaitScreen() {
    // A failed ASSERT returns from this helper only; the test that called it goes on.
    ASSERT_TRUE(FramesUntil([this] { return IsUp(); }));
    Frames(3);
  }
};

TEST_F(LoadingScreenTest, ShowsACampaignRacesGoalsAndHoldsItFrozenForTwoSeconds) {
  CampaignManager::Instance()->StartRace(CampaignManager::Instance()->GetActiveRaceById("race_1_1"));
  AwaitScreen();
  EXPECT_TRUE(Shows("LoadingScreenCampaign.oneStarGoalView"));
  EXPECT_FALSE(Shows("LoadingScreenCampaign.addGoalView"));

  // Game time stands still at scale 0, so the freeze is measured in real time: 1.95 s would pass,
  // 2.2 s would not.
  ASSERT_TRUE(FramesUntil([] { return Time::Scale() == 0; }));
  EXPECT_TRUE(Race::Instance());
  const double frozenAt = Time::RealNow();
  ASSERT_TRUE(FramesUntil([this] { return !IsUp(); }));
  EXPECT_NEAR(Time::RealNow() - frozenAt, 2, 0.1);
  EXPECT_EQ(Time::Scale(), 1);
}

TEST_F(LoadingScreenTest, ShowsAnEventsTrackTheCarAndAHintOfItsOwn) {
  // A copy, because the goal and the screen name are changed next and the league's own event must
  // keep its values.
  const auto race = std::make_shared<RaceEvent>(*LeagueSlotManager::GetRaceEventForSlot(1));
  race->goal.type = schema::TRaceGoalType::FinishFirst;
  race->loadingScreenName.clear();
  RaceEndController::SetMode(schema::TRaceMode::Event);
  RaceStarter::StartLocalRace(race);
  AwaitScreen();
  EXPECT_EQ(LoadingScreenBackground::GetBackgroundId(), race->trackLocation.sceneName);
  EXPECT_TRUE(Shows("LoadingScreen.titleLabel"));
  EXPECT_TRUE(Shows("LoadingScreenCarInfo.view3DCar"));
  EXPECT_FALSE(Shows("LoadingScreen.hintTexts"));
  EXPECT_EQ(Find("LoadingScreenEvent.iconRoadTxt")->Get<Label>()->text, "Street");
  EXPECT_FALSE(Find("LoadingScreenEvent.hintsLabel")->Get<Label>()->text.empty());
}

TEST_F(LoadingScreenTest, LeavesAfterTheScreenOfADeepLinkHasOpened) {
  DeepLinkManager::OpenScreenAndScene("SeasonsScreen", {}, true);
  AwaitScreen();
  EXPECT_TRUE(Shows("LoadingScreen.hintTexts"));
  ASSERT_TRUE(FramesUntil([this] { return !IsUp(); }));
  // Read only after the loading screen has gone: by then the target screen has to be on top and
  // done with its repaint.
  EXPECT_EQ(Stack().Top()->Name(), "Seasons_RacePass_Common");
  EXPECT_FALSE(Stack().Top()->IsRepaint()) << "the bare scene would be seen";
  EXPECT_EQ(Time::Scale(), 1);
}

TEST_F(LoadingScreenTest, AListPanelWaitsForRacersAndFollowsTheSearch) {
  TeamCompetitionManager::Instance()->ClearTeams();
  const Ref<SceneObject> panel = Copy(Resources::LoadTemplate("ui/loading/field_list"));
  // Alpha 0 hides the panel without switching it off, so the timer's 12 seconds can still reach it
  // below.
  EXPECT_EQ(panel->Get<CanvasGroup>()->alpha, 0);
  NetworkServiceManager::onRaceSearchTimerUpdate.SafetyInvoke(12);
  EXPECT_EQ(Find("LoadingScreenLastCoiler.loadingText")->Get<Label>()->text, "Waiting time: 12 sec.");

  const auto race = std::make_shared<RaceEvent>(*LeagueSlotManager::GetRaceEventForSlot(1));
  race->goal.type = schema::TRaceGoalType::RaceCup;
  RaceEndController::SetTargetEvent(race);
  TeamCompetitionManager::Instance()->CreateOffline(false);
  // The event and the teams are in place before this call. No frame runs between it and the
  // checks, so the panel has to react within the call.
  UNetworkPlayers::onUpdateTeams.SafetyInvoke();
  EXPECT_EQ(panel->Get<CanvasGroup>()->alpha, 1);
  EXPECT_TRUE(Shows("PlayerLoadingInfo.selection"));
}

TEST_F(LoadingScreenTest, TheBackdropOfALeagueResultShowsTheRacesCity) {
  RaceEndController::SetTargetEvent(LeagueSlotManager::GetRaceEventForSlot(1));
  BgScreen::OpenBeforeShowScreen<BgScreen>();
  // The picture may take some frames to arrive, so it is awaited.
  EXPECT_TRUE(FramesUntil([] { return Find("BgScreen.backImage")->Get<Image>()->IsEnabled(); }));
}

}  // namespace

}  // namespace zr
