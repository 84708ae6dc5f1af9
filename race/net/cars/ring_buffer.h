#pragma once

#include <algorithm>
#include <vector>

namespace zr::NetPhysics {

// A queue of fixed capacity. Item 0 is the oldest; adding to a full one overwrites it.
template <class T>
class RingBuffer {
 public:
  explicit RingBuffer(int size) : _data(static_cast<size_t>(size)) {}

  int Length() const { return _length; }
  T& operator[](int index) { return _data[Slot(index)]; }
  const T& operator[](int index) const { return _data[Slot(index)]; }
  const T& Newest() const { return (*this)[_length - 1]; }  // needs an item

  void Add(const T& item) {
    if (_length == std::ssize(_data)) RemoveFirst(1);
    _data[Slot(_length++)] = item;
  }
  void RemoveFirst(int count) {
    count = std::min(count, _length);
    _head = static_cast<int>(Slot(count));
    _length -= count;
  }
  void Clear() { _length = _head = 0; }

 private:
  size_t Slot(int index) const { return static_cast<size_t>(_head + index) % _data.size(); }

  std::vector<T> _data;
  int _length = 0;
  int _head = 0;  // the slot of the oldest item
};

}  // namespace zr::NetPhysics
