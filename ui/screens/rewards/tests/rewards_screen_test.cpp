/*
 * Drives the rewards screen with clicks and frames, and checks what it shows and when its callers
 * hear back. Open files a request whose callback appends one letter to a string, so that string
 * records which requests were answered and in what order. Counts reads the numbers off the icons
 * in the list.
 */
#include "ui/screens/rewards/rewards_screen.h"
#include "server/profile/profile.h"
#include "ui/tests/screen_driver.h"
#include "ui/widgets/resources/profile_values.h"
#include "ui/widgets/resources/resource_icons.h"
#include "ui/widgets/resources/reward_mover.h"

namespace zr {

namespace {

struct Rewards : ScreenTest {
  std::string collected;

  void SetUp() override { ASSERT_NO_FATAL_FAILURE(StartMidGame()); }
  void Open(RewardScreens::Request request, char name = 'a') {
    request.onCollect = [this, name] { collected += name; };
    Upward<RewardScreens>::Get().Open(std::move(request));
    Frames(3);
  }
  static std::vector<std::string> Counts() {
    std::vector<std::string> counts;
    // Only currency icons are read, so a reward drawn in another way, such as the small box, adds
    // no entry.
    for (const auto& icon : Find("RewardListView.content")->GetAllInChildren<UIIconCurrency>())
      counts.push_back(icon->CountLabel()->text);
    return counts;
  }
  using Texts = std::vector<std::string>;
};

// Requests a and b wait for the player, while c, which the car filter empties, and d, which is
// empty from the start, are answered at once; hence "cdab". The two coin rewards of a merge into 5
// + 12000 = 12005, and going back does not dismiss them.
TEST_F(Rewards, EveryCallerHearsBackInTurn) {
  Open({.rewards = {"Coin#5", "Coin#12000", "small_box_1"}}, 'a');
  Open({.rewards = {"Gear#7", "small_box_1"}}, 'b');
  Open({.rewards = {"Paceblade_V01"}, .filterCars = true}, 'c');
  Open({}, 'd');
  EXPECT_TRUE(log.Take("Can't open for empty rewards"));
  ScreenController::BackScreen();
  EXPECT_EQ(Counts(), Texts{"12005"});
  Click("RewardsScreenView.collectBtn");
  Frames(3);
  EXPECT_EQ(Counts(), Texts{"7"});
  Click("RewardsScreenView.collectBtn");
  EXPECT_EQ(collected, "cdab");
  EXPECT_FALSE(RewardsScreen::InStack());
}

// Both requests are answered without a click, even the second, which carries an additional text.
TEST_F(Rewards, SomeMoneyOrPartsNeedNoPage) {
  Open({.rewards = {"Coin#5", "MuscleBasic#4"}});
  Open({.rewards = {"Coin#5"},
        .desc = {.additionalText = "Nearly there", .additionalCurrencyReward = "Coin#15"}},
       'b');
  EXPECT_EQ(collected, "ab");
  EXPECT_FALSE(RewardsScreen::InStack());
}

TEST_F(Rewards, ShowsThemOneByOneBeforeTheSummary) {
  Open({.rewards = {"Coin#1", "Gear#2"}, .desc = {.onlyFirstStep = true}});
  const Ref<SceneObject> description = Find("RewardsScreenView.descriptionLabel");
  for (const char* count : {"1", "2"}) {
    EXPECT_EQ(Counts(), Texts{count});
    EXPECT_FALSE(description->IsActiveInHierarchy());  // these have none, and so no bar for it
    Click("RewardsScreenView.proceedBtn");
  }
  EXPECT_EQ(Counts(), (Texts{"1", "2"}));
  EXPECT_TRUE(description->IsActiveInHierarchy());
  Click("RewardsScreenView.collectBtn");
  Pass(0.5f);
  // A lone reward gets no summary after it, so proceed is enough to collect it.
  Open({.rewards = {"Coin#1"}, .desc = {.onlyFirstStep = true}}, 'b');
  Click("RewardsScreenView.proceedBtn");
  EXPECT_EQ(collected, "ab");
}

TEST_F(Rewards, CountsUpToTheTotalsAfterAnAd) {
  Open({.rewards = {"Coin#100"},
        .rewardType = RewardScreens::RewardType::AdsX3,
        .onAdSuccessShown = [](auto onRewards, auto onDone) {
          onDone(nullptr);
          onRewards({"Coin#200"});
        }});
  const Ref<SceneObject> collect = Find("RewardsScreenView.collectBtn");
  EXPECT_FALSE(collect->IsActive());
  Click("WatchAdActionButton.actionButton");
  SitOutBreak();
  ASSERT_TRUE(FramesUntil([&] { return collect->IsActive(); }, 60));
  // Leaves time for the animation and for the count-up to 100 + 200 = 300.
  Pass(2);
  EXPECT_EQ(Counts(), Texts{"300"});
}

TEST_F(Rewards, IconsFlyIntoTheBarWhichCountsUp) {
  Open({.rewards = {"Coin#53", "small_box_1"}});
  Click("RewardsScreenView.collectBtn");
  const Ref<BaseUIProfileValue> coins =
      Find("WidgetsTopInfoController.glintgoldPanel")->Get<BaseUIProfileValue>();
  // The profile already holds the 53 coins, but the bar leaves them out until the icons have
  // landed.
  EXPECT_EQ(coins->CurrentValue(), Profile::Coins() - 53);
  Pass(0.4f);
  EXPECT_GT(Stack().Top()->Object().GetAllInChildren<RewardMover>().size(), 1u);
  Pass(2);
  EXPECT_EQ(coins->CurrentValue(), Profile::Coins());
  EXPECT_TRUE(Stack().Top()->Object().GetAllInChildren<RewardMover>().empty());
}

}  // namespace

}  // namespace zr
