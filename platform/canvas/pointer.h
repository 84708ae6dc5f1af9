#pragma once

#include "platform/maths/maths.h"
#include "platform/scene/object.h"

namespace zr {

class Graphic;

// One touch on its way through the interface. Positions are pixels, y up, from the lower left corner of the
// screen.
struct PointerEvent {
  int finger = 0;
  Vec2 position;
  Vec2 pressPosition;
  Vec2 delta;                // since the last event
  float scroll = 0;          // wheel steps
  bool dragging = false;     // moved beyond the drag threshold since it was pressed
  Ref<SceneObject> hit;      // the topmost object under the pointer now
  Ref<SceneObject> pressed;  // the object whose press handler took it
  Ref<SceneObject> dragged;  // the object that receives the drag
};

// What a component can implement, beside Component, to receive touches. The topmost graphic under the finger
// is asked first, then its parents; each kind of event goes to the first object that implements it, and to
// all such components on that object.
class PointerDownHandler {
 public:
  virtual ~PointerDownHandler() = default;
  virtual void OnPointerDown(PointerEvent& event) = 0;
};
class PointerUpHandler {
 public:
  virtual ~PointerUpHandler() = default;
  virtual void OnPointerUp(PointerEvent& event) = 0;
};
class PointerClickHandler {
 public:
  virtual ~PointerClickHandler() = default;
  virtual void OnPointerClick(PointerEvent& event) = 0;
};
class PointerExitHandler {
 public:
  virtual ~PointerExitHandler() = default;
  virtual void OnPointerExit(PointerEvent& event) = 0;
};
class PointerScrollHandler {
 public:
  virtual ~PointerScrollHandler() = default;
  virtual void OnPointerScroll(PointerEvent& event) = 0;
};
class DropHandler {
 public:
  virtual ~DropHandler() = default;
  virtual void OnDrop(PointerEvent& event) = 0;
};
class DragHandler {
 public:
  virtual ~DragHandler() = default;
  virtual void OnBeginDrag(PointerEvent& event) = 0;
  virtual void OnDrag(PointerEvent& event) = 0;
  virtual void OnEndDrag(PointerEvent& event) = 0;
};

// Decides, beside a graphic or above it, whether touches may find it.
class RaycastFilter {
 public:
  virtual ~RaycastFilter() = default;
  virtual bool LetsCatch(Vec2 screen) const = 0;
};

// Turns the frame's touches into events. Scaled time doesn't matter here.
class Pointers {
 public:
  // The topmost graphic that catches touches there; none when the interface lets the touch through to the
  // scene.
  static Ref<Graphic> HitTest(Vec2 screen);

  static void SetDragThreshold(int pixels);  // starts at 10

  // The control that takes the keyboard, and that was tapped last.
  static Ref<SceneObject> Selected();
  static void Select(Ref<SceneObject> object);
};

}  // namespace zr
