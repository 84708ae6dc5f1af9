#pragma once

#include <memory>
#include <vector>

#include "race/gameplay/obstacles/destructible_obstacle.h"
#include "race/track/spline_curve.h"
#include "race/traffic/scripted/pooled_vehicle.h"

namespace zr {

// One taxi of the taxi trap. It follows one of its stream's curves, and now and then swings over to another with its
// indicators blinking. The trap moves it, and returns it to the pool once it is hidden.
class TaxiCar : public PooledVehicle, public IOnBrokenObstacleListener, public IOnDestructListener {
 public:
  enum class Turn { Left, Right };
  using Curves = std::vector<std::shared_ptr<const SplineCurve>>;

  // --- settings ---
  float timeToChangeCurve = 8, timeTurnSignal = 0.5f;  // seconds
  int countTurnSignals = 4;                            // switchings for one change
  float speed = 20;               // metres per second; negative drives from the curve's end to its start
  float steepnessRotate = 0.75f;  // how far it looks at its point on the curve, rather than along the curve
  Ref<SceneObject> leftFrontSignal, rightFrontSignal, leftBackSignal, rightBackSignal;

  Ref<CarController> author;  // has set the trap off

  void RunDrive(Curves curves);
  void UpdateMove(float seconds);
  bool IsComplete() const { return _distancePassed < 0 || _distancePassed > _currentCurve->Length(); }
  static void CreateFlare(Ref<SceneObject> flare, SceneObject& holder);

  void Activate() override;
  void Deactivate() override;
  void OnBroken(DestructibleObstacle&, CarController&) override { _isBroken = true; }
  void OnDestruct(Collidable&, DestructReason, Ref<DamageDealer>) override { Deactivate(); }
  static void Describe(FieldTable& table);

 private:
  Routine ChangeCurves();
  Routine Blink(Turn turn);
  void ShowSignals(bool left, bool right) const;

  Curves _curves;
  std::shared_ptr<const SplineCurve> _currentCurve;
  Routine _blinking;
  float _distancePassed = 0;  // metres along the current curve
  bool _isBroken = false;
};

}  // namespace zr
