/*
 * Lets the gator seize a car, draw it into the mouth and destroy it after a delay. A bite volume
 * calls BiteFsm::Start, and from then on Process moves the bite on in each frame, from launch
 * through attaching and holding to Reset. _state says what is due, _t is the bite's clock, and
 * _enableCarLerp tells whether the car is already on the anchor. Setup must run before both Start
 * and Process, which use the settings unchecked.
 */
#include "race/creatures/gators/bite_gator.h"

#include "foundation/objects/object_extensions.h"
#include "platform/animation/animator.h"
#include "platform/core/time.h"
#include "platform/particles/particle_system.h"
#include "race/car/controller/car_controller.h"
#include "race/creatures/common/car_volumes.h"
#include "race/session/events/track_events.h"

namespace zr {

template struct Registered<GiantGatorV2>;

void GiantGatorV2::OnCreated() {
  _biteFsm.Setup(biteSettings, &GiantGatorV2::OnCarDestroyed);
  biteSettings.biteVolume1->onEnter.Add(this, &GiantGatorV2::OnBiteVolume1Enter);
  biteSettings.biteVolume2->onEnter.Add(this, &GiantGatorV2::OnBiteVolume2Enter);
}

void GiantGatorV2::OnFrame() { _biteFsm.Process(Time::Delta()); }

void GiantGatorV2::OnCarDestroyed(CarController& car) {
  ReportRacer(GiantGatorEvents::onDestructedByGator, car);
}

void GiantGatorV2::Describe(FieldTable& table) { table.Field("biteSettings", &GiantGatorV2::biteSettings); }

// --- the bite ---

void GiantGatorV2::BiteFsm::Setup(Data& settings, Bite::Callback onCarDestroyed) {
  _settings = &settings;
  _bite.Setup(settings, std::move(onCarDestroyed));
  _t = -1;
  SetActiveSafe(settings.explosionVfx, false);
  SetActiveSafe(settings.destroyVolume, false);
}

void GiantGatorV2::BiteFsm::Start(CarController& victim, int animationIndex) {
  // One bite at a time: a second car that enters in the same step, before the volumes are off, is
  // left alone here.
  if (_state != State::IDLE) return;
  _desiredAnim = animationIndex == 1 ? bite1Anim : bite2Anim;
  _settings->biteAnim->SetTrigger(_desiredAnim);
  _bite.victim.Choose(victim);
  _bite.Seize();
  ShowBiteVolumes(false);
  SetActiveSafe(_settings->explosionVfx, false);
  SetActiveSafe(_settings->destroyVolume, false);
  // Removed before it is added, so the handler is never registered twice and a bystander isn't
  // handled twice.
  _settings->destroyVolume->onEnter.Remove(this, &BiteFsm::OnDestroyEnter);
  _settings->destroyVolume->onEnter.Add(this, &BiteFsm::OnDestroyEnter);
  _state = State::LAUNCH;
  _t = 0;
}

void GiantGatorV2::BiteFsm::Process(float dt) {
  // Runs before the idle check below, or the idle sound would never be asked for. The attack sound
  // is asked for in one frame of a bite, as ATTACH_CAR lasts no longer.
  ProcessSound();
  if (_t < 0) return;
  _t += dt;
  ProcessDestructionVolume();
  if (_bite.victim.IsLost()) {
    _bite.StopAction();
    // The switch below then resets in this same frame. After a normal kill, RESPAWN is set behind
    // the switch, so the reset comes a frame later.
    _state = State::RESPAWN;
  }
  switch (_state) {
    case State::LAUNCH: _state = State::ATTACH_CAR; break;
    case State::ATTACH_CAR: AttachCar(); break;
    case State::RESPAWN: Reset(); break;
    default: break;
  }
  ProcessCarBiteAnchor();
}

void GiantGatorV2::BiteFsm::ProcessSound() {
  if (_state == State::ATTACH_CAR) _settings->PlayAttack(*_settings->body);
  if (_state == State::IDLE) _settings->PlayIdle(*_settings->body);
}

void GiantGatorV2::BiteFsm::ProcessDestructionVolume() {
  SetActiveSafe(_settings->destroyVolume, _state != State::IDLE);
}

void GiantGatorV2::BiteFsm::AttachCar() {
  _bite.ShowCrash();
  _bite.victim.AttachTo(*_settings->carAnchor);
  // Read after attaching, so that the pose is relative to the anchor and can shrink to nothing
  // there.
  _initialLocalPosition = _bite.victim->Object().LocalPosition();
  _initialLocalRotation = _bite.victim->Object().LocalRotation();
  _enableCarLerp = true;
  _state = State::PROCESS;
}

void GiantGatorV2::BiteFsm::ProcessCarBiteAnchor() {
  if (!_bite.victim || !_enableCarLerp) return;
  // Counted from the start of the bite, not from the attaching.
  if (_t > _settings->destroyDelay) {
    _bite.victim.LetGo();
    _bite.Kill(_bite.victim);
    _state = State::RESPAWN;
    return;
  }
  // At 0.07 s the share is 0.2, and 80 % of the first offset is left. From 0.35 s on the car stays
  // exactly on the anchor until the delay is over.
  const float share = Clamp01(_t / carAnchorTime);
  _bite.victim->Object().SetLocalPose(_initialLocalPosition * (1 - share),
                                      Slerp(_initialLocalRotation, {}, share));
}

void GiantGatorV2::BiteFsm::OnDestroyEnter(CarController& car) {
  // The victim is carried inside this volume itself and must not be taken for a bystander.
  if (!_bite.victim || _bite.victim.Car() == Ref(car)) return;
  Bite::ShowCrashTo(car, 0);
  // A Victim of its own, so that the car in the mouth stays the one the bite follows.
  Victim bystander;
  bystander.Choose(car);
  _bite.Kill(bystander);
}

void GiantGatorV2::BiteFsm::Reset() {
  _settings->destroyVolume->onEnter.Remove(this, &BiteFsm::OnDestroyEnter);
  SetActiveSafe(_settings->destroyVolume, false);
  ShowBiteVolumes(true);
  _state = State::IDLE;
  _t = -1;
  // Process calls ProcessCarBiteAnchor right after this, and without the flag cleared it would go
  // on moving the car.
  _enableCarLerp = false;
}

void GiantGatorV2::BiteFsm::ShowBiteVolumes(bool show) {
  SetActiveSafe(_settings->biteVolume1, show);
  SetActiveSafe(_settings->biteVolume2, show);
}

void GiantGatorV2::BiteFsm::Data::Describe(FieldTable& table) {
  BiteSettings::Describe(table);
  table.Field("biteVolume1", &Data::biteVolume1).Field("biteVolume2", &Data::biteVolume2);
  table.Field("destroyVolume", &Data::destroyVolume).Field("explosionVfx", &Data::explosionVfx);
  table.Field("biteAnim", &Data::biteAnim).Field("carAnchor", &Data::carAnchor).Field("body", &Data::body);
  table.Field("destroyDelay", &Data::destroyDelay);
}

}  // namespace zr
