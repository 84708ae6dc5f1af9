/*
 * Puts timed effects on cars that pass through zones: a front and rear pair for speed-up zones,
 * and freely configured ones for custom triggers. Instances come from the pool and are recorded in
 * the car's VfxData. A ZoneEffectListener, added to the car with its first such effect, takes them
 * out of those records when their timer ends or the car is damaged. Custom effects that aren't
 * attached to the car are neither recorded nor listened to, and run on their timeout alone.
 */
#include "graphics/car_fx/driving/car_zone_effects.h"

#include <utility>

#include "foundation/objects/object_extensions.h"
#include "graphics/car_fx/registry/car_vfx_manager.h"
#include "graphics/car_fx/registry/vfx_data.h"
#include "platform/animation/animator.h"
#include "platform/scene/object_tree.h"
#include "race/car/physics/car_physics.h"
#include "race/gameplay/collidables/collidable.h"
#include "race/gameplay/damage/gameplay_destructible.h"
#include "race/net/u_network.h"

namespace zr {

template struct Registered<CarCustomVfxTrigger>;
template struct Registered<CarCustomVfxOnTriggerStay>;

namespace {

// Added to a car with its first zone effect, and ends those effects for it.
class ZoneEffectListener : public Component {
 public:
  // Needs a CarController on the same object. Damage ends the speed-up pair and all recorded
  // custom effects at once.
  void OnCreated() override {
    _car = Get<CarController>();
    _car->Destructible()->onGetDamage.Add(this, [this](Collidable&) {
      RemoveSpeedUpEffect();
      CarCustomEffect::Deactivate(*_car);
    });
  }

  // The end of a timer also disables the effect.
  void ListenTo(CarPoolVfxWithTimer& effect) { effect.OnDisableVfx.Add(this, &ZoneEffectListener::OnEnded); }

  void RemoveSpeedUpEffect() {
    // The record is emptied before the effects are deactivated. If that calls OnEnded, it finds no
    // match there and doesn't come back here.
    const auto [front, rear] = std::exchange(VfxData::Of(*_car).speedUpZoneVfx, {});
    if (front) front->Deactivate();
    if (rear) rear->Deactivate();
  }

 private:
  void OnEnded(CarPoolVfxWithTimer& effect, Ref<CarController>) {
    // A pooled effect may serve another car next, and this listener must not hear of its end then.
    effect.OnDisableVfx.Remove(this, &ZoneEffectListener::OnEnded);
    const Ref<VfxData> data = Get<VfxData>();
    if (!data || !_car || ObjectTree::IsDying(effect.Object())) return;  // It may go with its car.
    const Ref ended(effect);
    // The pair goes together: when either timer ends, the other effect is taken off too.
    if (ended == data->speedUpZoneVfx.frontEffect || ended == data->speedUpZoneVfx.rearEffect)
      RemoveSpeedUpEffect();
    // Deactivates only what was still recorded. An effect that a Deactivate call has already taken
    // out of the list is left to that call.
    if (std::erase(data->customVfx, ended)) effect.Deactivate();
  }

  Ref<CarController> _car;
};

// Treats the height of the wall collider as the car's length, so a height of 4 gives 2 ahead of
// the middle. Subtracted, the same offset reaches the rear.
Vec3 NoseOffset(const CarController& car) {
  return car.Object().Forward() * (car.Physics().WallCollider()->height / 2);
}

// None where no effects are shown.
Ref<CarController> CarWithEffects(const Collider& collider) {
  const Ref<Collidable> car = CarVfxManager::Instance() ? Collidable::GetCarCollidable(collider) : nullptr;
  return car ? car->GetCarController() : nullptr;
}

}  // namespace

void CarSpeedUpZoneEffect::Activate(CarController& car) const {
  if (UNetwork::IsSimulation()) return;
  EffectData& data = VfxData::Of(car).speedUpZoneVfx;
  // One of the two may be none when its pool gives nothing, so a single one is enough to count as
  // running. New effects were already set up by Create, hence the return.
  if (!data.frontEffect && !data.rearEffect) {
    data = {Create(car, _frontEffectPrototype), Create(car, _rearEffectPrototype)};
    return;
  }
  // A car that enters again keeps its pair, which is set up anew with the full timeout.
  if (data.frontEffect) data.frontEffect->Setup(car, _effectTimeout);
  if (!data.rearEffect) return;
  data.rearEffect->Setup(car, _effectTimeout);
  if (const Ref<ClipPlayer> animation = data.rearEffect->Extentions().animation) {
    // Stopped first, so that the clip begins again instead of carrying on from the previous entry.
    animation->Stop();
    animation->Play(_fadeOutAnimName);
  }
}

Ref<CarPoolVfxWithTimer> CarSpeedUpZoneEffect::Create(CarController& car,
                                                      Ref<CarPoolVfxWithTimer> prototype) const {
  const Ref<CarPoolVfxWithTimer> effect = TakeFromPool(prototype);
  if (!effect) return {};
  effect->Object().SetPose(car.Object().Position() + NoseOffset(car), car.Object().Rotation());
  effect->Object().SetParent(car.Object());
  effect->Setup(car, _effectTimeout);
  // The car gets one listener, which follows all its zone effects.
  GetOrCreate<ZoneEffectListener>(Ref(car))->ListenTo(*effect);
  return effect;
}

void CarCustomEffect::Activate(const SceneObject& source, CarController& car, const CustomVfx& effect) const {
  const Ref<CarPoolVfxWithTimer> instance = TakeFromPool(effect.vfx);
  if (!instance) return;
  Vec3 position;
  switch (effect.location) {
    case Location::Source: position = source.Position(); break;
    case Location::BodyCenter: position = car.Object().Position(); break;
    case Location::BodyFront: position = car.Object().Position() + NoseOffset(car); break;
    case Location::BodyRear: position = car.Object().Position() - NoseOffset(car); break;
  }
  // Orientation is independent of location: Front takes the car's rotation and anything else the
  // source's, wherever the effect is placed.
  instance->Object().SetPose(position,
                             (effect.orientation == Orientation::Front ? car.Object() : source).Rotation());
  // Deactivate for a single effect recognises instances by this name, so they must carry exactly
  // their prototype's. Prototypes that share a name are ended together.
  instance->Object().name = effect.vfx->Name();
  // From here on the car is no longer involved, so neither damage nor a Deactivate call reaches
  // this instance.
  if (!effect.attachToCar) return instance->Setup(effect.timeout);

  instance->Object().SetParent(car.Object());
  instance->Setup(car, effect.timeout);
  VfxData::Of(car).customVfx.push_back(instance);
  GetOrCreate<ZoneEffectListener>(Ref(car))->ListenTo(*instance);
}

void CarCustomEffect::Deactivate(CarController& car) { DeactivateAndClear(VfxData::Of(car).customVfx); }

// Moves the matches to a list of their own before ending them, so nothing that ending triggers can
// change customVfx while it is being walked. With A, B, A recorded and A asked for, B stays and
// two are ended.
void CarCustomEffect::Deactivate(CarController& car, const CustomVfx& effect) {
  std::vector<Ref<CarPoolVfxWithTimer>> ended;
  std::erase_if(VfxData::Of(car).customVfx, [&](const Ref<CarPoolVfxWithTimer>& instance) {
    const bool matches = instance && effect.vfx && instance->Name() == effect.vfx->Name();
    if (matches) ended.push_back(instance);
    return matches;
  });
  DeactivateAndClear(ended);
}

// Doesn't look for a running instance, so each entry adds another one with its own timeout.
void CarCustomVfxTrigger::OnTriggerEnter(Collider& other) {
  if (const Ref<CarController> car = CarWithEffects(other))
    CarVfxManager::CustomEffect().Activate(Object(), *car, _effect);
}

void CarCustomVfxOnTriggerStay::OnTriggerEnter(Collider& other) {
  const Ref<CarController> car = CarWithEffects(other);
  if (!car) return;
  // Ends the previous instance first, so that a repeated entry, for instance by a second collider
  // of the car, doesn't stack attached copies.
  CarCustomEffect::Deactivate(*car, _effect);
  CarVfxManager::CustomEffect().Activate(Object(), *car, _effect);
}

void CarCustomVfxOnTriggerStay::OnTriggerExit(Collider& other) {
  // Ends the effect on leaving, even if its timeout hasn't passed. This reaches attached instances
  // only, as the others aren't recorded.
  if (const Ref<CarController> car = CarWithEffects(other)) CarCustomEffect::Deactivate(*car, _effect);
}

void CarSpeedUpZoneEffect::Describe(FieldTable& table) {
  using T = CarSpeedUpZoneEffect;
  table.Field("frontEffectPrototype", &T::_frontEffectPrototype);
  table.Field("rearEffectPrototype", &T::_rearEffectPrototype);
  table.Field("effectTimeout", &T::_effectTimeout);
  table.Field("fadeOutAnimName", &T::_fadeOutAnimName);
}

void CarCustomEffect::CustomVfx::Describe(FieldTable& table) {
  using T = CustomVfx;
  table.Field("location", &T::location);
  table.Field("orientation", &T::orientation);
  table.Field("vfx", &T::vfx);
  table.Field("timeout", &T::timeout);
  table.Field("attachToCar", &T::attachToCar);
}

void CarCustomVfxTrigger::Describe(FieldTable& table) {
  using T = CarCustomVfxTrigger;
  table.Field("effect", &T::_effect);
  table.Field("condition", &T::_condition);
}

void CarCustomVfxOnTriggerStay::Describe(FieldTable& table) {
  table.Field("effect", &CarCustomVfxOnTriggerStay::_effect);
}

}  // namespace zr
