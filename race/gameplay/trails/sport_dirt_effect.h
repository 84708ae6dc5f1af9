#pragma once

#include <vector>

#include "race/gameplay/trails/surface_particles.h"
#include "race/gameplay/trails/trail_volume.h"
#include "sound/sound_event.h"

namespace zr {

// Dirt that spatters over the player's screen. Stands on the race camera.
class CameraVfxAbilitySportDirt : public SingletonWhileEnabled<CameraVfxAbilitySportDirt> {
 public:
  std::vector<SurfaceParticles> vfxOverSurface;

  void Apply(RoadSurfaceType surface);  // lasts a moment beyond the last call

  void OnFrame() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 private:
  void Show(Ref<ParticleSystem> particles);

  Ref<ParticleSystem> _shown;
  double _updateTime = -1;  // game time
};

// Dirt of one surface that a car's wheels throw, for as long as it is refreshed. A car has at most one, which is its
// child.
class SportDirtWheelEffect : public PooledEffect {
 public:
  std::vector<Ref<ParticleSystem>> effect;  // one for each wheel, in their order
  RoadSurfaceType surface = RoadSurfaceType::None;

  static void Apply(CarController& car, Ref<SportDirtWheelEffect> prefab);
  void SwitchEffects(bool on);

  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  Ref<CarController> _owner;
  double _endTime = 0;  // game time
};

// Spatters the screen when the local player drives through it. Its value is the number of a road surface.
class SportDirtEffectVolume : public TrailVolume {
 public:
  static void ClearStaticResources();

 protected:
  Table& SharedTable() const override;
  bool IsTarget(const CarController& car) const override;
  void Affect(CarController& car, float value) const override;
};

// The trail of dirt behind a car with the sport ability, also in the air.
class SportDirtEffect : public VolumeTrail {
 public:
  std::vector<Ref<SportDirtWheelEffect>> wheelSurfaceEffects;  // templates, each for its own surface
  Ref<ParticleSystem> vfx;                                     // may be none

  void Setup(CarController& car);  // and plays
  void Play();
  void Stop() override;

  void OnStep() override;
  static void Describe(FieldTable& table);

 private:
  CarSoundEvent _soundEvent{"ability_sport_super_grip"};
};

}  // namespace zr
