/*
 * Maps floats to whole-number codes by an offset and a scale taken from a range, and prepares the
 * way back.
 */
#include "rendering/codecs/range_quantizer.h"

#include <algorithm>
#include <bit>

#include "platform/maths/maths.h"

namespace zr {

RangeEncoder::RangeEncoder(float min, float max, int bits) : offset(min) {
  const uint32_t length = static_cast<uint32_t>(RoundToInt(max)) - static_cast<uint32_t>(RoundToInt(min));
  // Whole division, so more units than codes give 0, as an empty range does. The decoder's factor
  // is then infinite, which IsUsable rejects.
  factor = length ? static_cast<float>((int64_t{1} << bits) / length) : 0;
}

uint32_t RangeEncoder::Encode(float value, float roundOffset) const {
  return static_cast<uint32_t>(ToInteger<int64_t>((value - offset) * factor + roundOffset));
}

RangeDecoder::RangeDecoder(float min, float max, int bits)
    : factor(1 / RangeEncoder(min, max, bits).factor), offset(min) {}

bool RangeDecoder::IsUsable() const { return std::isfinite(factor) && std::isfinite(offset); }

void PatchToPotRange(float& min, float& max) {
  min = std::floor(min);
  // The extra unit keeps the new maximum clear of the old one: -0.3 to 1.2 becomes -1 to 3, four
  // units long.
  const int64_t length = int64_t{ToInt(std::ceil(max))} - ToInt(min) + 1;
  max = min + static_cast<float>(std::bit_ceil(static_cast<uint64_t>(std::max<int64_t>(length, 1))));
}

}  // namespace zr
