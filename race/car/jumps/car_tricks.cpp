/*
 * Plays the queued tricks of a jump one after the other by setting the roll of the car's model.
 * ProcessTricks is called once per step: it starts a trick when none is on, and otherwise advances
 * its time and turns the car. All progress lives in the queue, so the same queue and model give
 * the same roll again.
 */
#include "race/car/jumps/car_tricks.h"

#include "foundation/maths/rigidbody_model.h"
#include "foundation/settings/car_settings.h"
#include "foundation/settings/gameplay_settings.h"
#include "race/car/jumps/car_jump_volume.h"

namespace zr {
namespace {

// Needs at least one queued trick, since the count is a divisor and is lowered only after the
// duration is set.
void StartTrick(CarTricksQueue& queue, const RigidbodyModel& model, float time, int jumpVolumeId) {
  CarJumpVolume* volume = CarJumpVolume::GetVolume(jumpVolumeId);
  // Without a volume or its spline, half a second is assumed.
  float jumpDuration = volume && volume->spline ? volume->spline->JumpDurationEstimate() : 0.5f;
  queue.time = time;
  queue.currentTrick = queue.tricks[0];
  ++queue.currentTrickIdx;
  queue.duration = jumpDuration / static_cast<float>(queue.trickCount);
  queue.startAngle = model.Rotation().EulerAngles().z;
  if (queue.currentTrick == CarTrick::BarrelRollLeft) queue.targetAngle = queue.startAngle + 360;
  if (queue.currentTrick == CarTrick::BarrelRollRight) queue.targetAngle = queue.startAngle - 360;
  std::copy(queue.tricks.begin() + 1, queue.tricks.end(), queue.tricks.begin());
  queue.tricks.back() = CarTrick::None;
  --queue.trickCount;
  ++queue.numTricksPerformed;
}

}  // namespace

bool ProcessTricks(CarTricksQueue& queue, RigidbodyModel& model, float dt, int jumpVolumeId) {
  if (queue.currentTrick == CarTrick::None) {
    if (queue.trickCount > 0) StartTrick(queue, model, 0, jumpVolumeId);
    return queue.currentTrick != CarTrick::None;
  }
  float time = queue.time + dt;
  bool ends = false;
  if (time > queue.duration) {
    if (queue.trickCount > 0) {
      // Time beyond the end goes to the next trick: 1.02 s into a trick of 1 s, the next one
      // begins at 0.02 s.
      StartTrick(queue, model, time - queue.duration, jumpVolumeId);
      time = queue.time;
    } else {
      // Stops exactly at the end, so the last step is computed for the full duration and does not
      // overshoot.
      time = queue.duration;
      ends = true;
    }
  }
  float progress = GameplaySettings::CarJump().GetTrickFactor(queue.trickCount == 0, time / queue.duration);
  Vec3 angles = model.Rotation().EulerAngles();
  // Replaces the roll and leaves pitch and yaw as the model has them.
  model.SetRotation(Quat::Euler(angles.x, angles.y, Lerp(queue.startAngle, queue.targetAngle, progress)));
  if (ends) queue.currentTrick = CarTrick::None;
  queue.time = time;
  return !ends;
}

}  // namespace zr
