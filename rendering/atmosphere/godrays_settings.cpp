/*
 * Builds the mesh of the rays and hands their look to the shader. GetMesh fills one mesh from a
 * seed and refills it when the settings differ from those last used. InitMaterial writes what
 * follows from the settings alone into a material, while Process writes the place of the box,
 * which moves with the camera, into the global shader values. Both read the box's size and shift,
 * so a change to these takes full effect only once both have run again.
 */
#include "rendering/atmosphere/godrays_settings.h"

#include "platform/drawing/material.h"
#include "platform/drawing/meshes/mesh.h"
#include "platform/drawing/textures/texture.h"
#include "platform/maths/random.h"

namespace zr {

template struct Registered<GodraysMeshGenerator>;
template struct Registered<GodraysSettings>;

namespace {

constexpr uint32_t verticesPerRay = 8;

void FillRays(Mesh& mesh, const GodraysMeshGenerator::Settings& settings) {
  Random random(static_cast<uint64_t>(settings.seed));
  const float inner = 1 - settings.fadeoutSize;
  mesh.Clear();
  for (int ray = 0; ray < settings.count; ++ray) {
    const auto first = static_cast<uint32_t>(mesh.vertices.size());
    const Vec3 position{random.Value(), random.Value(), random.Value()};
    // With a fadeoutSize of 0.25 the four columns lie at -1, -0.75, 0.75 and 1, with the weights
    // 0, 1, 1 and 0.
    for (const auto [across, weight] : {Vec2{-1, 0}, Vec2{-inner, 1}, Vec2{inner, 1}, Vec2{1, 0}})
      for (float along : {1.0f, -1.0f}) {
        mesh.vertices.push_back({position, {}, {across, along}});
        mesh.uvZw.push_back({weight, 0});
      }
    // Neighbouring quads share a column: the quad at 2 takes the triangles 2, 3, 5 and 5, 4, 2.
    for (uint32_t quad : {0, 2, 4})
      for (uint32_t corner : {0, 1, 3, 3, 2, 0}) mesh.indices.push_back(first + quad + corner);
  }
  // Drawn once per ray and repeated, so that its eight vertices agree. Colours are drawn last, so
  // switching them on moves no ray of the same seed.
  for (int ray = 0; ray < settings.count; ++ray)
    mesh.uv2.insert(mesh.uv2.end(), verticesPerRay, Vec4{random.Value(), random.Value() + 1, 0, 0});
  for (size_t first = 0; settings.includeColor && first < mesh.vertices.size(); first += verticesPerRay) {
    const uint32_t color = PackColor(settings.randomColorLookup.Evaluate(random.Value()));
    for (Vertex& vertex : std::span(mesh.vertices).subspan(first, verticesPerRay)) vertex.color = color;
  }
  mesh.Changed(Mesh::neverCulled);
}

}  // namespace

const std::shared_ptr<Mesh>& GodraysMeshGenerator::GetMesh() {
  // At most 65534 / 8 = 8191 rays. The clamped count is written back before the comparison, so it
  // is also what gets cached.
  settings.count = std::clamp<int>(settings.count, 0, maxVertexCount / verticesPerRay);
  if (_mesh && settings == _cachedSettings) return _mesh;
  if (!_mesh) _mesh = std::make_shared<Mesh>();
  _mesh->name = path;
  FillRays(*_mesh, _cachedSettings = settings);
  return _mesh;
}

void SpaceQuadController::Process(const SceneObject& camera) const {
  static const ShaderId addInId("_GodraysAddIn"), maddOutId("_GodraysMaddOut");
  // Counted in boxes: a camera at x = 100 that looks along x has its centre at 100 / 20 + 0.5 =
  // 5.5, and the box begins at (5.5 - 0.5) * 20 = 100 metres.
  const Vec3 center = camera.Position() / boxScale + camera.Forward() * cameraPosShift;
  Shader::Globals().Set(addInId, -center);
  Shader::Globals().Set(
      maddOutId, Vec4{(center.x - 0.5f) * boxScale, yPosition, (center.z - 0.5f) * boxScale, boxScale});
}

Vec2 GodraysSettings::FadeToMadd(float pos0, float pos1, float range) {
  // For 0.1, 0.2 and a range of 20 this gives 0.5 and -1: 0 at 2 metres, 1 at 4. If pos1 is the
  // smaller, the value falls with distance.
  const float slope = 1 / (pos1 - pos0);
  return {slope / range, -slope * pos0};
}

void GodraysSettings::InitMaterial(Material& material) {
  constexpr float shortestFade = 0.001f;
  material.Set("_Direction", direction);
  material.Set("_RayWidth", rayWidth);
  material.Set(Shader::MainTextureId(), texture);
  material.Set(Shader::MainColorId(), color);
  material.Set("_BlinkingVals", Vec4{blinkingSpeed * blinkingSpeedRandomness, blinkingSpeed, 0, 0});
  material.Set("_TextureVals", Vec4{1 / textureScale, textureSpeed / textureScale, 0, 0});
  // Keeps the two apart, since FadeToMadd divides by their difference. The setting itself is
  // changed.
  fadeClose = std::max(fadeClose, fadeCloseStart + shortestFade);
  // From the camera to the far side of the box, straight ahead: (0.5 + 0.5) * 20 = 20 metres.
  const float range = (spaceQuad.cameraPosShift + 0.5f) * spaceQuad.boxScale;
  const Vec2 close = FadeToMadd(fadeCloseStart, fadeClose, range), far = FadeToMadd(1, fadeFar, range);
  material.Set("_FadeOutVals", Vec4{close.x, close.y, far.x, far.y});
}

void GodraysMeshGenerator::Settings::Describe(FieldTable& table) {
  table.Field("Seed", &Settings::seed).Field("Count", &Settings::count);
  table.Field("FadeoutSize", &Settings::fadeoutSize).Field("IncludeColor", &Settings::includeColor);
  table.Field("RandomColorLookup", &Settings::randomColorLookup);
}

void GodraysMeshGenerator::Describe(FieldTable& table) {
  table.Field("settings", &GodraysMeshGenerator::settings);
}

void SpaceQuadController::Describe(FieldTable& table) {
  using S = SpaceQuadController;
  table.Field("CameraPosShift", &S::cameraPosShift).Field("BoxScale", &S::boxScale);
  table.Field("YPosition", &S::yPosition);
}

void GodraysSettings::Describe(FieldTable& table) {
  using S = GodraysSettings;
  table.Field("Color", &S::color).Field("RayWidth", &S::rayWidth).Field("Direction", &S::direction);
  table.Field("BlinkingSpeed", &S::blinkingSpeed);
  table.Field("BlinkingSpeedRandomness", &S::blinkingSpeedRandomness);
  table.Field("TextureScale", &S::textureScale).Field("TextureSpeed", &S::textureSpeed);
  table.Field("FadeCloseStart", &S::fadeCloseStart).Field("FadeClose", &S::fadeClose);
  table.Field("FadeFar", &S::fadeFar).Field("Shader", &S::shader).Field("Texture", &S::texture);
  table.Field("MeshGenerator", &S::meshGenerator).Field("SpaceQuad", &S::spaceQuad);
}

}  // namespace zr
