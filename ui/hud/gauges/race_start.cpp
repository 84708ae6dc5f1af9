/*
 * Runs what the HUD shows ahead of a race: the countdown animation, the multiplayer wait that can
 * be skipped, and blinking messages. HudCountdown reacts to an event that carries whole seconds,
 * while UISkipStartTimerMP polls the race, the server link and the input each frame.
 * WaitingMessage does its work in a Blink routine that Show restarts.
 */
#include "ui/hud/gauges/race_start.h"

#include <algorithm>

#include "foundation/localization/localization.h"
#include "foundation/objects/object_extensions.h"
#include "foundation/upward.h"
#include "platform/animation/animator.h"
#include "platform/canvas/canvas.h"
#include "platform/canvas/text/label.h"
#include "platform/core/format.h"
#include "platform/core/time.h"
#include "platform/input/input.h"
#include "race/net/u_network.h"
#include "race/session/flow/race_end_controller.h"
#include "race/upward/looks/race_cameras.h"
#include "race/upward/network/race_server_link.h"
#include "ui/hud/screen/hud_helpers.h"

namespace zr {

template struct Registered<HudCountdown>;
template struct Registered<UISkipStartTimerMP>;
template struct Registered<WaitingMessage>;
template struct Registered<WaitingForServerMessage>;

void HudCountdown::OnCreated() {
  RaceEndController::onCountdownChanged.Add(this, &HudCountdown::OnCountdownChanged);
}

void HudCountdown::OnCountdownChanged(int seconds) {
  if (IsTutorialIntro()) {
    // The tutorial intro has no use for the countdown, so this stops listening as well as hiding.
    RaceEndController::onCountdownChanged.Remove(this, &HudCountdown::OnCountdownChanged);
    return Object().SetActive(false);
  }
  // With calls of 5, 4, 3, 2, 1, 0, the animator is enabled at 3 and the targets are hidden at 0.
  // Using <= also starts it when the first call heard is 2. Without an animator, the targets are
  // still hidden.
  if (animator && !animator->IsEnabled() && seconds <= countDownStart) return animator->SetEnabled(true);
  if (seconds == 0) SetActiveSafe(targets, false);
}

bool UISkipStartTimerMP::IsWanted() {
  // When connected, only clients want it; otherwise the race's own mode decides.
  return UNetwork::IsConnected() ? !UNetwork::IsServer() : RaceEndController::IsMultiplayer();
}

void UISkipStartTimerMP::OnFrame() {
  if (!IsWanted()) return Object().SetActive(false);
  if (!RaceEndController::Instance()->IsRaceTimerStarted()) return;
  const float left = RaceEndController::CountdownTime();
  // The offer to skip ends once the countdown is down to fastStartTime.
  if (left <= RaceEndController::fastStartTime) return Object().SetActive(false);
  RaceServerLink& server = Upward<RaceServerLink>::Get();
  if (UNetwork::IsConnected() && !server.IsCanSkipStartTimer()) {
    // Whoever is alone with bots waits for nobody: he may start as soon as the server hears that he is ready.
    constexpr float usualAnswer = 1;  // seconds
    if (server.IsReadyToStart()) _waited += Time::Delta();
    // The text stays empty for the first second after this player is ready, so a quick answer
    // shows no message: 0.9 waited gives nothing, 1.1 gives the time left.
    text->text = _waited > usualAnswer ? Format(Localize(waitFormatText), ToInt(left)) : "";
    return;
  }
  text->text = Localize(skipFormatText);
  // Only a touch that begins in this frame counts, not a finger that is already resting on the
  // screen.
  const bool isPressed =
      Input::AnyKeyWentDown() || std::ranges::count(Input::Touches(), Touch::Phase::Began, &Touch::phase) > 0;
  // Once the countdown camera is on, the request is sent even without a press.
  if (!isPressed && Upward<RaceCameras>::Get().CurrentCameraType() != TypeCarCamera::CountDown) return;
  server.SendSkipStartTimer();
  // Hidden right after sending, so that later frames don't repeat the request.
  Object().SetActive(false);
}

void WaitingMessage::Show(std::string message) {
  Object().SetActive(true);
  text->text = std::move(message);
  // Ends a Blink that is still waiting, so that two never compete for the same label.
  StopAllRoutines();
  if (Object().IsActiveInHierarchy()) StartRoutine(Blink());  // a result screen may have hidden the whole HUD
}

Routine WaitingMessage::Blink() {
  // The tween runs apart from the routine, so stopping the routines doesn't end it and it is
  // killed here.
  _blinkTweener.Kill();
  label->alpha = 0;
  text->SetEnabled(false);
  co_await Seconds(delayBeforeShowing);
  text->SetEnabled(true);
  // With the default values, the text is hidden for 1 second and then blinks at an interval of
  // 0.5.
  _blinkTweener = BlinkAlpha(label.Get(), label->alpha, blinkInterval);
}

void WaitingForServerMessage::OnEnabled() { Show(Localize(message)); }

void HudCountdown::Describe(FieldTable& table) {
  table.Field("targets", &HudCountdown::targets);
  table.Field("animator", &HudCountdown::animator);
}

void UISkipStartTimerMP::Describe(FieldTable& table) {
  table.Field("waitFormatText", &UISkipStartTimerMP::waitFormatText);
  table.Field("skipFormatText", &UISkipStartTimerMP::skipFormatText);
  table.Field("text", &UISkipStartTimerMP::text);
}

void WaitingMessage::Describe(FieldTable& table) {
  table.Field("delayBeforeShowing", &WaitingMessage::delayBeforeShowing);
  table.Field("blinkInterval", &WaitingMessage::blinkInterval);
  table.Field("label", &WaitingMessage::label);
  table.Field("text", &WaitingMessage::text);
}

void WaitingForServerMessage::Describe(FieldTable& table) {
  // The inherited fields are described by the base first.
  WaitingMessage::Describe(table);
  table.Field("message", &WaitingForServerMessage::message);
}

}  // namespace zr
