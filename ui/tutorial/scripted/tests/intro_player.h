/*
 * Plays the tutorial through the input queue, as a person would: it looks for the coach's heading
 * among the labels, answers it with a held key or a tap, and remembers what it read. Without a
 * heading it lets go of the key, except within the two drift steps, and taps its way through the
 * unpacking screen. The held key and the headings carry over from call to call, so one object has
 * to play the whole run.
 */
#pragma once

#include <algorithm>
#include <map>
#include <string>
#include <vector>

#include "foundation/localization/localization.h"
#include "foundation/upward/tutorial_state.h"
#include "platform/canvas/text/label.h"
#include "platform/input/input.h"
#include "platform/scene/world.h"
#include "ui/framework/screens/named_controls.h"
#include "ui/framework/screens/screens_by_name.h"

namespace zr {

// A new player from the intro race to the first car, who reads the coach's heading and does what it says. Call Obey in
// every frame until IsDone. The player reads English, whatever the machine's language.
class IntroPlayer {
 public:
  IntroPlayer() { LocaleContainer::SelectLang(Lang::ENG); }

  std::vector<std::string> headings;  // those that were read

  static bool IsDone() {
    return Tutorial().IsStepComplete(TutorialStepName::Step3FirstCar) &&
           ScreensByName::InStack("GarageScreen");
  }

  static std::string Heading() {
    for (const Ref<Label>& label : World::Current().FindAll<Label>())
      if (label->Name() == "heading" && label->IsActiveAndEnabled()) return label->text;
    return {};
  }

  void Obey() {
    static const std::map<std::string, Key> keys{{"Steer left", Key::Left},  {"Steer right", Key::Right},
                                                 {"Nitro!", Key::Space},     {"Nitro flash!", Key::Space},
                                                 {"Drift!", Key::Down},      {"Keep holding", Key::Down},
                                                 {"Now let go!", Key::None}, {"One more drift", Key::Down}};
    const std::string heading = Heading();
    if (heading.empty()) {
      const TutorialStepName step = Tutorial().CurrentStep();
      const bool keepsDrifting =
          step == TutorialStepName::Step2DriftKeep || step == TutorialStepName::Step2DriftAgain;
      // The key must stay down in the gap between two drift headings, or the drift would be let go
      // too early. After "Now let go!" it must stay up.
      if (!keepsDrifting || headings.empty() || headings.back() == "Now let go!") Hold(Key::None);
    } else {
      // A heading stays for many frames but is stored once, until another one is read.
      if (headings.empty() || headings.back() != heading) headings.push_back(heading);
      // A heading that isn't in the map, such as "Traffic ahead", only wants a tap.
      keys.contains(heading) ? Hold(keys.at(heading)) : TapMiddle();
    }
    if (ScreensByName::IsTop("UnpackScreen") && heading.empty()) Unpack();
  }

 private:
  void Hold(Key key) {
    if (key == _held) return;
    if (_held != Key::None) Input::PushKey(_held, false);
    if ((_held = key) != Key::None) Input::PushKey(key, true);
  }

  void Unpack() {
    const std::string collect = "UnpackScreenStep2View.collectButton";
    const Ref<SceneObject> button = NamedControls::Find(collect);
    if (!button || !button->IsActiveInHierarchy()) return TapMiddle();
    // Until the last heading is read and the button can be tapped, this does nothing and the next
    // call tries again.
    if (!headings.empty() && headings.back() == "Your first car!" &&
        std::ranges::count(NamedControls::Tappable(), collect))
      Tap(NamedControls::TapPoint(collect));
  }

  static void Tap(Vec2 pixel) {
    // A frame follows each phase so that press and release are seen apart; one tap therefore
    // advances the world by two frames.
    for (const Touch::Phase phase : {Touch::Phase::Began, Touch::Phase::Ended}) {
      Input::PushTouch(0, phase, pixel);
      World::Current().Frame();
    }
  }
  static void TapMiddle() { Tap(Vec2{float(Screen::Width()), float(Screen::Height())} / 2); }

  Key _held = Key::None;
};

}  // namespace zr
