#ifndef ZR_PLATFORM_LIFE_H
#define ZR_PLATFORM_LIFE_H

#include <cstdint>
#include <stdexcept>
#include <string_view>
#include <type_traits>

namespace zr {

// Names the life of one object. Never used again for another one.
struct LifeId {
  uint32_t slot = 0;
  uint32_t generation = 0;

  static constexpr LifeId Forever() { return {0, 1}; }
  bool operator==(const LifeId&) const = default;
};

namespace detail {

// Generation now alive in each slot. Slot 0 belongs to what never dies. Main thread only.
extern constinit uint32_t* lives;

}  // namespace detail

inline bool IsAlive(LifeId life) { return detail::lives[life.slot] == life.generation; }

// Base of everything that others hold a Ref to, or that owns subscriptions and late callbacks: from the moment in
// which it dies, every holder reads it as none. Scene objects die when they are destroyed, before their memory goes.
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

// Thrown when none is used as if it were an object. Ends the hook or routine step in which it happens.
class NoneError : public std::logic_error {
 public:
  explicit NoneError(std::string_view type);
};

namespace detail {
[[noreturn]] void ThrowNone(std::string_view signature);
}

// A reference that reads as none once its object has died. Plain to copy; holds nothing alive.
// Use it for fields, results and arguments wherever an object may be missing, and T& where it is there for certain.
template <class T>
class Ref {
 public:
  Ref() = default;
  Ref(std::nullptr_t) {}
  Ref(T* object) : _object(object), _life(LifeOf(object)) {}
  Ref(T& object) : Ref(&object) {}
  Ref(T* object, LifeId life)
      : _object(object), _life(life) {}  // for interfaces, which carry no life themselves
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

  // All gone references are equal to each other and to nullptr.
  bool operator==(const Ref& other) const { return Get() == other.Get(); }
  bool operator==(std::nullptr_t) const { return !*this; }

 private:
  T* _object = nullptr;
  LifeId _life;
};

}  // namespace zr

#endif  // ZR_PLATFORM_LIFE_H
