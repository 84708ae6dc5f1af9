/*
 * Runs the shared widgets inside a started game and checks what the player would see. A test
 * usually copies a piece of content onto the top screen, feeds it a reward, a profile change or a
 * tap, lets frames or seconds pass and then reads labels, sprites and active flags. Screen stack,
 * profile and server time are shared by the whole game, so the order of steps matters: a piece
 * lands on whichever screen is on top at that moment. Expected numbers are written out, so a
 * change of format shows up here.
 */
#include "meta/upward/fuel_popup.h"
#include "platform/canvas/canvas.h"
#include "platform/content/resources.h"
#include "schema/enumerations/common.h"
#include "schema/types/cars.h"
#include "schema/types/economy.h"
#include "schema/types/lootboxes.h"
#include "schema/types/mail.h"
#include "server/calls/developer_calls.h"
#include "server/profile/owned_car.h"
#include "server/profile/profile.h"
#include "server/profile/refillable_resource.h"
#include "ui/examples/sheet.h"
#include "ui/framework/common/common_screens_manager.h"
#include "ui/framework/popups/message_box.h"
#include "ui/framework/popups/tooltips.h"
#include "ui/tests/screen_driver.h"
#include "ui/widgets/buttons/screen_buttons.h"
#include "ui/widgets/buttons/watch_ad_buttons.h"
#include "ui/widgets/car_labels/car_rank_view.h"
#include "ui/widgets/car_upgrade/upgrade_screen_widgets.h"
#include "ui/widgets/display/ui_timer.h"
#include "ui/widgets/kit/tooltip_rank_view.h"
#include "ui/widgets/prices/cost_labels.h"
#include "ui/widgets/resources/item_movement_launcher.h"
#include "ui/widgets/resources/profile_values.h"
#include "ui/widgets/resources/resource_icons.h"
#include "ui/widgets/reward_cells/card_holders.h"
#include "ui/widgets/reward_cells/universal_reward.h"
#include "ui/widgets/reward_data/drop_reward_item_data.h"
#include "ui/widgets/reward_lists/compact_reward_list.h"
#include "ui/widgets/reward_lists/pooled_reward_lists.h"
#include "ui/widgets/reward_views/upgrade_part_rewards.h"
#include "ui/widgets/shared/info_popups.h"
#include "ui/widgets/shared/widget_car_parameters.h"
#include "ui/widgets/shared/widget_skins.h"
#include "ui/widgets/top_bar/top_bar_layouts.h"
#include "ui/widgets/top_bar/top_info_controller.h"

namespace zr {

namespace {

// Starts every test in a game already under way, with the helpers for showing a piece and reading
// its text.
struct SharedWidgets : ScreenTest {
  void SetUp() override {
    // A fatal failure in the helper wouldn't end SetUp by itself; the wrapper does that, so no
    // frames run on a game that failed to start.
    ASSERT_NO_FATAL_FAILURE(StartMidGame());
    Frames(2);
  }
  // A piece of content/ui/widgets/, shown on the garage's screen.
  template <class T>
  static Ref<T> Show(const std::string& piece) {
    // The copy hangs under the current top screen. Tests that open another screen or a message box
    // have to show their pieces before or after it accordingly.
    const Ref<SceneObject> copy =
        Copy(Resources::LoadTemplate("ui/widgets/" + piece), Stack().Top()->Object());
    // Activated explicitly, so that the piece is shown whatever state the template was saved in.
    copy->SetActive(true);
    return copy->GetInChildren<T>();
  }
  static std::string TextOf(std::string_view control) { return Find(control)->Get<Label>()->PlainText(); }
  static Ref<WidgetsTopInfoController> Bar() {
    return Stack().Top()->TryGetWidget<WidgetsTopInfoController>();
  }
};

TEST_F(SharedWidgets, TimerCallsBackOnWholeSeconds) {
  // The second number is the earliest whole second at which the call may come. For 2500 ms nothing
  // may happen by 1.9 s, and exactly one call must have come by 3.4 s.
  for (const auto& [milliseconds, after] : {std::pair{500, 1.0f}, {1500, 1.0f}, {2500, 2.0f}}) {
    int calls = 0;
    Show<UITimer>("timer")->Init(std::chrono::milliseconds(milliseconds), {}, [&] { ++calls; });
    Pass(after - 0.1f);
    EXPECT_EQ(calls, 0) << milliseconds;
    Pass(1.5f);
    EXPECT_EQ(calls, 1) << milliseconds;
  }
  EXPECT_EQ(UITimer::GetFormatForTimer(std::chrono::hours(24), false), "24h");
  // 3725 s are 1 h (3600 s), 2 min (120 s) and 5 s.
  EXPECT_EQ(UITimer::GetFormatForTimer(std::chrono::seconds(3725), false), "01:02:05");
}

TEST_F(SharedWidgets, ATimerCatchesUpWithTheClock) {
  // Moves the server's clock ahead by whole hours while the game itself runs for just a tenth of a
  // second.
  const auto sleep = [this](int hours) {
    UnbiasedTime::SetServerTime(UnbiasedTime::Now() + std::chrono::hours(hours));
    Pass(0.1f);
  };
  int calls = 0;
  const auto timer = Show<UITimer>("timer");
  timer->Init(std::chrono::hours(2), {}, [&] { ++calls; });
  Pass(0.5f);
  sleep(1);
  // Two hours less the hour's jump and about 0.6 s of play leave a little over 59:59.
  EXPECT_EQ(timer->Object().GetInChildren<Label>()->PlainText(), "00:59:59");
  // The clock jumps again, but the new duration counts from after the jump. If the timer
  // subtracted the jump once more, it would read about an hour instead of two.
  UnbiasedTime::SetServerTime(UnbiasedTime::Now() + std::chrono::hours(1));
  timer->SetTime(std::chrono::hours(2));  // as the profile brings it right after the server's time
  Pass(0.1f);
  EXPECT_EQ(timer->Object().GetInChildren<Label>()->PlainText(), "02:00:00");
  // A single very long frame has to count in full: two hours less 3600.5 s and the 0.1 s before it
  // give 00:59:59.
  Frames(1, 3600.5);  // the system has held the game up
  EXPECT_EQ(timer->Object().GetInChildren<Label>()->PlainText(), "00:59:59");
  // Three hours go far past the end, and the callback still comes just once over all the jumps.
  sleep(3);
  EXPECT_EQ(calls, 1);
}

TEST_F(SharedWidgets, AChildReadsWhenSomethingEnds) {
  // The account type is set before the timer is shown and filled. For a child the countdown gives
  // way to a point in time: a day for an end 50 hours away, an hour for one 5 hours away, although
  // the format passed in says "Ends in".
  Profile::Server().accountType = schema::TAccountType::Child;
  const auto timer = Show<UITimer>("timer");
  const auto textFor = [&](int hours) {
    timer->Init(std::chrono::hours(hours), "Ends in {0}");
    return timer->Object().GetInChildren<Label>()->PlainText();
  };
  EXPECT_TRUE(textFor(50).starts_with("Ends on ")) << textFor(50);
  EXPECT_TRUE(textFor(5).starts_with("Ends at ")) << textFor(5);
}

TEST_F(SharedWidgets, ARankHasThreeForms) {
  const auto rank = Show<CarRankView>("rank");
  // A negative delta leaves the plain form, with a single image.
  rank->Set({.rank = 120, .delta = -1});
  EXPECT_EQ(rank->Object().GetAllInChildren<Image>().size(), 1u);
  // Rank, gain and maximum are joined in this order: 120, +5 and 150 give "120+5/150".
  rank->Set({.rank = 120, .maxRank = 150, .levelGain = 5});
  EXPECT_EQ(rank->Object().GetInChildren<Label>()->PlainText(), "120+5/150");
  // With a rank of 0 the number is dropped and the gain stands alone, after a leading space.
  rank->SetWithDelta(0, 4);
  EXPECT_EQ(rank->Object().GetInChildren<Label>()->PlainText(), " +4");
}

TEST_F(SharedWidgets, ATapOnARewardTellsWhatItIsIfThatIsKnown) {
  struct Case {
    std::string cell, reward, title;
  };
  // Each case pairs a cell with a reward it can show and the title its tooltip must carry. Ids and
  // titles differ: "Coin" is shown as "Glintgold", and the V02 skin under its model's name.
  for (const Case& step : {Case{"car_cell", "Slugward_V02", "Slugward"},
                           {"parts_cell", "Slugward#10", "Slugward parts"},
                           {"currency_cell", "Coin#10", "Glintgold"},
                           {"currency_cell", "Tier1Parts#5", "T1 universal parts"}}) {
    const auto cell = Show<BaseUIDropReward>("cards/" + step.cell);
    cell->Set(*DropRewardItemData::GetRewardItem(step.reward));
    PointerEvent tap;
    // The event is left at its defaults, so it isn't a drag and counts as a tap.
    cell->Get<UITooltip>()->OnPointerUp(tap);
    // The search passes true so that it finds the tooltip even when it is hidden; a missing
    // tooltip then fails on the flag below.
    const SceneObject& tooltip = cell->Object().GetAllInChildren<CommonTooltipView>(true).at(0)->Object();
    EXPECT_EQ(tooltip.IsActive(), !step.title.empty()) << step.reward;
    EXPECT_EQ(tooltip.GetAllInChildren<Label>(true).at(0)->PlainText(), step.title);
  }
}

TEST_F(SharedWidgets, ATooltipComesWithATapNotWithAScrollAndGoesWithATapElsewhere) {
  const auto cell = Show<BaseUIDropReward>("cards/car_cell");
  cell->Set(*DropRewardItemData::GetRewardItem("Slugward_V02"));
  const Ref<SceneObject> tooltip = cell->Object().GetAllInChildren<CommonTooltipView>(true).at(0)->Object();
  PointerEvent scroll;
  // Lifting the finger at the end of a scroll reaches the same handler as a tap, and the dragging
  // flag is what tells them apart.
  scroll.dragging = true;
  cell->Get<UITooltip>()->OnPointerUp(scroll);
  EXPECT_FALSE(tooltip->IsActive());
  const Vec2 element = cell->Get<AnchoredRect>()->ScreenRect().Center();
  // The first tap opens the tooltip, a second one on the cell leaves it open, and one in the
  // corner closes it.
  for (const auto& [place, isOpen] : {std::pair{element, true}, {element, true}, {Vec2{5, 5}, false}}) {
    Tap(place);
    EXPECT_EQ(tooltip->IsActive(), isOpen) << place.x;
  }
  // Opened again first, because the loop ended with it closed.
  Tap(element);
  Tap(tooltip->Get<AnchoredRect>()->ScreenRect().Center());
  EXPECT_FALSE(tooltip->IsActive()) << "it was tapped itself";
}

TEST_F(SharedWidgets, ButtonsOpenScreensAndCloseOnlyTheTopOne) {
  const Ref<Button> open = Show<Button>("bar_button");
  open->Object().Add<ShowScreenButton>().screenName = "LevelProgressionScreen";
  open->Click();
  ASSERT_EQ(Stack().Top()->Name(), "LevelProgressionScreen");
  // This button is shown after the screen has opened and before the message box, so it belongs to
  // the screen between the garage and the box.
  const Ref<Button> close = Show<Button>("bar_button");
  close->Object().Add<UICloseButton>();
  MessageBox::Open({"Title", "Text"});
  close->Click();
  // Garage, progression screen and message box make three: the click did nothing, since the
  // button's screen wasn't on top. Once the box is gone, the same click closes the screen and
  // leaves the garage.
  EXPECT_EQ(Stack().ActiveScreenCount(), 3);
  MessageBox::Hide();
  close->Click();
  EXPECT_EQ(Stack().ActiveScreenCount(), 1);
}

TEST_F(SharedWidgets, ButtonsLeadThroughTheScreensWithoutCode) {
  // The sheet describes its buttons as text, with the components and their settings, so the
  // behaviour under test comes from the layout alone.
  const Ref<BaseScreen> sheet =
      OpenSheet(R"(  button name=any at=left +ScreenButton screenName=LevelProgressionScreen
  button name=profile at=right +OpenProfileScreenButton
  button name=shop at=top +ShowShopScreenButton
  button name=back at=center +BackButton
  box name=races +RaceButtonShower
    box @leagueRaceButton
    box @campaignRaceButton
)");
  const auto at = [&](std::string name) { return sheet->Object().Find("safeArea/" + name); };
  PointerEvent tap;
  at("any")->Get<ScreenButton>()->OnPointerClick(tap);
  EXPECT_EQ(Stack().Top()->Name(), "LevelProgressionScreen");
  // Each opened screen is popped again, so that the next button is pressed with the sheet on top.
  Stack().PopScreen();
  at("profile")->Get<Button>()->Click();
  EXPECT_EQ(Stack().Top()->Name(), "ProfileScreen");
  Stack().PopScreen();
  at("shop")->Get<Button>()->Click();  // the old shop has no row in the manifest
  EXPECT_EQ(log.Take("Can't find screen with type ShopScreen"), 1);
  EXPECT_TRUE(at("races/leagueRaceButton")->IsActive());
  EXPECT_FALSE(at("races/campaignRaceButton")->IsActive());

  BackButton& back = *at("back")->Get<BackButton>();
  int overridden = 0;
  // The override takes the place of going back: the sheet stays on top and the counter moves.
  // After Reset the same click leaves the sheet.
  back.OverrideOnClick(&back, [&] { ++overridden; });
  back.Get<Button>()->Click();
  EXPECT_EQ(Stack().Top(), sheet);
  EXPECT_EQ(overridden, 1);
  back.Reset();
  back.Get<Button>()->Click();
  EXPECT_NE(Stack().Top(), sheet);

  SceneObject& inBar =
      *ReadTemplate("ui/back", BuildLayout("ui/back", "button +WidgetsTopInfoBack button=."));
  // A back button placed in the top bar isn't part of the screen it closes, so it has to act on
  // whatever is on top, here the message box.
  ObjectTree::Current().Enter(inBar, &Bar()->Object(), Bar()->Object().InScene());
  MessageBox::Open({"Title", "Text"});
  inBar.Get<Button>()->Click();
  EXPECT_FALSE(MessageBox::InStack());
}

TEST_F(SharedWidgets, AnAdButtonCountsViewsAndPrefersItsAlternative) {
  int alternatives = 0, clicks = 0;
  const auto use = AdsManager::ShowFor::Tickets;
  Show<WatchAdButton>("watch_ad_button")
      ->Init(
          use, {}, [&] { ++alternatives; }, [&] { ++clicks; });
  Frames(2);
  // No view has been used yet, so the label starts at 0 of the limit for this use.
  EXPECT_EQ(TextOf("WatchAdButton.viewsCountLabel"), Format("0/{0}", AdsManager::GetAttemptsLimit(use)));
  Click("WatchAdButton.button");
  EXPECT_EQ(alternatives, 1);
  EXPECT_EQ(clicks, 0);
}

TEST_F(SharedWidgets, ABoxsChancesStopAtThePlayersTier) {
  // The premise of the test: the player's tier must lie below 5. Otherwise the tier 5 parts would
  // rightly appear in the expected string.
  ASSERT_LT(UICompactRewardList::MaxAvaliableTier(), 5);
  const schema::TLootbox box{.minHard = 1,
                             .maxHard = 5,
                             .maxSoft = 9,
                             .totalModelParts = 10,
                             .amountTypesModel = 2,
                             .maxPartsTier5 = 2,
                             .probabilityPartsTier5 = 0.3,
                             .maxPartsTier2 = 2,
                             .probabilityPartsTier2 = 1.0};  // but perhaps none
  // The box also holds parts of tier 5 with a chance of 0.3, but the text ends with the icon of
  // tier 2.
  EXPECT_EQ(UICompactRewardList::DropChance(box),
            UICompactReward::GetIconFor("Gear") + " " + UICompactReward::GetIconForTier(2));
}

TEST_F(SharedWidgets, OnlyFixedDropsStack) {
  std::vector<std::string> counts;
  // The plain amounts 5 and 3 merge into 8 in the place of the first. The drops with a range stay
  // separate: the one with 50 as its second part reads "?", the one with 100 shows its range
  // "2-4".
  for (const auto& drop :
       DropRewardItemData::GetRewardItemsData({"Coin#5", "Coin#50#1#3", "Coin#3", "Coin#100#2#4"}, true))
    counts.push_back(drop->CountText());
  EXPECT_EQ(counts, (std::vector<std::string>{"8", "?", "2-4"}));
}

TEST_F(SharedWidgets, AMailsCashIsSummedAndComesLast) {
  schema::Mail mail;
  // The cash comes from two places, 100 in the fund and 20 among the items. Both must end up in a
  // single "Coin#120", which moves to the end although "Coin#20" came first in the items.
  mail.attachment.Edit().fund.Edit().values.Edit()[schema::TCashType::Coin] = 100;
  mail.attachment.Edit().itemIds = {"Coin#20", "small_box_1", "christmax2019_utokens#3", "ghostcandy#7"};
  EXPECT_EQ(RewardItemData::GetRewardsFromMail(mail),
            (ItemList{"small_box_1", "christmax2019_utokens#3", "ghostcandy#7", "Coin#120"}));
  std::vector<std::pair<DropType, int>> records;
  for (const auto& record : RewardItemData::GetRewardItemsFromMail(mail))
    records.emplace_back(record->rewardType, record->count);
  using enum DropType;
  // The same mail read as records keeps the same order, and both event tokens count as currency.
  EXPECT_EQ(records, (std::vector<std::pair<DropType, int>>{
                         {Lootbox, 1}, {Currency, 3}, {Currency, 7}, {Currency, 120}}));
}

TEST_F(SharedWidgets, ASlotChangesItsCardWithTheKindOfReward) {
  const auto slot = Show<UIUniversalReward>("universal_reward");
  // One slot goes through all the kinds in turn, so every round also checks that the previous card
  // is gone. The last two ids look alike, yet the V01 id gets a car card and the V03 id a skin
  // card.
  for (const auto& [reward, card] : {std::pair{"Gear#5", "currency_card"},
                                     {"Whiskdash#3", "parts_card"},
                                     {"SportSpecial#2", "material_card"},
                                     {"small_box_1", "lootbox_card"},
                                     {"Paceblade_V01", "car_card"},
                                     {"Slugward_V03", "skin_card"}}) {
    slot->Set(reward, false, true, false, false);
    // The children are counted after a frame has passed, when just the new card may be left.
    world.Frame();
    ASSERT_EQ(slot->Object().ChildCount(), 1) << reward;
    EXPECT_EQ(slot->Object().Child(0).name, card);
    EXPECT_TRUE(slot->Object().Child(0).Find("lock/active")->IsActive());
  }
}

TEST_F(SharedWidgets, EventTokensAndPartsForAnyCarHaveCards) {
  const auto list = Show<UIRewardsList>("rewards_list");
  list->RepaintReward({"christmax2019_utokens#3", "UVP#5"});
  std::vector<int> counts;
  // A record without a cell is counted as 0, so a missing card breaks the comparison instead of
  // being passed over.
  for (const auto& [record, cell] : list->RewardItemsInfo()) counts.push_back(cell ? record->count : 0);
  EXPECT_EQ(counts, (std::vector{3, 5}));
}

TEST_F(SharedWidgets, ConvertedRewardsReplaceTheDrawnOnes) {
  const auto list = Show<UIRewardsList>("rewards_list");
  // The outer list runs parallel to the drawn rewards: the car turns into gears and coins, while
  // the empty entry leaves the ticket alone.
  list->RepaintRewardAndPlayReplacementAnimation(std::vector<ItemList>{{"Gear#10", "Coin#2"}, {}},
                                                 {"Paceblade_V01", "Ticket#1"});
  Pass(0.45f);
  // At 0.45 s the car's card is still there, at 0.8 s it has begun to shrink, and at 1.8 s the
  // replacements stand in its place.
  EXPECT_TRUE(list->GetUIReward(0)->Get<UICarCardHolder>());
  Pass(0.35f);
  EXPECT_LT(list->GetUIReward(0)->Get<UICarCardHolder>()->GetAnimator()->Object().LocalScale().x, 0.9f);
  Pass(1);
  std::vector<std::string> ids;
  for (const auto& [record, cell] : list->RewardItemsInfo()) {
    // The number of ids gathered so far is the expected position, so the cells must lie in the
    // same order as the records.
    EXPECT_EQ(cell->Object().SiblingIndex(), std::ssize(ids));
    ids.push_back(record->id);
  }
  EXPECT_EQ(ids, (std::vector<std::string>{"Gear", "Coin", "Ticket"}));
  // An index out of range yields an empty reference.
  EXPECT_FALSE(list->GetUIReward(-1));

  const auto drops = Show<UIDropRewardList>("drop_reward_list");
  drops->RepaintReward({"Whiskdash#100#2#5", "Paceblade_V01", "SportSpecial#40#1#1"});
  EXPECT_EQ(TextOf("UICarParts.partsCountLabel"), "x2-5");
}

TEST_F(SharedWidgets, AHiddenCardComesBackAtRestUnlessItKeepsItsState) {
  for (const bool keep : {false, true}) {
    const auto card = Show<UICurrencyCardHolder>("cards/currency_card");
    card->SetKeepStateOnDisable(keep);
    card->RunAnimation(UIRewardAnimation::AnimationReward::Hide);
    Pass(0.5f);
    // Switched off and on again after the hiding animation has made the card transparent. Normally
    // it returns with alpha 1; with its state kept it remains at 0.
    for (const bool active : {false, true}) card->Object().SetActive(active);
    Frames(2);
    EXPECT_EQ(card->GetAnimator()->Get<CanvasGroup>()->alpha, keep ? 0 : 1);
  }
}

TEST_F(SharedWidgets, AUniversalIconShowsOnlyTheKindOfItsResource) {
  const auto icon = Show<UIUniversalResourceIcon>("universal_resource_icon");
  for (const auto& [id, shown] : {std::pair<std::string, std::string>{"Gear", "iconCurrency"},
                                  {"SportBasic", "iconClassMaterial"},
                                  {"ToolCommon", "iconTool"}}) {
    icon->SetIcon(id, 5, {}, {"3", "5"});
    // All four icons are looked at for each resource, so one left over from the previous round
    // would be noticed.
    for (const std::string part : {"iconCurrency", "iconClassMaterial", "iconTierBlueprint", "iconTool"})
      EXPECT_EQ(Find("UIUniversalResourceIcon." + part)->IsActive(), part == shown) << id;
  }
  EXPECT_EQ(TextOf("UIUniversalResourceIcon.label"), "3/5");
}

TEST_F(SharedWidgets, ALateIconNeverReplacesANewerOne) {
  const auto card = Show<UIIconCurrency>("cards/currency_face");
  const Ref<Image> image = card->Object().Find("face/icon")->Get<Image>();
  card->Set("Gear", 1);
  Frames(3);
  const auto gear = image->sprite;
  // The token's icon is requested and at once superseded by the gear's. Whatever order the two
  // arrive in, the picture must be the gear's.
  card->Set("TarnelToken", 9000);
  card->Set("Gear", 1);
  Frames(3);
  // Without this check two missing sprites would compare as equal and the test would pass for
  // nothing.
  EXPECT_TRUE(gear);
  EXPECT_EQ(image->sprite, gear);
}

TEST_F(SharedWidgets, PartsShowTheirWayToTheNextStepOrNoCar) {
  const auto parts = Show<UICarUpgradePart>("cards/upgrade_part");
  parts->RepaintReward("Whiskdash", 12000, false);
  // The amount is written out in full, without being shortened.
  EXPECT_EQ(TextOf("UICarUpgradePart.countText"), "x12000");
  EXPECT_EQ(TextOf("UICarUpgradePart.progressLabel"),
            Format("{0}/{1}", OwnedUpgradeParts("Whiskdash"), parts->GetNeededParts()));
  const Ref<Image> bar = Find("UICarUpgradePart.progressBar")->Get<Image>();
  // 9 of 10 and 10 of 10 must use different sprites, so a full bar can be told from one that is
  // nearly full.
  parts->RepaintProgressIndicator(9, 10);
  const auto unfinished = bar->sprite;
  parts->RepaintProgressIndicator(10, 10);
  EXPECT_NE(bar->sprite, unfinished);
  // An unknown model is logged and its picture switched off, so the picture of the car before it
  // doesn't remain.
  parts->RepaintReward("nothing", 1, false);
  EXPECT_TRUE(log.Take("Model not found"));
  EXPECT_FALSE(Find("UICarUpgradePart.carImage")->Get<Image>()->IsEnabled());
}

TEST_F(SharedWidgets, ADiscountShowsTheOldPrice) {
  const auto price = Show<UICost>("price_button");
  // The price passed in is the reduced one: 80 after 20 percent off means 80 / 0.8 = 100 before.
  // The discount is set before the price.
  price->discountPercent = 20;
  price->Set(schema::TCashType::Coin, 80);
  EXPECT_EQ(TextOf("UICost.textOldCost"), "100");
  EXPECT_FALSE(Find("UICost.regularPriceHolder")->IsActive());
}

TEST_F(SharedWidgets, EveryLaunchDeliversItsWholeAmountAndEndsOnce) {
  int arrived = 0, ends = 0;
  const Ref<BaseScreen> screen = Stack().Top();
  // Amounts are added up from both notifications, so a launch must split its 103 between them
  // without loss or repetition. A type that isn't known has to deliver as well.
  for (auto* landing :
       {&ItemMovementLauncher::onItemReachDestination, &ItemMovementLauncher::onAllItemsReachDestination})
    landing->Add(screen.Get(), [&](const std::string&, int amount) { arrived += amount; });
  for (const char* type : {"coin", "steeltoken", "unknown"})
    ItemMovementLauncher::Launch(screen, screen->Object(), type, 103, {.onEnd = [&] { ++ends; }});
  Pass(0.3f);
  // The screen is hidden while items may still be on their way; the rest must arrive within the
  // timeout all the same.
  screen->Object().SetActive(false);
  Pass(ItemMovementLauncher::timeout);
  EXPECT_EQ(arrived, 3 * 103);
  EXPECT_EQ(ends, 3);
}

TEST_F(SharedWidgets, TheBarFollowsTheBalanceUnlessItIsBlocked) {
  const Ref<BaseUIProfileValue> shown = Bar()->GlintgoldPanel();
  const int coins = Profile::Coins();
  for (const int added : {10, 20}) {
    server::CheatAdd("Coin#10");
    ASSERT_TRUE(FramesUntil([&] { return Profile::Coins() == coins + added; }));
    EXPECT_EQ(shown->CurrentValue(), coins + 10);
    // Set at the end of the first round, so the first 10 coins reach the bar. After the second
    // round the profile has 20 more, but the bar still shows 10 more.
    CommonScreensManager::Instance()->blockTopInfoUpdate = true;
  }
}

TEST_F(SharedWidgets, TheBarCountsDownToTheNextTicket) {
  const Ref<SceneObject> timer = Find("UIProfileTicketsValue.refillTimer");
  EXPECT_FALSE(timer->IsActive());
  // A negative amount takes away all the tickets, so that a refill is due. Before that the
  // countdown must be hidden.
  server::CheatAdd(Format("Ticket#-{0}", Profile::Instance()->Tickets().Current()));
  ASSERT_TRUE(FramesUntil([&] { return Profile::Instance()->Tickets().Current() == 0; }));
  // Some of the waiting time is let go by, and the label must still have time left to show.
  UnbiasedTime::SetServerTime(UnbiasedTime::Now() + std::chrono::seconds(5));
  Frames(2);
  EXPECT_TRUE(timer->IsActive());
  EXPECT_NE(TextOf("UITimer.timerLabel"), "00:00:00");
}

TEST_F(SharedWidgets, TicketsShowTheirBoosterAsSoonAsTheyAreSeen) {
  // The booster is in the profile before the popup is opened and runs for 60 s, so it is still
  // active when the icons are checked a second later.
  Profile::Server().boosters.Edit()[schema::BoosterType::Ticket] =
      std::make_shared<schema::Boosters>(schema::Boosters{.endTime = UnbiasedTime::ToUnixSeconds() + 60});
  Upward<FuelPopupOpener>::Get().Open(false);
  Pass(1);
  EXPECT_TRUE(Find("UIProfileTicketsRefillValue.boosterIcon")->IsActiveInHierarchy());
  EXPECT_FALSE(Find("UIProfileTicketsRefillValue.icon")->IsActive());
}

TEST_F(SharedWidgets, TheBarEndsOnTheLastLayoutChosen) {
  const auto layouts = Bar()->Get<TopBarLayoutSwitch>();
  layouts->SelectLayout(TopBarLayouts::WeeklyChallenges);
  Pass(1.1f);
  // The second layout is chosen 1.1 s after the first, and in the end the bar must show the
  // buttons of the shop and be back at its resting height of 0.
  layouts->SelectLayout(TopBarLayouts::Shop);
  Pass(1.7f);
  EXPECT_TRUE(Find("WidgetsTopInfoController.btnSupplyToken")->IsActive());
  EXPECT_FALSE(Find("WidgetsTopInfoController.btnPlayer")->IsActive());
  EXPECT_EQ(layouts->Get<AnchoredRect>()->anchoredPosition.y, 0);
  layouts->SelectLayout(TopBarLayouts::Default);  // the way back changes it at once
  // Checked without letting any time pass, since the return to the default layout mustn't wait for
  // an animation.
  EXPECT_TRUE(Find("WidgetsTopInfoController.btnPlayer")->IsActive());
}

TEST_F(SharedWidgets, TheBackKeyClosesTheTopScreenUnlessTheBarIsBlocked) {
  int blocked = 0;
  const Ref<WidgetsTopInfoController> bar = Bar();
  MessageBox::Open({"Title", "Text"});
  // While the bar is blocked, the back key goes to this callback and the message box stays open.
  bar->SetBlocker(true, bar.Get(), [&] { ++blocked; });
  PressBackKey();
  EXPECT_TRUE(MessageBox::InStack());
  const auto area = [](const char* control) { return Find(control)->Get<AnchoredRect>()->ScreenRect(); };
  // The blocker ends to the left of the settings button, so that button isn't covered.
  EXPECT_LT(area("WidgetsTopInfoController.blocker").Right(), area("WidgetsTopInfoController.btnSettings").x);
  bar->SetBlocker(false);
  PressBackKey();
  EXPECT_FALSE(MessageBox::InStack());
  // Two presses of the key but one call: after the unblocking the key closes the box and no longer
  // reaches the callback.
  EXPECT_EQ(blocked, 1);
}

TEST_F(SharedWidgets, CarPanelsShowTheSelectedCar) {
  const Profile::CarPtr car = Profile::Instance()->GetPlayerSelectedCar();
  const auto panel = Show<WidgetCarParamController>("shared/car_parameters");
  // Painted twice on purpose: five rows afterwards, not ten, show that a repaint clears the old
  // ones.
  for (int repaint = 0; repaint < 2; ++repaint) panel->Repaint(car, true);
  EXPECT_EQ(panel->Object().GetAllInChildren<UpgradeScreenParameter>().size(), 5u);
  for (const auto& row : panel->Object().GetAllInChildren<UpgradeScreenParameter>()) {
    // Strictly between empty and full, so that a bar left at either end by a wrong scale is
    // caught.
    EXPECT_GT(row->bar->fillAmount, 0) << row->parameterNameLabel->text;
    EXPECT_LT(row->bar->fillAmount, 1) << row->parameterNameLabel->text;
  }
  Frames(2);
  Tap(panel->Object().GetInChildren<CarRankView>()->Get<AnchoredRect>()->ScreenRect().Center());
  // current, maximum, gain.
  EXPECT_EQ(panel->Object().GetAllInChildren<TooltipItemView>().size(), 3u);
  // Without the delta the gain drops out of the tooltip that is already open, and two items
  // remain.
  panel->Repaint(car, false);
  EXPECT_EQ(panel->Object().GetAllInChildren<TooltipItemView>().size(), 2u);

  const auto skins = Show<WidgetSkinsController>("shared/skins");
  skins->Repaint(car->BaseId());
  // Unfolded before counting, since the search without true passes over what is hidden. The
  // visible toggles must match the model's skins in number.
  skins->Open();
  EXPECT_EQ(skins->Object().GetAllInChildren<ToggleBase>().size(),
            CarInfo::GetBaseIdsByModel(car->ModelId()).size());
}

TEST_F(SharedWidgets, InfoPopupsCloseOnATouch) {
  WidgetAbility::Show(CarAbilityType::Ghost, 4, 12.5f);
  WidgetSynergy::Show();
  Pass(0.5f);
  EXPECT_EQ(TextOf("WidgetAbility.cooldown"), "Cooldown: 12.5 s");
  EXPECT_TRUE(WidgetSynergy::IsActive());
  EXPECT_TRUE(WidgetAbility::IsActive()) << Stack().Top()->Name();
  Tap({640, 600});  // beside the car, whose screen would open
  // One touch reaches both popups: the synergy popup is gone at once, while the ability popup
  // takes up to half a second to disappear.
  EXPECT_FALSE(WidgetSynergy::IsActive());
  EXPECT_TRUE(WidgetAbility::IsActive());
  Pass(0.5f);
  EXPECT_FALSE(WidgetAbility::IsActive());
}

}  // namespace

}  // namespace zr
