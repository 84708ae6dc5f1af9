#pragma once

#include <exception>
#include <functional>
#include <memory>
#include <vector>

#include "ui/screens/global_events/shop/event_shop_slot.h"

namespace zr::schema {
struct ShopItem;
struct THalloweenShopGetItemsResponse;
}  // namespace zr::schema

namespace zr {

// A slot of the seasonal token shop. It talks to the server itself, and buys without a confirmation.
class HalloweenTokenShopItem : public EventShopSlot {
 public:
  void RepaintAdItem();
  void RepaintPurchaseItem(std::shared_ptr<schema::ShopItem> item, int defaultPrice);
  void OnClick() override { _isPurchaseItem ? Purchase() : WatchVideo(); }
  void OnEnabled() override;

 private:
  const char* AdColor() const override;
  void OnTimerEnd() override;

  int CoinPrice() const;
  void Purchase();
  void WatchVideo();
  void ClaimVideoReward(const std::function<void(const std::exception*)>& done);

  bool _isPurchaseItem = true;
  bool _isBuying = false;  // A refresh that was already on its way may enable the button before the answer.
  std::shared_ptr<schema::ShopItem> _shopItem;
};

// The seasonal event's shop tab: the slot that a video earns, and then the slots that sell for Coin.
class HalloweenTokenShopController : public Component {
 public:
  void Refresh();  // fetches the list

  void OnEnabled() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table) { table.Field("items", &HalloweenTokenShopController::_items); }

 private:
  void FillSlots(const schema::THalloweenShopGetItemsResponse& reply);

  std::vector<Ref<HalloweenTokenShopItem>> _items;
  bool _isAsking = false;
};

}  // namespace zr
