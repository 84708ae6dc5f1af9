#pragma once

#include <cstdint>
#include <span>
#include <vector>

namespace zr {

// Raw deflate, without a header.
class DataPacker {
 public:
  static constexpr size_t maxUnpackedSize = 10'000;  // bytes

  static std::vector<uint8_t> Pack(std::span<const uint8_t> data);
  // Damaged data, and more than the greatest size, throw std::runtime_error.
  static std::vector<uint8_t> Unpack(std::span<const uint8_t> data);
};

}  // namespace zr
