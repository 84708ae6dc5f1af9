#pragma once

#include "foundation/maths/filters.h"
#include "platform/scene/object.h"

// In two race modes the wireframe look closes in on the player as time runs out. Each controller switches itself off in
// a race of another mode.
namespace zr {

class WireframePostEffect;

class WireframeRaceController : public Component {
 public:
  Ref<WireframePostEffect> wireframe;
  Curve wireframeByTimeLast;  // the effect's transition, over the seconds that are left
  int wireframeQueue = 3000;

  static void Describe(FieldTable& table);

 protected:
  void Show(float secondsLeft) const;
};

// For races in which gates pay seconds.
class WireframeGatesRaceController : public WireframeRaceController {
 public:
  static constexpr bool turnOffOnAndroid = true;

  void OnEnabled() override;
  void OnStarted() override;
  void OnFrame() override;

 private:
  LinearFilter _filter{100, 5};  // the seconds left, without the jump of each gate
};

// For the last-standing race, while the player is about to be knocked out.
class WireframeLastStandingRaceController : public WireframeRaceController {
 public:
  void OnStarted() override;
  void OnFrame() override;

 private:
  static constexpr float safeTime = 10;  // seconds that stand for no danger

  ExpFilter _timeLeftFilt{safeTime, 0.5f, 0.005f};
};

}  // namespace zr
