/*
 * Merges the graphics below a group into one vertex list with an index list per texture, for
 * UIBatchRenderer to draw. InitializeChildren gathers the graphics, takes them out of their
 * canvas's drawing and listens for changes. A change marks the group and the renderer dirty, and
 * Rebuild then tessellates everything again in the group's space. UIBatchStateAnimation only
 * blends the group's colour between two states and leaves the geometry alone.
 */
#include "rendering/ui_batching/ui_batch.h"

#include <utility>

#include "platform/canvas/canvas.h"
#include "platform/canvas/graphic_watcher.h"
#include "platform/canvas/text/label.h"
#include "platform/core/log.h"
#include "platform/core/time.h"
#include "platform/core/world_state.h"
#include "rendering/ui_batching/ui_batch_renderer.h"

namespace zr {

template struct Registered<UIBatch>;
template struct Registered<UIBatchStateAnimation>;

namespace {

// Rebuild and LogThings share this one buffer, so triangles have to be used up before the next
// graphic is tessellated.
struct GraphicScratch {
  CanvasDrawing drawing;
};

// Holds until the next call.
const CanvasDrawing& TrianglesOf(Graphic& graphic, float pixelsPerUnit) {
  CanvasDrawing& drawing = WorldState<GraphicScratch>().drawing;
  GraphicWatcher::Tessellate(graphic, pixelsPerUnit, drawing);
  return drawing;
}

bool IsText(const Graphic& graphic) { return dynamic_cast<const Label*>(&graphic); }

}  // namespace

void UIBatch::InitializeChildren() {
  // Without this, graphics gathered before would be listed and subscribed a second time.
  ReleaseGraphics();
  Gather(Object());
  SetDirty();
}

// Goes depth first, a parent before its children, and that order becomes the order of the
// triangles. Disabled graphics and whole inactive branches are left out and not watched, so
// switching them on later takes another InitializeChildren.
void UIBatch::Gather(const SceneObject& object) {
  if (const Ref<Graphic> graphic = object.Get<Graphic>(); graphic && graphic->IsEnabled()) {
    _graphics.push_back(graphic);
    GraphicWatcher::OnChanged(*graphic).Add(this, &UIBatch::SetDirty);
    GraphicWatcher::SetCulled(*graphic, true);
  }
  for (const SceneObject* child : object.Children())
    if (child->IsActive()) Gather(*child);
}

void UIBatch::ReleaseGraphics() {
  // The list is emptied before the loop, so a second call finds nothing to release. Graphics
  // destroyed in the meantime are null and skipped.
  for (const Ref<Graphic>& graphic : std::exchange(_graphics, {})) {
    if (!graphic) continue;
    GraphicWatcher::OnChanged(*graphic).Remove(this, &UIBatch::SetDirty);
    GraphicWatcher::SetCulled(*graphic, false);
  }
}

void UIBatch::SetDirty() {
  _isDirty = true;
  UIBatchRenderer::SetDirty();
}

// The group's canvas stays enabled, because it is what lays the graphics out. It draws none of those that were gathered.
void UIBatch::OnEnabled() { UIBatchRenderer::Add(*this); }
// The graphics stay gathered and culled, so a disabled group disappears and its canvas does not
// draw them instead.
void UIBatch::OnDisabled() { UIBatchRenderer::Remove(*this); }

void UIBatch::Rebuild() {
  _vertices.clear();
  // The containers stay, with their textures and their order; one that is no longer used is just
  // empty.
  for (IndexContainer& container : _indexContainers) container.indices.clear();
  for (const Ref<Graphic>& graphic : _graphics) {
    if (!graphic || !graphic->IsActiveAndEnabled()) continue;
    // From local poses, so that it also holds while the group is scaled to nothing.
    Matrix toGroup;
    // Climbs from the graphic to the group and puts each parent's pose in front: a graphic G
    // inside P gives P * G. The group's own pose is left out.
    for (const SceneObject* object = &graphic->Object(); object && object != &Object();
         object = object->Parent().Get())
      toGroup =
          Matrix::Pose(object->LocalPosition(), object->LocalRotation(), object->LocalScale()) * toGroup;
    const CanvasDrawing& drawing = TrianglesOf(*graphic, pixelsPerUnit);
    for (const OverlayBatch& batch : drawing.batches) {
      std::vector<uint32_t>& indices = GetIndices(_indexContainers, batch.texture, IsText(*graphic));
      // The graphic's vertices are appended only after this loop, so the current size is their
      // offset: with 4 vertices present, indices 0 to 3 become 4 to 7.
      for (uint32_t index : std::span(drawing.indices).subspan(batch.firstIndex, batch.indexCount))
        indices.push_back(static_cast<uint32_t>(_vertices.size()) + index);
    }
    for (const OverlayVertex& vertex : drawing.vertices)
      _vertices.push_back(
          {toGroup.Point({vertex.position.x, vertex.position.y, 0}), {}, vertex.uv, vertex.color});
  }
  _isDirty = false;
}

// The texture alone is the key; isText matters only when a container is created. A new container
// can move the others, so a returned reference holds only until the next call.
std::vector<uint32_t>& UIBatch::GetIndices(std::vector<IndexContainer>& containers,
                                           const std::shared_ptr<Texture>& texture, bool isText) {
  const auto found = std::ranges::find(containers, texture, &IndexContainer::texture);
  return (found == containers.end() ? containers.emplace_back(texture, isText) : *found).indices;
}

Bounds UIBatch::GetBounds() const {
  // Starts at the first vertex, because starting at the origin would stretch the bounds to include
  // it. An empty group gets a point at zero.
  Bounds bounds{_vertices.empty() ? Vec3() : _vertices.front().position, {}};
  for (const Vertex& vertex : _vertices) bounds.Include(vertex.position);
  return bounds;
}

void UIBatch::LogThings() const {
  std::string lines;
  size_t total = 0;
  for (const Ref<Graphic>& graphic : _graphics) {
    if (!graphic) continue;
    // Graphics that are inactive by now are counted as well, so the total can exceed what Rebuild
    // produces.
    const size_t count = TrianglesOf(*graphic, pixelsPerUnit).vertices.size();
    lines += Format("\n'{0}'{1} \t\t vertices:{2}", graphic->Name(), IsText(*graphic) ? "(text)" : "", count);
    total += count;
  }
  LogInfo("Rebild '{0}' \t\t children:{1} \t\t vertices:{2}{3}", Name(), _graphics.size(), total, lines);
}

void UIBatch::Describe(FieldTable& table) {
  table.Field("Color", &UIBatch::color).Field("pixelsPerUnit", &UIBatch::pixelsPerUnit);
}

void UIBatchStateAnimation::OnCreated() {
  // Needs a UIBatch on the same object, since it is used without a check.
  _uiBatch = Get<UIBatch>();
  _uiBatch->color = enabledColor;
}

void UIBatchStateAnimation::OnLateFrame() {
  const float target = _targetEnabled ? 1 : 0;
  if (_t == target) return;
  const float duration = _targetEnabled ? enablingDuration : disablingDuration;
  // _t runs from 0, disabled, to 1, enabled. A change of state midway goes on from the current
  // value, and a duration of 0 jumps to the target instead of dividing by it.
  _t = duration > 0 ? MoveTowards(_t, target, Time::Delta() / duration) : target;
  _uiBatch->color = Lerp(disabledColor, enabledColor, _t);
}

void UIBatchStateAnimation::Describe(FieldTable& table) {
  using A = UIBatchStateAnimation;
  table.Field("Enabled", &A::enabledColor).Field("Disabled", &A::disabledColor);
  table.Field("EnablingDuration", &A::enablingDuration).Field("DisablingDuration", &A::disablingDuration);
}

}  // namespace zr
