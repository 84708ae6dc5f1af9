#pragma once

#include "sound/sound_event.h"

namespace zr {

// Gives the controls in this tree their usual sounds: buttons, toggles and tabs click, and scroll views tick. A control
// whose template has a sound component keeps that one; an empty "SoundEventUI" makes it silent.
void AddControlSounds(SceneObject& root);

// Gives a control its click while it is pressed. That reaches those which were made after their screen, such as the
// cells of lists.
class PressedControlSounds : public Component {
 public:
  void OnFrame() override;
};

// The sounds of a tutorial screen. All tutorial screens act as one source: going from one straight to the next plays
// the switch sound in place of the close and open sounds.
class SoundEventTutorialScreen : public Component {
 public:
  static constexpr int maxSwitchFrames = 2;

  SoundEvent openSound{"hud_tutorial_popup_appear"};
  SoundEvent switchSound{"hud_tutorial_popup_switch"};
  SoundEvent closeSound{"hud_tutorial_popup_disappear"};

  void OnEnabled() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);
};

}  // namespace zr
