/*
 * Plays through the loot boxes as a player would: the tests tap named controls, let frames pass
 * until the server has answered, and then compare the profile, the slots and the screen stack with
 * what was shown. The fixture Boxes holds the shared steps, such as starting a slot's timer,
 * turning over the cards or tapping a gift open. Nearly all work here ends frames later, so a wait
 * stands between an action and its check, and amounts are noted before the action. Two tests have
 * the server roll ten thousand boxes to check the rates on the pages, and the last one calls
 * helpers directly, mostly without screens.
 */
#include <algorithm>
#include <filesystem>
#include <numeric>
#include <set>

#include "meta/bonuses/bonus_manager.h"
#include "meta/leagues/league_manager.h"
#include "meta/login/daily_reward_service.h"
#include "meta/lootboxes/lootbox_service.h"
#include "meta/lootboxes/possible_drop_list.h"
#include "meta/offers/offers_helper.h"
#include "meta/registry/services_manager.h"
#include "meta/rewards/lootbox_item_handler.h"
#include "platform/core/time.h"
#include "platform/drawing/camera.h"
#include "platform/drawing/light.h"
#include "schema/enumerations/offers.h"
#include "schema/types/lootboxes_calls.h"
#include "schema/types/offers_calls.h"
#include "schema/types/sync.h"
#include "server/calls/developer_calls.h"
#include "server/calls/lootbox_calls.h"
#include "server/profile/owned_car.h"
#include "server/profile/profile.h"
#include "testing/sent_events.h"
#include "ui/framework/popups/message_box.h"
#include "ui/framework/popups/tooltips.h"
#include "ui/framework/popups/wait_popup_screen.h"
#include "ui/screens/boxes/info/drop_rate_screen.h"
#include "ui/screens/boxes/info/drop_rate_view_models.h"
#include "ui/screens/boxes/info/lootbox_info_popup.h"
#include "ui/screens/boxes/opening/lootbox_opening_screen.h"
#include "ui/screens/boxes/opening/lootbox_select_reward_screen.h"
#include "ui/screens/boxes/purchase/box_info_popup.h"
#include "ui/screens/boxes/purchase/lootbox_popup.h"
#include "ui/screens/boxes/purchase/lootbox_popup_manager.h"
#include "ui/screens/boxes/purchase/not_enough_tokens_popup.h"
#include "ui/screens/boxes/slots/lootbox_platform.h"
#include "ui/screens/boxes/slots/lootbox_platform_carousel.h"
#include "ui/screens/boxes/slots/lootbox_scene_screen.h"
#include "ui/screens/daily_cards/daily_reward_screen.h"
#include "ui/screens/garage/menu/garage_screen.h"
#include "ui/screens/garage/platforms/garage_platforms.h"
#include "ui/screens/garage/scene/race_garage_manager.h"
#include "ui/screens/leagues/home/league_screen.h"
#include "ui/screens/profile/profile_screen.h"
#include "ui/screens/results/tests/results_test.h"
#include "ui/screens/shop/shop_screen_with_tabs.h"
#include "ui/screens/social/friends/friend_group.h"
#include "ui/screens/unpack/gift/gift_cube.h"
#include "ui/screens/unpack/screen/unpack_screen.h"

namespace zr {
namespace {

using schema::TCashType;
using enum LootboxStatus::State;

// The helpers that contain ASSERT return only from themselves when they fail. A test that would go
// on to read a state they were to bring about wraps them in ASSERT_NO_FATAL_FAILURE.
struct Boxes : ResultsTest {
  static int Selected() { return LootboxPlatformCarousel::Instance()->SelectedPlatformIdx(); }
  static LootboxStatus::Status SelectedSlot() { return LootboxStatus::StatusFor(Selected()); }

  // Waits for the control to become tappable before the click, with a longer limit of its own, so
  // a test may name a button of a screen that is still on its way.
  void Press(const std::string& control) {
    ASSERT_TRUE(FramesUntil([&] { return std::ranges::count(NamedControls::Tappable(), control) > 0; }, 20))
        << control;
    Click(control);
  }

  // Returns once the server has answered, so the next line of a test can count on the grant. An
  // amount follows the item after "#", and a negative one takes away, as "Coin#-500" would.
  void Grant(const std::string& item) {
    bool isGranted = false;
    server::CheatAdd(item).OnResult([&] { isGranted = true; });
    ASSERT_TRUE(FramesUntil([&] { return isGranted; }));
  }

  // The player's money, parts, materials and tools by their ids in lower case, with these rewards added.
  static std::map<std::string, int64_t> Holdings(const ItemList& rewards = {}) {
    // Only what is listed here is compared. Tokens and cars are left out, so a test that spends or
    // wins them has to check them separately.
    std::map<std::string, int64_t> held;
    // The keys of the tables are turned into the ids of the drop table, so that an enumerator and
    // a reward's text for the same item meet in one entry.
    const auto add = [&](const auto& table) {
      for (const auto& [key, count] : table)
        held[DropItemsInfo::GetOneDropItemInfo(ToText(key))->id] += count;
    };
    const schema::ServerProfile& profile = Profile::Server();
    add(std::map<TCashType, int>{{TCashType::Coin, Profile::Coins()}, {TCashType::Gear, Profile::Gears()}});
    add(*profile.upgradeModelParts);
    add(*profile.classMaterials);
    add(*profile.tierBlueprints);
    add(*profile.tools);
    for (const std::string& reward : rewards) {
      const DropItem item = *DropItemsInfo::GetOneDropItemInfo(reward);
      // A part counts even if the player had none. Any other kind counts only if the profile has
      // an entry for it, be it at zero, which keeps cars and points out of the sum.
      if (item.type == DropType::UpgradePart || held.contains(item.id)) held[item.id] += item.count;
    }
    // Must come after the rewards, because the zero entries tell which items are known. Left in,
    // they would make two equal holdings differ when only one of them lists an empty item.
    std::erase_if(held, [](const auto& entry) { return entry.second == 0; });
    return held;
  }

  // Has the server roll 10,000 boxes, and hands over each bundle of ten as it was drawn.
  void RollTenThousand(const ShopItemPtr& box,
                       const std::function<void(const server::LootboxItems&)>& onBundle) {
    // The first number has to be a multiple of the second: the requests go out in 50 rounds of 20,
    // and a round is never cut short. Otherwise more boxes would be bought than were paid for
    // below.
    constexpr int bundles = 1000, bundlesAtOnce = 20;
    const ShopItemCost cost(box, ShopSection::Boxes);
    // The whole sum is paid in ahead: at a price of 30, for instance, 30 * 10 * 1000 = 300,000.
    Grant(Format("{0}#{1}", cost.CashType(), cost.Cost() * 10 * bundles));
    for (int sent = 0, answers = 0; sent < bundles;) {
      for (int i = 0; i < bundlesAtOnce; i++, sent++)
        server::BuyLootbox(
            *box->id, 10, Profile::Instance().Get(),
            [&](const server::LootboxItems&, const server::LootboxItems& drawn) {
              // The callbacks write to counters of this loop, so a round has to be answered in
              // full before the next one starts or the loop is left.
              answers++;
              // Of the two lists in an answer the second is passed on, the items as drawn, in
              // which a car that the player already has is still a car.
              onBundle(drawn);
            },
            [] { ADD_FAILURE(); });
      // A failed purchase adds no answer, so this wait fails as well and ends the rolls.
      ASSERT_TRUE(FramesUntil([&] { return answers == sent; }));
    }
  }

  // By quick taps, of which none pays for the box that the first has begun to unlock.
  void StartTimer() {
    LootboxSceneScreen::Open(true);
    Press("LootboxSceneScreen.button");
    // Read once after the first press. The later taps go to this point of the screen and not to
    // the control, whatever the button has turned into by then.
    const Vec2 place = Find("LootboxSceneScreen.button")->Get<AnchoredRect>()->ScreenRect().Center();
    for (int tap = 0; tap < 8; tap++) {
      Pass(0.2f);
      Tap(place);
    }
    Pass(0.5f);
    // Being in progress is what shows that no tap was taken as a payment, which would have opened
    // the box at once.
    ASSERT_TRUE(FramesUntil([] { return SelectedSlot().state == InProgress; }));
  }

  // Needs an opening that has begun or is about to. Clicks every tenth of a second until the
  // choice of reward is there or the button has gone, and leaves the choice on top for Choice() to
  // read.
  void TurnOverAllCards() {
    ASSERT_TRUE(FramesUntil(&LootboxOpeningScreen::IsActive));
    for (; IsShown("LootboxOpeningScreen.proceedBtn") && !LootboxSelectRewardScreen::InStack(); Pass(0.1f))
      Click("LootboxOpeningScreen.proceedBtn");
    Pass(0.2f);
  }

  static int GearsIn(const ItemList& items) { return DropItemsInfo::GetItemsFromDrop(items)["Gear"]; }
  // Valid only while the choice of reward is the top screen, as the model is taken from whatever
  // is on top and isn't checked. Tests that need the rewards after leaving the screen copy them
  // first.
  static const LootboxSelectRewardViewModel& Choice() {
    return *Stack().Top()->GetViewModel<LootboxSelectRewardViewModel>();
  }

  // Sends raw touches to one point in place of clicking a control, since the gift is an object of
  // the scene. It gives up after 40 taps, about 12 seconds.
  void TapGiftUntil(const std::string& control) {
    constexpr int finger = 1;  // the first of a touchscreen; 0 is the mouse
    for (int tap = 0; tap < 40 && !IsShown(control); tap++, Pass(0.3f))
      for (const Touch::Phase phase : {Touch::Phase::Began, Touch::Phase::Ended}) {
        // A frame follows each phase, so that the press and the release are seen as two events and
        // not within one frame.
        Input::PushTouch(finger, phase, {640, 360});
        world.Frame();
      }
    ASSERT_TRUE(IsShown(control));
  }
};

// Follows one slot from its timer to empty. The first video shortens the wait, coins pay for what
// is left of it, and the second video raises the gears in the box.
TEST_F(Boxes, ASlotIsPaidOffAndGivesWhatItShowsWithTheVideosBonus) {
  // Set by hand so that the last check has something to see cleared.
  LeagueScreenV4::SetHasNewLootbox(true);
  ASSERT_NO_FATAL_FAILURE(StartTimer());
  // The slot is kept by number, because the carousel turns to another one when this one is
  // emptied.
  const int slot = Selected(), coins = Profile::Coins(), gears = Profile::Gears();
  const TimeSpan before = SelectedSlot().timeLeft;
  Press("WatchAdLootboxButton.button");
  SitOutBreak();
  ASSERT_TRUE(FramesUntil([&] { return SelectedSlot().timeLeft < before - std::chrono::minutes(5); }));

  // Asked for after the video, as the price depends on the time that is left, and directly before
  // the press that pays it.
  const int price = SelectedSlot().SpeedUpCost();
  Press("LootboxSceneScreen.button");
  ASSERT_NO_FATAL_FAILURE(TurnOverAllCards());
  EXPECT_NEAR(Profile::Coins(), coins - price, 1);  // the price falls with the time
  Press("WatchAdActionButton.actionButton");
  SitOutBreak();
  ASSERT_TRUE(FramesUntil([] { return IsShown("LootboxSelectRewardView.tapToContinueButton"); }));
  // The gears with the bonus are what the profile must gain in the end, and not the plain amount
  // on top of them.
  const int shown = GearsIn(Choice().adRewards);
  EXPECT_GT(shown, GearsIn(Choice().rewards));

  Press("LootboxSelectRewardView.tapToContinueButton");
  ASSERT_TRUE(FramesUntil([&] { return LootboxStatus::StatusFor(slot).state == Empty; }));
  EXPECT_EQ(Profile::Gears(), gears + shown);
  // The carousel moves on by itself, and it has to stop at a slot with a box that can be started.
  ASSERT_TRUE(FramesUntil([&] { return Selected() != slot; }));
  EXPECT_EQ(SelectedSlot().state, NewBox);
  EXPECT_FALSE(LeagueScreenV4::HasNewLootbox()) << "the league would announce it beside those that wait";
}

// The screen of the contents would close it.
TEST_F(Boxes, AFriendsInvitationWaitsForABoxThatIsOpening) {
  ASSERT_NO_FATAL_FAILURE(StartTimer());
  // A running timer alone doesn't hold invitations back. This check shows that the refusal below
  // comes from the opening.
  EXPECT_TRUE(FriendGroup::CanShowPopupFromFriend());
  Press("LootboxSceneScreen.button");
  // The controls go before the opening screen arrives. The next line makes sure that it is this
  // gap that is tested, with the scene still on top.
  ASSERT_TRUE(FramesUntil([] { return !LootboxSceneScreen::HasControls(); }));
  EXPECT_TRUE(ScreensByName::IsTop("LootboxSceneScreen"));
  EXPECT_FALSE(FriendGroup::CanShowPopupFromFriend());
}

TEST_F(Boxes, ACurrencyThatIsTurnedOverForTheFirstTimeExplainsItself) {
  ASSERT_NO_FATAL_FAILURE(StartTimer());
  Press("LootboxSceneScreen.button");
  ASSERT_TRUE(FramesUntil(&LootboxOpeningScreen::IsActive));
  // Checked before the cards as well, or a tooltip left from earlier would pass for one that the
  // cards brought up.
  EXPECT_FALSE(AutoOpenTooltipsManager::IsTooltipShown("Gear"));
  // Half a second between the taps, where TurnOverAllCards leaves a tenth, so that the cards
  // aren't rushed through as by quick taps.
  for (; !LootboxSelectRewardScreen::InStack(); Pass(0.5f)) Click("LootboxOpeningScreen.proceedBtn");
  EXPECT_TRUE(AutoOpenTooltipsManager::IsTooltipShown("Gear"));
}

TEST_F(Boxes, ASecondTapOnStartDoesNotPayForTheBox) {
  const int coins = Profile::Coins();
  LootboxSceneScreen::Open(true);
  Pass(1);
  const Vec2 button = NamedControls::TapPoint("LootboxSceneScreen.button");
  const double firstTap = Time::Now();
  Tap(button);
  ASSERT_TRUE(FramesUntil([] { return SelectedSlot().state == InProgress; }));
  // If the server took longer than this to start the timer, the second tap is left out and the
  // test only shows that the first one was free.
  if (Time::Now() - firstTap < 0.9) Tap(button);  // later it would be a tap of its own
  // A payment would change the coins only with the server's answer, so they are compared when
  // nothing is pending.
  ASSERT_TRUE(FramesUntil([] { return !NetworkServiceManager::IsAwaitingServer(); }));
  EXPECT_EQ(Profile::Coins(), coins);
}

TEST_F(Boxes, TheSelectedBoxIsStillSelectedAfterALookAtTheShop) {
  LootboxSceneScreen::Open(true);
  Pass(1);
  // Wraps around, so from the last slot it is slot 0.
  const int other = (Selected() + 1) % LootboxStatus::slotsNumber;
  LootboxPlatformCarousel::Instance()->SelectPlatform(other, false);
  ShopScreenWithTabs::Open();
  Pass(1);
  // The shop must really have removed the carousel. If the same object lived on, its selection
  // would prove nothing about one that is built anew.
  ASSERT_FALSE(LootboxPlatformCarousel::Instance());
  ShopScreenWithTabs::Close();
  ASSERT_TRUE(FramesUntil([] { return bool(LootboxPlatformCarousel::Instance()); }));
  Pass(0.2f);
  EXPECT_EQ(Selected(), other);
}

TEST_F(Boxes, AKilledGameKeepsItsTimerAndItsOpeningAndGrantsOnce) {
  ASSERT_NO_FATAL_FAILURE(StartTimer());
  const int slot = Selected();
  // The exact start is compared after the restart, since a timer that was begun again would also
  // be in progress.
  const int64_t startTime = *SelectedSlot().slot->startTime;
  ASSERT_NO_FATAL_FAILURE(KillAndStartAgain());
  ASSERT_EQ(LootboxStatus::StatusFor(slot).state, InProgress);
  EXPECT_EQ(*LootboxStatus::StatusFor(slot).slot->startTime, startTime);

  // The first call pays for the rest of the time. The second finds a box that is already paid for
  // and has to lead to the same cards.
  const auto look = [&] {
    LootboxSceneScreen::Open(true);
    Press("LootboxSceneScreen.button");
    TurnOverAllCards();
  };
  ASSERT_NO_FATAL_FAILURE(look());
  const ItemList shown = Choice().rewards;
  // Taken between paying and collecting. The first is what a kill at this point must leave, the
  // second what one collection of the shown rewards must give.
  const auto paid = Holdings(), collected = Holdings(shown);
  // If the rewards changed nothing in Holdings, the checks below couldn't tell a grant from none.
  ASSERT_NE(paid, collected);
  ASSERT_NO_FATAL_FAILURE(KillAndStartAgain());
  EXPECT_EQ(Holdings(), paid);

  ASSERT_NO_FATAL_FAILURE(look());
  EXPECT_EQ(Choice().rewards, shown);
  // Collects without the video, so the plain rewards are due.
  Press("WatchAdActionButton.cancelButton");
  ASSERT_TRUE(FramesUntil([&] { return LootboxStatus::StatusFor(slot).state == Empty; }));
  // One more restart, so that the result is read from a profile that was loaded again. Neither a
  // second payment nor a second grant would match it.
  ASSERT_NO_FATAL_FAILURE(KillAndStartAgain());
  EXPECT_EQ(LootboxStatus::StatusFor(slot).state, Empty);
  EXPECT_EQ(Holdings(), collected);
}

// Two boxes are granted, so that a collection that counts twice would show: it would take the
// second box as well.
TEST_F(Boxes, AnOpeningThatIsBrokenOffLosesNothingAndASecondCollectTakesNothing) {
  Grant("supply_box");
  Grant("supply_box");
  const int gears = Profile::Gears();
  const auto look = [&] {
    LootboxOpeningScreen::OpenIfHaveInstantBox(true);
    Press("LootboxOpeningScreen.openBtn");
    TurnOverAllCards();
  };
  look();
  // A copy, because the screen and its model are about to go.
  const ItemList first = Choice().rewards;
  LootboxSelectRewardScreen::Hide();
  Pass(0.5f);  // or the next tap would be one of the quick ones that turn over the cards
  look();
  EXPECT_EQ(Choice().rewards, first);

  // Held by reference, so that the back key can still reach this screen after the button has begun
  // to collect and perhaps closed it.
  const Ref<BaseScreen> choice = Stack().Top();
  Press("WatchAdActionButton.cancelButton");
  choice->HandleBackPressed({});
  // Both conditions are needed. The gears change with the first answer, and a second collection
  // might still be on its way then.
  ASSERT_TRUE(
      FramesUntil([&] { return Profile::Gears() != gears && !NetworkServiceManager::IsAwaitingServer(); }));
  EXPECT_EQ(Profile::Gears(), gears + GearsIn(first));
  EXPECT_TRUE(LootboxService::IsHaveInstantLootbox());
}

TEST_F(Boxes, AVideoBeforeTheCardsAreTurnedOverBringsItsBonusToo) {
  Grant("supply_box");
  const int gears = Profile::Gears();
  LootboxOpeningScreen::OpenIfHaveInstantBox(true);
  Press("LootboxOpeningScreen.showAdBtn");
  SitOutBreak();
  Press("LootboxSelectRewardView.tapToContinueButton");
  ASSERT_TRUE(FramesUntil([&] { return Profile::Gears() != gears; }));
  // The video doubles the gears, so half of the gain is the bonus: of 150 gained, 75 were in the
  // box and 75 came for the video.
  const int bonus = (Profile::Gears() - gears) / 2;
  const auto income = SentEvents("income");
  // It is enough that one income event has just this amount. Other events may stand beside it.
  EXPECT_TRUE(std::ranges::any_of(income, [&](const Json& event) {
    return event["source_id"].AsText() == "LootboxReward" && event["amount"].AsInteger() == bonus;
  }));
}

TEST_F(Boxes, TheBackKeyClosesWhatLiesOverABoxInPlaceOfCollectingIt) {
  Grant("supply_box");
  LootboxOpeningScreen::OpenIfHaveInstantBox(true);
  ASSERT_TRUE(FramesUntil([] { return IsShown("LootboxOpeningScreen.openBtn"); }));
  EXPECT_FALSE(IsShown("UILootbox.mvpIcon"));
  MessageBox::Open("No video");
  // The first press only closes the message, the second turns to the contents, and the third
  // collects them, so the box is held after two presses and gone after the last.
  for (const bool isHeld : {true, true, false}) {  // the second press shows what is in it
    PressBackKey();
    // A box that was wrongly collected would vanish only with the answer, so that is awaited
    // before looking.
    ASSERT_TRUE(FramesUntil([] { return !NetworkServiceManager::IsAwaitingServer(); }));
    EXPECT_FALSE(MessageBox::InStack());
    EXPECT_EQ(LootboxService::IsHaveInstantLootbox(), isHeld);
  }
}

// The opening's top bar leads to the shop, which opens a waiting box itself.
TEST_F(Boxes, ABoxThatIsOpenedAgainFromTheShopDoesNotComeBackOnceTaken) {
  Grant("supply_box");
  LootboxOpeningScreen::OpenIfHaveInstantBox(true);
  ASSERT_TRUE(FramesUntil(&LootboxOpeningScreen::IsActive));
  // Leaves for the shop twice, first from the closed box and then from its cards. In both cases
  // the shop has to bring the box back as one to open.
  for (const bool hasSeenContents : {false, true}) {
    SCOPED_TRACE(hasSeenContents);
    Press("WidgetsTopInfoController.btnVaziruru");
    ASSERT_TRUE(
        FramesUntil([] { return ShopScreenWithTabs::InStack() && Stack().IsTop<LootboxOpeningScreen>(); }));
    EXPECT_EQ(RaceGarageManager::Instance()->GetState(), GarageState::Garage);  // behind the shop it is bare
    Pass(0.5f);  // the cards were turned over at the same place, and this isn't one tap more
    Press("LootboxOpeningScreen.openBtn");
    TurnOverAllCards();
  }
  Press("WatchAdActionButton.cancelButton");
  // With the box taken, the shop itself must be on top. An opening over it would mean that the box
  // had come back.
  ASSERT_TRUE(FramesUntil([] { return Stack().IsTop<ShopScreenWithTabs>(); }));
  Press("WidgetsTopInfoController.btnBack");
  EXPECT_TRUE(FramesUntil([] { return Stack().IsTop<GarageScreen>(); }));
}

// Both pages look for a box whenever they are shown, as they are by the end of a wait.
TEST_F(Boxes, OverTheTrophyRoadABoxBeginsOnce) {
  Grant("supply_box");
  ProfileScreen::OpenAsync();
  LootboxOpeningScreen::OpenIfHaveInstantBox(true);  // during the page's own wait, as a claim does
  ASSERT_TRUE(FramesUntil(&LootboxOpeningScreen::IsActive));
  // With the opening on screen, nothing may still be asking the server or showing a wait, as a
  // second look for the same box would.
  EXPECT_FALSE(NetworkServiceManager::IsAwaitingServer());
  EXPECT_FALSE(WaitPopupScreen::InStack());
}

TEST_F(Boxes, OverTheLeaguesABoxIsWaitedForOnceHoweverSlowTheLineIs) {
  LeagueManager::Instance()->GetLeagueSlotManager().SelectSlot(1);
  LeagueScreenV4::Open();
  Grant("supply_box");
  // Only after Grant, which waits for an answer and would never get one from here on.
  SetServerOnHold(true);
  // Opening and closing a message shows the league page again, which makes it look for a box. The
  // explicit call below asks once more, and both have to share one wait.
  MessageBox::Open("Another reward");
  MessageBox::Hide();
  LootboxOpeningScreen::OpenIfHaveInstantBox(true);
  const Living listener;
  int changes = 0;
  // Added after the calls above, so that only changes during the wait count. A wait that closed
  // and opened again would be seen here.
  Stack().onScreenStackChanged.Add(&listener, [&] { changes++; });
  Pass(3);
  EXPECT_EQ(changes, 0);
  SetServerOnHold(false);
  EXPECT_TRUE(FramesUntil(&LootboxOpeningScreen::IsActive));
}

TEST_F(Boxes, TheRingSnapsAfterAnySwipeAndTurnsToATappedBox) {
  LootboxSceneScreen::Open(true);
  Pass(1);
  LootboxPlatformCarousel& ring = *LootboxPlatformCarousel::Instance();
  // Goes from 0 to 1 or back, so it needs one of these two to be selected at the start.
  const int other = 1 - Selected();
  // Aims one unit above the platform's origin, where the box stands, and lets the camera tell the
  // point on the screen.
  const Vec3 onScreen =
      Camera::Main()->WorldToScreen(ring.platforms.at(size_t(other))->Object().Position() + Vec3{0, 1, 0});
  Tap({onScreen.x, onScreen.y});
  EXPECT_EQ(Selected(), other);

  // A finger that has caught the spinning ring holds it where it is.
  ring.SetSpeed(1);
  const auto surface =
      Stack().GetScreen<LootboxSceneScreen>()->Object().GetInChildren<LootboxPlatformRotator>(true);
  PointerEvent touch;
  surface->OnBeginDrag(touch);
  surface->OnDrag(touch);
  // Stands for a drag that ended between two stops. As the finger is still down, a second must
  // pass without the ring moving, in spite of the speed it had.
  ring.rotation = -130;
  Pass(1);
  EXPECT_EQ(ring.rotation, -130);

  surface->OnEndDrag(touch);
  Pass(2);
  // The ring goes to the nearest stop. Platform 2 rests at -144, so the stops are 72 apart, and
  // 130 / 72 is about 1.8, which is closer to 2 than to 1.
  EXPECT_EQ(Selected(), 2);
  EXPECT_EQ(ring.rotation, -144);
  EXPECT_FALSE(ring.IsRotating());
}

TEST_F(Boxes, ANewCarIsUnboxedEvenAfterAnInterruptionAndTheGarageGetsItsCarBack) {
  Profile::Client().wasRated = true;  // or the plea for a rating comes first
  Grant("Finsnap_V01");
  ASSERT_TRUE(FramesUntil(&UnpackScreen::IsActive, 5)) << Stack().Top()->Name();
  // The camera must be in its place from the first moment. A move of more than a tenth in the next
  // 0.2 seconds would be seen as a jump.
  const Vec3 firstView = Camera::Main()->Object().Position();
  Pass(0.2f);
  EXPECT_LT(Distance(Camera::Main()->Object().Position(), firstView), 0.1f);
  // The interruption. Nothing asks for the screen again, so it has to return by itself for the car
  // that is still packed.
  UnpackScreen::Hide();
  ASSERT_TRUE(FramesUntil(&UnpackScreen::IsActive, 5)) << Stack().Top()->Name();
  Pass(2.2f);
  EXPECT_TRUE(IsShown("UnpackScreenStep1View.tapToOpen"));
  Tap({640, 360});
  EXPECT_FALSE(IsShown("UnpackScreenStep1View.tapToOpen"));
  const int shadowVersion = Sun::Current()->shadowVersion;
  Frames(10);  // while the box shakes
  // The box moves, so its shadow has to be drawn anew at least once in each of the ten frames.
  EXPECT_GE(Sun::Current()->shadowVersion, shadowVersion + 10);
  Pass(2.2f);  // one tap isn't enough
  EXPECT_TRUE(IsShown("UnpackScreenStep1View.tapToOpen"));
  Press("UnpackScreenStep1View.openButton");  // the words are as good as the box
  EXPECT_FALSE(IsShown("UnpackScreenStep1View.tapToOpen"));
  ASSERT_NO_FATAL_FAILURE(TapGiftUntil("UnpackScreenStep2View.collectButton"));
  // A message over the car is closed once by its own call and once by the back key. Either way the
  // collect button beneath must still work, and the key mustn't reach the screen behind.
  for (const bool byKey : {false, true}) {
    MessageBox::Open("The picture that the player has shared is saved");
    Pass(0.5f);
    byKey ? PressBackKey() : MessageBox::Hide();
    Pass(0.5f);
  }
  Press("UnpackScreenStep2View.collectButton");
  Pass(0.5f);
  // The queue of cars has to be empty as well, or the screen would come back as it did after the
  // interruption.
  EXPECT_FALSE(UnpackScreen::InStack() || UnpackScreen::HasUnpackingCars());
  EXPECT_TRUE(Profile::IsNewCar(schema::CarBaseId::Finsnap_V01));
  EXPECT_TRUE(GarageMainPlatform::Current()->CurrentCarPlatform()->CarPrefab()->IsActiveInHierarchy());
}

TEST_F(Boxes, TenVehicleBoxesAreBoughtWithTheMissingTokensAndListed) {
  const int coins = Profile::Coins(), tokens = Profile::GetCashByType(TCashType::SteelToken);
  const ShopItemPtr box = ServicesManager::GetLootboxService()->VehicleBoxes().at(0);
  // What ten boxes cost beyond the tokens at hand: at a price of 30 with 100 tokens, 300 - 100 =
  // 200 are missing.
  const int missing = 10 * ShopItemCost(box, ShopSection::Boxes).Cost() - tokens;
  BoxInfoPopup::Approve(box);
  Press("BoxInfoPopupView.buttonBuy10");
  Press("NotEnoughTokensPopupView.button");
  Press("UnpackScreenStep1View.skipbutton");
  // Exactly the missing tokens are bought and all are spent, so nothing may be left over.
  EXPECT_EQ(Profile::GetCashByType(TCashType::SteelToken), 0);
  EXPECT_EQ(Profile::Coins(),
            coins - missing * ShopItemCost(ShopItems::GetItem("Tokens_Steel"), ShopSection::Boxes).Cost());

  const UnpackScreenViewModel& shown = *Stack().Top()->GetViewModel<UnpackScreenViewModel>();
  EXPECT_EQ(shown.unconvertedRewards.size(), 10u);
  // These are the prizes before duplicates turn into parts, so each car among them must be owned
  // by now, whether it is new or not.
  for (const std::string& item : shown.unconvertedRewards)
    EXPECT_TRUE(!CarInfo::IsCar(item) || Profile::GetCarById(item));
  Press("UnpackScreenStep3View.collectButton");
  EXPECT_FALSE(UnpackScreen::InStack());
}

TEST_F(Boxes, NoTokensAreSoldForABoxThatHasLeftTheShop) {
  const int coins = Profile::Coins();
  // The shop's refusal comes only when the tokens are to be bought, so the popup does open. It has
  // to close without taking a coin.
  const auto buyInVain = [&](const ShopItemPtr& box) {
    BoxInfoPopup::PayLootbox(10, box);
    Press("NotEnoughTokensPopupView.button");
    EXPECT_EQ(TextOf("ToastNotification.label"), "This box is no longer on sale.");
    Pass(2);
    EXPECT_FALSE(NotEnoughTokensPopup::InStack());
    EXPECT_EQ(Profile::Coins(), coins);
  };
  const ShopItemPtr box = ServicesManager::GetLootboxService()->VehicleBoxes().at(0);
  // A copy that differs in its id alone, so it is the id by which the shop knows a box as its own.
  const auto earlier = std::make_shared<schema::ShopItem>(*box);
  earlier->id = "last week's";
  buyInVain(earlier);

  // The week is over, and the next one's boxes aren't known yet.
  schema::TLootboxSlotsUpdateEvent slots;
  // The end is set to the present moment, so the season of this box is over as soon as the event
  // is handled. The box itself stays the same as one that was on sale a moment ago.
  slots.lootboxSeasonSlots = {std::make_shared<schema::LootboxSeasonSlot>(schema::LootboxSeasonSlot{
      .lootboxShopItemId = box->id, .endTimeMs = UnbiasedTime::ToUnixMiliSeconds()})};
  NetworkServiceManager::onLootboxSlotsUpdate.SafetyInvoke(slots);
  buyInVain(box);
}

TEST_F(Boxes, OnlyTokensThatAreStillMissingAreSold) {
  const ShopItemPtr box = ServicesManager::GetLootboxService()->VehicleBoxes().at(0);
  const int missing =
      10 * ShopItemCost(box, ShopSection::Boxes).Cost() - Profile::GetCashByType(TCashType::SteelToken);
  const int coins = Profile::Coins();
  // Without coins the popup's button leads to the shop. The tokens and the coins are granted
  // there, as if bought, and the back key returns to the purchase.
  const auto getTokensInShop = [&](int amount) {
    Grant(Format("Coin#{0}", -Profile::Coins()));
    Press("NotEnoughTokensPopupView.button");
    AwaitScreen("ShopScreenWithTabs");
    Grant(Format("SteelToken#{0}", amount));
    Grant(Format("Coin#{0}", coins));
    PressBackKey();
  };
  BoxInfoPopup::Approve(box);
  Press("BoxInfoPopupView.buttonBuy10");
  AwaitScreen("NotEnoughTokensPopup");
  // All but two, so the popup must return and ask for the rest and not for the first amount.
  getTokensInShop(missing - 2);
  AwaitScreen("NotEnoughTokensPopup");
  // The spaces matter: a bare 2 would also be found in 12 or 20.
  EXPECT_TRUE(TextOf("NotEnoughTokensPopupView.description").find(" 2 ") != std::string::npos)
      << TextOf("NotEnoughTokensPopupView.description");
  // Nothing is missing any more, so the box's own popup comes back in place of an offer of tokens.
  getTokensInShop(2);
  AwaitScreen("BoxInfoPopup");
  EXPECT_EQ(Profile::Coins(), coins);
}

TEST_F(Boxes, BoughtVehicleBoxesGiveWhatTheyShowAndDuplicatesBecomeParts) {
  Profile::Client().wasRated = true;  // or the plea for a rating comes between
  // Paid in ahead, because missing tokens would be bought with coins, which are part of Holdings.
  Grant("SteelToken#1000");
  const ShopItemPtr box = ServicesManager::GetLootboxService()->VehicleBoxes().at(0);
  bool hasDuplicate = false;
  for (const int count : {1, 10, 10, 10}) {  // more boxes than there are cars
    // Changed below: the parts that the list shows are added to it, and the sum must then equal
    // what the player really has.
    auto before = Holdings();
    const size_t cars = Profile::Instance()->CarList().size();
    BoxInfoPopup::PayLootbox(count, box);
    if (count == 1) TapGiftUntil("UnpackScreenStep2View.collectButton");
    Press(count == 1 ? "UnpackScreenStep2View.collectButton" : "UnpackScreenStep1View.skipbutton");
    // A single new car leaves no list and brings no parts, so there is nothing to compare and the
    // round ends early.
    const bool isNewCarAlone = count == 1 && Profile::Instance()->CarList().size() > cars;
    EXPECT_EQ(UnpackScreen::InStack(), !isNewCarAlone);  // the list would only show that car again
    if (isNewCarAlone) continue;
    const auto shown = *Stack().Top()->GetViewModel<UnpackScreenViewModel>();
    // The two lists run side by side: entry i of the one is what entry i of the other was turned
    // into. Parts in place of a car mean a duplicate.
    for (size_t i = 0; i < shown.rewards.size(); i++) {
      const DropItem item = *DropItemsInfo::GetOneDropItemInfo(shown.rewards[i]);
      if (item.type != DropType::UpgradePart) continue;
      before[item.id] += item.count;
      hasDuplicate |= CarInfo::IsCar(shown.unconvertedRewards[i]);
    }
    auto after = Holdings();
    before.erase("gear"), after.erase("gear");  // a long list leaves it out
    EXPECT_EQ(after, before);
    Press("UnpackScreenStep3View.collectButton");
    Pass(0.5f);
  }
  // Makes sure that the case in the test's name did occur. Without a duplicate the comparisons
  // above would pass and say nothing about it.
  EXPECT_TRUE(hasDuplicate);
}

TEST_F(Boxes, ADoubleTapBuysOneMaterialBox) {
  const int coins = Profile::Coins();
  const ShopItemPtr box = ShopItems::GetItem(LootboxService::materialBoxId);
  // The second round shows that what stops the double purchase doesn't also block the next one.
  for (int purchase = 1; purchase <= 2; purchase++) {
    // Two calls with no frame between them, so the second comes before any answer to the first.
    BoxInfoPopup::PayLootbox(1, box);
    BoxInfoPopup::PayLootbox(1, box);
    ASSERT_TRUE(FramesUntil(&UnpackScreen::IsActive));
    if (purchase == 1) {  // by the words, with as many taps as the box of a car takes
      const Vec2 words = NamedControls::TapPoint("UnpackScreenStep1View.openButton") - Vec2{80, 0};
      for (int tap = 0; tap < 3; tap++, Pass(1.1f)) Tap(words);
    }
    ASSERT_NO_FATAL_FAILURE(TapGiftUntil("UnpackScreenStep3View.collectButton"));
    Press("UnpackScreenStep3View.collectButton");
    // After two rounds of two calls, two boxes are paid for and not four.
    EXPECT_EQ(Profile::Coins(), coins - purchase * ShopItemCost(box, ShopSection::Boxes).Cost());
  }
}

TEST_F(Boxes, TheBoxOfTheBestPlayerStandsInAFrame) {
  LootboxInfoPopup::Open("large_box_3", false, false);
  // The frame's object can be shown while its picture is switched off, so both are looked at.
  const auto isFramed = [] {
    return IsShown("LootboxInfoPopupView.boxFrame") &&
           Find("LootboxInfoPopupView.boxFrame")->Get<Image>()->IsEnabled();
  };
  Press("LootboxInfoPopupView.mvpBtn");
  EXPECT_TRUE(FramesUntil(isFramed));
  // The same button switches back to the ordinary box.
  Press("LootboxInfoPopupView.mvpBtn");
  EXPECT_TRUE(FramesUntil(std::not_fn(isFramed)));

  // A box that was won is shown as what it is.
  for (const std::string box : {"mvplarge_box_3", "large_box_3"}) {
    LootboxInfoPopup::Hide();
    LootboxInfoPopup::Open(box, false, true);
    Pass(0.5f);
    // For a box that was won the prefix of its id decides about the frame, and there is no button
    // to switch it.
    EXPECT_EQ(isFramed(), box.starts_with("mvp"));
    EXPECT_FALSE(IsShown("LootboxInfoPopupView.mvpBtn"));
  }
}

TEST_F(Boxes, TheDailyRewardIsCollectedOnce) {
  const Ref<DailyRewardService> service = ServicesManager::GetDailyRewardService();
  service->CheckDailyLogin([] {}, [] {});
  ASSERT_TRUE(FramesUntil([&] { return service->HasReward(); }));
  DailyRewardScreen::Open();
  // A day counts as in view if its centre lies within the scroll window.
  const auto isInView = [](const Ref<SceneObject>& day) {
    const Rect window = Find("DailyRewardScreen.scroll")->Get<AnchoredRect>()->ScreenRect();
    return window.Contains(day->Get<AnchoredRect>()->ScreenRect().Center());
  };
  // The places of the days are measured next, so the canvas has to be on first.
  ASSERT_TRUE(FramesUntil([] { return Stack().Top()->EnableCanvas(); }));
  const auto days = Find("DailyRewardScreen.itemsHolder")->Children();
  EXPECT_TRUE(isInView(days.back()));  // from where the row glides to today
  Pass(1.5f);
  // After the glide the last day must have left the window and some other day must be in it, so
  // the row has neither stood still nor run off.
  EXPECT_TRUE(!isInView(days.back()) && std::ranges::any_of(days, isInView));
  Press("DailyRewardScreen.buttonGet");
  Press("DailyRewardScreen.buttonClose");
  EXPECT_FALSE(service->HasReward() || DailyRewardScreen::InStack());

  // With a box waiting, closing the daily rewards has to lead to its opening.
  Grant("supply_box");
  DailyRewardScreen::Open();
  ASSERT_TRUE(FramesUntil([] { return IsShown("DailyRewardScreen.buttonClose"); }));
  Stack().Top()->HandleBackPressed({});
  EXPECT_TRUE(FramesUntil(&LootboxOpeningScreen::IsActive));
}

TEST_F(Boxes, TheRatesThatAreShownMatchTheServersRolls) {
  std::map<std::string, double> rolled;
  double draws = 0;
  ASSERT_NO_FATAL_FAILURE(RollTenThousand(
      ShopItems::GetItem(LootboxService::materialBoxId), [&](const server::LootboxItems& bundle) {
        // Adds amounts and not draws: "Gear#75" adds 75 under "Gear".
        for (const auto& box : bundle)
          for (const std::string& item : box->ids)
            rolled[item.substr(0, item.find('#'))] += DropItemsInfo::GetOneDropItemInfo(item)->count;
      }));

  const auto items =
      *PossibleDropList::CreateSortedListForDropPreview(*LootboxItemHandler::GetUnifiedBox("material_box"));
  const auto rows = DropRateScreenViewModel::ItemsOf("material_box");
  // Rows and items are paired by index from here on, so their number has to agree.
  ASSERT_EQ(rows.size(), items.size());
  // Turns amounts back into draws: 300 pieces of an item that comes in threes are 100 draws. The
  // sum must be complete before the shares below are formed from it.
  for (const auto& item : items) draws += rolled[item.itemId] / item.count;
  double total = 0;
  for (size_t i = 0; i < rows.size(); i++) {
    total += std::stod(rows[i].percent);
    // The share may be off by one percentage point.
    EXPECT_NEAR(100 * rolled[items[i].itemId] / items[i].count / draws, std::stod(rows[i].percent), 1)
        << rows[i].desc;
  }
  EXPECT_NEAR(total, 100, 1e-6);
}

TEST_F(Boxes, TheDropRatesShowTheBoxThatTheyAreOf) {
  // Holds the sprites themselves, so the first can't be freed and its address reused by the
  // second, which would make two pictures look like one.
  std::set<std::shared_ptr<Sprite>> pictures;
  for (const char* box : {"material_box", "large_box_3"}) {
    DropRateScreen::Open(box);
    Pass(1);
    pictures.insert(Find("DropRateScreen.boxPictures")->Get<Image>()->sprite);
    DropRateScreen::Hide();
    Pass(1);
  }
  EXPECT_EQ(pictures.size(), 2u);
}

// The base rates hold for every box in which none of the page's promises falls due.
TEST_F(Boxes, TheTiersThatAreShownMatchTheServersRolls) {
  const ShopItemPtr box = ServicesManager::GetLootboxService()->VehicleBoxes().at(0);
  DropRateVehicleViewModel page;
  ASSERT_TRUE(DropRateVehicleViewModelHelper::UpdateModel(page, box->dropItemsIds[0], ""));
  const size_t tiers = page.dropRateByTier.size();
  // For each tier, the boxes since it was last drawn, and how often it came from a box without a
  // promise.
  std::vector<int> waited(tiers), rolled(tiers);
  ASSERT_NO_FATAL_FAILURE(RollTenThousand(box, [&](const server::LootboxItems& bundle) {
    for (const auto& drawn : bundle) {
      // The last box of each ten is left out of the count, whatever came from it.
      bool isPromised = drawn == bundle.back();
      for (size_t tier = 0; tier < tiers; tier++) {
        const int promised = std::stoi(page.boxCountByTier[tier]);
        // The counter rises for every tier, even once the box is known to be promised, because |=
        // doesn't cut short. If a tier is promised within 10 boxes and nine went by without it,
        // the tenth is left out. A promise of 0 means none.
        isPromised |= ++waited[tier] >= promised && promised > 0;
      }
      const std::string car = drawn->ids[0];
      const size_t tier = size_t(CarInfo::GetDataById(car)->tier);
      // Done for promised boxes too, since the wait for a tier ends however it was drawn.
      waited[tier] = 0;
      if (!isPromised) rolled[tier]++;
    }
  }));
  const int draws = std::reduce(rolled.begin(), rolled.end());
  double total = 0;
  for (size_t tier = 0; tier < tiers; tier++) {
    const double percent = std::stod(page.dropRateByTier[tier]);
    // The standard deviation of a share, in percent: for 20% in 9,000 draws it is the root of 20 *
    // 80 / 9000, about 0.42, so 2.5 either way is allowed. At 0% nothing is allowed, and a single
    // draw fails.
    const double deviation = std::sqrt(percent * (100 - percent) / draws);
    EXPECT_NEAR(100.0 * rolled[tier] / draws, percent, 6 * deviation) << tier;
    total += percent;
  }
  EXPECT_NEAR(total, 100, 1e-6);
}

TEST_F(Boxes, TheReminderOfANewBoxTakesTheOtherLook) {
  const ShopItemPtr box = ServicesManager::GetLootboxService()->VehicleBoxes().at(0);
  // Repeated, because a look chosen at random would also be the right one now and then.
  for (int i = 0; i < 5; i++) {
    // The last reminder was for another box and had look 0, so the new box has to get look 1 in an
    // entry of its own behind it.
    LocalSaves::Saves().templateIndexesByLootbox = {{"another box", 0}};
    LootboxPopup::Open({box->id, 0});
    ASSERT_TRUE(FramesUntil([] { return LocalSaves::Saves().templateIndexesByLootbox.size() == 2; }));
    EXPECT_EQ(LocalSaves::Saves().templateIndexesByLootbox[1].index, 1);
    ASSERT_TRUE(FramesUntil(&LootboxPopup::IsActive));
    EXPECT_EQ(ScreenController::Instance().GetScreen<LootboxPopup>()->CurrentTabName(),
              "redirecting_pop-up_ver2");
    LootboxPopup::Close();
  }
}

TEST_F(Boxes, TheReminderComesToThoseWhoHaveTakenTheSuperOffers) {
  OffersHelper::TryUpdateOffers();
  ASSERT_TRUE(FramesUntil([] { return OffersHelper::HasOfferOfType(schema::TOfferType::super_offer); }));
  // Copies of the statuses, whose state is changed in each round below and sent as if by the
  // server.
  std::vector<std::shared_ptr<schema::TOfferStatus>> offers;
  for (const OfferPtr& offer : OffersHelper::CurrentOffers())
    if (offer->IsSuperOffer()) offers.push_back(std::make_shared<schema::TOfferStatus>(offer->Status()));
  // At 0 a period begins with sessions in which the reminder is wanted, so only the offers and the
  // day decide here.
  LocalSaves::Saves().lootboxPopupLoginCounter = 0;
  using enum schema::TOfferState;
  constexpr int secondsPerDay = 24 * 60 * 60;
  const int today = *Profile::Server().registered;
  // Bought on the first day, then not bought on the second, then bought on the second. Only the
  // last may show the reminder, and being last it can't be left over for another round.
  for (const auto& [state, registered] :
       {std::pair(purchased, today), std::pair(available, today - secondsPerDay),
        std::pair(purchased, today - secondsPerDay)}) {
    for (const auto& offer : offers) offer->state = state;
    Profile::Server().registered = registered;
    // Reset and Init stand for a new session, so that the earlier rounds don't count.
    LootboxPopupManager::Instance().Reset();
    LootboxPopupManager::Instance().Init();
    OffersHelper::OnUpdateEvent({.offerStatusList = offers});
    Pass(0.5f);
    EXPECT_EQ(LootboxPopup::InStack(),
              state == purchased && registered != today);  // not on a player's first day
  }
}

TEST_F(Boxes, Rules) {
  // The reminder comes in two sessions out of five.
  LocalSaves::Saves().lootboxPopupLoginCounter = 0;
  // The counter goes from 0 to 6: wanted at 0 and 1, not at 2, 3 and 4, and again at 5 and 6,
  // where the next period has begun.
  for (const bool isWanted : {true, true, false, false, false, true, true}) {
    EXPECT_EQ(LootboxPopupManager::NeedToShowPopup(), isWanted);
    LootboxPopupManager::IncrementNumberInPeriod();
  }

  // A long list loses its first Gear entries, together with what they were drawn as.
  bool wasCut = false;
  // Three of these make twelve entries, two more than the list holds. The Gear entries stand at 0,
  // 4 and 8. The first two go, and the third moves from 8 to 6, with its car at the same place in
  // the other list.
  const UnpackLootboxHelper::Rewards box{{"Gear#5", "Coin#1", "Slugward#9", "Coin#2"},
                                         {"Finsnap_V01", "Coin#1", "Slugward_V02", "Coin#2"}};
  auto [received, drawn] = UnpackLootboxHelper::GetAllBoxesRewards({box, box, box}, wasCut);
  EXPECT_TRUE(wasCut);
  ASSERT_EQ(received.size(), 10u);
  EXPECT_EQ(received[6], "Gear#5");
  EXPECT_EQ(drawn[6], "Finsnap_V01");

  // Ten boxes are ten prizes: the points that come with each have no picture.
  const UnpackLootboxHelper::Rewards duplicate =
      UnpackLootboxHelper::GetBoxRewards({"Gear#75", "CratePoint#5"}, {"Slugward_V02", "CratePoint#5"});
  EXPECT_EQ(UnpackLootboxHelper::GetAllBoxesRewards(std::vector(10, duplicate), wasCut).unconverted,
            ItemList(10, "Slugward_V02"));

  // Both lists start out the same, since they are sorted together. Tools come first, then
  // materials from the rarer to the basic, then gears, whose entries of 10 and 5 are joined into
  // 15.
  received = drawn = {"Gear#10", "MuscleSpecial#2", "ToolCommon", "Gear#5", "MuscleBasic#3"};
  UnpackLootboxHelper::SortRewards(received, drawn);
  EXPECT_EQ(received, (ItemList{"toolcommon", "musclespecial#2", "musclebasic#3", "gear#15"}));

  DropRateVehicleViewModel page;
  const auto tag = DropRateVehicleViewModelHelper::TMPTierTag;
  // Tiers 0 and 1 have no chance and are left out. The highest one that remains, 4, stands apart
  // from 2 and 3 in the first two texts, and the third lists all three with their chances.
  DropRateVehicleViewModelHelper::FillDropRateBox10(
      page, {.guaranteedProbabilityByTier = std::vector<double>{0, 0, 0.5, 0.3, 0.2}});
  EXPECT_EQ(page.dropRateByBox10,
            (ItemList{tag(2) + ", " + tag(3), tag(4),
                      tag(2) + " - 50.0%\n" + tag(3) + " - 30.0%\n" + tag(4) + " - 20.0%\n"}));

  // The money of a league box is shown with what the collections add to it.
  const auto gears = [] { return DropRateScreenViewModel::ItemsOf("large_box_3").at(1); };
  const auto before = gears();
  // The bonus of 3 has to raise both ends of the range, the count and the maximum.
  BonusManager::Instance().AddBonus({"ExtraCurrency", 3});
  EXPECT_EQ(gears().count, before.count + 3);
  EXPECT_EQ(gears().maxCount, before.maxCount + 3);
}

}  // namespace
}  // namespace zr
