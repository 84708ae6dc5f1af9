/*
 * Fills and paints the main menu's widgets for the car list, the selected car and the collections.
 * For each, a helper reads the profile and the managers into a model, and the view paints from
 * that model alone. The widgets add what a click opens and, for the car's name, the event that
 * calls for a repaint.
 */
#include "ui/screens/garage/buttons/car_buttons.h"

#include "meta/achievements/achievement_controller.h"
#include "meta/cards/card_collection_manager.h"
#include "meta/collections/collections_manager.h"
#include "meta/features/features_locker.h"
#include "meta/upgrades/upgrade_manager.h"
#include "server/profile/fleet.h"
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
  const Profile::CarPtr car = Profile::Instance()->Fleets().CurrentFleet().CurrentCar();
  // There may be no current car; the name is then empty.
  model.vehicleName = car ? car->data->title : std::string();
}

// The car changes below the menu when a lesson's is taken back, and when the profile of another device comes.
void SelectedVehicleWidget::OnEnabled() {
  BaseAutoInitWidget::OnEnabled();
  // OnDisabled removes the same pair of object and method, so a disabled widget gets no calls and
  // enabling it again does not subscribe it twice.
  Fleet::onChangeCarFleet.Add(this, &SelectedVehicleWidget::StartRepaintAsync);
}

void SelectedVehicleWidget::OnDisabled() {
  Fleet::onChangeCarFleet.Remove(this, &SelectedVehicleWidget::StartRepaintAsync);
}

void CollectionButtonModelHelper::UpdateModel(CollectionButtonModel& model) {
  // Marks the model as filled; until then CollectionButtonView::Repaint leaves the badge alone.
  model.isInited = true;
  model.hasNewNotification = false;
  // A reference into the model, so the additions below change what the view will show.
  int& count = model.collectionsNotificationCount;
  count = CollectionsManager::Instance().NotificationInfo().NotificationCount();
  // Before the profile has loaded or the feature is unlocked, the count holds just the
  // collections' own notifications.
  if (!Profile::IsServerProfileLoaded() || !FeaturesLocker::IsUnlocked(Feature::Collections)) return;

  // Sets of cards and milestones are claimed on screens behind that of the collections.
  CardCollectionManager& cards = *CardCollectionManager::Instance();
  // Has to come before the sets are read on the next line.
  cards.InitIfNeeded();
  // With 2 notifications, 1 set ready and 3 milestones to collect, the badge shows 6.
  count += int(std::ranges::count_if(cards.SpecialCollections(),
                                     &CardCollectionManager::InternalCollection::IsReadyToCollect));
  count += int(std::ranges::count_if(AchievementController::Instance()->GetActivateAchievementList(),
                                     [](const auto& milestone) { return milestone->CanBeCollected(); }));
}

void CollectionButtonView::Repaint(const CollectionButtonModel& model) {
  if (model.isInited) _notifications->Repaint(false, false, model.collectionsNotificationCount);
}

void CollectionButtonWidget::OnClick() { CollectionsMainScreen::Open(); }

}  // namespace zr
