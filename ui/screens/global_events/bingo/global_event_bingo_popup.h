#pragma once

#include <memory>

#include "ui/framework/screens/base_screen.h"

namespace zr {

class AchievementMechanic;
class Button;
class Image;
class Label;

// Explains a bingo task and leads to the places where it can be done.
class GlobalEventBingoPopup : public SimpleScreen<GlobalEventBingoPopup> {
 public:
  static void Open(std::shared_ptr<AchievementMechanic> task);

  void OnCreated() override;
  void OnShow() override { Repaint(); }
  static void Describe(FieldTable& table);

 private:
  void Repaint();
  void ShowEventIcon();
  void LoadTaskIcon();
  void UpdateButtons();

  void OnLeagues();
  void OnBoxes();
  void OnChallenges();
  void OnShop();

  Ref<Label> _title, _desc;
  Ref<Image> _icon;
  Ref<SceneObject> _eventPanel;  // with the event's picture, for a task that collects its coins
  Ref<Image> _eventIcon;
  Ref<Button> _buttonLeague, _buttonBoxes, _buttonChallenge, _buttonShop;  // each in a holder of its own
  Ref<Button> _buttonClose, _areaClose;

  std::shared_ptr<AchievementMechanic> _task;
};

}  // namespace zr
