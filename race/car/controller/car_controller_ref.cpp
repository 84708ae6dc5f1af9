/*
 * Looks up car templates by resource path in a table that lives in the world state, so refs with
 * an equal path share one loaded template until it is unloaded.
 */
#include "race/car/controller/car_controller_ref.h"

#include <map>

#include "foundation/text/text.h"
#include "platform/core/log.h"
#include "platform/core/world_state.h"
#include "race/car/controller/car_controller.h"

namespace zr {
namespace {

struct LoadedCarTemplates {
  std::map<std::string, Ref<CarController>> byPath;
};

}  // namespace

Ref<CarController> CarControllerRef::Prefab() const {
  if (_resourcesPath.empty()) return {};
  // A reference into the table: a load that fails leaves the entry empty, so the next call tries,
  // and logs, again.
  Ref<CarController>& prefab = WorldState<LoadedCarTemplates>().byPath[_resourcesPath];
  if (!prefab) prefab = Resources::LoadTemplate<CarController>(_resourcesPath);
  if (!prefab) LogError("Can't find prefab: {0}", _resourcesPath);
  return prefab;
}

std::string CarControllerRef::Name() const { return ReplaceAll(_resourcesPath, "cars/", ""); }

void CarControllerRef::Unload() const { WorldState<LoadedCarTemplates>().byPath.erase(_resourcesPath); }

void CarControllerRef::UnloadAll() { WorldState<LoadedCarTemplates>().byPath.clear(); }

}  // namespace zr
