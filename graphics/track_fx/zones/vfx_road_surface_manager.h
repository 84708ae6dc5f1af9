#pragma once

#include <map>
#include <vector>

#include "foundation/startup/singletons.h"
#include "platform/maths/curve.h"
#include "race/track/road_surface_type.h"

namespace zr {

class CarController;
class CarWheelPhysics;
class ParticleSystem;

// Keeps an effect under every wheel that rolls on loose ground, tinted by the light of the road there.
class VFXRoadSurfaceManager : public SingletonDestructible<VFXRoadSurfaceManager> {
 public:
  struct ParticleSettings {
    Curve curve = Curve::Linear(0, 0.5f, 1, 0.5f);
    float maxSpeed = 120, maxValue = 1;

    static void Describe(FieldTable& table);
  };

  struct Settings {
    RoadSurfaceType surfaceType = RoadSurfaceType::None;
    Ref<SceneObject> vfxPrototype;  // an entry without one is ignored
    int countToPrewarm = 0;
    // The game does not read these fields; they are kept for the settings files:
    bool dependsOnWheelSpeed = false;
    ParticleSettings vfxRateMultiplier, vfxLifetimeMultiplier, vfxStartSizeMultiplier;

    static void Describe(FieldTable& table);
  };

  struct WheelInfo {
    Ref<CarWheelPhysics> wheel;
    Ref<SceneObject> vfxObj;
    Ref<ParticleSystem> particleSystem;
    RoadSurfaceType surface = RoadSurfaceType::None;  // whose effect is attached
  };

  void OnCarSpawn(CarController& car, bool pitStop);
  void OnCarRelease(CarController& car);
  // Returns the surface whose effect the wheel has now.
  RoadSurfaceType OnWheelChangeSurface(size_t wheelNumber, CarWheelPhysics& wheel, CarController& car);
  Ref<SceneObject> GetVFXObj(RoadSurfaceType surface);  // none for a kind without an effect
  void ReleaseVFXObj(WheelInfo& info);
  const Settings* FindSettingsNoAlloc(RoadSurfaceType surface) const;

  void Init() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  struct Pool {
    std::vector<Ref<SceneObject>> free;
    Color baseColor;
  };

  struct CarWheelsInfo {
    Ref<CarController> car;
    std::vector<WheelInfo> wheels;
  };

  void Prewarm();
  CarWheelsInfo* Find(const CarController& car);

  std::vector<Settings> _settings;

  std::map<RoadSurfaceType, Pool> _pools;  // of the kinds that have an effect
  std::vector<CarWheelsInfo> _wheelsByCar;
};

}  // namespace zr
