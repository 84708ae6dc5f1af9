#pragma once

#include <bit>
#include <cstdint>
#include <string>
#include <string_view>

namespace zr {

struct NetworkUtils {
  // The same 32 bits, without any conversion.
  static uint32_t FloatToUInt32(float value) { return std::bit_cast<uint32_t>(value); }
  static float UInt32ToFloat(uint32_t value) { return std::bit_cast<float>(value); }

  // The region that the hosting service names in the id of a game session, or "unknown".
  static std::string GetRegionFromSessionId(std::string_view sessionId) {
    constexpr std::string_view marker = "gamelift:", unknownRegion = "unknown";
    const size_t found = sessionId.find(marker);
    if (found == sessionId.npos) return std::string(unknownRegion);
    const std::string_view rest = sessionId.substr(found + marker.size());
    const size_t end = rest.find(':');
    return std::string(end == rest.npos ? unknownRegion : rest.substr(0, end));
  }
};

}  // namespace zr
