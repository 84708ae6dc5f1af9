#pragma once

#include <bit>
#include <cstdint>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>

namespace zr {

struct NetworkUtils {
  // The same 32 bits, without any conversion.
  static uint32_t FloatToUInt32(float value) { return std::bit_cast<uint32_t>(value); }
  static float UInt32ToFloat(uint32_t value) { return std::bit_cast<float>(value); }

  // Byte by byte in rising order. A range past the end of either buffer throws std::out_of_range.
  static void MemCopy(std::span<const uint8_t> src, size_t srcIndex, std::span<uint8_t> dst, size_t dstIndex,
                      size_t count) {
    if (srcIndex + count > src.size() || dstIndex + count > dst.size())
      throw std::out_of_range("past the end of a byte buffer");
    for (size_t i = 0; i < count; ++i) dst[dstIndex + i] = src[srcIndex + i];
  }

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
