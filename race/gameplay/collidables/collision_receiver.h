#pragma once

#include "platform/core/log.h"
#include "platform/scene/object.h"

namespace zr {

struct CollisionInfo {};

// For debugging: logs that its object was told of a collision.
class CollisionReceiver : public Component {
 public:
  void HandleCollision(const CollisionInfo&) const { LogInfo("{0} got collision info.", Name()); }
};

}  // namespace zr
