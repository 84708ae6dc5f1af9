/*
 * Sells a shop box through a popup and shows the result on UnpackScreen. Approve stores the shop
 * item in the screen and opens it; RepaintAsync turns that item into a model and a cost and hands
 * both to the view. The buy buttons end in PayLootbox, which pays at once or goes through
 * NotEnoughTokensPopup first, and the drops then close the popup and start the unpacking. While
 * enabled, the popup listens to the lootbox service and closes when its box leaves the sale.
 */
#include "ui/screens/boxes/purchase/box_info_popup.h"

#include "foundation/containers/lists.h"
#include "meta/lootboxes/lootbox_service.h"
#include "meta/registry/services_manager.h"
#include "meta/rewards/drop_items_info.h"
#include "meta/rewards/lootbox_item_handler.h"
#include "meta/shop/pending_purchase.h"
#include "platform/core/time.h"
#include "server/cars/car_info.h"
#include "ui/framework/popups/notifications.h"
#include "ui/framework/rewards/ui_helper.h"
#include "ui/screens/boxes/info/drop_rate_screen.h"
#include "ui/screens/boxes/purchase/not_enough_tokens_popup.h"
#include "ui/screens/boxes/slots/lootbox_platform.h"
#include "ui/screens/unpack/screen/unpack_screen.h"
#include "ui/widgets/display/optional_parts.h"
#include "ui/widgets/kit/car_badges.h"
#include "ui/widgets/prices/cost_labels.h"
#include "ui/widgets/resources/resource_icons.h"

namespace zr {

template struct Registered<LootboxVehicleAnimationHelper>;
template struct Registered<BoxInfoPopupView>;
template struct Registered<BoxInfoPopup>;

void LootboxVehicleAnimationHelper::FillCarIcons(std::vector<schema::CarBaseId> cars) {
  _carBaseIds = std::move(cars);
  // Starting again from the first car keeps the index inside the new list, which may be shorter
  // than the old one.
  _index = 0;
  UpdateVehicles();
}

void LootboxVehicleAnimationHelper::UpdateVehicles() {
  _shownFor = 0;
  if (_carBaseIds.empty()) return;
  _firstCarIcon->Repaint(_carBaseIds[_index]);
  // The second icon shows the car that the first will show next. With cars A, B, C the pairs run A
  // B, B C, C A; a single car fills both icons.
  _index = (_index + 1) % _carBaseIds.size();
  _secondCarIcon->Repaint(_carBaseIds[_index]);
}

void LootboxVehicleAnimationHelper::OnFrame() {
  // UpdateVehicles sets the time back to zero and drops any excess, so a long frame moves on by
  // one car, not several.
  if ((_shownFor += Time::Delta()) > _interval) UpdateVehicles();
}

void LootboxVehicleAnimationHelper::Describe(FieldTable& table) {
  using T = LootboxVehicleAnimationHelper;
  table.Field("firstCarIcon", &T::_firstCarIcon).Field("secondCarIcon", &T::_secondCarIcon);
  table.Field("interval", &T::_interval);
}

// --- the view ---

void BoxInfoPopupView::Init(std::function<void()> onBuy, std::function<void()> onBuy10,
                            std::function<void()> onBoxInfo) {
  UIHelper::SetAction(_buttonBuy, this, std::move(onBuy));
  UIHelper::SetAction(_buttonBuy10, this, std::move(onBuy10));
  UIHelper::SetAction(_infoButton, this, std::move(onBoxInfo));
}

void BoxInfoPopupView::Repaint(const BoxInfoPopupModel& model, const ShopItemCost& cost) {
  _title->text = model.title;
  RepaintCollection(model);
  _iconLootboxSupplies->Set(model.lootboxId);
  _iconLootboxVehicles->Set(model.lootboxId);
  RepaintButtons(cost);
  _visualSelector->Select(model.lootboxId);
}

void BoxInfoPopupView::RepaintCollection(const BoxInfoPopupModel& model) {
  const bool hasCars = model.typeBox == schema::LootboxType::VehicleBox;
  // Other box types keep the texts and objects that were already there.
  if (!hasCars && model.typeBox != schema::LootboxType::MaterialBox) return;
  (hasCars ? _vehicleBoxDescription : _materialBoxDescription)->text = Localize(model.description);
  SetActiveSafe(_vehicleObjects, hasCars);
  SetActiveSafe(_suppliesObjects, !hasCars);
  if (!hasCars) return;
  const std::vector<schema::CarBaseId> cars = LootboxService::GetCars(model.lootboxId);
  _animationHelper->FillCarIcons(cars);
  SetCarListDescription(cars);
}

void BoxInfoPopupView::RepaintButtons(const ShopItemCost& cost) {
  _costLabel->Set(cost);
  // OnBuy10 pays for the same constant, so the label and the purchase agree on the count.
  _costLabel10->Set(cost, BoxInfoPopup::bundleSize);
}

void BoxInfoPopupView::SetCarListDescription(const std::vector<schema::CarBaseId>& cars) {
  std::vector<std::string> titles;
  // Ids without car data are skipped. The no-break tags keep a title of several words together, so
  // lines wrap between cars.
  for (schema::CarBaseId id : cars)
    if (const auto car = CarInfo::GetDataById(id)) titles.push_back(Format("<nobr>{0}</nobr>", car->title));
  _vehicleBoxCarListDescription->text = Join(titles, ", ");
}

void BoxInfoPopupView::Describe(FieldTable& table) {
  using T = BoxInfoPopupView;
  table.Field("title", &T::_title).Field("iconLootboxSupplies", &T::_iconLootboxSupplies);
  table.Field("iconLootboxVehicles", &T::_iconLootboxVehicles).Field("infoButton", &T::_infoButton);
  table.Field("vehicleObjects", &T::_vehicleObjects).Field("suppliesObjects", &T::_suppliesObjects);
  table.Field("animationHelper", &T::_animationHelper)
      .Field("materialBoxDescription", &T::_materialBoxDescription);
  table.Field("vehicleBoxDescription", &T::_vehicleBoxDescription);
  table.Field("vehicleBoxCarListDescription", &T::_vehicleBoxCarListDescription);
  table.Field("costLabel", &T::_costLabel).Field("costLabel10", &T::_costLabel10);
  table.Field("buttonBuy", &T::_buttonBuy).Field("buttonBuy10", &T::_buttonBuy10);
  table.Field("visualSelector", &T::_visualSelector);
}

// --- the popup ---

void BoxInfoPopup::Approve(ShopItemPtr shopItem) {
  // GetViewModel takes the first drop id as the box, so an item without one must not get in.
  if (!shopItem || shopItem->dropItemsIds.empty()) return;
  // Has to precede OpenAsync, as the repaint and the update handler read the item from the screen.
  ScreenController::Instance().GetScreen<BoxInfoPopup>()->_shopItem = std::move(shopItem);
  OpenAsync();
}

bool BoxInfoPopup::TellIfGone(const schema::ShopItem& box) {
  if (ServicesManager::GetLootboxService()->IsOnSale(box)) return false;
  NotificationService::Instance()->ShowMessage("This box is no longer on sale.", true);
  return true;
}

void BoxInfoPopup::PayLootbox(int count, const ShopItemPtr& shopItem) {
  if (PendingPurchase::Exists()) return;
  const ShopItemCost cost(shopItem, ShopSection::Boxes);
  if (cost.CanSpend(count)) return PayLootboxInternal(count, cost);
  // The product is taken in 64 bits before CapAmount: ten boxes at 300,000,000 cost 3,000,000,000,
  // more than a 32-bit int holds. The lambdas copy the cost and the item because they can run
  // after this call has returned.
  NotEnoughTokensPopup::Show(
      cost.CashType(), CapAmount(int64_t(count) * cost.CostWithDiscount()),
      [count, cost] { PayLootboxInternal(count, cost); }, [shopItem] { return TellIfGone(*shopItem); });
}

void BoxInfoPopup::PayLootboxInternal(int count, const ShopItemCost& cost) {
  // The callback keeps its own copy of the item, since the cost is only borrowed here. It checks
  // for the popup before closing it, because PayLootbox also works without one.
  cost.PayLootbox(count, [count, item = cost.ShopItem()](const ShopItemCost::Drops& drop,
                                                         const ShopItemCost::Drops& expectedDrop) {
    if (InStack()) Close();
    UnpackScreen::OpenBox(item, count, drop, expectedDrop);
  });
}

IScreenEntityViewModel* BoxInfoPopup::GetViewModel() {
  if (!_shopItem) return &_model;
  // The reference names the model's own field, so the lookups below use the id just stored.
  const std::string& id = _model.lootboxId = _shopItem->dropItemsIds[0];
  _model.typeBox = LootboxItemHandler::GetLootboxType(id);
  _model.title = DropItemsInfo::GetHandler(id).GetName(id);
  _model.description = DropItemsInfo::GetHandler(id).GetDescription(id);
  return &_model;
}

Routine BoxInfoPopup::RepaintAsync() {
  _view->Init([this] { OnBuy(); }, [this] { OnBuy10(); }, [this] { OnBoxInfo(); });
  // The cost and the model must be filled before the view paints. GetViewModel is called for that
  // effect; its result is not needed.
  _itemCost.Set(_shopItem, ShopSection::Boxes);
  GetViewModel();
  co_return _view->Repaint(_model, _itemCost);
}

void BoxInfoPopup::OnBoxInfo() const { DropRateScreen::Open(_model.lootboxId); }

void BoxInfoPopup::OnUpdateVehicleBox() {
  if (TellIfGone(*_shopItem)) Close();
}

void BoxInfoPopup::OnEnabled() {
  ServicesManager::GetLootboxService()->onUpdate.Add(this, &BoxInfoPopup::OnUpdateVehicleBox);
}

void BoxInfoPopup::OnDisabled() {
  // The service may already be gone at this point, which leaves nothing to unsubscribe from.
  if (const Ref<LootboxService> service = ServicesManager::GetLootboxService())
    service->onUpdate.Remove(this, &BoxInfoPopup::OnUpdateVehicleBox);
}

void BoxInfoPopup::Describe(FieldTable& table) {
  BaseScreen::Describe(table);
  table.Field("view", &BoxInfoPopup::_view);
}

}  // namespace zr
