/*
 * Drives the profile's trophy road and the token popup through a simulated screen, with taps,
 * waiting and server answers as a player would meet them. One plain test checks the position
 * arithmetic alone; the others share a fixture that starts a game in mid progress and opens the
 * road from the top bar. A tap that pays is followed by a wait for the server, and only then are
 * balances compared. Where something is animated, more time is passed before the final state is
 * checked.
 */
#include "meta/leagues/league_manager.h"
#include "platform/canvas/text/label.h"
#include "schema/enumerations/friends.h"
#include "schema/types/progress.h"
#include "server/calls/developer_calls.h"
#include "server/facade/network_service_manager.h"
#include "server/profile/profile.h"
#include "ui/screens/profile/profile_screen.h"
#include "ui/screens/profile/road/roadmap_friend_icons.h"
#include "ui/screens/profile/road/roadmap_reward.h"
#include "ui/screens/profile/road/roadmap_segment.h"
#include "ui/screens/profile/token_info_popup.h"
#include "ui/tests/screen_driver.h"
#include "ui/widgets/resources/profile_values.h"

namespace zr {
namespace {

// The middle of segment i lies at i + 0.5, and positions between two middles follow the trophies
// in proportion.
TEST(TrophyRoadPositions, LieBetweenTheMiddlesOfTheSegments) {
  Roadmap::Milestones road;
  road.BuildMilestoneData({{.trophy = 30}, {.trophy = 100}, {.trophy = 100}, {.trophy = 200}});
  // 65 is halfway from 30 to 100, so it lies halfway from 0.5 to 1.5, at 1. With two milestones at
  // 100, exactly 100 stops at the first one's middle, 1.5, while 150 is measured from the second,
  // halfway from 2.5 to 3.5. Counts below 0 stay at 0, and counts past the last milestone stay at
  // its middle, 3.5.
  const std::pair<int, float> cases[] = {{-5, 0},     {15, 0.25f}, {30, 0.5f}, {65, 1},
                                         {100, 1.5f}, {150, 3},    {999, 3.5f}};
  for (const auto& [trophies, position] : cases)
    EXPECT_FLOAT_EQ(road.TrackPos(trophies), position) << trophies;
}

struct TrophyRoadTest : ScreenTest {
  TrophyRoadTest() {
    StartMidGame();
    Pass(1);
  }

  Roadmap& OpenRoad() {
    Click("WidgetsTopInfoController.trophiesButton");
    Pass(1);
    return *Find("ProfileScreen.roadmap")->Get<Roadmap>();
  }

  // Gives the result of the wait, so that ASSERT_TRUE ends a test whose answer doesn't come,
  // before it compares stale balances.
  bool Answered() {
    return FramesUntil([] { return !NetworkServiceManager::IsAwaitingServer(); });
  }
};

TEST_F(TrophyRoadTest, PaysAMilestoneOnceAndJumpsToThePlayer) {
  Roadmap& road = OpenRoad();
  EXPECT_EQ(road.Parts().size(), Roadmap::GetMilestonesList().size());
  const int before = Profile::Gears();
  const Ref<BaseUIProfileValue> counter =
      Find("WidgetsTopInfoController.btnVaziruru")->Get<BaseUIProfileValue>();
  // Four taps in two rounds must add 300 once: the second tap of a round comes before the answer,
  // and the second round comes after the reward is taken.
  for (int round = 0; round < 2; round++) {
    Click("RoadmapSegment.reward");
    Click("RoadmapSegment.reward");
    ASSERT_TRUE(Answered());
    if (round == 0) {
      EXPECT_LT(counter->CurrentValue(), before + 300);  // until the icons have landed
    }
    // The profile has the money as soon as the server answers, but the counter catches up later,
    // so both are compared only after this pause.
    Pass(2);
    EXPECT_EQ(Profile::Gears(), before + 300);
    EXPECT_EQ(counter->CurrentValue(), before + 300);
  }
  EXPECT_TRUE(road.Parts().front()->reward->RewardTakenIcon()->IsActive());
  EXPECT_EQ(road.Parts().front()->Progress(), 1);
  EXPECT_EQ(road.Parts().back()->Progress(), 0);

  // Each match overwrites the one before, which leaves the segment of the last milestone that has
  // a league prefab.
  Ref<RoadmapSegment> lastLeague;
  for (const Roadmap::Milestone& milestone : road.GetMilestones().list)
    if (milestone.leaguePrefab) lastLeague = milestone.segment;
  const SceneObject& leagues = *Find("ProfileScreen.backgroundList");
  const SceneObject& lastLine = leagues.Child(leagues.ChildCount() - 1);
  EXPECT_NEAR(lastLine.Get<AnchoredRect>()->ScreenRect().x,
              lastLeague->Get<AnchoredRect>()->ScreenRect().Center().x, 1);

  // The jump must bring the player's marker to the middle of the screen, give or take 2, and swap
  // the button that leads there for the one that leads back.
  Click("ProfileScreen.nextBtn");
  Pass(2);
  EXPECT_NEAR(road.PostionTracker()->Get<AnchoredRect>()->ScreenRect().Center().x, Screen::Width() / 2, 2);
  EXPECT_TRUE(Find("ProfileScreen.prevBtn")->IsActive());
  EXPECT_FALSE(Find("ProfileScreen.nextBtn")->IsActive());
}

// The player first gets 999 parts of the car, and then takes a milestone's 20 more, which are
// turned into money.
TEST_F(TrophyRoadTest, TheMoneyForPartsThatTheCarCantUseIsAnnounced) {
  server::CheatAdd("Gillrider#999");
  ASSERT_TRUE(Answered());
  for (const Roadmap::Milestone& milestone : OpenRoad().GetMilestones().list)
    if (milestone.milestonePrefab && milestone.milestonePrefab->awardItemIds->front() == "Gillrider#20")
      milestone.segment->reward->TakeReward();
  ASSERT_TRUE(Answered());
  ASSERT_TRUE(FramesUntil([] { return bool(Find("ToastNotification.label")); }));
  // The space before 200 matters: without it an amount such as 1200 would pass too.
  EXPECT_TRUE(Find("ToastNotification.label")->Get<Label>()->PlainText().ends_with(" 200"));
}

// Takes away exactly the current number of trophies, so that 0 remain, and then expects the first
// reward to pay its 300 all the same.
TEST_F(TrophyRoadTest, LostTrophiesTakeNoRewardBack) {
  server::CheatAdd(Format("LeagueTrophies#-{0}", LeagueManager::Cups()));
  ASSERT_TRUE(Answered());
  ASSERT_EQ(LeagueManager::Cups(), 0);
  OpenRoad();
  const int before = Profile::Gears();
  Click("RoadmapSegment.reward");
  ASSERT_TRUE(Answered());
  EXPECT_EQ(Profile::Gears(), before + 300);
}

TEST_F(TrophyRoadTest, GathersFriendsWhoCrowdOrOverlapAndMovesOneOffThePlayer) {
  // The initiator is the list's size before the insertion, so the seven friends get the distinct
  // ids 0 to 6. The first four counts form one group and 2400 with 2399 another; the last friend
  // stands exactly where the player does. The list is set before the road opens.
  std::vector<std::shared_ptr<schema::TFriendship>> records;
  for (const int trophies : {20, 25, 30, 40, 2400, 2399, LeagueManager::Cups()})
    records.push_back(std::make_shared<schema::TFriendship>(
        schema::TFriendship{.initiator = schema::Bytes{uint8_t(records.size())},
                            .target = FriendList::PlayerId(),
                            .state = schema::TFriendshipState::confirmed,
                            .trophies = trophies}));
  FriendList::SetList(records);
  Roadmap& road = OpenRoad();

  ASSERT_EQ(road.FriendGroupIcons().size(), 2u);
  EXPECT_EQ(road.FriendGroupIcons()[0]->Friends().size(), 4u);
  EXPECT_EQ(road.FriendGroupIcons()[1]->Friends().size(), 2u);
  const auto x = [](const SceneObject& icon) { return icon.Get<AnchoredRect>()->anchoredPosition.x; };
  // The friend level with the player is moved 0.3 of 440 to the right, which is 132.
  EXPECT_NEAR(x(road.FriendIcons().back()->Object()) - x(*road.PostionTracker()), 0.3f * 440, 1);

  Tap(road.FriendGroupIcons()[0]->Get<AnchoredRect>()->ScreenRect().Center());
  EXPECT_EQ(road.FriendGroupIcons()[0]->Object().GetAllInChildren<RoadmapFriendLabel>().size(), 4u);
}

TEST_F(TrophyRoadTest, IntroducesTheTokenOnceAndPaysForReading) {
  // With the default timings the popup opens 0.5 s after Show and its buttons wake 1 s later. The
  // first tap, at 1 s, is therefore too early and throws; the second, at 2.5 s, goes through. The
  // garage must refuse input from the call itself, before the popup is there.
  const Ref<BaseScreen> garage = Stack().Top();
  ASSERT_TRUE(TarnelTokenInfoPopup::NeedShow());
  TarnelTokenInfoPopup::Show(garage);
  EXPECT_FALSE(garage->AcceptInput());
  Pass(1);
  EXPECT_FALSE(TarnelTokenInfoPopup::NeedShow());
  EXPECT_THROW(Click("TarnelTokenInfoView.buttonOk"), std::runtime_error);
  Pass(1.5f);
  Click("TarnelTokenInfoView.buttonOk");
  ASSERT_TRUE(Answered());
  EXPECT_TRUE(Profile::HasOneTimeReward(TarnelTokenInfoPopup::rewardForToket));
}

}  // namespace

}  // namespace zr
