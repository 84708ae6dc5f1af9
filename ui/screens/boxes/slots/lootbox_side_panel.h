#pragma once

#include <string>

#include "meta/lootboxes/lootbox_status.h"
#include "platform/core/notification.h"
#include "platform/scene/object.h"
#include "sound/sound_event.h"

namespace zr {

class Button;
class CollectionsSmallShieldView;
class Label;
class LootboxTimer;
class UICompactRewardList;

// Describes the selected slot, and leads to its box's drop rates or to the races in which boxes are won.
class LootboxSidePanel : public Component {
 public:
  Notification<bool /*detailsOn*/> onStateChanged;

  void Repaint(const LootboxStatus::Status& status);

  void OnEnabled() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 private:
  void RepaintHeader(const LootboxStatus::Status& status);
  void CloseDetails();
  void PlayDetailsSound(bool detailsOn) { (detailsOn ? _openDetailsSound : _closeDetailsSound).Play(); }
  static void OnDetailsButton();

  Ref<Label> _boxNameLabel, _boxDescLabel, _detailsButtonLabel;
  Ref<LootboxTimer> _lootboxTimer;
  Ref<Button> _detailsButton;
  // Text keys.
  std::string _emptyBoxText = "Empty slot", _emptyBoxDescText = "Win league races to get boxes",
              _newBoxDescText = "Unlocks in {0}", _readyBoxDescText = "Ready to open!",
              _detailsInfoText = "What's inside", _whereToGetText = "Win a box";
  Color _boxFullColor, _boxEmptyColor, _emptyBoxDescTextColor, _readyBoxDescColor;
  // A template may have details of its own; they stay hidden.
  Ref<UICompactRewardList> _content, _atLeast;
  Ref<SceneObject> _chanceRoot;
  Ref<Label> _chance;
  Ref<CollectionsSmallShieldView> _collectionBonusesInfoIcon;
  SoundEvent _openDetailsSound{"menu_small_popup_appear"}, _closeDetailsSound{"menu_small_popup_disappear"};

  bool _detailsOn = false;
};

}  // namespace zr
