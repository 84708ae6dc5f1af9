#pragma once

#include <string>
#include <vector>

#include "meta/lootboxes/possible_drop_list.h"
#include "platform/canvas/pointer.h"
#include "platform/canvas/text/label.h"
#include "platform/core/notification.h"

namespace zr {

// A box with the badge of the most valuable player, which lights up while it is pressed.
class UILootbox : public Component, public PointerDownHandler, public PointerUpHandler {
 public:
  Notification<> onMvpDown, onMvpUp;

  // With `hideMvp` the cell ignores presses, and only a box that is for that player has the badge.
  void RepaintReward(const std::string& lootboxId, bool hideMvp, int count);
  void RepaintReward(const PossibleDropList::Item& preview);
  void RepaintFixedState(const std::string& lootboxId);
  void SetActive(bool active);  // its pictures
  void SetFrameSprite(std::shared_ptr<Sprite> sprite);

  void OnEnabled() override;
  void OnPointerDown(PointerEvent&) override { Press(true); }
  void OnPointerUp(PointerEvent&) override { Press(false); }
  static void Describe(FieldTable& table);

 private:
  void Show(const std::string& lootboxId, bool hideMvp);
  void Press(bool down);

  std::vector<Ref<Image>> _images;
  Ref<SceneObject> _mvpIcon, _mvpFrame;
  Ref<Label> _amountLabel;
  bool _hideMvp = false;
};

}  // namespace zr
