#pragma once

#include <gtest/gtest.h>

#include "platform/controls/button.h"
#include "platform/input/input.h"
#include "platform/scene/world.h"
#include "server/profile/profile.h"
#include "ui/framework/screens/named_controls.h"
#include "ui/framework/screens/screens_by_name.h"

namespace zr {

// Taps through an unboxing, for tests of the features that hand out cars. Does nothing unless one is on top.
inline void FinishUnboxing(World& world) {
  constexpr int mostFrames = 2000;
  Profile::Client().wasRated = true;  // or the plea for a rating follows
  for (int frame = 0; frame < mostFrames && ScreensByName::IsTop("UnpackScreen"); frame += 2) {
    for (const Touch::Phase phase : {Touch::Phase::Began, Touch::Phase::Ended}) {
      Input::PushTouch(0, phase, Vec2{float(Screen::Width()), float(Screen::Height())} / 2);
      world.Frame();
    }
    for (const char* name : {"UnpackScreenStep2View.collectButton", "UnpackScreenStep3View.collectButton"})
      if (const Ref<SceneObject> button = NamedControls::Find(name); button && button->IsActiveInHierarchy())
        button->Get<Button>()->Click();
  }
  EXPECT_FALSE(ScreensByName::IsTop("UnpackScreen"));
}

}  // namespace zr
