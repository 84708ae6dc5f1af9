/*
 * Reads the look of a car's renderer back from its components, for painting without the shaders.
 * `Of` decides whether the renderer belongs to a car and notes which part it is, and the other
 * methods choose their source by that. A portrait holds a plain pointer, so the renderer must
 * outlive it.
 */
#include "graphics/car_look/car_portrait.h"

#include "graphics/car_look/car_windows.h"
#include "graphics/car_look/paint/car_paint.h"
#include "graphics/car_look/paint/car_visual_settings.h"
#include "graphics/car_look/wheels/car_wheels.h"
#include "platform/drawing/immediate.h"
#include "platform/drawing/renderer.h"

namespace zr {

std::optional<CarPortrait> CarPortrait::Of(const MeshRenderer& renderer) {
  CarPortrait portrait(renderer);
  portrait._paint = renderer.Get<CarPaint>();
  portrait._glass = renderer.Get<CarGlass>();
  portrait._wheels = renderer.Get<CarWheels>();
  if (portrait._paint && portrait._paint->SettingsShared())
    if (const auto map = portrait._paint->SettingsShared()->Paint().DecalsMap()) Immediate::TakeBack(*map);
  // Windows aren't stored: FinishAt recognises them by the absence of the other three parts.
  if (portrait._paint || portrait._glass || portrait._wheels || renderer.Get<CarWindows>()) return portrait;
  return {};
}

const Mesh& CarPortrait::GetMesh() const {
  // It is static so that the reference returned for a renderer without a mesh stays valid.
  static const Mesh none;
  const Ref<CarCompactMeshComponent> compact = _renderer->Get<CarCompactMeshComponent>();
  if (compact && compact->CompactMesh()) return *compact->CompactMesh()->GetMesh();
  return _renderer->mesh ? *_renderer->mesh : none;
}

CarPortrait::Finish CarPortrait::FinishAt(size_t section, const Vertex& vertex) const {
  constexpr Finish window{{0.09f, 0.15f, 0.24f, 1}, 1, 0.22f};
  if (_wheels) {
    const bool isRim = section == 1 && vertex.uv.y > 0;
    return {UnpackColor(vertex.color), isRim ? 0.9f : 0.15f, isRim ? 0.15f : 0};
  }
  if (!_paint && !_glass) return window;
  // The vertex colour is no colour here but picks the detail by its remainder, and `at` throws if
  // the list is too short for it.
  const CarPaintSettingsData& data =
      (_paint ? _paint->Details() : _glass->Details()).at(vertex.color % CarGlass::MaxDetailCount)->Data();
  // Gloss reaches zero at a roughness of 0.5. Roughness 0.2 with a reflection factor of 0.5 gives
  // 0.6 * 0.5 = 0.3.
  const float gloss = Clamp01(1 - 2 * data.roughness) * std::min(data.reflectionFactor, 1.0f);
  const float reflection = data.reflectionFactor * (1 - data.fresnelFactor);
  if (_glass) return {data.diffuseColor, gloss, reflection, data.diffuseColor.a};
  // The map is a borrowed pointer, valid as long as something else keeps the texture.
  return {{}, gloss, reflection, 0, _paint->SettingsShared()->Paint().DecalsMap().get()};
}

Matrix CarPortrait::PoseAt(const Vertex& vertex) const {
  // One mesh can hold several wheels, as each vertex carries its wheel's number in `uv.x`.
  return _wheels ? _wheels->RestToWorld(RoundToInt(vertex.uv.x)) : _renderer->Object().LocalToWorld();
}

}  // namespace zr
