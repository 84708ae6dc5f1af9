/*
 * Carries out the bite that car-swallowing creatures share. Seize freezes the victim, ShowCrash
 * lets the local player see a crash, and Kill deals damage equal to the car's remaining hit
 * points. If the car is still alive after that, the crash is called off and the car is put back on
 * the road. BitingCreature ties one Bite to its volume and settings. A victim has to be chosen
 * before Start, since the steps use its car unchecked.
 */
#include "race/creatures/common/bite.h"

#include "platform/core/log.h"
#include "platform/core/time.h"
#include "race/car/controller/car_collision_handler.h"
#include "race/car/controller/car_controller.h"
#include "race/creatures/common/car_volumes.h"
#include "race/gameplay/collisions/collision_processor.h"
#include "race/gameplay/damage/gameplay_destructible.h"
#include "race/net/u_network.h"
#include "race/session/participants/participant.h"
#include "race/upward/looks/crash_cameras.h"
#include "race/upward/race_controls.h"
#include "race/upward/race_hud.h"

namespace zr {
namespace {

void SaveRespawnAhead(const CarController& car, float metres) {
  constexpr float laneShift = 0.25f;
  RoadPositionStatic::Sample sample;
  RoadPositionStatic::TraceState ahead;
  if (!RoadPositionStatic::IsValid(car.RoadState()) ||
      !RoadPositionStatic::TraceForward(car.RoadState(), metres, sample, false, &ahead))
    return LogError("Gator trap: cannot trace forward {0}", car.Name());
  // The lane moves by a quarter, to a side that depends on the half of the segment: 0.5 becomes
  // 0.75 at a spline parameter of 0.8, and 0.25 at 0.3.
  if (car.Player())
    car.Player()->SaveRoadPosition(
        ahead.segment, ahead.splineParameter,
        ahead.laneInterpolator + (ahead.splineParameter > 0.5f ? laneShift : -laneShift));
}

void SetRemovedAtOnce(GameplayDestructible& body, bool atOnce) {
  body.destructionModifier.removeInstantly = atOnce;
  body.destructionModifier.SetInstantRemove(atOnce);
}

// Takes back what was done for a crash that didn't come.
void CallOffCrash(CarController& car) {
  // Kill sets instant removal for every car, so it is reset for every car; the delay, cameras and
  // controls below concern only the local player.
  SetRemovedAtOnce(*car.Destructible(), false);
  if (car.Player()) car.Player()->ClearDestructionInfo();
  if (!car.IsPlayer()) return;
  car.Destructible()->SetDestructionDelayForPlayer();
  if (CrashCameras& cameras = Upward<CrashCameras>::Get(); cameras.IsActive()) cameras.Deactivate();
  // Once the race has ended, its display and buttons are not brought back.
  if (car.Player()->isRaceEnded) return;
  Upward<RaceHud>::Get().ActivateRace();
  Upward<RaceControls>::Get().ShowNitroButton(true);
  Upward<RaceControls>::Get().ShowTurnsAndBrakes(true);
}

}  // namespace

// --- BiteSettings ---

void BiteSettings::PlayIdle(SceneObject& source) {
  idleSound.SetActive(true, source);
  attackSound.SetActive(false);
}

void BiteSettings::PlayAttack(SceneObject& source) {
  idleSound.SetActive(false);
  attackSound.SetActive(true, source);
}

void BiteSettings::StopSounds() {
  idleSound.Stop();
  attackSound.Stop();
}

void BiteSettings::Describe(FieldTable& table) {
  using T = BiteSettings;
  table.Field("respawnOffset", &T::respawnOffset).Field("crashAnimDelay", &T::crashAnimDelay);
  table.Field("idleSound", &T::idleSound).Field("attackSound", &T::attackSound);
}

// --- Bite ---

void Bite::Setup(const BiteSettings& settings, Callback onCarDestroyed) {
  _settings = &settings;
  _onCarDestroyed = std::move(onCarDestroyed);
}

void Bite::Start() {
  Seize();
  ShowCrash();
}

void Bite::Seize() {
  // Freezing also marks the car as held. Without that mark, ReleaseOntoRoad would let a survivor
  // go where it is.
  victim.Freeze(true);
  CollisionProcessor::Instance()->ForceStopCarWallCollisionProcessing(*victim.Car());
}

void Bite::ShowCrash() const {
  if (victim->Player()) victim->Player()->StoreDestructionInfo(DestructReason::TrapGator);
  ShowCrashTo(*victim.Car(), _settings->crashAnimDelay);
}

void Bite::ShowCrashTo(CarController& car, float delay) {
  if (!car.IsPlayer() || car.Player()->isRaceEnded) return;
  // CallOffCrash turns the race display on again if the car survives.
  Upward<RaceHud>::Get().DeactivateRaceContent();
  CarCollisionHandler::PlayCrashAnimation(car, {}, delay);
}

void Bite::Kill(Victim& prey) const {
  constexpr float defaultRespawnOffset = 50;  // metres
  const float offset = _settings->respawnOffset > 0 ? _settings->respawnOffset : defaultRespawnOffset;
  // Kept as a reference of its own, because releasing the prey empties prey.Car() while the
  // callback still needs the car.
  CarController& car = *prey.Car();
  SaveRespawnAhead(car, offset);

  GameplayDestructible& body = *car.Destructible();
  // The shield and the delay are cleared first, so that neither is in force when the damage
  // arrives.
  body.ActivateShield(false);
  body.SetDestructionDelay(0);
  SetRemovedAtOnce(body, true);
  body.DoDamage(body.Hp(), {}, DamageType::TrapGator);

  // Read before the release, and used twice: to take the crash back, and to decide whether the
  // creature hears of a destroyed car.
  const bool survives = body.IsAlive();
  if (survives) CallOffCrash(car);
  // Only a survivor is moved ahead. A wrecked car counts as lost and is merely released.
  prey.ReleaseOntoRoad(offset);
  // A client can't know yet that the race server destroys it.
  if (!survives || UNetwork::IsPureClient()) _onCarDestroyed(car);
}

// --- BitingCreature ---

void BitingCreature::OnCreated() {
  // Bite keeps a pointer to these settings, which works because both are members of this creature.
  // The collider is used unchecked, so it has to be set by now.
  _biteFsm.Setup(biteSettings, [this](CarController& car) { OnCarDestroyed(car); });
  biteSettings.collider->onEnter.Add(this, &BitingCreature::OnBiteVolume1Enter);
  biteSettings.collider->onExit.Add(this, &BitingCreature::OnBiteExitTrigger);
}

// Other names change nothing.
void BitingCreature::ProcessSound(std::string_view name) {
  if (name == "idle") biteSettings.PlayIdle(Object());
  if (name == "attack") biteSettings.PlayAttack(Object());
}

void BitingCreature::Data::Describe(FieldTable& table) {
  BiteSettings::Describe(table);
  table.Field("collider", &Data::collider);
}

void BitingCreature::Describe(FieldTable& table) {
  table.Field("biteSettings", &BitingCreature::biteSettings);
}

void ReportRacer(const Notification<Participant&>& event, const CarController& car) {
  if (car.Player() && !car.Player()->isNotPlayable) event.SafetyInvoke(*car.Player());
}

// --- pulling ---

float BiteTimer::LookingTiming() {
  _timerLook += Time::Delta();
  // With a lookTime of 0.2, the share is 0.25 after 0.05 seconds and stays at 1 from 0.2 seconds
  // until ResetLookTimer.
  return _lookValue = Clamp01(_timerLook / lookTime);
}

float BiteTimer::BackTiming() {
  _timerBack += Time::Delta();
  return _backValue = Clamp01(_timerBack / backTime);
}

// Stops at zero, so a long frame can't make it negative.
float BiteTimer::CountDown() { return countDown = std::fmax(countDown - Time::Delta(), 0); }

void BiteTimer::Describe(FieldTable& table) {
  table.Field("lookTime", &BiteTimer::lookTime)
      .Field("backTime", &BiteTimer::backTime)
      .Field("delay", &BiteTimer::delay);
}

bool PullTowards(SceneObject& object, const SceneObject& mouth, float share) {
  constexpr float tolerance = 1e-5f;  // metres
  // Far from the origin, the last step of an interpolation is off by more than that.
  const Vec3 position = share >= 1 ? mouth.Position() : Lerp(object.Position(), mouth.Position(), share);
  object.SetPosition(position);
  return Distance(position, mouth.Position()) < tolerance;
}

}  // namespace zr
