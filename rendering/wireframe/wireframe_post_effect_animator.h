#pragma once

#include "platform/maths/curve.h"
#include "platform/scene/object.h"

namespace zr {

class PostProcessor;
class WireframePostEffect;

// Dissolves the wireframe look at the start of a race, and fades the lens flares in meanwhile.
class WireframePostEffectAnimator : public Component {
 public:
  Ref<WireframePostEffect> target;
  Ref<PostProcessor> postProcessor;  // may be none
  float countdownDelay = -1;         // seconds
  float timeScale = 1;               // leads from seconds to the time of the curves
  Curve fadeOut, flaresFadeIn;
  float transitionScale = 50;     // multiplies `fadeOut`
  float relativeTurnOffTime = 1;  // in the time of the curves

  void StartEffect() { StartEffect(countdownDelay); }
  void StartEffect(float delay);
  void StopEffect();

  void OnEnabled() override;
  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  double _startTime = 0;  // scaled seconds since the start
  bool _isStarted = false;
};

}  // namespace zr
