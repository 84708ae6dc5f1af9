/*
 * Connects the race to the look of its cars: one object is offered under five interfaces, and its
 * calls go on to an effect of the scene's manager or to a component on the car. Two guards decide
 * what gets through. Shows() asks for a manager only, while Shows(car) also turns away a car that
 * has faded out. Calls that end or release something use the weaker guard or none, so that what
 * began earlier can still be ended.
 */
#include "graphics/car_fx/driving/countdown_vfx_controller.h"
#include "graphics/car_fx/hits/car_sparks_controller.h"
#include "graphics/car_fx/registry/car_vfx_manager.h"
#include "graphics/car_fx/registry/vfx_data.h"
#include "graphics/car_fx/registry/vfx_settings.h"
#include "race/upward/looks/car_drift_effects.h"
#include "race/upward/looks/car_launch_effects.h"
#include "race/upward/looks/car_sparks.h"
#include "race/upward/looks/car_vfx.h"
#include "race/upward/looks/car_vfx_lifetime.h"

namespace zr {

// Passes what the race asks of a car's effects on to the scene's CarVfxManager and the car's own components. In a scene
// without a manager it leaves the cars alone.
class CarVfxLink : public SingletonDontdestroy<CarVfxLink>,
                   public CarVfx,
                   public CarVfxLifetime,
                   public CarDriftEffects,
                   public CarLaunchEffects,
                   public CarSparks {
 public:
  void Init() override {
    // The base is set up before the object is offered to others. Each line below registers a
    // single interface, so one added to the class needs its own Offer here.
    SingletonDontdestroy::Init();
    Upward<CarVfx>::Offer(this);
    Upward<CarVfxLifetime>::Offer(this);
    Upward<CarDriftEffects>::Offer(this);
    Upward<CarLaunchEffects>::Offer(this);
    Upward<CarSparks>::Offer(this);
  }

  // --- power-ups and abilities ---
  void SetShieldActive(CarController& car, bool on) override {
    // Fading out is not checked here, because the same call also switches the shield off, and that
    // has to reach a faded car too.
    if (Shows()) Effects::ShieldEffect().SetActive(car, on);
  }
  void SetBoostActive(CarController& car, bool on) override {
    if (Shows()) Effects::BoostEffect().SetActive(car, on);
  }
  void ActivateNitroCollect(CarController& car) override {
    // A one-off effect has nothing to switch off later, so a car that has faded out can simply be
    // skipped.
    if (Shows(car)) Effects::NitroCollectEffect().Activate(car);
  }
  void ShowNitroMinigame(CarController& car) override {
    if (Shows(car)) Effects::NitroMinigameEffect().Activate(car, true);
  }
  void ActivateSpeedUpZone(CarController& car) override {
    if (Shows(car)) Effects::SpeedUpZoneEffect().Activate(car);
  }
  bool HaveLightningChargeVfx(const CarController& car) const override {
    return Effects::AbilityLightningEffect().HaveChargeVfx(car);
  }
  void ActivateLightningCharge(CarController& car) override {
    if (Shows()) Effects::AbilityLightningEffect().ActivateCharge(car);
  }
  void ActivateLightningMiss(CarController& car) override {
    if (Shows()) Effects::AbilityLightningEffect().ActivateMiss(car);
  }
  bool HaveLightningBoltVfx(const CarController& car) const override {
    return Effects::AbilityLightningEffect().HaveBoltVfx(car);
  }
  void ActivateLightningBolt(CarController& car) override {
    if (Shows()) Effects::AbilityLightningEffect().ActivateBolt(car);
  }
  void ActivateLightningBolt(const Vec3& position, const Quat& rotation) override {
    Effects::AbilityLightningEffect().ActivateBolt(position, rotation);
  }
  void ActivateMineDrop(CarController& car) override { Effects::AbilityMineEffect().ActivateDrop(car); }
  void ActivateMineExplosion(CarController& car) override {
    if (Shows()) Effects::AbilityMineEffect().ActivateExplosion(car);
  }
  void SetGhostModeActive(CarController& car, bool on, float seconds) override {
    if (Shows()) Effects::AbilityGhostModeEffect().SetActive(car, on, seconds);
  }
  void SetDissolveActive(CarController& car, bool on) override {
    if (Shows()) Effects::DisolveEffect().SetActive(car, on);
  }

  // --- a car's life ---
  void CreateVfxData(CarController& car) override {
    if (Shows()) VfxData::Of(car);
  }
  void StopBoostEffect(CarController& car) override {
    // Looks for the data without creating it: a car that has none has no boost to stop.
    if (Shows() && car.Get<VfxData>()) Effects::BoostEffect().Deactivate(car);
  }
  void PlayFadeOutFor(CarController& car) override {
    if (Shows()) VFXSettings::PlayFadeOutFor(car);
  }
  void ReleaseParticles(CarController& car) override {
    // Needs no manager, since the data is found on the car itself. Its effects can thus be
    // released even when the scene's manager has gone.
    if (const Ref<VfxData> data = car.Get<VfxData>()) data->ReleaseAll();
  }

  // --- drifts ---
  void Show(CarController& car, bool fail, bool trail) override {
    // Stricter than Hide: a faded car gets no new drift effect, but one shown before the fade can
    // still be hidden.
    if (Shows(car)) Effects::DriftEffect().Show(car, fail, trail);
  }
  void Hide(CarController& car) override {
    if (Shows()) Effects::DriftEffect().Hide(car);
  }
  void HideWithoutValidateAll(CarController& car) override {
    if (Shows()) Effects::DriftEffect().HideWithoutValidateAll(car);
  }
  void SetFrictionEffect(CarController& car) override {
    if (Shows(car)) Effects::DriftEffect().SetFrictionEffect(car);
  }

  // --- the launch ---
  void StartCountdownEffects(CarController& car) override {
    // Only switches on a controller that the car already has. ShowCountdown is the one that adds
    // it.
    if (const auto controller = car.Get<CountdownVFXController>()) controller->SetOn();
  }
  void ShowCountdown(CarController& car, LaunchZone zone, bool isAccelerating) override {
    if (!Shows()) return;
    Ref<CountdownVFXController> controller = car.Get<CountdownVFXController>();
    // The first call for a car adds the controller, and later calls find it again, so Init and
    // SetOn run here once for each controller. Both come before the first OnRpmUpdate.
    if (!controller) {
      controller = car.Object().Add<CountdownVFXController>();
      controller->Init(car);
      controller->SetOn();
    }
    controller->OnRpmUpdate(zone, isAccelerating);
  }
  void EndCountdown(CarController& car) override {
    const auto controller = car.Get<CountdownVFXController>();
    // No countdown was shown for this car, so there is nothing to end.
    if (!controller) return;
    controller->OnStartRace();
    // The controller is told of the start first and removed only after the delay it names, which
    // leaves it time to play its ending.
    Destroy(Ref<Component>(controller), controller->TimeStayAliveAfterRaceStart());
  }

  // --- sparks ---
  void AddDamageSparks(CarController& car, float damage, const Vec3& point, Ref<Collidable> source) override {
    const auto sparks = car.Get<CarSparksController>();
    // Sparks need both the component on the car and a car that is still shown; without either the
    // damage goes unseen.
    if (sparks && Shows(car)) sparks->AddDamageSparks(damage, point, source);
  }
  void StartContinuousCollision(CarController& car, bool isLeftSide, Wall::SurfaceType surface) override {
    const auto sparks = car.Get<CarSparksController>();
    if (sparks && Shows(car)) sparks->StartContinuousCollision(isLeftSide, surface);
  }
  void EndContinuousCollision(CarController& car) override {
    // Unlike the start, the end is let through without a guard. A stream that began before the car
    // faded out would otherwise run on until its maximum life time.
    if (const auto sparks = car.Get<CarSparksController>()) sparks->EndContinuousCollision();
  }
  void ShowBottomSpark(CarController& car, int wheel, bool isLanding) override {
    // The landing flag picks the size: a landing takes the large sparks, any other touch the small
    // ones.
    if (Shows(car)) Effects::BottomSparkEffect().Activate(car, wheel, isLanding);
  }
  void DeInit(CarController& car) override {
    // Unguarded too, so that the sparks can be dropped at any time.
    if (const auto sparks = car.Get<CarSparksController>()) sparks->DeInit();
  }

 private:
  using Effects = CarVfxManager;

  // Asked anew at each call, because this object outlives scenes and the manager belongs to one of
  // them.
  static bool Shows() { return static_cast<bool>(CarVfxManager::Instance()); }
  // The order matters: the fade is looked up only once a manager is known to be there.
  static bool Shows(const CarController& car) { return Shows() && !VfxData::HasFadedOut(car); }
};

template struct Registered<CarVfxLink>;

}  // namespace zr
