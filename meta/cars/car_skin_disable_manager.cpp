/*
 * Turns the configured hideCars records into sets of switched-off skins and models, and answers
 * from them and from the running season. HiddenCars lives in the world state and reads the records
 * when it is made, so the configuration and the car data must be loaded before the first question.
 * Init also offers the skin question through the CarAvailability interface, which leads back to
 * the same static method.
 */
#include "meta/cars/car_skin_disable_manager.h"

#include <set>

#include "foundation/text/text.h"
#include "meta/seasons/seasons_manager.h"
#include "platform/core/application.h"
#include "platform/core/world_state.h"
#include "schema/types/cars.h"
#include "schema/types/prefabs.h"
#include "server/cars/car_info.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/upward/car_availability.h"

namespace zr {

template struct Registered<CarSkinDisableManager>;

namespace {

struct DisabledCars {
  std::set<schema::CarModel> cars;
  std::set<schema::CarBaseId> skins;
};

// A model's base skin stands for the whole model.
DisabledCars CreateDisabledCarsFromList(const std::vector<schema::CarBaseId>& ids) {
  DisabledCars disabled;
  for (schema::CarBaseId id : ids) {
    CarInfo::DataPtr data = CarInfo::GetDataById(id);
    if (!data) continue;
    disabled.skins.insert(id);
    // Any other skin switches off only itself and leaves its model available.
    if (!CarInfo::IsBaseSkin(id)) continue;
    disabled.cars.insert(data->model);
    for (schema::CarBaseId skin : CarInfo::GetBaseIdsByModel(data->model)) disabled.skins.insert(skin);
  }
  return disabled;
}

// A later record replaces an earlier one of the same scope.
struct HiddenCars {
  DisabledCars allVersions, thisVersion;
  HiddenCars() {
    for (const auto& record : RemotePrefabsManager::Prefabs().hideCars) {
      // The word "all" matches in any case, a version only exactly; records for other versions are
      // passed over.
      if (ToLower(record->clientVersion) == "all")
        allVersions = CreateDisabledCarsFromList(record->cars);
      else if (record->clientVersion == Application::version)
        thisVersion = CreateDisabledCarsFromList(record->cars);
    }
  }
};

struct CarAvailabilityAnswers : Living, CarAvailability {
  bool IsDisabledSkin(schema::CarBaseId id) const override {
    return CarSkinDisableManager::IsDisabledSkin(id);
  }
};

}  // namespace

void CarSkinDisableManager::Init() {
  SingletonDontdestroy::Init();
  Upward<CarAvailability>::Offer(&WorldState<CarAvailabilityAnswers>());
}

bool CarSkinDisableManager::IsDisabledSkin(schema::CarBaseId id) {
  const HiddenCars& hidden = WorldState<HiddenCars>();
  // A hidden model has all its skins in these sets already, so the sets of cars needn't be
  // searched.
  return SeasonsManager::IsCarUnavailable(id) || hidden.allVersions.skins.contains(id) ||
         hidden.thisVersion.skins.contains(id);
}

bool CarSkinDisableManager::IsDisabledCar(schema::CarModel model) {
  const HiddenCars& hidden = WorldState<HiddenCars>();
  return SeasonsManager::IsCarUnavailable(CarInfo::GetCarBaseId(model)) ||
         hidden.allVersions.cars.contains(model) || hidden.thisVersion.cars.contains(model);
}

}  // namespace zr
