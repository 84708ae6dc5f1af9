/*
 * Draws from the enclosing cube until a point falls inside the ball, as about half do.
 */
#include "foundation/maths/random_points.h"

#include "platform/maths/random.h"

namespace zr {

Vec3 InsideUnitSphere() {
  Random& random = Random::Shared();
  for (;;) {
    const Vec3 point{random.Range(-1.0f, 1.0f), random.Range(-1.0f, 1.0f), random.Range(-1.0f, 1.0f)};
    if (LengthSquared(point) <= 1) return point;
  }
}

}  // namespace zr
