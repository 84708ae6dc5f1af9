/*
 * Fills the follow points around the boss with minions, one spawn at a time, and in the attack
 * phase launches them at racers. OnCreated flattens the configured spawn points into slots. Each
 * frame runs the spawn timer and then, while the boss attacks, lets each slot look for a victim. A
 * slot keeps hold of its minion until the launch, after which the minion steers itself. All of
 * this needs a present encounter, which OnFrame checks before anything else.
 */
#include "race/traps/bosses/boss_minions_controller.h"

#include <algorithm>

#include "platform/animation/animator.h"
#include "platform/core/time.h"
#include "platform/maths/random.h"
#include "race/car/controller/car_controller.h"
#include "race/session/participants/participant.h"
#include "race/traps/bosses/boss_minion.h"
#include "race/traps/bosses/boss_nyc_controller.h"

namespace zr {

template struct Registered<BossMinionsController>;

static bool IsBossAttacking() {
  return BossNYCController::Instance()->Phase() == BossNYCController::BehaviourPhase::Attack;
}

void BossMinionsController::OnCreated() {
  for (const SpawnPoint& source : spawnPoints)
    for (const auto& [point, angle] : source.followPoints) {
      if (!point) continue;
      // Points from this object out through the follow point, flattened to the point's own ground
      // plane. The attack cone is later centred on it.
      const Vec3 direction = Normalized(ProjectOnPlane(point->Position() - Object().Position(), point->Up()));
      _attachControllers.push_back(
          {point, source.point, source.animation, direction, source.attackRange, angle, {}});
    }
  for (size_t i = 0; i < _attachControllers.size(); ++i) SwapTwoAtRandom();
}

void BossMinionsController::SwapTwoAtRandom() {
  const int count = static_cast<int>(_attachControllers.size());
  const int first = Random::Shared().Range(0, count), second = Random::Shared().Range(0, count);
  if (first != second) std::swap(_attachControllers[first], _attachControllers[second]);
}

void BossMinionsController::OnFrame() {
  if (!BossNYCController::Instance()) return;
  SpawnIfNeeded();
  if (IsBossAttacking()) ProcessAttack();
}

// The timer loses a physics step's length in each frame.
void BossMinionsController::SpawnIfNeeded() {
  if (_spawnCountDownTimer >= 0) {
    // With a period of 2 s and a step of 0.02 s, about a hundred frames lie between two spawns.
    _spawnCountDownTimer -= Time::Delta() > 0 ? Time::Step() : 0;  // It holds in a pause.
    return;
  }
  // The count comes first because it also frees slots, which the search can then find. At most one
  // minion appears per period, and the timer starts again even if none did.
  if (GetBusyControllerCount() < countDesired)
    if (MinionAttachController* slot = GetFreeAttachController()) slot->Spawn(*this);
  _spawnCountDownTimer = IsBossAttacking() ? spawnPeriodAttack : spawnPeriodDefend;
}

void BossMinionsController::ProcessAttack() {
  for (MinionAttachController& slot : _attachControllers) slot.FindVictim();
}

int BossMinionsController::GetBusyControllerCount() {
  // A slot that has launched its minion has an empty follower, so it is passed over here and goes
  // on counting as busy. With ten desired and three launched, only seven others are filled.
  for (MinionAttachController& slot : _attachControllers)
    if (slot.HaveFollower() && !slot.follower->IsActive()) slot.follower = {}, slot.isBusy = false;
  return static_cast<int>(std::ranges::count(_attachControllers, true, &MinionAttachController::isBusy));
}

BossMinionsController::MinionAttachController* BossMinionsController::GetFreeAttachController() {
  // The search takes the first free slot, so a swap beforehand varies which point is filled next.
  SwapTwoAtRandom();
  const auto free = std::ranges::find(_attachControllers, false, &MinionAttachController::isBusy);
  return free == _attachControllers.end() ? nullptr : &*free;
}

BossMinionControllerV2& BossMinionsController::SpawnMethod(SceneObject& spawnSource, SceneObject& followPoint,
                                                           Animator& animator) {
  BossMinionControllerV2& minion = *SceneObjectPool::Create(minionPrefab);
  SceneObject& object = minion.Object();
  object.SetRotation(Object().Rotation());
  object.SetParent(spawnSource);
  object.SetLocalPosition({});
  object.SetLocalScale(Vec3::One());
  StartRoutine(SpawnMethodRoutine(minion, followPoint, animator));
  return minion;
}

// The references are taken by value, since the routine goes on after its caller has returned. It
// gets the follow point and not the slot, which a swap may have moved by then.
Routine BossMinionsController::SpawnMethodRoutine(Ref<BossMinionControllerV2> minion,
                                                  Ref<SceneObject> followPoint, Ref<Animator> animator) {
  animator->SetTrigger("Spawn");
  if (const float length = animator->ClipLength("BossNycMinionSpawnAnim"); length > 0)
    co_await Seconds(length);
  if (minion->IsActive()) minion->Init(*followPoint);  // A car may have popped it as it emerged.
}

// --- one slot ---

void BossMinionsController::MinionAttachController::Spawn(BossMinionsController& swarm) {
  isBusy = true;
  follower = swarm.SpawnMethod(*spawnSource, *followPoint, *spawnAnim);
}

bool BossMinionsController::MinionAttachController::IsFollowerReady() const {
  return HaveFollower() && follower->IsActive() && follower->IsReachedDestination();
}

void BossMinionsController::MinionAttachController::FindVictim() {
  if (!isBusy || !IsFollowerReady()) return;
  const int bossSegment = BossNYCController::Instance()->Car()->RoadState().segmentId;
  // Takes the first car that fits, not the nearest. SetVictim enters the car among the taken
  // destinations at once, so the next slot in the same pass has to choose another. An attack angle
  // of 60 degrees allows 30 to either side.
  const auto victim = std::ranges::find_if(CarController::Instances(), [&](const CarController* car) {
    const Vec3 way = car->Object().Position() - followPoint->Position();
    return car->Player() && !car->Player()->isNotPlayable &&
           !BossMinionControllerV2::IsDestinationBusy(car->Object()) &&
           LengthSquared(way) <= attackDistance * attackDistance &&
           car->RoadState().segmentId == bossSegment &&
           std::fabs(SignedAngle(attackDirection, way, followPoint->Up())) <= attackAngle / 2;
  });
  // Emptying the follower while isBusy stays set is what keeps this slot from being filled again.
  if (victim != CarController::Instances().end()) std::exchange(follower, {})->SetVictim(**victim);
}

void BossMinionsController::SpawnPoint::FollowPointSettings::Describe(FieldTable& table) {
  table.Field("followPoint", &FollowPointSettings::followPoint)
      .Field("attackAngle", &FollowPointSettings::attackAngle);
}

void BossMinionsController::SpawnPoint::Describe(FieldTable& table) {
  table.Field("point", &SpawnPoint::point)
      .Field("animation", &SpawnPoint::animation)
      .Field("attackRange", &SpawnPoint::attackRange)
      .Field("followPoints", &SpawnPoint::followPoints);
}

void BossMinionsController::Describe(FieldTable& table) {
  using Own = BossMinionsController;
  table.Field("spawnPoints", &Own::spawnPoints)
      .Field("minionPrefab", &Own::minionPrefab)
      .Field("countDesired", &Own::countDesired)
      .Field("spawnPeriodDefend", &Own::spawnPeriodDefend)
      .Field("spawnPeriodAttack", &Own::spawnPeriodAttack);
}

}  // namespace zr
