/*
 * Checks which offers a player is shown, in what order, and how purchases, the clock and finished
 * races change that. Most tests pass records to Grant, which swaps the configuration, sends
 * matching statuses through OfferUpdates and returns the ids that OffersHelper then lists. Time is
 * moved with SetTime, after which the helper is asked again. The test of daily deliveries goes
 * another way and writes a subscription straight into the profile.
 */
#include <algorithm>

#include "foundation/saves/local_saves.h"
#include "meta/offers/campaign_offers.h"
#include "meta/offers/offers_helper.h"
#include "meta/tests/economy_fixture.h"
#include "meta/upward/garage_offer_gate.h"
#include "platform/core/application.h"
#include "schema/enumerations/offers.h"
#include "schema/enumerations/shop.h"
#include "schema/types/offers_calls.h"
#include "server/upward/offer_updates.h"

namespace zr {

namespace {

using schema::CarBaseId;
using schema::TOffer;
using schema::TOfferState;
using enum schema::TOfferType;

class OffersTest : public EconomyTest {
 protected:
  void SetUp() override {
    StartOffline();
    SceneObject::Create("Offers").Add<OffersHelper>();
  }

  // Grants each offer for a week from the start of today, and gives the ids of the current offers.
  static std::string Grant(std::initializer_list<TOffer> records,
                           const std::vector<std::string>& purchased = {}) {
    // The records have to be in place before the statuses go out, because each status refers to
    // its record by id.
    Config().offers = Rows(records);
    Config().offersPriority.Clear();
    OfferStatuses statuses;
    // Each status begins at midnight on 05.03.2021 and lasts 7 days, so it runs out on 12.03.2021;
    // tests that move the clock after a grant stay before that.
    for (const TOffer& record : records)
      statuses.push_back(std::make_shared<schema::TOfferStatus>(
          schema::TOfferStatus{.id = record.id,
                               .time = Timestamp("05.03.2021 00:00:00"),
                               .state = std::ranges::count(purchased, *record.id) ? TOfferState::purchased
                                                                                  : TOfferState::available,
                               .type = record.type,
                               .activePeriod = 7 * secondsPerDay,
                               .offerPrefabId = record.id}));
    Upward<OfferUpdates>::Get().OnUpdateEvent({.offerStatusList = statuses});
    return CurrentIds();
  }

  static std::string CurrentIds() {
    std::string ids;
    // Every id is followed by a space, so expected lists end in one and an empty string means that
    // no offer is current.
    for (const OfferPtr& offer : OffersHelper::CurrentOffers()) ids += offer->Id() + " ";
    return ids;
  }
};

TEST_F(OffersTest, HidesWhatIsNotForThisPlayer) {
  // With this car owned, the record for its owners is shown and the one for players without it is
  // hidden.
  Profile::Instance()->AddCar(CarBaseId::Slugward_V02);
  // Each row puts one rule to the test and is granted alone. The last two differ just in their
  // end: on 05.03.2021 an offer that ends that same day is still shown, one that ended on 04.03
  // isn't.
  for (const auto& [record, isShown] : std::vector<std::pair<TOffer, bool>>{
           {{.minClientVersion = std::string(Application::version)}, true},
           {{.maxClientVersion = "1.0"}, false},
           {{.minClientVersion = "99.0.0"}, false},
           {{.onlyForPlatform = "Standalone"}, true},
           {{.onlyForPlatform = "android"}, false},
           {{.audiences = {"GroupX"}}, false},
           {{.testGroup = "C"}, false},
           {{.onlyForPlayersWithCar = {CarBaseId::Slugward_V02}}, true},
           {{.onlyForPlayerWithoutCar = {CarBaseId::Slugward_V02}}, false},
           {{.type = fixed_date, .startDate = "01.03.2021", .endDate = "05.03.2021"}, true},
           {{.type = fixed_date, .startDate = "01.03.2021", .endDate = "04.03.2021"}, false}}) {
    // The rows carry no id and are const here, so a copy gets the name that the expected list
    // contains.
    TOffer named = record;
    named.id = "a";
    EXPECT_EQ(Grant({named}), isShown ? "a " : "") << schema::ToText(record);
  }
}

TEST_F(OffersTest, AMalformedRecordCostsOnlyItsOwnOffer) {
  // February has no 31st day, and "new" can't be compared as a version. Both bad records come
  // before the good one, which shows that a failure doesn't end the pass.
  EXPECT_EQ(Grant({{.id = "date", .type = fixed_date, .startDate = "31.02.2021", .endDate = "05.03.2021"},
                   {.id = "version", .minClientVersion = "new"},
                   {.id = "good"}}),
            "good ");
  EXPECT_EQ(log.Take("The offer 'date' has no valid dates"), 1);
  EXPECT_EQ(log.Take("Can't compare offer version: offerPrefabId=version"), 1);
}

TEST_F(OffersTest, OrdersOffersAndAppliesTheRulesBetweenThem) {
  const std::initializer_list<TOffer> offers = {
      {.id = "weekly", .type = weekly_pack},
      {.id = "waits", .type = daily_vehicle_pack, .afterStarterPacks = true},
      {.id = "daily", .type = daily_resource_pack},
      {.id = "gold", .type = glint_gold},
      {.id = "starter", .type = beginner_pack2},
      {.id = "unlisted", .type = car_skin}};
  // "waits" is missing because a starter pack is current.
  EXPECT_EQ(Grant(offers), "unlisted starter gold daily weekly ");
  OffersHelper::OnOfferAutoOpening(OffersHelper::FindOfferById("gold"));
  // Gold has gone after its automatic opening. Of the two purchased offers the weekly one
  // disappears, while the daily one stays in the list.
  EXPECT_EQ(Grant(offers, {"daily", "weekly"}), "unlisted starter daily ");
  EXPECT_EQ(OffersHelper::CurrentPurchasedOffers().size(), 2u);
  EXPECT_EQ(LocalSaves::Saves().startedOffers, (std::vector<std::string>{"unlisted", "starter", "daily"}));
  // Entries 1 and 3 are "waits" and "gold". On the next day gold is shown again, and without a
  // starter pack nothing holds "waits" back.
  SetTime("06.03.2021 00:00:00");
  EXPECT_EQ(Grant({offers.begin()[1], offers.begin()[3]}), "gold waits ");
}

TEST_F(OffersTest, AClosedGateLetsOnlyEarlyOffersThroughAndPushesWaitForTheGarage) {
  struct Gate : Living, GarageOfferGate {
    bool CanShowOffers() const override { return false; }
  } gate;
  Upward<GarageOfferGate>::Offer(&gate);
  SceneObject& helper = OffersHelper::Instance()->Object();
  // An inactive helper lists nothing, not even the upgrade that the gate lets through. Once it is
  // active again the upgrade appears, while the skin and the starter pack stay held back.
  helper.SetActive(false);
  EXPECT_EQ(Grant({{.id = "skin", .type = car_skin},
                   {.id = "starter", .type = beginner_pack1, .trigger = "race_1_1"},
                   {.id = "upgrade", .type = upgrade_pack}}),
            "");
  helper.SetActive(true);
  EXPECT_EQ(CurrentIds(), "upgrade ");
}

TEST_F(OffersTest, TheWeeklyPackGoesFirstOnItsDaysUntilItHasOpened) {
  // The trigger covers the first and the last day of the period, here 05.03 and 11.03. On 08.03,
  // in between, the starter pack goes first.
  Grant({{.id = "starter", .type = beginner_pack1},
         {.id = "weekly", .type = weekly_pack, .trigger = "1,Last"}});
  auto firstAt = [](const char* time) {
    SetTime(time);
    return OffersHelper::GetCurrentPriorityOffer({beginner_pack1, weekly_pack})->Id();
  };
  EXPECT_EQ(firstAt("05.03.2021 23:00:00"), "weekly");
  EXPECT_EQ(firstAt("08.03.2021 12:00:00"), "starter");
  EXPECT_EQ(firstAt("11.03.2021 01:00:00"), "weekly");
  // It is still the last day an hour later, so the opening alone takes the weekly pack's
  // precedence away.
  OffersHelper::OnOfferAutoOpening(OffersHelper::FindOfferById("weekly"));
  EXPECT_EQ(firstAt("11.03.2021 02:00:00"), "starter");
}

TEST_F(OffersTest, SuperOffersLastWhileASingleOneIsLeft) {
  auto super = [](const char* id, const char* group) {
    return TOffer{
        .id = id, .type = super_offer, .startDate = "01.03.2021", .endDate = "09.03.2021", .group = group};
  };
  // The groups a, b and c decide the positions, not the order of this list, so the offer named
  // last by its group is the bundle.
  const std::initializer_list<TOffer> set = {super("bundle", "c"), super("first", "a"), super("second", "b")};
  // "second" is the one single offer left, and that is enough to keep the set available. What is
  // returned is still the offer in the first position, although it has been bought.
  Grant(set, {"first", "bundle"});  // which goes with the first of its cars
  EXPECT_EQ(OffersHelper::Instance()->GetSuperOffers().GetSuperOffer()->Id(), "first");
  // With both single offers bought, the bundle alone doesn't keep the set going.
  Grant(set, {"first", "second"});
  EXPECT_FALSE(OffersHelper::GetCurrentPriorityOffer({super_offer}));
}

TEST_F(OffersTest, TheChapterScreenShowsOneOfferAfterARace) {
  Grant({{.id = "upgrade", .type = upgrade_pack},
         {.id = "starter", .type = beginner_pack1, .trigger = "Race_2"},
         {.id = "car", .type = campaign_new_car}});
  CampaignOffers::ShowProcessor processor;
  // One processor serves every call, so each Init has to replace what the previous race left
  // behind.
  auto choose = [&](std::optional<std::string> race, bool isChapterComplete) {
    const CampaignOffers::RewardSequenceStatus status{isChapterComplete};
    processor.Init(race);
    processor.Process(&status);
    return processor.OfferType();
  };
  // A complete chapter puts the new car first. Otherwise the starter pack wins after its own race,
  // where "race_2" matches "Race_2" despite the capital, and the upgrade is left for other races.
  EXPECT_EQ(choose("race_2", true), campaign_new_car);
  EXPECT_EQ(choose("race_2", false), beginner_pack1);
  EXPECT_EQ(choose("race_3", false), upgrade_pack);
  // Without a race there is no offer, and the upgrade chosen just before must not linger.
  choose(std::nullopt, false);
  EXPECT_FALSE(processor.IsOfferExists());
}

TEST_F(OffersTest, MissedDeliveriesAddUpUntilTheEnd) {
  // The same object is used for all steps, so its answers have to follow the profile and the
  // clock.
  const DailyVaziruruOffer& offer = *OffersHelper::GetDailyVaziruruOffer();
  struct Case {
    const char *now, *lastClaim;
    int days;
    bool isActive;
  };
  // Calendar days count, not spans of 24 hours: at 09:00 on 03.03 three deliveries are due, though
  // only 47 hours have passed since the start. Nothing is added after the expiry on 07.03, so a
  // claim on 05.03 leaves two days even on 20.03. A last claim in 1970 means that nothing has been
  // claimed.
  for (const Case& step : {Case{"01.03.2021 11:00:00", "01.01.1970 00:00:00", 1, true},
                           Case{"03.03.2021 09:00:00", "01.01.1970 00:00:00", 3, true},
                           Case{"05.03.2021 12:00:00", "02.03.2021 13:00:00", 3, true},
                           Case{"05.03.2021 12:00:00", "05.03.2021 01:00:00", 0, true},
                           Case{"20.03.2021 12:00:00", "05.03.2021 01:00:00", 2, true},
                           Case{"20.03.2021 12:00:00", "07.03.2021 01:00:00", 0, false}}) {
    SetTime(step.now);
    ChangeProfile([&](schema::ServerProfile& profile) {
      profile.dailyRewardSubscriptions =
          Rows<schema::TDailyRewardSubscription>({{.startTimeSec = Timestamp("01.03.2021 10:00:00"),
                                                   .expirationTimeSec = Timestamp("07.03.2021 23:00:00"),
                                                   .lastRewardReceivedSec = Timestamp(step.lastClaim),
                                                   .sourceType = schema::TDailyRewardType::VaziruruDelivery,
                                                   .sourceId = "delivery",
                                                   .rewards = {"Coin#15"}}});
    });
    EXPECT_EQ(offer.CurrentRewardVaziruru(), 15 * step.days) << step.now << " after " << step.lastClaim;
    EXPECT_EQ(offer.IsActive(), step.isActive);
  }
  // The total covers the seven calendar days from 01.03 to 07.03, 105 coins, whatever has been
  // claimed.
  EXPECT_EQ(offer.DailyRewardVaziruruTotal(), 7 * 15);
  EXPECT_EQ(offer.ShopItemId(), "delivery");  // what a claim is reported as
}

}  // namespace

}  // namespace zr
