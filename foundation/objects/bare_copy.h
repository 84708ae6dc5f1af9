#pragma once

#include "platform/scene/object.h"

namespace zr {

// A copy of the object without its children and its looks, at the same place in the world. For simulations that need
// the colliders of a track in a scene of their own.
SceneObject& CopyBare(SceneObject& original, SceneObject& parent);

}  // namespace zr
