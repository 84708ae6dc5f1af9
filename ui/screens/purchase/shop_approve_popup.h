#pragma once

#include "ui/framework/screens/base_screen.h"
#include "ui/screens/purchase/shop_approve_item.h"

namespace zr {

class ShopApproveContent;

// Asks before a purchase. Its button pays, or leads to the shop's tab of the currency that the player lacks. The buy
// action runs once the payment has succeeded.
class ShopApprovePopUp : public SimpleScreen<ShopApprovePopUp> {
 public:
  using ShopType = ShopApproveItem::ShopType;
  struct ContentPart {
    ShopType type = ShopType::Unknown;
    Ref<ShopApproveContent> frame;
    static void Describe(FieldTable& table);
  };

  static void Approve(const ShopItemCost& cost, std::function<void()> onBuy) {
    Approve(ShopApproveItem(cost), std::move(onBuy));
  }
  static void Approve(ShopApproveItem item, std::function<void()> onBuy);
  // The buy action itself has the server take the price.
  static void Approve(const std::string& reward, const schema::TFund& price, std::function<void()> onBuy);

  Routine RepaintAsync() override;
  static void Describe(FieldTable& table);

 private:
  std::vector<ContentPart> _parts;  // the first serves every type that has none of its own

  ShopApproveItem _item;
  std::function<void()> _onBuy;
};

}  // namespace zr
