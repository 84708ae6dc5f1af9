#pragma once

#include <vector>

#include "platform/scene/object.h"

namespace zr {

class Button;

// Marks what a step shows to the player, for as long as its object is active.
class TutorialMarker : public Component {
 public:
  bool asksForTap = true;  // otherwise it only frames something

  static const std::vector<Ref<TutorialMarker>>& Shown();
  static Ref<TutorialMarker> TapTarget();  // none while nothing asks for a tap

  void OnEnabled() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);
};

// Keeps a step's hint at a place of the display where it covers no marker, or as little of them as it can.
class TutorialHintPlacer : public Component {
 public:
  void OnLateFrame() override;
};

// Lessons can't be skipped by the player, so this button hides itself.
class DynamicTutorialSkipButton : public Component {
 public:
  void OnCreated() override { Object().SetActive(false); }
  void OnDestroyed() override;
  static void Describe(FieldTable& table);

 private:
  Ref<Button> _button;
};

}  // namespace zr
