#pragma once

#include "foundation/maths/filters.h"
#include "platform/particles/gradient.h"
#include "platform/scene/object.h"

namespace zr {

class CarController;
class ParticleSystem;
class TrailRenderer;

// Groups a car's trails, and hides them outside a race.
class CarTrailsController : public Component {
 public:
  void OnStarted() override;
};

// A ribbon and particles behind a car, in its team's colour. They fade out while the car is near the middle of the view.
class CarTrailController : public CarTrailsController {
 public:
  void Init(CarController& car);

  void OnCreated() override;
  void OnFrame() override;
  void OnDisabled() override { _car = {}; }
  static void Describe(FieldTable& table);

 private:
  void Apply(float alpha) const;

  Ref<ParticleSystem> _particles;  // these two are looked for on its own object when they aren't set
  Ref<TrailRenderer> _trail;
  bool _useTeamColors = false;
  Color _teamBlueColor, _teamOrangeColor;

  Ref<CarController> _car;
  ExpFilter _alphaFilt{1, 0.1f, 0.005f};
  Gradient _trailColorGradientInitial;  // as authored, for a pooled car may change its team
  Color _particleStartColorAuthored, _particleStartColorInitial;
};

}  // namespace zr
