#pragma once

#include "ui/screens/global_events/bazaar/bazaar_tab.h"

namespace zr {

class UniqueGlobalEvent;

// The bazaar tab of the global event's hub. Cars and skins are bought in the 3D view. There is a cell of parts for
// each tier of which the player owns a car.
class UIGlobalEventBazaar : public BazaarTab<schema::TGEShopItem, UIGlobalEventCarItem, UIGlobalEventItem> {
 public:
  void UpdateEvent();
  static std::vector<schema::CarTier> GetCarTiers();  // in the order of the player's cars

  static bool CheckAvailableItems(const schema::TGEShopItem& offer);
  bool CheckHaveCurrency(const schema::TGEShopItem& offer) const;  // or else leads to where it is earned
  void OnBuyItem(const OfferPtr& offer) override;
  void OnViewCar(const OfferPtr& offer);

  void OnEnabled() override;

 private:
  EventBazaar<schema::TGEShopItem>* Bazaar() const override;
  bool NeedReInitTiers() override;
  PartsPlan PlanParts(const Offers& offers) const override;
  void OnCarClick(const OfferPtr& offer) override { OnViewCar(offer); }
  void Buy(const OfferPtr& offer, std::function<void()> onBought);

  std::vector<schema::CarTier> _curTiers;
  Ref<UniqueGlobalEvent> _event;
};

}  // namespace zr
