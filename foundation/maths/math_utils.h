#pragma once

#include <array>
#include <span>

#include "platform/maths/maths.h"

namespace zr {

// Point of a cubic Bezier curve; t is not clamped. For numbers and vectors.
template <class V>
V CalculateBezierPoint(float t, const V& p0, const V& p1, const V& p2, const V& p3) {
  float a = 1 - t;
  return p0 * (a * a * a) + p1 * (3 * a * a * t) + p2 * (3 * a * t * t) + p3 * (t * t * t);
}
using CubicBezierSection = std::array<Vec3, 4>;  // control points; at() checks the index
inline Vec3 CalculateBezierPoint(float t, const CubicBezierSection& section) {
  return CalculateBezierPoint(t, section[0], section[1], section[2], section[3]);
}

// The product of two affine matrices, without their last rows.
Matrix MatrixMultiply4x3(const Matrix& lhs, const Matrix& rhs);

inline float Distance2(const Vec3& a, const Vec3& b) { return LengthSquared(a - b); }
inline float Distance2XZ(const Vec3& a, const Vec3& b) {
  return (a.x - b.x) * (a.x - b.x) + (a.z - b.z) * (a.z - b.z);
}
// Its sign tells on which side of a the vector b lies in the ground plane: negative to the right.
inline float PseudoScalarXZNorm(const Vec3& a, const Vec3& b) {
  Vec3 na = Normalized(a), nb = Normalized(b);
  return na.x * nb.z - na.z * nb.x;
}

// Degrees clockwise from (0, 1), from 0 up to but not including 360.
float Angle(Vec2 direction);

// Where a value lies between two different bounds, as a share; beyond them it is below 0 or above 1.
inline float Normalize(float value, float min, float max) { return (value - min) / (max - min); }

// The same brightness without the hue; alpha stays.
inline Color ToGrayscale(const Color& color) {
  const float brightness = 0.299f * color.r + 0.587f * color.g + 0.114f * color.b;
  return {brightness, brightness, brightness, color.a};
}

// A random integer from low to high, both possible, that is not in `exclude`. Any of them when all are excluded.
int RandomRangeWithExceptions(int low, int high, std::span<const int> exclude);

}  // namespace zr
