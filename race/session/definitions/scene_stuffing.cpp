/*
 * Sorts a scene's optional objects by name into those a race keeps, which are activated, and those
 * it does without, which are destroyed.
 */
#include "race/session/definitions/scene_stuffing.h"

#include "foundation/containers/lists.h"
#include "race/net/resim/network_simulator.h"
#include "race/net/u_network.h"

namespace zr {

template struct Registered<SceneStuffingStorageAsset>;

void SceneStuffing::SetupStuffing(const std::vector<std::string>& raceStuffing,
                                  const std::vector<Ref<SceneObject>>& sceneStuffing) {
  for (const Ref<SceneObject>& object : sceneStuffing) {
    if (!object) continue;
    // A name in the race's list that matches no object has no effect, because the loop runs over
    // the scene's objects.
    if (!Contains(raceStuffing, object->name)) {
      Destroy(object);
      continue;
    }
    object->SetActive(true);
    // Comes after the destroyed objects have been skipped, so only kept ones add colliders.
    if (UNetwork::IsPureClient()) NetworkSimulator::AddCollidersToSimulationSceneFromRoot(*object, false);
  }
}

void SceneStuffingStorageAsset::StorageData::Describe(FieldTable& table) {
  table.Field("sceneName", &StorageData::sceneName).Field("stuffingOptions", &StorageData::stuffingOptions);
}

void SceneStuffingStorageAsset::Describe(FieldTable& table) {
  table.Field("data", &SceneStuffingStorageAsset::data);
}

}  // namespace zr
