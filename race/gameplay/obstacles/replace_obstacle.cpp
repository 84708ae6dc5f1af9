/*
 * Swaps a whole prop for its broken look at a car's touch, and reports the car.
 * DestructibleWindows listens to the onReplace of each pane in its group and passes on only the
 * first report for each car.
 */
#include "race/gameplay/obstacles/replace_obstacle.h"

#include <algorithm>

#include "foundation/objects/object_extensions.h"
#include "platform/particles/particle_system.h"
#include "platform/physics/physics.h"
#include "race/car/controller/car_controller.h"
#include "race/gameplay/collidables/collidable.h"

namespace zr {

void ReplaceObstacle::OnTriggerEnter(Collider& other) {
  const Ref<Collidable> car = Collidable::GetCarCollidable(other);
  if (!car || (ignoreStatists && car->GetCarController()->IsStatist())) return;
  Replace(other);
  onReplace.SafetyInvoke(*car);
}

void ReplaceObstacle::Replace(const Collider& touching) {
  // Switched off first, so that a further touch doesn't replace it again.
  Get<Collider>()->SetEnabled(false);
  SetActiveSafe(whole, false);
  SetActiveSafe(replacement, true);
  if (!particleSystem) return;
  particleSystem->Object().SetActive(true);
  // The particles face against the heading of what touched the prop.
  particleSystem->Object().SetRotation(Quat::LookAlong(-touching.Object().Forward()));
  particleSystem->Play();
}

void ReplaceObstacle::Describe(FieldTable& table) {
  // The table's names differ from the members here, so renaming a member doesn't call for a new
  // name in the table.
  table.Field("object", &ReplaceObstacle::whole).Field("replacementObject", &ReplaceObstacle::replacement);
  table.Field("particleSystem", &ReplaceObstacle::particleSystem)
      .Field("ignoreStatists", &ReplaceObstacle::ignoreStatists);
}
template struct Registered<ReplaceObstacle>;

void DestructibleWindows::OnCreated() {
  for (const Ref<ReplaceObstacle>& pane : replaceObstacles)
    pane->onReplace.Add(this, &DestructibleWindows::OnReplaced);
}

void DestructibleWindows::OnReplaced(Collidable& car) {
  // Cars are never removed from the list, so a car that breaks a second pane isn't reported again.
  if (std::ranges::count(_collidables, Ref(car)) > 0) return;
  _collidables.emplace_back(car);
  onDestroyWindow.SafetyInvoke(car);
}

void DestructibleWindows::Describe(FieldTable& table) {
  table.Field("replaceObstacles", &DestructibleWindows::replaceObstacles);
}
template struct Registered<DestructibleWindows>;

}  // namespace zr
