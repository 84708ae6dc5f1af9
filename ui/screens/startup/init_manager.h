#pragma once

#include "foundation/scenes/scene_name.h"
#include "platform/object.h"

namespace zr {

// The first scene of the program: prepares the device and goes on.
class InitManager : public Component {
 public:
  SceneName nextScene = SceneName::Intro;

  void OnStarted() override;
  static void Describe(FieldTable& table);
};

// Goes on with the start-up, or straight into the first race of a new player.
class IntroSceneManager : public Component {
 public:
  SceneName nextScene = SceneName::Auth;

  void OnCreated() override;
  static void Describe(FieldTable& table);
};

}  // namespace zr
