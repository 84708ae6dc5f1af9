#pragma once

#include <string>

#include "platform/scene/object.h"

namespace zr {

class Collidable;

// Names the source of damage. Every object that can hurt has one; how much it hurts comes from its collision
// parameters, and is 0 without them.
class DamageDealer : public Component {
 public:
  // A car's set-up writes its driver's name here, for traffic and bosses what they are.
  std::string opponentName = "Unknown";

  SceneObject& Dealer() const { return Object(); }
  Ref<Collidable> GetCollidable() const;
  float Damage() const;
  float DamageSide() const;
  float DamageFront() const;
};

}  // namespace zr
