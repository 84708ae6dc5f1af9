/*
 * Tests the tabs of both event hubs, from roulette, shop and bazaar to bonuses, by pressing their
 * buttons and comparing what the screens tell with what the profile holds. A shared fixture, built
 * for one hub and one starting day, has the tools: it gives currencies by cheats, opens a tab,
 * spins, collects prizes and cuts the connection. Two small fixtures adapt it to the winter event
 * and the seasonal one. Many tests tap again before the server can answer, because a purchase must
 * be charged once and at the price that was shown. Requests and animations take time, so a check
 * usually follows a Settle, which waits for both.
 */
#include "foundation/text/reward_strings.h"
#include "foundation/text/text.h"
#include "meta/global_events/bazaar/global_event_bazaar.h"
#include "meta/global_events/engine/global_event_manager.h"
#include "meta/global_events/engine/global_events.h"
#include "meta/global_events/investment/global_event_invest_controller.h"
#include "meta/global_events/roulette/global_event_roulette.h"
#include "meta/global_events/seasonal/halloween_event.h"
#include "meta/global_events/shop/global_event_shop_controller.h"
#include "meta/lootboxes/lootbox_service.h"
#include "meta/rewards/drop_items_info.h"
#include "platform/canvas/text/label.h"
#include "platform/controls/scroll_view.h"
#include "schema/enumerations/common.h"
#include "schema/types/cars.h"
#include "schema/types/global_events_calls.h"
#include "schema/types/seasonal_event_calls.h"
#include "server/calls/developer_calls.h"
#include "server/calls/event_calls.h"
#include "server/calls/shop_calls.h"
#include "server/facade/network_service_manager.h"
#include "server/profile/owned_car.h"
#include "testing/event_calendar.h"
#include "testing/sent_events.h"
#include "ui/framework/common/common_screens_manager.h"
#include "ui/framework/popups/wait_popup_screen.h"
#include "ui/framework/rewards/rich_text.h"
#include "ui/framework/screens/input_blocking.h"
#include "ui/screens/boxes/opening/lootbox_opening_screen.h"
#include "ui/screens/boxes/opening/lootbox_select_reward_screen.h"
#include "ui/screens/garage/platforms/garage_platforms.h"
#include "ui/screens/global_events/bazaar/global_event_bazaar_tab.h"
#include "ui/screens/global_events/hub/global_event_screen.h"
#include "ui/screens/global_events/investment/global_event_invest_view.h"
#include "ui/screens/global_events/roulette/global_event_roulette_view.h"
#include "ui/screens/global_events/roulette/halloween_roulette_view.h"
#include "ui/screens/global_events/roulette/roulette_cells.h"
#include "ui/screens/global_events/seasonal/halloween_screen.h"
#include "ui/screens/rewards/rewards_screen.h"
#include "ui/screens/shop/items/shop_item_box.h"
#include "ui/tests/screen_driver.h"
#include "ui/tests/unboxing.h"
#include "ui/widgets/resources/profile_values.h"

namespace zr {
namespace {

using schema::TGECurrency;
using schema::THalloweenCurrency;

// Hub is the screen under test and has to offer ShowTab and InputBlocker as static functions. The
// day is a template argument because the calendar must stand before the game starts.
template <class Hub, int firstDay>
struct EventTabsTest : ScreenTest {
  // As a member it is built before SetUp runs, so the first login already happens on firstDay.
  EventCalendar calendar{firstDay};

  void SetUp() override { ASSERT_NO_FATAL_FAILURE(StartMidGame()); }
  void Settle() {
    ASSERT_TRUE(FramesUntil([] { return !NetworkServiceManager::IsAwaitingServer(); }));
    Pass(1);
  }
  // The gifts are settled before the tab opens, so the page starts with the new balance. A gift is
  // an id and a count, such as "candy#150".
  void Show(EventTab tab, const ItemList& gifts = {}) {
    for (const std::string& item : gifts) server::CheatAdd(item);
    Settle();
    Hub::ShowTab(tab);
    Settle();
  }
  void Press(std::string_view control) {
    Click(control);
    Settle();
  }
  // The second tap comes before the server can have answered.
  void PressTwice(std::string_view control) {
    // The button is looked up once and clicked directly, so no frame runs between the two clicks,
    // and the second works even if the first has changed what Find would give.
    const Ref<Button> button = Find(control)->template Get<Button>();
    NamedControls::TapPoint(control);
    button->Click();
    button->Click();
    Settle();
  }
  // The connection drops before the answer to the tap arrives. The server may or may not have got the request.
  void PressAndLoseConnection(std::string_view control) {
    // Names the control in failure messages, since one test calls this for several buttons.
    SCOPED_TRACE(control);
    for (const char* noise : {"failed", "error", "Error", "DISCONNECT"}) log.Allow(noise);
    NamedControls::TapPoint(control);
    Find(control)->template Get<Button>()->Click();
    // No frame runs between the click and this, so the answer can't have been taken in yet.
    NetworkServiceManager::Instance()->Disconnect(false);
    NetworkServiceManager::Instance()->Connect();
    ASSERT_TRUE(FramesUntil([] { return NetworkServiceManager::Instance()->IsAuth(); }));
    Settle();
    EXPECT_TRUE(Stack().template IsTop<Hub>());
    // A lock set for the lost call must be released again, or the page would stay dead. The
    // balances must also be right, whichever way the server decided.
    EXPECT_FALSE(Hub::InputBlocker()->IsBlocked());
    ExpectBalancesAreUpToDate();
  }

  // As a toast tells it, and in one line. Parts of all cars look the same there.
  static std::string Told(const std::string& item) {
    // Brings an expected item into the form that Collect gives. "Gear#600" becomes its amount with
    // the sprite, kept in one line, while an item without an amount is only put in lower case, as
    // the rewards screen may spell it differently.
    const std::string amount = AmountTold(item);
    return amount.empty() ? ToLower(item) : "<nobr>" + amount + "</nobr>";
  }
  static std::string AmountTold(const std::string& item) {
    // The item must be readable as an id with a count, because the result is used unchecked. The
    // order of the cases matters: ordinary currencies, then parts, then event currencies with a
    // sprite of their own. An empty result means that the rewards screen shows the item.
    const RewardItem read = *TryToParseIdCountString(item);
    if (CurrencyNameToType::GetTypeByName(read.id)) return UIFontSprite::CurrencyString(read.id, read.count);
    if (DropItemsInfo::GetDropItemType(item) == DropType::UpgradePart)
      return UIFontSprite::UpgradePartString(read.id, read.count);
    if (DropItemsInfo::GetDropItemType(item) == DropType::Currency)
      return UIFontSprite::GetGESpriteTag(ToLower(read.id)) + " " +
             UIColor::GetOswaldString(AmountText(read.count));
    return {};
  }
  // Other toasts, such as of a task that is done, may come first.
  static bool HasRewardToast() { return Text("ToastNotification.label").starts_with("+ "); }
  // Collects, and gives what was told: money and parts by a toast, all else by the rewards screen.
  std::string Collect() {
    EXPECT_TRUE(FramesUntil([] { return RewardsScreen::IsActive() || HasRewardToast(); }));
    if (!RewardsScreen::IsActive()) {
      const std::string told = Text("ToastNotification.label").substr(std::string_view("+ ").size());
      // Waits until the toast is gone, or the next Collect could read this one again and take it
      // for its own prize.
      EXPECT_TRUE(FramesUntil([] { return !HasRewardToast(); }));
      return told;
    }
    Settle();
    // Read before the button is pressed, because the screen is gone afterwards. Only the first
    // reward is returned.
    const std::string shown = Stack().Top()->template GetViewModel<RewardsScreenViewModel>()->rewards.at(0);
    Press("RewardsScreenView.collectBtn");
    return Told(shown);
  }
  // Of a car that the player doesn't own.
  void LeaveCarView() {
    // The car that is looked at must not be owned, or the check after it would prove nothing. Once
    // the view is left, an owned car has to stand in the garage again, and the rewards screen
    // opened here is what shows that garage.
    EXPECT_FALSE(Profile::HasCar(GarageMainPlatform::Current()->CurrentCar()->BaseId()));
    Press("CarView3DScreen.btnBack");
    RewardsScreen::Open({.rewards = {"supply_box"}});
    Settle();
    EXPECT_TRUE(Profile::HasCar(GarageMainPlatform::Current()->CurrentCar()->BaseId()));  // behind them
    Collect();
  }
  // Gives universal parts to the first car that is offered.
  void ChooseCar() {
    Press("CarListCardView.button");
    Press("ConversionPopup.btnConvert");
  }
  static std::string Text(std::string_view label) {
    const Ref<SceneObject> found = Find(label);
    // A missing label gives a readable text instead of a crash, so a comparison fails with a clear
    // message. The text is raw and may hold markup such as a colour.
    return found ? found->template Get<Label>()->text : "(not shown)";
  }
  static bool Shows(std::string_view label, std::string_view part) {
    return Text(label).find(part) != std::string::npos;
  }
  static bool IsOn(std::string_view button) {
    // The button has to exist, as it isn't checked. It is on only if it can be both seen and
    // pressed.
    return Find(button)->IsActiveInHierarchy() && Find(button)->template Get<Button>()->interactable;
  }

  std::vector<int> Balances() {  // as the top bar shows them
    std::vector<int> shown;
    // The values come in the order in which the widgets are found, so two lists can be compared
    // only while the same widgets are there.
    for (const auto& value : world.template FindAll<BaseUIProfileValue>())
      shown.push_back(value->CurrentValue());
    return shown;
  }
  // They would change with the next news of the profile.
  void ExpectBalancesAreUpToDate() {
    const std::vector<int> shown = Balances();
    // Sent by hand, so that the widgets read the profile again. If that changes a number, what was
    // shown before was out of date.
    Profile::onProfileUpdate.SafetyInvoke();
    EXPECT_EQ(shown, Balances());
  }

  // Runs a spin to its end, and gives the place on the board of the cell that was lit last.
  int Spin(std::string_view button, std::string_view board, double frameTime) {
    const Ref<SceneObject> cells = Find(board);
    int last = -1;
    const auto look = [&] {
      // The light leaves glows behind it that are still playing. The one with the smallest clip
      // time was lit last, so that cell is where the light is now. If no glow plays in a frame,
      // the last known cell is kept.
      float youngest = 1000;
      for (int i = 0; i < cells->ChildCount(); ++i)
        if (const auto glow = cells->Child(i).Find("glowAnimation"); glow && glow->IsActiveInHierarchy())
          if (const auto clip = glow->template Get<ClipPlayer>();
              clip->IsPlaying() && clip->Time() < youngest)
            youngest = clip->Time(), last = i;
      return last >= 0;
    };
    // Taken before the click, as the server books the prize long before the light stops. Balances
    // that change early would give the result away.
    const std::vector<int> before = Balances();
    SetServerOnHold(true);  // the wait popup comes and goes first
    Click(button);
    Pass(1);
    SetServerOnHold(false);
    EXPECT_TRUE(FramesUntil(look));
    EXPECT_EQ(Balances(), before) << "the prize shows before the light has found it";
    // Looks before each frame, so the last look falls on the frame before the prize is shown. The
    // limit of 1000 frames ends a spin that never finishes, and the caller's comparison then
    // fails.
    for (int frame = 0; frame < 1000 && !RewardsScreen::InStack() && !HasRewardToast(); ++frame) {
      look();
      Frames(1, frameTime);
    }
    return last;
  }
  // One that a prize opened; it would open again if it were only closed. Some ask in the end whether he wants more for a video.
  void TakeBox() {
    // Does nothing if no box is open, so it can be called after a prize of any kind.
    if (!Stack().template IsTop<LootboxOpeningScreen>()) return;
    // The back key skips the opening. If the box then asks for a choice, going back once more
    // declines it.
    CommonScreensManager::Instance()->onAndroidBackPressed.SafetyInvoke();
    Settle();
    if (!LootboxSelectRewardScreen::InStack()) return;
    EXPECT_TRUE(Stack().template IsTop<LootboxSelectRewardScreen>());
    ScreenController::BackScreen();
    Settle();
  }
  void LeaveBox() {
    TakeBox();
    // Closes whatever else still lies over the hub, so that the next press meets the tab again.
    Stack().template PopScreenTo<Hub>();
    Settle();
  }
};

struct WinterTabs : EventTabsTest<GlobalEventScreen, EventCalendar::winterStarts> {
  static int Tokens() { return GlobalEventManager::GetCurrency(TGECurrency::Christmax2019_UTokens); }
  static int Bells() { return GlobalEventManager::GetCurrency(TGECurrency::Christmax2019_CDecos); }
  // For use only while the event runs, since the first active event is dereferenced without a
  // check.
  static UniqueGlobalEvent& Event() { return *GlobalEventManager::GlobalEvents().FirstActiveEvent(); }
};

struct SeasonalTabs : EventTabsTest<HalloweenScreen, EventCalendar::seasonalStarts> {
  static int Tickets() { return HalloweenEvent::GetCash(THalloweenCurrency::pumpkinTicket); }
  static int Candy() { return HalloweenEvent::GetCash(THalloweenCurrency::candy); }
};

TEST_F(WinterTabs, TheLightStopsOnTheServersPrizeAtAnyFrameRate) {
  Show(EventTab::Roulette, {"christmax2019_utokens#2"});
  EXPECT_EQ(Text("GlobalEventRouletteView.drawSinglePriceLabel"), "FREE");
  // The reference to the running roulette is kept, as its cells tell which prize belongs to the
  // place that was lit.
  const auto roulette = RunningEventRoulette(0);
  // Three spins on two tokens: the first is free and the others cost one each, so none are left.
  // The long frames of 0.2 and 0.13 seconds make the light jump on, and it must still stop on the
  // right cell.
  for (const double frameTime : {frameSeconds, 0.2, 0.13}) {
    const int lit =
        Spin("GlobalEventRouletteView.btnDrawSingle", "GlobalEventRouletteView.cellsRoot", frameTime);
    EXPECT_EQ(Collect(), Told(roulette->GetRouletteCells().at(size_t(lit)).reward)) << frameTime;
    LeaveBox();
  }
  EXPECT_EQ(Tokens(), 0);
  // The raw text holds the colour, and red marks a price that the player can't pay. Pressing then
  // leads to the shop instead of spinning.
  EXPECT_TRUE(Shows("GlobalEventRouletteView.drawSinglePriceLabel", "FF0000"));
  Press("GlobalEventRouletteView.btnDrawSingle");
  EXPECT_EQ(GlobalEventScreen::CurrentTab(), EventTab::Shop);

  // The free spin doesn't come back at midnight: it is still missing at 11:59 on the next day and
  // is there at 13:00.
  calendar.MoveTo(EventCalendar::winterStarts + 1, std::chrono::hours(12) - std::chrono::minutes(1));
  EXPECT_FALSE(roulette->HasFreeAttempt());
  calendar.MoveTo(EventCalendar::winterStarts + 1, std::chrono::hours(13));
  EXPECT_TRUE(roulette->HasFreeAttempt());
}

TEST_F(WinterTabs, TheRoulettesGuaranteesHoldAndATouchOrTheBackKeySkipsTheSpin) {
  Show(EventTab::Roulette, {"christmax2019_utokens#50"});
  const auto roulette = RunningEventRoulette(0);
  bool hadBest = false;
  // Five rounds of ten use up all 50 tokens. The best prize is due within 50 draws, so one with
  // three stars has to turn up somewhere in them. If a double tap paid twice, the tokens would be
  // gone before the last round.
  for (int round = 0; round < 5; ++round) {
    PressTwice("GlobalEventRouletteView.btnDrawMulti");
    // The rounds with an even number are skipped by a touch, the others by the back key. Three
    // frames later the rewards have to be there, far sooner than a full spin would end.
    if (round % 2 == 0)
      Tap({640, 360});
    else
      ScreenController::BackScreen();
    Frames(3);
    ASSERT_TRUE(RewardsScreen::InStack());  // Ten draws hold a good prize at least.
    const Ref<BaseScreen> screen = Stack().GetScreen<RewardsScreen>();
    for (const std::string& prize : screen->GetViewModel<RewardsScreenViewModel>()->rewards)
      hadBest |= roulette->GetStarsForReward(prize) == 3;
    Settle();
    // Quick taps collect the best prizes and then all, unless a box comes between.
    const bool isSingle = Find("RewardsScreenView.collectBtn")->IsActiveInHierarchy();  // and has no summary
    const Vec2 collect =
        NamedControls::TapPoint(isSingle ? "RewardsScreenView.collectBtn" : "RewardsScreenView.proceedBtn");
    // The point was taken beforehand, so the taps go on at the same place while the screens below
    // change. Fifteen taps, 0.15 seconds apart, cover a bit more than two seconds.
    for (int tap = 0; tap < 15; tap++, Pass(0.15f)) Tap(collect);
    EXPECT_FALSE(ScreensByName::IsTop("HalloweenRewardSequenceScreen"));
    TakeBox();
    // A box among the prizes may have held the summary back, so it can appear only now and still
    // has to be closed.
    if (ScreensByName::IsTop("HalloweenRewardSequenceScreen"))
      Press("HalloweenRewardSequenceScreen.collectBtn");
    LeaveBox();
  }
  EXPECT_TRUE(hadBest);
  EXPECT_EQ(Tokens(), 0);
  // Ten draws at once are paid with tokens alone and leave the free single spin untouched.
  EXPECT_TRUE(roulette->HasFreeAttempt());
}

TEST_F(WinterTabs, ThePopupsCountToTheNextGuaranteeAndListTheChances) {
  Show(EventTab::Roulette);
  // The popup counts to whichever guarantee is nearer. With 3 draws since a good prize, 7 remain
  // to the next one. At 20 draws since the best prize that is nearer than the 30 left there, but
  // at 45 the best is only 5 away. The bar isn't the plain quotient, as 20/49 would be about 0.41
  // and not 0.54.
  for (const auto& [best, left, fill] : {std::tuple(20, "7", 0.54f), {45, "5", 1.0f}}) {
    Profile::Server().geState[Event().Id()]->roulette.Edit()["winter_wheel"] =
        std::make_shared<schema::TPlayerRouletteState>(
            schema::TPlayerRouletteState{.attemptsSinceGood = 3, .attemptsSinceBest = best});
    Press("GlobalEventRouletteCenterView.btn");
    EXPECT_TRUE(Text("GlobalEventRouletteFillPopup.nextPrizeLabel").ends_with(left));
    EXPECT_EQ(Text("GlobalEventRouletteFillPopup.nextReward.counterLabel"), Format("{0}/49", best));
    EXPECT_FLOAT_EQ(
        Find("GlobalEventRouletteFillPopup.nextReward.images.fillSolid")->Get<Image>()->fillAmount, fill);
    Press("GlobalEventRouletteFillPopup.closeButtons[1]");
  }
  Press("GlobalEventRouletteView.btnHelp");
  EXPECT_EQ(Text("HalloweenRoulettePopupRewardItem.label"), "1%");
  EXPECT_EQ(Text("HalloweenRoulettePopupRewardItem.label[7]"), "27%");
}

TEST_F(WinterTabs, TheShopChargesWhatItShowsAndItsVideoCoolsDown) {
  Show(EventTab::Shop);
  // The first purchase has a discount and costs 25. The second has to show and charge 40.
  for (const int price : {25, 40}) {
    const int coins = Profile::Coins(), tokens = Tokens();
    EXPECT_TRUE(Text("UIGlobalEventsShopItem.costLabel").ends_with(std::to_string(price)));
    Press("UIGlobalEventsShopItem.button[1]");
    const Ref<Button> buy = Find("ShopApproveContentCommon.buyBtn")->Get<Button>();
    buy->Click();
    buy->Click();  // before the server can have answered
    // Leaves the shop and comes back while the purchase is on its way. The page that is shown anew
    // must not allow another one.
    GlobalEventScreen::ShowTab(EventTab::Home);
    GlobalEventScreen::ShowTab(EventTab::Shop);
    ASSERT_TRUE(FramesUntil([&] { return Profile::Coins() != coins; }));
    // The coins are gone, but the new list isn't there yet. Until it comes the button has to stay
    // off, or a tap would be charged a price that isn't shown.
    EXPECT_FALSE(IsOn("UIGlobalEventsShopItem.button[1]")) << "it still shows the old price";
    Settle();
    EXPECT_EQ(Profile::Coins(), coins - price);
    EXPECT_EQ(Tokens(), tokens + 5);
  }
  EXPECT_TRUE(Event().Shop().HasNotification());
  Click("UIGlobalEventsShopItem.button");
  SitOutBreak();
  // Two purchases of 5 tokens and one for the video make 11.
  ASSERT_TRUE(FramesUntil([] { return Tokens() == 11; }));
  Settle();
  EXPECT_FALSE(Event().Shop().HasNotification());
  EXPECT_FALSE(IsOn("UIGlobalEventsShopItem.button"));
  calendar.MoveTo(EventCalendar::winterStarts, std::chrono::hours(15));  // while the machine sleeps
  // A short pause is enough: the button must follow the clock, not count the frames that the
  // machine has slept through.
  Pass(0.1f);
  EXPECT_TRUE(IsOn("UIGlobalEventsShopItem.button"));
}

TEST_F(WinterTabs, TheShopAsksAgainIfTheDiscountIsGoneMeanwhile) {
  Show(EventTab::Shop);
  Press("UIGlobalEventsShopItem.button[1]");
  // Uses up the discount while the confirmation here still shows the old price. The first press
  // must therefore charge nothing and ask again, and only the second pays the 40.
  server::GEBuy({.item = Event().Shop().GetItem(1).id, .event = Event().Id()});  // on another device
  Settle();
  const int coins = Profile::Coins();
  Press("ShopApproveContentCommon.buyBtn");
  EXPECT_EQ(Profile::Coins(), coins);
  Press("ShopApproveContentCommon.buyBtn");
  EXPECT_EQ(Profile::Coins(), coins - 40);
}

TEST_F(WinterTabs, TheBazaarKeepsItsDailyLimitsAndSellsPartsAndCars) {
  Show(EventTab::Bazaar, {"christmax2019_cdecos#240", "christmax2019_udecos#900"});
  EXPECT_FALSE(Event().Bazaar().HasNotification());
  const int gears = Profile::Gears();
  // Each purchase costs 50 bells despite the double tap: 240 - 150 = 90. The fourth press meets
  // the daily limit and changes neither gears nor bells.
  for (int purchase = 0; purchase < 3; ++purchase) {
    PressTwice("UIGlobalEventItem.button");
    EXPECT_EQ(Collect(), Told("Gear#600"));
  }
  Press("UIGlobalEventItem.button");
  EXPECT_EQ(Text("UIGlobalEventItem.available"), "Left today: 0");
  EXPECT_EQ(Profile::Gears(), gears + 1800);
  EXPECT_EQ(Bells(), 90);

  // Ten parts cost 40 bells, which takes the balance from 90 to 50. They are universal, so a car
  // has to be chosen before they are paid out.
  Press("UIGlobalEventItem.button[2]");
  ChooseCar();
  EXPECT_EQ(Collect(), Told("Whiskdash#10"));
  EXPECT_EQ(Bells(), 50);
  EXPECT_EQ(Text("UIGlobalEventItem.available[2]"), "Left today: 1");

  // The next day brings the limit of three back.
  calendar.MoveTo(EventCalendar::winterStarts + 1);
  Show(EventTab::Bazaar, {"Gear#1"});
  EXPECT_EQ(Text("UIGlobalEventItem.available"), "Left today: 3");

  Press("UIGlobalEventCarItem.button");
  PressTwice("CarView3DScreen.btnBuy");
  EXPECT_TRUE(Profile::HasCar(schema::CarBaseId::Paceblade_V01));
  // All 900 are spent, and the second tap on the buy button didn't fail or charge again.
  EXPECT_EQ(GlobalEventManager::GetCurrency(TGECurrency::Christmax2019_UDecos), 0);
  FinishUnboxing(world);
  Settle();
  EXPECT_TRUE(Stack().IsTop<GlobalEventScreen>());
  EXPECT_EQ(Text("UIGlobalEventCarItem.cost"), "Purchased");

  calendar.MoveTo(EventCalendar::winterStarts + 2);
  // This car comes from elsewhere and not from the bazaar. Its offer then reads "Owned", while the
  // one that was bought there keeps "Purchased".
  server::CheatAdd("Swiftena_V02");
  Settle();
  FinishUnboxing(world);
  Show(EventTab::Bazaar, {"Gear#1"});
  EXPECT_EQ(Text("UIGlobalEventCarItem.cost"), "Purchased");
  EXPECT_EQ(Text("UIGlobalEventCarItem.cost[1]"), "Owned");
}

TEST_F(WinterTabs, TheBazaarSellsPartsForCarsNotForMereSkins) {
  server::CheatAdd("Thrustling_V02");
  Settle();
  FinishUnboxing(world);
  using enum schema::CarTier;
  // The skin that was given above adds no tier to the list: only the cars that the player has
  // count, since parts for a mere skin would be of no use.
  EXPECT_EQ(UIGlobalEventBazaar::GetCarTiers(), (std::vector{Tier1, Tier2}));
}

TEST_F(WinterTabs, TheBazaarAsksBeforeADearTradeAndSellsASkinWithItsCar) {
  Show(EventTab::Bazaar, {"christmax2019_rdecos#5", "christmax2019_cdecos#1400"});
  const int coins = Profile::Coins();
  Press("UIGlobalEventItem.button[1]");
  // The first press only opens the confirmation, so no coins may have come yet. After it a double
  // tap still pays the 15 coins once.
  EXPECT_EQ(Profile::Coins(), coins);
  PressTwice("ShopApproveContentCommon.buyBtn");
  EXPECT_EQ(Collect(), Told("Coin#15"));
  EXPECT_EQ(Profile::Coins(), coins + 15);

  Press("UIGlobalEventCarItem.button");
  // The first car can't be paid for here, so it is only looked at and left again.
  LeaveCarView();
  EXPECT_EQ(Text("UIGlobalEventCarItem.description[1]"), "The car and its skin");
  // The player has neither the car nor its skin. One purchase for 1400 bells gives both, which
  // leaves a balance of 0.
  Press("UIGlobalEventCarItem.button[1]");
  PressTwice("CarView3DScreen.btnBuy");
  EXPECT_TRUE(Profile::HasCar(schema::CarBaseId::Swiftena_V01));
  EXPECT_TRUE(Profile::HasCar(schema::CarBaseId::Swiftena_V02));
  EXPECT_EQ(Bells(), 0);
}

TEST_F(WinterTabs, AnOfferThatIsTooDearLeadsToWhereItsCurrencyIsWon) {
  for (const auto& [offer, source] : {std::pair(0, EventTab::Roulette), {1, EventTab::Bingo}}) {
    // No currency is given, so both offers are out of reach and a press has to change the tab.
    Show(EventTab::Bazaar);
    Press(Format("UIGlobalEventItem.button[{0}]", offer));
    EXPECT_EQ(GlobalEventScreen::CurrentTab(), source) << offer;
  }
}

TEST_F(WinterTabs, EveryPayingButtonWorksAgainAfterALostConnection) {
  Show(EventTab::Shop, {"christmax2019_utokens#5", "christmax2019_cdecos#100"});
  Press("UIGlobalEventsShopItem.button[2]");
  PressAndLoseConnection("ShopApproveContentCommon.buyBtn");
  EXPECT_TRUE(IsOn("UIGlobalEventsShopItem.button[2]"));

  Show(EventTab::Bazaar);
  // 100 bells pay for two purchases of 50. So the second press succeeds whether or not the server
  // got the first request.
  PressAndLoseConnection("UIGlobalEventItem.button");
  Press("UIGlobalEventItem.button");
  EXPECT_EQ(Collect(), Told("Gear#600"));

  Show(EventTab::Roulette);
  // The same reserve holds here: the free spin may be used up by the lost request, but there are
  // tokens for another.
  PressAndLoseConnection("GlobalEventRouletteView.btnDrawSingle");
  Press("GlobalEventRouletteView.btnDrawSingle");
  Collect();
}

// As when a line that stood still is back: the profile comes anew, while the spin holds the balances.
TEST_F(WinterTabs, ABalanceThatChangesDuringASpinIsRightOnceThePrizeIsCollected) {
  Show(EventTab::Roulette);
  // Clicks without settling, because the spin must still be running when the coins arrive below.
  Click("GlobalEventRouletteView.btnDrawSingle");
  ASSERT_TRUE(FramesUntil([] { return !NetworkServiceManager::IsAwaitingServer(); }));
  const std::vector<int> before = Balances();
  const int coins = Profile::Coins();
  server::CheatAdd("Coin#100");
  // At least 100 more, not exactly, as the spin's own prize may be coins too.
  ASSERT_TRUE(FramesUntil([&] { return Profile::Coins() >= coins + 100; }));
  // The profile has changed, but the numbers stay as they were until the prize has been shown.
  // After collecting they must hold both changes.
  EXPECT_EQ(Balances(), before);
  Collect();
  Settle();
  ExpectBalancesAreUpToDate();
}

TEST_F(WinterTabs, TheStripOfDaysSnapsToACardAndTheOpenTabFollowsMidnight) {
  Show(EventTab::Bonuses);
  const Ref<ScrollView> strip = Find("GlobalEventInvestView.scroll")->Get<ScrollView>();
  Vec2 finger = strip->Get<AnchoredRect>()->ScreenRect().Center();
  Input::PushTouch(0, Touch::Phase::Began, finger);
  // The finger moves for 12 frames by 10 each, so 120 in all, which is half a card. It then rests
  // for 18 frames. The strip has to come to rest on the next card, at -240, by snapping alone.
  for (int frame = 0; frame < 30; ++frame) {
    Frames(1);
    if (frame < 12) finger.x -= 10;  // It rests before it is lifted, so the strip has no speed left.
    Input::PushTouch(0, Touch::Phase::Moved, finger);
  }
  Input::PushTouch(0, Touch::Phase::Ended, finger);
  Pass(2);
  constexpr float cardWidth = 240;
  EXPECT_NEAR(strip->content->anchoredPosition.x, -cardWidth, 1);

  calendar.MoveTo(EventCalendar::winterStarts + 1, std::chrono::minutes(1));
  // The open page looks for a new day only at intervals, so the test waits for one such interval
  // before it expects the labels to change.
  Pass(GlobalEventInvestView::NewDayCheckDelay);
  Settle();
  EXPECT_EQ(Text("GlobalEventInvestDayView.dayLabel"), "Day 1");
  EXPECT_TRUE(Shows("GlobalEventInvestDayView.dayLabel[1]", "Today"));
}

TEST_F(WinterTabs, TheBonusesOpenAtTheFirstDayWhoseRewardWaits) {
  Show(EventTab::Home, {"Gear#3000"});
  // Invests on the first day and leaves the reward there. Six days later the strip must still open
  // at position 0, where that reward waits, and not at the current day.
  server::BuyFunds("coin_pack_1", schema::TCashType::Gear);
  Settle();
  calendar.MoveTo(EventCalendar::winterStarts + 6);
  Show(EventTab::Bonuses);
  EXPECT_NEAR(Find("GlobalEventInvestView.scroll")->Get<ScrollView>()->content->anchoredPosition.x, 0, 1);
}

TEST_F(WinterTabs, TheInvestmentPaysEachDayOnceAndThenItsChain) {
  Show(EventTab::Bonuses);
  EXPECT_FALSE(IsOn("GlobalEventInvestCardView.collectBtn"));
  const auto pack = Find("ShopItemBox.button")->Get<ShopItemBox>();
  EXPECT_TRUE(pack->HasBonus());  // the first purchase counts double
  Press("ShopItemBox.button");
  Press("ShopApproveContentCommon.buyBtn");
  EXPECT_FALSE(pack->HasBonus());
  // The purchase brought 40: the first goal of 20 is reached and can be collected, the second of
  // 110 isn't, so its button stays off.
  EXPECT_TRUE(Shows("GlobalEventInvestCardView.countLabel", "40/20"));
  EXPECT_TRUE(Shows("GlobalEventInvestCardView.countLabel[1]", "40/110"));
  EXPECT_FALSE(IsOn("GlobalEventInvestCardView.collectBtn[1]"));
  EXPECT_TRUE(Event().Invest().HasNotification());
  PressTwice("GlobalEventInvestCardView.collectBtn");
  EXPECT_EQ(Collect(), Told("christmax2019_utokens#2"));
  EXPECT_EQ(Tokens(), 2);
  EXPECT_FALSE(Event().Invest().HasNotification());

  Show(EventTab::Home, {"Gear#20000"});
  // Days 1 to 5 follow the purchase made on day 0 above, which makes six days in a row. That is
  // what the chain "small_6_days" asks for.
  for (int day = 1; day < 6; ++day) {
    calendar.MoveTo(EventCalendar::winterStarts + day);
    server::BuyFunds("coin_pack_1", schema::TCashType::Gear);
    Settle();
  }
  Show(EventTab::Bonuses);
  // The reward of the chain, separate from the days' own cards. It is paid in universal parts, so
  // a car has to be chosen.
  Press("UIRewardCurrency.button");
  ChooseCar();
  EXPECT_EQ(Collect(), Told("Whiskdash#15"));
  EXPECT_EQ(Event().Invest().GetRewardedInvestmentTasks(), ItemList{"small_6_days"});
}

TEST_F(SeasonalTabs, TheLightStopsOnTheServersPrizeAndTenDrawsCostTenTickets) {
  Show(EventTab::Roulette, {"pumpkinticket#11"});
  const auto cells =
      GlobalEventManager::Halloween().Roulette().GetRouletteCells(schema::TRouletteType::pumpkin);
  // The first spin is free and the second costs one ticket, so 10 of the 11 are left for the ten
  // draws.
  for (const double frameTime : {frameSeconds, 0.2}) {
    const int lit = Spin("HalloweenRouletteView.btnDrawSinglePumpkin",
                         "HalloweenRouletteView.pumpkinRoulette", frameTime);
    EXPECT_EQ(Collect(), Told(cells.at(size_t(lit)).reward)) << frameTime;
    LeaveBox();
  }
  EXPECT_EQ(Tickets(), 10);
  PressTwice("HalloweenRouletteView.btnDrawMultiPumpkin");
  ASSERT_TRUE(FramesUntil([] { return ScreensByName::IsTop("HalloweenRewardSequenceScreen"); }));
  Settle();
  Press("HalloweenRewardSequenceScreen.collectBtn");
  LeaveBox();
  EXPECT_EQ(Tickets(), 0);
  // A good prize within the ten draws sets this count back, so it has to be below 10.
  EXPECT_LT(Profile::Server().halloweenInfo->pAttempts->good, 10);
  // There is no currency for the other roulette, so its button leads to the shop.
  Press("HalloweenRouletteView.btnDrawSingleGhost");
  EXPECT_EQ(HalloweenScreen::CurrentTab(), EventTab::Shop);
}

TEST_F(SeasonalTabs, TheBarOfTheBestPrizeMovesToItsNewCount) {
  Show(EventTab::Roulette);
  const auto fill = [] { return Find("HalloweenRouletteCenterView.progress")->Get<Image>()->fillAmount; };
  EXPECT_EQ(fill(), 0);
  // Written on the server's side, and then the view is asked to repaint. 25 stands for half of the
  // bar, so a full one would be 50.
  Profile::Server().halloweenInfo.Edit().pAttempts.Edit().best = 25;
  Stack().GetScreen<HalloweenScreen>()->Object().GetInChildren<HalloweenRouletteView>(true)->Repaint();
  // After two frames the bar must still be below a quarter, which shows that it moves there
  // instead of jumping. A second later it has arrived.
  Frames(2);
  EXPECT_LT(fill(), 0.25f);
  Pass(1);
  EXPECT_FLOAT_EQ(fill(), 0.5f);
}

TEST_F(SeasonalTabs, TheTokenShopChargesWhatItShowsAndItsVideoCoolsDown) {
  Show(EventTab::Shop);
  for (const int price : {25, 40}) {
    const int coins = Profile::Coins(), tickets = Tickets();
    EXPECT_TRUE(Text("HalloweenTokenShopItem.costLabel").ends_with(std::to_string(price)));
    // This shop buys without a confirmation, so the place is kept and tapped again and again, to
    // find any moment at which a second purchase could slip through.
    const Vec2 place = NamedControls::TapPoint("HalloweenTokenShopItem.button[1]");
    Tap(place);
    Find("HalloweenTokenShopItem.button[1]")->Get<Button>()->Click();  // before the server can have answered
    // Four taps over 0.8 seconds also meet the time between the answer and the new list. The
    // balances below allow for one purchase only.
    for (int tap = 0; tap < 4; tap++) {                                // and once it has
      Pass(0.2f);
      Tap(place);
    }
    Settle();
    EXPECT_EQ(Profile::Coins(), coins - price);
    EXPECT_EQ(Tickets(), tickets + 5);
  }
  const std::vector<Json> purchases = SentEvents("in_app_purchase");
  ASSERT_EQ(purchases.size(), 2u);
  // The report has to name the price that was really paid, so the second one says 40 and not the
  // 25 of the discount.
  EXPECT_EQ(Pick(purchases[1], {"status", "item", "price"}), R"(["completed","pumpkin_tickets_5","40"])");
  Click("HalloweenTokenShopItem.button");
  SitOutBreak();
  // Two purchases of 5 tickets and one for the video make 11.
  ASSERT_TRUE(FramesUntil([] { return Tickets() == 11; }));
  Settle();
  EXPECT_FALSE(IsOn("HalloweenTokenShopItem.button"));
  // Matches a remaining time from 1:50 to 1:59, for example, so the check doesn't depend on how
  // long the steps before it took.
  EXPECT_TRUE(Shows("HalloweenTokenShopItem.timerLAbel", "1:5"));
}

TEST_F(SeasonalTabs, TheBoxesOfTenSpinsOpenOneAfterTheOther) {
  Show(EventTab::Roulette, {"pumpkinticket#10"});
  Press("HalloweenRouletteView.btnDrawMultiPumpkin");
  ASSERT_TRUE(FramesUntil([] { return ScreensByName::IsTop("HalloweenRewardSequenceScreen"); }));
  for (int box = 0; box < 2; ++box) server::CheatAdd("supply_box");  // the draws may have brought none
  Settle();
  Press("HalloweenRewardSequenceScreen.collectBtn");
  // Ten draws can bring at most ten boxes, and two were added, so twelve rounds are enough. Once
  // no box is open, TakeBox does nothing.
  for (int box = 0; box < 12; ++box) TakeBox();
  EXPECT_FALSE(LootboxService::IsHaveInstantLootbox());
  EXPECT_TRUE(Stack().IsTop<HalloweenScreen>());
}

TEST_F(SeasonalTabs, TheTokenShopsPricesAreNewAlsoAfterALookAtAnotherTab) {
  Show(EventTab::Shop);
  Show(EventTab::Home);
  // The tab was already filled with the old price. Opening it again has to fetch the list anew, or
  // it would still show 25.
  server::HalloweenShopBuyItem({.itemId = "pumpkin_tickets_5"});  // on another device
  Show(EventTab::Shop);
  EXPECT_TRUE(Text("HalloweenTokenShopItem.costLabel").ends_with("40"));

  Show(EventTab::Home);
  const int coins = Profile::Coins();
  // Without Settle, so the click meets the page before its list has arrived. The purchase may go
  // through, but the button must then stay off until the price is known.
  HalloweenScreen::ShowTab(EventTab::Shop);
  Find("HalloweenTokenShopItem.button[1]")->Get<Button>()->Click();  // before the list has come
  ASSERT_TRUE(FramesUntil([&] { return Profile::Coins() != coins; }));
  EXPECT_FALSE(IsOn("HalloweenTokenShopItem.button[1]")) << "it may still show the old price";
}

// The wait popup shows the page anew when it goes.
TEST_F(SeasonalTabs, ThePageComesToRestAlsoOnASlowLine) {
  // On hold before the tab is opened, so that its request for the list stays without an answer and
  // the wait popup comes up.
  SetServerOnHold(true);
  HalloweenScreen::ShowTab(EventTab::Shop);
  Pass(1);
  EXPECT_TRUE(WaitPopupScreen::IsActive());
  SetServerOnHold(false);
  // If the page asked for its list again each time it is shown, the popup would return as soon as
  // it went, and this would never settle. After it no request may be left open.
  ASSERT_TRUE(FramesUntil([] { return !WaitPopupScreen::InStack(); }));
  EXPECT_FALSE(NetworkServiceManager::IsAwaitingServer());
}

TEST_F(SeasonalTabs, TheBazaarKeepsItsDailyLimitsAndSellsACarOnTheFirstTap) {
  Show(EventTab::Bazaar, {"candy#150"});
  // Two purchases at 50 sweets leave 50 of 150. The third press would be affordable, but the daily
  // limit stops it.
  for (int purchase = 0; purchase < 2; ++purchase) {
    PressTwice("HalloweenBazaarItem.button");
    EXPECT_EQ(Collect(), Told("Gear#600"));
  }
  Press("HalloweenBazaarItem.button");
  EXPECT_EQ(Candy(), 50);
  Press("HalloweenBazaarItem.button[2]");
  ChooseCar();
  EXPECT_EQ(Collect(), Told("Whiskdash#10"));
  EXPECT_EQ(Candy(), 10);

  Press("HalloweenCarItem.button");
  // Without the currency the tap only leads to the view of the car, where buying is off. With 900
  // given, the same tap below buys the car at once.
  EXPECT_FALSE(IsOn("CarView3DScreen.btnBuy"));
  LeaveCarView();
  Show(EventTab::Bazaar, {"ghostcandy#900"});
  Press("HalloweenCarItem.button");
  EXPECT_TRUE(Profile::HasCar(schema::CarBaseId::Finsnap_V01));
  EXPECT_EQ(HalloweenEvent::GetCash(THalloweenCurrency::ghostCandy), 0);
}

TEST_F(SeasonalTabs, AnOfferThatIsTooDearLeadsToWhereItsCurrencyIsWon) {
  Show(EventTab::Bazaar);
  Press("HalloweenBazaarItem.button");
  EXPECT_EQ(HalloweenScreen::CurrentTab(), EventTab::Bingo);
}

TEST_F(SeasonalTabs, EveryPayingButtonWorksAgainAfterALostConnection) {
  Show(EventTab::Shop, {"pumpkinticket#5", "candy#100"});
  PressAndLoseConnection("HalloweenTokenShopItem.button[2]");
  // Noted after the lost press, because that one may have been booked. The button must then sell
  // once more.
  const int tickets = Tickets();
  Press("HalloweenTokenShopItem.button[2]");
  EXPECT_GT(Tickets(), tickets);

  Show(EventTab::Bazaar);
  // 100 sweets pay for two purchases of 50, so the second press works even if the lost one was
  // charged.
  PressAndLoseConnection("HalloweenBazaarItem.button");
  Press("HalloweenBazaarItem.button");
  EXPECT_EQ(Collect(), Told("Gear#600"));

  Show(EventTab::Roulette);
  PressAndLoseConnection("HalloweenRouletteView.btnDrawSinglePumpkin");
  Press("HalloweenRouletteView.btnDrawSinglePumpkin");
  Collect();
}

TEST_F(SeasonalTabs, TheInvestmentPaysEachDayOnceAndThenItsChain) {
  Show(EventTab::Home, {"Gear#20000"});
  // Buys a pack on each of six days in a row, from day 0 to day 5, and collects nothing on the
  // way, so that all the rewards are still waiting.
  for (int day = 0; day < 6; ++day) {
    calendar.MoveTo(EventCalendar::seasonalStarts + day);
    server::BuyFunds("coin_pack_1", schema::TCashType::Gear);
    Settle();
  }
  Show(EventTab::Bonuses);
  // The card of the sixth day pays 4 tickets once, and its button is off afterwards. The chain is
  // collected on its own below, and the server must note it as received.
  PressTwice("HalloweenInvestCardView.btnCollect[5]");
  EXPECT_EQ(Collect(), Told("pumpkinticket#4"));
  EXPECT_EQ(Tickets(), 4);
  EXPECT_FALSE(IsOn("HalloweenInvestCardView.btnCollect[5]"));
  Press("UIRewardCurrency.button");
  ChooseCar();
  EXPECT_EQ(Collect(), Told("Whiskdash#15"));
  EXPECT_EQ(*Profile::Server().halloweenInfo->investmentsRewardReceived, ItemList{"small_6_days"});
}

}  // namespace
}  // namespace zr
