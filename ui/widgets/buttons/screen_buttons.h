#pragma once

#include <functional>
#include <string>

#include "foundation/upward/features.h"
#include "platform/animation/animator.h"
#include "platform/controls/toggle.h"
#include "ui/framework/widgets/base_widget.h"

namespace zr {

// Components that let a template's buttons open and close screens without any code in the screen.

// Turns a button's click, or a toggle's being switched on, into one action. A toggle also drives the animator's flag
// "value".
class SelectableButton : public Component {
 public:
  Ref<Button> GetButton() const { return dynamic_cast<Button*>(_selectable.Get()); }
  Ref<Toggle> GetToggle() const { return dynamic_cast<Toggle*>(_selectable.Get()); }
  void UpdateAnimator(bool value);

  void OnCreated() override;
  void OnEnabled() override;
  static void Describe(FieldTable& table);

 protected:
  virtual void OnToggle(bool isOn);
  virtual void OnSelect() {}

 private:
  Ref<Selectable> _selectable;  // null: the one on the same object, like the animator
  Ref<Animator> _animator;
};

// A screen of the bottom navigation replaces all but the bottom screen; any other is pushed.
class ShowScreenButton : public SelectableButton {
 public:
  std::string screenName;  // its row in the manifest

  static void Describe(FieldTable& table);

 private:
  void OnSelect() override;
};

// Opens the old shop, which has no row in the manifest and ignores the tab.
class ShowShopScreenButton : public SelectableButton {
 public:
  static void Describe(FieldTable& table);

 private:
  void OnSelect() override;

  int _tab = 0;
};

class OpenProfileScreenButton : public SelectableButton {
  void OnSelect() override;
};

// Leaves a race, once the top screen has played its closing animation.
class GotoGarageButton : public SelectableButton {
  void OnSelect() override { StartRoutine(Leave()); }
  static Routine Leave();
};

// Pushes a screen when anything on its object is tapped.
class ScreenButton : public Component, public PointerClickHandler {
 public:
  std::string screenName;  // its row in the manifest

  void OnPointerClick(PointerEvent&) override;
  static void Describe(FieldTable& table);
};

// Pops the top screen, unless it is told to do something else.
class BackButton : public Component {
 public:
  void OnBackClick();
  void OverrideOnClick(const Living* owner, std::function<void()> action);
  void Reset();

  void OnCreated() override;

 private:
  bool _hasAction = false;  // it may get one before it is first shown
};

// Closes the screen that it stands on, while that is the top one.
class UICloseButton : public Component {
 public:
  void PopScreen();

  void OnEnabled() override { Get<Button>()->onClick.Add(this, &UICloseButton::PopScreen); }
  void OnDisabled() override { Get<Button>()->onClick.Remove(this, &UICloseButton::PopScreen); }
};

// Shows the button that belongs to the kind of the current race.
class RaceButtonShower : public Component {
 public:
  void OnEnabled() override;
  static void Describe(FieldTable& table);

 private:
  Ref<SceneObject> _leagueRaceButton, _campaignRaceButton;
};

// Takes clicks, so that they don't reach what lies around it.
class ClickAction : public Component, public PointerClickHandler {
 public:
  void OnPointerClick(PointerEvent&) override {}
};

}  // namespace zr
