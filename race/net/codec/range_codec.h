#pragma once

#include <cstdint>

#include "platform/maths/maths.h"

namespace zr {

// Maps a range of floats onto whole numbers of some bits. Within a range around 0, exact zero comes back as
// zero. Values outside the range are not clamped.
class RangeCodec {
 public:
  constexpr RangeCodec(float min, float max, int bitCount)
      : _encodeFactor(static_cast<float>((1 << bitCount) - 1) / (max - min)),
        _decodeFactor((max - min) / static_cast<float>((1 << bitCount) - 1)),
        _offset(min),
        _bitCount(bitCount) {
    if (min < 0 && max > 0) {
      _zero = static_cast<int32_t>((0 - min) * _encodeFactor + 0.5f);
      if (_zero >= 0 && _decodeFactor * static_cast<float>(_zero) + min > 0) --_zero;
    }
  }

  int32_t Encode(float value) const { return ToInt((value - _offset) * _encodeFactor + 0.5f); }
  float Decode(int32_t code) const {
    return code == _zero || code == _zero + 1 ? 0 : _decodeFactor * static_cast<float>(code) + _offset;
  }
  float Quantize(float value) const { return Decode(Encode(value)); }
  int BitCount() const { return _bitCount; }

 private:
  float _encodeFactor, _decodeFactor, _offset;
  int32_t _zero = -2;  // the first of the two codes that mean exactly 0; -2 is never reached
  int _bitCount;
};

}  // namespace zr
