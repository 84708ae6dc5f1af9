/*
 * Plays through the events of economy, progress, menus and races against a test profile and
 * compares what was sent. Most cases follow the same path: set the profile's state, open an event
 * with its "Before" call, change the state, close the event, then read back the last event or one
 * field of all events of that name. Comparing the full list also proves that calls which should
 * stay silent sent nothing. Where an error is expected, the case takes it from the log and checks
 * its count.
 */
#include "foundation/upward/player_consent.h"
#include "schema/types/achievements.h"
#include "schema/types/analytics.h"
#include "schema/types/cars.h"
#include "schema/types/common.h"
#include "schema/types/economy_calls.h"
#include "schema/types/lootboxes.h"
#include "schema/types/mail.h"
#include "schema/types/progress.h"
#include "schema/types/shop.h"
#include "schema/types/shop_calls.h"
#include "server/calls/shop_calls.h"
#include "server/profile/owned_car.h"
#include "services/events/economy/analytic_event_car_upgrade.h"
#include "services/events/economy/analytic_event_expense.h"
#include "services/events/economy/analytic_event_income.h"
#include "services/events/economy/analytic_event_offer.h"
#include "services/events/first_run/analytic_event_ftue_funnel.h"
#include "services/events/first_run/analytic_event_onboarding_step.h"
#include "services/events/menus/menu_events.h"
#include "services/events/progress/analytic_event_content_unlock.h"
#include "services/events/progress/analytic_event_objective.h"
#include "services/events/progress/collection_objectives.h"
#include "services/events/race/connection_events.h"
#include "services/events/race/race_start_denied.h"
#include "services/upward/age_gate.h"
#include "testing/analytics_test.h"

namespace zr {
namespace {

using schema::TCashType;

// The test framework builds a new fixture for each case, so the constructor's start is repeated
// before each one.
class EventCatalogueTest : public AnalyticsTest {
 protected:
  EventCatalogueTest() { StartAsAdult(); }
};

// The body triggers nothing itself: it reads what the start in the fixture has already sent. The
// exact list fails on a missing step, a repeated one or a wrong order.
TEST_F(EventCatalogueTest, ReportsTheStepsOfTheLastSceneLoadOnce) {
  std::vector<std::string> steps;
  for (const Json& event : SentEvents("debug"))
    if (event["scene_name"].AsText().starts_with("Garage_new")) steps.push_back(event["step_name"].AsText());
  EXPECT_EQ(steps, (std::vector<std::string>{"start_loading", "loaded_50", "loaded_100", "finish_loading"}));
}

TEST_F(EventCatalogueTest, StacksIncomeAndSplitsItIntoFreeAndPaid) {
  using Income = AnalyticEventIncome;
  // The balances must be known before BeforeIncome, since the free and paid parts come from the
  // change after it: 0 to 70 and 0 to 5.
  SetCash(TCashType::GearFree, 0), SetCash(TCashType::GearPaid, 0);
  Income::BeforeIncome();
  SetCash(TCashType::GearFree, 70), SetCash(TCashType::GearPaid, 5);
  // The two items differ in case but are the same currency, so they become one event of 50 + 25 =
  // 75. The quantity 2 shows up in "pack#2".
  Income::LogOnPurchase(ShopSection::Vaziruru, "pack", Income::Items{"Gear#50", "gear#25"}, 2);
  EXPECT_EQ(Last("income", {"type", "source", "source_id", "item_type", "item", "amount", "amount_free",
                            "amount_paid"}),
            R"(["ingame_purchase","shop_hc","pack#2","Currency","Gear",75,70,5])");

  Income::LogOnSeasonRoadReward(12, false, {"Ticket"});
  Income::LogOnSeasonUpdateExp(40, schema::TSeasonProgressUpdateEventType::LevelUp, "", true);
  Income::LogOnSeasonUpdateExp(40, schema::TSeasonProgressUpdateEventType::LevelUp, "", false);
  Income::LogOnTutorial("nothing", {});
  // Four more calls add just two events. The two level-ups differ in their last flag and give one
  // event between them, and a tutorial without items gives none.
  EXPECT_EQ(All("income", "source_id"), R"(["pack#2","season_road_free_12","level_up"])");
}

// Buys a pack through the server call, so the amounts come from a real change of the profile. They
// are compared with the balances before and after, not with fixed numbers, and so don't depend on
// the pack's price or contents.
TEST_F(EventCatalogueTest, ReportsAPurchaseFromTheGameServerAsOneExpenseAndOneIncome) {
  const auto pack = Configuration().gearPacks->front();
  const int coins = Profile::Coins(), gears = Profile::Gears();
  // Both have to run before the request, while the profile still shows the old balances.
  AnalyticEventExpense::BeforeExpense();
  AnalyticEventIncome::BeforeIncome();
  server::BuyFunds(pack->id, TCashType::Coin).OnResult([&] {
    AnalyticEventExpense::Expense(ShopSection::Vaziruru, pack->id, TCashType::Coin, pack->priceGold);
    AnalyticEventIncome::LogOnPurchase(ShopSection::Vaziruru, pack->id, *pack->dropItemsIds, 1);
  });
  // The result arrives in a later frame. The income is logged last in the callback, so once it is
  // there the expense has been logged too; without it the checks below would mean nothing.
  ASSERT_TRUE(FramesUntil([] { return !SentEvents("income").empty(); }));
  EXPECT_EQ(All("expense", "amount_free"), Format("[{0}]", coins - Profile::Coins()));
  EXPECT_EQ(All("income", "amount_free"), Format("[{0}]", Profile::Gears() - gears));
  // Without this, a purchase that changed no gears would pass the line above as "[0]".
  EXPECT_GT(Profile::Gears(), gears);
}

TEST_F(EventCatalogueTest, ReportsEachExpenseWithItsOwnAmountsAndItemType) {
  using Expense = AnalyticEventExpense;
  // Coins fall from 30 to 0 around BeforeExpense, so the whole price counts as free.
  SetCash(TCashType::CoinFree, 30);
  Expense::BeforeExpense();
  SetCash(TCashType::CoinFree, 0);
  // Sends nothing, which the list of item types below proves: it has one entry for the skin and
  // two for the level-up.
  Expense::Expense(ShopSection::Offer, "not paid with game currency", TCashType::Coin, 30);
  Expense::Expense(ShopSection::Skins, "skin", TCashType::Coin, 30);
  EXPECT_EQ(Last("expense", {"source", "item", "amount_free", "amount_paid"}),
            R"(["shop_skins","Coin",30,0])");

  const std::string model = ToText(Analytics::SelectedCar()->ModelId());
  // Two items give two events. The token is told apart from the parts, which carry the name of the
  // car's own model.
  Expense::Expense(Expense::SourceType::car_level_up, model,
                   std::vector<std::string>{"TarnelToken#2", model + "#4"});
  EXPECT_EQ(All("expense", "item_type"), R"(["currency","token","vehicle_part"])");
  // The last item is the one with "#4". Items have no paid share, hence null and not 0.
  EXPECT_EQ(Last("expense", {"amount_free", "amount_paid"}), "[4,null]");
}

// An upgrade is opened for one car and closed with another, then closed properly. The single event
// at the end shows that the mismatch was logged but not sent.
TEST_F(EventCatalogueTest, ReportsAnUpgradeOnlyForTheCarThatBeganIt) {
  const auto car = [](size_t index, int level) {
    return OwnedCar::CreateClientCar(CarInfo::CarAllList()[index]->BaseId(), level, 3);
  };
  const schema::CarUpgradeLevels cost{.levelUpCarParts = 8, .levelUpSoftCurrency = 300};
  AnalyticEventCarUpgrade::BeforeUpgrade(*car(0, 1), cost, false);
  AnalyticEventCarUpgrade::Upgrade(*car(1, 2), false);
  EXPECT_EQ(log.Take("car_id != car.modelId!"), 1);

  // Begins again, so the second attempt doesn't depend on what the mismatch left pending.
  AnalyticEventCarUpgrade::BeforeUpgrade(*car(0, 1), cost, false);
  AnalyticEventCarUpgrade::Upgrade(*car(0, 2), false);
  EXPECT_EQ(SentEvents("car_upgrade").size(), 1u);
  // The levels are numbers, but both costs are sent as texts.
  EXPECT_EQ(
      Last("car_upgrade", {"car_level", "new_level", "type", "cost", "currency_type", "car_element_cost"}),
      R"([1,2,"level_up","300","soft_currency","8"])");
}

// The first offer sends nothing. The second has two products and sends two events, the latter with
// "_optional" after the name. Its duration of 3599.2 is rounded up to "3600".
TEST_F(EventCatalogueTest, ReportsEachStoreProductOfAnOffer) {
  const AnalyticEventOffer::StoreProduct product{"bundle", "EUR", 0.99f};
  AnalyticEventOffer::LogServerOfferShownEvent({"free", true, {}, product});
  AnalyticEventOffer::LogServerOfferShownEvent({"pack", false, 3599.2f, product, product});
  EXPECT_EQ(All("offer_shown", "offer_name"), R"(["pack","pack_optional"])");
  EXPECT_EQ(Last("offer_shown", {"offer_price", "duration"}), R"([0.99,"3600"])");
}

TEST_F(EventCatalogueTest, KeepsObjectivesOfDifferentTypesApart) {
  using Type = AnalyticEventObjective::ObjectiveType;
  SetCash(TCashType::Coin, 0);
  // Never completed: the next call for the same type takes its place, so "replaced" must not
  // appear among the ids.
  AnalyticEventObjective::CompleteBefore(Type::DailyTask, "replaced");
  AnalyticEventObjective::CompleteBefore(Type::DailyTask, "win", 3);
  SetCash(TCashType::Coin, 10);
  // Opened after the coins rose to 10, so the profile shows no gain for this type. Its 7 can come
  // from the reward id alone, while DailyTask, opened at 0, gets 10.
  AnalyticEventObjective::CompleteBefore(Type::ChallengeTask);
  AnalyticEventObjective::FillParamsBasedOnRewardId(Type::ChallengeTask, "Coin#7");
  AnalyticEventObjective::Complete(Type::DailyTask);
  AnalyticEventObjective::Complete(Type::ChallengeTask);
  // The event was used up by the first Complete, so this one logs an error and adds nothing to the
  // lists below.
  AnalyticEventObjective::Complete(Type::DailyTask);

  EXPECT_EQ(All("objective_completed", "objective_id"), R"(["win",null])");
  EXPECT_EQ(All("objective_completed", "hc_obtained"), "[10,7]");
  EXPECT_EQ(log.Take("Didn't call FillBeforeAndGetEventParams(DailyTask)!"), 1);
}

TEST_F(EventCatalogueTest, NamesAnAchievementByItsKindStageAndFilter) {
  schema::AchievementsTableItem achievement{.mechanicType = schema::AchievementMechanicType::COLLECT_COIN,
                                            .type = schema::AchievementType::CITY};
  const schema::AchievementFilter filter{
      .city = "Tokyo", .obstacleType = "None", .carTier = schema::CarTier(2)};
  // The same achievement runs without and with a filter, so the two ids differ by the filter's
  // part alone. Each round completes its event before the next one opens the same type again.
  for (const schema::AchievementFilter* used :
       {static_cast<const schema::AchievementFilter*>(nullptr), &filter}) {
    AnalyticEventObjectiveCollectionAchievement::CompleteBefore(achievement, used, 2, 50);
    AnalyticEventObjectiveCollectionAchievement::Complete(achievement);
  }
  // Stage index 2 is shown as 3 and car tier 2 as 3. The obstacle "None" is left out, while the
  // rare-car condition appears although it wasn't set.
  EXPECT_EQ(All("objective_completed", "objective_id"),
            R"(["city-collect_coin-3","city-collect_coin-3-city_tokyo-rare_car_0-car_tier_3"])");
  // The filter has a tier, but for a CITY achievement it goes into the id and not into the field.
  EXPECT_EQ(
      Last("objective_completed", {"objective_type", "objective_parameter", "stage", "world_name", "tier"}),
      R"(["AchievementExplorer",50,3,"Tokyo",null])");
}

TEST_F(EventCatalogueTest, ReportsPickUpsWithTheirKindsAndATrophyRoadBoxOnce) {
  using Unlock = AnalyticEventContentUnlock;
  const schema::LootboxInfo box{.id = "gold", .gears = 5, .tickets = 1};
  const auto fields = {std::string_view("content_type"), {"reward_id"}, {"reward_type"}, {"hc_spent"}};
  // The 40 coins stand at index 2, the same index that the pick-up below names.
  Profile::Client().analyticsData.Edit().spentCoinsOnBoxTimerSpeedup = std::vector{0, 0, 40};
  Unlock::BeforePickUpLootbox(box);
  Upward<PickUpAnalytics>::Get().PickUpLootbox({}, 2);
  // The box's 5 gears and 1 ticket are reported as kinds without amounts, in a text that itself
  // holds a list.
  EXPECT_EQ(Last("content_unlock", fields), R"(["lootbox","gold","[\"tickets\",\"sc\"]",40])");
  // The pick-up clears the coins it has reported, or the next box at this index would report them
  // again.
  EXPECT_EQ(Profile::Client().analyticsData->spentCoinsOnBoxTimerSpeedup[2], 0);

  // Three "Before" calls are open when one box is picked up. The final list shows a single
  // "trophy_road_box" for them and no second "lootbox".
  Unlock::BeforePickUpTrophyRoadReward();
  Unlock::BeforePickUpTrophyRoadLootbox();
  Unlock::BeforePickUpLootbox(box);
  Upward<PickUpAnalytics>::Get().PickUpLootbox({}, -1);
  Unlock::BeforePickUpWildcard(2);
  Unlock::PickUpWildcard(Analytics::SelectedCar()->BaseId());
  // The wildcard's tier 2 is counted from 1 in its id.
  EXPECT_EQ(Last("content_unlock", {"reward_id"}), R"(["wildcard_T3"])");

  Unlock::BeforePickUpTrophyRoadReward();
  Unlock::PickUpTrophyRoadReward({.awardItemIds = {CarInfo::CarAllList()[0]->id, "Coin#5"}});
  // The kinds don't follow the order of the items: the car was given first, yet "hc" leads.
  EXPECT_EQ(Last("content_unlock", {"reward_type"}), R"(["[\"hc\",\"car\"]"])");
  EXPECT_EQ(All("content_unlock", "content_type"),
            R"(["lootbox","trophy_road_box","wildcard","trophy_road"])");
}

TEST_F(EventCatalogueTest, ReportsARouletteAlsoWhenOtherRewardsComeBeforeItsPrizeIsCollected) {
  using Unlock = AnalyticEventContentUnlock;
  using Global = Unlock::SpecialEvent::Global;
  // Opened first and collected last: its pending state has to outlive two other rewards that are
  // opened and sent in between. The order in the list is that of the pick-ups.
  Global::BeforeRoulettePickUp();
  Global::BeforeBingoTaskPickUp();
  Global::BingoTaskPickUp("7");
  Unlock::BeforeSpecialEventEnds();
  Unlock::PickUpSpacialEventEndReward();
  Global::RoulettePickUp("roulette_left");
  EXPECT_EQ(All("content_unlock", "content_type"), R"(["bingo_task","special_event_end","roulette"])");
}

// Covers the funnel's steps and then the timing of one tutorial step, both driven by calls and not
// by a played race.
TEST_F(EventCatalogueTest, FollowsANewPlayerThroughFunnelAndTutorial) {
  AgeGate::onSetAge.SafetyInvoke();
  AnalyticEventFtueFunnel::OnCampaignRaceStart("1.3");
  AnalyticEventFtueFunnel::OnCampaignRaceEnd("1.1", 0, false);
  AnalyticEventFtueFunnel::OnBlockComplete("CarUpgradeOnCampaignRaceInfoPopup", false);
  // Starting race 1.3 adds no step here, while losing 1.1 does. The last entry shows that a
  // block's name is translated into another text.
  EXPECT_EQ(All("ftue_funnel", "step_name"),
            R"(["coppa_screen","campaign_race_1.1_lose","upgrade_tutorial_finish"])");
  // The funnel's step is also sent as an event with a name of its own, once.
  EXPECT_EQ(SentEvents("ftue_funnel_coppa_screen").size(), 1u);

  AnalyticEventOnboardingStep::StartStep(TutorialStepName::Step2Nitro);
  // Starting the same step again without ending it raises the fail count, which is 2 at the end,
  // and still leads to one event.
  AnalyticEventOnboardingStep::StartStep(TutorialStepName::Step2Nitro);
  PassSeconds(3.5);
  AnalyticEventOnboardingStep::EndStep(TutorialStepName::Step2Nitro, true, 9);  // a part that isn't measured
  AnalyticEventOnboardingStep::EndStep(TutorialStepName::Step2Nitro, true);
  EXPECT_EQ(SentEvents("onboarding_step").size(), 1u);
  // The 3.5 seconds are cut to 3, not rounded to 4.
  EXPECT_EQ(Last("onboarding_step", {"step_name", "fail_count", "time_spent", "onboarding_category"}),
            R"(["nitro",2,3,"Tutorial_race"])");
}

TEST_F(EventCatalogueTest, ReportsWhatHappensInTheMenus) {
  AnalyticEventRate::CompleteBefore(AnalyticEventRate::ShowReason::Race);
  PassSeconds(2.5);
  // Needs the earlier CompleteBefore to measure from; 2.5 seconds are sent as 2.
  AnalyticEventRate::Complete(AnalyticEventRate::ShowReason::Race, AnalyticEventRate::ShowResult::Cancel);
  EXPECT_EQ(Last("rate_us", {"reason", "result", "time_spent"}), R"(["Race","Cancel",2])");

  const schema::Mail mail{.createdAt = 77};
  // Without rewards an error is logged and nothing is sent, so the event at index 0 below belongs
  // to the second call.
  AnalyticEventInbox::OnReadMailWithRewards(mail, {});
  AnalyticEventInbox::OnReadMailWithRewards(mail, {"Coin#3"});
  EXPECT_EQ(log.Take("Need rewards!"), 1);
  EXPECT_EQ(SentEvents("inbox").at(0)["reward_list"].AsText(),
            R"([{"reward_type":"Currency","reward_id":"coin","val":3}])");

  AnalyticEventCCPA::OnBeforeSelectGdpr();
  // Refusing consent is what gives "non_tailored_ads"; the selection is opened first, as with the
  // other paired events.
  AnalyticEventCCPA::OnSelectGdprConsent(schema::TBoolWithNone::False);
  EXPECT_EQ(All("ccpa_setting", "status"), R"(["non_tailored_ads"])");
}

TEST_F(EventCatalogueTest, TellsWhyARaceIsLocked) {
  AnalyticsContextRaceStartDenied context;
  // Nothing has filled the context yet, so no event goes out. The list of reasons below has three
  // entries for four calls of SendEvent.
  context.SendEvent();
  // Both tickets and car are missing here, and the car's reason wins. Tier 4 is the last of the
  // difficulties.
  context.InitForCampaign(false, false, 2, "2.4", 4);
  context.SendEvent();
  EXPECT_EQ(Last("race_start_denied", {"campaign_chapter", "campaign_race_id", "campaign_difficulty"}),
            R"(["2","2.4","legend"])");
  context.InitForDailyChallenge(false, true);
  context.SendEvent();
  context.InitForWeeklyChallenge(true, false);
  context.SendEvent();
  EXPECT_EQ(All("race_start_denied", "reason"), R"(["car_type","tickets","car_tier"])");
  // The same context held chapter 2 before; null shows that a new Init call leaves nothing of the
  // campaign behind.
  EXPECT_EQ(Last("race_start_denied", {"game_mode", "campaign_chapter"}), R"(["weekly_challenge",null])");
}

TEST_F(EventCatalogueTest, ReportsTheStagesOfAConnectionAndThrottlesPingIssues) {
  using Status = AnalyticEventMatchMakingStatus;
  Status::Fire(Status::Stage::MM_Start, true);
  Status::Fire(Status::Stage::MM_End, true);
  Status::SetSessionId("seat");
  // MM_End was the last stage, so the one due next, JoinToServer, is reported as failed under the
  // session id set just before.
  Status::OnServerDisconnect();
  EXPECT_EQ(Last("mm_to_race", {"step_name", "league_session_id", "result", "comment"}),
            R"(["JoinToServer","seat","fail","serverDisconnect"])");
  Status::Fire(Status::Stage::LoadingComplete, true);
  // Adds no fifth event, because a disconnect after LoadingComplete is no longer part of the way
  // into the race.
  Status::OnServerDisconnect();
  EXPECT_EQ(SentEvents("mm_to_race").size(), 4u);

  Status::Fire(Status::Stage::JoinToServer, true);
  // With JoinToServer as the last stage this sends nothing yet. The LoadingComplete below releases
  // it, so RaceStart comes last.
  Status::OnLeagueRaceStart();  // the server accepts the player only now
  Status::Fire(Status::Stage::LoadingComplete, true);
  EXPECT_TRUE(All("mm_to_race", "step_name").ends_with(R"("JoinToServer","LoadingComplete","RaceStart"])"));
  // The session id is still there because the reset follows the sending of RaceStart.
  EXPECT_EQ(Last("mm_to_race", {"step_name", "league_session_id"}), R"(["RaceStart","seat"])");

  // Time passes before each call. The second comes 3 seconds after the first and is dropped; the
  // third comes 6 seconds after the first, beyond the limit of 5, and is sent. A dropped call
  // doesn't restart the wait.
  for (const int seconds : {6, 3, 3}) PassSeconds(seconds), AnalyticEventPingIssue::PingIssue(seconds * 100);
  EXPECT_EQ(All("ping_issue", "ping"), "[600,300]");
}

}  // namespace
}  // namespace zr
