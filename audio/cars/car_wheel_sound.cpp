/*
 * Runs two loops for one wheel while it touches the ground, and feeds the sound engine the
 * surface, speed and angle that shape them. Nothing plays until SetupWheel has bound a wheel and a
 * car. From then on each frame either stops the loops or starts them if needed and refreshes their
 * parameters, all on the one sound object that ChooseSoundObject has picked.
 */
#include "audio/cars/car_wheel_sound.h"

#include "audio/cars/car_controller_sound.h"
#include "foundation/maths/approximately.h"
#include "platform/sound/audio_engine.h"
#include "race/car/controller/car_controller.h"
#include "race/car/physics/car_physics.h"
#include "race/gameplay/damage/gameplay_destructible.h"

namespace zr {

void CarWheelSound::SetupWheel(CarWheelPhysics& wheel, CarController& car) {
  _wheel = wheel;
  _car = car;
  _destructible = car.Destructible();
  Object().SetPosition(wheel.Object().Position());
  ChooseSoundObject();
}

// The engine follows any object, so this one gets no body, which would change the order of the solver's contacts.
void CarWheelSound::ChooseSoundObject() {
  // Without a car, as when OnEnabled runs before SetupWheel, the wheel's own object is taken for
  // now. SetupWheel chooses again once the car is known.
  const bool isPlayer = _car && IsDeviceHumanPlayer(*_car);
  if (!isPlayer) AudioEngine::Unregister(Object());
  _soundObject = _car && !isPlayer ? _car->Object() : Object();
}

void CarWheelSound::OnDisabled() {
  StopSounds();
  AudioEngine::Unregister(Object());
}

void CarWheelSound::StopSounds() {
  wheelSurfaceSound.Stop();
  wheelTurnSound.Stop();
  _soundsStarted = false;
}

void CarWheelSound::OnFrame() {
  if (!_wheel || !_car) return;
  if (!_destructible || !_destructible->IsAlive() || !_wheel->IsOnGround()) return StopSounds();
  // The flag lets Play run only on the first frame after a stop. Without it the loops would be
  // started anew each frame.
  if (!std::exchange(_soundsStarted, true)) {
    wheelSurfaceSound.Play(*_car, true, _soundObject);
    wheelTurnSound.Play(*_car, true, _soundObject);
  }
  UpdateParameters();
}

void CarWheelSound::UpdateParameters() {
  AudioEngine::SetSwitch("materials", SurfaceName(), *_soundObject);
  const float speed = _car->CurrentSpeedKmh();
  SoundEventBase::SetRTPCValue("CarVelocity", speed, _soundObject);
  float angle = std::fabs(_car->Physics().WheelSteering());
  // A standing car has no direction of travel to measure against, so only the steering counts. In
  // motion both add up without their signs: a steering of -10 and a slip of 15 give 25.
  if (!Approximately(speed, 0)) {
    const Vec3 up = _car->Object().Up();
    const Vec3 travel = ProjectOnPlane(_car->Physics().Rigidbody()->Velocity(), up);
    angle += std::fabs(SignedAngle(_wheel->Forward(), travel, up));
  }
  SoundEventBase::SetRTPCValue("slope_angle", angle, _soundObject);
}

std::string_view CarWheelSound::SurfaceName() const {
  if (IsAllWheelsOffGround(*_car)) return "air";
  switch (_wheel->SurfaceType()) {
    case RoadSurfaceType::Sand:
    case RoadSurfaceType::Mud: return "dirt";
    case RoadSurfaceType::Plastic: return "plastic";
    default: return "asphalt";
  }
}

void CarWheelSound::Describe(FieldTable& table) {
  table.Field("wheelSurfaceSound", &CarWheelSound::wheelSurfaceSound);
  table.Field("wheelTurnSound", &CarWheelSound::wheelTurnSound);
}
template struct Registered<CarWheelSound>;

}  // namespace zr
