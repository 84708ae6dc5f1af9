/*
 * Keeps a table that gives each car another one to hunt and counts how many hunt it. The race
 * start fills the table and deals out targets by distance; afterwards cars that join or leave
 * change it, and targets then go by the lowest count. Each of these changes ends with
 * onNemesisPotencialChange. The counts are only useful if they follow each assignment, so Assign
 * raises them and a release takes the leaving car's share back.
 */
#include "race/session/nemesis/nemesis_manager.h"

#include <ranges>

#include "foundation/maths/math_utils.h"
#include "race/car/controller/car_controller.h"
#include "race/net/u_network.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/participants/participant.h"
#include "race/session/scene/race.h"
#include "race/traps/bosses/boss_trap_controller.h"

namespace zr {
namespace {

// Team membership is checked only when both cars have a player; a car without one can hunt and be
// hunted by anybody but itself.
bool MayHunt(const CarController& car, const CarController& other) {
  return &car != &other &&
         !(car.Player() && other.Player() && AreTeamMates(car.Player()->team, other.Player()->team));
}

}  // namespace

Ref<CarController> NemesisManager::GetNemesisForCar(Ref<CarController> car) {
  // Without a manager the answer is none, even while a boss trap is active.
  const Ref<NemesisManager> manager = Instance();
  if (!manager) return {};
  if (const Ref<CarController> boss = BossTrapController::ActiveCar()) return boss;
  const Hunter* hunter = manager->Find(car);
  return hunter ? hunter->nemesis : nullptr;
}

void NemesisManager::OnEnabled() {
  CarController::onRelease.Add(this, &NemesisManager::OnCarRelease);
  CarController::onAttachParticipant.Add(this, &NemesisManager::OnAttachParticipant);
  Race::onSwitchStateToOn.Add(this, &NemesisManager::OnRaceStart);
  Race::onDisable.Add(this, &NemesisManager::OnRaceDisable);
}

void NemesisManager::OnDisabled() {
  CarController::onRelease.Remove(this, &NemesisManager::OnCarRelease);
  CarController::onAttachParticipant.Remove(this, &NemesisManager::OnAttachParticipant);
  Race::onSwitchStateToOn.Remove(this, &NemesisManager::OnRaceStart);
  Race::onDisable.Remove(this, &NemesisManager::OnRaceDisable);
}

void NemesisManager::OnRaceStart() {
  _hunters.clear();
  for (CarController* car : CarController::Instances()) _hunters.push_back({car});
  DealOut();
  _wasRaceStarted = true;
}

void NemesisManager::DealOut() {
  // All counts go to zero before the first assignment, because the loop below gives each car a new
  // target and counts from there.
  for (Hunter& hunter : _hunters) hunter.persecutorsCount = 0;
  for (Hunter& hunter : _hunters) {
    // Cars in view are preferred. Only a car with nobody there, such as the leader with all others
    // close behind it, takes the nearest one in any direction.
    Hunter* ahead = FindClosestCar(*hunter.car, true);
    Assign(hunter, ahead ? ahead : FindClosestCar(*hunter.car, false));
  }
  onNemesisPotencialChange.SafetyInvoke();
}

void NemesisManager::OnAttachParticipant(CarController& car, bool) {
  // Before the start there is nothing to do, as OnRaceStart builds the table from all cars
  // present.
  if (!_wasRaceStarted || !car.Player() || car.Player()->isNotPlayable) return;
  Hunter* known = Find(car);
  // A car that is already in the table keeps its entry, so it is not listed twice. A new entry may
  // move the others in memory, which is why targets are looked up only afterwards.
  Hunter& hunter = known ? *known : _hunters.emplace_back(car);
  // DealOut sends the notification itself.
  if (UNetwork::IsClient() && !RaceEndController::IsGameStarted()) return DealOut();
  hunter.persecutorsCount = 0;
  Assign(hunter, FindTargetWithFewerHunters(car));
  for (Hunter& other : _hunters)  // those that came when there was nobody to hunt
    if (!other.nemesis) Assign(other, FindTargetWithFewerHunters(*other.car));
  onNemesisPotencialChange.SafetyInvoke();
}

// The car leaves the table before its hunters choose again: it goes back to the pool and may become anybody's car. That
// also holds for a traffic car that was there at the start.
void NemesisManager::OnCarRelease(CarController& car) {
  const Hunter* released = Find(car);
  if (!released) return;
  // This must come before the erase, which leaves the pointer to the released entry invalid.
  if (Hunter* target = Find(released->nemesis)) --target->persecutorsCount;
  // Entries whose car no longer exists go as well, so the loop below can use each remaining car
  // without a check.
  std::erase_if(_hunters, [&](const Hunter& hunter) { return !hunter.car || hunter.car == Ref(car); });
  for (Hunter& hunter : _hunters | std::views::reverse)
    if (hunter.nemesis == Ref(car)) Assign(hunter, FindTargetWithFewerHunters(*hunter.car));
  onNemesisPotencialChange.SafetyInvoke();
}

void NemesisManager::Assign(Hunter& hunter, Hunter* target) {
  hunter.nemesis = target ? target->car : nullptr;
  if (target) ++target->persecutorsCount;
}

// The pointer leads into _hunters and holds only until an entry is added or removed. A null car is
// never found, so a hunter without a nemesis can be passed in directly.
NemesisManager::Hunter* NemesisManager::Find(Ref<CarController> car) {
  const auto found = std::ranges::find(_hunters, car, &Hunter::car);
  return car && found != _hunters.end() ? &*found : nullptr;
}

NemesisManager::Hunter* NemesisManager::FindClosestCar(const CarController& car, bool inViewZoneOnly) {
  constexpr float viewZone = 120;  // degrees to each side of straight ahead
  const Vec3 position = car.Object().Position();
  Hunter* closest = nullptr;
  float closestDistance = 0;  // square metres in the ground plane
  for (Hunter& other : _hunters) {
    if (!MayHunt(car, *other.car)) continue;
    const Vec3 otherPosition = other.car->Object().Position();
    // 120 degrees to each side leave out only a cone of 120 degrees behind the car: one directly
    // beside it, at 90, is still in view.
    if (inViewZoneOnly && Angle(car.Object().Forward(), otherPosition - position) > viewZone) continue;
    // The squared distance sorts like the real one and needs no root; differences in height don't
    // count.
    const float distance = Distance2XZ(position, otherPosition);
    if (closest && distance >= closestDistance) continue;
    closest = &other;
    closestDistance = distance;
  }
  return closest;
}

NemesisManager::Hunter* NemesisManager::FindTargetWithFewerHunters(const CarController& car) {
  Hunter* target = nullptr;
  for (Hunter& other : _hunters)
    if (other.car && MayHunt(car, *other.car) &&
        (!target || other.persecutorsCount < target->persecutorsCount))
      target = &other;
  return target;
}

template struct Registered<NemesisManager>;

}  // namespace zr
