#pragma once

#include "foundation/scenes/race_role.h"
#include "foundation/startup/singletons.h"

namespace zr {

// The dedicated race server has nobody who listens.
inline bool IsSilentServer() { return RaceRole::Current().isServer && !RaceRole::Current().isClient; }

// A process-wide singleton that isn't initialised on the dedicated race server.
template <class T>
class SoundSingleton : public SingletonDontdestroy<T> {
 public:
  void Init() override {
    if (!IsSilentServer()) SingletonDontdestroy<T>::Init();
  }
  void OnDestroyed() override {
    if (IsTheInstance()) SingletonDontdestroy<T>::OnDestroyed();
  }

 protected:
  bool IsTheInstance() const { return this->Instance().Life() == this->Life(); }
};

}  // namespace zr
