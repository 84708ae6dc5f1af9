#include "rendering/wireframe/wireframe_post_effect_animator.h"

#include "platform/core/time.h"
#include "rendering/post/post_processor.h"
#include "rendering/wireframe/wireframe_post_effect.h"

namespace zr {

template struct Registered<WireframePostEffectAnimator>;

void WireframePostEffectAnimator::StartEffect(float delay) {
  _startTime = Time::Now() + delay;
  if (target) target->SetEnabled(true);
  _isStarted = true;
}

void WireframePostEffectAnimator::StopEffect() {
  if (target) target->SetEnabled(false);
}

// The post-processor comes back after each wreck, while the effect may be dissolving or show what a race mode wants.
void WireframePostEffectAnimator::OnEnabled() {
  if (target && target->IsEnabled()) return;
  _startTime = Time::Now() + countdownDelay;
  if (target) target->transition = 0;
}

void WireframePostEffectAnimator::OnFrame() {
  if (!_isStarted || !target || !target->IsEnabled()) return;
  const float time = static_cast<float>(Time::Now() - _startTime) * timeScale;
  target->transition = fadeOut.Evaluate(time) * transitionScale;
  if (postProcessor) postProcessor->SetFlareVisibilityFactor(flaresFadeIn.Evaluate(time));
  if (time <= relativeTurnOffTime) return;
  StopEffect();
  _isStarted = false;  // or it would switch off the effect that a race mode turns on later
}

void WireframePostEffectAnimator::Describe(FieldTable& table) {
  using A = WireframePostEffectAnimator;
  table.Field("target", &A::target).Field("postProcessor", &A::postProcessor);
  table.Field("countdownDelay", &A::countdownDelay).Field("timeScale", &A::timeScale);
  table.Field("fadeOut", &A::fadeOut).Field("flaresFadeIn", &A::flaresFadeIn);
  table.Field("transitionScale", &A::transitionScale).Field("relativeTurnOffTime", &A::relativeTurnOffTime);
}

}  // namespace zr
