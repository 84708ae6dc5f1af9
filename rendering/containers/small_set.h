#pragma once

#include <algorithm>
#include <array>

namespace zr {

// A set for a handful of elements, which never allocates. Adding to a full one does nothing.
template <class T, size_t capacity>
class SmallSet {
 public:
  size_t Count() const { return _count; }
  void Add(const T& value) {
    if (_count < capacity && IndexOf(value) == _count) _elements[_count++] = value;
  }
  void Remove(const T& value) {
    if (const size_t index = IndexOf(value); index < _count) _elements[index] = _elements[--_count];
  }
  void Clear() { _count = 0; }

 private:
  size_t IndexOf(const T& value) const {
    return static_cast<size_t>(std::find(_elements.begin(), _elements.begin() + _count, value) -
                               _elements.begin());
  }

  std::array<T, capacity> _elements{};
  size_t _count = 0;
};

}  // namespace zr
