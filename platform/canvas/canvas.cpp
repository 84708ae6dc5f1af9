#include "platform/canvas/canvas.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <memory_resource>

#include "platform/canvas/canvas_tree.h"
#include "platform/canvas/component_cast.h"
#include "platform/input/input.h"

namespace zr {

template struct Registered<Canvas>;
template struct Registered<CanvasScaler>;
template struct Registered<Raycaster>;
template struct Registered<CanvasGroup>;
template struct Registered<RectMask>;

namespace {

// In the order in which they were switched on, so that of equals the later lies above.
std::vector<Ref<Canvas>> enabledCanvases;

// The nearest canvas that this one lies in, if any.
const Canvas* Above(const Canvas& canvas) {
  for (Ref<SceneObject> object = canvas.Object().Parent(); object; object = object->Parent())
    if (const Canvas* above = FindOn<Canvas>(*object)) return above;
  return nullptr;
}

}  // namespace

Canvas::Canvas() = default;
Canvas::~Canvas() = default;

void Canvas::Describe(FieldTable& table) {
  table.Field("space", &Canvas::space);
  table.Field("sortingOrder", &Canvas::sortingOrder);
  table.Field("overrideSorting", &Canvas::overrideSorting);
}

bool Canvas::IsRoot() const { return !Above(*this); }

Canvas& Canvas::Root() const {
  const Canvas* root = this;
  while (const Canvas* above = Above(*root)) root = above;
  return const_cast<Canvas&>(*root);
}

int Canvas::EffectiveOrder() const {
  const Canvas* above = overrideSorting ? nullptr : Above(*this);
  return above ? above->EffectiveOrder() : sortingOrder;
}

float Canvas::PixelsPerUnit() const {
  const Canvas& root = Root();
  if (root.space == Space::World) return 1;
  const CanvasScaler* scaler = FindOn<CanvasScaler>(root.Object());
  return scaler && scaler->IsEnabled() ? scaler->PixelsPerUnit({static_cast<float>(Screen::Width()),
                                                                static_cast<float>(Screen::Height())})
                                       : 1;
}

namespace {

// Those of equal order stay as they were enabled.
template <class List>
void ListEnabledCanvases(List& enabled, bool onlyOnScreen = false) {
  std::erase_if(enabledCanvases, [](auto& canvas) { return !canvas; });
  const auto orderOf = [](const Ref<Canvas>& canvas) { return canvas->EffectiveOrder(); };
  for (const Ref<Canvas>& canvas : enabledCanvases) {
    // Either a root in the world or not shown at all. This spares a race server the search for the root.
    if (onlyOnScreen && canvas->space == Canvas::Space::World && !canvas->overrideSorting) continue;
    if (FindOn<AnchoredRect>(canvas->Object()) && (canvas->overrideSorting || canvas->IsRoot()))
      enabled.insert(std::ranges::upper_bound(enabled, orderOf(canvas), {}, orderOf), canvas);
  }
}

}  // namespace

std::vector<Ref<Canvas>> Canvas::Shown() {
  std::vector<Ref<Canvas>> shown;
  ListEnabledCanvases(shown);
  std::erase_if(shown, [](const Ref<Canvas>& canvas) { return canvas->Root().isHidden; });
  return shown;
}

// It runs several times in each frame, so the list lies on the stack.
void Canvas::ForceUpdate(bool onlyOnScreen) {
  std::array<std::byte, 1024> room;
  std::pmr::monotonic_buffer_resource memory(room.data(), room.size());
  std::pmr::vector<Ref<Canvas>> shown(&memory);
  ListEnabledCanvases(shown, onlyOnScreen);
  for (const Ref<Canvas>& canvas : shown) {
    if (onlyOnScreen && canvas->Root().space == Space::World) continue;
    if (!canvas->_tree) canvas->_tree = std::make_unique<CanvasTree>(*canvas);
    canvas->_tree->Update();
  }
}

const CanvasDrawing& Canvas::Drawing() {
  if (!_tree) _tree = std::make_unique<CanvasTree>(*this);
  return _tree->Draw();
}

void Canvas::OnEnabled() { enabledCanvases.push_back(this); }

void Canvas::OnDisabled() { std::erase(enabledCanvases, Ref<Canvas>(this)); }

void CanvasScaler::Describe(FieldTable& table) {
  table.Field("reference", &CanvasScaler::reference);
  table.Field("match", &CanvasScaler::match).Field("leastWidth", &CanvasScaler::leastWidth);
}

float CanvasScaler::PixelsPerUnit(Vec2 screen) const {
  if (reference.x <= 0 || reference.y <= 0 || screen.x <= 0 || screen.y <= 0) return 1;
  // Halfway between twice and half the size lies the same size: the blend is of powers.
  const float blend =
      std::exp2(LerpUnclamped(std::log2(screen.x / reference.x), std::log2(screen.y / reference.y), match));
  return leastWidth > 0 ? std::min(blend, screen.x / (reference.x * leastWidth)) : blend;
}

void Raycaster::Describe(FieldTable&) {}

void CanvasGroup::Describe(FieldTable& table) {
  table.Field("alpha", &CanvasGroup::alpha);
  table.Field("interactable", &CanvasGroup::interactable);
  table.Field("blocksRaycasts", &CanvasGroup::blocksRaycasts);
  table.Field("ignoreParentGroups", &CanvasGroup::ignoreParentGroups);
}

void RectMask::Describe(FieldTable&) {}

}  // namespace zr
