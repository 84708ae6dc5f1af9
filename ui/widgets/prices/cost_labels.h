#pragma once

#include <string>

#include "meta/shop/shop_item_cost.h"
#include "platform/canvas/text/label.h"

namespace zr {

// A price with its currency's icon, red while the player can't pay it. It follows the balance while it is shown. The
// price button, content/ui/widgets/price_button.layout, is made of it.
class UICost : public Component {
 public:
  enum class PriceFormat { OneVlue, TwoValue };  // the amount alone, or "balance/amount"

  int discountPercent = 0;   // by which the amount has been lowered; it counts from the next Set on
  bool isPurchased = false;  // hides the old price
  std::string purchaseId;    // while that purchase is pending, a spinner stands in place of the price

  void Set(const schema::TFund& price);  // its first entry; an empty one leaves the text as it is
  void Set(schema::TCashType type, int count);
  void Set(const ShopItemCost& cost, int multiplier = 1, PriceFormat format = PriceFormat::OneVlue);
  void Set(const std::string& priceText, int count);  // a ready text in place of currency and amount

  schema::TCashType CasheType() const { return _type; }
  int Count() const { return _count; }
  std::string CashIcon() const { return GetIconName(_type); }
  static std::string GetIconName(schema::TCashType type);  // empty, with an error, for a currency without one

  void OnEnabled() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 private:
  void OnChangedCash(schema::TCashType type);
  void Repaint();
  std::string PriceText() const;

  // --- settings ---
  Ref<Label> _text, _textOldCost, _textDiscount;
  Ref<SceneObject> _regularPriceHolder, _discountPriceHolder, _spinner;
  std::string _oldPriceText = "<s>{0}</s>";
  bool _coloredCanSpend = true;

  // --- the price ---
  PriceFormat _format = PriceFormat::OneVlue;
  schema::TCashType _type = schema::TCashType::Coin;
  int _count = 0;
  std::string _priceText;
};

// The price of a shop item as a single label.
class UIItemCost : public Component {
 public:
  void Set(std::string_view shopItemId);  // does nothing for an unknown item
  void Set(const ShopItemPtr& item) { Set(ShopItemCost(item, ShopSection::None)); }
  void Set(const ShopItemCost& cost);
  void DisableColor() { _colored = false; }
  void UpdateItem();

  void OnEnabled() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 private:
  void OnChangedCash(schema::TCashType type);

  Ref<Label> _text;
  Ref<SceneObject> _spinner;  // for the time in which the item is being bought
  bool _colored = true;       // red while the player can't pay it
  ShopItemCost _itemCost;
};

}  // namespace zr
