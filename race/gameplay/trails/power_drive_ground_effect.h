#pragma once

#include <vector>

#include "race/gameplay/trails/surface_particles.h"
#include "race/gameplay/trails/trail_volume.h"
#include "sound/sound_event.h"

namespace zr {

// Shows on the nose of a car that drives in a power-drive trail, for as long as the trail refreshes it. A car has at
// most one, which is its child.
class PowerDriveGroundVictimEffect : public PooledEffect {
 public:
  Ref<ParticleSystem> effect;

  static void Apply(CarController& car, Ref<PowerDriveGroundVictimEffect> prefab);

  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  Ref<CarController> _owner;
  double _endTime = 0;  // game time
};

// Asks for a flotation offset, its value, for the cars inside it.
class PowerDriveGroundEffectVolume : public TrailVolume {
 public:
  Ref<PowerDriveGroundVictimEffect> victimEffectPrefab;

  static void ClearStaticResources();
  static void Describe(FieldTable& table);

 protected:
  Table& SharedTable() const override;
  void Affect(CarController& car, float value) const override;
};

// The trail that the muscle ability tears into the ground. It pauses while its car is in the air.
class PowerDriveGroundEffect : public VolumeTrail {
 public:
  std::vector<SurfaceParticles> vfxOverSurface;

  void Setup(CarController& car, float effectValue);  // and plays
  void Play();
  void Stop() override;

  void OnStep() override;
  static void Describe(FieldTable& table);

 private:
  CarSoundEvent _sound{"ability_muscle_power_drive"};
  float _effectValue = 0;
};

}  // namespace zr
