/*
 * Drives purchases through the real popup and compares the player's money and tokens before and
 * after. The fixture starts in mid-game and counts in one field how often a buy action has run,
 * whether it came from the popup or from a direct payment. Payments finish some frames after the
 * click, so the tests let frames pass before they judge the count. The last test needs no screen
 * and checks a line of text about a box.
 */
#include "schema/types/lootboxes.h"
#include "server/profile/profile.h"
#include "ui/screens/purchase/shop_approve_content.h"
#include "ui/screens/purchase/shop_approve_popup.h"
#include "ui/screens/shop/shop_screen_with_tabs.h"
#include "ui/tests/screen_driver.h"
#include "ui/widgets/prices/cost_labels.h"

namespace zr {

namespace {

struct Purchase : ScreenTest {
  int bought = 0;

  void SetUp() override { ASSERT_NO_FATAL_FAILURE(StartMidGame()); }
  void Approve(ShopApproveItem item) {
    ShopApprovePopUp::Approve(std::move(item), [this] { ++bought; });
    Pass(0.6f);
  }
  static ShopItemCost SteelToken() { return {ShopItems::GetItem("Tokens_Steel"), ShopSection::Tokens}; }
  static std::string PriceText() { return Find("UICost.text")->Get<Label>()->text; }
};

TEST_F(Purchase, PaysOnceForADoubleTap) {
  const int coins = Profile::Coins(), tokens = Profile::GetCashByType(schema::TCashType::SteelToken);
  Approve(ShopApproveItem(SteelToken()));
  // This colour marks a price that the player cannot afford. The test with too little money
  // expects to find it.
  EXPECT_EQ(PriceText().find("#EC1C26"), std::string::npos);
  const Ref<Button> buy = Find("ShopApproveContentCommon.buyBtn")->Get<Button>();
  Click("ShopApproveContentCommon.buyBtn");
  buy->Click();
  // A third attempt, past the popup, while the first payment is still under way. It must neither
  // charge nor call back.
  SteelToken().Pay([this] { ++bought; });
  ASSERT_TRUE(FramesUntil([&] { return bought > 0; }));
  // Leaves time for a late second callback, which the count below would reveal.
  Pass(0.5f);
  EXPECT_EQ(bought, 1);
  EXPECT_EQ(Profile::Coins(), coins - SteelToken().Cost());
  EXPECT_EQ(Profile::GetCashByType(schema::TCashType::SteelToken), tokens + 1);
  EXPECT_FALSE(ShopApprovePopUp::InStack());
}

TEST_F(Purchase, LeadsToTheShopWhenMoneyIsShort) {
  ShopApproveItem item(SteelToken());
  // One coin more than the player owns is the smallest price that is out of reach.
  item.cashAmount = Profile::Coins() + 1;
  Approve(item);
  EXPECT_NE(PriceText().find("#EC1C26"), std::string::npos);
  Click("ShopApproveContentCommon.buyBtn");
  EXPECT_TRUE(Stack().IsTop<ShopScreenWithTabs>());
  EXPECT_EQ(bought, 0);
  EXPECT_EQ(SteelToken().GetShopSection(), ShopSection::Tokens);
  // Integer division rounds down: with 100 coins, three at 33 cost 99 and fit, while three at 34
  // cost 102 and do not.
  EXPECT_TRUE(ShopItemCost(schema::TCashType::Coin, Profile::Coins() / 3).CanSpend(3));
  EXPECT_FALSE(ShopItemCost(schema::TCashType::Coin, Profile::Coins() / 3 + 1).CanSpend(3));
}

TEST_F(Purchase, LeavesAnEventsPriceToItsCaller) {
  Approve({"Gear", 500, "Gears", "", 40, schema::TCashType::Money, ShopApproveItem::ShopType::Unknown,
           "40 candies"});
  // No frames pass before the count is checked, so the action has to run within the click itself.
  Click("ShopApproveContentCommon.buyBtn");
  EXPECT_EQ(bought, 1);
}

TEST_F(Purchase, ARefusalCallsNobodyBackAndEndsTheWait) {
  SteelToken().Pay(Profile::Coins(), [this] { ++bought; });
  int refusals = 0;
  ASSERT_TRUE(FramesUntil([&] { return (refusals += log.Take("Cannot buy item by id: Tokens_Steel")) > 0; }));
  // After the refusal, a callback still has time to arrive. One active screen at the end means
  // that no wait popup is left.
  Pass(2.5f);
  EXPECT_EQ(bought, 0);
  EXPECT_EQ(Stack().ActiveScreenCount(), 1);
}

TEST(PurchaseOfABox, GivesTheFirstTierWhatTheOthersLeave) {
  // Of 10 parts, tier 3 takes 2 and tier 2 takes 3, which leaves 10 - 2 - 3 = 5 for tier 1. No
  // maximum is given for tier 4, so its icon must be absent.
  const std::string line = ShopApproveContentLootbox::PartsByTierLine(
      {.totalModelParts = 10, .maxPartsTier3 = 2, .maxPartsTier2 = 3});
  for (const char* entry : {"1\"> <font=\"Oswald Bold SDF\">5<", "2\"> <font=\"Oswald Bold SDF\">3<",
                            "3\"> <font=\"Oswald Bold SDF\">2<"})
    EXPECT_NE(line.find(entry), std::string::npos) << entry;
  EXPECT_EQ(line.find("icon_tier_4"), std::string::npos);
}

}  // namespace

}  // namespace zr
