/*
 * Builds car lists by filtering copies of the catalogue's base cars, and looks up base ids and
 * levels by model. Copying a list copies only pointers, so the cars themselves are shared with the
 * catalogue or the profile.
 */
#include "server/cars/car_utils.h"

#include "platform/core/log.h"
#include "schema/types/cars.h"
#include "schema/types/prefabs.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/profile/profile.h"
#include "server/upward/car_availability.h"

namespace zr {

std::vector<CarUtils::CarPtr> CarUtils::GetAllAvailableDefaultCars() {
  std::vector<CarPtr> cars = CarInfo::CarAllList();
  const auto& defaults = RemotePrefabsManager::Prefabs().carsDefault;
  // Drops base cars that the present configuration doesn't name as defaults, such as those left
  // from an earlier Load.
  std::erase_if(cars, [&](const CarPtr& car) {
    return std::ranges::none_of(defaults,
                                [&](const auto& entry) { return entry->carBaseId == car->BaseId(); });
  });
  RemoveUnavailableCars(cars);
  return cars;
}

std::vector<CarUtils::CarPtr> CarUtils::GetAllAvailablePlayableDefaultCars() {
  return Select(GetAllAvailableDefaultCars(), &CarInfo::Data::isPlayable, true);
}

std::vector<CarUtils::CarPtr> CarUtils::Select(const std::vector<CarPtr>& cars, schema::CarBaseId baseId) {
  return Select(cars, &CarInfo::Data::baseId, baseId);
}

void CarUtils::RemoveUnavailableCars(std::vector<CarPtr>& cars) {
  std::erase_if(
      cars, [](const CarPtr& car) { return Upward<CarAvailability>::Get().IsDisabledSkin(car->BaseId()); });
}

std::vector<CarUtils::CarPtr> CarUtils::GetAvailableProfileCarList() {
  std::vector<CarPtr> cars = CarInfo::CarAllList();
  // Runs before the player's cars are put in, so a disabled car has no place left to return to.
  RemoveUnavailableCars(cars);
  for (const CarPtr& owned : Profile::Instance()->CarList()) {
    auto same = std::ranges::find(cars, owned->BaseId(), [](const CarPtr& car) { return car->BaseId(); });
    // Cars are replaced, not added: an owned skin whose base id isn't in the list doesn't appear.
    if (same != cars.end()) *same = owned;
  }
  return cars;
}

schema::CarBaseId CarUtils::GetDefaultBaseId(schema::CarModel model) {
  // Asks the configuration, not the catalogue's base cars; its first entry for the model wins.
  for (const auto& entry : RemotePrefabsManager::Prefabs().carsDefault)
    if (entry->carModel == model) return entry->carBaseId;
  LogError("Cant find base id in prefab for car model: {0}", model);
  return schema::CarBaseId::None;
}

schema::CarBaseId CarUtils::GetDefaultBaseId(schema::CarBaseId baseId) {
  return GetDefaultBaseId(CarInfo::TryGetModelByBaseId(baseId));
}

int CarUtils::GetPlayerCarLevel(schema::CarModel model) {
  // The first car of the model in the profile's list decides: with levels 4 and 9 in that order
  // the result is 4.
  for (const CarPtr& car : Profile::Instance()->CarList())
    if (car->ModelId() == model) return car->Level();
  return -1;
}

}  // namespace zr
