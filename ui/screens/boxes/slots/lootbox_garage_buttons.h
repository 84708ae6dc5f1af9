#pragma once

#include <string>
#include <vector>

#include "meta/lootboxes/lootbox_status.h"
#include "platform/scene/object.h"
#include "sound/sound_event.h"

namespace zr {

class Animator;
class Button;
class Image;
class Label;
class LootboxTimer;

// Sums up the slots outside their screen by featuring one box. It keeps nothing: it repaints when the profile changes
// and when a countdown ends. Every part is optional.
class LootboxSummary : public Component {
 public:
  virtual void Repaint() = 0;
  virtual void BoxEmpty(bool isEmpty);

  void OnEnabled() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 protected:
  void ShowIconOf(int slot);
  void ShowMessage(const std::string& key, const std::string& color);  // an empty colour: the label's own
  void ShowTimer(const LootboxStatus::Status& status);

  Ref<Label> _label;
  Ref<SceneObject> _timerRoot;
  std::string _getMoreChestsMsg = "Win boxes in leagues", _readyToOpenMsg = "Tap to unlock",
              _readyToLootMsg = "Ready to open!";  // text keys

 private:
  Ref<SceneObject> _emptyIcon;
  Ref<Image> _boxIcon;
  Ref<LootboxTimer> _timer;
};

// Has a small icon for the state of each slot, and features the first box that is unlocking or ready.
class LootboxGarageButton : public LootboxSummary {
 public:
  struct SmallIconData {
    LootboxStatus::State state = LootboxStatus::State::Empty;
    Ref<SceneObject> icon;  // copied for each slot in that state
    static void Describe(FieldTable& table);
  };

  void Repaint() override;
  void BoxReady(int slot);
  void BoxInProgress(int slot, const LootboxStatus::Status& status);
  void BoxCanOpen(int slot);

  static void Describe(FieldTable& table);

 private:
  Ref<SceneObject> _smallIconContainer;
  std::vector<SmallIconData> _smallIcons;

  std::vector<Ref<SceneObject>> _smallIconsObjects;
};

// Counts the filled slots, features the most urgent box and opens the slots screen. On the league screen it plays the
// arrival of a box that was just won.
class LootboxGarageButtonV2 : public LootboxSummary {
 public:
  void Repaint() override;
  void BoxReady(int slot);
  void BoxInProgress(int slot, const LootboxStatus::Status& status);
  void BoxCanOpen(int slot);
  void BoxEmpty(bool isEmpty) override;

  static void OnClick();
  void ShowLeagueNewLootbox();  // for a hidden widget, which is hidden again afterwards

  void OnEnabled() override;
  static void Describe(FieldTable& table);

 private:
  void ShowCount(int filled);
  void ShowLook(const char* countColor, std::string_view trigger);
  Routine AnimateNewLootbox();

  // --- settings ---
  Ref<Button> _button;
  Ref<Image> _countBack;
  Ref<Label> _countLabel;
  Ref<Animator> _animator;
  SoundEvent _appearBoxSound{"menu_box_vidget_appear"}, _addCountSound{"menu_box_vidget_add"},
      _disappearBoxSound{"menu_box_vidget_disappear"};

  bool _animationLeagueLottbox = false;  // due when the widget is enabled next
};

}  // namespace zr
