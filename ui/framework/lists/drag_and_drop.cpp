/*
 * Lets the player drag items between slots, or drag copies of items out of a list. A DragItem is
 * lifted to the canvas, follows the pointer and ends in the DropTarget that was hit, or back where
 * it began. Slot and item refer to each other, but PutObject sets only the slot's side, so
 * MoveToDropTarget has to follow it. DragAndDropItem stays in place and moves a copy, while
 * DragAndDropItemInScrollRect hands each gesture either to the scroll view or to that item.
 */
#include "ui/framework/lists/drag_and_drop.h"

#include <cmath>

#include "foundation/objects/object_extensions.h"
#include "platform/canvas/canvas.h"

namespace zr {

template struct Registered<DragItem>;
template struct Registered<DropTarget>;
template struct Registered<DragAndDropItem>;
template struct Registered<DragAndDropItemInScrollRect>;

namespace {

// Below the canvas and drawn above everything in it.
void LiftToCanvas(SceneObject& object) {
  Ref<Canvas> canvas = object.GetInParents<Canvas>(true);
  if (!canvas) return;
  object.SetParent(canvas->Object());
  object.SetSiblingIndex(canvas->Object().ChildCount() - 1);  // also when it was there already
}

// Goes from the screen to the canvas's own plane and from there to the world, so that the object
// lands on the canvas however that is placed or scaled.
void FollowPointer(SceneObject& object, const PointerEvent& event) {
  Ref<Canvas> canvas = object.GetInParents<Canvas>(true);
  if (!canvas) return;
  AnchoredRect& area = *canvas->Get<AnchoredRect>();
  Vec2 point = area.FromScreen(event.position);
  object.SetPosition(canvas->Object().LocalToWorld().Point({point.x, point.y, 0}));
}

}  // namespace

void DragItem::Describe(FieldTable& table) {
  table.Field("backAnimation", &DragItem::_backAnimation);
  table.Field("backAnimationDuration", &DragItem::_backAnimationDuration);
  table.Field("backAnimationEase", &DragItem::_backAnimationEase);
  table.Field("putAnimation", &DragItem::_putAnimation);
  table.Field("putAnimationDuration", &DragItem::_putAnimationDuration);
  table.Field("putAnimationEase", &DragItem::_putAnimationEase);
}

void DragItem::OnStarted() {
  _image = Get<Image>();
  _dropTarget = Object().GetInParents<DropTarget>();
  // An item that starts inside a slot registers with it, so OnDropItem also fires for the initial
  // placement.
  if (_dropTarget) _dropTarget->PutObject(*this);
}

void DragItem::OnBeginDrag(PointerEvent&) {
  // Caught while it moves, it still goes back to where that movement began.
  if (_tween.IsRunning())
    _tween.Kill();
  else
    _startPosition = Object().Position();
  LiftToCanvas(Object());
  // The item hangs under the pointer and would be hit itself; this way the slot beneath it can be
  // found when the drag ends.
  if (_image) _image->raycastTarget = false;
}

void DragItem::OnDrag(PointerEvent& event) { FollowPointer(Object(), event); }

void DragItem::OnEndDrag(PointerEvent& event) {
  // The hit may be something inside the slot, such as the item lying there, so the search goes up
  // through the parents.
  Ref<DropTarget> target = event.hit ? event.hit->GetInParents<DropTarget>() : Ref<DropTarget>();
  if (target)
    MoveItem(_dropTarget, *target, *this);
  else
    GoBack();
  if (_image) _image->raycastTarget = true;
}

void DragItem::GoBack() {
  // Both positions are in the world, so they still hold after the change of parent. An item
  // without a slot stays under the canvas.
  if (_dropTarget) Object().SetParent(_dropTarget->Object());
  if (!_backAnimation) return Object().SetPosition(_startPosition);
  _tween = Tween::Run(this, Object().Position(), _startPosition, _backAnimationDuration,
                      [this](const Vec3& position) { Object().SetPosition(position); })
               .SetEase(_backAnimationEase);
}

void DragItem::MoveItem(Ref<DropTarget> from, DropTarget& to, DragItem& item) {
  Ref<DragItem> other = to.GetDragItem();
  // If A from slot 1 is dropped on B in slot 2, slot 1 gets B, slot 2 gets A, and then both items
  // move to their new places.
  if (other && other.Get() != &item && from) {
    from->PutObject(*other);
    to.PutObject(item);
    other->MoveToDropTarget(*from);
  } else {
    // Release comes first because both slots may be the same one; the other way round, an item
    // dropped on its own slot would leave it empty.
    if (from) from->Release();
    to.PutObject(item);
  }
  item.MoveToDropTarget(to);
}

// The shift is relative to the slot, so the item must already be its child, which PutObject has
// seen to.
void DragItem::MoveToDropTarget(DropTarget& slot) {
  _dropTarget = slot;
  _tween.Kill();  // on its way back, it has a new place now
  if (!_putAnimation) return Object().SetLocalPosition(slot.DropPositionShift());
  _tween = Tween::Run(this, Object().LocalPosition(), slot.DropPositionShift(), _putAnimationDuration,
                      [this](const Vec3& position) { Object().SetLocalPosition(position); })
               .SetEase(_putAnimationEase);
}

void DropTarget::Describe(FieldTable& table) {
  table.Field("dropPositionShift", &DropTarget::_dropPositionShift);
}

void DropTarget::PutObject(zr::DragItem& item) {
  _dragItem = item;
  item.Object().SetParent(Object());
  OnDropItem.SafetyInvoke(item, *this);
}

void DragAndDropItem::OnBeginDrag(PointerEvent& event) {
  if (_copy) return;  // the list has begun the drag already
  _copy = Copy(Ref<SceneObject>(Object()), Object().Parent());
  LiftToCanvas(*_copy);
  for (const Ref<Graphic>& graphic : _copy->GetAllInChildren<Graphic>(true)) graphic->raycastTarget = false;
  FollowPointer(*_copy, event);
  // Listeners can already get the copy through DraggedCopy.
  OnItemDragStart.SafetyInvoke(*this);
}

void DragAndDropItem::OnDrag(PointerEvent& event) {
  if (_copy) FollowPointer(*_copy, event);
}

void DragAndDropItem::OnEndDrag(PointerEvent&) {
  if (_copy) Destroy(_copy);
}

void DragAndDropItem::OnDisabled() {
  // Removes the copy if the item is switched off in the middle of a drag.
  if (_copy) Destroy(_copy);
}

void DragAndDropItemInScrollRect::Describe(FieldTable& table) {
  table.Field("scrollRect", &DragAndDropItemInScrollRect::_scrollRect, "none");
}

void DragAndDropItemInScrollRect::OnCreated() {
  _dragAndDropItem = Get<DragAndDropItem>();
  _dragAndDropItem->SetEnabled(false);
}

void DragAndDropItemInScrollRect::OnBeginDrag(PointerEvent& event) {
  float across = std::fabs(event.delta.x), along = std::fabs(event.delta.y);
  // A first step of (5, 3) scrolls and (3, 5) takes the item. (0, 1) scrolls too, being under
  // FILTER. A list that isn't horizontal leaves every drag to the item.
  _isScroll = _scrollRect->horizontal && (along < FILTER || across > along);
  if (_isScroll) return _scrollRect->OnBeginDrag(event);
  _dragAndDropItem->SetEnabled(true);
  _scrollRect->SetEnabled(false);
  // The item was switched off when the drag began, so the start is passed on by hand; should it
  // arrive twice, the item ignores the second.
  _dragAndDropItem->OnBeginDrag(event);
}

void DragAndDropItemInScrollRect::OnDrag(PointerEvent& event) {
  if (_isScroll) _scrollRect->OnDrag(event);
}

void DragAndDropItemInScrollRect::OnEndDrag(PointerEvent& event) {
  if (_isScroll) _scrollRect->OnEndDrag(event);
  _dragAndDropItem->SetEnabled(false);
  _scrollRect->SetEnabled(true);
}

}  // namespace zr
