#pragma once

#include <cstdint>

namespace zr {

// Maps a range onto codes of 1 to 31 bits. The steps are exact for a range that has been through PatchToPotRange. A
// range that is empty, or longer than the number of codes, has no steps: every code is 0.
struct RangeEncoder {
  float factor;  // codes for each unit
  float offset;

  RangeEncoder(float min, float max, int bits);
  // A `roundOffset` of 0 truncates and one of 0.5 rounds. The code is not limited to the range's bits.
  uint32_t Encode(float value, float roundOffset) const;
};

struct RangeDecoder {
  float factor;  // units for each code; infinite for a range without steps
  float offset;

  RangeDecoder(float min, float max, int bits);
  float Decode(uint32_t code) const { return offset + factor * static_cast<float>(code); }
  bool IsUsable() const;  // it decodes to finite numbers
};

// Widens a range to whole numbers and a length that is a power of two, with at least one unit to spare at the top.
void PatchToPotRange(float& min, float& max);

}  // namespace zr
