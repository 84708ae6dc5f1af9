/*
 * Connects the skins section to the manager that sells the skins. The helper fills the model from
 * the manager's list, and a tap on a card opens the car in the 3D view with a buy action. That
 * action checks the list again before it starts the purchase, and a successful purchase leads on
 * to the screen for new cars. While enabled, the widget also listens for changes of the manager's
 * state.
 */
#include "ui/screens/shop/skins/shop_skins_widget.h"

#include <algorithm>

#include "foundation/containers/lists.h"
#include "meta/shop/buy_skins_manager.h"
#include "schema/types/ads_calls.h"
#include "server/calls/shop_calls.h"
#include "server/profile/owned_car.h"
#include "server/profile/profile.h"
#include "ui/framework/popups/notifications.h"
#include "ui/screens/garage/car_views/car_view_3d_screen.h"
#include "ui/screens/unpack/screen/unpack_screen.h"

namespace zr {

template struct Registered<ShopSkinsWidget>;

void ShopSkinsViewModelHelper::UpdateModel(ShopSkinsViewModel& model) {
  // Cleared before the manager is looked up, so without one the section is empty instead of
  // showing old skins.
  model.skins.clear();
  const Ref<BuySkinsManager> manager = BuySkinsManager::Instance();
  if (!manager) return;
  model.timeToUpdate = manager->SecondsToUpdate();
  model.isRefreshAdsEnabled =
      BuySkinsManager::IsRefreshAdsEnabled() && AdsManager::CanGetAdReward(model.refreshAdsType, false);
  for (const SkinShopItem& item : manager->SkinItems())
    model.skins.push_back({.carBaseId = item.carId,
                           .shopItemCost = *item.itemCost,
                           .bought = item.isBought,
                           .slotIndex = item.slotIndex});
}

// Both handlers are passed without an object, so they have to stay static.
void ShopSkinsWidget::Setup() { View()->Init(OnClick, OnRefreshAdSuccessShown); }

void ShopSkinsWidget::OnEnabled() {
  BaseAutoInitWidget::OnEnabled();
  if (const auto manager = BuySkinsManager::Instance())
    manager->onStateUpdated.Add(this, &ShopSkinsWidget::OnStateUpdated);
}

void ShopSkinsWidget::OnDisabled() {
  if (const auto manager = BuySkinsManager::Instance())
    manager->onStateUpdated.Remove(this, &ShopSkinsWidget::OnStateUpdated);
}

void ShopSkinsWidget::OnClick(const ShopSkinsViewModel::SkinItem& skin) {
  if (skin.bought) return;
  // Holds its own copy of the skin, as the reference need not outlive the tap.
  const auto buy = [skin] {
    // New skins may have been drawn while the player was looking, and the slot would sell another one. At midnight the
    // game server has them before the list does.
    const BuySkinsManager& shop = *BuySkinsManager::Instance();
    // Searched by car, not by the slot seen at the tap: a skin that has moved from slot 2 to slot
    // 0 is bought from slot 0.
    const auto item = std::ranges::find(shop.SkinItems(), skin.carBaseId, &SkinShopItem::carId);
    // With one second left or none the purchase is refused, with two it goes ahead.
    const bool isDue = shop.SecondsToUpdate() <= 1;
    if (!isDue && item != shop.SkinItems().end()) return BuySkin(item->slotIndex);
    NotificationService::Instance()->ShowMessage("This deal is over.", true);
    CarView3DScreen::Hide();
  };
  CarView3DScreen::Open(OwnedCar::CreateServerCar(Profile::Server(), skin.carBaseId), buy, skin.shopItemCost);
}

// The index serves both as the position in SkinItems() and as the slot to purchase, so the two
// must agree. The car is read before the purchase, because the list may differ once the callback
// runs.
void ShopSkinsWidget::BuySkin(int slotIndex) {
  // The new profile doesn't announce the skin while the collections lie below the shop.
  const schema::CarBaseId skin = At(BuySkinsManager::Instance()->SkinItems(), slotIndex).carId;
  BuySkinsManager::Instance()->TryToPurchaseSkin(slotIndex, [skin] {
    UnpackScreen::AddNewCar(skin);
    OnSkinBought();
  });
}

void ShopSkinsWidget::OnSkinBought() {
  LogInfo("ShopSkinWidget.OnSkinBought: OnSkinBought");
  // If no new car screen opens, nothing would call the Hide passed to it, so the 3D view is closed
  // here.
  if (!UnpackScreen::OpenNewCar(CarView3DScreen::Hide)) CarView3DScreen::Hide();
}

void ShopSkinsWidget::OnRefreshAdSuccessShown(const AdsManager::Items&, const AdsManager::Items&,
                                              AdsManager::Done onComplete) {
  // A null pointer reports success. The error is passed by address and lives only during the call,
  // so the receiver mustn't keep it.
  server::UpdateShopSkinsAd()
      .OnResult([onComplete] { onComplete(nullptr); })
      .OnError([onComplete](const std::exception& error) { onComplete(&error); });
}

}  // namespace zr
