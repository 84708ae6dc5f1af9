#pragma once

#include <algorithm>
#include <functional>
#include <memory>
#include <numeric>
#include <span>
#include <stdexcept>
#include <vector>

#include "platform/core/enumeration.h"
#include "platform/core/log.h"

// Containers for code that runs every frame or physics step: they allocate only when they are made.

namespace zr {

// A list of fixed capacity that refuses what doesn't fit. Removing doesn't keep the order.
template <class T>
class FastList {
 public:
  explicit FastList(int length) : _array(static_cast<size_t>(length)) {}

  int Length() const { return static_cast<int>(_array.size()); }
  int Count() const { return _count; }
  void SetCount(int count) { _count = std::clamp(count, 0, Length()); }  // after filling RawArray in place
  std::span<T> RawArray() { return _array; }
  T& operator[](int index) {
    if (index < 0 || index >= _count) throw std::out_of_range("FastList");
    return _array[static_cast<size_t>(index)];
  }

  // The new element's index, -1 when the list is full.
  int Add(const T& value) {
    if (_count >= Length()) return -1;
    _array[static_cast<size_t>(_count)] = value;
    return _count++;
  }
  bool Remove(int index) {
    if (index < 0 || index >= _count) return false;
    _array[static_cast<size_t>(index)] = _array[static_cast<size_t>(--_count)];
    return true;
  }
  void Clear() { _count = 0; }

 private:
  std::vector<T> _array;
  int _count = 0;
};

// A list that hands out preallocated objects, to be filled in place. Removed objects are kept beyond the used range for
// reuse.
template <class T>
class FastListNonAlloc {
 public:
  FastListNonAlloc(int length, std::function<std::unique_ptr<T>()> constructor)
      : _constructor(std::move(constructor)) {
    Fill(length);
  }

  int Length() const { return static_cast<int>(_array.size()); }
  int Count() const { return _count; }
  std::span<const std::unique_ptr<T>> RawArray() const { return _array; }
  T& operator[](int index) const {
    if (index < 0 || index >= _count) throw std::out_of_range("FastListNonAlloc");
    return *_array[static_cast<size_t>(index)];
  }

  T* Get() { return _count < Length() ? _array[static_cast<size_t>(_count++)].get() : nullptr; }
  // The last used object takes the place of the removed one.
  bool Remove(int index) {
    if (index < 0 || index >= _count) return false;
    std::swap(_array[static_cast<size_t>(index)], _array[static_cast<size_t>(--_count)]);
    return true;
  }
  bool RemoveRange(int startIndex) {
    if (startIndex < 0 || startIndex >= _count) return false;
    _count = startIndex;
    return true;
  }
  // Replaces all objects with new ones and grows to the next power of two. Returns false if the list was large enough
  // already.
  bool TryGrowNoCopy(int size) {
    if (size < Length()) return false;
    int length = 1;
    while (length < size) length *= 2;
    Fill(length);
    return true;
  }
  void Clear(bool clearReferences = false) {
    if (clearReferences)
      for (int i = 0; i < _count; i++) _array[static_cast<size_t>(i)] = _constructor();
    _count = 0;
  }

 private:
  void Fill(int length) {
    _array.resize(static_cast<size_t>(length));
    for (auto& object : _array) object = _constructor();
  }

  std::function<std::unique_ptr<T>()> _constructor;
  std::vector<std::unique_ptr<T>> _array;
  int _count = 0;
};

// A ring buffer that always holds the last `length` values; unwritten ones are default values. Index 0 is the oldest,
// -1 the newest.
template <class T>
class RingBuffer {
 public:
  explicit RingBuffer(int length) : _array(static_cast<size_t>(length)) {}

  int Length() const { return static_cast<int>(_array.size()); }
  T& operator[](int index) {
    if (index < -Length() || index >= Length()) throw std::out_of_range("RingBuffer");
    return _array[static_cast<size_t>((index + _head + Length()) % Length())];
  }
  const T& operator[](int index) const { return const_cast<RingBuffer&>(*this)[index]; }
  // Returns the slot that the next value will take.
  int Add(const T& value) {
    _array[static_cast<size_t>(_head)] = value;
    return _head = (_head + 1) % Length();
  }
  void Clear() {
    std::ranges::fill(_array, T());
    _head = 0;
  }

 private:
  std::vector<T> _array;
  int _head = 0;  // the oldest slot, written next
};

// A fixed-size pool. Objects are not reset when they are freed, and the one freed last is handed out first.
template <class T>
class GenericPool {
 public:
  explicit GenericPool(int size) : _objects(static_cast<size_t>(size)) {
    for (T& object : _objects) _inactive.push_back(&object);
    _active.reserve(_objects.size());
  }
  GenericPool(const GenericPool&) = delete;

  T* Alloc() {
    if (_inactive.empty()) {
      LogError("You're trying to alloc object, but pool is empty!");
      return nullptr;
    }
    _active.push_back(_inactive.back());
    _inactive.pop_back();
    return _active.back();
  }
  void Free(T* object) {
    if (auto found = std::ranges::find(_active, object); found != _active.end()) {
      *found = _active.back();
      _active.pop_back();
      _inactive.push_back(object);
    } else if (std::ranges::find(_inactive, object) != _inactive.end()) {
      LogError("You're trying to free pool object which is already freed");
    } else {
      LogError("You're trying to free object which is not in pool");
    }
  }

 private:
  std::vector<T> _objects;
  std::vector<T*> _active, _inactive;
};

// A value and a count for each member of an enumeration, for instance race statistics.
template <class E>
class ValuablesContainer {
 public:
  ValuablesContainer() {
    int32_t largest = 0;
    for (const EnumInfo::Member& member : EnumOf<E>().Members()) largest = std::max(largest, member.value);
    _values.resize(static_cast<size_t>(largest) + 1);
    _counts.resize(_values.size());
  }

  int Count() const { return static_cast<int>(_values.size()); }
  int GetValueByType(E type) const { return _values.at(static_cast<size_t>(type)); }
  int GetCountByType(E type) const { return _counts.at(static_cast<size_t>(type)); }
  void SetValue(E type, int value) { SetValueAndCount(type, value, value); }
  void SetValueAndCount(E type, int value, int count) {
    _values.at(static_cast<size_t>(type)) = value;
    _counts.at(static_cast<size_t>(type)) = count;
  }
  void AddValueWithCost(E type, int cost, int deltaCount) {
    _values.at(static_cast<size_t>(type)) += cost;
    _counts.at(static_cast<size_t>(type)) += deltaCount;
  }
  int GetSum() const {  // wraps around
    return static_cast<int>(std::accumulate(_values.begin(), _values.end(), int64_t{0}));
  }
  void Reset() {
    std::ranges::fill(_values, 0);
    std::ranges::fill(_counts, 0);
  }

 private:
  std::vector<int> _values, _counts;
};

}  // namespace zr
