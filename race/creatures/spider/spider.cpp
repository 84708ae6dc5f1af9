/*
 * Runs the spider as a state machine with two routines, one for the strike and one for the change
 * of lane, each started only from Idle. The detector chooses the victim and starts the strike,
 * which waits for its moment, drops, carries the car, hurts it and lets go. Meanwhile OnFrame
 * looks out for a lost victim and rolls once a second for a change of lane.
 */
#include "race/creatures/spider/spider.h"

#include <algorithm>
#include <limits>

#include "platform/animation/animator.h"
#include "platform/core/log.h"
#include "platform/core/time.h"
#include "platform/maths/random.h"
#include "platform/physics/physics.h"
#include "race/car/controller/car_controller.h"
#include "race/creatures/common/car_volumes.h"
#include "race/gameplay/damage/gameplay_destructible.h"

namespace zr {

template struct Registered<SpiderController>;

void SpiderController::OnStarted() {
  attackDetector->onEnter.Add(this, &SpiderController::OnAttackDetectorEnter);
  if (const Road::PositionOnSpline below = FindLaneBelow())
    Object().SetPosition(PlaceAbove(*below.lane, below.splinePosition));
}

Road::PositionOnSpline SpiderController::FindLaneBelow() const {
  constexpr float reach = 20;  // metres
  RayHit hit;
  // The huge limit accepts the closest lane however far it is from the hit.
  if (PhysicsWorld::Main().RayCast({Object().Position(), -Vec3::Up()}, reach, Road::LayerMask(), hit))
    return Road::FindClosestLane(hit.point, std::numeric_limits<float>::max());
  LogError("Surface under spider was not found.");
  return {};
}

Vec3 SpiderController::PlaceAbove(const RoadLane& lane, float splinePosition) const {
  const Vec3 point = lane.GetPositionOnSpline(splinePosition).position;
  return {point.x, Object().Position().y, point.z};
}

// A clip of 1 second in a state that runs at speed 2 takes 0.5 seconds.
float SpiderController::DropTime() const { return attackClip->Length() / animator->StateSpeed(); }

void SpiderController::OnAttackDetectorEnter(CarController& car) {
  if (_victim || _state != State::Idle || car.Destructible()->IsUndamageable()) return;
  _victim.Choose(car);
  _strike = StartRoutine(Strike());
}

Routine SpiderController::Strike() {
  _state = State::VictimDetected;
  // The wait below ends once the car's time to the attack point, level distance over speed, is no
  // longer than the drop. With a drop of 0.5 s, a car at 45 m/s sets it off from 22.5 m.
  const double watchedUntil = Time::Now() + victimDetectedTimeout;
  // A standing car is infinitely far away in time, and is given up after the timeout.
  while (Length(ProjectOnPlane(attackPoint->Position() - _victim->Object().Position(), Vec3::Up())) /
             _victim->CurrentSpeedMs() >
         DropTime()) {
    co_await NextFrame();
    if (Time::Now() >= watchedUntil) {
      DropVictim();
      co_return;
    }
  }
  animator->SetTrigger(attackTrigger);
  _state = State::MoveDown;
  co_await Seconds(DropTime());
  _victim.CarryAt(*eatPoint);
  _state = State::MoveUp;
  co_await Seconds(attackClip->Length());
  _victim->Destructible()->DoDamage(spiderDamage, {}, DamageType::Trap);
  DropVictim();
}

void SpiderController::DropVictim() {
  // Strike calls this too and so stops its own routine; it must do nothing more after the call.
  _strike.Stop();
  _victim.Release();
  _state = State::Idle;
}

void SpiderController::OnFrame() {
  // Strike uses the victim after its waits without a check, and relies on this to break it off
  // when the car is gone.
  if (_victim.IsLost()) DropVictim();
  if (Time::Now() < _changeLineAttemptTime) return;
  _changeLineAttemptTime = Time::Now() + 1;
  // Never during an attack, which would leave its car hanging.
  if (Random::Shared().Value() < laneChangePerSecProb && _state == State::Idle) StartRoutine(ChangeLane());
}

Routine SpiderController::ChangeLane() {
  const Road::PositionOnSpline below = FindLaneBelow();
  if (!below) co_return;
  const std::vector<RoadLane>& lanes = below.lane->segment->Lanes();
  const int other = RandomExcept(0, static_cast<int>(lanes.size()), below.lane->indexInSegment);
  const Vec3 target = PlaceAbove(lanes[static_cast<size_t>(other)], below.splinePosition);
  _state = State::LaneChange;
  // Faster and faster, for a second.
  for (float share = Time::Delta(); share < 1; share += Time::Delta()) {
    // Starts from the current position, not the first one, so the shares compound: shares of 0.1
    // and 0.2 cover 0.1 + 0.9 * 0.2 = 0.28 of the way.
    Object().SetPosition(Lerp(Object().Position(), target, share));
    co_await NextFrame();
  }
  _state = State::Idle;
}

int SpiderController::RandomExcept(int min, int max, int excluded) {
  const int drawn = Random::Shared().Range(min, max);
  // A draw of the excluded number moves on to the next and wraps at the end: of 3 lanes with 2
  // excluded, a drawn 2 becomes 3 % 3 = 0. With a single lane the result is that lane again.
  return drawn == excluded ? std::clamp((excluded + 1) % max, min, max) : drawn;
}

void SpiderController::Describe(FieldTable& table) {
  using T = SpiderController;
  table.Field("spiderDamage", &T::spiderDamage).Field("victimDetectedTimeout", &T::victimDetectedTimeout);
  table.Field("laneChangePerSecProb", &T::laneChangePerSecProb).Field("attackDetector", &T::attackDetector);
  table.Field("attackPoint", &T::attackPoint).Field("eatPoint", &T::eatPoint);
  table.Field("animator", &T::animator).Field("attackClip", &T::attackClip);
}

}  // namespace zr
