#pragma once

#include <memory>
#include <vector>

#include "foundation/startup/singletons.h"
#include "race/gameplay/prediction/destruction_prediction_manager.h"

namespace zr {

class CollisionPredictionTarget;

// Looks ahead for crashes on the race server. In every physics step, copies of the racing cars coast on for a moment in
// a scene of their own, and their contacts go through the usual resolution as predictions. A kill that is found there
// is carried out at once. On the server and on its clients it also runs the destructions that are due in a later tick.
class CollisionPredictionManager : public SingletonDestructible<CollisionPredictionManager> {
 public:
  int predictionTicks = 15;  // physics steps

  void Process();  // after the cars' ticks, while there is a race server

  // Without a tick above 0, it is due in that of the predicted contact which is being resolved.
  void RegisterServerDestructionPrediction(DestructionPredictionManager::ServerPrediction prediction);
  void RegisterClientDestructionPrediction(const schema::UPacketDestructCar& packet);

  void LateInit() override;
  void OnStarted() override;
  void OnBeforeDestroy() override { _scene = nullptr; }
  static void Describe(FieldTable& table);

 private:
  SceneObject& CreateRoot(std::string name);
  void CopyWalls();
  void AddTarget();
  size_t PrepareTargets();  // the first so many stand for cars
  void ValidateContacts(const CollisionPredictionTarget& target);

  std::shared_ptr<Scene> _scene;  // only on the race server
  Ref<SceneObject> _carContainer;
  std::vector<Ref<CollisionPredictionTarget>> _targets;
  DestructionPredictionManager _destructionPredictionManager;
  int _destructionTickCached = 0;
};

}  // namespace zr
