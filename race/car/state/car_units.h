#pragma once

namespace zr {

inline constexpr float mpsPerKmh = 0.2777778f;
inline constexpr float mpsPerMph = 0.44704f;
inline constexpr float gravityAccel = 9.8f;  // m/s², before the factors of cars and jumps

}  // namespace zr
