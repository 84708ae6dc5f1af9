#pragma once

#include <string>
#include <string_view>

#include "services/ads/ads_manager.h"
#include "ui/framework/widgets/base_widget.h"
#include "ui/screens/shop/boxes/shop_box_buttons.h"

namespace zr::schema {
struct TMaterialBoxAdViewResponse;
}

namespace zr {

class Image;
class WatchAdButton;

struct ShopMaterialBoxViewModel : WidgetViewModel {
  std::string lootboxId;
  ShopItemPtr shopItem;  // null when the configuration has none
};

class ShopMaterialBoxViewModelHelper : public WidgetViewModelHelper<ShopMaterialBoxViewModel> {
 public:
  void UpdateModel(ShopMaterialBoxViewModel& model) override;
};

class ShopMaterialBoxView : public WidgetViewOf<ShopMaterialBoxViewModel> {
 public:
  void Init(std::function<void()> onPopup, const std::function<void(int count)>& onBuy,
            AdsManager::OnAdSuccessShown onFree);
  void Repaint(const ShopMaterialBoxViewModel& model) override;

  static void Describe(FieldTable& table);

 private:
  Ref<Image> _icon;  // keeps the template's picture
  Ref<WatchAdButton> _freeAdBtn;
  ShopBoxButtons _buttons;
};

// Sells the material box, one or ten at a time, and gives it for watching ads.
class ShopMaterialBoxWidget : public BaseAutoInitWidget<ShopMaterialBoxViewModel,
                                                        ShopMaterialBoxViewModelHelper, ShopMaterialBoxView> {
 public:
  void Setup() override;
  void OnBuy(int count);
  void OnPopup();
  void OnViewed() {}  // its badge lasts for as long as ads are left

  void OnAdWatched(AdsManager::Done onComplete);
  void OnAdWatchedResponse(const schema::TMaterialBoxAdViewResponse& reply);
  void UnpackRewards(const schema::TMaterialBoxAdViewResponse& reply);

  static void DebugMessage(std::string_view message);
};

}  // namespace zr
