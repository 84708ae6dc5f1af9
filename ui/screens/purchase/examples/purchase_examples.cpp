/*
 * Registers example showings of the purchase approval popup: one real shop item, and rewards
 * priced in coins that lead to different layouts.
 */
#include "schema/enumerations/common.h"
#include "schema/types/economy.h"
#include "ui/examples/screen_examples.h"
#include "ui/screens/purchase/shop_approve_popup.h"

namespace zr {

namespace {

// The fund holds a single amount, so that amount becomes the price shown.
Routine ApproveForCoins(std::string reward, int64_t coins) {
  schema::TFund price;
  price.values.Edit()[schema::TCashType::Coin] = coins;
  co_return ShopApprovePopUp::Approve(reward, price, {});
}

// The constant exists so that the examples are registered during static initialisation.
const bool purchaseExamplesAdded = AddScreenExamples({
    {"ShopApprovePopUp", "",
     []() -> Routine {
       co_return ShopApprovePopUp::Approve(
           ShopItemCost(ShopItems::GetItem("tickets_5"), ShopSection::Tickets), {});
     }},
    {"ShopApprovePopUp", "too_dear", [] { return ApproveForCoins("Whiskdash#20", 99'000); }},
    {"ShopApprovePopUp", "material", [] { return ApproveForCoins("SportSpecial#5", 30); }},
    {"ShopApprovePopUp", "box", [] { return ApproveForCoins("small_box_1", 60); }},
});

}  // namespace

}  // namespace zr
