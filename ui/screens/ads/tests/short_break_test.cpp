/*
 * Drives the short break through the ads manager and counts how often it reports an end and a
 * payment. The first test covers closing early, watching to the end and asking again too soon; the
 * second covers a screen on top and a stack that is replaced.
 */
#include "foundation/scenes/deep_link_manager.h"
#include "schema/enumerations/common.h"
#include "server/profile/profile.h"
#include "services/ads/ads_manager.h"
#include "testing/sent_events.h"
#include "ui/framework/popups/wait_popup_screen.h"
#include "ui/screens/ads/short_break_screen.h"
#include "ui/tests/screen_driver.h"

namespace zr {
namespace {

using ShortBreakTest = ScreenTest;

TEST_F(ShortBreakTest, PaysOnceWhenWatchedAndNothingWhenClosed) {
  StartGame();
  Profile::Client().gdprConsent = schema::TBoolWithNone::True;
  const Ref<BaseScreen> before = Stack().Top();
  const int coins = Profile::Coins();
  int ends = 0, payments = 0;
  auto play = [&] {
    AdsManager::PlayAdAndClaimRewards(
        schema::AdsType::Garage, [&](const AdVideoResult&) { ends++; },
        [&](const auto&, const auto&, AdsManager::Done done) { payments++, done(nullptr); });
  };

  play();
  ASSERT_TRUE(FramesUntil(&ShortBreakScreen::IsActive));
  Pass(1);
  Click("ShortBreakScreen.closeBtn");
  // Longer than the whole break, so a countdown that went on after the click would show up as a
  // payment.
  Pass(4);
  EXPECT_EQ(std::tuple(ends, payments, Profile::Coins()), std::tuple(1, 0, coins));
  EXPECT_EQ(Stack().Top(), before);

  play();
  SitOutBreak();
  ASSERT_TRUE(FramesUntil([&] { return payments > 0; }));
  play();  // the reward is cooling down
  Pass(4);
  // Three requests, but two ends: the closed break and the watched one. The last request adds
  // neither an end nor a payment.
  EXPECT_EQ(std::tuple(ends, payments), std::tuple(2, 1));
  EXPECT_GT(Profile::Coins(), coins);
  EXPECT_EQ(Stack().Top(), before);
  ASSERT_EQ(SentEvents("income").size(), 1u);
  EXPECT_EQ(Pick(SentEvents("income")[0], {"source", "source_id"}), R"(["ad_rv","MainScreen"])");
}

TEST_F(ShortBreakTest, PausesBelowAnotherScreenAndEndsWithItsStack) {
  StartGame();
  Profile::Client().gdprConsent = schema::TBoolWithNone::True;
  int ends = 0, payments = 0;
  const auto play = [&] {
    AdsManager::PlayAd(
        AdsManager::Placement::MainScreen, [&](const AdVideoResult&) { ends++; },
        [&](const AdsManager::Done& done) { payments++, done(nullptr); });
    ASSERT_TRUE(FramesUntil(&ShortBreakScreen::IsActive));
  };

  play();
  ScreensByName::Push("ProfileScreen");
  Pass(4);
  // The wait exceeds the three seconds of the break, so a clock that ran while covered would have
  // ended it by now.
  EXPECT_EQ(std::tuple(ends, payments), std::tuple(0, 0));
  PressBackKey();
  SitOutBreak();
  Pass(1);
  EXPECT_EQ(std::tuple(ends, payments), std::tuple(1, 1));

  play();
  // This takes the break away before its time is up: the end is still reported, but the payments
  // stay at one.
  DeepLinkManager::OpenScreenAndScene("ProfileScreen");
  Pass(4);
  EXPECT_EQ(std::tuple(ends, payments), std::tuple(2, 1));
}

}  // namespace
}  // namespace zr
