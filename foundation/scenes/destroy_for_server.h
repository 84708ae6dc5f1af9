#pragma once

#include "foundation/scenes/race_role.h"
#include "platform/scene/object.h"

namespace zr {

// For components that only present something: destroys the component on a dedicated race server, and tells whether it
// did. Hosts and clients keep it.
inline bool DestroyForServer(Component& component) {
  if (!RaceRole::Current().isServer || RaceRole::Current().isClient) return false;
  DestroyNow(Ref(component));
  return true;
}

}  // namespace zr
