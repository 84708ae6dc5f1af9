#pragma once

namespace zr {

namespace detail {
template <class T>
inline T* worldState = nullptr;
void AtWorldEnd(void (*end)());
void EndWorldStates();  // called by the world, after its objects are gone
}  // namespace detail

// The home of state that belongs to the running program and to no object, in place of a mutable static variable. The
// one T is default-constructed on first use and destroyed with the World, so the next world (the next test) starts
// clean. Main thread only.
//
//   struct Selection { int chapter = 0; };
//   WorldState<Selection>().chapter = 2;
//
// A static Ref, or a static Notification whose listeners have owners, needs no such home: both empty themselves.
template <class T>
T& WorldState() {
  if (!detail::worldState<T>) [[unlikely]] {
    detail::worldState<T> = new T();
    detail::AtWorldEnd([] {
      delete detail::worldState<T>;
      detail::worldState<T> = nullptr;
    });
  }
  return *detail::worldState<T>;
}

}  // namespace zr
