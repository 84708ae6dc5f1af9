/*
 * Runs a drift from request to payout. Drift_Start only records what is wanted; Drift_Process then
 * ends a drift that is over, begins a requested one, and either steers the body angle or lets it
 * fade, before the bonus is brought up to date. Stop works out the bonus acceleration from the
 * time collected, and DriftBonus_Update counts down how long it lasts. The TellOthers blocks here
 * change nothing in CarState, so the simulation must not come to depend on them.
 */
#include "foundation/settings/car_settings.h"
#include "foundation/settings/gameplay_settings.h"
#include "platform/maths/random.h"
#include "race/car/controller/car_controller.h"
#include "race/car/physics/car_physics.h"
#include "race/car/processor/car_drift_manager.h"
#include "race/car/processor/car_network_processor.h"
#include "race/car/state/car_units.h"
#include "race/car/state/tell_others.h"
#include "race/session/participants/participant.h"
#include "race/upward/looks/car_drift_effects.h"

// A drift turns the body away from the direction of travel, by the bend of the road ahead. It slows the car and collects
// a bonus, which is paid out as acceleration when it ends.

namespace zr {
namespace {

// Takes the time of the last key as the length, so the curve is expected to start at 0; without
// keys the length is 0.
float CurveDuration(const Curve& curve) { return curve.Keys().empty() ? 0 : curve.Keys().back().time; }

}  // namespace

void CarNetworkProcessor::Drift_Process(CarController& car, float dt, const Sample& road) {
  if (!CarDriftManager::Instance()) return;  // a scene without drifts
  CarState::Drift& drift = _state->drift;
  // A swipe that is released in the same tick starts nothing, and neither does one during the
  // startup skid, in the air or while a failed drift is still marked as such.
  if (_input->onSwipeDown && !_input->onRelease && !drift.applyStartupSkidding && !CarPhysics_IsInTheAir() &&
      CarSuspension::IsAnyWheelOnGround(_state->physics) && !_state->handle.isVerticalInputBlocked &&
      !drift.fail)
    Drift_Start(car, {.isInput = true});
  const CarState::ExternalInput::Drift& external = _state->externalInput.drift;
  if (external.finishApply) StartDriftOnFinish(car);
  if (external.stop) {
    // Cleared before Stop runs below, so that the payout is looked up for a bonus time of zero and
    // not for what was collected.
    drift.bonusTime = 0;
    TellOthers([&] { Upward<CarDriftEffects>::Get().Hide(car); });
  }
  // Ending comes before the restart check, so one drift can end and the next begin within the same
  // tick. Letting go of the input does not end the startup skid.
  if (drift.isDrifting &&
      (Drift_IsOver() || external.stop || (_input->onRelease && !drift.applyStartupSkidding)))
    Stop(car);
  if (drift.restart) {
    if (drift.isDrifting) {
      // The old drift pays out, and its course ends; what the new one was asked for with stays.
      CarState::Drift request = drift;
      Stop(car);
      // Stop has just written the payout into the live state. Without these two copies, putting
      // the saved request back would wipe out the acceleration the old drift earned.
      request.bonusAcceleration = drift.bonusAcceleration;
      request.bonusAccelerationTime = drift.bonusAccelerationTime;
      drift = request;
    }
    // The saved request still carries restart as true, so this has to come after the copy;
    // otherwise the drift would begin anew in each tick.
    drift.restart = false;
    Start(car);
  }
  if (drift.isDrifting)
    DriftPhysics_Update(car, dt, road);
  else
    Drift_UpdateStop(car);
  // The startup skid collects no bonus, and a payout does not count down while it lasts.
  if (!drift.applyStartupSkidding) DriftBonus_Update(car, dt);
  TellOthers([&] {
    if (std::fabs(drift.angleOverTime) > 0.05f) Upward<CarDriftEffects>::Get().SetFrictionEffect(car);
    ValidateVfx(car);
  });
}

void CarNetworkProcessor::Drift_Start(CarController&, const DriftRequest& request) {
  CarState::Drift& drift = _state->drift;
  float limit = GameplaySettings::DriftSettings().angleDriftMax;
  drift.setAngle = Clamp(request.setAngle, -limit, limit);
  // A car that is not drifting needs a start in any case. During a drift, a request without
  // restart only changes the settings, while its time and bonus run on.
  drift.restart = request.restart || !drift.isDrifting;
  drift.applyAccel = request.applyAccel;
  drift.duration = request.duration;
  drift.checkSpeed = request.checkSpeed;
  drift.clearAngleOnCurvedRoad = request.clearAngleOnCurvedRoad;
  drift.isByInput = request.isInput;
  if (!drift.isDrifting) drift.ResetBonus();
}

void CarNetworkProcessor::StartDriftOnFinish(CarController& car) {
  if (CarPhysics_IsInTheAir()) return;
  // With checkSpeed off, a car that slows down after the finish does not have its drift cut short.
  Drift_Start(car, {.setAngle = GetDriftAngle(car), .restart = true, .checkSpeed = false});
}

void CarNetworkProcessor::StartDriftEffect(CarController& car) {
  const CarDriftSettings& settings = GameplaySettings::DriftSettings();
  // Online the lowest bit of the server id picks the side, so the choice needs no message of its
  // own: id 5 gives side 1 and a negative angle, id 4 a positive one. A car without an id counts
  // as 0.
  int side = UNetwork::IsConnected() ? car.ServerId().value_or(0) & 1 : Random::Shared().Range(0, 2);
  Drift_Start(car, {.setAngle = settings.angleDriftMax * 0.7f * (side == 1 ? -1 : 1),
                    .duration = settings.duration,
                    .applyAccel = false});
}

// All programs have to agree on the side.
float CarNetworkProcessor::GetDriftAngle(CarController& car) const {
  float angle = GameplaySettings::DriftSettings().angleDriftMax;
  bool isRight =
      UNetwork::IsConnected() ? car.ServerId().value_or(0) % 2 < 0 : Random::Shared().Value() >= 0.5f;
  return isRight ? angle : -angle;
}

void CarNetworkProcessor::Drift_ForceReset(CarController& car) {
  // The bonus is looked up by the collected time, so its sound has to be stopped before the drift
  // state is reset.
  if (const DriftBonusData* bonus = Drift_CurrentBonus(car)) bonus->presentationData.accumulationSound.Stop();
  _state->drift.Reset();
  Upward<CarDriftEffects>::Get().Hide(car);
}

void CarNetworkProcessor::Start(CarController& car) {
  _state->drift.time = 0;
  _state->drift.fail = false;
  _state->drift.isDrifting = true;
  TellOthers([&] {
    if (car.Player()) car.Player()->StartDrift();
    CarDriftManager::Instance()->DriftStart(car);
  });
}

void CarNetworkProcessor::Stop(CarController& car) {
  // The payout reads the drift's time and bonus, so it has to come before the reset.
  if (_state->drift.isDrifting) DriftBonus_StopDriftAndActivateBonusAcceleration(car);
  _state->drift.ResetPhysics();
  _state->physics.driftWeightTransferAccel = 0;
}

void CarNetworkProcessor::Drift_PayOut(CarController& car) {
  if (Drift_IsDrifting()) Stop(car);
}

void CarNetworkProcessor::DriftPhysics_Update(CarController& car, float dt, const Sample& road) {
  CarState::Drift& drift = _state->drift;
  CarState::Physics& physics = _state->physics;
  CarDriftManager& manager = *CarDriftManager::Instance();
  const CarDriftSettings& settings = GameplaySettings::DriftSettings();
  drift.angleOverTime = 0;
  // Time runs on in the air, although the angle is left alone there, so a jump still counts
  // towards maxDriftTime.
  drift.time += dt;
  if (CarPhysics_IsInTheAir()) return;

  if (!drift.fail && drift.time > manager.maxDriftTime) {
    drift.fail = true;
    // The minimum can only bring the end forward. A drift that was due to end sooner keeps its
    // earlier end.
    drift.duration = std::fmin(drift.duration, drift.time + manager.GetFailEndDriftTime());
    drift.ResetBonus();
    TellOthers([&] {
      Upward<CarDriftEffects>::Get().Hide(car);
      Upward<CarDriftEffects>::Get().Show(car, true, false);
      manager.DriftFail(car);
    });
  }
  if (drift.fail) {
    // The failure curve starts at 0 when the time limit is passed. Its value is mirrored by the
    // last remembered sign, so the car carries on to the side it was already drifting to.
    float angle = manager.failAngleEndDrift.Evaluate(drift.time - manager.maxDriftTime);
    physics.driftAngle = Lerp(physics.driftAngle, physics.driftAngleSign ? angle : -angle, 0.1f);
  } else {
    // Each call closes a tenth of the remaining gap: from 0 towards 30 the angle goes 3, 5.7,
    // 8.13. The step does not depend on dt, so a different tick rate changes how fast the body
    // turns.
    physics.driftAngle = Lerp(physics.driftAngle, GetCarDriftAngle(road), 0.1f);
    physics.driftAngleSign = physics.driftAngle >= 0;
  }
  drift.angleOverTime = manager.angleOverTime.Evaluate(drift.time * CurveDuration(manager.angleOverTime));
  // Only a drift with a set angle pushes the car sideways, with the opposite sign to that angle.
  // GetCarDriftAngle may have set the angle to 0 just above, which ends the push in the same tick.
  physics.driftWeightTransferAccel =
      std::fabs(drift.setAngle) > 2
          ? -manager.maxWeightTransferAccel * Sign(drift.setAngle) * drift.angleOverTime
          : 0;
  if (drift.checkSpeed && physics.forwardSpeed < settings.minDriftSpeedKmh * mpsPerKmh)
    drift.duration = std::fmin(drift.duration, drift.time + settings.driftEndTime);
  if (drift.applyAccel) {
    float slowdown = manager.GetDeacceleration(car, physics.driftAngle, drift.time) *
                     _persistentState->bonuses.driftDeceleration;
    if (slowdown > 0) Request().forwardAccel -= slowdown;
  }
}

float CarNetworkProcessor::GetCarDriftAngle(const Sample& road) {
  float angle = _state->drift.setAngle;
  // A set angle below 2 degrees means that the road decides.
  if (std::fabs(angle) < 2) {
    angle = CalculateDriftAngle(GetRoadAngle(road));
  } else if (_state->drift.clearAngleOnCurvedRoad) {
    float roadAngle = GetRoadAngle(road);
    if (std::fabs(roadAngle) > GameplaySettings::DriftSettings().minRoadAngleToChangeDirection) {
      // From here on the drift follows the road for good, since later ticks take the branch above.
      _state->drift.setAngle = 0;
      angle = CalculateDriftAngle(roadAngle);
    }
  }
  return Clamp(angle, -90, 90);
}

// The sharpest bend to the side to which the road turns first.
float CarNetworkProcessor::GetRoadAngle(const Sample& road) const {
  const CarDriftManager::DriftRoadView& view = CarDriftManager::Instance()->viewDriftData;
  float reach = _state->physics.forwardSpeed * view.maxDistanceFactor;
  // At least 1, so that the loop moves forward even if the configured step is zero or negative.
  float step = std::fmax(view.distanceStep, 1);
  Vec3 here = ProjectOnPlane(road.forward, road.up);
  float sharpest = 0;
  for (float distance = view.distanceStart; distance <= reach; distance += step) {
    Sample ahead;
    RoadPositionStatic::TraceForwardOnLane(_state->physics.roadPosition, distance, ahead);
    // Turning the far road's up onto the local one takes out slope and banking, which leaves only
    // the bend to be measured.
    Vec3 there = ProjectOnPlane(Quat::FromTo(ahead.up, road.up) * ahead.forward, road.up);
    float angle = SignedAngle(here, there, road.up);
    // A change of sign means the next bend goes the other way. Samples of 5, 12, 9 and -20 give
    // 12, as the search ends at the last one.
    if (distance > view.distanceStart && Sign(angle) != Sign(sharpest)) break;
    if (std::fabs(angle) > std::fabs(sharpest)) sharpest = angle;
  }
  return sharpest;
}

float CarNetworkProcessor::CalculateDriftAngle(float roadAngle) const {
  const CarDriftSettings& settings = GameplaySettings::DriftSettings();
  float current = _state->physics.driftAngle;
  // A nearly straight road, or a slight bend against the present drift, keeps the current angle.
  // This stops the body from swinging over at each small wiggle; only a bend of
  // minRoadAngleToChangeDirection or more switches sides.
  if (std::fabs(roadAngle) < 1e-5f ||
      (Sign(roadAngle) != Sign(current) && std::fabs(roadAngle) < settings.minRoadAngleToChangeDirection))
    roadAngle = current;
  // Gentle bends are raised to the minimum: with angleDriftMin at 20, a bend of -8 gives -20.
  return Sign(roadAngle) * std::fmax(std::fabs(roadAngle), settings.angleDriftMin);
}

void CarNetworkProcessor::Drift_UpdateStop(CarController& car) {
  float& angle = _state->physics.driftAngle;
  // The size before the fade tells the tick in which the drift really ends. From 0.6 the angle
  // drops to 0.45 and is set to 0, and the steps below run once; later ticks start at 0 and return
  // early.
  float before = std::fabs(angle);
  angle *= 0.75f;
  if (std::fabs(angle) >= 0.5f) return;
  angle = 0;
  if (before < 0.5f) return;
  if (_state->drift.fail)
    CarPhysics_SetDisableAutoSteeringByTime(CarDriftManager::Instance()->disableAutoSteeringTime);
  else
    CarPhysics_ApplyRoadAlignment(0.5f);
  TellOthers([&] {
    if (car.Player()) car.Player()->FinishDrift();
  });
}

const DriftBonusData* CarNetworkProcessor::Drift_CurrentBonus(const CarController& car) const {
  // May be null, so callers check the result before use.
  return car.DriftBonusManager().GetData(_state->drift.bonusTime);
}

int CarNetworkProcessor::Drift_BonusLevel(const CarController& car) const {
  const DriftBonusData* bonus = Drift_CurrentBonus(car);
  return bonus ? bonus->stage : -1;
}

void CarNetworkProcessor::DriftBonus_Update(CarController& car, float dt) {
  CarState::Drift& drift = _state->drift;
  const DriftBonusData* before = Drift_CurrentBonus(car);
  // A failed drift still counts as drifting for a while but collects nothing, so it shares this
  // branch with cars that are paying out.
  if (!drift.isDrifting || drift.fail) {
    if (drift.bonusAccelerationTime > 0) {
      drift.bonusAccelerationTime -= dt;
      TellOthers([&] {
        if (before) before->presentationData.accumulationSound.Stop();
        Upward<CarDriftEffects>::Get().Show(car, false, true);
      });
      if (drift.bonusAccelerationTime <= 0) {
        drift.bonusAcceleration = drift.bonusAccelerationTime = 0;
        TellOthers([&] { Upward<CarDriftEffects>::Get().Hide(car); });
      }
    }
  } else {
    drift.bonusTime += dt;
    const DriftBonusData* after = Drift_CurrentBonus(car);
    TellOthers([&] {
      // The pointers differ only when the added time has crossed into another stage, so the sound
      // is changed there and not restarted in each tick.
      if (after != before) {
        Upward<CarDriftEffects>::Get().Hide(car);
        if (before) before->presentationData.accumulationSound.Stop();
        if (after) after->presentationData.accumulationSound.Play(car);
      }
      Upward<CarDriftEffects>::Get().Show(car, false, false);
    });
  }
  // Kept because the collected time may be reset before the payout, when the lookup could no
  // longer find whose sounds to stop.
  if (const DriftBonusData* after = Drift_CurrentBonus(car)) _lastBonusData = after;
}

void CarNetworkProcessor::DriftBonus_StopDriftAndActivateBonusAcceleration(CarController& car) {
  CarState::Drift& drift = _state->drift;
  const DriftBonusData* stage = Drift_CurrentBonus(car);
  // A new payout replaces what is left of an old one. Ending without a stage therefore leaves no
  // acceleration at all.
  drift.bonusAcceleration = drift.bonusAccelerationTime = 0;
  DriftApplyData result{.time = drift.time, .isByInput = drift.isByInput, .bonusData = stage};
  if (stage) {
    result.score = stage->effectData.GetScore(drift.bonusTime);
    drift.bonusAccelerationTime = stage->effectData.accelerationTime;
    drift.bonusAcceleration = car.DriftBonusManager().GetAcceleration(*stage, drift.bonusTime);
  }
  TellOthers([&] {
    if (_lastBonusData) {
      _lastBonusData->presentationData.accumulationSound.Stop();
      _lastBonusData->presentationData.boostSound.Stop();
      _lastBonusData = nullptr;
    }
    if (stage) stage->presentationData.boostSound.Play(car);
    CarDriftManager::Instance()->DriftStop(car, result);
    if (car.Player()) car.Player()->AddDriftScore(result.score);
  });
}

void CarNetworkProcessor::ValidateVfx(CarController& car) {
  const CarState::Drift& drift = _state->drift;
  // On a client a correction may end any car's drift.
  if (!drift.isDrifting && drift.bonusAccelerationTime <= 0 && !drift.fail &&
      (car.IsPlayer() || UNetwork::IsPureClient()))
    Upward<CarDriftEffects>::Get().HideWithoutValidateAll(car);
}

}  // namespace zr
