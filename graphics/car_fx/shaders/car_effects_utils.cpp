/*
 * Finds the renderers and materials that make up a car's look and lets the shader effects switch
 * keywords on them or draw them out of sight. CollectRenderers has to run first, as the other
 * methods of CarShaderEffect work on the lists it fills and do nothing while these are empty.
 */
#include "graphics/car_fx/shaders/car_effects_utils.h"

#include "graphics/car_look/car_visual.h"
#include "graphics/car_look/paint/car_paint.h"
#include "platform/drawing/immediate.h"
#include "platform/drawing/material.h"
#include "platform/drawing/meshes/mesh.h"
#include "platform/drawing/textures/texture.h"
#include "rendering/shaders/buffer_interaction_constants.h"

namespace zr {

// The renderers must all exist, as they are used without a check. The plain material is left out,
// so no effect sets its keywords on it.
std::vector<std::shared_ptr<Material>> CarEffectsUtils::GetMaterials(
    std::span<const Ref<MeshRenderer>> renderers) {
  std::vector<std::shared_ptr<Material>> materials;
  for (const Ref<MeshRenderer>& renderer : renderers)
    for (size_t i = 0; i < renderer->MaterialCount(); ++i)
      if (renderer->MaterialAt(i) != Mesh::PlainMaterial()) materials.push_back(renderer->MaterialAt(i));
  return materials;
}

Color CarEffectsUtils::EffectColor(Color color) {
  constexpr Vec4 band = BufferInteractionConstants::lowConstants;
  // Alpha 0 becomes band.w and alpha 1 becomes band.x + band.w; the clamp keeps other values from
  // leaving that band.
  color.a = Clamp01(color.a) * band.x + band.w;
  return color;
}

// Pooled effects that hang on the car share their materials with others, so only its look is taken.
void CarShaderEffect::CollectRenderers() {
  const Ref<CarVisual> visual = Get<CarVisual>();
  const SceneObject& look = visual && visual->carPaint ? *visual->carPaint->Object().Parent() : Object();
  _meshRenderers = look.GetAllInChildren<MeshRenderer>(true);
  _materials = CarEffectsUtils::GetMaterials(_meshRenderers);
}

void CarShaderEffect::DrawUnseen() const {
  constexpr int size = 4;  // pixels
  const std::shared_ptr<RenderTexture> before = Immediate::Target();
  Immediate::SetTarget(std::make_shared<RenderTexture>(size, size));
  for (const Ref<MeshRenderer>& renderer : _meshRenderers)
    for (size_t i = 0; renderer && renderer->mesh && i < renderer->MaterialCount(); ++i)
      Immediate::Draw(
          *renderer->mesh, *renderer->MaterialAt(i),
          {.section = static_cast<int>(i), .properties = &renderer->properties, .keepsAlpha = true});
  // Gives later drawing its former target back.
  Immediate::SetTarget(before);
}

// Works on the materials themselves, so whatever else uses one of them changes too.
void CarShaderEffect::SetKeyword(ShaderId keyword, bool on) const {
  for (const std::shared_ptr<Material>& material : _materials) material->SetKeyword(keyword, on);
}

}  // namespace zr
