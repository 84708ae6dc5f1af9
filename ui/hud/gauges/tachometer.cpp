/*
 * Drives the launch gauge: its needle and lights follow the player's revolutions, and the launch
 * plays an animation for the zone that was hit. Enabling it subscribes to both events and lays out
 * the dial from the car's zone limits. OnFrame is the fallback that hides the gauge when the game
 * has started without such an animation.
 */
#include "ui/hud/gauges/tachometer.h"

#include "foundation/objects/object_extensions.h"
#include "foundation/settings/race_settings.h"
#include "foundation/upward/tutorial_state.h"
#include "platform/animation/animator.h"
#include "platform/canvas/graphic.h"
#include "platform/canvas/sprites/sprite.h"
#include "platform/core/time.h"
#include "race/car/controller/car_controller.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/participants/player_context.h"

namespace zr {

template struct Registered<HUDTachometer>;

void HUDTachometer::SetActive(bool active) {
  if (!active) return;
  Object().SetActive(true);
  animator->Play("Tachometr_TurnON");
}

void HUDTachometer::OnEnabled() {
  CarStartupRpmManager::onPlayerRpmChanged.Add(this, &HUDTachometer::OnPlayerRpmChanged);
  CarStartupRpmManager::onPlayerLaunched.Add(this, &HUDTachometer::OnPlayerLaunched);
  // The zones come first, because the call below compares the revolutions with the levels and the
  // perfect limit set there. The player's car must exist by now.
  SetupZones();
  OnPlayerRpmChanged(0);
}

void HUDTachometer::OnDisabled() {
  CarStartupRpmManager::onPlayerRpmChanged.Remove(this, &HUDTachometer::OnPlayerRpmChanged);
  CarStartupRpmManager::onPlayerLaunched.Remove(this, &HUDTachometer::OnPlayerLaunched);
}

void HUDTachometer::SetupZones() {
  const MinigameCarLaunchData& zones = PlayerContext::Car()->LaunchGameStartupManager().MinigameData();
  const float bad = zones.zoneLimitBad, good = zones.zoneLimitGood;
  _perfectLimit = zones.zoneLimitPerfect;
  // Dash i stands at i / count. With 8 dashes and limits of 0.25, 0.5 and 0.75, dashes 2 and 3 are
  // good, 4 and 5 perfect and 7 over; 0, 1 and 6, which lies right on the perfect limit, are left
  // as they are.
  for (size_t i = 0; i < glowDashes.size(); ++i) {
    const float at = float(i) / float(glowDashes.size());
    if (at < bad || at == _perfectLimit) continue;
    glowDashes[i]->Object().SetActive(true);
    glowDashes[i]->color = at < good            ? goodRangeColor
                           : at < _perfectLimit ? perfectRangeColor
                                                : overRangeColor;
  }
  // The last two dots share a level and light up together; at() throws if there are fewer than
  // four.
  for (size_t i = 0; const float level : {bad, Lerp(bad, good, 0.5f), good, good})
    glowDots.at(i++).level = level;
}

void HUDTachometer::OnPlayerRpmChanged(float revolutions) {
  // Revolutions run from 0 to 1: with a deviation of 90, 0 gives 90 degrees, 0.5 points straight
  // up and 0.75 gives -45.
  arrow->SetLocalRotation(Quat::Euler(0, 0, LerpUnclamped(maxDeviation, -maxDeviation, revolutions)));
  for (const GlowDot& dot : glowDots) SetActiveSafe(dot.dotImage, dot.level < revolutions);
  glowDots[3].dotImage->sprite = revolutions > _perfectLimit ? lightBad : lightGood;
}

void HUDTachometer::OnPlayerLaunched(LaunchZone zone) {
  // Leaving here keeps _isHidingAnimationStarted false, so OnFrame can still hide the gauge later.
  if (Tutorial().IsStepComplete(TutorialStepName::Step1LaunchFirstRace) &&
      Tutorial().IsTutorialEnabledAndStepNotComplete(TutorialStepName::Step1Intro3))
    return;
  switch (zone) {
    case LaunchZone::Bad: return PlayRaceStartAnimation("Tachometr_Early");
    case LaunchZone::Good: return PlayRaceStartAnimation("Tachometr_Good");
    case LaunchZone::PerfectFall:
    case LaunchZone::PerfectRise: return PlayRaceStartAnimation("Tachometr_Perfect");
    case LaunchZone::Overrev: return PlayRaceStartAnimation("Tachometr_Over");
    default: return PlayRaceStartAnimation("Tachometr_OFF");
  }
}

void HUDTachometer::PlayRaceStartAnimation(std::string_view state) {
  // Keeps OnFrame from playing the hiding animation over a verdict. Nothing sets it back, so the
  // fallback runs at most once for each component.
  _isHidingAnimationStarted = true;
  animator->Play(state);
}

void HUDTachometer::OnFrame() {
  constexpr double checkPeriod = 1;  // seconds
  // The start is polled about once a second, so the fallback can come that much later than the
  // start itself.
  if (Time::Now() <= _gameStartedLastCheckTime + checkPeriod) return;
  if (RaceEndController::IsGameStarted() && !_isHidingAnimationStarted)
    PlayRaceStartAnimation("Tachometr_OFF");
  _gameStartedLastCheckTime = Time::Now();
}

void HUDTachometer::GlowDot::Describe(FieldTable& table) {
  table.Field("dotImage", &GlowDot::dotImage);
  table.Field("level", &GlowDot::level);
}

void HUDTachometer::Describe(FieldTable& table) {
  table.Field("arrow", &HUDTachometer::arrow);
  table.Field("maxDeviation", &HUDTachometer::maxDeviation);
  table.Field("animator", &HUDTachometer::animator);
  table.Field("goodRangeColor", &HUDTachometer::goodRangeColor);
  table.Field("perfectRangeColor", &HUDTachometer::perfectRangeColor);
  table.Field("overRangeColor", &HUDTachometer::overRangeColor);
  table.Field("glowDashes", &HUDTachometer::glowDashes);
  table.Field("glowDots", &HUDTachometer::glowDots);
  table.Field("lightGood", &HUDTachometer::lightGood);
  table.Field("lightBad", &HUDTachometer::lightBad);
}

}  // namespace zr
