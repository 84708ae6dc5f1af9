#pragma once

#include <vector>

#include "race/gameplay/effects/pooled_effect.h"

namespace zr {

// A short-lived trigger that an ability's trail drops along its car's path, and that acts on the cars inside it. All
// volumes of one kind share a table of who is inside which, and one of them processes it in each physics step.
class TrailVolume : public PooledEffect {
 public:
  struct Table {
    struct AffectedCar {
      Ref<CarController> car;
      std::vector<Ref<TrailVolume>> volumes;
    };
    std::vector<AffectedCar> cars;
    double lastUpdate = -1;  // step time
  };

  // At the owner's place. Of several volumes around a car, the one with the highest value counts.
  void Setup(CarController& owner, float value, float lifeTime);
  const Ref<CarController>& Owner() const { return _owner; }

  void Deactivate() override;
  void OnStep() override;
  void OnTriggerEnter(Collider& other) override;
  void OnTriggerExit(Collider& other) override;

 protected:
  virtual Table& SharedTable() const = 0;
  virtual bool IsTarget(const CarController& /*car*/) const { return true; }  // the owner never is
  virtual void Affect(CarController& car, float value) const = 0;  // with 0 once, when it has left the last

 private:
  Ref<CarController> TargetOf(const Collider& collider) const;

  Ref<CarController> _owner;
  float _value = 0;
  float _lifeTime = 0;  // seconds left
};

// The part that trails have in common: they ride on a car, and drop volumes at even distances while they run.
class VolumeTrail : public PooledEffect {
 public:
  Ref<TrailVolume> effectVolumePrefab;
  float volumeSpawnDistanceDelta = 4;  // the square of the metres between two volumes
  float volumeLifeTime = 1;            // seconds

  void Deactivate() override;  // also takes back the volumes that it has dropped
  virtual void Stop() = 0;

  static void Describe(FieldTable& table);

 protected:
  void DropVolumeWhenDue(float value);

  Ref<CarController> _owner;
  bool _isRunning = false;

 private:
  Vec3 _lastSpawnPosition;
  std::vector<Ref<TrailVolume>> _effectVolumes;
};

}  // namespace zr
