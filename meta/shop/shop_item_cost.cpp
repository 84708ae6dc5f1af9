/*
 * Fixes what an item costs, with its discount, and carries a payment from the tap to the server's
 * answer. Pay and PayLootbox share one course: they stop if a purchase is pending, call
 * BeginPayment, send the request, and on success end the wait first, then tell the caller and
 * report income and expense. In Pay, a failed answer ends the wait without reporting.
 */
#include "meta/shop/shop_item_cost.h"

#include "meta/shop/buy_skins_manager.h"
#include "meta/shop/pending_purchase.h"
#include "meta/shop/shop_discount_data.h"
#include "platform/core/log.h"
#include "server/calls/lootbox_calls.h"
#include "server/calls/shop_calls.h"
#include "server/profile/profile.h"
#include "server/upward/wait_popup.h"
#include "services/events/economy/analytic_event_expense.h"
#include "services/events/economy/analytic_event_income.h"

namespace zr {

ShopItemCost::ShopItemCost(const SkinShopItem& skin, ShopSection section)
    : _productIdForAnalytics(skin.Id()), _shopSection(section), _cashType(schema::TCashType::Money) {
  if (skin.priceItem.empty()) return;
  const CashAmount price = Currencies::GetCashFromItem(skin.priceItem, false).value_or(CashAmount{});
  _cashType = price.type;
  _cost = price.amount;
}

void ShopItemCost::Set(const ShopItemPtr& item, ShopSection section) {
  _productId = item->id;
  // Boxes are reported under the first thing they drop, and under their own id when that is absent
  // or empty.
  const bool isNamedByBox =
      section == ShopSection::Boxes && !item->dropItemsIds.empty() && !item->dropItemsIds[0].empty();
  _productIdForAnalytics = isNamedByBox ? item->dropItemsIds[0] : _productId;
  _shopItem = item;
  _shopSection = section;
  const CashAmount price = ShopItemPrice::GetPrice(item).TryExtractSingleCurrency().value_or(
      CashAmount{schema::TCashType::Money, 0});
  _cashType = price.type;
  _cost = price.amount;
  // An item without a discount resets the field, so a price that is set again doesn't keep the
  // former one's.
  const auto discount = ShopDiscountData::GetDiscount(_productId);
  _discountedCost = discount ? std::optional(*discount->priceWithDiscount) : std::nullopt;
}

int ShopItemCost::CostWithDiscount() const { return _discountedCost.value_or(_cost); }

bool ShopItemCost::CanSpend(int count) const {
  // Widened before multiplying: ten at 300,000,000 make 3,000,000,000, more than an int holds.
  return Profile::CanSpendCash(_cashType, int64_t(count) * CostWithDiscount());
}

std::function<void()> ShopItemCost::BeginPayment(int count) const {
  constexpr float waitPopupDelay = 2;  // seconds
  LogInfo("Attempt to buy product with id `{0}` count: {1}", _productId, count);
  AnalyticEventExpense::BeforeExpense();
  AnalyticEventIncome::BeforeIncome();
  // Both calls run now, while the closure is built, so the purchase counts as pending before the
  // request leaves.
  return [hidePopup = Upward<WaitPopup>::Get().TimeoutAware(waitPopupDelay),
          endPurchase = PendingPurchase::Begin(_productId)] {
    hidePopup();
    endPurchase();
  };
}

void ShopItemCost::ReportExpense(int count) const {
  // Ten of a product `box` are reported as `box#10`, a single one as plain `box`.
  AnalyticEventExpense::Expense(
      _shopSection, count < 2 ? _productIdForAnalytics : Format("{0}#{1}", _productIdForAnalytics, count),
      _cashType, CapAmount(int64_t(count) * CostWithDiscount()));
}

// The replies work on a copy, because the screen that owns this price may be gone by then.
void ShopItemCost::Pay(int count, std::function<void()> onSuccess, std::function<void()> onFail) const {
  // Tested before BeginPayment, because there is room for one pending id and a second Begin would
  // overwrite it.
  if (PendingPurchase::Exists()) return onFail ? onFail() : void();
  const auto done = BeginPayment(count);
  server::BuyFunds(_productId, _cashType, count)
      .OnResult([cost = *this, count, done, onSuccess] {
        // Ends the wait first, so that onSuccess can start another purchase without being turned
        // away as pending.
        done();
        if (onSuccess) onSuccess();
        AnalyticEventIncome::LogOnPurchase(cost._shopSection, cost._productId,
                                           cost._shopItem ? *cost._shopItem->dropItemsIds : ItemList(),
                                           count);
        cost.ReportExpense(count);
      })
      .OnError([done, onFail] {
        done();
        if (onFail) onFail();
      });
}

void ShopItemCost::PayLootbox(int count, std::function<void(const Drops&, const Drops&)> onSuccess) const {
  if (PendingPurchase::Exists()) return;
  const auto done = BeginPayment(count);
  const auto onBought = [cost = *this, count, done, onSuccess](const Drops& drop, const Drops& expectedDrop) {
    done();
    if (onSuccess) onSuccess(drop, expectedDrop);
    AnalyticEventIncome::LogOnPurchase(cost._shopSection, cost._productId, drop, count);
    cost.ReportExpense(count);
  };
  server::BuyLootbox(_productId, count, Profile::Instance().Get(), onBought, done);
}

}  // namespace zr
