#pragma once

#include <cstdint>
#include <cstring>
#include <string_view>
#include <type_traits>

namespace zr {

class Component;

// A number that changes when what went into it changes. Tells a canvas what it has to build anew, without anybody
// having to report changes.
class Fingerprint {
 public:
  template <class T>
  requires std::is_trivially_copyable_v<T> Fingerprint& Add(const T& value) {
    return AddBytes(&value, sizeof value);
  }
  Fingerprint& Add(std::string_view text) { return AddBytes(text.data(), text.size()); }
  // Everything in the component's field table.
  Fingerprint& AddFields(const Component& component);
  Fingerprint& AddBytes(const void* data, size_t size);

  uint64_t Value() const { return _value; }

 private:
  uint64_t _value = 0x9E3779B97F4A7C15;
};

}  // namespace zr
