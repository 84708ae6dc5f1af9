#pragma once

#include <vector>

#include "foundation/upward/tutorial_state.h"
#include "platform/core/notification.h"
#include "platform/maths/curve.h"
#include "platform/scene/object.h"

// The small components that scenes and layouts of the scripted tutorial carry.

namespace zr {

class Label;

// Tells a step that the control which it waits for has appeared.
class TutorialElementNotification : public Component {
 public:
  static inline Notification<TutorialStepName> onElementEnable;
  TutorialStepName stepName = TutorialStepName::None;

  void OnEnabled() override;
  static void Describe(FieldTable& table) { table.Field("stepName", &TutorialElementNotification::stepName); }
};

// Switches on everything below its object, but only for a player who is in the tutorial.
class TutorialContentActivator : public Component {
 public:
  void OnCreated() override;
};

class TutorialObjectActivator : public Component {
 public:
  std::vector<Ref<SceneObject>> targets;

  void OnCreated() override;
  static void Describe(FieldTable& table) { table.Field("targets", &TutorialObjectActivator::targets); }
};

// Hides the plate above a car that is alone on the track.
class TutorialHudActivator : public Component {
 public:
  void OnFrame() override;
};

// Gives the player's car another curve of speed over time, as soon as there is one.
class TutorialOverridePlayerVelocity : public Component {
 public:
  Curve velocityCurve;

  void OnFrame() override;
  static void Describe(FieldTable& table) {
    table.Field("velocityCurve", &TutorialOverridePlayerVelocity::velocityCurve);
  }

 private:
  bool _isInitialized = false;
};

// The scripted tutorial can't be skipped, so this hides its button.
class TutorialSkipButton : public Component {
 public:
  void OnCreated() override { Object().SetActive(false); }
};

// Puts the player's name in place of "<playername>".
class LabelSetPlayerName : public Component {
 public:
  Ref<Label> label;

  void OnEnabled() override;
  static void Describe(FieldTable& table);
};

// Keeps its object the last of its siblings, so that it is drawn above them.
class TutorialUIChildOrder : public Component {
 public:
  void OnEnabled() override { OnLateFrame(); }
  void OnLateFrame() override;
};

// Lets Enter and the space bar stand in for a tap on the tutorial's highlight while its object is shown.
class TutorialKeyTap : public Component {
 public:
  void OnFrame() override;
};

}  // namespace zr
