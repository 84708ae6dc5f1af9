#ifndef ZR_PLATFORM_MATHS_H
#define ZR_PLATFORM_MATHS_H

#include <cmath>
#include <cstdint>
#include <limits>
#include <type_traits>

// Single precision throughout. x right, y up, z forward, left-handed; a positive angle about y turns clockwise seen
// from above. Angles are degrees where a name doesn't say radians. Race server and phones must compute the same
// numbers, so the order of the operations written here counts.

namespace zr {

inline constexpr float pi = 3.14159274f;
inline constexpr float radiansPerDegree = pi / 180;
inline constexpr float degreesPerRadian = 180 / pi;

inline float Clamp(float value, float low, float high) {
  return value < low ? low : value > high ? high : value;
}
inline float Clamp01(float value) { return Clamp(value, 0, 1); }
inline float Lerp(float a, float b, float t) { return a + (b - a) * Clamp01(t); }
inline float LerpUnclamped(float a, float b, float t) { return a + (b - a) * t; }
// 0 for equal bounds.
inline float InverseLerp(float a, float b, float value) {
  return a == b ? 0 : Clamp01((value - a) / (b - a));
}
inline float Sign(float value) { return value >= 0 ? 1.0f : -1.0f; }
inline float MoveTowards(float current, float target, float step) {
  return std::fabs(target - current) <= step ? target : current + Sign(target - current) * step;
}
// The value wrapped into 0..length.
inline float Repeat(float value, float length) {
  return Clamp(value - std::floor(value / length) * length, 0, length);
}
// The shortest turn from one angle to the other, -180..180.
inline float DeltaAngle(float current, float target) {
  float delta = Repeat(target - current, 360);
  return delta > 180 ? delta - 360 : delta;
}
inline float Round(float value) { return std::nearbyint(value); }  // halves to even

// The one conversion from a number to an integer: truncates, holds values out of range at the type's limits, and
// turns not-a-number into 0.
template <class Integer, class Number>
Integer ToInteger(Number value) {
  static_assert(std::is_integral_v<Integer> && std::is_floating_point_v<Number>);
  if (!(value == value)) return 0;  // NOLINT(misc-redundant-expression): true only for not-a-number
  if (value <= static_cast<Number>(std::numeric_limits<Integer>::min()))
    return std::numeric_limits<Integer>::min();
  if (value >= static_cast<Number>(std::numeric_limits<Integer>::max()))
    return std::numeric_limits<Integer>::max();
  return static_cast<Integer>(value);
}
inline int32_t ToInt(float value) { return ToInteger<int32_t>(value); }
inline int32_t RoundToInt(float value) { return ToInt(Round(value)); }

struct Vec2 {
  float x = 0, y = 0;

  Vec2 operator+(Vec2 o) const { return {x + o.x, y + o.y}; }
  Vec2 operator-(Vec2 o) const { return {x - o.x, y - o.y}; }
  Vec2 operator-() const { return {-x, -y}; }
  Vec2 operator*(float f) const { return {x * f, y * f}; }
  Vec2 operator/(float f) const { return {x / f, y / f}; }
  friend Vec2 operator*(float f, Vec2 v) { return v * f; }
  Vec2& operator+=(Vec2 o) { return *this = *this + o; }
  Vec2& operator-=(Vec2 o) { return *this = *this - o; }
  Vec2& operator*=(float f) { return *this = *this * f; }
  bool operator==(const Vec2&) const = default;
};

struct Vec3 {
  float x = 0, y = 0, z = 0;

  Vec3 operator+(const Vec3& o) const { return {x + o.x, y + o.y, z + o.z}; }
  Vec3 operator-(const Vec3& o) const { return {x - o.x, y - o.y, z - o.z}; }
  Vec3 operator-() const { return {-x, -y, -z}; }
  Vec3 operator*(float f) const { return {x * f, y * f, z * f}; }
  Vec3 operator/(float f) const { return {x / f, y / f, z / f}; }
  friend Vec3 operator*(float f, const Vec3& v) { return v * f; }
  Vec3& operator+=(const Vec3& o) { return *this = *this + o; }
  Vec3& operator-=(const Vec3& o) { return *this = *this - o; }
  Vec3& operator*=(float f) { return *this = *this * f; }
  bool operator==(const Vec3&) const = default;

  static constexpr Vec3 Zero() { return {}; }
  static constexpr Vec3 One() { return {1, 1, 1}; }
  static constexpr Vec3 Right() { return {1, 0, 0}; }
  static constexpr Vec3 Up() { return {0, 1, 0}; }
  static constexpr Vec3 Forward() { return {0, 0, 1}; }
};

struct Vec4 {
  float x = 0, y = 0, z = 0, w = 0;
  bool operator==(const Vec4&) const = default;
};

inline float Dot(Vec2 a, Vec2 b) { return a.x * b.x + a.y * b.y; }
inline float Dot(const Vec3& a, const Vec3& b) { return a.x * b.x + a.y * b.y + a.z * b.z; }
inline Vec3 Cross(const Vec3& a, const Vec3& b) {
  return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}
inline Vec3 Scale(const Vec3& a, const Vec3& b) { return {a.x * b.x, a.y * b.y, a.z * b.z}; }
template <class V>
float LengthSquared(const V& v) {
  return Dot(v, v);
}
template <class V>
float Length(const V& v) {
  return std::sqrt(Dot(v, v));
}
template <class V>
float Distance(const V& a, const V& b) {
  return Length(a - b);
}
// Zero (and anything shorter than 1e-5) gives zero.
template <class V>
V Normalized(const V& v) {
  float length = Length(v);
  return length > 1e-5f ? v / length : V{};
}
template <class V>
V LerpUnclamped(const V& a, const V& b, float t) {
  return a + (b - a) * t;
}
template <class V>
V Lerp(const V& a, const V& b, float t) {
  return LerpUnclamped(a, b, Clamp01(t));
}
template <class V>
V MoveTowards(const V& current, const V& target, float step) {
  V way = target - current;
  float length = Length(way);
  return length <= step || length == 0 ? target : current + way / length * step;
}
template <class V>
V ClampLength(const V& v, float longest) {
  return LengthSquared(v) > longest * longest ? Normalized(v) * longest : v;
}
Vec3 Project(const Vec3& v, const Vec3& axis);           // zero for a zero axis
Vec3 ProjectOnPlane(const Vec3& v, const Vec3& normal);  // v for a zero normal
Vec3 Reflect(const Vec3& v, const Vec3& normal);         // normal of unit length
float Angle(const Vec3& a, const Vec3& b);               // 0..180; 0 when either is zero
float SignedAngle(const Vec3& from, const Vec3& to, const Vec3& axis);
inline Vec3 Min(const Vec3& a, const Vec3& b) {
  return {std::fmin(a.x, b.x), std::fmin(a.y, b.y), std::fmin(a.z, b.z)};
}
inline Vec3 Max(const Vec3& a, const Vec3& b) {
  return {std::fmax(a.x, b.x), std::fmax(a.y, b.y), std::fmax(a.z, b.z)};
}

struct Quat {
  float x = 0, y = 0, z = 0, w = 1;

  // First roll about z, then pitch about x, then yaw about y.
  static Quat Euler(float pitch, float yaw, float roll);
  static Quat Euler(const Vec3& degrees) { return Euler(degrees.x, degrees.y, degrees.z); }
  static Quat AngleAxis(float degrees, const Vec3& axis);                   // identity for a zero axis
  static Quat LookAlong(const Vec3& forward, const Vec3& up = Vec3::Up());  // identity for a zero forward
  static Quat FromTo(const Vec3& from, const Vec3& to);

  Quat operator*(const Quat& o) const {
    return {w * o.x + x * o.w + y * o.z - z * o.y, w * o.y + y * o.w + z * o.x - x * o.z,
            w * o.z + z * o.w + x * o.y - y * o.x, w * o.w - x * o.x - y * o.y - z * o.z};
  }
  Vec3 operator*(const Vec3& v) const {
    Vec3 axis{x, y, z}, t = Cross(axis, v) * 2;
    return v + t * w + Cross(axis, t);
  }
  bool operator==(const Quat&) const = default;

  Vec3 EulerAngles() const;                            // degrees, 0..360 each
  void ToAngleAxis(float& degrees, Vec3& axis) const;  // degrees 0..360; identity gives 0 about x
};

Quat Inverse(const Quat& q);
Quat Normalized(const Quat& q);  // identity for a zero rotation
float Dot(const Quat& a, const Quat& b);
float Angle(const Quat& a, const Quat& b);          // 0..180
Quat Slerp(const Quat& a, const Quat& b, float t);  // clamped, the shorter way
Quat Lerp(const Quat& a, const Quat& b, float t);   // clamped, the shorter way, unit length

// Column vectors; element [column][row].
struct Matrix {
  float m[4][4] = {{1, 0, 0, 0}, {0, 1, 0, 0}, {0, 0, 1, 0}, {0, 0, 0, 1}};

  static Matrix Pose(const Vec3& position, const Quat& rotation, const Vec3& scale = Vec3::One());

  Matrix operator*(const Matrix& o) const;
  Vec3 Point(const Vec3& p) const {  // affine: ignores the last row
    return {m[0][0] * p.x + m[1][0] * p.y + m[2][0] * p.z + m[3][0],
            m[0][1] * p.x + m[1][1] * p.y + m[2][1] * p.z + m[3][1],
            m[0][2] * p.x + m[1][2] * p.y + m[2][2] * p.z + m[3][2]};
  }
  Vec3 Direction(const Vec3& d) const {
    return {m[0][0] * d.x + m[1][0] * d.y + m[2][0] * d.z, m[0][1] * d.x + m[1][1] * d.y + m[2][1] * d.z,
            m[0][2] * d.x + m[1][2] * d.y + m[2][2] * d.z};
  }
  Vec4 Project(const Vec4& v) const;
  Vec3 Translation() const { return {m[3][0], m[3][1], m[3][2]}; }
  bool operator==(const Matrix&) const = default;
};
Matrix Inverse(const Matrix& matrix);  // identity when there is none

struct Color {
  float r = 1, g = 1, b = 1, a = 1;
  bool operator==(const Color&) const = default;
};
inline Color Lerp(const Color& a, const Color& b, float t) {
  return {Lerp(a.r, b.r, t), Lerp(a.g, b.g, t), Lerp(a.b, b.b, t), Lerp(a.a, b.a, t)};
}

struct Rect {
  float x = 0, y = 0, width = 0, height = 0;  // (x, y) is the lower left corner

  float Right() const { return x + width; }
  float Top() const { return y + height; }
  Vec2 Center() const { return {x + width / 2, y + height / 2}; }
  bool Contains(Vec2 p) const { return p.x >= x && p.x < Right() && p.y >= y && p.y < Top(); }
  bool operator==(const Rect&) const = default;
};

// An axis-aligned box.
struct Bounds {
  Vec3 center, extents;  // extents: half the size

  static Bounds Between(const Vec3& min, const Vec3& max) { return {(min + max) / 2, (max - min) / 2}; }
  Vec3 Min() const { return center - extents; }
  Vec3 Max() const { return center + extents; }
  bool Contains(const Vec3& point) const;
  void Include(const Vec3& point) { *this = Between(zr::Min(Min(), point), zr::Max(Max(), point)); }
  void Include(const Bounds& other) {
    *this = Between(zr::Min(Min(), other.Min()), zr::Max(Max(), other.Max()));
  }
  Vec3 ClosestPoint(const Vec3& point) const { return zr::Max(Min(), zr::Min(Max(), point)); }
  bool operator==(const Bounds&) const = default;
};

struct Ray {
  Vec3 origin, direction;  // direction of unit length
  Vec3 At(float distance) const { return origin + direction * distance; }
};

}  // namespace zr

#endif  // ZR_PLATFORM_MATHS_H
