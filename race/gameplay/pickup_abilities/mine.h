#pragma once

#include "race/gameplay/effects/pooled_effect.h"

namespace zr {

class Participant;

// Lies on the road as a trigger until a car sets it off. It destroys ambient traffic, and spares its owner, his team
// and ghosts.
class Mine : public PooledEffect {
 public:
  Ref<Participant> owner;
  int index = 0;  // unique within the race

  void OnTriggerEnter(Collider& other) override;

 private:
  bool Spares(const CarController& car) const;
};

}  // namespace zr
