/*
 * Implements the larger operations on vectors, rotations, matrices and boxes. The rotation
 * builders lean on each other: Euler multiplies three AngleAxis turns, LookAlong falls back on
 * FromTo, and Slerp on Lerp. Degenerate input such as a zero axis or a singular matrix is caught
 * before the division it would spoil, and mostly gives zero or identity.
 */
#include "platform/maths/maths.h"

#include <algorithm>

namespace zr {

Vec3 Project(const Vec3& v, const Vec3& axis) {
  float squared = LengthSquared(axis);
  // Dividing by the squared length lets the axis have any length. Below the smallest normal float
  // it counts as zero.
  return squared < std::numeric_limits<float>::min() ? Vec3{} : axis * (Dot(v, axis) / squared);
}

Vec3 ProjectOnPlane(const Vec3& v, const Vec3& normal) { return v - Project(v, normal); }

// With a normal pointing up, (1, -1, 0) has the dot product -1 and becomes (1, 1, 0).
Vec3 Reflect(const Vec3& v, const Vec3& normal) { return v - normal * (2 * Dot(v, normal)); }

float Angle(const Vec3& a, const Vec3& b) {
  float lengths = std::sqrt(LengthSquared(a) * LengthSquared(b));
  // Rounding can push the quotient just past 1, where acos gives not-a-number.
  return lengths < 1e-15f ? 0 : std::acos(Clamp(Dot(a, b) / lengths, -1, 1)) * degreesPerRadian;
}

float SignedAngle(const Vec3& from, const Vec3& to, const Vec3& axis) {
  // Sign(0) is 1, so exactly opposite vectors give +180 whatever the axis.
  return Angle(from, to) * Sign(Dot(axis, Cross(from, to)));
}

Quat Quat::Euler(float pitch, float yaw, float roll) {
  return AngleAxis(yaw, Vec3::Up()) * AngleAxis(pitch, Vec3::Right()) * AngleAxis(roll, Vec3::Forward());
}

Quat Quat::AngleAxis(float degrees, const Vec3& axis) {
  if (degrees == 0) return {};  // often: filters at rest
  Vec3 unit = Normalized(axis);
  if (unit == Vec3{}) return {};
  // A quaternion holds half the angle: 90 degrees about y gives about (0, 0.707, 0, 0.707).
  float half = degrees * radiansPerDegree / 2, sine = std::sin(half);
  return {unit.x * sine, unit.y * sine, unit.z * sine, std::cos(half)};
}

Quat Quat::LookAlong(const Vec3& forward, const Vec3& up) {
  Vec3 z = Normalized(forward);
  if (z == Vec3{}) return {};
  Vec3 x = Normalized(Cross(up, z));
  // Up is zero or parallel to forward and can't settle the roll, so the direct turn from the z
  // axis serves.
  if (x == Vec3{}) return FromTo(Vec3::Forward(), z);
  // Both are of unit length and perpendicular, so y needs no normalizing.
  Vec3 y = Cross(z, x);
  // From the rotation matrix with columns x, y, z; the largest component is divided by, for precision.
  float trace = x.x + y.y + z.z;
  // Here s is four times w. Without rotation the trace is 3, s is 4 and w is 1.
  if (trace > 0) {
    float s = std::sqrt(trace + 1) * 2;
    return {(y.z - z.y) / s, (z.x - x.z) / s, (x.y - y.x) / s, s / 4};
  }
  // Now w may be near 0, so s is four times the largest of x, y and z instead. A half turn about x
  // has the diagonal 1, -1, -1, which makes s 4 and x 1.
  if (x.x >= y.y && x.x >= z.z) {
    float s = std::sqrt(1 + x.x - y.y - z.z) * 2;
    return {s / 4, (x.y + y.x) / s, (x.z + z.x) / s, (y.z - z.y) / s};
  }
  if (y.y > z.z) {
    float s = std::sqrt(1 + y.y - x.x - z.z) * 2;
    return {(x.y + y.x) / s, s / 4, (y.z + z.y) / s, (z.x - x.z) / s};
  }
  float s = std::sqrt(1 + z.z - x.x - y.y) * 2;
  return {(x.z + z.x) / s, (y.z + z.y) / s, s / 4, (x.y - y.x) / s};
}

Quat Quat::FromTo(const Vec3& from, const Vec3& to) {
  Vec3 a = Normalized(from), b = Normalized(to);
  float cosine = Dot(a, b);
  if (cosine < -0.999999f) {  // opposite: any axis across serves
    // The cross product with x vanishes when a itself lies along x; y is then certain to be
    // across.
    Vec3 axis = Cross(Vec3::Right(), a);
    if (LengthSquared(axis) < 1e-6f) axis = Cross(Vec3::Up(), a);
    return AngleAxis(180, axis);
  }
  Vec3 axis = Cross(a, b);
  // The axis is as long as the sine of the angle, and sine / (1 + cosine) is the tangent of half
  // of it, so normalizing yields the half-angle form without trigonometry. A zero vector on either
  // side gives identity.
  return Normalized(Quat{axis.x, axis.y, axis.z, 1 + cosine});
}

// Undoes the order of Euler and expects unit length. Pitch comes from asin, within -90..90, so it
// is reported as 0..90 or 270..360.
Vec3 Quat::EulerAngles() const {
  float sinePitch = Clamp(2 * (w * x - y * z), -1, 1);
  float pitch = std::asin(sinePitch), yaw, roll;
  if (std::fabs(sinePitch) > 0.99999f) {  // straight up or down: yaw and roll are one, give it to the yaw
    // At a pitch of 90, a yaw of 50 with a roll of 30 comes back as a yaw of 20.
    yaw = std::atan2(2 * (w * y - x * z), 1 - 2 * (y * y + z * z));
    roll = 0;
  } else {
    yaw = std::atan2(2 * (w * y + x * z), 1 - 2 * (x * x + y * y));
    roll = std::atan2(2 * (w * z + x * y), 1 - 2 * (x * x + z * z));
  }
  auto degrees = [](float radians) {
    return radians < 0 ? radians * degreesPerRadian + 360 : radians * degreesPerRadian;
  };
  return {degrees(pitch), degrees(yaw), degrees(roll)};
}

void Quat::ToAngleAxis(float& degrees, Vec3& axis) const {
  Vec3 v{x, y, z};
  float sine = Length(v);
  if (sine < 1e-7f) {
    degrees = 0;
    axis = Vec3::Right();
    return;
  }
  // The sine is positive here, so atan2 stays within 0..pi. It needs only the ratio, so the length
  // of the quaternion doesn't matter.
  degrees = 2 * std::atan2(sine, w) * degreesPerRadian;
  axis = v / sine;
}

// The conjugate, which is the inverse only for unit length.
Quat Inverse(const Quat& q) { return {-q.x, -q.y, -q.z, q.w}; }

float Dot(const Quat& a, const Quat& b) { return a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w; }

Quat Normalized(const Quat& q) {
  float length = std::sqrt(Dot(q, q));
  return length < 1e-7f ? Quat{} : Quat{q.x / length, q.y / length, q.z / length, q.w / length};
}

float Angle(const Quat& a, const Quat& b) {
  // q and -q are the same rotation, so the sign is dropped. Above the threshold below, differences
  // under about 0.16 degrees count as none.
  float cosine = std::fmin(std::fabs(Dot(a, b)), 1.0f);
  return cosine > 0.999999f ? 0 : std::acos(cosine) * 2 * degreesPerRadian;
}

Quat Lerp(const Quat& a, const Quat& b, float t) {
  t = Clamp01(t);
  // With a negative dot product -b, the same rotation, is nearer to a; flipping its weight takes
  // the shorter way.
  float other = Dot(a, b) < 0 ? -t : t;
  return Normalized(Quat{a.x * (1 - t) + b.x * other, a.y * (1 - t) + b.y * other,
                         a.z * (1 - t) + b.z * other, a.w * (1 - t) + b.w * other});
}

Quat Slerp(const Quat& a, const Quat& b, float t) {
  float cosine = Dot(a, b), sign = cosine < 0 ? -1.0f : 1.0f;
  cosine = std::fabs(cosine);
  // Nearly equal rotations have a sine close to 0, a poor divisor. Lerp does its own clamping and
  // sign change, so it gets the arguments untouched.
  if (cosine > 0.9995f) return Lerp(a, b, t);
  t = Clamp01(t);
  float angle = std::acos(cosine), sine = std::sin(angle);
  float first = std::sin((1 - t) * angle) / sine, second = std::sin(t * angle) / sine * sign;
  return {a.x * first + b.x * second, a.y * first + b.y * second, a.z * first + b.z * second,
          a.w * first + b.w * second};
}

Matrix Matrix::Pose(const Vec3& position, const Quat& rotation, const Vec3& scale) {
  // The columns are the rotated axes, each stretched by its scale: a point is scaled first, then
  // rotated, then moved.
  Vec3 x = rotation * Vec3::Right() * scale.x, y = rotation * Vec3::Up() * scale.y,
       z = rotation * Vec3::Forward() * scale.z;
  return {
      {{x.x, x.y, x.z, 0}, {y.x, y.y, y.z, 0}, {z.x, z.y, z.z, 0}, {position.x, position.y, position.z, 1}}};
}

// Carries each column of o through this matrix, so the product applies o first.
Matrix Matrix::operator*(const Matrix& o) const {
  Matrix result;
  for (int column = 0; column < 4; ++column)
    for (int row = 0; row < 4; ++row)
      result.m[column][row] = m[0][row] * o.m[column][0] + m[1][row] * o.m[column][1] +
                              m[2][row] * o.m[column][2] + m[3][row] * o.m[column][3];
  return result;
}

// Uses the last row too, unlike Point, and returns w without dividing by it.
Vec4 Matrix::Project(const Vec4& v) const {
  return {m[0][0] * v.x + m[1][0] * v.y + m[2][0] * v.z + m[3][0] * v.w,
          m[0][1] * v.x + m[1][1] * v.y + m[2][1] * v.z + m[3][1] * v.w,
          m[0][2] * v.x + m[1][2] * v.y + m[2][2] * v.z + m[3][2] * v.w,
          m[0][3] * v.x + m[1][3] * v.y + m[2][3] * v.z + m[3][3] * v.w};
}

// Gauss-Jordan with the largest pivot.
Matrix Inverse(const Matrix& matrix) {
  if (matrix == Matrix{}) return {};  // often: parents that only keep things together
  // Right starts as identity and undergoes each row operation done to left; once left has become
  // identity, right is the inverse.
  Matrix left = matrix, right;
  for (int column = 0; column < 4; ++column) {
    int pivot = column;
    for (int i = column + 1; i < 4; ++i)
      if (std::fabs(left.m[i][column]) > std::fabs(left.m[pivot][column])) pivot = i;
    // The largest candidate is 0, so the whole rest of the column is, and the matrix is singular.
    if (left.m[pivot][column] == 0) return {};
    std::swap(left.m[pivot], left.m[column]);
    std::swap(right.m[pivot], right.m[column]);
    float scale = 1 / left.m[column][column];
    for (int k = 0; k < 4; ++k) left.m[column][k] *= scale, right.m[column][k] *= scale;
    for (int i = 0; i < 4; ++i) {
      // Copied because the loop below overwrites this element while the factor is still needed.
      float factor = left.m[i][column];
      if (i == column || factor == 0) continue;
      for (int k = 0; k < 4; ++k) {
        left.m[i][k] -= factor * left.m[column][k];
        right.m[i][k] -= factor * right.m[column][k];
      }
    }
  }
  return right;
}

// Faces count as inside on both ends, unlike Rect, which leaves out its right and top edges.
bool Bounds::Contains(const Vec3& point) const {
  Vec3 low = Min(), high = Max();
  return point.x >= low.x && point.y >= low.y && point.z >= low.z && point.x <= high.x && point.y <= high.y &&
         point.z <= high.z;
}

}  // namespace zr
