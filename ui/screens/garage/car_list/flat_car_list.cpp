/*
 * Shows the player's cars as reusable grid items, and turns the tabs' toggles into tests of cars.
 * A choice in an item rises through the list's own notification, while a chosen tab hands its test
 * to CarListTabs, which stores it as the last filter. The two halves are not joined here: the list
 * paints the ids it is given. Favourites go their own way, as a flag beside the stored test.
 */
#include "ui/screens/garage/car_list/flat_car_list.h"

#include "foundation/containers/lists.h"
#include "platform/animation/animator.h"
#include "platform/controls/toggle.h"
#include "server/profile/fleet.h"
#include "server/profile/owned_car.h"
#include "server/profile/profile.h"
#include "ui/widgets/car_labels/stars_view.h"
#include "ui/widgets/display/optional_parts.h"

namespace zr {

template struct Registered<CarListItem>;
template struct Registered<CarList>;
template struct Registered<CarListTabAllCars>;
template struct Registered<CarListTabCarClass>;
template struct Registered<CarListTabDuplicate>;
template struct Registered<CarListTabStars>;
template struct Registered<CarListTabFavorite>;
template struct Registered<CarListTabs>;

// Throws std::invalid_argument if the player has no car with this id. A car already in the current
// fleet shows the team panel and cannot be selected.
void CarListItem::Repaint(const std::string& carId) {
  _carId = carId;
  _car = Profile::GetCarById(carId);
  if (!_car) throw std::invalid_argument(Format("The player has no car {0}", carId));
  _carName->text = _car->data->title;
  _level->text = "1";
  const bool isInTeam = Contains(Profile::Instance()->Fleets().CurrentFleet().CarsIds(), carId);
  _inTeamPanel->SetActive(isInTeam);
  _selectToggle->interactable = !isInTeam;
  _favoriteToggle->SetIsOn(_car->IsFavorite());
}

// The handlers are added once and read _car and _carId when they run, so an item reused for
// another car reports the one it shows now. Only switching on counts as a selection.
void CarListItem::OnCreated() {
  _selectToggle->onValueChanged.Add(this, [this](bool on) {
    if (on) onSelectCar.SafetyInvoke(_car);
  });
  _favoriteToggle->onValueChanged.Add(this,
                                      [this](bool on) { Profile::Instance()->SetFavorite(_carId, on); });
}

void CarListItem::Describe(FieldTable& table) {
  using T = CarListItem;
  table.Field("carName", &T::_carName).Field("level", &T::_level).Field("inTeamPanel", &T::_inTeamPanel);
  table.Field("selectToggle", &T::_selectToggle).Field("favoriteToggle", &T::_favoriteToggle);
  table.Field("animator", &T::_animator, "none")
      .Field("image", &T::_image, "none")
      .Field("stars", &T::_stars, "none");
}

// Items are added when there are too few and never removed. After five cars, a call with three
// repaints the first three items and hides the other two. Each id must belong to the player,
// because an item throws for an unknown one and that ends the loop early.
void CarList::Repaint(const std::vector<std::string>& carsToDisplay) {
  while (_instantiatedItems.size() < carsToDisplay.size()) {
    _instantiatedItems.push_back(Copy(_itemPrototype, _grid));
    // Subscribed only when the item is made, so repeated repaints do not raise onSelectCar twice
    // for one choice.
    _instantiatedItems.back()->onSelectCar.Add(
        this, [this](const Profile::CarPtr& car) { onSelectCar.SafetyInvoke(car); });
  }
  for (size_t i = 0; i < _instantiatedItems.size(); i++) {
    SetActiveSafe(_instantiatedItems[i], i < carsToDisplay.size());
    if (i < carsToDisplay.size()) _instantiatedItems[i]->Repaint(carsToDisplay[i]);
  }
  SetActiveSafe(_itemPrototype, false);
}

void CarList::Describe(FieldTable& table) {
  table.Field("grid", &CarList::_grid).Field("itemPrototype", &CarList::_itemPrototype);
}

CarListTabAbstract::Filter CarListTabAbstract::FilterDelegate() const {
  return [](const OwnedCar&) { return false; };
}

void CarListTabAbstract::OnStarted() {
  // The toggle also reports being switched off. That is ignored, so the tab being left does not
  // put its own filter back.
  Get<Toggle>()->onValueChanged.Add(this, [this](bool on) {
    if (on) onSelectTab.SafetyInvoke(*this);
  });
}

CarListTabAbstract::Filter CarListTabAllCars::FilterDelegate() const {
  return [](const OwnedCar&) { return true; };
}

CarListTabAbstract::Filter CarListTabCarClass::FilterDelegate() const {
  // The collection is captured by value, so the stored filter does not depend on the tab's
  // lifetime.
  return [collection = _carCollection](const OwnedCar& car) { return car.data->collection == collection; };
}

void CarListTabFavorite::OnStarted() {
  // Passes on both states, unlike the other tabs, because switching off must clear the favourites
  // flag.
  Get<Toggle>()->onValueChanged.Add(this, [this](bool on) { onSelectTab.SafetyInvoke(on); });
}

// Stores a test that accepts every car and leaves isFavoriteOnly as it was. Until this or
// FilterCars has run, LastFilter is an empty function and must not be called.
void CarListTabs::ResetFilter() {
  FilterCars([](const OwnedCar&) { return true; });
}

void CarListTabs::OnCreated() {
  // The favourites tab is not a CarListTabAbstract, so the loop below would miss it. It may be
  // absent.
  if (const Ref<CarListTabFavorite> favorite = Object().GetInChildren<CarListTabFavorite>(true))
    favorite->onSelectTab.Add(this, [this](bool on) { isFavoriteOnly = on; });
  for (const Ref<CarListTabAbstract>& tab : Object().GetAllInChildren<CarListTabAbstract>(true))
    tab->onSelectTab.Add(this, [this](CarListTabAbstract& chosen) { FilterCars(chosen.FilterDelegate()); });
}

}  // namespace zr
