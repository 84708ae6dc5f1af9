#pragma once

#include <memory>
#include <string_view>

#include "race/creatures/common/victim.h"
#include "race/track/road.h"

namespace zr {

class AnimationClip;
class Animator;
class AttackDetector;

// A spider that hangs above a lane. It times its drop to meet a car at the attack point, holds the car for the length of
// its attack clip, and drops it with damage. Between attacks it moves to another lane now and then.
class SpiderController : public Component {
 public:
  enum class State { Idle, VictimDetected, MoveDown, MoveUp, LaneChange };

  static constexpr std::string_view attackTrigger = "Attack";

  // --- settings ---
  float spiderDamage = 20;
  float victimDetectedTimeout = 2;    // seconds for which it waits for the moment to drop
  float laneChangePerSecProb = 0.2f;  // 0..1
  Ref<AttackDetector> attackDetector;
  Ref<SceneObject> attackPoint, eatPoint;
  Ref<Animator> animator;
  std::shared_ptr<AnimationClip> attackClip;  // the drop; the state before it has to run at the same speed

  State CurrentState() const { return _state; }
  static int RandomExcept(int min, int max, int excluded);  // below max

  void OnStarted() override;
  void OnFrame() override;
  void OnDisabled() override { DropVictim(); }
  static void Describe(FieldTable& table);

 private:
  void OnAttackDetectorEnter(CarController& car);
  Routine Strike();
  Routine ChangeLane();
  void DropVictim();       // and breaks off the strike
  float DropTime() const;  // seconds
  Road::PositionOnSpline FindLaneBelow() const;
  Vec3 PlaceAbove(const RoadLane& lane, float splinePosition) const;

  State _state = State::Idle;
  Victim _victim;
  Routine _strike;
  double _changeLineAttemptTime = 0;  // game time of the next roll
};

}  // namespace zr
