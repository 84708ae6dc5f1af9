#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "meta/shop/shop_items.h"
#include "schema/types/common.h"
#include "services/events/economy/shop_section.h"

namespace zr {

struct SkinShopItem;

// The price of one shop item in one of the game's currencies, and the way to pay it. An item whose price is in no
// currency, or in several, costs 0 Money.
class ShopItemCost {
 public:
  using Drops = std::vector<std::shared_ptr<schema::TItems>>;  // one entry for each box

  ShopItemCost() = default;
  ShopItemCost(const ShopItemPtr& item, ShopSection section) { Set(item, section); }
  ShopItemCost(schema::TCashType cashType, int cost) : _cashType(cashType), _cost(cost) {}
  ShopItemCost(const SkinShopItem& skin, ShopSection section);
  void Set(const ShopItemPtr& item, ShopSection section);

  const std::string& ProductId() const { return _productId; }
  const ShopItemPtr& ShopItem() const { return _shopItem; }  // null for a bare price and for a skin
  ShopSection GetShopSection() const { return _shopSection; }
  schema::TCashType CashType() const { return _cashType; }
  int Cost() const { return _cost; }  // before any discount
  int CostWithDiscount() const;       // what is shown, tested against the balance, and charged
  std::string PriceLabel() const { return std::to_string(CostWithDiscount()); }
  bool CanSpend(int count = 1) const;

  // The server tests the balance. A payment that is refused or lost changes nothing and calls only `onFail`, as does one
  // that begins while another purchase awaits its answer.
  void Pay(std::function<void()> onSuccess, std::function<void()> onFail = {}) const {
    Pay(1, std::move(onSuccess), std::move(onFail));
  }
  void Pay(int count, std::function<void()> onSuccess, std::function<void()> onFail = {}) const;
  // One box or ten.
  void PayLootbox(int count,
                  std::function<void(const Drops& drop, const Drops& expectedDrop)> onSuccess) const;

 private:
  std::function<void()> BeginPayment(int count) const;  // gives what ends the wait
  void ReportExpense(int count) const;

  std::string _productIdForAnalytics, _productId;
  ShopItemPtr _shopItem;
  ShopSection _shopSection = ShopSection::None;
  schema::TCashType _cashType = schema::TCashType::Coin;
  int _cost = 0;
  std::optional<int> _discountedCost;
};

}  // namespace zr
