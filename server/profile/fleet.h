#pragma once

#include <array>
#include <memory>
#include <string>
#include <vector>

#include "platform/core/notification.h"
#include "schema/enumerations/common.h"
#include "server/profile/synergy_processor.h"

namespace zr::schema {
struct ClientProfile;
}

namespace zr {

class OwnedCar;

// The cars that a player takes into races, each once. The first one is the car that the garage shows.
class Fleet {
 public:
  using CarPtr = std::shared_ptr<OwnedCar>;

  static constexpr int maxFleetSize = 1;          // cars that it takes from the profile
  static inline Notification<> onChangeCarFleet;  // the cars of any fleet have changed

  explicit Fleet(int index = 0);

  const std::vector<CarPtr>& SelectedCars() const { return _selectedCars; }
  std::vector<std::string> CarsIds() const;
  CarPtr CurrentCar() const;  // none in an empty fleet
  int SelectedSlot() const { return _currentCar; }
  void SetSelectedSlot(int slot);  // held within the fleet; -1 when it is empty
  int Index() const { return _index; }
  const SynergyProcessor& Synergy() const { return _synergy; }

  void AddCar(const CarPtr& car);
  void AddCars(const std::vector<CarPtr>& cars);
  void Clear();
  void InitFromCars(const std::vector<CarPtr>& cars);
  void InitFromFleet(const Fleet& fleet);
  bool Renew();  // the same cars as the profile has them now; false when one is no longer owned
  bool ChangeCar(const CarPtr& from, const CarPtr& to);  // `to` takes the place of `from`
  bool SwapCars(const CarPtr& a, const CarPtr& b);
  bool ChangeFirstCar(const CarPtr& car);
  bool SelectCurrentCar(schema::CarBaseId baseId);  // an owned one; the choice is stored
  // The same in the skin in which the player drives that model. Whatever changes the car by itself uses this.
  bool SelectCurrentModel(schema::CarModel model);

  int slots = maxFleetSize;  // stored with the fleet

 private:
  int Find(const CarPtr& car) const;  // -1: not here
  void TellSynergy() { _synergy.SetFleetCars(_selectedCars); }

  std::vector<CarPtr> _selectedCars;
  int _index;
  int _currentCar = 0;
  SynergyProcessor _synergy;
};

// The player's three fleets and the selected one, kept in step with the profile.
class PlayerFleet {
 public:
  static inline Notification<> onChangeFleet;

  Fleet& CurrentFleet() { return _fleets[size_t(_currentSelectedFleet)]; }
  std::vector<Fleet::CarPtr> FleetCars() const;  // of all of them

  // Reads the fleets anew unless they still begin with the stored car and all cars are still owned.
  void UpdateFromProfile(schema::ClientProfile& client);
  void LoadFromProfile(schema::ClientProfile& client);
  void SaveToProfile(schema::ClientProfile& client) const;
  void AddDefaultCars();
  void Clear();

 private:
  void LoadFleets(const schema::ClientProfile& client);

  std::array<Fleet, 3> _fleets{Fleet(0), Fleet(1), Fleet(2)};
  int _currentSelectedFleet = 0;
};

}  // namespace zr
