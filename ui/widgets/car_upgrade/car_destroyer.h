#pragma once

#include "platform/canvas/pointer.h"
#include "platform/canvas/text/label.h"
#include "platform/core/notification.h"

namespace zr {

class AnimatorFinishClipListenerComponent;
class DragAndDropItem;
class OwnedCar;

// A place onto which the player drags a car's card to scrap the car. It only shows that; its user does the rest.
class UICarDestroyer : public Component, public DropHandler {
 public:
  float waitAnimationDelay = 0.3f;  // seconds for which the effect overlaps the end of the card's animation

  // With the card's copy, which lives until its animation has ended.
  Notification<DragAndDropItem&> onDropCar;
  Notification<bool> onHover;

  void Repaint(const OwnedCar& car);
  void SetActiveGlow(bool active) { _glowGO->SetActive(active); }
  void SetActiveDestroyFX(bool active) { _onDestroyGO->SetActive(active); }
  void PlayDestroyCarListAimation(DragAndDropItem& item);  // destroys the item in the end

  void OnFrame() override;  // notices a finger entering and leaving
  void OnDrop(PointerEvent& event) override;
  static void Describe(FieldTable& table);

 private:
  void OnPointerEnter();
  void OnPointerExit();
  Routine DestroyCard(Ref<SceneObject> card);

  Ref<Label> _costLabel;
  Ref<SceneObject> _glowGO, _onDestroyGO;
  Ref<AnimatorFinishClipListenerComponent> _destroyAnimationFinishListener;

  int _upgradePriceCoins = 0;
  bool _isTouched = false;
};

}  // namespace zr
