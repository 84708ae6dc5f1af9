#pragma once

#include <memory>
#include <vector>

#include "race/gameplay/component_abilities/car_ability_damage_volume.h"
#include "race/gameplay/component_abilities/component_ability.h"

namespace zr {

class Material;
class MeshRenderer;
class ParticleSystem;

// Turns the car into a phantom that passes through cars and obstacles, and burns the cars inside it. It refuses to
// turn solid again while one of them is inside.
class CarAbilityPhantom : public ComponentAbility {
 public:
  float damagePerSecond = 50;
  Ref<CarAbilityDamageVolume> damageVolume;

  // --- its look ---
  std::vector<Ref<MeshRenderer>> abilityAffectedMeshRenderers;  // wear the phantom's material
  std::shared_ptr<Material> phantomBodyMaterial;
  Ref<SceneObject> phantomWheels;
  std::vector<Ref<SceneObject>> wheels, shadows;  // hidden meanwhile
  Ref<ParticleSystem> fogActivation, fogCover, fogTrail;
  Ref<ParticleSystem> damageEffect;  // between the car and each victim
  int damageEmissionCount = 5;       // particles in each step

  bool IsUndamagable() const { return IsActive(); }  // but it is no shield: other abilities don't ask
  void Stop() override;
  void WaitAndStop();  // in the first frame in which nothing is inside

  void OnCreated() override;
  void OnDisabled() override { ShowLook(false); }
  void OnFrame() override { StopWithItsCar(); }
  static void Describe(FieldTable& table);

 protected:
  void Show(bool on) override;
  void ShowFailLook(bool on) override { ShowLook(on); }

 private:
  void ShowLook(bool on);
  void OnVolumeStay(Collider& other);
  Routine StopWhenFree();

  std::vector<std::vector<std::shared_ptr<Material>>> _initialMaterials;  // of each affected renderer
  std::vector<Ref<Collider>> _objectsInDamageVolume;
};

}  // namespace zr
