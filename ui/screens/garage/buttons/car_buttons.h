/*
 * Declares three widgets built alike: a model of plain values, a helper that fills it, a view that
 * paints it and a widget that ties these together through its template arguments. The widgets of
 * the two buttons derive from BaseAutoUpdateWidget. That of the car's name derives from
 * BaseAutoInitWidget and asks for its further repaints itself, when the fleet reports a change.
 */
#pragma once

#include <string>

#include "ui/screens/garage/buttons/menu_button.h"

// The main menu's widgets about the player's cars.

namespace zr {

// --- the button of the car list ---

struct VehiclesButtonViewModel : WidgetViewModel {
  bool hasNewCar = false;
  // Counted over the cars of the profile and shown as the number on the button's badge.
  int upgradesAvailableCount = 0;
};

struct VehiclesButtonViewModelHelper : WidgetViewModelHelper<VehiclesButtonViewModel> {
  void UpdateModel(VehiclesButtonViewModel& model) override;
};

class VehiclesButtonView : public MenuButtonView<VehiclesButtonViewModel> {
 public:
  void Repaint(const VehiclesButtonViewModel& model) override;
};

class VehiclesButtonWidget : public BaseAutoUpdateWidget<VehiclesButtonViewModel,
                                                         VehiclesButtonViewModelHelper, VehiclesButtonView> {
 public:
  void Setup() override;
};

// --- the name of the selected car ---

struct SelectedVehicleViewModel : WidgetViewModel {
  // Empty while there is no current car.
  std::string vehicleName;
};

struct SelectedVehicleViewModelHelper : WidgetViewModelHelper<SelectedVehicleViewModel> {
  void UpdateModel(SelectedVehicleViewModel& model) override;
};

class SelectedVehicleView : public WidgetViewOf<SelectedVehicleViewModel> {
 public:
  void Repaint(const SelectedVehicleViewModel& model) override { _nameLabel->text = model.vehicleName; }
  static void Describe(FieldTable& table) { table.Field("nameLabel", &SelectedVehicleView::_nameLabel); }

 private:
  Ref<Label> _nameLabel;
};

// Listens to the fleet only between OnEnabled and OnDisabled, so an override of either must keep
// both halves.
class SelectedVehicleWidget : public BaseAutoInitWidget<SelectedVehicleViewModel,
                                                        SelectedVehicleViewModelHelper, SelectedVehicleView> {
 public:
  void OnEnabled() override;
  void OnDisabled() override;
};

// --- the button of the collections ---

struct CollectionButtonModel : WidgetViewModel {
  bool hasNewNotification = false;
  // The sum of the collections' notifications, the card sets ready to collect and the milestones
  // that can be collected. The last two join once the server profile is loaded and the feature
  // unlocked.
  int collectionsNotificationCount = 0;
  // Tells a real count of 0 from a model that has not been filled yet, which is not painted.
  bool isInited = false;
};

struct CollectionButtonModelHelper : WidgetViewModelHelper<CollectionButtonModel> {
  void UpdateModel(CollectionButtonModel& model) override;
};

class CollectionButtonView : public MenuButtonView<CollectionButtonModel> {
 public:
  void Repaint(const CollectionButtonModel& model) override;
};

class CollectionButtonWidget
    : public BaseAutoUpdateWidget<CollectionButtonModel, CollectionButtonModelHelper, CollectionButtonView> {
 public:
  void Setup() override { View()->Init(&CollectionButtonWidget::OnClick); }

 private:
  // Static, as it needs nothing of the widget; Setup can pass it on without capturing this.
  static void OnClick();
};

}  // namespace zr
