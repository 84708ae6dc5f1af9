#pragma once

#include "ui/screens/shop/skins/shop_skins_view.h"

namespace zr {

class ShopSkinsViewModelHelper : public WidgetViewModelHelper<ShopSkinsViewModel> {
 public:
  void UpdateModel(ShopSkinsViewModel& model) override;
};

// The skins that BuySkinsManager has for the player. A tap shows one on its car, and there it can be bought. An ad
// brings new ones before their time.
class ShopSkinsWidget
    : public BaseAutoInitWidget<ShopSkinsViewModel, ShopSkinsViewModelHelper, ShopSkinsView> {
 public:
  void Setup() override;
  static void OnClick(const ShopSkinsViewModel::SkinItem& skin);
  static void BuySkin(int slotIndex);
  static void OnSkinBought();
  static void OnRefreshAdSuccessShown(const AdsManager::Items& rewards, const AdsManager::Items& bonusRewards,
                                      AdsManager::Done onComplete);

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void OnStateUpdated() { StartRepaintAsync(); }
};

}  // namespace zr
