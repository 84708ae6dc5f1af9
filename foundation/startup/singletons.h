#pragma once

#include <string_view>

#include "platform/core/notification.h"
#include "platform/scene/object.h"

namespace zr {

// Set up in two passes by the start-up host of a scene: first Init on every new singleton, in which it registers
// itself, then LateInit on every one, which may use the others.
class IInitializable {
 public:
  virtual ~IInitializable() = default;
  virtual void Init() = 0;
  virtual void LateInit() = 0;
};

namespace detail {
void LogMissingInstance(std::string_view type);
void LogSecondInstance(std::string_view type);
}  // namespace detail

// The base of components with one registered instance: `class Garage : public SingletonDestructible<Garage>`.
template <class T>
class SingletonBehaviour : public Component {
 public:
  static Ref<T> Instance() { return _instance; }

  void OnDestroyed() override {
    if (_instance.Life() == LifeId{}) detail::LogMissingInstance(TypeOf<T>().name);
    if (_instance.Life() == Life()) _instance = {};  // a second copy leaves the registered one alone
  }

 protected:
  static inline Ref<T> _instance;
};

// Lives with one scene. The first to be initialised stays registered.
template <class T>
class SingletonDestructible : public SingletonBehaviour<T>, public IInitializable {
 public:
  Notification<Component&> onDestroy;

  void Init() override {
    if (!this->_instance) this->_instance = static_cast<T*>(this);
  }
  void LateInit() override {}
  virtual void OnBeforeDestroy() {}

  void OnDestroyed() override {
    OnBeforeDestroy();
    SingletonBehaviour<T>::OnDestroyed();
    onDestroy.SafetyInvoke(*this);
  }
};

// Lives as long as the process: registering makes its object survive scene loads.
template <class T>
class SingletonDontdestroy : public SingletonBehaviour<T>, public IInitializable {
 public:
  Notification<Component&> onDestroy;

  void Init() override {
    if (this->_instance) return;
    this->_instance = static_cast<T*>(this);
    this->Object().SurviveSceneLoads();
  }
  void LateInit() override {}

  void OnDestroyed() override {
    SingletonBehaviour<T>::OnDestroyed();
    onDestroy.SafetyInvoke(*this);
  }
};

// Registered while it is enabled, without any initialisation. The last one enabled wins.
template <class T>
class SingletonWhileEnabled : public Component {
 public:
  static Ref<T> Instance() { return _instance; }

  void OnEnabled() override {
    if (_instance) detail::LogSecondInstance(TypeOf<T>().name);
    _instance = static_cast<T*>(this);
  }
  void OnDisabled() override {
    if (_instance.Life() == LifeId{}) detail::LogMissingInstance(TypeOf<T>().name);
    if (_instance.Life() == Life()) _instance = {};
  }

 private:
  static inline Ref<T> _instance;
};

}  // namespace zr
