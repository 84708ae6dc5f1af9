/*
 * Holds the cars chosen for races and keeps them in step with the profile. A Fleet points to the
 * profile's OwnedCar objects, which are made anew on each rebuild, so PlayerFleet either renews
 * the pointers by id or reads the fleets again from the client half. A fleet passes a changed list
 * on to its SynergyProcessor before it tells listeners, so they find both up to date. The fleets
 * are a working copy: a change reaches the client half when SaveToProfile writes it there.
 */
#include "server/profile/fleet.h"

#include <algorithm>

#include "platform/core/log.h"
#include "schema/types/cars.h"
#include "schema/types/profile.h"
#include "server/profile/owned_car.h"
#include "server/profile/profile.h"

namespace zr {

Fleet::Fleet(int index) : _index(index) {}

std::vector<std::string> Fleet::CarsIds() const {
  std::vector<std::string> ids;
  for (const CarPtr& car : _selectedCars) ids.push_back(car->id);
  return ids;
}

// Cars are compared by id, not by pointer, because two OwnedCar objects can stand for the same car
// before and after a rebuild. A null car matches nothing and gives -1.
int Fleet::Find(const CarPtr& car) const {
  auto found =
      std::ranges::find_if(_selectedCars, [&](const CarPtr& own) { return car && own->id == car->id; });
  return found == _selectedCars.end() ? -1 : int(found - _selectedCars.begin());
}

Fleet::CarPtr Fleet::CurrentCar() const {
  if (_selectedCars.empty()) return nullptr;
  // Clamped again because the list can change after the slot was set: slots -1 and 3 in a fleet of
  // one car both give index 0.
  return _selectedCars[size_t(std::clamp(_currentCar, 0, int(_selectedCars.size()) - 1))];
}

void Fleet::SetSelectedSlot(int slot) {
  // The minimum is taken last, so an empty fleet gives -1. std::clamp would be undefined here,
  // with an upper bound of -1 below the lower bound of 0.
  _currentCar = std::min(std::max(slot, 0), int(_selectedCars.size()) - 1);
}

void Fleet::AddCar(const CarPtr& car) {
  if (Find(car) >= 0) return;
  _selectedCars.push_back(car);
  TellSynergy();
  onChangeCarFleet.SafetyInvoke();
}

void Fleet::AddCars(const std::vector<CarPtr>& cars) {
  for (const CarPtr& car : cars)
    if (Find(car) < 0) _selectedCars.push_back(car);
  TellSynergy();
  onChangeCarFleet.SafetyInvoke();
}

void Fleet::Clear() {
  _selectedCars.clear();
  TellSynergy();
  onChangeCarFleet.SafetyInvoke();
}

void Fleet::InitFromCars(const std::vector<CarPtr>& cars) {
  Clear();
  // Clear leaves the slot as it was, so it is put back to the first car here.
  _currentCar = 0;
  AddCars(cars);
}

void Fleet::InitFromFleet(const Fleet& fleet) {
  _index = fleet._index;
  _currentCar = fleet._currentCar;
  _selectedCars = fleet._selectedCars;
  TellSynergy();
}

bool Fleet::Renew() {
  for (CarPtr& car : _selectedCars) {
    CarPtr owned = Profile::GetCarById(car->id);
    // Cars before the missing one are already exchanged by now and the synergy hasn't been told,
    // so after false the caller has to load the fleet again, as UpdateFromProfile does.
    if (!owned) return false;
    car = owned;
  }
  TellSynergy();
  return true;
}

bool Fleet::ChangeCar(const CarPtr& from, const CarPtr& to) {
  int place = Find(from);
  if (place < 0) {
    LogError("Can't find car ({0}) in fleet!", from ? ToText(from->BaseId()) : "none");
    return false;
  }
  // This device doesn't know a paint yet that was chosen on another one.
  if (CarInfo::IsNonBaseSkin(from->id)) Profile::Instance()->RememberSkinsOnSelectCar(from);
  _selectedCars[size_t(place)] = to;
  TellSynergy();
  onChangeCarFleet.SafetyInvoke();
  return true;
}

bool Fleet::SwapCars(const CarPtr& a, const CarPtr& b) {
  int first = Find(a), second = Find(b);
  if (first < 0 || second < 0) return false;
  if (first == second) return true;
  std::swap(_selectedCars[size_t(first)], _selectedCars[size_t(second)]);
  // The same cars remain in another order, so onChangeCarFleet isn't raised.
  TellSynergy();
  return true;
}

bool Fleet::ChangeFirstCar(const CarPtr& car) {
  if (_selectedCars.empty()) {
    AddCar(car);
    return true;
  }
  CarPtr first = _selectedCars.front();
  // The swap is tried first: if the car is already in the fleet, putting it in place of the first
  // one would list it twice.
  if (!SwapCars(first, car) && !ChangeCar(first, car)) return false;
  _currentCar = 0;
  return true;
}

bool Fleet::SelectCurrentCar(schema::CarBaseId baseId) {
  CarPtr current = CurrentCar();
  Ref<Profile> profile = Profile::Instance();
  if (profile && (!current || current->BaseId() != baseId)) {
    const std::vector<CarPtr>& owned = profile->CarList();
    auto car = std::ranges::find_if(owned, [&](const CarPtr& other) { return other->BaseId() == baseId; });
    if (car != owned.end() && ChangeCar(current, *car)) profile->SaveSelectedCars();
  }
  // Read again, since ChangeCar may have put another car there. The result tells whether the
  // wanted car is current now, so it is also true when nothing had to change.
  current = CurrentCar();
  return current && current->BaseId() == baseId;
}

// The skin may have been remembered for another account, whose owner had it.
bool Fleet::SelectCurrentModel(schema::CarModel model) {
  const Ref<Profile> profile = Profile::Instance();
  return profile &&
         (SelectCurrentCar(profile->GetWornSkin(model)) || SelectCurrentCar(CarInfo::GetCarBaseId(model)));
}

std::vector<Fleet::CarPtr> PlayerFleet::FleetCars() const {
  std::vector<Fleet::CarPtr> cars;
  for (const Fleet& fleet : _fleets)
    cars.insert(cars.end(), fleet.SelectedCars().begin(), fleet.SelectedCars().end());
  return cars;
}

void PlayerFleet::Clear() {
  for (Fleet& fleet : _fleets) fleet.Clear();
}

void PlayerFleet::UpdateFromProfile(schema::ClientProfile& client) {
  const std::vector<Fleet::CarPtr>& cars = CurrentFleet().SelectedCars();
  if (!cars.empty() && size_t(_currentSelectedFleet) < client.fleet.size()) {
    const schema::FleetCars& stored = *client.fleet[size_t(_currentSelectedFleet)];
    int slot = stored.selectedSlot;
    // Renew comes last in the condition because it alters the fleets; it runs only if the stored
    // slot still names the first car. A single fleet that fails to renew leads to a full reload.
    if (slot >= 0 && size_t(slot) < stored.cars.size() && stored.cars[size_t(slot)] == cars.front()->id &&
        std::ranges::all_of(_fleets, &Fleet::Renew))
      return;
  }
  LoadFromProfile(client);
}

void PlayerFleet::LoadFromProfile(schema::ClientProfile& client) {
  Clear();
  LoadFleets(client);
  // Written back so that the client half drops the ids of cars that are no longer owned and gets
  // the default cars when none was found.
  SaveToProfile(client);
}

void PlayerFleet::LoadFleets(const schema::ClientProfile& client) {
  bool found = false;
  for (size_t i = 0; i < std::min(client.fleet.size(), _fleets.size()); i++) {
    const schema::FleetCars& stored = *client.fleet[i];
    for (size_t place = 0; place < std::min(stored.cars.size(), size_t(Fleet::maxFleetSize)); place++) {
      Fleet::CarPtr car = Profile::GetCarById(stored.cars[place]);
      if (!car) continue;
      _fleets[i].AddCar(car);
      found = true;
    }
    _fleets[i].slots = stored.slots;
    // Follows the adding of the cars, because the slot is held within the cars present at this
    // moment; set before them it would become -1.
    _fleets[i].SetSelectedSlot(stored.selectedSlot);
  }
  if (!found) AddDefaultCars();
}

void PlayerFleet::AddDefaultCars() {
  Clear();
  _currentSelectedFleet = 0;
  for (Fleet& fleet : _fleets) fleet.slots = Fleet::maxFleetSize;
  Ref<Profile> profile = Profile::Instance();
  if (!profile) return;
  const std::vector<Fleet::CarPtr>& owned = profile->CarList();
  for (size_t i = 0; i < std::min(owned.size(), size_t(Fleet::maxFleetSize)); i++)
    CurrentFleet().AddCar(owned[i]);
  CurrentFleet().SetSelectedSlot(0);
}

void PlayerFleet::SaveToProfile(schema::ClientProfile& client) const {
  client.currentFleet = _currentSelectedFleet;
  std::vector<std::shared_ptr<schema::FleetCars>> stored;
  for (const Fleet& fleet : _fleets)
    stored.push_back(std::make_shared<schema::FleetCars>(schema::FleetCars{
        .cars = fleet.CarsIds(), .slots = fleet.slots, .selectedSlot = fleet.SelectedSlot()}));
  client.fleet = stored;
}

}  // namespace zr
