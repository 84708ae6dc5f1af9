#pragma once

namespace zr {

// A cubic through four neighbours, from b (t 0) to c (t 1).
template <class V>
V CatmullRom(const V& a, const V& b, const V& c, const V& d, float t) {
  return b + (c - a + (a * 2 - b * 5 + c * 4 - d + (b * 3 - a - c * 3 + d) * t) * t) * (t / 2);
}

}  // namespace zr
