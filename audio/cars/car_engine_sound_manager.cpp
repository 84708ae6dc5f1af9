/*
 * Turns a car's speed into a gear, revs and a throttle, and sends them to the engine loop. The
 * values come through a replaceable source, which the live car reaches only when its
 * initialization is complete; the speed scale is set at the same moment. A frame works out gear
 * and revs first, lets the revs start or stop the loop, and sends the parameters only while it
 * plays. Two filters carry revs and throttle from one frame to the next.
 */
#include "audio/cars/car_engine_sound_manager.h"

#include "foundation/objects/object_extensions.h"
#include "platform/core/time.h"
#include "race/car/controller/car_controller.h"
#include "race/car/state/car_persistent_state.h"
#include "race/gameplay/damage/gameplay_destructible.h"
#include "sound/components/sfx_doppler.h"
#include "sound/sound_manager.h"

namespace zr {
namespace {

constexpr float wobbleRpm = 500, wobbleRadiansPerSecond = 2;
// While the revs rise, a wobble of -500 counts as only -100 and one of +500 in full; while they
// fall it is the other way round.
constexpr float wobbleAgainst = 0.2f;  // share of the wobble that acts against the way the revs are moving
constexpr float airThrottle = 0.1f;
constexpr float steepSlope = -0.5f;  // m/s²; uphill beyond it the throttle stays open
constexpr float throttlePerLostAccel = 0.5f;

bool IsAirborne(const CarSoundValues& car) { return car.isInTheAir || car.isAllWheelsOffGround; }

}  // namespace

void CarEngineSoundManager::OnCreated() {
  _protoEngineData = engineData;
  // The event is shared by all cars, so the handler has to compare the reported car with its own.
  CarController::onCompleteInitialization.Add(this, &CarEngineSoundManager::OnCompleteInitialization);
}

void CarEngineSoundManager::OnEnabled() {
  _carController = Object().GetInParents<CarController>();
  _destructible = Object().GetInParents<GameplayDestructible>();
  _sfxDoppler = GetOrCreate<SFXDoppler>(this);
  // A car that hasn't got its figures yet tells when it has.
  if (_carController && _carController->PersistentState().accelCurve && _carController->MaxSpeed() > 0)
    OnCompleteInitialization(*_carController);
}

void CarEngineSoundManager::OnCompleteInitialization(CarController& car) {
  if (&car != _carController.Get()) return;
  _carEngine->carController = car;
  const float maxSpeed = _carEngine->Values().maxSpeed;
  // With a last gear ending at 200 and a top speed of 250 km/h the factor is 0.8, so 125 km/h
  // reads as 100 in the table. Without a top speed the factor stays as it was, which avoids
  // dividing by zero.
  if (maxSpeed > 0 && !_protoEngineData.gears.empty())
    _curveScaleFactor = _protoEngineData.gears.back().endVelocity / maxSpeed;
}

void CarEngineSoundManager::SetupCarControllerDecorator(
    std::shared_ptr<ICarControllerSoundDecorator> decorator) {
  // The car is taken from the old source, so this must come before the replacement. The decorator
  // must not be null.
  decorator->carController = _carEngine->carController;
  _carEngine = std::move(decorator);
  engineSound.forceIsHuman = _carEngine->Values().forceIsHuman;
}

void CarEngineSoundManager::StartEngine() {
  if (!_carEngine->carController) return;
  engineSound.Play(*_carEngine->carController);
  engineSound.SetRTPC("players_car", _carEngine->Values().isHumanPlayer ? 1 : 0);
}

void CarEngineSoundManager::StopEngine() {
  engineSound.Stop();
  _currentGear = 0;
  _currentRpm = 0;
}

void CarEngineSoundManager::OnFrame() {
  if (!SoundManager::Instance()) return;
  const float dt = Time::Delta();
  const CarSoundValues car = _carEngine->Values();
  if (!_destructible || _destructible->IsAlive()) {
    ProcessRpmAndGear(car, dt);
    // The revs switch the loop on and off: above 0 it starts, at 0 it stops and the gear is reset.
    if (_currentRpm > 0 && !engineSound.IsPlaying()) StartEngine();
    if (_currentRpm <= 0 && engineSound.IsPlaying()) StopEngine();
  } else {
    _currentRpm = 0;
    engineSound.Stop();
  }
  if (!engineSound.IsPlaying()) return;
  engineSound.SetRTPC("CarGear", static_cast<float>(_currentGear));
  engineSound.SetRTPC("CarRPM", _currentRpm);
  engineSound.SetRTPC("CarVelocity", car.currentSpeedKmh);
  engineSound.SetRTPC("CarThrottle", GetThrottle(car, dt));
  engineSound.SetRTPC("CarInAir", IsAirborne(car) ? 1 : 0);
  engineSound.SetRTPC("CarNitro", car.boostIsActive ? 1 : 0);
  engineSound.SetRTPC("start_lane", car.isStarted ? 0 : 1);
  engineSound.SetRTPC("DopplerParam", _sfxDoppler->DopplerPitch());
}

void CarEngineSoundManager::ProcessRpmAndGear(const CarSoundValues& car, float dt) {
  const std::vector<EngineDataSettings::GearData>& gears = engineData.gears;
  if (!car.isStarted || gears.empty()) {
    _currentGear = 0;
    // The filter is bypassed here: a needle at 0.5 with a first gear ending at 6000 gives 3000 at
    // once. A needle at 0 keeps the loop silent.
    _currentRpm = gears.empty() ? 0 : car.rpmFactor * gears.front().endRmp;
    return;
  }
  const EngineDataSettings::GearData& gear = gears.at(static_cast<size_t>(_currentGear));
  const float speed = _curveScaleFactor * car.currentSpeedKmh;
  float target = gear.endRmp;
  if (!IsAirborne(car)) {
    // Clamping holds the revs at the end of the gear while a change has to wait: at a speed of 70
    // in a gear that ends at 60, the curve is read at 60.
    target = engineData.rmpByVelocity.Evaluate(Clamp(speed, gear.startVelocity, gear.endVelocity));
    if (_currentGear > 0) {
      const float wobble = wobbleRpm * static_cast<float>(std::sin(wobbleRadiansPerSecond * Time::StepNow()));
      // The filter's desired value is still the previous target here, which tells whether the revs
      // are rising or falling.
      target += target >= _rpmFilter.desired ? std::max(wobble * wobbleAgainst, wobble)
                                             : std::min(wobble * wobbleAgainst, wobble);
    }
  }
  _rpmFilter.desired = target;
  _rpmFilter.Apply(dt);
  if (!IsAirborne(car)) {
    // The search leaves out the last gear, which then serves as the answer for any higher speed.
    // With gears ending at 60, 100 and 150, a speed of 80 gives index 1 and 170 gives index 2.
    const auto fitting =
        std::find_if(gears.begin(), gears.end() - 1, [&](auto& g) { return speed <= g.endVelocity; });
    const int wanted = static_cast<int>(fitting - gears.begin());
    if (wanted != _currentGear && Time::StepNow() > _nextShiftTime) ShiftTo(wanted, car);
  }
  _currentRpm = _rpmFilter.current;
}

void CarEngineSoundManager::ShiftTo(int gear, const CarSoundValues& car) {
  if (car.isRaceEnded && _carEngine->carController) {
    CarSoundEvent& shift = gear > _currentGear ? shiftGearUpSound : shiftGearDownSound;
    shift.forceIsHuman = car.forceIsHuman;
    shift.Play(*_carEngine->carController, !car.forceIsHuman);
  }
  _currentGear = gear;
  _nextShiftTime = Time::StepNow() + engineData.shiftDelay;
  // Setting both values makes the revs jump to the new gear's start; with desired alone they would
  // glide there from the old gear.
  _rpmFilter.desired = _rpmFilter.current = engineData.gears[static_cast<size_t>(gear)].startRmp;
}

float CarEngineSoundManager::GetThrottle(const CarSoundValues& car, float dt) {
  if (!car.isStarted) return car.isAccelerate ? 1 : 0;
  // Slowing down more than the slope accounts for closes the throttle: with slopeAccel 0, a
  // lastAccelForward of -1 gives 0.5 and -2 gives 0. Boost or a steep climb on the ground leaves
  // it at 1.
  _throttleFilter.desired = 1;
  if (IsAirborne(car))
    _throttleFilter.desired = airThrottle;
  else if (!car.boostIsActive && car.slopeAccel >= steepSlope)
    _throttleFilter.desired = Lerp(1, 0, throttlePerLostAccel * (car.slopeAccel - car.lastAccelForward));
  _throttleFilter.Apply(dt);
  return _throttleFilter.current;
}

void CarEngineSoundManager::EngineDataSettings::GearData::Describe(FieldTable& table) {
  table.Field("startRmp", &GearData::startRmp).Field("startVelocity", &GearData::startVelocity);
  table.Field("endRmp", &GearData::endRmp).Field("endVelocity", &GearData::endVelocity);
}

void CarEngineSoundManager::EngineDataSettings::Describe(FieldTable& table) {
  table.Field("gears", &EngineDataSettings::gears).Field("shiftDelay", &EngineDataSettings::shiftDelay);
  table.Field("rmpByVelocity", &EngineDataSettings::rmpByVelocity);
}

void CarEngineSoundManager::Describe(FieldTable& table) {
  table.Field("engineSound", &CarEngineSoundManager::engineSound);
  table.Field("shiftGearUpSound", &CarEngineSoundManager::shiftGearUpSound);
  table.Field("shiftGearDownSound", &CarEngineSoundManager::shiftGearDownSound);
  table.Field("engineData", &CarEngineSoundManager::engineData);
}
template struct Registered<CarEngineSoundManager>;

}  // namespace zr
