#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "foundation/upward/tutorial_state.h"
#include "platform/core/notification.h"
#include "platform/scene/object.h"

// Steps hold no references to their hints. A step broadcasts a switch-on or a return for its name, perhaps narrowed by
// an id, and every switch that is bound to the name reacts.

namespace zr {

class Button;
class Canvas;
class Raycaster;

using TutorialSwitchNotification = Notification<TutorialStepName, bool /*switchOn*/, std::string_view /*id*/>;

// Shows or hides an object, or switches its button, for a step. It has to stand on an object that is active.
class TutorialComponentActivator : public Component {
 public:
  static inline TutorialSwitchNotification onSwitch;
  // Activators without an id follow every switch-on of their step, but only the returns without an id.
  static void SwitchOn(TutorialStepName step, std::string_view id = {}) {
    onSwitch.SafetyInvoke(step, true, id);
  }
  static void Return(TutorialStepName step, std::string_view id = {}) {
    onSwitch.SafetyInvoke(step, false, id);
  }

  Ref<SceneObject> component;
  bool desiredState = true;
  TutorialStepName desiredStep = TutorialStepName::None;
  std::string componentId;
  bool isButton = false;

  void SwitchOn();
  void SwitchOff() { SetState(_initialState); }

  void OnCreated() override;
  static void Describe(FieldTable& table);

 private:
  void OnSwitch(TutorialStepName step, bool switchOn, std::string_view id);
  bool State() const;
  void SetState(bool state) const;

  Ref<Button> _button;
  bool _initialState = false;
};

// Moves an object and all below it to another rendering layer for a step.
class TutorialLayerSwitch : public Component {
 public:
  static inline TutorialSwitchNotification onSwitch;
  static void Switch(TutorialStepName step) { onSwitch.SafetyInvoke(step, true, {}); }
  static void Return(TutorialStepName step) { onSwitch.SafetyInvoke(step, false, {}); }

  TutorialStepName desiredStep = TutorialStepName::None;
  Ref<SceneObject> target;
  std::string layer;
  Ref<SceneObject> optionallyActivate;  // may be none

  void OnCreated() override;
  static void Describe(FieldTable& table);

 private:
  void OnSwitch(TutorialStepName step, bool switchOn, std::string_view id);

  int _initialLayer = 0;
};

// Lifts its control with a canvas of its own: above the step's highlight if it is clickable, else only above the screens.
class TutorialUIElementAccent : public Component {
 public:
  static constexpr int clickableOrder = 30, plainOrder = 10, returnedOrder = 1;

  static inline TutorialSwitchNotification onSwitch;
  static void Switch(TutorialStepName step, std::string_view id = {}) {
    onSwitch.SafetyInvoke(step, true, id);
  }
  static void Return(TutorialStepName step) { onSwitch.SafetyInvoke(step, false, {}); }

  void Init(TutorialStepName step, bool clickable, std::string id);  // for one that is added by code
  void Switch(bool state);

  void OnCreated() override;
  void OnEnabled() override;
  static void Describe(FieldTable& table);

 private:
  void OnSwitch(TutorialStepName step, bool switchOn, std::string_view id);

  TutorialStepName _desiredStep = TutorialStepName::None;
  bool _clickable = true;
  std::string _componentId;

  Ref<Canvas> _canvas;
  Ref<Raycaster> _raycaster;
  bool _desiredSortingStateOnEnable = false;
};

// A step's bound objects and its accents together.
void ShowTutorialHints(TutorialStepName step, std::string_view id = {});
void ReturnTutorialHints(TutorialStepName step);

}  // namespace zr
