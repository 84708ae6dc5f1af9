/*
 * Fades the picture to and from black by moving one factor in the post-processor's context. That
 * factor, the wanted value and the time are shared by all ScreenFade components, so FadeTo
 * disables every one of them before it enables its own. The enabled one then moves the factor in
 * OnFrame and disables itself at the end.
 */
#include "rendering/screen_effects/screen_fade.h"

#include "platform/core/time.h"
#include "platform/core/world_state.h"
#include "rendering/post/post_processor.h"

namespace zr {

template struct Registered<ScreenFade>;

namespace {

struct ScreenFades {
  // Plain pointers: each component enters itself when created and must take itself out when
  // destroyed.
  std::vector<ScreenFade*> allEffects;
  float desiredValue = 0;
  float timeToFade = 0;  // seconds
};

}  // namespace

float ScreenFade::FadeValue() {
  return PostProcessor::Instance() ? PostProcessor::Instance()->Context().fadeBlackFactor : 0;
}

void ScreenFade::SetFadeValue(float value) {
  if (PostProcessor::Instance()) PostProcessor::Instance()->Context().fadeBlackFactor = Clamp01(value);
}

void ScreenFade::DisableAllEffects() {
  for (ScreenFade* fade : WorldState<ScreenFades>().allEffects) fade->SetEnabled(false);
}

void ScreenFade::DeactivateAllEffects() {
  DisableAllEffects();
  SetFadeValue(0);
}

void ScreenFade::FadeIn() { FadeTo(1, fadeInTime); }
void ScreenFade::FadeOut() { FadeTo(0, fadeOutTime); }

void ScreenFade::FadeTo(float value, float seconds) {
  DisableAllEffects();
  // No starting value is stored, so a new fade goes on from wherever the last one left the
  // picture.
  WorldState<ScreenFades>().desiredValue = value;
  WorldState<ScreenFades>().timeToFade = seconds;
  SetEnabled(true);
}

void ScreenFade::OnCreated() {
  WorldState<ScreenFades>().allEffects.push_back(this);
  // The picture is black from creation on, so that nothing shows before OnStarted begins the fade.
  if (fadeOutOnStart)
    SetFadeValue(1);
  else
    SetEnabled(false);
}

void ScreenFade::OnStarted() {
  if (fadeOutOnStart) FadeOut();
}

// The gap shrinks by the factor e in every third of the fade's time, and so is closed to a twentieth at its end.
void ScreenFade::OnFrame() {
  constexpr float closedGap = 0.05f;
  // Without a post-processor the fade stays enabled and waits.
  if (!PostProcessor::Instance()) return;
  const ScreenFades& fades = WorldState<ScreenFades>();
  // A time of zero or less ends the fade at once, which also keeps it out of the division below.
  const bool hasEnded = std::fabs(fades.desiredValue - FadeValue()) < closedGap || fades.timeToFade <= 0;
  // With 1.5 seconds to fade and a frame of 0.05, the weight is 0.1, so a tenth of the remaining
  // gap closes.
  SetFadeValue(hasEnded ? fades.desiredValue
                        : Lerp(FadeValue(), fades.desiredValue, Time::Delta() * 3 / fades.timeToFade));
  if (hasEnded) SetEnabled(false);
}

void ScreenFade::OnDestroyed() { std::erase(WorldState<ScreenFades>().allEffects, this); }

void ScreenFade::Describe(FieldTable& table) {
  table.Field("fadeInTime", &ScreenFade::fadeInTime).Field("fadeOutTime", &ScreenFade::fadeOutTime);
  table.Field("fadeOutOnStart", &ScreenFade::fadeOutOnStart);
}

}  // namespace zr
