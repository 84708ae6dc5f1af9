/*
 * Paints the skins section of the shop from a model: the countdown, the ad button, one big card, a
 * row of small cards and the width. Data runs one way, from the section to its cards, and a tap
 * comes back through the callback given to Init. Init has to run before the first Repaint, because
 * the cards receive that callback while they are painted or created. Small cards are reused from
 * one repaint to the next.
 */
#include "ui/screens/shop/skins/shop_skins_view.h"

#include "foundation/settings/gameplay_settings.h"
#include "foundation/settings/interface_settings.h"
#include "meta/collections/skins_collection.h"
#include "platform/canvas/layout.h"
#include "server/profile/owned_car.h"
#include "ui/framework/loading/ui_grayscale.h"
#include "ui/framework/rewards/ui_helper.h"
#include "ui/widgets/buttons/watch_ad_buttons.h"
#include "ui/widgets/display/optional_parts.h"
#include "ui/widgets/display/ui_timer.h"
#include "ui/widgets/prices/cost_labels.h"
#include "ui/widgets/reward_cells/car_parts.h"

namespace zr {

template struct Registered<ShopSkinItemView>;
template struct Registered<ShopSkinsView>;

// --- a card ---

void ShopSkinItemView::Repaint(const ShopSkinsViewModel::SkinItem& skin) {
  _data = skin;
  _skinSlot->Set(skin.carBaseId);
  if (skin.bought) {
    SetColorSafe(_skinSlot->Rarity(), {0.5f, 0.5f, 0.5f, 1});
  } else {
    _cost->discountPercent = skin.discountPercent;
    _cost->Set(skin.shopItemCost);
  }
  SetActiveSafe(_cost, !skin.bought);
  SetActiveSafe(_purchasedStatus, skin.bought);

  const auto background =
      GameplaySettings::CarSkinSettings().GetBgRarity(SkinsCollection::GetRarity(skin.carBaseId));
  // Without a picture for this rarity the card keeps the one it had.
  if (_bgImage && background) _bgImage->sprite = background;
  if (_grayscale) _grayscale->SetGrayscale(skin.bought);
}

void ShopSkinItemView::OnEnabled() {
  UIHelper::SetAction(_button, this, [this] {
    // Reads _onClick at the tap, so Init may come after the card is enabled. The handler gets a
    // copy, since a repaint during the call would overwrite _data.
    if (_onClick) _onClick(ShopSkinsViewModel::SkinItem(_data));
  });
}

// Clears the button's whole list, including listeners that others have added.
void ShopSkinItemView::OnDisabled() { _button->onClick.RemoveAll(); }

void ShopSkinItemView::Describe(FieldTable& table) {
  using Self = ShopSkinItemView;
  table.Field("skinSlot", &Self::_skinSlot).Field("cost", &Self::_cost);
  table.Field("purchasedStatus", &Self::_purchasedStatus).Field("bgImage", &Self::_bgImage, "none");
  table.Field("button", &Self::_button).Field("grayscale", &Self::_grayscale, "none");
}

// --- the section ---

void ShopSkinsView::Init(ShopSkinItemView::OnClick onClick,
                         AdsManager::OnAdSuccessClaimed onRefreshAdSuccessShown) {
  _onClick = std::move(onClick);
  _onRefreshAdSuccessShown = std::move(onRefreshAdSuccessShown);
}

void ShopSkinsView::Repaint(const ShopSkinsViewModel& model) {
  UpdateTimer(model);
  UpdateAds(model);
  UpdateBigView(model);
  UpdateSmallViews(model);
  UpdateWidth(model);
}

void ShopSkinsView::UpdateTimer(const ShopSkinsViewModel& model) { _timer->SetTime(model.timeToUpdate); }

void ShopSkinsView::UpdateAds(const ShopSkinsViewModel& model) {
  _adsGo->SetActive(model.isRefreshAdsEnabled);
  if (!model.isRefreshAdsEnabled) return;
  _refreshAdBtn->Init(model.refreshAdsType, {}, {}, _onRefreshAdSuccessShown);
  _refreshAdBtn->Repaint();
}

void ShopSkinsView::UpdateBigView(const ShopSkinsViewModel& model) {
  // An empty list hides the card and ends here, as front() needs an element.
  SetActiveSafe(_bigView, !model.skins.empty());
  if (model.skins.empty()) return;
  _bigView->Init(_onClick);
  _bigView->Repaint(model.skins.front());
}

void ShopSkinsView::UpdateSmallViews(const ShopSkinsViewModel& model) {
  SetActiveSafe(_smallView, false);
  // With no skins this asks for -1 cards, and the signed comparison in the loop then makes none.
  CreateSmallSlots(int(model.skins.size()) - 1);
  for (size_t i = 0; i < _smallItems.size(); ++i) {
    // Card i shows skin i + 1. With four skins, cards 0 to 2 show skins 1 to 3; if two are left,
    // card 0 shows skin 1 and the others are hidden.
    const bool isShown = i + 1 < model.skins.size();
    SetActiveSafe(_smallItems[i], isShown);
    if (isShown) _smallItems[i]->Repaint(model.skins[i + 1]);
  }
}

// The list only grows. Each copy is switched on here because the template it comes from is hidden,
// and it gets the callback only this once.
void ShopSkinsView::CreateSmallSlots(int count) {
  while (std::ssize(_smallItems) < count) {
    _smallItems.push_back(Copy(_smallView, _smallView->Object().Parent()));
    SetActiveSafe(_smallItems.back(), true);
    _smallItems.back()->Init(_onClick);
  }
}

void ShopSkinsView::UpdateWidth(const ShopSkinsViewModel& model) {
  constexpr size_t skinsForWideSection = 4;
  // By default three skins or fewer give 1280, and four or more give 1920.
  const float width = model.skins.size() < skinsForWideSection ? _widthWhen3Cars : _widthWhen4Cars;
  _tabContent->minimum.x = width;
  // The layout is rebuilt only when the width differs from the last one.
  if (std::exchange(_tabContent->preferred.x, width) != width) StartRoutine(RefreshLayout());
}

Routine ShopSkinsView::RefreshLayout() {
  co_await NextFrame();
  LayoutGroup::Rebuild(*_grid);
}

void ShopSkinsView::Describe(FieldTable& table) {
  using Self = ShopSkinsView;
  table.Field("timer", &Self::_timer)
      .Field("adsGo", &Self::_adsGo)
      .Field("refreshAdBtn", &Self::_refreshAdBtn);
  table.Field("bigView", &Self::_bigView).Field("smallView", &Self::_smallView);
  table.Field("tabContent", &Self::_tabContent).Field("grid", &Self::_grid);
  table.Field("widthWhen3Cars", &Self::_widthWhen3Cars).Field("widthWhen4Cars", &Self::_widthWhen4Cars);
}

}  // namespace zr
