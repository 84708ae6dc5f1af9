#pragma once

#include <deque>
#include <map>
#include <memory>
#include <vector>

#include "platform/scene/object.h"
#include "schema/enumerations/common.h"

namespace zr {

class CarController;
class OwnedCar;

// Keeps car objects for reuse, by base id, because making one from its template is expensive. Free cars wait switched
// off, far from the track, and are reused first in, first out. The pool makes itself on first use and ends with the
// scene that was active then.
class CarPoolTemp : public Component {
 public:
  static constexpr int inactiveCarsThreshold = 10;

  // None from the end of a pool until AllowCreatingInstance, so that a scene that is being torn down makes no new one.
  static Ref<CarPoolTemp> Instance();
  static void AllowCreatingInstance();

  CarController& GetCar(schema::CarBaseId baseId);  // switched on; throws for a car without a template
  void ReleaseCar(SceneObject& car);                // one that the pool didn't make is destroyed

  void PrewarmCar(schema::CarBaseId baseId);              // at once
  void PrewarmCars(std::vector<schema::CarBaseId> cars);  // one in each frame
  void PrewarmPlayerCars(const std::vector<std::shared_ptr<OwnedCar>>& cars);

  int GetInactiveCarsCount() const;
  void UnloadInactiveIfNeeded();  // above the threshold
  void UnloadInactiveCars();      // also forgets the loaded templates
  static void DestroyInactiveCars();

  // A car that belongs to no pool: switched off and far from the track.
  static CarController& CreateNewCar(schema::CarBaseId baseId);

  void OnDisabled() override;
  void OnDestroyed() override;

 private:
  Routine PrewarmOneByOne(std::vector<schema::CarBaseId> cars);
  void DestroyFreeCars();

  std::map<schema::CarBaseId, std::deque<Ref<CarController>>> _freeCars;
  std::vector<Ref<CarController>> _activeCars;
};

}  // namespace zr
