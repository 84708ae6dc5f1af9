#pragma once

#include <vector>

#include "foundation/startup/singletons.h"
#include "platform/maths/curve.h"
#include "schema/enumerations/common.h"

namespace zr {

class CarController;
class CarSpawnPoint;

// Counts how often racers ram the car on its object. Nothing else can hurt that car, and the last hit destroys it.
class BossNYCHitCounter : public Component {
 public:
  float hitCooldown = 1;  // seconds after a counted hit in which no other one counts

  Notification<> onHealthHalf, onHealthOver;  // they lose their listeners when it is disabled

  int MaxHits() const { return _hitsInitial; }
  int HitsLeft() const { return _hitsLeft; }
  double LastTouchTime() const { return _lastTouchTime; }  // step time; also of touches that didn't count
  void SetHitCount(int hits) { _hitsInitial = _hitsLeft = hits; }

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnContactBegin(const Contact& contact) override;

 private:
  Ref<CarController> _car;
  int _hitsInitial = 0, _hitsLeft = 0;
  double _lastHitTime = 0, _lastTouchTime = 0;  // step time
};

// The encounter of a boss trial, in which the player has to ram a heavy car as often as the race's goal says. It switches
// itself off in any other race, and in every race on a race server, which has no way to announce its boss to the clients.
class BossNYCController : public SingletonWhileEnabled<BossNYCController> {
 public:
  enum class BehaviourPhase { None, Guard, Attack };  // Attack from half the hits on

  // --- settings ---
  schema::CarBaseId bossCar = schema::CarBaseId::BossCarNY;
  std::vector<Ref<CarSpawnPoint>> spawnPoints;  // the one nearest to the grid is taken
  Ref<SceneObject> escort;                      // rides on the boss and carries its minions; may be none
  Ref<SceneObject> healthBar;                   // its width shrinks with the hits; may be none
  // The boss keeps within the player's reach: m/s by which it is faster than the player, by the metres of its lead.
  bool useClampSpeedDeltaOverDistance = true;
  Curve clampSpeedDeltaOverDistance = Curve::Lines({{-40, 15}, {0, 10}, {15, 0}, {40, -15}, {120, -40}});

  Ref<CarController> Car() const { return _car; }
  BehaviourPhase Phase() const { return _phase; }
  int GetCurrentHits() const;
  float Lead() const { return _lead; }  // metres of road by which the boss is ahead of the player

  void Spawn(CarSpawnPoint& point);
  void OnRaceConuntdownChanged(int count);
  void OnHealthHalf();
  void OnHealthOver();

  void OnStarted() override;
  void OnStep() override;
  static void Describe(FieldTable& table);

 private:
  float SpeedToFollow(const CarController& player) const;  // m/s
  bool IsRightBehind(const CarController& player) const;

  Ref<CarController> _car;
  BehaviourPhase _phase = BehaviourPhase::None;
  bool _enablePlayerFollow = false;
  float _lead = 0;
};

}  // namespace zr
