#pragma once

#include <any>

#include "platform/animation/tween.h"
#include "platform/canvas/graphic.h"
#include "platform/canvas/pointer.h"
#include "platform/canvas/rectangle.h"
#include "platform/controls/scroll_view.h"

namespace zr {

class DropTarget;

// Something that the player drags from slot to slot. Dropped on a slot that is taken, the two change places; dropped
// elsewhere it goes back.
class DragItem : public Component, public DragHandler {
 public:
  static void Describe(FieldTable& table);

  std::any ItemData;  // whatever the owner attaches

  static void MoveItem(Ref<DropTarget> from, DropTarget& to, DragItem& item);
  void MoveToDropTarget(DropTarget& slot);

  void OnStarted() override;
  void OnBeginDrag(PointerEvent& event) override;
  void OnDrag(PointerEvent& event) override;
  void OnEndDrag(PointerEvent& event) override;

 private:
  void GoBack();

  bool _backAnimation = false, _putAnimation = false;
  float _backAnimationDuration = 0.25f, _putAnimationDuration = 0.25f;  // seconds
  Ease _backAnimationEase = Ease::OutQuad, _putAnimationEase = Ease::OutQuad;

  Ref<Image> _image;
  Vec3 _startPosition;  // in the world, where the drag began
  Tween _tween;
  Ref<DropTarget> _dropTarget;
};

// A slot for one item.
class DropTarget : public Component {
 public:
  static void Describe(FieldTable& table);

  Notification<DragItem&, DropTarget&> OnDropItem;

  void PutObject(DragItem& item);
  void Release() { _dragItem = {}; }
  Ref<zr::DragItem> GetDragItem() const { return _dragItem; }
  Vec3 DropPositionShift() const { return _dropPositionShift; }

 private:
  Vec3 _dropPositionShift;  // where the item rests
  Ref<zr::DragItem> _dragItem;
};

// An item of a list that drags a copy of itself. Switched off it does nothing.
class DragAndDropItem : public Component, public DragHandler {
 public:
  static void Describe(FieldTable&) {}
  Notification<DragAndDropItem&> OnItemDragStart;
  Ref<SceneObject> DraggedCopy() const { return _copy; }

  void OnBeginDrag(PointerEvent& event) override;
  void OnDrag(PointerEvent& event) override;
  void OnEndDrag(PointerEvent& event) override;
  void OnDisabled() override;

 private:
  Ref<SceneObject> _copy;
};

// Decides at the start of each drag whether the finger scrolls the list or takes the item.
class DragAndDropItemInScrollRect : public Component, public DragHandler {
 public:
  static constexpr float FILTER = 2;  // pixels of the first step
  static void Describe(FieldTable& table);

  void OnCreated() override;
  void OnBeginDrag(PointerEvent& event) override;
  void OnDrag(PointerEvent& event) override;
  void OnEndDrag(PointerEvent& event) override;

 private:
  Ref<ScrollView> _scrollRect;
  Ref<DragAndDropItem> _dragAndDropItem;
  bool _isScroll = false;
};

}  // namespace zr
