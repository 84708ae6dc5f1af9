#pragma once

#include <functional>
#include <string>
#include <vector>

#include "ui/framework/screens/base_screen.h"

namespace zr {

class Button;
class Image;
class Label;

// The frame that boxes with one picture get, by the names of both icons.
struct BoxIconFrame {
  std::string iconId, frameName;
  static void Describe(FieldTable& table);
};

struct LootboxInfoPopupViewModel : ScreenViewModel {
  bool showMvpToggle = false, isMvpSelected = false;
  std::string title, description, boxIcon, boxFrame;
};

class LootboxInfoPopupView : public Component {
 public:
  void Init(const std::function<void()>& onClose, std::function<void()> onSwitch,
            std::function<void()> onInfo);
  void Repaint(const LootboxInfoPopupViewModel& model);

  static void Describe(FieldTable& table);

 private:
  std::vector<Ref<Button>> _closBtns;
  Ref<Button> _mvpBtn, _infoBtn;
  Ref<Label> _titleLabel, _descLabel;
  Ref<Image> _boxIcon, _boxFrame, _mvpGlow;
  Ref<SceneObject> _mvpCircle;
  Ref<Animator> _mvpAnim;
};

// Describes a box that is shown as a reward. It can switch to the better variant that the most valuable player of a race
// gets, whose id is "mvp" and the box's.
class LootboxInfoPopup : public SimpleScreen<LootboxInfoPopup> {
 public:
  // With `disableSwitchMvp` the box looks as what it is, and `hideMvp` doesn't count.
  static void Open(const std::string& lootboxId, bool hideMvp, bool disableSwitchMvp);

  std::string GetLootboxId() const;  // of the variant that is shown
  void SwitchMvp();
  void OpenInfo() const;

  IScreenEntityViewModel* GetViewModel() override;
  Routine RepaintAsync() override;
  static void Describe(FieldTable& table);

 private:
  // --- settings ---
  Ref<LootboxInfoPopupView> _view;
  std::vector<BoxIconFrame> _iconFrames;

  // --- state ---
  LootboxInfoPopupViewModel _model;
  std::string _lootboxId;
  bool _hideMvp = false, _disableSwitchMvp = false, _isMvpSelected = false;
};

}  // namespace zr
