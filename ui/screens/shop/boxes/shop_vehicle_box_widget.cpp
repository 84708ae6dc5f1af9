/*
 * Shows the vehicle box of the current rotation slot with its timer, colour and first car, and
 * sells it. The widget hands its subtitles to the helper, the helper rebuilds the model from the
 * services, and the view paints from the model alone. A separate component at the end marks the
 * notification as not viewed whenever the lootbox service updates.
 */
#include "ui/screens/shop/boxes/shop_vehicle_box_widget.h"

#include "foundation/containers/lists.h"
#include "meta/lootboxes/lootbox_service.h"
#include "meta/registry/services_manager.h"
#include "meta/rewards/drop_items_info.h"
#include "meta/rewards/lootbox_item_handler.h"
#include "meta/seasons/seasons_manager.h"
#include "ui/screens/boxes/info/drop_rate_screen.h"
#include "ui/screens/boxes/purchase/box_info_popup.h"
#include "ui/widgets/car_labels/car_slot.h"
#include "ui/widgets/controls/touch_controls.h"
#include "ui/widgets/display/optional_parts.h"
#include "ui/widgets/display/ui_timer.h"
#include "ui/widgets/resources/resource_icons.h"

namespace zr {

template struct Registered<ShopVehicleBoxView>;
template struct Registered<ShopVehicleBoxWidget>;
template struct Registered<LootboxVehicleNotificationHelper>;

void ShopVehicleBoxViewModelHelper::Init(std::string commonBoxSubtitle, std::string seasonBoxSubtitle) {
  _commonBoxSubtitle = std::move(commonBoxSubtitle);
  _seasonBoxSubtitle = std::move(seasonBoxSubtitle);
}

void ShopVehicleBoxViewModelHelper::UpdateModel(ShopVehicleBoxViewModel& model) {
  const Ref<LootboxService> service = ServicesManager::GetLootboxService();
  const int slot = LootboxService::GetCurrentVehicleBoxIndex();
  // Starts from an empty model, so nothing of the former box survives when there is no box now or
  // the new one has no car.
  model = {};
  // The slot is both the place in the list of vehicle boxes and the key to the rotation time
  // below.
  model.shopItem = service ? At(service->VehicleBoxes(), slot) : nullptr;
  if (!model.shopItem) return;
  // Slot 0 holds the common box; any other slot counts as a season box.
  model.isSeasonBox = slot != 0;

  // One id serves as box id and art id. The reference points into model.lootboxId, so that field
  // must not change before the last use of id.
  const std::string& id = model.lootboxId = model.artSpriteId = model.shopItem->dropItemsIds->at(0);
  model.title = DropItemsInfo::GetHandler(id).GetName(id);
  model.description = DropItemsInfo::GetHandler(id).GetDescription(id);
  // The subtitle follows the state of the season and not the slot, so slot 0 gets the season text
  // too while a season is active and unlocked.
  model.subTitle = SeasonsManager::IsSeasonActiveAndUnlocked() ? _seasonBoxSubtitle : _commonBoxSubtitle;
  model.colorBox = LootboxItemHandler::GetColorBox(id);
  // Time left rather than a moment: a change at 18:00 read at 17:30 gives 30 minutes.
  model.timer = service->GetRotationTime(slot) - UnbiasedTime::Now();

  const std::vector<schema::CarBaseId> cars = LootboxService::GetCars(id);
  // The first car stands for the whole box. With no cars, or an id that has no data, class and
  // model stay as the reset left them.
  if (const CarInfo::DataPtr car = cars.empty() ? nullptr : CarInfo::GetDataById(cars.front())) {
    model.carClass = car->carClass;
    model.carModel = car->model;
  }
}

void ShopVehicleBoxView::Repaint(const ShopVehicleBoxViewModel& model) {
  // The title is a finished name from the item handler, whereas the subtitle and the description
  // are text keys and still need Localize.
  _title->text = model.title;
  _subtitle->text = Localize(model.subTitle);
  _description->text = Localize(model.description);
  _timer->Init(model.timer);
  SetActiveSafe(_art, model.shopItem != nullptr);
  SetActiveSafe(_regularBox, model.isSeasonBox);
  // The art is hidden without a box, and its empty id is not passed on.
  if (model.shopItem) _art->Set(model.artSpriteId, 1, false);

  // CarModel::None means no car to show; class and slot are then hidden together and not set.
  const bool hasCar = model.carModel != schema::CarModel::None;
  SetActiveSafe(_carClass, hasCar);
  SetActiveSafe(_carSlot, hasCar);
  if (hasCar) {
    _carClass->Set(model.carClass);
    _carSlot->Set(model.carModel);
  }

  _buttons.Repaint(model.shopItem);
  // Tints all listed images and labels in the box's colour, so a template can add coloured parts
  // without new code here.
  for (const Ref<Image>& image : _listImgColored) image->color = model.colorBox;
  for (const Ref<Label>& label : _listTextColored) label->color = model.colorBox;
}

void ShopVehicleBoxView::Describe(FieldTable& table) {
  using Self = ShopVehicleBoxView;
  table.Field("title", &Self::_title).Field("subtitle", &Self::_subtitle);
  table.Field("description", &Self::_description).Field("timer", &Self::_timer).Field("art", &Self::_art);
  table.Field("carClass", &Self::_carClass)
      .Field("carSlot", &Self::_carSlot)
      .Field("buttons", &Self::_buttons);
  table.Field("regularBox", &Self::_regularBox, "none");
  table.Field("listImgColored", &Self::_listImgColored).Field("listTextColored", &Self::_listTextColored);
}

void ShopVehicleBoxWidget::Setup() {
  // The subtitles are settings of the widget, but UpdateModel needs them, so the helper must get
  // its copies before the model is built.
  ViewModelHelper().Init(_commonBoxSubtitle, _seasonBoxSubtitle);
  View()->Init([this] { OnPopup(); }, [this](int count) { OnBuy(count); });
  // The notification component is optional; without it viewing resets nothing.
  if (const auto viewed = Get<UIViewedNotification>())
    viewed->onViewed.Add(this, &ShopVehicleBoxWidget::OnViewed);
}

void ShopVehicleBoxWidget::OnBuy(int count) { BoxInfoPopup::PayLootbox(count, ViewModel().shopItem); }

void ShopVehicleBoxWidget::OnPopup() { DropRateScreen::Open(ViewModel().lootboxId); }

void ShopVehicleBoxWidget::OnViewed() {
  // Resets the notification in the service, which the vehicle section of the shop does as well, so
  // viewing either one clears it for both.
  if (const auto service = ServicesManager::GetLootboxService()) service->ResetVehicleBoxNotification();
}

void ShopVehicleBoxWidget::Describe(FieldTable& table) {
  BaseAutoInitWidget::Describe(table);
  table.Field("commonBoxSubtitle", &ShopVehicleBoxWidget::_commonBoxSubtitle);
  table.Field("seasonBoxSubtitle", &ShopVehicleBoxWidget::_seasonBoxSubtitle);
}

void LootboxVehicleNotificationHelper::OnStarted() {
  // A service update makes the box count as unseen again. The service has to exist when this
  // component starts, as the subscription is tried just once.
  if (const auto service = ServicesManager::GetLootboxService())
    service->onUpdate.Add(this, [this] { _viewedNotification->isViewed = false; });
}

void LootboxVehicleNotificationHelper::Describe(FieldTable& table) {
  table.Field("viewedNotification", &LootboxVehicleNotificationHelper::_viewedNotification);
}

}  // namespace zr
