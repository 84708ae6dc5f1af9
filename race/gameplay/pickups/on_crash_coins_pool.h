#pragma once

#include <deque>
#include <vector>

#include "foundation/startup/singletons.h"

namespace zr {

// The stock of crash coins. It grows when more are asked for than it has.
class OnCrashCoinsPool : public SingletonDestructible<OnCrashCoinsPool> {
 public:
  Ref<SceneObject> prefab;
  int count = 0;  // made in advance

  SceneObject& GetCoin();               // switched on
  void ReleaseCoin(SceneObject& coin);  // nothing for one that isn't handed out

  void Init() override;
  static void Describe(FieldTable& table);

 private:
  SceneObject& CreateNewCoin();

  std::vector<Ref<SceneObject>> _activeCollection;
  std::deque<Ref<SceneObject>> _inactiveCollection;
};

}  // namespace zr
