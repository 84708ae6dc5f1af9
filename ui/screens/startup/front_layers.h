#pragma once

#include <string>
#include <vector>

#include "foundation/upward/logo_backdrop.h"
#include "platform/canvas/graphic.h"

namespace zr {

// The logo behind the start-up scenes. It outlives them, and goes once a scene begins that it isn't meant for.
class LogoScreen : public Component, public LogoBackdrop {
 public:
  static bool IsVisible() { return _instance != nullptr; }
  void ShowNetworkIssueBackground(bool show) override;

  void OnCreated() override;
  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  std::vector<std::string> _scenes;  // in which it stays
  std::string _sceneToSwitchOffNetBkg = "Auth";
  Ref<SceneObject> _defaultBkg, _seasonsBkg, _networkIssueBackground;
  int _frontOrder = 0;  // of its canvas, as the template has it

  static inline Ref<LogoScreen> _instance;
};

// Keeps the loading picture on the display from one scene to the next. It stays hidden while the logo is there.
class LoadingBackgroundScreen : public Component {
 public:
  static bool IsVisible() { return _instance != nullptr; }

  void OnCreated() override;
  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  void DestroyImpl();

  std::vector<std::string> _dontDestroyOnScenes;
  Ref<Image> _backImage;

  static inline Ref<LoadingBackgroundScreen> _instance;
};

// Writes the game's version into the label on its object.
class VersionLabel : public Component {
 public:
  void OnStarted() override;
};

}  // namespace zr
