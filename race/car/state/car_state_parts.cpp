/*
 * Holds the comparisons, edits and field tables for parts of a car's state. A comparison ends at
 * the first difference and hands its FloatMatch on to Differ for numbers, so the caller chooses
 * how strictly they are matched. The trick queue is a fixed array with a count: entries beyond
 * trickCount are leftovers, which comparisons skip. The Describe methods pair each field's name
 * with its member.
 */
#include <cmath>

#include "platform/core/format.h"
#include "race/car/controller/road_position.h"
#include "race/car/jumps/car_tricks_queue.h"
#include "race/car/jumps/jump_simulation.h"

namespace zr {

bool JumpSimulation::DiffersFrom(const JumpSimulation& other, FloatMatch match) const {
  // Two inactive jumps count as equal whatever else they hold: {false, 1} and {false, 2} don't
  // differ, as leftovers of an old jump mean nothing.
  if (!active && !other.active) return false;
  return active != other.active || Differ(timeScale, other.timeScale, match) || Differ(p0, other.p0, match) ||
         Differ(v0, other.v0, match) || Differ(a, other.a, match);
}

void JumpSimulation::Describe(FieldTable& table) {
  table.Field("active", &JumpSimulation::active).Field("timeScale", &JumpSimulation::timeScale);
  table.Field("p0", &JumpSimulation::p0).Field("v0", &JumpSimulation::v0).Field("a", &JumpSimulation::a);
}

void CarTricksQueue::PerformTrick(CarTrick trick) {
  // A trick that finds the queue full is dropped silently, so the index stays inside the array.
  if (trickCount < maxCount) tricks[static_cast<size_t>(trickCount++)] = trick;
}

void CarTricksQueue::SetTimeScale(float scale) {
  // Keeps the first tricks and cuts the rest: 3 tricks at scale 2 give floor(1.5) = 1. A scale
  // below 1 counts as 1, so the queue can't grow and nothing is divided by zero. Each further call
  // cuts again from what is left.
  trickCount = ToInt(std::floor(static_cast<float>(trickCount) / std::fmax(scale, 1.0f)));
}

void CarTricksQueue::TrickFail() {
  trickCount = 0;
  currentTrick = CarTrick::None;
  // -1 stands for no current trick; index 0 would be a real entry.
  currentTrickIdx = -1;
  if (numTricksPerformed > 0) --numTricksPerformed;  // travels as a byte
}

bool CarTricksQueue::DiffersFrom(const CarTricksQueue& other, FloatMatch match) const {
  if (trickCount != other.trickCount) return true;
  // The counts are equal here, so one bound serves both arrays.
  for (int i = 0; i < trickCount; ++i)
    if (tricks[static_cast<size_t>(i)] != other.tricks[static_cast<size_t>(i)]) return true;
  return currentTrick != other.currentTrick || Differ(time, other.time, match) ||
         Differ(duration, other.duration, match) || Differ(startAngle, other.startAngle, match) ||
         Differ(targetAngle, other.targetAngle, match) || numTricksPerformed != other.numTricksPerformed ||
         currentTrickIdx != other.currentTrickIdx;
}

std::string CarTricksQueue::ToString() const {
  return Format("{0}\nidx:{1};\ntime:{2};\nduration:{3};\nstart angle: {4};\ntarget angle: {5}\n",
                ToText(currentTrick), currentTrickIdx, time, duration, startAngle, targetAngle);
}

void CarTricksQueue::Describe(FieldTable& table) {
  table.Field("tricks", &CarTricksQueue::tricks).Field("trickCount", &CarTricksQueue::trickCount);
  table.Field("currentTrick", &CarTricksQueue::currentTrick).Field("time", &CarTricksQueue::time);
  table.Field("duration", &CarTricksQueue::duration).Field("startAngle", &CarTricksQueue::startAngle);
  table.Field("targetAngle", &CarTricksQueue::targetAngle);
  table.Field("currentTrickIdx", &CarTricksQueue::currentTrickIdx);
  table.Field("numTricksPerformed", &CarTricksQueue::numTricksPerformed);
}

void RoadPosition::Describe(FieldTable& table) {
  table.Field("isInsideCrossroad", &RoadPosition::isInsideCrossroad)
      .Field("segmentId", &RoadPosition::segmentId);
  table.Field("laneIndex", &RoadPosition::laneIndex)
      .Field("laneInterpolator", &RoadPosition::laneInterpolator);
  table.Field("splineParameter", &RoadPosition::splineParameter);
  table.Field("laneIndexDesired", &RoadPosition::laneIndexDesired);
  table.Field("desiredCrossSegmentId", &RoadPosition::desiredCrossSegmentId);
  table.Field("targetPosition", &RoadPosition::targetPosition)
      .Field("targetForward", &RoadPosition::targetForward);
  table.Field("preferredSegmentIds", &RoadPosition::preferredSegmentIds);
}

}  // namespace zr
