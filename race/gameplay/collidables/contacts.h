#pragma once

#include "platform/physics/physics.h"

// What the gameplay reads of a contact. Functions that take a pointer give the zero vector without one.

namespace zr {

// The object that was touched. For a collider that hangs on a body, that is the body's object.
SceneObject& OtherObjectOf(const Contact& contact);
Vec3 MeanPointOf(const Contact& contact);
Vec3 MeanNormalOf(const Contact& contact);  // not of unit length
Vec3 FirstPointOf(const Contact* contact);
Vec3 ImpulseOf(const Contact* contact);

}  // namespace zr
