/*
 * Lays out, paints and hit-tests one canvas over a flat list of its active objects, in which
 * parents precede their children and each subtree is one unbroken run. Update refreshes the list,
 * computes areas and matrices from the root down, and runs layouts only when the hash of their
 * inputs has changed. Draw and HitTest both start with Update and share PassDown, which hands
 * groups, masks and tints down the list: with a painter it paints, without one it only leaves
 * behind what HitTest reads. Draw repaints only when the hash of the picture has changed.
 */
#include "platform/canvas/canvas_tree.h"

#include <algorithm>

#include "platform/canvas/canvas.h"
#include "platform/canvas/canvas_renderer.h"
#include "platform/canvas/component_cast.h"
#include "platform/canvas/graphic.h"
#include "platform/canvas/graphic_watcher.h"
#include "platform/controls/button.h"
#include "platform/drawing/camera.h"
#include "platform/input/input.h"
#include "platform/scene/fingerprint.h"

namespace zr {

namespace {

// The factor makes the order of the components count as well, so swapping two of them also changes
// the hash.
uint64_t SignOfComponents(const SceneObject& object) {
  uint64_t sign = 0;
  for (const Component* component : object.Components())
    sign = sign * 31 + (static_cast<uint64_t>(component->Life().slot) << 32 | component->Life().generation);
  return sign;
}

// A canvas of its own, which draws for itself.
bool IsLifted(const SceneObject& object) {
  const Canvas* canvas = FindOn<Canvas>(object);
  return canvas && canvas->IsEnabled() && canvas->overrideSorting;
}

// The upright box around the four transformed corners. All four are needed, because a rotation can
// make any of them the outermost; a square of 100 turned by 45 degrees gets a box of about 141.
Rect BoxOf(const Matrix& matrix, const Rect& rect) {
  Vec2 min{INFINITY, INFINITY}, max{-INFINITY, -INFINITY};
  for (float x : {rect.x, rect.Right()})
    for (float y : {rect.y, rect.Top()}) {
      Vec3 corner = matrix.Point({x, y, 0});
      min = {std::min(min.x, corner.x), std::min(min.y, corner.y)};
      max = {std::max(max.x, corner.x), std::max(max.y, corner.y)};
    }
  return {min.x, min.y, max.x - min.x, max.y - min.y};
}

// Rectangles that don't meet give a size of 0, not a negative one: 0 to 10 and 20 to 30 would have
// a width of 10 - 20.
Rect Overlap(const Rect& a, const Rect& b) {
  float x = std::max(a.x, b.x), y = std::max(a.y, b.y);
  return {x, y, std::max(0.0f, std::min(a.Right(), b.Right()) - x),
          std::max(0.0f, std::min(a.Top(), b.Top()) - y)};
}

}  // namespace

// Walks the hierarchy in the same order as Add, with `at` as the next entry to compare. After a
// match it stands just behind the subtree.
bool RectTree::Matches(SceneObject& object, size_t& at) const {
  if (at >= _nodes.size()) return false;
  const Node& node = _nodes[at++];
  if (node.object != &object || node.life != object.Life() || node.components != SignOfComponents(object))
    return false;
  for (SceneObject* child : object.Children())
    if (child->IsActive() && !Matches(*child, at)) return false;
  // When the last children are gone, every comparison above still succeeds, but the recorded end
  // lies further on.
  return node.end == at;
}

void RectTree::Add(SceneObject& object, int parent) {
  auto index = static_cast<int>(_nodes.size());
  Node node;
  node.object = &object;
  node.life = object.Life();
  node.components = SignOfComponents(object);
  node.parent = parent;
  for (Component* component : object.Components()) {
    // The first component of a kind wins and later ones are ignored. Filters are all collected,
    // since each of them can refuse a touch.
    auto take = [&](auto& place) {
      if (!place) place = CastTo<std::remove_pointer_t<std::remove_reference_t<decltype(place)>>>(*component);
    };
    take(node.rect), take(node.graphic), take(node.group), take(node.mask), take(node.selectable),
        take(node.layout);
    take(node.sizeFitter), take(node.aspectFitter), take(node.element);
    if (auto filter = CastTo<RaycastFilter>(*component)) node.filters.push_back(filter);
  }
  // A LayoutElement alone doesn't count: it is an input to layouts, with nothing of its own to
  // run.
  _hasLayouts = _hasLayouts || node.layout || node.sizeFitter || node.aspectFitter;
  _nodes.push_back(std::move(node));
  for (SceneObject* child : object.Children())
    if (child->IsActive()) Add(*child, index);
  // Written through the index, because adding the children may have moved the nodes in memory.
  _nodes[index].end = _nodes.size();
}

// Any difference rebuilds the whole list, because `parent` and `end` are positions in it. New
// nodes have no area or matrix yet, so Place has to follow.
void RectTree::Refresh() {
  size_t at = 0;
  if (!_nodes.empty() && Matches(_root, at) && at == _nodes.size()) return;
  _nodes.clear();
  _hasLayouts = false;
  Add(_root, -1);
}

// One pass forwards is enough, since a parent's area and matrix are final before its children are
// reached.
void RectTree::Place(const Rect& rootArea, const Matrix& rootMatrix) {
  for (Node& node : _nodes) {
    if (node.parent < 0) {
      node.area = rootArea;
      node.matrix = rootMatrix;
      continue;
    }
    const Node& parent = _nodes[node.parent];
    node.area = {};
    if (node.rect) {
      node.rect->PlaceIn(parent.area);
      const AnchoredRect& rect = *node.rect;
      Vec2 size{parent.area.width * (rect.anchorMax.x - rect.anchorMin.x) + rect.sizeDelta.x,
                parent.area.height * (rect.anchorMax.y - rect.anchorMin.y) + rect.sizeDelta.y};
      // With a parent 200 wide, anchors at 0 and 1, a sizeDelta of -20 and the pivot at 0.5, the
      // width is 180 and the area reaches from -90 to 90.
      node.area = {-rect.pivot.x * size.x, -rect.pivot.y * size.y, size.x, size.y};
    }
    const SceneObject& object = *node.object;
    Vec3 scale = object.LocalScale();
    // The pressed scale goes into the matrix only. The object's own scale and the area stay as
    // they are, so a press causes no new layout through them.
    if (node.selectable && node.selectable->IsPressed()) scale = scale * node.selectable->pressedScale;
    // Without rotation and scale only the origin moves, which saves a matrix product for such
    // objects.
    if (object.LocalRotation() == Quat{} && scale == Vec3::One()) {
      node.matrix = parent.matrix;
      Vec3 place = parent.matrix.Point(object.LocalPosition());
      node.matrix.m[3][0] = place.x, node.matrix.m[3][1] = place.y, node.matrix.m[3][2] = place.z;
    } else {
      node.matrix = parent.matrix * Matrix::Pose(object.LocalPosition(), object.LocalRotation(), scale);
    }
  }
}

void RectTree::Lay(const Rect& rootArea, const Matrix& rootMatrix) {
  Place(rootArea, rootMatrix);
  if (!_hasLayouts) return;
  // The whole tree is done horizontally before anything is done vertically, so that heights can
  // depend on finished widths. The second Place then carries the changed rectangles into areas and
  // matrices.
  for (Axis axis : {Axis::Horizontal, Axis::Vertical})
    for (Node& node : _nodes) {
      if (!node.rect) continue;
      if (node.sizeFitter && node.sizeFitter->IsEnabled()) node.sizeFitter->Apply(*node.rect, axis);
      if (node.aspectFitter && node.aspectFitter->IsEnabled()) node.aspectFitter->Apply(*node.rect, axis);
      if (node.layout && node.layout->IsEnabled()) node.layout->Arrange(axis);
    }
  Place(rootArea, rootMatrix);
}

void RectTree::Sign(Fingerprint& fingerprint) const {
  for (const Node& node : _nodes) {
    const SceneObject& object = *node.object;
    fingerprint.Add(node.life).Add(object.LocalRotation()).Add(object.LocalScale()).Add(node.area);
    // The root's position is already part of the matrix that CanvasTree adds to the hash.
    if (node.parent >= 0) fingerprint.Add(object.LocalPosition());
    if (node.graphic)
      node.graphic->Sign(fingerprint.Add(node.graphic->IsEnabled())
                             .Add(GraphicWatcher::IsCulled(*node.graphic))
                             .Add(node.graphic->color)
                             .Add(node.graphic->material.get()));
    if (node.group)
      fingerprint.Add(node.group->alpha).Add(node.group->interactable).Add(node.group->ignoreParentGroups);
    if (node.selectable) fingerprint.Add(node.selectable->interactable).Add(node.selectable->IsPressed());
    if (node.mask) fingerprint.Add(node.mask->IsEnabled());
  }
}

void RectTree::SignLayout(Fingerprint& fingerprint) const {
  for (const Node& node : _nodes) {
    fingerprint.Add(node.life).Add(node.area.width).Add(node.area.height);
    if (node.graphic) node.graphic->Sign(fingerprint.Add(node.graphic->IsEnabled()));
    if (node.layout) fingerprint.Add(node.layout->IsEnabled()).AddFields(*node.layout);
    const Component* sizing[] = {node.sizeFitter, node.aspectFitter, node.element};
    for (const Component* component : sizing)
      if (component) fingerprint.Add(component->IsEnabled()).AddFields(*component);
  }
}

// The canvas's object must have an AnchoredRect, which is dereferenced here. The canvas owns this
// tree, so the reference to it stays valid.
CanvasTree::CanvasTree(Canvas& canvas) : _canvas(canvas), _tree(*canvas.Get<AnchoredRect>()) {}

// Without a camera all points fall on the origin. Update then measures a distance of 0 and uses a
// scale of 1.
Vec2 CanvasTree::ToPixels(const Vec3& world) const {
  Ref<Camera> camera = _canvas.camera ? _canvas.camera : Camera::Main();
  if (!camera) return {};
  Vec3 pixel = camera->WorldToScreen(world);
  return {pixel.x, pixel.y};
}

uint64_t CanvasTree::Sign() const {
  Fingerprint fingerprint;
  fingerprint.Add(_matrix).Add(_pixelsPerUnit).Add(TextureAtlas::Instance().Generation());
  // Without a CanvasRenderer the vertices of a world canvas are projected through the camera, so a
  // camera movement makes them stale. With one they are local to the canvas, and the camera counts
  // only through the pixel scale.
  if (_canvas.Root().space == Canvas::Space::World && !_canvas.Get<CanvasRenderer>())
    if (Ref<Camera> camera = _canvas.camera ? _canvas.camera : Camera::Main())
      fingerprint.Add(camera->View()).Add(camera->Projection());
  _tree.Sign(fingerprint);
  return fingerprint.Value();
}

uint64_t CanvasTree::SignLayout() const {
  Fingerprint fingerprint;
  _tree.SignLayout(fingerprint);
  return fingerprint.Value();
}

void CanvasTree::Update() {
  AnchoredRect& rect = *_canvas.Get<AnchoredRect>();
  rect.Place();
  _matrix = _canvas.Object().LocalToWorld();
  if (_canvas.Root().space == Canvas::Space::Screen) {
    _pixelsPerUnit = _canvas.PixelsPerUnit();
    // Moves the origin from the centre of the screen to its corner: at a width of 1920, x = 0
    // becomes pixel 960.
    _matrix.m[3][0] += static_cast<float>(Screen::Width()) / 2;
    _matrix.m[3][1] += static_cast<float>(Screen::Height()) / 2;
  } else {
    // Texts keep their bitmaps while they come nearer, up to twice the size.
    float pixels = Distance(ToPixels(_matrix.Point({})), ToPixels(_matrix.Point({0, 1, 0})));
    // Rounds up to a power of two: a unit that covers 70 pixels gives 128, and so does each size
    // up to 128. The hash of the picture thus sees few changes of scale while the camera moves.
    _pixelsPerUnit = pixels > 0 ? std::exp2(std::ceil(std::log2(pixels))) : 1;
  }
  _tree.Refresh();
  _tree.Place(rect.LocalRect(), _matrix);
  if (!_tree.HasLayouts() || SignLayout() == _laid) return;
  _tree.Lay(rect.LocalRect(), _matrix);
  // Hashed again because Lay changes the sizes that go into the hash. The value from before would
  // cause another layout in the next update.
  _laid = SignLayout();
}

const CanvasDrawing& CanvasTree::Draw() {
  Update();
  // Twice when the atlas started anew meanwhile: what was painted first lost its place there.
  for (int attempt = 0; attempt < 2 && Sign() != _painted; ++attempt) {
    // Taken before painting, so that an atlas that starts anew during Paint makes the next
    // comparison fail.
    _painted = Sign();
    Paint();
  }
  return _drawing;
}

void CanvasTree::Paint() {
  _drawing.vertices.clear();
  _drawing.indices.clear();
  _drawing.batches.clear();
  // CanvasRenderer compares this number to learn that it has to copy the drawing again.
  ++_drawing.version;
  CanvasPainter painter(_drawing);
  painter.pixelsPerUnit = _pixelsPerUnit;
  if (_canvas.Get<CanvasRenderer>())
    painter.project = [toLocal = Inverse(_matrix)](Vec3 world) {
      const Vec3 local = toLocal.Point(world);
      return Vec2{local.x, local.y};
    };
  else if (_canvas.Root().space == Canvas::Space::World)
    painter.project = [this](Vec3 world) { return ToPixels(world); };
  PassDown(&painter);
}

void CanvasTree::PassDown(CanvasPainter* painter) {
  // Clips are upright boxes in screen pixels, which don't fit projected points. Without a painter
  // the caller is HitTest, which has already turned world canvases away.
  const bool masksCut = !painter || !painter->project;
  struct Inherited {
    float alpha = 1;
    bool interactable = true, catches = true;
    Color tint;
    std::optional<Rect> clip;
  };
  std::vector<RectTree::Node>& nodes = _tree.Nodes();
  // Shared by all canvases to keep its memory between calls. PassDown must therefore not be
  // entered again while a graphic paints.
  static std::vector<Inherited> inherited;
  inherited.assign(nodes.size(), {});
  for (size_t i = 0; i < nodes.size();) {
    RectTree::Node& node = nodes[i];
    Inherited& own = inherited[i];
    if (node.parent >= 0) {
      // A lifted canvas draws and catches for itself, so its whole subtree is skipped and closed
      // to touches here. The root is exempt, or a lifted canvas would skip itself in its own tree.
      if (IsLifted(*node.object)) {
        for (size_t below = i; below < node.end; ++below) nodes[below].catches = false;
        i = node.end;
        continue;
      }
      own = inherited[node.parent];
    }
    if (node.group && node.group->IsEnabled()) {
      // Drops what the groups above have set before this group's own values apply: 0.5 below 0.5
      // gives 0.25, but 0.5 with this flag. Tint and clip are still inherited.
      if (node.group->ignoreParentGroups) own.alpha = 1, own.interactable = own.catches = true;
      own.alpha *= node.group->alpha;
      own.interactable = own.interactable && node.group->interactable;
      own.catches = own.catches && node.group->blocksRaycasts;
    }
    if (painter && node.selectable && node.selectable->IsEnabled()) {
      Color tint = node.selectable->Tint(own.interactable);
      // Goes on to everything below the control, not just to its own graphic.
      own.tint = {own.tint.r * tint.r, own.tint.g * tint.g, own.tint.b * tint.b, own.tint.a * tint.a};
    }
    node.catches = own.catches;
    node.clip = own.clip;
    if (painter && node.graphic && node.graphic->IsEnabled() && own.alpha > 0 &&
        !GraphicWatcher::IsCulled(*node.graphic)) {
      // One painter serves all graphics, so each of these fields is set anew to keep values of the
      // previous graphic out.
      painter->toPixels = node.matrix;
      painter->area = node.area;
      painter->alpha = own.alpha;
      painter->tint = own.tint;
      painter->clip = own.clip;
      painter->material = node.graphic->material;
      painter->lower = {};
      painter->slant = 0;
      node.graphic->Paint(*painter);
    }
    // Comes after the node's own clip is stored and its graphic painted, so the mask cuts only its
    // descendants. Nested masks leave the overlap of their boxes.
    if (node.mask && node.mask->IsEnabled() && masksCut) {
      Rect box = BoxOf(node.matrix, node.area);
      own.clip = own.clip ? Overlap(*own.clip, box) : box;
    }
    ++i;
  }
}

Graphic* CanvasTree::HitTest(Vec2 screen) {
  if (_canvas.Root().space == Canvas::Space::World) return nullptr;
  Update();
  PassDown(nullptr);
  std::vector<RectTree::Node>& nodes = _tree.Nodes();
  // Runs backwards because later nodes are painted over earlier ones, so the first hit is the
  // topmost.
  for (size_t i = nodes.size(); i-- > 0;) {
    const RectTree::Node& node = nodes[i];
    if (!node.graphic || !node.graphic->raycastTarget || !node.graphic->IsEnabled() || !node.catches)
      continue;
    if (node.clip && !node.clip->Contains(screen)) continue;
    // The clip is compared in screen pixels, but the area in the node's own space, so that rotated
    // and scaled graphics are hit where they appear.
    Vec3 local = Inverse(node.matrix).Point({screen.x, screen.y, 0});
    if (!node.area.Contains({local.x, local.y}) || !node.graphic->Catches({local.x, local.y})) continue;
    // Filters on the node and on all its ancestors have to agree. If one refuses, the search goes
    // on with the graphics that lie beneath.
    bool let = true;
    for (int above = static_cast<int>(i); let && above >= 0; above = nodes[above].parent)
      for (const RaycastFilter* filter : nodes[above].filters) let = let && filter->LetsCatch(screen);
    if (let) return node.graphic;
  }
  return nullptr;
}

}  // namespace zr
