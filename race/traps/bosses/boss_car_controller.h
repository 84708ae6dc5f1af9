#pragma once

#include <utility>
#include <vector>

#include "platform/core/notification.h"
#include "platform/maths/curve.h"
#include "platform/scene/object.h"
#include "race/gameplay/damage/damage_types.h"

namespace zr {

class Collidable;
class DamageDealer;
class Participant;

// Makes the car on its object the boss of a BossTrapController. It remembers which racer has dealt how much damage, and
// hands out race statistics when they have destroyed it.
class BossCarController : public Component {
 public:
  Notification<> onBossArrived, onBossEscaped, onBossDestructed;

  // The curve gives the score for a racer's damage, in percent of the boss's hit points.
  void Setup(int scoreForLastAttacker, int scoreForMaxAttacker, const Curve& scoreVsDamagePercents);
  void OnGetDamage(float damage, Ref<DamageDealer> dealer, DamageType type);
  void OnStartDestruct(Collidable& sender, DestructReason reason, Ref<DamageDealer> dealer,
                       const Contact* contact);
  void GrantRewards() const;
  void Escape();

  void OnCreated() override;

 private:
  // By racer, because a pooled car may pass to another one before the boss falls.
  struct Attacker {
    Ref<Participant> racer;
    float damage = 0;  // hit points
  };

  Curve _scoreVsDamagePercents;
  int _scoreForLastAttacker = 0, _scoreForMaxAttacker = 0;

  std::vector<Attacker> _attackers;  // in the order of their first hits
  Ref<Participant> _lastAttacker;
  float _hitPointsLeft = 0;  // after the last hit that it survived
  bool _isEscaped = false;
};

}  // namespace zr
