#ifndef ZR_PLATFORM_NOTIFICATION_H
#define ZR_PLATFORM_NOTIFICATION_H

#include <array>
#include <cstddef>
#include <cstdint>
#include <cstring>
#include <functional>
#include <memory>
#include <type_traits>
#include <vector>

#include "platform/core/life.h"

namespace zr {

// A multicast callback that others add themselves to and remove themselves from.
//
//   Notification<int> onLapFinished;
//   race.onLapFinished.Add(this, &Hud::ShowLap);      // ends by itself when this dies
//   race.onLapFinished.Remove(this, &Hud::ShowLap);   // harmless when it was not added
//   race.onLapFinished.SafetyInvoke(3);
//
// Listeners run in the order in which they were added, over the list as it stood when the raise began. A listener
// whose owner has died meanwhile is skipped. Nothing is caught: an error reaches the raiser, and the listeners after
// it are not called in that raise. Raising allocates nothing and costs one test when nobody listens.
// A notification belongs to the thread that owns it.
template <class... Arguments>
class Notification {
 public:
  using Listener = std::function<void(Arguments...)>;

  // Identifies a listener that was added as a function, so that it can be removed.
  using Token = uint64_t;

  template <class Owner, class Method>
  requires std::is_member_function_pointer_v<Method>
  void Add(Owner* owner, Method method) {
    Append({LifeOf(owner), 0, Key(owner, method),
            [owner, method](Arguments... arguments) { (owner->*method)(arguments...); }});
  }

  template <class Owner, class Method>
  requires std::is_member_function_pointer_v<Method>
  void Remove(Owner* owner, Method method) {
    RemoveIf([key = Key(owner, method)](const Entry& entry) { return entry.key == key; });
  }

  // The function is skipped once `owner` has died.
  template <class Owner>
  Token Add(const Owner* owner, Listener listener) {
    Append({LifeOf(owner), ++_lastToken, {}, std::move(listener)});
    return _lastToken;
  }

  // For listeners that live as long as the process.
  Token AddForever(Listener listener) {
    Append({LifeId::Forever(), ++_lastToken, {}, std::move(listener)});
    return _lastToken;
  }

  void Remove(Token token) {
    RemoveIf([token](const Entry& entry) { return entry.token == token && token != 0; });
  }

  void RemoveAll() { _entries = nullptr; }

  bool IsEmpty() const { return !_entries; }

  void SafetyInvoke(Arguments... arguments) const {
    if (!_entries) return;
    const std::shared_ptr<const std::vector<Entry>> entries = _entries;
    for (const Entry& entry : *entries)
      if (IsAlive(entry.owner)) entry.listener(arguments...);
  }

 private:
  // Identifies an object and one of its methods, so that Remove can find the listener that Add made.
  struct MethodKey {
    const void* owner = nullptr;
    std::array<std::byte, 16> method = {};
    bool operator==(const MethodKey&) const = default;
  };

  struct Entry {
    LifeId owner;
    Token token = 0;
    MethodKey key;
    Listener listener;
  };

  template <class Owner, class Method>
  static MethodKey Key(const Owner* owner, Method method) {
    static_assert(sizeof(method) <= sizeof(MethodKey::method));
    MethodKey key;
    key.owner = owner;
    std::memcpy(key.method.data(), &method, sizeof method);
    return key;
  }

  // Copy on write: the list is copied while a raise iterates over it, and changed in place otherwise.
  std::vector<Entry>& Writable() {
    if (!_entries)
      _entries = std::make_shared<std::vector<Entry>>();
    else if (_entries.use_count() > 1)
      _entries = std::make_shared<std::vector<Entry>>(*_entries);
    return *_entries;
  }

  void Append(Entry entry) {
    std::vector<Entry>& entries = Writable();
    std::erase_if(entries, [](const Entry& old) { return !IsAlive(old.owner); });
    entries.push_back(std::move(entry));
  }

  template <class Test>
  void RemoveIf(Test test) {
    if (!_entries) return;
    std::vector<Entry>& entries = Writable();
    // One removal takes back one addition, the last one.
    for (size_t i = entries.size(); i-- > 0;) {
      if (!test(entries[i])) continue;
      entries.erase(entries.begin() + static_cast<std::ptrdiff_t>(i));
      break;
    }
    if (entries.empty()) _entries = nullptr;
  }

  std::shared_ptr<std::vector<Entry>> _entries;
  Token _lastToken = 0;
};

}  // namespace zr

#endif  // ZR_PLATFORM_NOTIFICATION_H
