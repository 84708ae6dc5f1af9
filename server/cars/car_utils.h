#pragma once

#include <algorithm>
#include <memory>
#include <vector>

#include "server/cars/car_info.h"
#include "server/profile/owned_car.h"

namespace zr {

// Lists of cars from the catalogue, the configuration's default cars and the player's own. Cars that can't be had now
// are left out.
class CarUtils {
 public:
  using CarPtr = std::shared_ptr<OwnedCar>;

  static std::vector<CarPtr> GetAllAvailableDefaultCars();  // in catalogue order
  static std::vector<CarPtr> GetAllAvailablePlayableDefaultCars();
  static void RemoveUnavailableCars(std::vector<CarPtr>& cars);
  // The whole catalogue, with the player's car in the place of the one with its base id.
  static std::vector<CarPtr> GetAvailableProfileCarList();

  // CarUtils::Select(cars, &CarInfo::Data::tier, schema::CarTier::Tier1)
  template <class Member, class Value>
  static std::vector<CarPtr> Select(const std::vector<CarPtr>& cars, Member CarInfo::Data::*member,
                                    Value value) {
    std::vector<CarPtr> selected;
    std::ranges::copy_if(cars, std::back_inserter(selected),
                         [&](const CarPtr& car) { return *car->data.*member == value; });
    return selected;
  }
  static std::vector<CarPtr> Select(const std::vector<CarPtr>& cars, schema::CarBaseId baseId);

  // The base id that stands for the model; None, with an error, when the configuration names none.
  static schema::CarBaseId GetDefaultBaseId(schema::CarModel model);
  static schema::CarBaseId GetDefaultBaseId(schema::CarBaseId baseId);
  static int GetPlayerCarLevel(schema::CarModel model);  // -1 when the player has no car of the model
};

}  // namespace zr
