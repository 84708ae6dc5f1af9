#ifndef ZR_PLATFORM_LIFE_H
#define ZR_PLATFORM_LIFE_H

#include <cstdint>
#include <stdexcept>
#include <string_view>
#include <type_traits>

namespace zr {

// Identifies one object for its lifetime: a slot and a generation. An id is never reused.
struct LifeId {
  uint32_t slot = 0;
  uint32_t generation = 0;

  static constexpr LifeId Forever() { return {0, 1}; }
  bool operator==(const LifeId&) const = default;
};

namespace detail {

// The current generation of each slot. Slot 0 is reserved for what never dies. Main thread only.
extern constinit uint32_t* lives;

}  // namespace detail

inline bool IsAlive(LifeId life) { return detail::lives[life.slot] == life.generation; }

// The base of everything that others hold a Ref to, or that owns subscriptions and late callbacks. From the moment it
// dies, every Ref to it is null. A scene object dies when it is destroyed, before its memory is freed.
class Living {
 public:
  Living();
  Living(const Living&) : Living() {}
  Living& operator=(const Living&) { return *this; }
  virtual ~Living() { EndLife(); }

  LifeId Life() const { return _life; }

 protected:
  void EndLife();

 private:
  LifeId _life;
};

inline LifeId LifeOf(const Living* object) { return object ? object->Life() : LifeId{}; }

// Thrown when a null Ref is dereferenced. It ends the hook or routine step in which that happens.
class NoneError : public std::logic_error {
 public:
  explicit NoneError(std::string_view type);
};

namespace detail {
[[noreturn]] void ThrowNone(std::string_view signature);
}

// A weak reference that becomes null when its object dies. It is cheap to copy and keeps nothing alive. Use it for
// fields, results and arguments wherever an object may be missing, and T& where it is there for certain.
template <class T>
class Ref {
 public:
  Ref() = default;
  Ref(std::nullptr_t) {}
  Ref(T* object) : _object(object), _life(LifeOf(object)) {}
  Ref(T& object) : Ref(&object) {}
  // For interfaces, which don't derive from Living.
  Ref(T* object, LifeId life) : _object(object), _life(life) {}
  template <class U>
  requires(!std::is_same_v<T, U> && std::is_convertible_v<U*, T*>) Ref(const Ref<U>& other)
      : _object(other.Get()), _life(other.Life()) {}

  T* Get() const { return IsAlive(_life) ? _object : nullptr; }
  explicit operator bool() const { return IsAlive(_life); }
  T* operator->() const { return &**this; }
  T& operator*() const {
    if (!IsAlive(_life)) detail::ThrowNone(__PRETTY_FUNCTION__);
    return *_object;
  }
  LifeId Life() const { return _life; }

  // All null references are equal to each other and to nullptr.
  bool operator==(const Ref& other) const { return Get() == other.Get(); }
  bool operator==(std::nullptr_t) const { return !*this; }

 private:
  T* _object = nullptr;
  LifeId _life;
};

}  // namespace zr

#endif  // ZR_PLATFORM_LIFE_H
