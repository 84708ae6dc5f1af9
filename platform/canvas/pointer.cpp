/*
 * Goes through the frame's touches one by one and turns each into calls on the components under
 * it. A finger's state lives in `fingers` from its first frame until it is lifted; RunPointers
 * works on a copy and stores it again, so what one finger changes in another's entry counts from
 * that one's next turn. A new touch passes Press, then Move; a later one Move, and Lift when it
 * ends. The objects are found by hit testing the canvases and climbing to the nearest parent with
 * the handler in question.
 */
#include "platform/canvas/pointer.h"

#include <map>
#include <ranges>
#include <utility>

#include "platform/canvas/canvas.h"
#include "platform/canvas/canvas_tree.h"
#include "platform/canvas/graphic.h"
#include "platform/canvas/quick_taps.h"
#include "platform/controls/button.h"
#include "platform/input/input.h"
#include "platform/scene/frame.h"
#include "platform/scene/object_tree.h"
#include "platform/scene/world.h"

namespace zr {

namespace {

// A finger on the screen.
struct Finger {
  PointerEvent event;
  Ref<SceneObject> click;    // gets the click when the finger is lifted over it
  Ref<SceneObject> drag;     // gets the drag once it begins
  Ref<SceneObject> entered;  // gets the exit
  bool waits = false;        // has moved while another finger drags the same
};

std::map<int, Finger> fingers;
Ref<SceneObject> selected;
int dragThreshold = 10;

template <class Handler>
Ref<SceneObject> FindHandler(Ref<SceneObject> from) {
  for (; from; from = from->Parent())
    if (from->Get<Handler>()) return from;
  return {};
}

// `object` is taken by value, since callers pass fields of the very event that handlers may write
// to. Whether a component is enabled is asked right before its call, so one handler can switch off
// the next. What a handler throws is logged, and the others still get the event.
template <class Handler>
void Send(Ref<SceneObject> object, PointerEvent& event, void (Handler::*method)(PointerEvent&)) {
  if (!object) return;
  for (Ref<Handler> handler : object->GetAll<Handler>()) {
    // The handler interfaces don't derive from Component, so this casts across to the other base.
    auto component = dynamic_cast<Component*>(handler.Get());
    if (!component || !component->IsEnabled()) continue;
    try {
      (handler.Get()->*method)(event);
    } catch (...) {
      LogHookError(*component, "touch");
    }
  }
}

void Press(Finger& finger) {
  PointerEvent& event = finger.event;
  // Without a Selectable this selects nothing, so a press beside the controls takes the keyboard
  // from the last one.
  Pointers::Select(FindHandler<Selectable>(event.hit));
  finger.click = FindHandler<PointerClickHandler>(event.hit);
  finger.drag = FindHandler<DragHandler>(event.hit);
  event.pressed = FindHandler<PointerDownHandler>(event.hit);
  Send(event.pressed, event, &PointerDownHandler::OnPointerDown);
}

// Only the finger that came last drags an object, or two would tear a list to and fro. Touches are in that order.
bool MayDrag(const Finger& finger) {
  const auto isOnSame = [&finger](const Touch& touch) {
    const auto other = fingers.find(touch.finger);
    return other != fingers.end() && other->second.drag == finger.drag;
  };
  // The finger itself must still be in `fingers`, which is why RunPointers erases it only after
  // Move. A new touch isn't stored yet, but its way is zero and can't pass the threshold, so it
  // doesn't get here.
  const auto last = std::ranges::find_if(std::views::reverse(Input::Touches()), isOnSame);
  return last->finger == finger.event.finger;
}

void Move(Finger& finger) {
  PointerEvent& event = finger.event;
  if (Ref<SceneObject> now = FindHandler<PointerExitHandler>(event.hit); now != finger.entered) {
    Ref<SceneObject> before = finger.entered;
    finger.entered = now;
    Send(before, event, &PointerExitHandler::OnPointerExit);
  }
  if (!finger.drag) return;
  // A newer finger has taken hold of the same object. If this one's way is still past the
  // threshold, the block below sets `waits`, and it can take over again once the newer one is
  // lifted.
  if (event.dragging && !MayDrag(finger)) {
    Send(event.dragged, event, &DragHandler::OnEndDrag);
    event.dragging = false;
    event.dragged = finger.click = {};
  }
  const Vec2 way = event.position - event.pressPosition;
  // Strictly more: with the threshold at 10, a way of (6, 8) has length 10 and is no drag yet,
  // while (6, 9) begins one.
  if (!event.dragging && Length(way) > static_cast<float>(dragThreshold)) {
    event.dragging = true;
    event.dragged = finger.drag;
    // What was pressed is let go, unless it is dragged itself.
    if (event.pressed != event.dragged) {
      finger.click = {};
      // With both `pressed` and `click` emptied, Lift sends no second OnPointerUp.
      Send(std::exchange(event.pressed, {}), event, &PointerUpHandler::OnPointerUp);
    }
    if (!MayDrag(finger)) {
      event.dragging = false;
      event.dragged = finger.click = {};
      finger.waits = true;
      return;
    }
    // What it takes over is a new swipe, to which its way until then only tells the direction.
    if (std::exchange(finger.waits, false)) event.pressPosition = event.position - ClampLength(way, 1);
    // What moves away below the other fingers isn't pressed by them.
    for (Finger& other : std::views::values(fingers))
      if (other.drag == finger.drag) other.click = {};
    Send(event.dragged, event, &DragHandler::OnBeginDrag);
  }
  // A drag that has just begun gets its first OnDrag in the same call.
  if (event.dragging && event.delta != Vec2{}) Send(event.dragged, event, &DragHandler::OnDrag);
}

// The order is up, then click or drop, then the end of the drag. A click needs the same handler
// object under the finger as at the press. A drag that kept its click, because it moves the
// pressed object itself, gives a click and no drop when lifted over it. A cancelled touch gives
// neither, but still lets go and ends its drag.
void Lift(Finger& finger, bool cancelled) {
  PointerEvent& event = finger.event;
  Send(event.pressed ? event.pressed : finger.click, event, &PointerUpHandler::OnPointerUp);
  if (!cancelled && finger.click && FindHandler<PointerClickHandler>(event.hit) == finger.click)
    Send(finger.click, event, &PointerClickHandler::OnPointerClick);
  else if (!cancelled && event.dragging)
    Send(FindHandler<DropHandler>(event.hit), event, &DropHandler::OnDrop);
  if (event.dragging) Send(event.dragged, event, &DragHandler::OnEndDrag);
}

void RunPointers(World&) {
  // Handlers may open a whole new interface: everything is looked up anew for each touch.
  for (const Touch& touch : std::vector<Touch>(Input::Touches())) {
    bool began = touch.phase == Touch::Phase::Began;
    // Touches that were down before ForgetPointers ran are ignored until they begin anew.
    if (!began && !fingers.contains(touch.finger)) continue;
    Finger finger = began ? Finger() : fingers[touch.finger];
    finger.event.finger = touch.finger;
    finger.event.delta = began ? Vec2{} : touch.position - finger.event.position;
    finger.event.position = touch.position;
    if (began) finger.event.pressPosition = touch.position;
    Ref<Graphic> hit = Pointers::HitTest(touch.position);
    finger.event.hit = hit ? Ref<SceneObject>(hit->Object()) : Ref<SceneObject>();
    if (began) {
      Press(finger);
      // Only the click is withheld: the press has been sent already, and the finger may still
      // drag.
      if (!QuickTaps::MayClick(touch.position, finger.click)) finger.click = {};
    }
    Move(finger);
    if (touch.phase == Touch::Phase::Ended || touch.phase == Touch::Phase::Cancelled) {
      fingers.erase(touch.finger);
      QuickTaps::Release(touch.position);
      Lift(finger, touch.phase == Touch::Phase::Cancelled);
    } else {
      fingers[touch.finger] = finger;
    }
  }
  if (Input::Scroll() != 0) {
    PointerEvent event;
    event.position = Input::ScrollPosition();
    event.scroll = Input::Scroll();
    if (Ref<Graphic> hit = Pointers::HitTest(event.position)) event.hit = hit->Object();
    Send(FindHandler<PointerScrollHandler>(event.hit), event, &PointerScrollHandler::OnPointerScroll);
  }
}

void ForgetPointers(World&) {
  fingers.clear();
  selected = {};
  dragThreshold = 10;
}

[[maybe_unused]] const bool pointersJoinTheFrame =
    JoinFrame(FramePhase::Pointers, &RunPointers) && JoinFrame(FramePhase::WorldStart, &ForgetPointers);

}  // namespace

// Goes from the last shown canvas to the first. One without an enabled Raycaster is passed over,
// so the touch can reach the canvases before it. The tree is built at the first test that needs it
// and stays with its canvas.
Ref<Graphic> Pointers::HitTest(Vec2 screen) {
  std::vector<Ref<Canvas>> shown = Canvas::Shown();
  for (size_t i = shown.size(); i-- > 0;) {
    Canvas& canvas = *shown[i];
    Ref<Raycaster> raycaster = canvas.Object().GetInParents<Raycaster>(true);
    if (!raycaster || !raycaster->IsEnabled()) continue;
    if (!canvas._tree) canvas._tree = std::make_unique<CanvasTree>(canvas);
    if (Graphic* hit = canvas._tree->HitTest(screen)) return hit;
  }
  return {};
}

// Negative values count as 0, at which the smallest movement begins a drag.
void Pointers::SetDragThreshold(int pixels) { dragThreshold = std::max(0, pixels); }

Ref<SceneObject> Pointers::Selected() { return selected; }
void Pointers::Select(Ref<SceneObject> object) { selected = object; }

}  // namespace zr
