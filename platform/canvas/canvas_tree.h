#pragma once

#include <memory>
#include <vector>

#include "platform/canvas/layout.h"
#include "platform/canvas/painter.h"

namespace zr {

class Canvas;
class CanvasGroup;
class Fingerprint;
class Graphic;
class RaycastFilter;
class RectMask;
class Selectable;

// A flat list of the active objects below a root, in hierarchy order, with the components that the canvas needs cached.
class RectTree {
 public:
  struct Node {
    SceneObject* object = nullptr;
    LifeId life;
    uint64_t components = 0;  // a hash of the object's components, to notice additions and removals
    int parent = -1;
    size_t end = 0;  // after the last descendant
    AnchoredRect* rect = nullptr;
    Graphic* graphic = nullptr;
    CanvasGroup* group = nullptr;
    RectMask* mask = nullptr;
    Selectable* selectable = nullptr;
    LayoutGroup* layout = nullptr;
    ContentSizeFitter* sizeFitter = nullptr;
    AspectFitter* aspectFitter = nullptr;
    LayoutElement* element = nullptr;
    std::vector<RaycastFilter*> filters;

    Rect area;                 // around the pivot
    Matrix matrix;             // to pixels of the screen, or into the world
    std::optional<Rect> clip;  // pixels
    bool catches = true;       // the groups let touches through to it
  };

  explicit RectTree(AnchoredRect& root) : _root(root.Object()) {}

  void Refresh();  // updates the list where the hierarchy has changed
  void Place(const Rect& rootArea, const Matrix& rootMatrix = {});
  // Runs layouts and fitters, then computes positions.
  void Lay(const Rect& rootArea, const Matrix& rootMatrix = {});
  // Hashes everything that affects the picture.
  void Sign(Fingerprint& fingerprint) const;
  // Hashes what layouts depend on; positions are left out, so that scrolling causes no layout.
  void SignLayout(Fingerprint& fingerprint) const;
  bool HasLayouts() const { return _hasLayouts; }
  std::vector<Node>& Nodes() { return _nodes; }

 private:
  bool Matches(SceneObject& object, size_t& at) const;
  void Add(SceneObject& object, int parent);

  SceneObject& _root;
  std::vector<Node> _nodes;
  bool _hasLayouts = false;
};

// What a canvas draws and where touches meet it.
class CanvasTree {
 public:
  explicit CanvasTree(Canvas& canvas);

  void Update();  // layout and places, where something changed
  const CanvasDrawing& Draw();
  Graphic* HitTest(Vec2 screen);

 private:
  uint64_t Sign() const;
  uint64_t SignLayout() const;
  void Paint();
  // Finds out which groups, masks and tints hold for each node, and has the graphics painted if there is a painter.
  void PassDown(CanvasPainter* painter);
  Vec2 ToPixels(const Vec3& world) const;  // of a world canvas

  Canvas& _canvas;
  RectTree _tree;
  Matrix _matrix;
  float _pixelsPerUnit = 1;
  CanvasDrawing _drawing;
  uint64_t _laid = 0, _painted = 0;
};

}  // namespace zr
