#pragma once

#include <array>
#include <functional>
#include <string>

#include "meta/lootboxes/lootbox_status.h"
#include "services/ads/ads_manager.h"
#include "ui/framework/screens/base_screen.h"

namespace zr {

class Button;
class CameraState;
class Label;
class LootboxPlatform;
class LootboxPlatformRotator;
class LootboxSidePanel;
class WatchAdLootboxButton;

// The controls over the garage's ring of boxes. Here the player starts a box's timer, shortens it with a video, pays it
// off, and opens the box. One box unlocks at a time. The screen repaints from the profile, never from a reply.
class LootboxSceneScreen : public SimpleScreen<LootboxSceneScreen> {
 public:
  using Slots = std::array<LootboxStatus::Status, LootboxStatus::slotsNumber>;

  static void Open(bool selectNonEmptySlot);  // false: the slot that was looked at last

  // Pays for the rest of a slot's time, for other screens. With too little money it opens the shop and calls neither.
  static void SpeedUp(int slot, std::function<void()> onSuccess, std::function<void()> onFail);

  // A ready box, else the one that is ready first, else the best new one; -1 when all are empty.
  static int MostInterestingIndex(const Slots& slots);

  static bool HasControls();  // false once a box opens, and when the screen has been left

  TimeSpan SelectedPlatformTimeLeft() const { return LootboxStatus::GetTimeLeft(SelectedIndex()); }
  void SelectNonEmptySlot(bool animated);
  void Repaint();

  void OnShow() override;
  void OnEnabled() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 private:
  static int SelectedIndex();
  static LootboxPlatform& SelectedPlatform();
  int InProgressIndex() const;  // -1: none

  Routine StartWhenRingIsShown();
  void ShowSides(bool shown);
  void HideControls();
  void RepaintControls();
  std::string SpeedUpPriceText() const;

  void OnSelectionChanged(int index);
  void OnBoxClicked(int index);
  void OnButton();
  void StartUnlock();
  void PayToOpen();
  void OnAdWatched(const AdsManager::Done& done);
  void LootLootbox();

  // --- settings ---
  Ref<Button> _button;
  Ref<Label> _buttonLabel, _unlockCost, _noteMessage;
  std::string _unlockButtonText = "START UNLOCK", _speedUpButtonText = "OPEN NOW", _lootButtonText = "OPEN",
              _freeText = "FREE";  // text keys
  std::string _costFormat = "{0} {1}", _icnGold = "<sprite=\"Atlas_for_tags\" name=\"gold_currency\">";
  Ref<SceneObject> _unlockCostRoot, _noteMessageRoot, _openHint, _rightSide, _leftSide;
  Ref<WatchAdLootboxButton> _watchAdButton;
  Ref<LootboxPlatformRotator> _rotator;
  Ref<CameraState> _normalCameraState, _openedBoxCameraState;
  Ref<LootboxSidePanel> _sidePanel;
  float _requestTimeout = 0.5f;  // seconds until the wait popup shows

  // --- state ---
  Slots _slots;
  bool _selectNonEmptySlotWhenOpened = true;
  int _lastSelectedPlatformIdx = 0;
  bool _speedUpInProgress = false;
  bool _isOpeningBox = false;
  bool _isButtonPaused = false;  // a quick reply turns the free button into one that pays, under a second tap
  std::unique_ptr<Living> _listener;  // owns the subscriptions while the screen is enabled
};

}  // namespace zr
