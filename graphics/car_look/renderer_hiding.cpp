#include "graphics/car_look/renderer_hiding.h"

#include <utility>

#include "foundation/dev/game_profiler.h"
#include "foundation/objects/object_extensions.h"
#include "platform/drawing/renderer.h"
#include "platform/scene/object_tree.h"
#include "race/car/controller/car_controller.h"

namespace zr {

namespace {

// Beside a renderer that has been hidden.
struct HiddenRenderer : Component {
  unsigned reasons = 0;  // one bit for each
  bool wasEnabled = false;
};

// Those in the pool too, since a car may go there or come from there in between.
void SwitchCars(bool on) {
  for (const Ref<CarController>& car : World::Current().FindAll<CarController>(true))
    for (const Ref<MeshRenderer>& renderer : car->Object().GetAllInChildren<MeshRenderer>(true))
      SetHidden(*renderer, HideReason::Profiler, !on);
}
[[maybe_unused]] const bool hasCarsSwitch = (GameProfiler::AddSwitch("cars", &SwitchCars), true);

}  // namespace

void SetHidden(Renderer& renderer, HideReason reason, bool hidden) {
  if (!hidden && !renderer.Get<HiddenRenderer>()) return;
  if (ObjectTree::IsDying(renderer.Object())) return;  // it may fade out while the player leaves
  HiddenRenderer& state = *GetOrCreate<HiddenRenderer>(Ref(renderer));
  if (!state.reasons) state.wasEnabled = renderer.IsEnabled();
  const unsigned bit = 1u << static_cast<int>(reason);
  state.reasons = hidden ? state.reasons | bit : state.reasons & ~bit;
  renderer.SetEnabled(!state.reasons && state.wasEnabled);
}

void CarVisualHider::SetVisible(bool visible) {
  if (std::exchange(_isVisible, visible) == visible) return;
  if (const Ref<SceneObject> geometry = GetFirstChildByName(Object(), "geometry"); geometry && !visible)
    _items = geometry->GetAllInChildren<MeshRenderer>(true);
  for (const Ref<MeshRenderer>& renderer : _items)
    if (renderer) SetHidden(*renderer, HideReason::Respawn, !visible);
}

}  // namespace zr
