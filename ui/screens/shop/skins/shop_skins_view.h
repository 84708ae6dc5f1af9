/*
 * Declares what the skins section shows and the two views that show it. The model is filled
 * elsewhere and handed to the section, which passes one entry to each card. A tap returns that
 * entry through OnClick, so the views themselves neither buy nor load anything.
 */
#pragma once

#include <functional>
#include <vector>

#include "meta/shop/shop_item_cost.h"
#include "schema/enumerations/common.h"
#include "services/ads/ads_manager.h"
#include "ui/framework/widgets/base_widget.h"

namespace zr {

class AnchoredRect;
class Button;
class Image;
class LayoutElement;
class UICost;
class UIGrayscale;
class UISkinSlot;
class UITimer;
class WatchAdLimitButton;

struct ShopSkinsViewModel : WidgetViewModel {
  struct SkinItem {
    schema::CarBaseId carBaseId = schema::CarBaseId::None;
    ShopItemCost shopItemCost;
    int discountPercent = 0;
    bool bought = false;
    // The views don't use it, and a purchase looks the slot up again by car, since the list may
    // have changed since painting.
    int slotIndex = 0;
  };

  int timeToUpdate = 0;  // seconds
  // Refilling the model reads this to ask whether an ad is available, and leaves it as it is.
  schema::AdsType refreshAdsType = schema::AdsType::ShopSkins;
  bool isRefreshAdsEnabled = false;
  // Order matters: the first goes on the big card, the rest on the small ones in turn.
  std::vector<SkinItem> skins;
};

// The card of one skin.
class ShopSkinItemView : public Component {
 public:
  using OnClick = std::function<void(const ShopSkinsViewModel::SkinItem&)>;

  // Only stores the callback, so it can be called again to replace it.
  void Init(OnClick onClick) { _onClick = std::move(onClick); }
  void Repaint(const ShopSkinsViewModel::SkinItem& skin);

  void OnEnabled() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 private:
  // --- settings ---
  Ref<UISkinSlot> _skinSlot;
  Ref<UICost> _cost;
  Ref<SceneObject> _purchasedStatus;
  Ref<Image> _bgImage;  // may be missing, like the grey look
  Ref<Button> _button;
  Ref<UIGrayscale> _grayscale;

  // --- state ---
  OnClick _onClick;
  // The skin painted last, which a tap reports.
  ShopSkinsViewModel::SkinItem _data;
};

// The first skin on a big card, and the others on small ones beside it.
class ShopSkinsView : public WidgetViewOf<ShopSkinsViewModel> {
 public:
  void Init(ShopSkinItemView::OnClick onClick, AdsManager::OnAdSuccessClaimed onRefreshAdSuccessShown);
  void Repaint(const ShopSkinsViewModel& model) override;

  void UpdateTimer(const ShopSkinsViewModel& model);
  void UpdateAds(const ShopSkinsViewModel& model);
  void UpdateBigView(const ShopSkinsViewModel& model);
  void UpdateSmallViews(const ShopSkinsViewModel& model);
  void UpdateWidth(const ShopSkinsViewModel& model);
  void UpdateContentSize(const ShopSkinsViewModel& model) { UpdateWidth(model); }
  void CreateSmallSlots(int count);  // until there are that many
  Routine RefreshLayout();

  static void Describe(FieldTable& table);

 private:
  // --- settings ---
  Ref<UITimer> _timer;
  Ref<SceneObject> _adsGo;
  Ref<WatchAdLimitButton> _refreshAdBtn;
  Ref<ShopSkinItemView> _bigView, _smallView;  // the small one is only copied
  Ref<LayoutElement> _tabContent;
  Ref<AnchoredRect> _grid;
  // The first holds for up to three skins, the second from four on.
  float _widthWhen3Cars = 1280, _widthWhen4Cars = 1920;  // canvas units

  // --- state ---
  std::vector<Ref<ShopSkinItemView>> _smallItems;
  // Reaches the big card at every repaint, but a small one only when it is created.
  ShopSkinItemView::OnClick _onClick;
  AdsManager::OnAdSuccessClaimed _onRefreshAdSuccessShown;
};

}  // namespace zr
