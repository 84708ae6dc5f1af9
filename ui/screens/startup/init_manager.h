#pragma once

#include "foundation/scenes/scene_name.h"
#include "platform/scene/object.h"

namespace zr {

// The first scene of the program: prepares the device and goes on.
class InitManager : public Component {
 public:
  SceneName nextScene = SceneName::Intro;

  void OnStarted() override;
  static void Describe(FieldTable& table);
};

}  // namespace zr
