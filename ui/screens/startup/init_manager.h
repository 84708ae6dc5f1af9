#pragma once

#include "foundation/scenes/scene_name.h"
#include "platform/scene/object.h"

namespace zr {

// The first scene of the program: prepares the device and goes on.
class InitManager : public Component {
 public:
  SceneName nextScene = SceneName::Intro;

  // Every device takes the normal path. Other features ask all the same.
  static bool IsLowMemoryDevice() { return false; }
  static bool IsUnsupportedDevice() { return false; }
  static void LoadUnsupportedDeviceScene();  // directly, not through the loading queue

  void OnStarted() override;
  static void Describe(FieldTable& table);
};

}  // namespace zr
