#pragma once

#include "foundation/scenes/race_role.h"
#include "platform/scene/object.h"

namespace zr {

// For components and objects that only present something: destroys them on a dedicated race server, and tells whether
// it did. Hosts and clients keep them.
template <class ComponentOrObject>
bool DestroyForServer(ComponentOrObject& presentation) {
  if (!RaceRole::Current().isServer || RaceRole::Current().isClient) return false;
  DestroyNow(Ref(presentation));
  return true;
}

}  // namespace zr
