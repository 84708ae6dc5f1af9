#pragma once

#include <vector>

#include "graphics/car_fx/registry/car_pool_vfx.h"
#include "race/gameplay/damage/damage_types.h"

namespace zr {

class Body;
class VFXParticlesController;

// Loose parts of a car, which fly apart from its centre one after the other whenever it is shown.
class ExplodeCarParts : public PoolObject {
 public:
  void Activate() override;
  void Deactivate() override { Object().SetActive(false); }
  bool IsActive() const override { return Object().IsActive(); }

  void OnCreated() override;
  void OnEnabled() override { StartRoutine(Explode()); }
  void OnLateFrame() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 private:
  Routine Explode();
  void SetParentsForParts() const;

  std::vector<Ref<Body>> _parts;  // its children
  Vec2 _power, _torquePower;      // least and most impulse for each metre from the centre
  Vec3 _explodeCenterShift;       // metres, in the world
  float _partsDelay = 0;          // seconds between two parts
  float _lifeTime = 0;            // seconds after the last one

  std::vector<Vec3> _positions;  // of the parts as authored
  std::vector<Quat> _rotations;
};

// What a car shows when its destruction begins and when it is complete. `sender` is the car, and `target` the object
// at which the effects appear.
class CarExplosionEffect {
 public:
  enum class ExplosionType { Default, UnderWater };

  struct ExplosionSettings {
    ExplosionType type = ExplosionType::Default;
    Ref<ExplodeCarParts> prefabExplodeParts;  // may be none
    bool explodePartsAttachToCar = false;
    Ref<VFXParticlesController> prefabBeforeDestruct;
    bool beforeDestructAttachToCar = false;
    Ref<VFXParticlesController> prefab;

    static void Describe(FieldTable& table);
  };

  void ApplyOnDestruct(SceneObject& sender, SceneObject& target, ExplosionType type) const;
  void ApplyOnDestructCustom(SceneObject& sender, SceneObject& target, Ref<VFXParticlesController> prefab,
                             Ref<ExplodeCarParts> parts, bool attachParts) const;
  void ApplyOnStartDestruct(SceneObject& sender, SceneObject& target, DestructReason reason,
                            ExplosionType type) const;
  void ApplyOnStartDestructCustom(SceneObject& sender, SceneObject& target, DestructReason reason,
                                  Ref<VFXParticlesController> prefab, bool attach, Ref<ExplodeCarParts> parts,
                                  bool attachParts) const;
  static void Describe(FieldTable& table);

 private:
  const ExplosionSettings* Find(ExplosionType type) const;  // null, with an error, when there is none

  std::vector<ExplosionSettings> _settings;
};

}  // namespace zr
