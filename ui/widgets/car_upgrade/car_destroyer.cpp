/*
 * Notices a card held over its area and plays the card's end when it is dropped there. OnFrame
 * turns touches into entering and leaving, which drive the glow and onHover. A drop is accepted
 * only if the player can pay the price that Repaint stored; the coins are checked here but not
 * spent. The accepted card is a separate copy, which listeners receive while its animation runs.
 */
#include "ui/widgets/car_upgrade/car_destroyer.h"

#include <algorithm>

#include "platform/animation/animator.h"
#include "platform/input/input.h"
#include "platform/scene/world.h"
#include "server/profile/owned_car.h"
#include "server/profile/profile.h"
#include "ui/framework/lists/drag_and_drop.h"
#include "ui/framework/screens/button_effects.h"

namespace zr {

template struct Registered<UICarDestroyer>;

namespace {

// The copy that follows the finger, if there is one and it is active.
Ref<DragAndDropItem> DraggedCard() {
  // Returns the item on the moving copy, not the one in the list from which it was dragged.
  for (const Ref<DragAndDropItem>& item : World::Current().FindAll<DragAndDropItem>())
    if (const Ref<SceneObject> copy = item->DraggedCopy(); copy && copy->IsActive())
      return copy->Get<DragAndDropItem>();
  return {};
}

}  // namespace

void UICarDestroyer::Repaint(const OwnedCar& car) {
  _upgradePriceCoins = car.data->upgradePrice;
  _costLabel->text = std::to_string(_upgradePriceCoins);
}

void UICarDestroyer::OnFrame() {
  // One finger of several is enough, and what counts is the graphic that the hit test returns for
  // it.
  const bool isTouched = std::ranges::any_of(Input::Touches(), [this](const Touch& touch) {
    const Ref<Graphic> hit = Pointers::HitTest(touch.position);
    return hit && hit->Object().IsChildOf(Object());
  });
  // Stores the new state and compares it with the old one, so a finger that stays put reports
  // nothing more.
  if (std::exchange(_isTouched, isTouched) != isTouched) isTouched ? OnPointerEnter() : OnPointerExit();
}

void UICarDestroyer::OnPointerEnter() {
  // A finger without a card lights nothing. Leaving is reported all the same, so listeners can
  // hear false without a true before it.
  if (!DraggedCard()) return;
  SetActiveGlow(true);
  onHover.SafetyInvoke(true);
}

void UICarDestroyer::OnPointerExit() {
  SetActiveGlow(false);
  onHover.SafetyInvoke(false);
}

void UICarDestroyer::OnDrop(PointerEvent&) {
  const Ref<DragAndDropItem> dragged = DraggedCard();
  if (!dragged || !Profile::CanSpendCash(schema::TCashType::Coin, _upgradePriceCoins)) return;
  // The area animates a copy of its own, so that the card's end doesn't depend on how long the
  // drag's copy lives.
  const Ref<DragAndDropItem> copy = Copy(dragged, Object());
  copy->Get<AnchoredRect>()->SetAnchors({0.5f, 0.5f}, {0.5f, 0.5f});
  copy->Get<AnchoredRect>()->anchoredPosition = {};
  copy->Object().SetLocalScale(Vec3::One());
  for (const Ref<Graphic>& graphic : copy->Object().GetAllInChildren<Graphic>(true))
    graphic->raycastTarget = true;
  PlayDestroyCarListAimation(*copy);
  onDropCar.SafetyInvoke(*copy);
}

void UICarDestroyer::PlayDestroyCarListAimation(DragAndDropItem& item) {
  StartRoutine(DestroyCard(item.Object()));
}

Routine UICarDestroyer::DestroyCard(Ref<SceneObject> card) {
  const Ref<Animator> animator = card->Get<Animator>();
  animator->SetTrigger("Destroy");
  animator->Apply();  // enters the state, so that its length is known
  // Stops short of the clip's end: with a clip of 1 second and a delay of 0.3, the effect starts
  // after 0.7 seconds and the card is destroyed 0.3 seconds later.
  co_await Seconds(animator->ClipLength(animator->CurrentState()) - waitAnimationDelay);

  const Ref<SceneObject> effect = _destroyAnimationFinishListener->Object();
  _destroyAnimationFinishListener->StartDefaultAnimationOnEnable([effect] { effect->SetActive(false); });
  co_await Seconds(waitAnimationDelay);
  Destroy(card);
}

void UICarDestroyer::Describe(FieldTable& table) {
  table.Field("costLabel", &UICarDestroyer::_costLabel);
  table.Field("glowGO", &UICarDestroyer::_glowGO).Field("onDestroyGO", &UICarDestroyer::_onDestroyGO);
  table.Field("destroyAnimationFinishListener", &UICarDestroyer::_destroyAnimationFinishListener);
  table.Field("waitAnimationDelay", &UICarDestroyer::waitAnimationDelay);
}

}  // namespace zr
