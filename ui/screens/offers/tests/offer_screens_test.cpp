/*
 * Drives the offer screens in the running game and checks what they show and what the profile
 * gains. A test starts in the menu, in many cases with extra experience so that further offers
 * turn up, brings up an offer by id, by type or by letting the garage do it, and then presses its
 * buttons. Screens and purchases take effect over frames, so Await, FramesUntil or Pass stands
 * between an action and its check. Values to compare with, such as the gear or the number of cars,
 * have to be read before the purchase.
 */
#include <algorithm>

#include "foundation/dev/automatic_popups.h"
#include "foundation/saves/local_saves.h"
#include "meta/offers/offers_helper.h"
#include "meta/seasons/seasons_manager.h"
#include "platform/canvas/text/label.h"
#include "schema/enumerations/common.h"
#include "server/calls/developer_calls.h"
#include "server/profile/owned_car.h"
#include "testing/event_calendar.h"
#include "ui/screens/garage/tests/garage_fixture.h"
#include "ui/screens/leagues/modes/league_mode_screen.h"
#include "ui/screens/offers/cars/car_upgrade_reward_popup.h"
#include "ui/screens/offers/info/offer_info_screen.h"
#include "ui/screens/offers/notifications/offers_popup.h"
#include "ui/screens/offers/scene/offer_scene_screen.h"
#include "ui/screens/unpack/screen/unpack_screen.h"
#include "ui/tests/unboxing.h"

namespace zr {
namespace {

struct OfferScreen : Garage {
  static int Gear() { return Profile::GetCashByType(schema::TCashType::Gear); }

  // Looks only at the labels of the topmost screen and compares the whole text, so a search for
  // "200" isn't satisfied by a label that reads "2200".
  static bool Shows(std::string_view text) {
    return std::ranges::any_of(Stack().Top()->Object().GetAllInChildren<Label>(),
                               [&](const Ref<Label>& label) { return label->PlainText() == text; });
  }
  void StartWithEveryOffer() {
    StartInMenu();
    // The offers are updated in the result callback, so the update runs once the server has
    // answered the request for experience and can take it into account.
    server::CheatAdd("Exp#60000").OnResult(OffersHelper::TryUpdateOffers);
    Await<GarageScreen>();
  }
  void Open(std::string_view id) {
    OfferSceneScreen::Open(OffersHelper::FindOfferById(id));
    Await<OfferSceneScreen>();
  }
};

TEST_F(OfferScreen, WhatIsShownArrivesOnce) {
  StartInMenu();
  const int gear = Gear();
  Click("OfferNotificationWidget.button");
  Await<OfferSceneScreen>();
  const OfferPtr offer = OfferSceneScreen::CurrentOffer();
  // Only the first reward is counted, so the check of the gear below holds for an offer whose
  // whole gear gain lies in that reward.
  const int offered = Currencies::FromItemsList({offer->Rewards().front()}, false).glintgold;
  EXPECT_TRUE(Shows(std::to_string(offered)));

  // The point is looked up once, before the first tap. The second tap then hits the same place
  // even if the first has already changed the screen, and the reward must still be added just
  // once.
  const Vec2 take = NamedControls::TapPoint("OfferPurchaseView.purchaseButton");
  Tap(take);
  Tap(take);
  Await<GarageScreen>();
  EXPECT_EQ(Gear(), gear + offered);
  EXPECT_FALSE(OffersHelper::FindOfferById(offer->Id()));
}

TEST_F(OfferScreen, OnlyOneOfSeveralIsAskedFor) {
  StartWithEveryOffer();
  OfferSceneScreen::Open(schema::TOfferType::super_offer);
  Await<OfferSceneScreen>();
  const size_t cars = Profile::Instance()->CarList().size();
  std::vector<Vec2> buttons;
  // The empty suffix names the button without an index. All three points are collected before any
  // tap, because a tap may take the buttons away.
  for (const char* number : {"[2]", "[1]", ""})
    buttons.push_back(NamedControls::TapPoint(std::string("OfferPurchaseView.purchaseButton") + number));
  for (const Vec2& button : buttons) Tap(button);
  ASSERT_TRUE(FramesUntil([&] { return Profile::Instance()->CarList().size() > cars; }));
  // The wait above ends at the first new car. This further pass gives a second purchase the chance
  // to arrive, which the exact count below would then reveal.
  Pass(1);
  EXPECT_EQ(Profile::Instance()->CarList().size(), cars + 1);
}

TEST_F(OfferScreen, OneOpensByItselfAndTheNextOnlyAfterAMainSection) {
  StartInMenu();
  LocalSaves::Saves().lastSessionTimestamp = UnbiasedTime::ToUnixSeconds();  // no news today
  SeasonsManager::Instance()->SetSeasonIsSeen();
  // Switched on only after the news and the season are marked as seen, so that neither can open in
  // place of the offer.
  AutomaticPopups::SetOn(true);
  Await<OfferSceneScreen>();
  const std::string first = OfferSceneScreen::CurrentOffer()->Id();
  // Opening by itself has to leave the mark for the day on the offer, which is what keeps it from
  // opening again.
  EXPECT_TRUE(OffersHelper::FindOfferById(first)->IsAutoOpenedPerDay());
  Click("OfferPurchaseView.purchaseButton");
  Await<GarageScreen>();
  EXPECT_FALSE(OfferSceneScreen::InStack());

  // The next offer is expected after a race start has been reported and a main section has been
  // opened and left again.
  AutomaticPopups::OnRaceStarted();
  LeagueModeScreen::Open();
  Await<LeagueModeScreen>();
  LeagueModeScreen::Hide();
  Await<OfferSceneScreen>();
  EXPECT_NE(OfferSceneScreen::CurrentOffer()->Id(), first);
}

TEST_F(OfferScreen, WhatWasPutOffTodayDoesNotComeBackAtTheNextStart) {
  StartInMenu();
  LocalSaves::Saves().lastSessionTimestamp = UnbiasedTime::ToUnixSeconds();  // no news today
  SeasonsManager::Instance()->SetSeasonIsSeen();
  // Puts every current offer into the state that an automatic opening leaves behind, before the
  // popups are switched on.
  for (const OfferPtr& offer : OffersHelper::CurrentOffers()) offer->SetAutoOpenedPerDay(true);
  OffersHelper::onUpdateOffers.SafetyInvoke();  // the garage looks again for one to open
  AutomaticPopups::SetOn(true);
  // That nothing opens can only be seen after waiting, so the garage gets time to do it wrongly.
  Pass(4);
  EXPECT_FALSE(OfferSceneScreen::InStack());
}

TEST_F(OfferScreen, AnUpgradeShowsTheCarBeforeAndAfter) {
  StartWithEveryOffer();
  Open("chapter_kit");
  const std::string car = ToText(*OfferSceneScreen::CurrentOffer()->Status().carBaseId);
  // Read before the purchase, which raises it. The popup has to show both ends: a car at level 2
  // would appear as 2 and as 5.
  const int level = Profile::GetCarById(car)->Level();
  Click("OfferPurchaseView.purchaseButton");
  Await<RewardOfferCarUpgradePopup>();
  const auto& model = *Stack().Top()->GetViewModel<RewardOfferCarUpgradeViewModel>();
  EXPECT_EQ(model.carBeforeUpgrade->Level(), level);
  EXPECT_EQ(model.carAfterUpgrade->Level(), level + 3);
}

TEST_F(OfferScreen, ABeginnersCarArrivesWithItsLevels) {
  StartWithEveryOffer();
  Open("pro_wheels");
  EXPECT_FALSE(Shows("+0"));
  Click("OfferPurchaseView.purchaseButton");
  ASSERT_TRUE(FramesUntil([] { return Profile::HasCar(schema::CarBaseId::Grimjaw_V01); }));
  EXPECT_EQ(Profile::GetCarById("Grimjaw_V01")->Level(), 5);
}

TEST_F(OfferScreen, PartsInPlaceOfAnOwnedCarAreAnnounced) {
  StartWithEveryOffer();
  // The car is granted first and its unpacking is finished, so that the offer meets a profile that
  // owns the car and no other screen is in the way.
  server::CheatAdd("Grimjaw_V01");
  Await<UnpackScreen>();
  FinishUnboxing(world);
  Open("pro_wheels");
  Click("OfferPurchaseView.purchaseButton");
  EXPECT_TRUE(FramesUntil([] {
    // The toast may not exist yet in the first frames, hence the null check before its label is
    // read. Only the end of the text is compared, and the two spaces in it count.
    const Ref<SceneObject> toast = Find("ToastNotification.label");
    return toast && toast->Get<Label>()->PlainText().ends_with("+  30");
  }));
}

TEST_F(OfferScreen, ACardIsTakenInEitherOfItsPopups) {
  StartWithEveryOffer();
  const int gear = Gear();
  // Both cards are bought in one run, each ending in the garage before the next opens. Together
  // they add 1500 + 1000, so 100 gear would become 2600.
  for (const auto& open :
       std::vector<std::function<void()>>{[] { OfferSceneScreen::Open(schema::TOfferType::currency_pack); },
                                          [] { OffersPopup::Open(schema::TOfferType::exclusive_event); }}) {
    open();
    Pass(1);
    Click("ShopOfferPack.purchaseButton");
    Await<GarageScreen>();
  }
  EXPECT_EQ(Gear(), gear + 1500 + 1000);
}

TEST_F(OfferScreen, PacksAddUpTheirDaysAndBonuses) {
  StartWithEveryOffer();
  Open("supply_week");
  for (const char* text : {"Over 7 days you get", "2200", "200"}) EXPECT_TRUE(Shows(text)) << text;

  Open("campaign_bonus");
  EXPECT_TRUE(Shows("30 now, and 60 more as you win campaign races"));
  Click("OfferBonusCampaignPack.helpButton");
  Await<OfferInfoScreen>();
  // The info screen has to go before the next offer is opened, or it would stay in the stack
  // beneath it.
  OfferInfoScreen::Hide();

  Open("pit_stop");
  Click("OfferPurchaseView.purchaseButton[1]");
  Await<GarageScreen>();
  // The subscription added last must carry the id of the offer it was bought from.
  EXPECT_EQ(*Profile::Server().dailyRewardSubscriptions->back()->sourceId, "pit_stop");
}

TEST_F(OfferScreen, ATakenDailyPackComesBackAtMidnight) {
  // Set up before the game starts, so that the offers are built for this date from the beginning.
  EventCalendar calendar{EventCalendar::winterAnnounced};
  StartWithEveryOffer();
  Open("pit_stop");
  Click("OfferPurchaseView.purchaseButton");
  Await<GarageScreen>();
  // Looks the offer up again at each call, so it sees the current state even if an update replaces
  // the object. Unlike the offer in the first test, this one must stay findable after its
  // purchase.
  const auto isPurchased = [] { return OffersHelper::FindOfferById("pit_stop")->IsPurchased(); };
  ASSERT_TRUE(FramesUntil(isPurchased));
  // The date moves on while the game is running, and the purchase mark has to clear without a
  // restart.
  calendar.MoveTo(EventCalendar::winterAnnounced + 1, std::chrono::seconds(1));
  EXPECT_TRUE(FramesUntil(std::not_fn(isPurchased)));
}

}  // namespace
}  // namespace zr
