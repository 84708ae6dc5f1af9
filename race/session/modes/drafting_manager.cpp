/*
 * Derives the zone behind a car from its box collider, as an origin, three directions and two half
 * widths. The settings widen the zone sideways and upwards; its length isn't part of the result.
 */
#include "race/session/modes/drafting_manager.h"

#include "platform/physics/physics.h"
#include "race/car/controller/car_controller.h"

namespace zr {

DraftingManager::DraftingZone DraftingManager::GetDraftingZone(const CarController& car) const {
  const BoxCollider& box = *car.Get<BoxCollider>();
  const SceneObject& object = car.Object();
  // Half the depth back from the centre is the rear face: a box 4 metres deep, centred at z 0.2,
  // ends at z -1.8.
  return {.origin = object.LocalToWorld().Point(box.center - Vec3::Forward() * (box.size.z / 2)),
          .horzDir = object.Right(),
          .vertDir = object.Up(),
          .longitudeDir = -object.Forward(),
          .horzLength = box.size.x / 2 + horzExpand,
          .vertLength = box.size.y / 2 + vertExpand};
}

void DraftingManager::Describe(FieldTable& table) {
  table.Field("horzExpand", &DraftingManager::horzExpand).Field("vertExpand", &DraftingManager::vertExpand);
  table.Field("longExpand", &DraftingManager::longExpand);
  table.Field("speedToDraftingMul", &DraftingManager::speedToDraftingMul);
  table.Field("speedToDraftingAdd", &DraftingManager::speedToDraftingAdd);
}
template struct Registered<DraftingManager>;

}  // namespace zr
