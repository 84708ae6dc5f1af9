#pragma once

#include <exception>

#include "platform/core/log.h"
#include "platform/core/notification.h"

namespace zr {

// A notification for subscribers that know nothing of each other: each method of an object is subscribed at most once,
// and the error of one is logged and keeps none of the others from running. A subscription ends with its owner.
template <class T>
class FastSubscriptionEvent {
 public:
  template <class Owner>
  void Subscribe(Owner* owner, void (Owner::*method)(const T&)) {
    Unsubscribe(owner, method);
    Subscriber& subscriber = _subscribers.emplace_back(Subscriber{owner->Life(), {}});
    subscriber.call.Add(owner, method);
  }

  template <class Owner>
  void Unsubscribe(Owner* owner, void (Owner::*method)(const T&)) {
    for (Subscriber& subscriber : _subscribers) subscriber.call.Remove(owner, method);
    std::erase_if(_subscribers,
                  [](const Subscriber& old) { return old.call.IsEmpty() || !IsAlive(old.owner); });
  }

  void Invoke(const T& value) const {
    for (const Subscriber& subscriber : std::vector(_subscribers)) {
      try {
        subscriber.call.SafetyInvoke(value);
      } catch (const std::exception& error) {
        LogError("{0}", error.what());
      }
    }
  }

 private:
  struct Subscriber {
    LifeId owner;
    Notification<const T&> call;
  };
  std::vector<Subscriber> _subscribers;
};

}  // namespace zr
