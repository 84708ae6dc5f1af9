#pragma once

#include "foundation/upward.h"
#include "platform/scene/object.h"

namespace zr {

// The boss of a boss trial.
class BossEncounter {
 public:
  class Absent;
  virtual ~BossEncounter() = default;

  virtual int GetCurrentHits() const = 0;
  virtual Ref<SceneObject> BossCar() const = 0;  // none outside a boss trial
};

class BossEncounter::Absent : public BossEncounter {
  int GetCurrentHits() const override { return 0; }
  Ref<SceneObject> BossCar() const override { return {}; }
};

}  // namespace zr
