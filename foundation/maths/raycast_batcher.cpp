/*
 * Queued rays stay until ClearBatch, so Batch can cast the same ones again.
 */
#include "foundation/maths/raycast_batcher.h"

#include "platform/core/world_state.h"
#include "platform/scene/world.h"

namespace zr {

RaycastBatcher& RaycastBatcher::Instance() { return WorldState<RaycastBatcher>(); }

void RaycastBatcher::AddRaycast(const Vec3& from, const Vec3& direction, float distance, uint32_t layerMask) {
  // at() throws before the count grows, so a refused ray leaves the batch unchanged.
  _commands.at(_countCommand) = {{from, direction}, distance, layerMask};
  _countCommand++;
}

const RaycastBatcher::Results& RaycastBatcher::Batch() {
  const PhysicsWorld& physics = World::Current().ActiveScene().Physics();
  for (int i = 0; i < _countCommand; i++) {
    const Command& command = _commands[i];
    // A miss must empty its slot, which may hold an earlier hit.
    if (!physics.RayCast(command.ray, command.distance, command.layerMask, _results[i])) _results[i] = {};
  }
  return _results;
}

}  // namespace zr
