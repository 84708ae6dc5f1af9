/*
 * Plays the intro from the age gate to the first car against a running game server, and checks
 * that it ends the same way when lessons are ignored, the game is restarted or the connection is
 * lost. The fixture can replace the whole world in the middle of a test, while files and server
 * remain. Progress comes from PlayUntil, where the player obeys the coach, or from FramesUntil and
 * Pass, where nobody touches anything. Most interrupted runs finish with the check that there is
 * just one car and that its step was saved once.
 */
#include "foundation/dev/tutorial_skip.h"
#include "foundation/settings/network_settings.h"
#include "meta/features/features_locker.h"
#include "meta/tutorial/tutorial_processor.h"
#include "platform/core/time.h"
#include "platform/core/world_state.h"
#include "race/traffic/ambient/statist_car_spawner.h"
#include "server/facade/network_service_manager.h"
#include "server/profile/profile.h"
#include "sound/tests/sound_fixture.h"
#include "ui/framework/screens/screens_by_name.h"
#include "ui/hud/messages/race_intro.h"
#include "ui/hud/screen/hud_screen.h"
#include "ui/screens/first_start/age_gate_screen.h"
#include "ui/tests/screen_driver.h"
#include "ui/tutorial/scripted/tests/intro_player.h"

namespace zr {
namespace {

using enum TutorialStepName;

class IntroTest : public ScreenTest {
 protected:
  IntroTest() {
    StartServer();
    Restart();
  }

  // Only the player's files and the game server are left of what was before.
  void Restart() {
    // Read before the old world is destroyed, and handed to the new one below.
    const std::string server = NetworkSettings::Instance().ServerUrl();
    std::destroy_at(&world);
    // Built in the same storage, so the fixture's world is the new one from here on. The unchanged
    // data folder is what keeps the player's files.
    std::construct_at(&world, World::Settings{.dataFolder = ownContent.Path()});
    Screen::Set(1280, 720);
    NetworkSettings::Instance().UseServer(server);
    WorldState<TutorialSkip>().isOn = false;
    // Forgets the headings and the held key; the constructor also selects English again, now in
    // the new world.
    player = {};
    world.LoadScene("Init");
  }

  void PassAgeGate() {
    // A failed ASSERT only leaves the function it stands in, so callers need this wrapper to stop
    // as well.
    ASSERT_NO_FATAL_FAILURE(ScreenTest::PassAgeGate());
    ASSERT_TRUE(FramesUntil([] { return Tutorial().CurrentStep() == Step1PrepareRace; }));
  }

  bool PlayUntil(const std::function<bool()>& condition) {
    constexpr double longestGame = 240;  // seconds
    // The condition is tested first, so in the frame in which it holds the player does nothing
    // more.
    return FramesUntil([&] { return condition() || (player.Obey(), false); }, longestGame);
  }
  bool IsShowing(TutorialStepName step) {
    // A step can be current before its heading is visible, so both are asked for.
    return Tutorial().CurrentStep() == step && !player.Heading().empty();
  }

  void ExpectFirstCarOnly() {
    EXPECT_EQ(Time::Scale(), 1);
    EXPECT_EQ(Profile::Instance()->CarList().size(), 1u);
    // A step that was played again after an interruption must not be saved twice.
    EXPECT_EQ(std::ranges::count(*Profile::Client().tutorialCompleteSteps, "Step3FirstCar"), 1);
  }

  IntroPlayer player;
};

TEST_F(IntroTest, TeachesEveryLessonAndHandsOverTheFirstCar) {
  ASSERT_NO_FATAL_FAILURE(PassAgeGate());
  ASSERT_TRUE(FramesUntil([&] { return IsShowing(Step1Intro); }));
  EXPECT_FALSE(HUDScreen::RaceIntro()->city.root->IsActive());  // the coach stands there
  ASSERT_TRUE(PlayUntil([] { return Tutorial().IsStepComplete(Step2Statist); }));
  EXPECT_EQ(StatistCarSpawner::GetActiveCarsCount(), 1);
  ASSERT_TRUE(PlayUntil(IntroPlayer::IsDone)) << ToText(Tutorial().CurrentStep());
  // "Keep holding" is missing because this player never lets go of the key between "Drift!" and
  // "Now let go!".
  EXPECT_EQ(player.headings, (std::vector<std::string>{
                                 "Welcome to Zoomrails!", "And we're off!", "Your turn!", "Steer left",
                                 "Steer right", "Nitro!", "Nitro flash!", "Traffic ahead", "Drift!",
                                 "Now let go!", "One more drift", "You're a natural!", "Your first car!"}));
  ExpectFirstCarOnly();

  EXPECT_FALSE(FeaturesLocker::IsUnlocked(Feature::Leagues));
  Pass(0.3f);
  EXPECT_TRUE(Find("LeaguesButtonLockedView.lockedLabel")->Get<Label>()->text.starts_with("Win race "));
}

TEST_F(IntroTest, LessonsThatAreIgnoredEndByThemselves) {
  ASSERT_NO_FATAL_FAILURE(PassAgeGate());
  ASSERT_TRUE(PlayUntil([] { return Tutorial().IsStepComplete(Step1Intro3); }));
  // Nobody obeys here, so the lessons before this one have to run out of time on their own.
  ASSERT_TRUE(FramesUntil([&] { return player.Heading() == "Keep holding"; }, 200));
  Pass(3);
  EXPECT_LT(Time::Scale(), 0.01f);  // this one waits
  ASSERT_TRUE(PlayUntil([&] { return player.Heading() == "One more drift"; }));
  // With the default tapDelay of 1 second, holding for 0.3 doesn't complete the lesson. Drifting
  // is counted in game time, so at a scale of about 0.01 it adds some 0.003 seconds, far below the
  // 0.2 that earn praise.
  for (const bool down : {true, false}) {  // a short tap is no drift yet
    Input::PushKey(Key::Down, down);
    Pass(0.3f);
  }
  const auto hasNextHeading = [&] {
    // The heading may be gone for a while between two lessons, so an empty one doesn't count as
    // the next.
    return !player.Heading().empty() && player.Heading() != "One more drift";
  };
  ASSERT_TRUE(FramesUntil(hasNextHeading, 60));
  EXPECT_EQ(player.Heading(), "Almost there!");  // without praise
  ASSERT_TRUE(PlayUntil(IntroPlayer::IsDone));
}

TEST_F(IntroTest, AsksForTheAgeAgainAfterARestart) {
  ASSERT_TRUE(FramesUntil(&CoppaScreenV4::IsActive));
  Restart();
  PassAgeGate();
}

TEST_F(IntroTest, AsksForTheAgeAgainAfterALostConnection) {
  for (const char* error : {"Server(client side issue)", "Tasks update error", "unexpected RPC response"})
    log.Allow(error);  // of lost calls
  ASSERT_TRUE(FramesUntil(&CoppaScreenV4::IsActive));
  NetworkServiceManager::Instance()->DisconnectAndShowReconnectWindow();
  // No frame has run since the call, so the gate must close within it.
  EXPECT_FALSE(CoppaScreenV4::IsActive());
  PassAgeGate();
}

TEST_F(IntroTest, BeginsAnewWhenTheConnectionIsLostInTheRace) {
  for (const char* error : {"Server(client side issue)", "Tasks update error"})
    log.Allow(error);  // of lost calls
  ASSERT_NO_FATAL_FAILURE(PassAgeGate());
  ASSERT_TRUE(PlayUntil([] { return Tutorial().IsStepComplete(Step2Steering); }));
  NetworkServiceManager::Instance()->DisconnectAndShowReconnectWindow();
  // Lessons that come a second time are simply obeyed again, which is why the list of headings
  // isn't compared here.
  ASSERT_TRUE(PlayUntil(IntroPlayer::IsDone)) << ToText(Tutorial().CurrentStep());
  ExpectFirstCarOnly();
}

TEST_F(IntroTest, ALessonThatIsDroppedGivesTimeBack) {
  ASSERT_NO_FATAL_FAILURE(PassAgeGate());
  ASSERT_TRUE(FramesUntil([this] { return IsShowing(Step1Intro); }));
  EXPECT_TRUE(Heard("hud_tutorial_popup_appear"));
  Pass(2);
  EXPECT_NEAR(Time::Scale(), 0.01f, 1e-4f);
  Tutorial().Clear();
  Pass(1);
  // Exactly 1, not merely close to it: the scale has to be restored, not left somewhere in a fade.
  EXPECT_EQ(Time::Scale(), 1);
}

class InterruptedIntro : public IntroTest, public testing::WithParamInterface<TutorialStepName> {
 protected:
  void PlayToTheStep() {
    ASSERT_NO_FATAL_FAILURE(PassAgeGate());
    ASSERT_TRUE(PlayUntil([this] {
      // For the two garage steps it is enough that they are current; the race steps must also show
      // their heading, so that the break comes in the middle of a lesson.
      const bool isInGarage = GetParam() == Step2Unpacking || GetParam() == Step3FirstCar;
      return isInGarage ? Tutorial().CurrentStep() == GetParam() : IsShowing(GetParam());
    }));
  }
};

TEST_P(InterruptedIntro, GoesOnAfterARestart) {
  ASSERT_NO_FATAL_FAILURE(PlayToTheStep());
  Restart();
  ASSERT_TRUE(PlayUntil(IntroPlayer::IsDone)) << ToText(Tutorial().CurrentStep());
  ExpectFirstCarOnly();
}

TEST_P(InterruptedIntro, GoesOnAfterALostConnection) {
  ASSERT_NO_FATAL_FAILURE(PlayToTheStep());
  StopServer();
  // The player goes on playing without a server until the game notices and falls back to the start
  // scene.
  ASSERT_TRUE(PlayUntil([this] { return world.ActiveScene().Name() == "Start"; }));
  StartServer();
  Pass(1);
  // The game may have reconnected by itself within that second; only if it still waits does the
  // test connect.
  if (world.ActiveScene().Name() == "Start") NetworkServiceManager::Instance()->Connect();
  ASSERT_TRUE(FramesUntil([] { return ScreensByName::InStack("GarageScreen"); }));
  ASSERT_TRUE(PlayUntil(IntroPlayer::IsDone)) << ToText(Tutorial().CurrentStep());
  ExpectFirstCarOnly();
  log.TakeAll();  // of the calls that failed meanwhile
}

// Four steps and two tests make eight cases, named after the step, such as
// GoesOnAfterARestart/Step1Intro.
INSTANTIATE_TEST_SUITE_P(, InterruptedIntro,
                         testing::Values(Step1Intro, Step2DriftKeep, Step2Unpacking, Step3FirstCar),
                         [](const auto& info) { return ToText(info.param); });

}  // namespace
}  // namespace zr
