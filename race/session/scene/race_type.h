#pragma once

namespace zr {

// How a race is driven, which decides what steers its cars.
enum class RaceType { Main, Vantor = 2, LineRace, VantorRuner, ProtectBoss, Twinstack, Boss, Statist };

}  // namespace zr
