#pragma once

#include "platform/maths/maths.h"

namespace zr {

struct CarState;
struct RoadPosition;
struct StatistCarState;

// Whether what came over the network can be simulated here: its indices name things that exist on this track, and its
// place and motion are those of a car.
bool IsUsableTick(int tick);
bool IsUsablePose(const Vec3& position, const Quat& rotation);
bool IsUsable(const RoadPosition& position);
bool IsUsable(const CarState& state);
bool IsUsable(const StatistCarState& state);

}  // namespace zr
