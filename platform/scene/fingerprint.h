#pragma once

#include <cstdint>
#include <cstring>
#include <string_view>
#include <type_traits>

namespace zr {

class Component;

// A running hash. A canvas compares hashes from frame to frame to find what it has to rebuild, so that nobody has to
// report changes.
class Fingerprint {
 public:
  // Inline, because a canvas adds some dozen values of each of its objects in every frame.
  template <class T>
  requires std::is_trivially_copyable_v<T> Fingerprint& Add(const T& value) {
    return AddBytes(&value, sizeof value);
  }
  Fingerprint& Add(std::string_view text) { return AddBytes(text.data(), text.size()); }
  // Hashes every field in the component's field table.
  Fingerprint& AddFields(const Component& component);
  Fingerprint& AddBytes(const void* data, size_t size) {
    const auto* bytes = static_cast<const char*>(data);
    _value ^= size;
    for (; size >= sizeof(uint64_t); bytes += sizeof(uint64_t), size -= sizeof(uint64_t))
      AddWord(bytes, sizeof(uint64_t));
    if (size > 0) AddWord(bytes, size);
    return *this;
  }

  uint64_t Value() const { return _value; }

 private:
  void AddWord(const char* bytes, size_t size) {
    uint64_t word = 0;
    std::memcpy(&word, bytes, size);
    _value = (_value ^ word) * 0x9FB21C651E98DF25;
    _value ^= _value >> 32;
  }

  uint64_t _value = 0x9E3779B97F4A7C15;
};

}  // namespace zr
