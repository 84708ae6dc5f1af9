/*
 * Sells the first material box of the configuration and hands it out for watched ads. The helper
 * puts the box into the model, the view paints its buttons from that, and taps come back to the
 * widget, which reads the model at that moment. A watched ad goes to the server, whose reply
 * updates the view count and, if a box was earned, opens the unpack screen.
 */
#include "ui/screens/shop/boxes/shop_material_box_widget.h"

#include "foundation/containers/lists.h"
#include "meta/lootboxes/lootbox_service.h"
#include "meta/registry/services_manager.h"
#include "schema/types/ads_calls.h"
#include "server/calls/car_calls.h"
#include "server/profile/profile.h"
#include "ui/screens/boxes/info/drop_rate_screen.h"
#include "ui/screens/boxes/purchase/box_info_popup.h"
#include "ui/screens/unpack/screen/unpack_screen.h"
#include "ui/widgets/buttons/watch_ad_buttons.h"
#include "ui/widgets/display/optional_parts.h"

namespace zr {

template struct Registered<ShopMaterialBoxView>;
template struct Registered<ShopMaterialBoxWidget>;

void ShopMaterialBoxViewModelHelper::UpdateModel(ShopMaterialBoxViewModel& model) {
  const Ref<LootboxService> service = ServicesManager::GetLootboxService();
  model.shopItem = service ? At(service->MaterialBoxes(), 0) : nullptr;
  // The id is emptied along with the item, so that the model never keeps the id of a box that is
  // gone.
  model.lootboxId = model.shopItem ? model.shopItem->dropItemsIds->at(0) : "";
}

void ShopMaterialBoxView::Init(std::function<void()> onPopup, const std::function<void(int)>& onBuy,
                               AdsManager::OnAdSuccessShown onFree) {
  _freeAdBtn->Init(AdsManager::ShowFor::MaterialBox, std::move(onFree));
  _buttons.Init(this, std::move(onPopup), onBuy);
}

void ShopMaterialBoxView::Repaint(const ShopMaterialBoxViewModel& model) {
  // The ad button follows the same rule as the buy buttons: no box, no button.
  SetActiveSafe(_freeAdBtn, model.shopItem != nullptr);
  _buttons.Repaint(model.shopItem);
}

void ShopMaterialBoxView::Describe(FieldTable& table) {
  table.Field("icon", &ShopMaterialBoxView::_icon).Field("freeAdBtn", &ShopMaterialBoxView::_freeAdBtn);
  table.Field("buttons", &ShopMaterialBoxView::_buttons);
}

void ShopMaterialBoxWidget::Setup() {
  // The ad can end after the widget has gone, so its callback holds a Ref and tests it. Even then
  // onComplete is called, with nullptr for no error, and the ad's flow can finish.
  View()->Init([this] { OnPopup(); }, [this](int count) { OnBuy(count); },
               [self = Ref(this)](AdsManager::Done onComplete) {
                 self ? self->OnAdWatched(onComplete) : onComplete(nullptr);
               });
}

// Counts on the view hiding the buttons while there is no box, as shopItem is passed on unchecked.
void ShopMaterialBoxWidget::OnBuy(int count) { BoxInfoPopup::PayLootbox(count, ViewModel().shopItem); }

void ShopMaterialBoxWidget::OnPopup() { DropRateScreen::Open(ViewModel().lootboxId); }

void ShopMaterialBoxWidget::OnAdWatched(AdsManager::Done onComplete) {
  // Completion is reported by a handler of its own that doesn't touch the widget; the one that
  // does is registered with the widget as its owner. A failure reaches the ad's flow as a pointer
  // to the error.
  server::WatchAdForFreeMaterialBox({.boxId = ViewModel().lootboxId})
      .OnResult([onComplete] { onComplete(nullptr); })
      .OnResult(this, [this](const schema::TMaterialBoxAdViewResponse& reply) { OnAdWatchedResponse(reply); })
      .OnError([onComplete](const std::exception& error) { onComplete(&error); });
}

// The reply has a profile, which the call has applied, only when this ad has earned the box.
void ShopMaterialBoxWidget::OnAdWatchedResponse(const schema::TMaterialBoxAdViewResponse& reply) {
  // Stored before the profile is checked, because an ad that doesn't yet earn the box still counts
  // towards it.
  Profile::Server().materialBoxShopAdViewCount = *reply.adViewCount;
  if (!reply.serverProfile) return;
  // A hidden widget skips the repaint, but the box is opened all the same.
  if (Object().IsActiveInHierarchy()) StartRepaintAsync();
  UnpackRewards(reply);
}

void ShopMaterialBoxWidget::UnpackRewards(const schema::TMaterialBoxAdViewResponse& reply) {
  // The reply describes a single box, so both the drop and the expected drop are wrapped for a
  // count of 1.
  UnpackScreen::OpenBox(ViewModel().shopItem, 1, ShopItemCost::Drops(1, reply.drop),
                        ShopItemCost::Drops(1, reply.expectedDrop));
}

void ShopMaterialBoxWidget::DebugMessage(std::string_view message) {
  LogInfo("<color=blue><b>MaterialBoxWidget: {0}</b></color>", message);
}

}  // namespace zr
