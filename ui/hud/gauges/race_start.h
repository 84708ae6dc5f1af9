#pragma once

#include <string>
#include <vector>

#include "platform/animation/tween.h"
#include "platform/scene/object.h"

namespace zr {

class Animator;
class CanvasGroup;
class Label;

// Starts the animation that counts the last three seconds down.
class HudCountdown : public Component {
 public:
  static constexpr int countDownStart = 3;  // seconds

  std::vector<Ref<SceneObject>> targets;  // hidden at 0
  Ref<Animator> animator;                 // disabled until then

  void OnCreated() override;  // the second in which it is shown is announced in the same frame

  static void Describe(FieldTable& table);

 private:
  void OnCountdownChanged(int seconds);
};

// Before a multiplayer race: tells how long the others are waited for, and lets the player cut the wait short.
class UISkipStartTimerMP : public Component {
 public:
  std::string waitFormatText, skipFormatText;  // {0} seconds
  Ref<Label> text;

  void OnCreated() override { Object().SetActive(IsWanted()); }
  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  static bool IsWanted();

  float _waited = 0;  // seconds, for the server's word after it was told that this player is ready
};

// A text that begins to blink once a wait has become long.
class WaitingMessage : public Component {
 public:
  float delayBeforeShowing = 1, blinkInterval = 0.5f;  // seconds
  Ref<CanvasGroup> label;
  Ref<Label> text;

  void Show(std::string message);
  void Hide() { Object().SetActive(false); }
  void OnDisabled() override { _blinkTweener.Kill(); }

  static void Describe(FieldTable& table);

 private:
  Routine Blink();

  Tween _blinkTweener;
};

// The same with a fixed text, whenever it is shown.
class WaitingForServerMessage : public WaitingMessage {
 public:
  std::string message;

  void OnEnabled() override;
  static void Describe(FieldTable& table);
};

}  // namespace zr
