/*
 * Checks the shop's rules against a profile and configuration that the tests fill in themselves,
 * then one purchase and one renewal of skins in a running game. The first three tests call the
 * lookup functions directly; the last waits for the replies before it looks at the results.
 */
#include <algorithm>

#include "meta/shop/buy_skins_manager.h"
#include "meta/shop/daily_deals.h"
#include "meta/shop/shop_discount_data.h"
#include "meta/shop/shop_items.h"
#include "meta/tests/economy_fixture.h"
#include "meta/upward/shop_screens.h"
#include "server/calls/developer_calls.h"
#include "server/profile/subscription_state.h"

namespace zr {

namespace {

using schema::TCashType;
using ShopTest = EconomyTest;

// Of the four prices the first is covered by the 100 Coin, the second counts as Gear and isn't,
// and the last two, in two currencies and in none, give no answer.
TEST_F(ShopTest, SendsAPlayerWhoCannotPayToTheMissingCurrency) {
  struct Shop : Living, ShopScreens::Absent {
    void OpenAtCurrency(TCashType type) override { opened.push_back(type); }
    std::vector<TCashType> opened;
  } shop;
  StartOffline();
  Upward<ShopScreens>::Offer(&shop);
  ChangeProfile(
      [](schema::ServerProfile& profile) { profile.fund.Edit().values.Edit()[TCashType::Coin] = 100; });
  std::vector<bool> answers;
  for (const ShopItemPtr& item : Rows<schema::ShopItem>({{.priceGold = 100},
                                                         {.priceGold = 1, .priceItems = {"Gear#5"}},
                                                         {.priceGold = 1, .priceGear = 1},
                                                         {}}))
    ShopItemPrice::CheckEnoughCashOrOpenShop(item, [&](bool isEnough) { answers.push_back(isEnough); });
  EXPECT_EQ(answers, (std::vector{true, false}));
  EXPECT_EQ(shop.opened, std::vector{TCashType::Gear});
}

// The card's 15 percent of 250 is 37 after rounding down, hence 213. One second past the expiry
// the full price is back, although CurrentCard still names the second card, so GetDiscount has to
// ask IsActive as well.
TEST_F(ShopTest, AMonthlyCardGivesItsDiscountWhileItRuns) {
  StartOffline();
  Config().shopItems = Rows<schema::ShopItem>({{.id = "box", .priceGold = 250}});
  Config().subscriptions = Rows<schema::MonthlyCard>(
      {{.shopItemId = "first"}, {.shopItemId = "second", .discountOnAllGoldPurchases = 15}});
  Profile::Server().subscriptions =
      Rows<schema::Subscription>({{.id = "first", .expirationTime = Timestamp("04.03.2021 12:00:00")},
                                  {.id = "second", .expirationTime = Timestamp("06.03.2021 12:00:00")}});
  EXPECT_EQ(ShopDiscountData::GetDiscount("box")->priceWithDiscount, 213);
  SetTime("06.03.2021 12:00:01");
  EXPECT_EQ(ShopDiscountData::GetDiscount("box")->priceWithDiscount, 250);
  EXPECT_EQ(*SubscriptionState::CurrentCard()->shopItemId, "second");
}

TEST_F(ShopTest, TheSpecialDealComesLastAndKeepsItsIndex) {
  const schema::TDailySection section{
      .generatedItems = Rows<schema::TGeneratedDailyItem>(
          {{.item = "A", .purchased = true}, {.item = "SpecialDailyDeal"}, {.item = "B"}})};
  // The list becomes A, B, special, with the indexes 0, 2, 1.
  const std::vector<DailyDeal> deals = ListDailyDeals(section);
  EXPECT_EQ(deals.at(1).itemIdx, 2);
  EXPECT_TRUE(deals.at(1).IsFree());
  EXPECT_EQ(deals.at(2).itemIdx, 1);
  EXPECT_FALSE(deals.at(2).IsFree());
  // One of three is bought, and two are needed.
  EXPECT_FALSE(IsSpecialDealReady(section) || IsSpecialDealWaiting(section));
  // The deals share their items with the section, so the change shows there too.
  deals[1].item->purchased = true;
  EXPECT_TRUE(IsSpecialDealReady(section) && IsSpecialDealWaiting(section));
  deals[2].item->purchased = true;
  EXPECT_FALSE(IsSpecialDealWaiting(section));
}

TEST_F(ShopTest, SellsASkinAndDoesNotPesterAServerThatIsLate) {
  ASSERT_NO_FATAL_FAILURE(StartMidGame());
  BuySkinsManager& shop = *BuySkinsManager::Instance();
  const auto offered = std::ranges::find(shop.SkinItems(), false, &SkinShopItem::isBought);
  ASSERT_NE(offered, shop.SkinItems().end());
  // A copy, since the purchase may rebuild the list that the iterator points into.
  const SkinShopItem skin = *offered;
  server::CheatAdd(skin.priceItem);
  shop.TryToPurchaseSkin(skin.slotIndex, {});
  Settle();
  EXPECT_TRUE(Profile::HasCar(skin.carId));
  EXPECT_TRUE(shop.SkinItems().at(size_t(skin.slotIndex)).isBought);

  log.Allow("current time is ahead");  // the challenges find the server late too
  int updates = 0;
  shop.onStateUpdated.Add(&shop, [&] { updates++; });
  // Moves the clock straight to the renewal instead of waiting for it.
  UnbiasedTime::SetServerTime(UnbiasedTime::Now() + std::chrono::seconds(shop.SecondsToUpdate()));
  ASSERT_TRUE(FramesUntil([&] { return updates > 0; }));
  EXPECT_FALSE(FramesUntil([&] { return updates > 1; }, 5));
}

}  // namespace

}  // namespace zr
