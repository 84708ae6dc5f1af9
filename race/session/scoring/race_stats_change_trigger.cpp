/*
 * Lets objects on the track report the cars that enter them. Started triggers put themselves on a
 * list in the world state and leave it when destroyed. The trigger books nothing itself, but
 * raises a notification with its statistic and the car's participant.
 */
#include "race/session/scoring/race_stats_change_trigger.h"

#include "platform/core/world_state.h"
#include "platform/physics/physics.h"
#include "race/car/controller/car_controller.h"

namespace zr {

using StatsTriggers = std::vector<RaceStatsChangeTrigger*>;

const StatsTriggers& RaceStatsChangeTrigger::Instances() { return WorldState<StatsTriggers>(); }

void RaceStatsChangeTrigger::OnStarted() { WorldState<StatsTriggers>().push_back(this); }

void RaceStatsChangeTrigger::OnFrame() {
  // A trigger that isn't dynamic keeps the position it had when it was last enabled.
  if (isDynamic) _cachedPosition = Object().Position();
}

void RaceStatsChangeTrigger::OnDestroyed() { std::erase(WorldState<StatsTriggers>(), this); }

void RaceStatsChangeTrigger::OnTriggerEnter(Collider& other) {
  const Ref<CarController> car = other.Get<CarController>();
  if (car && car->Player()) onRaceStatsTriggerEnter.SafetyInvoke(statType, *car->Player());
}

void RaceStatsChangeTrigger::Describe(FieldTable& table) {
  table.Field("statType", &RaceStatsChangeTrigger::statType);
  table.Field("isDynamic", &RaceStatsChangeTrigger::isDynamic);
  table.Field("splinePosition", &RaceStatsChangeTrigger::splinePosition);
}
template struct Registered<RaceStatsChangeTrigger>;

}  // namespace zr
