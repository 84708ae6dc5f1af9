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
  template <class T>
  requires std::is_trivially_copyable_v<T> Fingerprint& Add(const T& value) {
    return AddBytes(&value, sizeof value);
  }
  Fingerprint& Add(std::string_view text) { return AddBytes(text.data(), text.size()); }
  // Hashes every field in the component's field table.
  Fingerprint& AddFields(const Component& component);
  Fingerprint& AddBytes(const void* data, size_t size);

  uint64_t Value() const { return _value; }

 private:
  uint64_t _value = 0x9E3779B97F4A7C15;
};

}  // namespace zr
