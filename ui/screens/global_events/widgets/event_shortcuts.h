#pragma once

#include "platform/scene/object.h"

namespace zr {

class Button;

// A banner that leads to the global event's bonuses. It is empty while no event runs.
class UIGlobalEventBannerButton : public Component {
 public:
  void OpenGlobalShop();

  void OnCreated() override;
  void OnEnabled() override { Repaint(); }
  void OnFrame() override { Repaint(); }
  static void Describe(FieldTable& table);

 private:
  void Repaint();

  Ref<SceneObject> content;
  Ref<Button> button;
  Ref<Component> background;
};

// Makes the button on its object open the list of game events, at the running global event's own race.
class UIOpenGlobalEventHUBButton : public Component {
 public:
  void OnBackClick();
  void OnCreated() override;

 private:
  Ref<Button> _button;
};

}  // namespace zr
