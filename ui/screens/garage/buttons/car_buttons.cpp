#include "ui/screens/garage/buttons/car_buttons.h"

#include "meta/collections/collections_manager.h"
#include "meta/upgrades/upgrade_manager.h"
#include "server/profile/owned_car.h"
#include "server/profile/profile.h"
#include "ui/screens/collections/main/collections_main_screen.h"
#include "ui/screens/garage/car_list/car_list_screen.h"

namespace zr {

template struct Registered<VehiclesButtonView>;
template struct Registered<VehiclesButtonWidget>;
template struct Registered<SelectedVehicleView>;
template struct Registered<SelectedVehicleWidget>;
template struct Registered<CollectionButtonView>;
template struct Registered<CollectionButtonWidget>;

void VehiclesButtonViewModelHelper::UpdateModel(VehiclesButtonViewModel& model) {
  model.hasNewCar = Profile::IsNewCarExists();
  model.upgradesAvailableCount = UpgradeManager::GetCountUpgradesAvailableForProfileCars();
}

void VehiclesButtonView::Repaint(const VehiclesButtonViewModel& model) {
  _notifications->Repaint(model.hasNewCar, false, model.upgradesAvailableCount);
}

void VehiclesButtonWidget::Setup() {
  View()->Init([] { CarListScreen::OpenCommon(); });
}

void SelectedVehicleViewModelHelper::UpdateModel(SelectedVehicleViewModel& model) {
  const Profile::CarPtr car = Profile::Instance()->GetPlayerSelectedCar();
  model.vehicleName = car ? car->data->title : std::string();
}

void CollectionButtonModelHelper::UpdateModel(CollectionButtonModel& model) {
  model.isInited = true;
  model.hasNewNotification = false;
  model.collectionsNotificationCount = CollectionsManager::Instance().NotificationInfo().NotificationCount();
}

void CollectionButtonView::Repaint(const CollectionButtonModel& model) {
  if (model.isInited) _notifications->Repaint(false, false, model.collectionsNotificationCount);
}

void CollectionButtonWidget::OnClick() { CollectionsMainScreen::Open(); }

}  // namespace zr
