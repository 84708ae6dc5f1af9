/*
 * Gives controls their sound components and plays the sounds of tutorial screens as these come and
 * go. AddClickSound holds the rule for clicks: AddControlSounds applies it to a whole tree,
 * PressedControlSounds to the selected control in each frame. Both may meet the same control,
 * since one with a SoundEventUI is passed over. Tutorial screens share one TutorialScreenSounds,
 * which remembers a hide until the next show.
 */
#include "ui/framework/sounds/screen_sounds.h"

#include "foundation/text/text.h"
#include "foundation/time/coroutine_starter.h"
#include "foundation/upward/screen_stack.h"
#include "platform/controls/dropdown.h"
#include "platform/controls/scroll_view.h"
#include "platform/controls/toggle.h"
#include "platform/core/world_state.h"
#include "sound/components/control_sounds.h"
#include "sound/components/sound_event_mono.h"
#include "sound/sound_manager.h"
#include "ui/framework/lists/toggles.h"
#include "ui/framework/screens/base_screen.h"
#include "ui/framework/screens/button_effects.h"

namespace zr {
namespace {

struct TutorialScreenSounds {
  // Starts at -2, so that a screen shown in frame 0 is 2 frames away from it and plays the open
  // sound, not the switch sound.
  int64_t lastHiddenFrame = -SoundEventTutorialScreen::maxSwitchFrames;
  Routine closeRoutine;
};

bool IsWayBack(const SceneObject& button) {
  const std::string name = ToLower(button.name);
  return name.find("close") != std::string::npos || name.find("back") != std::string::npos;
}

void AddClickSound(SceneObject& control) {
  // A button that is also a HoldButton doesn't count as tapped and gets no click.
  const bool isTapped = control.Get<Toggle>() || control.Get<ToggleBase>() || control.Get<Dropdown>() ||
                        (control.Get<Button>() && !control.Get<HoldButton>());
  // This also keeps a dropdown from getting a second onDismissed listener.
  if (!isTapped || control.Get<SoundEventUI>()) return;
  SoundEventUI& click = control.Add<SoundEventUI>();
  click.startEvent = SoundEventMono::TypeEvent::Click;
  click.sound.SetEventName(IsWayBack(control) ? "ui_back" : "ui_click_default");
  if (const Ref<Dropdown> list = control.Get<Dropdown>())
    list->onDismissed.Add(&click, [] {
      if (!Pointers::Selected())
        SoundEvent("ui_back").Play();  // a control that the press meets has its own sound
    });
}

}  // namespace

void PressedControlSounds::OnFrame() {
  if (const Ref<SceneObject> pressed = Pointers::Selected()) AddClickSound(*pressed);
}
template struct Registered<PressedControlSounds>;

void AddControlSounds(SceneObject& root) {
  for (const Ref<Selectable>& control : root.GetAllInChildren<Selectable>(true))
    AddClickSound(control->Object());
  // A tab that the loop above has met already has its sound and is passed over.
  for (const Ref<ToggleBase>& tab : root.GetAllInChildren<ToggleBase>(true)) AddClickSound(tab->Object());
  for (const Ref<ScrollView>& view : root.GetAllInChildren<ScrollView>(true))
    if (!view->Get<SoundEventUIScrollRect>()) view->Object().Add<SoundEventUIScrollRect>();
}

void SoundEventTutorialScreen::OnEnabled() {
  if (!Upward<ScreenStack>::Get().Exists()) return;
  const Ref<BaseScreen> top = ScreenController::Instance().Top();
  // Returning here leaves the shared state alone, so a close sound that is waiting still plays.
  if (!top || top->Type().name == "LoadingScreen") return;
  // After a hide in frame 100, a show in frame 101 plays the switch sound and one in frame 102 the
  // open sound. Either way the waiting close sound is cancelled.
  TutorialScreenSounds& shared = WorldState<TutorialScreenSounds>();
  (Time::Frame() - shared.lastHiddenFrame < maxSwitchFrames ? switchSound : openSound).Play();
  shared.closeRoutine.Stop();
}

void SoundEventTutorialScreen::OnDisabled() {
  if (!SoundManager::Instance()) return;
  TutorialScreenSounds& shared = WorldState<TutorialScreenSounds>();
  shared.lastHiddenFrame = Time::Frame();
  // Of two hides in quick succession only the later one's close sound remains.
  shared.closeRoutine.Stop();
  // The screen may be destroyed by then, so a copy of the sound plays.
  shared.closeRoutine =
      CoroutineStarter::InvokeAfterFrames(maxSwitchFrames, [sound = closeSound]() mutable { sound.Play(); });
}

void SoundEventTutorialScreen::Describe(FieldTable& table) {
  table.Field("openSound", &SoundEventTutorialScreen::openSound);
  table.Field("switchSound", &SoundEventTutorialScreen::switchSound);
  table.Field("closeSound", &SoundEventTutorialScreen::closeSound);
}
template struct Registered<SoundEventTutorialScreen>;

}  // namespace zr
