/*
 * Connects the buy and drop rate buttons to the owner's callbacks and prices them from one shop
 * item. Init sets the actions, and Repaint can then run for any box, or for none.
 */
#include "ui/screens/shop/boxes/shop_box_buttons.h"

#include "foundation/objects/object_extensions.h"
#include "ui/framework/rewards/ui_helper.h"
#include "ui/screens/boxes/purchase/box_info_popup.h"
#include "ui/widgets/prices/cost_labels.h"

namespace zr {

void ShopBoxButtons::Init(const Living* owner, std::function<void()> onPopup,
                          const std::function<void(int)>& onBuy) {
  if (_popupButton) UIHelper::SetAction(_popupButton, owner, std::move(onPopup));
  // Both actions keep their own copy of onBuy, since they run long after the caller's reference
  // has ended.
  UIHelper::SetAction(_buyOneBoxButton, owner, [onBuy] { onBuy(1); });
  UIHelper::SetAction(_buyTenBoxButton, owner, [onBuy] { onBuy(BoxInfoPopup::bundleSize); });
}

void ShopBoxButtons::Repaint(const ShopItemPtr& box) {
  SetActiveSafe(std::vector{_popupButton, _buyOneBoxButton, _buyTenBoxButton}, box != nullptr);
  // The labels keep their last prices here, unseen, because the buttons are already hidden.
  if (!box) return;
  const ShopItemCost cost(box, ShopSection::Boxes);
  _costOneBox->Set(cost, 1, UICost::PriceFormat::OneVlue);
  _costTenBox->Set(cost, BoxInfoPopup::bundleSize, UICost::PriceFormat::OneVlue);
}

void ShopBoxButtons::Describe(FieldTable& table) {
  using Self = ShopBoxButtons;
  table.Field("popupButton", &Self::_popupButton, "none");
  table.Field("costOneBox", &Self::_costOneBox).Field("costTenBox", &Self::_costTenBox);
  table.Field("buyOneBoxButton", &Self::_buyOneBoxButton).Field("buyTenBoxButton", &Self::_buyTenBoxButton);
}

}  // namespace zr
