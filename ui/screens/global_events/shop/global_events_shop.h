#pragma once

#include <vector>

#include "meta/global_events/shop/global_event_shop_controller.h"
#include "ui/screens/global_events/shop/event_shop_slot.h"

namespace zr {

// A slot of a global event's shop. A priced item is confirmed first. The button is off until the next price is known.
class UIGlobalEventsShopItem : public EventShopSlot {
 public:
  void Repaint(GlobalEventShopController::ItemState state);
  void OnClick() override;

  // These lead to where the currency is earned.
  static void OpenShop(schema::TCashType currency);
  static void OpenShop(schema::TGECurrency currency);

  void OnPurchaseSuccess();
  void OnPurchaseFail();

 private:
  const char* AdColor() const override;
  void OnTimerEnd() override { Repaint(_state); }

  bool IsVideo() const { return _state.priceType == schema::TGEPriceType::Advertisement; }
  std::string PriceIcon() const;
  void PurchaseForVideo();
  void PurchaseForCurrency();
  void Purchase(const std::string& id, std::function<void(const std::exception*)> onAnswer = {});

  GlobalEventShopController::ItemState _state;
};

// The shop tab of the global event's hub.
class UIGlobalEventsShop : public Component {
 public:
  void Repaint();

  void OnEnabled() override;
  void OnDisabled() override {
    GlobalEventShopController::onUpdate.Remove(this, &UIGlobalEventsShop::Repaint);
  }
  static void Describe(FieldTable& table) { table.Field("items", &UIGlobalEventsShop::_items); }

 private:
  std::vector<Ref<UIGlobalEventsShopItem>> _items;
};

}  // namespace zr
