/*
 * Drives the whole shop screen in a running game and compares what the player sees and pays with
 * the profile that the server keeps. Shop is the fixture: a test starts a mid-game profile, opens
 * a tab, presses named controls and lets frames run until the server has answered. The helpers
 * share the global screen stack and profile, so each step builds on the screen that the step
 * before it left on top. Prices are read from the drawn cards before a purchase, because the card
 * may change once it is sold. Several tests also move the calendar past midnight or hold the
 * server back to meet the shop in the middle of a change.
 */
#include "foundation/saves/local_saves.h"
#include "foundation/time/calendar.h"
#include "foundation/time/coroutine_starter.h"
#include "meta/offers/offers_helper.h"
#include "meta/rewards/drop_items_info.h"
#include "meta/shop/buy_skins_manager.h"
#include "platform/content/resources.h"
#include "platform/controls/toggle.h"
#include "schema/types/cars.h"
#include "schema/types/economy_calls.h"
#include "schema/types/prefabs.h"
#include "schema/types/shop_calls.h"
#include "server/calls/developer_calls.h"
#include "server/calls/shop_calls.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/facade/network_service_manager.h"
#include "server/profile/owned_car.h"
#include "services/offer_wall/offer_wall_sdk.h"
#include "testing/event_calendar.h"
#include "ui/framework/common/common_screens_manager.h"
#include "ui/framework/lists/paged_views.h"
#include "ui/framework/popups/warning_popup.h"
#include "ui/screens/collections/main/collections_main_screen.h"
#include "ui/screens/garage/car_views/car_view_3d_screen.h"
#include "ui/screens/offers/packs/base_shop_offer_pack.h"
#include "ui/screens/shop/boosters/shop_item_booster.h"
#include "ui/screens/shop/boxes/crate_reward.h"
#include "ui/screens/shop/daily/shop_daily_pack.h"
#include "ui/screens/shop/earlier/bank_screens.h"
#include "ui/screens/shop/earlier/earlier_shop_screens.h"
#include "ui/screens/shop/earlier/timed_packs.h"
#include "ui/screens/shop/shop_screen_with_tabs.h"
#include "ui/tests/screen_driver.h"
#include "ui/tests/unboxing.h"
#include "ui/widgets/prices/cost_labels.h"
#include "ui/widgets/reward_views/upgrade_part_rewards.h"

namespace zr {
namespace {

using schema::TCashType;
using Tab = ShopScreenWithTabs::CenteredOn;

// Has no items of its own, so that the test of the earlier shop can count the copies of a section
// and look at the record behind each.
struct CustomPackCards : ShopPackItemBoxAbstract<schema::CustomPack> {
  std::vector<ShopItemPtr> GetItems() const override { return {}; }
};

struct UnreachableOfferWall : OfferWallSdk::Local {
  bool IsAvailable() const override { return true; }
};

struct Shop : ScreenTest {
  void Start(Tab tab) {
    // If the game doesn't start, this returns at once and Visit never touches a missing screen.
    ASSERT_NO_FATAL_FAILURE(StartMidGame());
    Visit(tab);
  }
  void Visit(Tab tab) {
    ShopScreenWithTabs::Open(tab);
    Settle();
    Pass(0.5f);  // the top bar changes its counters
  }
  // Lets the game come to rest. The first pass gives a press time to send its request, since the
  // wait would otherwise end before there is anything to wait for. The last pass leaves time for
  // the answer to be drawn. It takes at least 0.8 seconds of game time.
  void Settle() {
    Pass(0.2f);
    ASSERT_TRUE(FramesUntil([] { return !NetworkServiceManager::IsAwaitingServer(); }));
    Pass(0.6f);
  }
  void Press(std::string_view control) {
    Click(control);
    Settle();
  }
  // Needed where the next screen comes by itself after an answer or an animation, for which the
  // fixed times of Settle could be too short.
  void WaitFor(std::string_view screen) {
    ASSERT_TRUE(FramesUntil([&] { return ScreensByName::IsTop(screen); })) << screen;
    Settle();
  }
  // Collects the rewards and opens the box that a purchase may have brought.
  void ReturnToShop() {
    constexpr std::array waysOn{"collectBtn", "openBtn", "proceedBtn", "tapToContinueButton", "cancelButton"};
    // Gives up after 40 steps, so a screen without a known way on fails the test below instead of
    // hanging it.
    for (int step = 0; step < 40 && !Stack().IsTop<ShopScreenWithTabs>(); ++step) {
      const std::vector<std::string> controls = NamedControls::Tappable();
      // The order of the tappable controls decides, not the order of waysOn: the first control
      // whose name ends in one of these words is clicked. If none does, the step merely waits, as
      // during an animation.
      const auto next = std::ranges::find_first_of(
          controls, waysOn, [](std::string_view name, auto field) { return name.ends_with(field); });
      if (next != controls.end()) Click(*next);
      Settle();
    }
    ASSERT_TRUE(Stack().IsTop<ShopScreenWithTabs>()) << Stack().Top()->Name();
    Settle();
  }
  // The dialog has one of two contents, for common goods or for a lootbox, each with its own
  // button. The test presses the one that is there.
  void Approve() {
    Press(Find("ShopApproveContentCommon.buyBtn") ? "ShopApproveContentCommon.buyBtn"
                                                  : "ShopApproveContentLootbox.buyBtn");
  }

  static std::string TabName() { return Stack().GetScreen<ShopScreenWithTabs>()->CurrentTabName(); }
  // Reads the currency and the amount from the first cost label below the control, so the tests
  // hold the shop to the price it shows and not to one from the configuration.
  static CashAmount PriceOn(std::string_view control) {
    const Ref<UICost> cost = Find(control)->GetInChildren<UICost>();
    return {cost->CasheType(), cost->Count()};
  }
  // Several offers share the same button name, so the pack above each button tells whose it is.
  // Returns the zero point if no tappable button belongs to that type.
  static Vec2 OfferButton(schema::TOfferType type) {
    for (const std::string& name : NamedControls::Tappable())
      if (name.starts_with("ShopOfferPack.purchaseButton") &&
          Find(name)->GetInParents<BaseShopOfferPack>()->Type() == type)
        return NamedControls::TapPoint(name);
    return {};
  }
  // The earlier screens aren't part of the usual set, so their template has to be put on the stack
  // before their Open can be used.
  static void CreateEarlier(const char* screen) {
    Stack().CreateScreen(Resources::LoadTemplate(Format("ui/shop/earlier/{0}", screen)));
  }
  // Takes the funds from the server's profile and returns them by value, so a wallet that was kept
  // stays as it was while purchases go on.
  static Currencies Wallet() { return Currencies::LoadFromFunds(*Profile::Server().fund); }
  static Currencies Without(const Currencies& wallet, CashAmount price) {
    return wallet + Currencies::Of(price.type, -price.amount);
  }
};

TEST_F(Shop, SellsPacksAtTheirPriceAndLeadsOnWhenMoneyIsShort) {
  Start(Tab::Gears);
  const Currencies before = Wallet();
  const CashAmount price = PriceOn("ShopItemBox.button[4]");
  Press("ShopItemBox.button[4]");
  Approve();
  // Compares the whole wallet, which also shows that no other currency was touched: the price goes
  // out and 5500 gears come in.
  EXPECT_EQ(Wallet(), Without(before, price) + Currencies::Of(TCashType::Gear, 5500));

  Visit(Tab::Gold);
  const Currencies left = Wallet();
  // The case needs a price above what the player has. Should the starting profile grow richer,
  // this stops the test before it checks the wrong thing.
  ASSERT_GT(PriceOn("ShopItemBox.button[2]").amount, Profile::Gears());
  Press("ShopItemBox.button[2]");
  Approve();
  // Approving without enough money takes nothing and leads to the tab where the missing currency
  // is sold.
  EXPECT_EQ(Wallet(), left);
  EXPECT_EQ(TabName(), "shop_glint_gold");

  // The same pack is bought twice. The first round expects the bonus mark and 40 coins, the second
  // no mark and 20, both in the dialog and in the profile.
  for (const int coins : {40, 20}) {  // only the first pack counts double
    Visit(Tab::Gold);
    EXPECT_EQ(Find("ShopItemBox.button")->Get<ShopItemBox>()->HasBonus(), coins == 40);
    const int expected = Profile::Coins() + coins;
    Press("ShopItemBox.button");
    EXPECT_EQ(Find("ShopApproveContentCommon.icons.countLabel")->Get<Label>()->text, std::to_string(coins));
    Approve();
    EXPECT_EQ(Profile::Coins(), expected);
  }

  Visit(Tab::Tokens);
  Press("ShopItemBox.button[9]");
  Approve();
  EXPECT_TRUE(Find("ToastNotification.label"));
  // Looks at the steel tokens alone, because the coins have grown since this wallet was kept.
  EXPECT_EQ(Wallet().steelTokens, left.steelTokens + 1);
}

TEST_F(Shop, QuickTapsBuyNothingUnasked) {
  Start(Tab::Gears);
  const auto tapQuickly = [this](std::string_view control) {
    // The place is looked up once, before the first tap. Later taps therefore land on whatever has
    // appeared there by then, as a real finger would. Eight taps at 0.15 seconds take 1.2 seconds,
    // long enough for a dialog to open under them.
    const Vec2 place = NamedControls::TapPoint(control);
    for (int tap = 0; tap < 8; tap++, Pass(0.15f)) Tap(place);
    Settle();
  };
  const Currencies before = Wallet();
  const CashAmount price = PriceOn("ShopItemBox.button[4]");
  tapQuickly("ShopItemBox.button[4]");
  // The first tap opens the dialog, and none of the others may count as consent to buy.
  EXPECT_EQ(Wallet(), before);
  tapQuickly("ShopApproveContentCommon.buyBtn");
  // Eight taps on the buy button have to pay and deliver a single time.
  EXPECT_EQ(Wallet(), Without(before, price) + Currencies::Of(TCashType::Gear, 5500));
}

TEST_F(Shop, SellsEachDealOnceAndThenGivesTheBonusUntilMidnight) {
  EventCalendar calendar{EventCalendar::winterAnnounced};
  Start(Tab::DailyReward);
  // A copy of today's deals, free one first. The loop below relies on it for the names of the
  // rewards while the deals in the profile turn to purchased.
  const std::vector<DailyDeal> deals = ShopDailyPack::GetDailyPacks();
  ASSERT_TRUE(deals[0].IsFree());
  Click("ShopDailyItem.button");
  ASSERT_TRUE(FramesUntil([] { return *ShopDailyPack::GetDailyPacks()[0].item->purchased; }));
  ReturnToShop();

  // Skips the free deal at the front and the bonus at the end. With six deals it buys numbers 1 to
  // 4. Adding to i instead of subtracting from the size keeps an empty list from wrapping round.
  for (size_t i = 1; i + 1 < deals.size(); ++i) {
    const std::string card = Format("ShopDailyItem.button[{0}]", i), reward = deals[i].item->item;
    SCOPED_TRACE(reward);
    // Checked before every purchase, so the bonus has to stay locked while even one deal is
    // unsold.
    EXPECT_FALSE(Find("ShopDailySpecialItem.buttonCollect")->Get<Button>()->interactable);
    EXPECT_FALSE(CommonScreensManager::DailyDealsNotification());
    const std::string id = ItemRegistry::GetItemId(reward);
    const Currencies expected = Without(Wallet(), PriceOn(card));
    const int parts = OwnedUpgradeParts(id);
    Press(card);
    Approve();
    EXPECT_EQ(Wallet(), expected);
    // The reward's text is parsed to learn its kind and count. For upgrade parts the number owned
    // must rise by exactly that count; for other kinds the price alone is checked.
    if (const auto drop = DropItemsInfo::GetOneDropItemInfo(reward); drop->type == DropType::UpgradePart) {
      EXPECT_EQ(OwnedUpgradeParts(id), parts + drop->count);
    }
    ReturnToShop();
    EXPECT_FALSE(Find(card)->Get<ShopDailyItem>()->ButtonEnabled());
  }
  // With the last deal sold, the bonus can be collected, and the notification turns on for it.
  EXPECT_TRUE(CommonScreensManager::DailyDealsNotification());
  Press("ShopDailySpecialItem.buttonCollect");
  // What was drawn before decides whether several cars can use the parts or only one.
  if (ScreensByName::IsTop("CarSelectScreen")) Press("CarListCardView.button");
  ASSERT_TRUE(ScreensByName::IsTop("ConversionPopup"));
  log.Allow("ConvertForDeals Error");  // a slow machine hears of it from the game server
  // Midnight passes while the conversion popup is open, so the button pressed next belongs to a
  // bonus of the day before. The player must not lose it: a toast points to the inbox and the shop
  // is on top again.
  calendar.MoveTo(EventCalendar::winterAnnounced + 1, std::chrono::seconds(1));
  Pass(2);
  Press("ConversionPopup.btnConvert");
  EXPECT_EQ(Find("ToastNotification.label")->Get<Label>()->text, "Your bonus is in the inbox.");
  EXPECT_TRUE(Stack().IsTop<ShopScreenWithTabs>());
}

TEST_F(Shop, RenewsDealsAtMidnightWithOneRequestAndSellsNoneOfYesterdays) {
  EventCalendar calendar{EventCalendar::winterAnnounced};
  Start(Tab::DailyReward);
  // Both times are copied as numbers, since the profile's own values are replaced when the day
  // changes.
  const int drawn = Profile::Server().dailyItems->updateTimestamp;
  const int skinsDrawn = Profile::Server().skinShopSection->lastUpdateTimestamp;
  // Sells one deal today, so that its card being enabled after midnight proves that a new deal
  // stands there.
  Press("ShopDailyItem.button[1]");
  Approve();
  ReturnToShop();

  calendar.MoveTo(EventCalendar::winterAnnounced + 1, std::chrono::seconds(1));
  Pass(3);
  Settle();
  // Deals and skins are both renewed below, yet the log may hold just one request, even though the
  // shop stayed open for several seconds past midnight.
  EXPECT_EQ(log.Count("asking for new daily deals"), 1);
  EXPECT_GT(*Profile::Server().dailyItems->updateTimestamp, drawn);
  EXPECT_GT(*Profile::Server().skinShopSection->lastUpdateTimestamp, skinsDrawn);
  EXPECT_TRUE(Find("ShopDailyItem.button[1]")->Get<ShopDailyItem>()->ButtonEnabled());
  // A few seconds into the new day the timer has to count from nearly 24 hours, so it reads 23:59
  // and some seconds.
  EXPECT_NE(Find("ShopDailyPack.timerWidget")->GetInChildren<Label>()->text.find("23:59"), std::string::npos);

  const Currencies wallet = Wallet();
  // Calls the pack directly with a deal put together by hand, as a press from before midnight
  // would deliver it. The button can't be used for this, because it already carries the new deal.
  // The wallet must stay as it was.
  Find("ShopScreenWithTabs.dailyPack")
      ->Get<ShopDailyPack>()
      ->OnBuy(*Find("ShopDailyItem.button[1]")->Get<ShopDailyItem>(), {.rewardId = "Gear#1", .index = 1}, {},
              false, AdsManager::Placement::None);
  Settle();
  EXPECT_EQ(Wallet(), wallet);
}

TEST_F(Shop, ShowsTodaysDealsAlsoWhenItWasClosedAtMidnight) {
  EventCalendar calendar{EventCalendar::winterAnnounced};
  Start(Tab::DailyReward);
  const int drawn = Profile::Server().dailyItems->updateTimestamp;
  // With the shop off the stack, no open screen can notice midnight. The new deals have to come
  // from opening it again.
  Stack().PopScreen();
  calendar.MoveTo(EventCalendar::winterAnnounced + 1);
  Visit(Tab::DailyReward);
  EXPECT_GT(*Profile::Server().dailyItems->updateTimestamp, drawn);
  EXPECT_TRUE(Find("ShopDailyItem.button[1]")->Get<ShopDailyItem>()->ButtonEnabled());
}

TEST_F(Shop, StandsAtTheWantedSectionAlsoAfterAWaitingBox) {
  ASSERT_NO_FATAL_FAILURE(StartMidGame());
  // The box is put into the profile before the shop opens, so opening the shop first leads to the
  // box and not to the gold section.
  server::CheatAdd("supply_box");
  Settle();
  Visit(Tab::Gold);
  ASSERT_TRUE(ScreensByName::IsTop("LootboxOpeningScreen"));
  ReturnToShop();
  Settle();
  // TapPoint throws for a control that can't be tapped where it is, so this shows that the row
  // stands at the gold section after the detour.
  EXPECT_NO_THROW(NamedControls::TapPoint("ShopItemBox.button"));
}

TEST_F(Shop, SellsABoosterWhichThenRunsAndLocksTheBundle) {
  using enum ShopItemBooster::ButtonState;
  const auto stateOf = [](const char* card) { return Find(card)->Get<ShopItemBooster>()->GetButtonState(); };
  Start(Tab::Booster);
  EXPECT_EQ(Find("ShopItemBooster.discountTagLabel")->Get<Label>()->PlainText(), "-25%");
  const Currencies before = Wallet();
  Press("ShopWeeklyPack.ticketBox");
  const CashAmount price = PriceOn("ShopApproveContentCommon.buyBtn");
  Approve();
  EXPECT_EQ(Wallet(), Without(before, price));
  // A day is 86400 seconds. The margin of 60 covers the time that passes between the purchase and
  // this line.
  EXPECT_NEAR(Profile::GetBoosterTimeLeft(schema::BoosterType::Ticket), secondsPerDay, 60);
  EXPECT_EQ(stateOf("ShopWeeklyPack.ticketBox"), Active);
  // One running booster locks the bundle that contains it, while the card of another booster stays
  // on sale.
  EXPECT_EQ(stateOf("ShopWeeklyPack.allBoostersBox"), Locked);
  EXPECT_EQ(stateOf("ShopWeeklyPack.vaziruruBox"), Normal);

  // Ends the booster by moving its end to now. The open shop has to notice this by itself, as
  // nothing reopens it.
  Profile::Server().boosters[schema::BoosterType::Ticket]->endTime = UnbiasedTime::ToUnixSeconds();
  Settle();
  EXPECT_TRUE(Find("ShopWeeklyPack.ticketBox")->Get<Button>()->interactable);
}

TEST_F(Shop, OffersNoSkinAgainThatWasBoughtBehindItsView) {
  Start(Tab::Skins);
  const std::vector<SkinShopItem> skins = BuySkinsManager::Instance()->SkinItems();
  // Finds the first skin whose isBought is false. The slot index, not the place in the list, names
  // its card and is what the server is asked for.
  const auto item = std::ranges::find(skins, false, &SkinShopItem::isBought);
  ASSERT_NE(item, skins.end());
  Press(Format("ShopSkinItemView.button[{0}]", item->slotIndex));
  EXPECT_TRUE(Find("CarView3DScreen.btnBuy")->IsActiveInHierarchy());
  Visit(Tab::Gold);  // as the button does for whoever has too little of it
  // Buys past the car view, which still lies in the stack below the shop with its buy button as it
  // was drawn before.
  server::BuyShopSkin({.slotIdx = item->slotIndex});
  WaitFor("UnpackScreen");
  FinishUnboxing(world);
  WaitFor("ShopScreenWithTabs");
  // Going back uncovers the car view, which must have learnt of the purchase in the meantime and
  // hidden its button.
  Stack().Top()->HandleBackPressed({});
  WaitFor("CarView3DScreen");
  EXPECT_FALSE(Find("CarView3DScreen.btnBuy")->IsActiveInHierarchy());
}

TEST_F(Shop, SellsASkinFromItsViewAndThenShowsItAsOwned) {
  ASSERT_NO_FATAL_FAILURE(StartMidGame());
  CollectionsMainScreen::Open();  // below the shop, they keep the profile from announcing the skin
  Settle();
  Visit(Tab::Skins);
  const std::vector<SkinShopItem> skins = BuySkinsManager::Instance()->SkinItems();
  const auto item = std::ranges::find(skins, false, &SkinShopItem::isBought);
  ASSERT_NE(item, skins.end());
  const std::string card = Format("ShopSkinItemView.button[{0}]", item->slotIndex);
  const Currencies expected = Without(Wallet(), PriceOn(card));
  Press(card);
  Click("CarView3DScreen.btnBuy");
  // A skin for a model the player doesn't have yet brings up a warning first, and the purchase
  // goes on once it is confirmed. An owned model skips this.
  if (!Profile::HasBaseSkin(CarInfo::TryGetModelByBaseId(item->carId))) Click("WarningPopup.okBtn");
  WaitFor("UnpackScreen");
  EXPECT_EQ(Wallet(), expected);
  EXPECT_TRUE(Profile::HasCar(item->carId));
  FinishUnboxing(world);
  WaitFor("ShopScreenWithTabs");
  // An owned skin shows no price, and a press on its card no longer leaves the shop.
  EXPECT_FALSE(Find(card)->GetInChildren<UICost>());
  Press(card);
  EXPECT_TRUE(Stack().IsTop<ShopScreenWithTabs>());

  Click("ShopSkinsView.refreshAdBtn");
  // The slot has just been bought, so its purchased mark can turn back only when the ad has
  // brought new skins.
  EXPECT_TRUE(
      FramesUntil([&] { return !Profile::Server().skinShopSection->slots[item->slotIndex]->purchased; }));
}

TEST_F(Shop, SellsNoOtherSkinThanItShows) {
  EventCalendar calendar{EventCalendar::winterAnnounced};
  Start(Tab::Skins);
  // Stays within the same day, so that the change of skins comes from the forced update and not
  // from midnight.
  calendar.MoveTo(EventCalendar::winterAnnounced, std::chrono::hours(13));
  server::CheatForceUpdateShopSkins();  // on another device: this one hears of it only by its next login
  NetworkServiceManager::Instance()->Sync();
  Settle();
  const std::vector<SkinShopItem> skins = BuySkinsManager::Instance()->SkinItems();
  // Slot by slot, the manager's skins have to agree with the profile after the sync. Otherwise a
  // press would buy a car other than the one on the card.
  for (const SkinShopItem& item : skins)
    EXPECT_EQ(item.carId, Profile::Server().skinShopSection->slots[item.slotIndex]->carBaseId);

  // Takes a skin for a model that is already owned, since the warning for a new model would come
  // between the press and the purchase.
  const auto item = std::ranges::find_if(skins, [](const SkinShopItem& skin) {
    return !skin.isBought && Profile::HasBaseSkin(CarInfo::TryGetModelByBaseId(skin.carId));
  });
  ASSERT_NE(item, skins.end());
  Press(Format("ShopSkinItemView.button[{0}]", item->slotIndex));
  const Currencies wallet = Wallet();
  calendar.MoveTo(EventCalendar::winterAnnounced + 1, {});
  // Clicks the button itself without a frame in between. A usual press would let time pass, and
  // the new skins could arrive first.
  Find("CarView3DScreen.btnBuy")->Get<Button>()->Click();  // before the new skins are here
  Settle();
  EXPECT_EQ(Wallet(), wallet);
  EXPECT_TRUE(Stack().IsTop<ShopScreenWithTabs>());
  EXPECT_EQ(Find("ToastNotification.label")->Get<Label>()->PlainText(), "This deal is over.");
}

TEST_F(Shop, SellsBoxesAndGivesOneForAds) {
  Start(Tab::MaterialLootbox);
  // Both numbers are taken before the click, because the card is covered by the unpacking screen
  // afterwards.
  const int coins = Profile::Coins(), price = PriceOn("ShopMaterialBoxView.buttons.buyTenBoxButton").amount;
  Click("ShopMaterialBoxView.buttons.buyTenBoxButton");
  WaitFor("UnpackScreen");
  EXPECT_EQ(Profile::Coins(), coins - price);
  Pass(2);
  Press("UnpackScreenStep1View.skipbutton");
  FinishUnboxing(world);
  Settle();
  EXPECT_EQ(Find("ShopItemBoxLootboxCrateReward.starsAmountLabel")->Get<Label>()->PlainText(), "28/30");

  Living counter;
  int opened = 0;  // as achievements count
  NetworkServiceManager::onPickUpLootbox.Add(&counter, [&] { opened++; });
  // Each round waits until the server has counted that ad. Clicking sooner could run two ads into
  // one, and the count would never match.
  for (int ads = 1; ads <= AdsManager::GetAttemptsLimit(AdsManager::ShowFor::MaterialBox); ++ads) {
    Click("ShopMaterialBoxView.freeAdBtn");
    ASSERT_TRUE(FramesUntil([&] { return Profile::Server().materialBoxShopAdViewCount == ads; }));
    Settle();
  }
  ASSERT_TRUE(ScreensByName::IsTop("UnpackScreen"));
  // However many ads the limit asks for, they give one box, and it has to be reported once.
  EXPECT_EQ(opened, 1);
  FinishUnboxing(world);

  Visit(Tab::VehicleLootbox);
  // Works out beforehand what must be left of the tokens. The purchase here goes through an info
  // popup, which has a buy button of its own.
  const int tokens = Wallet().steelTokens - PriceOn("ShopItemVehicleLootbox.button").amount;
  Press("ShopItemVehicleLootbox.button");
  Click("BoxInfoPopupView.buttonBuy");
  WaitFor("UnpackScreen");
  EXPECT_EQ(Wallet().steelTokens, tokens);
  FinishUnboxing(world);
  Visit(Tab::MaterialLootbox);
  Press("ShopItemBoxLootboxCrateReward.button");
  // What was drawn before decides whether several cars can use the parts or only one.
  EXPECT_TRUE(ScreensByName::IsTop("CarSelectScreen") || ScreensByName::IsTop("ConversionPopup"));
}

TEST_F(Shop, TheSecondCrateHoldsACar) {
  ASSERT_NO_FATAL_FAILURE(StartMidGame());
  server::CheatAdd("CratePoint#90");
  // Collects the first crate straight from the server, so that the shop opens with the second one
  // on display.
  server::BuyCrateReward({.carForUVP = schema::CarModel::Gillrider});
  Visit(Tab::MaterialLootbox);
  const auto crate = ShopItemBoxLootboxCrateReward::GetInfo();
  ASSERT_TRUE(crate->carInfo);
  EXPECT_TRUE(Find("ShopItemBoxLootboxCrateReward.carContainerState")->IsActive());
  // The place is kept because the tests tap it twice, and the second tap must fall where the
  // button was even if something has covered it.
  const Vec2 collect = NamedControls::TapPoint("ShopItemBoxLootboxCrateReward.button");
  // While the server is held, both taps come before any answer. They may still collect just one
  // crate, which the 48 points left over confirm below.
  SetServerOnHold(true);
  Tap(collect);
  Tap(collect);
  Pass(1);
  SetServerOnHold(false);
  ASSERT_TRUE(FramesUntil([] { return !ScreensByName::InStack("WaitPopupScreen"); }));
  Pass(0.2f);
  EXPECT_TRUE(ScreensByName::InStack("UnpackScreen"));  // after a slow answer, too, at once
  WaitFor("UnpackScreen");
  EXPECT_TRUE(Profile::HasCar(crate->carInfo->carBaseId));
  EXPECT_EQ(Profile::GetCashByType(TCashType::CratePoint), 48);
  FinishUnboxing(world);
  Settle();
  // The crate after it holds no car, so the car belongs to this step alone and isn't carried over.
  EXPECT_FALSE(ShopItemBoxLootboxCrateReward::GetInfo()->carInfo);
}

TEST_F(Shop, GivesThePromotionsGiftAndTheSuperOffersCars) {
  ASSERT_NO_FATAL_FAILURE(StartMidGame());
  // It fetches the offers, which keep their badge until the player scrolls on.
  Visit(Tab::Offers);
  EXPECT_TRUE(CommonScreensManager::Instance()->ShopOffersNotification());
  ShopScreenWithTabs::Open(schema::TOfferType::league_promotion);
  Settle();
  const int gears = Profile::Gears();
  Tap(OfferButton(schema::TOfferType::league_promotion));
  WaitFor("RewardsScreen");
  // At least 1000, because the gift may hold other gears besides.
  EXPECT_GE(Profile::Gears(), gears + 1000);
  ReturnToShop();
  EXPECT_FALSE(OffersHelper::GetOfferByType(schema::TOfferType::league_promotion));

  Visit(Tab::Offers);
  // Having been on screen is enough to mark the super offer as shown, under its own id in the
  // local saves.
  EXPECT_TRUE(
      LocalSaves::Saves().IsShopOfferShown(OffersHelper::Instance()->GetSuperOffers().GetSuperOffer()->Id()));
  Click("OfferPurchaseView.purchaseButton[1]");
  WaitFor("UnpackScreen");
  // One purchase delivers both cars, and the offer must be gone afterwards.
  EXPECT_TRUE(Profile::HasCar(schema::CarBaseId::Cloudpip_V01));
  EXPECT_TRUE(Profile::HasCar(schema::CarBaseId::Dunerattler_V01));
  EXPECT_FALSE(OffersHelper::Instance()->GetSuperOffers().IsSuperOfferAvailable());
}

TEST_F(Shop, GivesAFreeOfferOnceAndStartsAndPaysTheDelivery) {
  Start(Tab::Tickets);
  const OfferPtr offer = OffersHelper::GetOfferByType(schema::TOfferType::weekly_pack);
  ASSERT_TRUE(offer);
  ShopScreenWithTabs::Open(offer->Type());
  Settle();
  const int gears = Profile::Gears();
  // Kept for two taps in a row, the second of which comes before the server has answered the
  // first. The gears below may rise by the rewards just once.
  const Vec2 button = OfferButton(offer->Type());
  Tap(button);
  Tap(button);
  Settle();
  EXPECT_TRUE(Find("ToastNotification.label"));
  EXPECT_EQ(Profile::Gears(), gears + DropItemsInfo::GetCurrencyDrop(offer->Rewards()).glintgold);
  ReturnToShop();

  Visit(Tab::Gold);
  Press("ShopDailyVaziruruView.claimButton");
  ReturnToShop();
  // Read after the first claim, which starts the delivery, so that what follows measures a day's
  // payment alone.
  const int coins = Profile::Coins();
  Press("ShopDailyVaziruruView.claimButton");
  Pass(1);
  // A second claim one second after the first must add nothing: the coins rise by one daily
  // reward, and a timer for the next stands in the button's place.
  Press("ShopDailyVaziruruView.claimButton");
  EXPECT_EQ(Profile::Coins(), coins + OffersHelper::GetDailyVaziruruOffer()->DailyRewardVaziruru());
  EXPECT_TRUE(Find("ShopDailyVaziruruView.nextRewardTimer")->IsActiveInHierarchy());
}

TEST_F(Shop, OpensAnewFromTheTopBarWhereItAlsoLiesFurtherDown) {
  Start(Tab::Skins);
  // Puts the car view over the shop, so that the next visit has to deal with a shop that already
  // lies further down.
  CarView3DScreen::Open(Profile::Instance()->GetPlayerSelectedCar());
  Settle();
  Visit(Tab::Gold);  // the way of a player who can't afford the skin
  // While the bar slides to the shop's layout, a finger still reaches this one.
  const auto tapStore = [&] {
    // Runs the button's handler directly instead of tapping a point, since the bar may be in the
    // middle of a slide.
    Find("WidgetsTopInfoController.btnStore")->Get<Button>()->onClick.SafetyInvoke();
    Settle();
  };
  tapStore();
  EXPECT_TRUE(ShopScreenWithTabs::IsActive());
  ScreensByName::Push("ProfileScreen");
  Settle();
  tapStore();
  EXPECT_TRUE(ShopScreenWithTabs::IsActive());
}

TEST_F(Shop, OpensWhereItIsAskedToAndGlidesBetweenTabs) {
  // Has to be in place before the game starts, so that the shop sees a wall from the beginning.
  Outside<OfferWallSdk>::Install<UnreachableOfferWall>();
  ASSERT_NO_FATAL_FAILURE(StartMidGame());
  Settle();
  Press("WidgetsTopInfoController.btnGlintgold");
  EXPECT_EQ(TabName(), "shop_vaziruru");

  // The forced tab wins over the offer, and neither outlasts that opening.
  ShopScreenWithTabs::ForceTabToOpen(Tab::Skins);
  ShopScreenWithTabs::Open(schema::TOfferType::weekly_pack);
  Settle();
  EXPECT_EQ(TabName(), "shop_skins");
  Visit(Tab::Tickets);
  EXPECT_EQ(TabName(), "shop_auto_tickets");
  // After three openings there are still two active screens, so opening the shop again reuses its
  // place in the stack.
  EXPECT_EQ(Stack().ActiveScreenCount(), 2);

  Click("ShopScreenWithTabs.tabs.toggle[10]");
  Pass(4);
  Press("UIOfferWallPanel.button");
  EXPECT_TRUE(FramesUntil([] { return Stack().IsTop<WarningPopup>(); }));
  WarningPopup::Hide();

  // A tap on what flies past only stops the row. The section to which it glides can be used before it stands still.
  const std::string deal = "ShopDailyItem.button";
  Click("ShopScreenWithTabs.tabs.toggle[2]");
  Pass(0.2f);
  Click("ShopScreenWithTabs.scrollInterruptButton");
  // The tap stopped the row on its way. After four more seconds the daily deals must still be out
  // of reach, which shows that the glide doesn't resume.
  EXPECT_NE(TabName(), "shop_daily_deals");
  Pass(4);
  EXPECT_THROW(NamedControls::TapPoint(deal), std::runtime_error);
  Click("ShopScreenWithTabs.tabs.toggle[2]");
  ASSERT_TRUE(FramesUntil([&] { return std::ranges::count(NamedControls::Tappable(), deal) > 0; }));
  const float place = NamedControls::TapPoint(deal).x;
  Pass(0.1f);
  // A different x a tenth of a second later proves that the row is still moving, so the click
  // after it is one on a gliding card.
  EXPECT_NE(NamedControls::TapPoint(deal).x, place);
  Click(deal);
  Pass(0.5f);
  EXPECT_FALSE(Stack().IsTop<ShopScreenWithTabs>());
  ReturnToShop();

  // The context names both the section to open and the screen to which the way back leads.
  CommonScreensManager::Instance()->GotoGarage(
      "ShopScreenWithTabs",
      ShopScreens::ContextData{.centeredOn = Tab::MaterialLootbox, .backScreens = {"EventsScreen"}});
  Settle();
  EXPECT_EQ(TabName(), "shop_supply_box");
  ScreenController::BackScreen();
  WaitFor("EventsScreen");
}

TEST_F(Shop, ShowsTheCarThatAnOfferHasUpgraded) {
  Start(Tab::Tickets);
  ShopScreenWithTabs::Open(schema::TOfferType::upgrade_pack);
  Settle();
  Tap(OfferButton(schema::TOfferType::upgrade_pack));
  WaitFor("RewardOfferCarUpgradePopup");
}

// The offers stand before all other sections.
TEST_F(Shop, OpensAtItsTabAlsoWhenOffersGoAtThatMoment) {
  Start(Tab::Offers);
  // Each pair tells at which update the offers vanish and whether they return on the next one.
  // With 3 and true, the counter runs 0, 1, 2, the offers go at 3 and come back at 4. Their
  // section stands first, so either change shifts everything behind it while the shop is finding
  // its place.
  for (const auto& [frame, comeBack] : {std::pair{2, false}, {3, false}, {4, false}, {3, true}, {4, true}}) {
    SCOPED_TRACE(Format("frame {0}, {1}", frame, comeBack));
    ScreenController::BackScreen();
    Settle();
    // Undoes the reset of the round before, so that each round opens the shop with offers in it.
    OffersHelper::Instance()->UpdateOffers(Profile::Server().offerStatusList);
    ShopScreenWithTabs::Open(Tab::Skins);
    // Owns the callback for this round and ends with the loop's body, before the next round
    // registers its own.
    const Living listener;
    CoroutineStarter::InvokeOnUpdate(&listener, [frame = frame, comeBack = comeBack, count = 0]() mutable {
      if (count == frame) {
        OffersHelper::Reset();
        Stack().GetScreen<ShopScreenWithTabs>()->RegisterOfferPack();
      } else if (comeBack && count == frame + 1) {
        OffersHelper::Instance()->UpdateOffers(Profile::Server().offerStatusList);
      }
      ++count;
    });
    Settle();
    EXPECT_NO_THROW(NamedControls::TapPoint("ShopSkinItemView.button"));
  }
}

TEST_F(Shop, TheEarlierShopsSellTheirOwnPacks) {
  ASSERT_NO_FATAL_FAILURE(StartMidGame());
  CreateEarlier("ShopScreenV2");
  ShopScreenV2::Open(Tab::Special);
  Settle();
  const int coins = Profile::Coins(), tickets = Profile::GetCashByType(TCashType::AutoraceTicket);
  Press("ShopCustomPack.button");
  Approve();
  EXPECT_EQ(Profile::Coins(), coins - 90);
  EXPECT_TRUE(BoostersHelper::BoosterManager::IsBoosterActivated(schema::BoosterType::Vaziruru));

  CreateEarlier("ShopScreen");
  const Ref<ShopScreen> first = ShopScreen::Open();
  Settle();
  // Takes the second item by its place and presses it in code. An index out of range would throw
  // and fail the test.
  Find("ShopScreen.monthlyPack")->Get<ShopMonthlyPack>()->Items().at(1)->OnBuyClick();
  Settle();
  Approve();
  EXPECT_EQ(Profile::Coins(), coins - 90 - 120);
  EXPECT_EQ(Profile::GetCashByType(TCashType::AutoraceTicket), tickets + 10);

  // Each record gets a copy of the section, and the original hides.
  SceneObject& original =
      *Copy(Resources::LoadTemplate("ui/shop/section"), Find("ShopScreen.dailyPack")->Parent());
  // The cards are added to a copy of the section, which then serves as the pattern for each
  // record.
  first->RegistertPacks<schema::CustomPack>(*RemotePrefabsManager::Prefabs().customPacks,
                                            &original.Add<CustomPackCards>());
  const auto shown = first->Object().GetAllInChildren<CustomPackCards>();
  ASSERT_EQ(shown.size(), 1u);
  EXPECT_EQ(shown[0]->GetShopItem()->id, "all_boosters_day");
}

// A star stands for an icon.
TEST_F(Shop, BoosterLinesNameTheirBonus) {
  using enum schema::BoosterType;
  using enum BoostersHelper::BoosterRaceTypes;
  ASSERT_NO_FATAL_FAILURE(StartGame());
  const auto line = [](auto type, auto race, bool isActive) {
    std::string text = BoostersHelper::TextGen().GetBoostersText(type, race, true, isActive, true);
    // Replaces each tag by a star if its name starts with s, and by nothing otherwise.
    // "<sprite=1>Booster <b>bonus</b>" becomes "*Booster bonus". Each pass removes one opening
    // bracket, so the loop ends.
    for (size_t tag; (tag = text.find('<')) != std::string::npos;)
      text.replace(tag, text.find('>') - tag + 1, text[tag + 1] == 's' ? "*" : "");
    return text;
  };
  EXPECT_EQ(line(Vaziruru, Leagues, true), "*Booster bonus *250 (0/10 available)");
  EXPECT_EQ(line(Vaziruru, Events, false), "Activate * Prize Booster to additionally get *150");
  EXPECT_EQ(line(Ticket, Events, true), "*Ticket booster is active (tickets recovery time decreased)");
  // A booster without a line for this race gives empty text and no error.
  EXPECT_EQ(line(Fuel, Events, true), "");
}

TEST_F(Shop, TheNoticeLeadsToItsPageOfTheBank) {
  ASSERT_NO_FATAL_FAILURE(StartGame());
  for (const char* name : {"BankScreen", "NoResourcesScreen"}) CreateEarlier(name);
  // The notice remembers the page, and its buy button hands it on to the bank. Page 1 is the
  // second one, so the first toggle has to be off.
  NoResourcesScreen::Open()->SetBankTabIndex(1);
  Settle();
  Press("NoResourcesScreen.buttonBuy");
  const Ref<UIMultiPage> pages = Find("BankScreen.multiPage")->Get<UIMultiPage>();
  EXPECT_EQ(pages->CurrentIdx(), 1);
  EXPECT_FALSE(Find("BankScreen.toggles")->Get<Toggle>()->IsOn());
  EXPECT_FALSE(NoResourcesScreen::InStack());
}

}  // namespace
}  // namespace zr
