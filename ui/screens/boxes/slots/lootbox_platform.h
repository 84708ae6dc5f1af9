#pragma once

#include <functional>
#include <string>
#include <vector>

#include "meta/lootboxes/lootbox_status.h"
#include "platform/scene/object.h"
#include "sound/sound_event.h"

namespace zr {

class Animator;
class LootboxTimer;

// The stand of one slot in the garage's ring. It shows the slot's box and countdown, and plays the box's opening and
// its disappearance once it was collected.
class LootboxPlatform : public Component {
 public:
  struct BoxData {
    std::string lootboxId;      // an icon id, so boxes that share a picture share a model
    Ref<SceneObject> boxModel;  // a template
    static void Describe(FieldTable& table);
  };

  Ref<Collider> collider;        // takes the taps while the slot holds a box
  LootboxStatus::Status status;  // as it was given last

  LootboxStatus::State State() const { return status.state; }
  const std::string& BoxModelId() const { return _boxModelId; }
  bool DestroyAnimationPlaying() const { return _destroyAnimationPlaying; }

  void Repaint(const LootboxStatus::Status& slotStatus, int index);
  void SetBoxModel(const std::string& boxId);
  void ClearModel();
  void AnimateBox(std::string_view state,
                  int index = -1);  // with an index the state is remembered for that slot
  void AnimateFloor(std::string_view state);
  void StartTimer() { _startTimerSound.Play(); }

  // Ends on the opening screen. When the server doesn't show the contents, the box closes again and `onFailed` runs.
  Routine AnimateBoxOpening(std::function<void()> onFailed);
  void AnimateDestruction();

  void OnDisabled() override;
  static void Describe(FieldTable& table);

 private:
  Ref<Animator> BoxAnimator() const;
  Routine PlayOpeningClip();
  Routine PlayDestruction();

  // --- settings ---
  Ref<SceneObject> _boxContainer;
  std::vector<BoxData> _boxDataList;
  Ref<LootboxTimer> _timer;
  Ref<Animator> _floorAnim;
  float _delayForBoxOpeningAnimation = 1;  // seconds
  SoundEvent _startTimerSound{"menu_unboxing_start_timer"}, _readyBoxSound{"menu_unboxing_activation_open"},
      _openBoxSound{"menu_unboxing_activation_get"}, _destroyBoxSound{"menu_unboxing_deactivation"};

  // --- state ---
  std::string _boxModelId;
  Ref<SceneObject> _boxModel;
  bool _destroyAnimationPlaying = false, _openingAnimationPlaying = false, _isOpened = false;
};

// Switches a box between its common look and that of the running season.
class LootboxVisualSelector : public Component {
 public:
  void Select(std::string_view boxId);
  void Show(bool common, bool seasonal);

  static void Describe(FieldTable& table);

 private:
  std::vector<Ref<SceneObject>> _commonVisual, _seasonsVisual;
};

}  // namespace zr
