#pragma once

#include <memory>
#include <vector>

#include "platform/canvas/rectangle.h"

namespace zr {

class Camera;
class CanvasTree;
struct CanvasDrawing;

// The root of a piece of interface. It draws the graphics below it in hierarchy order, in few calls, and
// builds them anew only when something changed. A canvas below another one counts only with `overrideSorting`:
// then it lifts what is below it to its own place in the order.
//
// The world space of a screen canvas is the screen: one unit is a pixel, the origin its centre. A world
// canvas stands in the scene like any object, and its units are metres times its object's scale.
class Canvas : public Component {
 public:
  enum class Space { Screen, World };

  static void Describe(FieldTable& table);
  Canvas();
  ~Canvas() override;

  Space space = Space::Screen;
  int sortingOrder = 0;          // higher ones lie above, and get touches first
  bool overrideSorting = false;  // only below another canvas
  bool isHidden = false;  // it is laid out all the same, but what lies below is neither drawn nor touched
  Ref<Camera> camera;     // of a world canvas; null: the scene's main camera

  bool IsRoot() const;
  Canvas& Root() const;
  int EffectiveOrder() const;
  float PixelsPerUnit() const;  // of the root, 1 in the world

  // Lays out and places every canvas at once, for code that has to measure right after a change. `onlyOnScreen` leaves
  // out those in the world.
  static void ForceUpdate(bool onlyOnScreen = false);
  // The canvases that are shown, from the lowest to the topmost.
  static std::vector<Ref<Canvas>> Shown();
  // Returns the canvas's current geometry. It is rebuilt only if something has changed since the last call.
  const CanvasDrawing& Drawing();

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  friend class Pointers;
  std::unique_ptr<CanvasTree> _tree;
};

// Fits a screen canvas to the display: a layout made for the reference size keeps its proportions on every
// other one.
class CanvasScaler : public Component {
 public:
  static void Describe(FieldTable& table);

  Vec2 reference{1920, 1080};  // canvas units
  float match = 1;             // 0 keeps the reference width, 1 its height, between them a blend
  float leastWidth =
      0.75f;  // of the reference width: so much is always shown, on narrow displays at a smaller scale

  float PixelsPerUnit(Vec2 screen) const;
};

// Lets the controls of its canvas, and of canvases below without one of their own, receive touches while
// enabled.
class Raycaster : public Component {
 public:
  static void Describe(FieldTable& table);
};

// Fades and locks everything below it.
class CanvasGroup : public Component {
 public:
  static void Describe(FieldTable& table);

  float alpha = 1;
  bool interactable = true;    // controls below it act as if they were switched off
  bool blocksRaycasts = true;  // touches find what is below it
  bool ignoreParentGroups = false;
};

// Cuts off what its descendants draw and catch outside its rectangle. Its own graphic is not cut. Does nothing
// on a world canvas.
class RectMask : public Component {
 public:
  static void Describe(FieldTable& table);
};

}  // namespace zr
