/*
 * Plays the sounds of a car other than its engine loop, such as hits, landings, drift, nitro and
 * surroundings. Creation finds the car and subscribes to its events and the race's; nitro, launch
 * and wheel sounds are set up later, when the initialization of the device's own player's car is
 * reported. Landings, ramps, tricks and boost levels are found frame by frame, by comparing the
 * car's state with what was kept from the frame before. Disabling stops the event sounds and
 * forgets the volumes the car was in. A second component places copies of sound templates under
 * its object and then removes itself.
 */
#include "audio/cars/car_sound_manager.h"

#include "audio/cars/car_controller_sound.h"
#include "audio/cars/car_wheel_sound.h"
#include "platform/core/log.h"
#include "platform/core/time.h"
#include "platform/sound/audio_engine.h"
#include "race/car/controller/car_controller.h"
#include "race/car/controller/car_events.h"
#include "race/car/controller/car_startup_rpm_manager.h"
#include "race/car/physics/car_physics.h"
#include "race/car/processor/car_boost_input_manager.h"
#include "race/car/processor/car_network_processor.h"
#include "race/gameplay/collidables/collidable.h"
#include "race/gameplay/collidables/contacts.h"
#include "race/session/events/race_events_mediator.h"
#include "sound/sound_singleton.h"

namespace zr {
namespace {

constexpr std::string_view impactPower = "impact_power";  // metres per second

// Gives null for a contact without another collider, so callers have to check the result before
// reading its type.
Ref<Collidable> TouchedCollidable(const Contact& contact) {
  return contact.other ? Collidable::GetCollidableByGameObject(OtherObjectOf(contact)) : nullptr;
}

}  // namespace

void CarSoundManager::OnCreated() {
  Object().SetLocalPosition({});
  _carController = Object().GetInParents<CarController>();
  if (Ref<RaceEventsMediator> bus = RaceEventsMediator::Instance()) {
    bus->onStartDrift.Add(this, &CarSoundManager::OnStartDrift);
    bus->onStopDrift.Add(this, &CarSoundManager::OnStopDrift);
  }
  CarController::onCompleteInitialization.Add(this, &CarSoundManager::OnCompleteInitialization);
  // Everything below needs the car. Without one the component stays idle, as OnFrame returns early
  // too.
  if (!_carController) return;
  CarEvents& events = _carController->Events();
  events.onCollisionEnter.Add(this, &CarSoundManager::OnCollisionEnter);
  events.onCollisionStay.Add(this, [this](const Contact& contact) { SetupCollisionWithWall(true, contact); });
  events.onCollisionExit.Add(this,
                             [this](const Contact& contact) { SetupCollisionWithWall(false, contact); });
  events.onTriggerEnter.Add(this, &CarSoundManager::OnCarTriggerEnter);
  events.onTriggerExit.Add(this, &CarSoundManager::OnCarTriggerExit);
  events.onStartDestruct.Add(this, [this](auto&&...) { OnStartDestruct(); });
  // A car for the garage dissolves in before its platform can silence it, and the race's sounds aren't loaded there.
  events.onDisolveEffect.Add(this, [this] {
    if (RaceEventsMediator::Instance()) _disolveEffect.Play(*_carController);
  });
}

void CarSoundManager::OnCompleteInitialization(CarController& car) {
  // The event reports every car, so others are turned away here, and so is a car that isn't driven
  // by the player at this device.
  if (&car != _carController.Get() || !IsDeviceHumanPlayer(car)) return;
  CarBoostInputManager& boost = car.BoostManager();
  const auto activate = [this](CarController& own) { _activateNitro.Play(own); };
  boost.onActivate.Add(this, activate);
  boost.onAddBoost.Add(this, activate);
  boost.onDeactivate.Add(this, [this](CarController&) { _activateNitro.Stop(); });
  boost.onActivateFail.Add(this, [this](CarController& own) { _failNitro.Play(own); });
  // Ends an earlier wait, so that a repeated initialization doesn't leave two routines playing the
  // launch sound.
  _soundLaunchRoutine.Stop();
  _soundLaunchRoutine = StartRoutine(PlayLaunchSound());
  const std::vector<Ref<CarWheelPhysics>>& wheels = car.Physics().wheels;
  // Sounds and wheels are paired from opposite ends: with four of each, sound 0 gets wheel 3 and
  // sound 3 gets wheel 0. The smaller count sets the limit, so neither list is read past its end.
  for (size_t i = 0; i < std::min(carWheelSounds.size(), wheels.size()); i++)
    carWheelSounds[i]->SetupWheel(*wheels[wheels.size() - 1 - i], car);
}

Routine CarSoundManager::PlayLaunchSound() {
  const CarStartupRpmManager& launch = _carController->LaunchGameStartupManager();
  // If the launch is already over when the routine begins, its sound is skipped rather than played
  // late.
  if (launch.IsStarted()) co_return;
  while (!launch.IsStarted()) co_await NextFrame();
  // The zone is read in the first frame that sees the launch started. Bad and Overrev stay silent,
  // and any other zone plays the sound.
  const LaunchZone zone = launch.GetCurrentZone();
  if (zone != LaunchZone::Bad && zone != LaunchZone::Overrev) _overRevLaunch.Play(*_carController);
}

void CarSoundManager::OnFrame() {
  if (!_carController) return;
  UpdateLanding();
  UpdateJump();
  UpdateBoost();
  // Contacts are reported by physics steps, and a fast display has frames without any.
  const bool hasStepped = Time::StepNow() > _carHitStayWallTime + Time::Step();
  // Both tests are needed. With steps of 0.02 s and 144 frames a second, nearly three frames pass
  // per step, and counting frames alone would cut the scrape between two contacts.
  if (hasStepped && Time::Frame() - _carHitStayWallFrame > 1) _onCarHitStayWall.Stop();
  for (const EnvironmentSound& environment : environmentSounds) {
    if (!environment.sound.IsPlaying()) continue;
    SoundEventBase::SetRTPCValue("CarVelocity", _carController->CurrentSpeedKmh(), _carController->Object());
    SoundEventBase::SetRTPCValue("CarNitro", _carController->BoostManager().IsActive() ? 1 : 0,
                                 _carController->Object());
  }
}

void CarSoundManager::UpdateLanding() {
  CarController& car = *_carController;
  if (IsAllWheelsOffGround(car)) {
    _inAirTime += Time::Delta();
    const CarNetworkProcessor& state = car.NetworkProcessor();
    // Stored in each airborne frame, so the landing uses the speed from before the touchdown. Only
    // the part along gravity counts: 30 m/s forwards and 4 m/s downwards gives 4.
    _fallSpeed = Length(Project(car.Physics().Rigidbody()->Velocity(), state.CarPhysics_GravityDirection()));
  } else if (std::exchange(_inAirTime, 0) > minTimeInAir) {
    // The exchange has already set the air time back to 0, so short hops don't add up: with a
    // minimum of 0.5 s, two hops of 0.3 s both land silently.
    _onFinishJump.Play(car);
    _onFinishJump.SetRTPC(impactPower, _fallSpeed);
  }
}

void CarSoundManager::UpdateJump() {
  const CarNetworkProcessor& state = _carController->NetworkProcessor();
  // The simulation finds a ramp's volume by itself; the car's body gets no trigger event from it.
  const int ramp = state.CarPhysics_JumpVolumeId();
  // Plays when the id changes to a positive one: entering ramp 3 is heard, staying in it isn't,
  // and going straight on to ramp 5 is heard again. Leaving for 0 is silent.
  if (std::exchange(_jumpVolumeId, ramp) != ramp && ramp > 0) _onSpecialJump.Play(*_carController);
  const int trick = state.CarPhysics_IsTrickJump() ? state.CarPhysics_TricksQueue().currentTrickIdx : -1;
  // Each higher trick index plays once, so -1, 0, 1 gives two sounds. Falling back to -1 after the
  // jump lets trick 0 be heard in the next one.
  if (trick > std::exchange(_jumpTrickIdx, trick)) _onAirFlip.Play(*_carController);
}

void CarSoundManager::UpdateBoost() {
  const CarBoostInputManager& boost = _carController->BoostManager();
  const int mode = static_cast<int>(boost.BoostMode());
  if (std::exchange(_carBoostStep, mode) != mode)
    SoundEventBase::SetRTPCValue("nitro_power", static_cast<float>(mode), _carController->Object());
  // Sent only when it changes, and as a percentage: 0.35 goes out as 35.
  const float energy = boost.AccumulationValue();
  if (std::exchange(_carEnergy, energy) != energy)
    SoundEventBase::SetRTPCValue("car_charge", energy * 100, _carController->Object());
}

void CarSoundManager::OnStartDrift(CarController& car) {
  // The mediator's drift events carry the car they concern, so it has to be compared. A start that
  // is repeated while the loop plays doesn't restart it.
  if (&car == _carController.Get() && !_driftSound.IsPlaying()) _driftSound.Play(car, true);
}

void CarSoundManager::OnStopDrift(CarController& car) {
  if (&car == _carController.Get()) _driftSound.Stop();
}

void CarSoundManager::OnCollisionEnter(const Contact& contact) {
  const Ref<Collidable> other = TouchedCollidable(contact);
  if (!other) return;
  // Other types make no hit sound, but the contact still goes on to the wall check below.
  CarSoundEvent* hit = other->type == CollidableType::Car          ? &_onCarHitCar
                       : other->type == CollidableType::BounceWall ? &_onCarHitWall
                       : other->type == CollidableType::Road       ? &_onCarHitRoad
                                                                   : nullptr;
  if (hit) {
    hit->Play(*_carController);
    hit->SetRTPC(impactPower, Length(contact.relativeVelocity));
  }
  SetupCollisionWithWall(true, contact);
}

void CarSoundManager::SetupCollisionWithWall(bool play, const Contact& contact) {
  const Ref<Collidable> wall = TouchedCollidable(contact);
  if (!wall || wall->type != CollidableType::BounceWall || wall->material == Collidable::MaterialType::Air)
    return;
  // Stay contacts arrive again and again, so the loop is started only when it isn't playing yet;
  // the impact speed is refreshed each time.
  if (!play)
    _onCarHitStayWall.Stop();
  else if (!_onCarHitStayWall.IsPlaying())
    _onCarHitStayWall.Play(*_carController);
  _onCarHitStayWall.SetRTPC(impactPower, Length(contact.relativeVelocity));
  // OnFrame measures from these two stamps to end the loop when contacts stop coming without an
  // exit.
  _carHitStayWallFrame = Time::Frame();
  _carHitStayWallTime = Time::StepNow();
}

CarSoundManager::EnvironmentSound* CarSoundManager::EnvironmentOf(const Collider& volume) {
  const Ref<AudioEnvironment> environment = volume.Get<AudioEnvironment>();
  if (!environment) return nullptr;
  // The result points into environmentSounds, so it must not be kept across a change to that list.
  const auto found =
      std::ranges::find(environmentSounds, environment->auxBus, &EnvironmentSound::environment);
  return found == environmentSounds.end() ? nullptr : &*found;
}

void CarSoundManager::OnCarTriggerEnter(Collider& other) {
  if (EnvironmentSound* environment = EnvironmentOf(other)) {
    // Volumes with the same environment can overlap. After entering A and B, leaving A keeps the
    // sound because B is still listed, and leaving B stops it.
    environment->volumesIds.push_back(other.Life());
    if (!environment->sound.IsPlaying()) environment->sound.Play(*_carController);
  }
}

void CarSoundManager::OnCarTriggerExit(Collider& other) {
  if (EnvironmentSound* environment = EnvironmentOf(other)) {
    // Removes every entry of this volume, even if it was entered more than once, so one exit is
    // enough.
    std::erase(environment->volumesIds, other.Life());
    if (environment->volumesIds.empty()) environment->sound.Stop();
  }
}

void CarSoundManager::OnStartDestruct() {
  _activateNitro.Stop();
  _driftSound.Stop();  // a wreck reports no end of its drift
  _onCarExplosion.Play(*_carController);
  _onCarPlayerCrashed.Play(*_carController, true);
}

void CarSoundManager::OnDisabled() {
  // The list is kept by hand: a new sound event has to be added here, or it plays on after the car
  // is disabled.
  for (CarSoundEvent* sound :
       {&_disolveEffect, &_driftSound, &_overRevLaunch, &_onFinishJump, &_onSpecialJump, &_onCarExplosion,
        &_onCarPlayerCrashed, &_onCarHitCar, &_onCarHitWall, &_onCarHitStayWall, &_onCarHitRoad,
        &_activateNitro, &_failNitro, &_onAirFlip})
    sound->Stop();
  for (EnvironmentSound& environment : environmentSounds) {
    // An id left behind would keep the list from becoming empty, and the sound would then not stop
    // at the next exit.
    environment.volumesIds.clear();
    environment.sound.Stop();
  }
}

void CarSoundManager::EnvironmentSound::Describe(FieldTable& table) {
  table.Field("environment", &EnvironmentSound::environment).Field("sound", &EnvironmentSound::sound);
}

void CarSoundManager::Describe(FieldTable& table) {
  using Self = CarSoundManager;
  table.Field("carWheelSounds", &Self::carWheelSounds).Field("environmentSounds", &Self::environmentSounds);
  table.Field("disolveEffect", &Self::_disolveEffect).Field("driftSound", &Self::_driftSound);
  table.Field("overRevLaunch", &Self::_overRevLaunch).Field("onFinishJump", &Self::_onFinishJump);
  table.Field("onSpecialJump", &Self::_onSpecialJump).Field("onAirFlip", &Self::_onAirFlip);
  table.Field("onCarExplosion", &Self::_onCarExplosion)
      .Field("onCarPlayerCrashed", &Self::_onCarPlayerCrashed);
  table.Field("onCarHitCar", &Self::_onCarHitCar).Field("onCarHitStayWall", &Self::_onCarHitStayWall);
  table.Field("onCarHitWall", &Self::_onCarHitWall).Field("onCarHitRoad", &Self::_onCarHitRoad);
  table.Field("activateNitro", &Self::_activateNitro).Field("failNitro", &Self::_failNitro);
}
template struct Registered<CarSoundManager>;

void CarSoundObjectsinstantiator::OnEnabled() {
  // A silent server or a track simulation makes no copies, yet the component is removed there as
  // well. Moving the list out first means a further call finds nothing to copy.
  if (!IsSilentServer() && !RaceRole::Current().isSimulatingTrack)
    for (const Ref<SceneObject>& original : std::exchange(templates, {})) {
      // A missing template is logged and passed over, so the remaining ones are still placed.
      if (original)
        Copy(original, Object())->SetLocalPose({}, {});
      else
        LogError("A sound template of {0} is missing", Name());
    }
  Destroy(Ref<Component>(this));
}

void CarSoundObjectsinstantiator::Describe(FieldTable& table) {
  table.Field("templates", &CarSoundObjectsinstantiator::templates);
}
template struct Registered<CarSoundObjectsinstantiator>;

}  // namespace zr
