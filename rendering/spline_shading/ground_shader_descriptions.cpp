/*
 * Works out the light and the ground colour at a ray hit from the material of the ground that was
 * hit. Validate marks the descriptions that cannot be used, and Sample picks the first usable one
 * for the material's shader. It then interpolates the mesh attributes at the hit, reads the
 * textures on the CPU and multiplies in the colours. GetShaders runs the validation, also when the
 * asset is restored, so it must run again after descriptions change.
 */
#include "rendering/spline_shading/ground_shader_descriptions.h"

#include "platform/core/log.h"
#include "platform/drawing/material.h"
#include "platform/drawing/meshes/mesh.h"
#include "platform/drawing/textures/texture.h"
#include "platform/physics/physics.h"
#include "rendering/materials/color_maths.h"

namespace zr {

template struct Registered<GroundShaderDescriptionsForSplineShadowing>;

namespace {

struct SurfacePoint {
  Vec2 uv, lightmapUv;
  Color color;
};

// The attributes of the hit triangle, interpolated at the hit point.
SurfacePoint SurfaceAt(const RayHit& hit, const Mesh& mesh) {
  // A hit without a valid triangle gets the default surface, with zero coordinates and a white
  // colour that leaves the products in Sample unchanged.
  if (hit.triangle < 0 || static_cast<size_t>(hit.triangle) >= mesh.indices.size() / 3) return {};
  const uint32_t* corners = &mesh.indices[3 * static_cast<size_t>(hit.triangle)];
  // Vertices are stored in the object's own space, so the hit point has to be brought there first.
  const Vec3 point = hit.collider->Object().WorldToLocal().Point(hit.point);
  const auto toCorner = [&](int i) { return mesh.vertices[corners[i % 3]].position - point; };
  float areas[3], total = 0;  // of the parts that lie opposite each corner
  // The cross product's length is twice the area, but the factor cancels out in the weights. Areas
  // of 1, 1 and 2 give weights of 0.25, 0.25 and 0.5, so the nearer a corner is, the more it
  // counts.
  for (int i = 0; i < 3; ++i) total += areas[i] = Length(Cross(toCorner(i + 1), toCorner(i + 2)));
  // A triangle without area would cause a division by zero below.
  if (total == 0) return {};
  // The sum has to start from zero, since a default colour is white.
  SurfacePoint surface{.color = {0, 0, 0, 0}};
  for (int i = 0; i < 3; ++i) {
    const float weight = areas[i] / total;
    surface.uv += mesh.vertices[corners[i]].uv * weight;
    surface.color = surface.color + UnpackColor(mesh.vertices[corners[i]].color) * weight;
    if (!mesh.uv2.empty())
      surface.lightmapUv += Vec2{mesh.uv2[corners[i]].x, mesh.uv2[corners[i]].y} * weight;
  }
  return surface;
}

Color SampleBilinear(const Texture& texture, Vec2 uv) {
  const auto wrapped = [&](float place, int size) {
    const int index = ToInt(place);
    // Adding the size before the second remainder handles negative indices, which C++ leaves
    // negative: with 4 texels, -1 becomes 3.
    return texture.wrap == Texture::Wrap::Clamp ? std::clamp(index, 0, size - 1)
                                                : (index % size + size) % size;
  };
  const auto texel = [&](float x, float y) {
    const int index = wrapped(y, texture.Height()) * texture.Width() + wrapped(x, texture.Width());
    return UnpackColor(texture.pixels[static_cast<size_t>(index)]);
  };
  // Texel centres lie at half steps. In a texture 4 wide, a coordinate of 0.5 gives 1.5, which is
  // an even blend of texels 1 and 2.
  const float x = uv.x * static_cast<float>(texture.Width()) - 0.5f, left = std::floor(x);
  const float y = uv.y * static_cast<float>(texture.Height()) - 0.5f, bottom = std::floor(y);
  const auto row = [&](float at) { return Lerp(texel(left, at), texel(left + 1, at), x - left); };
  return Lerp(row(bottom), row(bottom + 1), y - bottom);
}

Color ColorOf(const Material& material, const std::string& name) {
  return !name.empty() && material.Find(name) ? material.GetColor(name) : Color();
}

}  // namespace

void GroundShaderDescription::Validate() {
  // Sample uses this as an index into four channels, and at() would throw for anything outside 0
  // to 3.
  lightLerpComponent = std::clamp(lightLerpComponent, 0, 3);
  error = !shader;
  if (!shader) {
    name = "Error";
    return LogError("Shader isn't set");
  }
  // The loop goes on after a missing name, so one run logs them all. Empty names are allowed.
  for (const std::string& value : {albedoTexture, albedoColor, lightTexture, lightColor})
    if (!value.empty() && !shader->Declares(value)) {
      LogError("there's no '{0}' property in {1} Shader", value, shader->Name());
      error = true;
    }
  name = Format("{0}{1}", error ? "Error " : "", shader->Name());
}

std::vector<std::shared_ptr<Shader>> GroundShaderDescriptionsForSplineShadowing::GetShaders() {
  std::vector<std::shared_ptr<Shader>> shaders;
  for (GroundShaderDescription& description : groundShaderDescriptions) {
    description.Validate();
    if (!description.error && !std::ranges::count(shaders, description.shader))
      shaders.push_back(description.shader);
  }
  return shaders;
}

std::optional<GroundColors> GroundShaderDescriptionsForSplineShadowing::Sample(const Material& material,
                                                                               const RayHit& hit,
                                                                               const Mesh& mesh,
                                                                               float nDotL) {
  const auto ground = std::ranges::find_if(groundShaderDescriptions, [&](const auto& description) {
    return !description.error && description.shader == material.UsedShader();
  });
  if (ground == groundShaderDescriptions.end()) return {};
  static const ShaderId uvScaleId("uvScale");
  // This scales the albedo coordinates alone; the lightmap is read with unscaled ones.
  const Vec4 repeats = material.Find(uvScaleId) ? material.Get(uvScaleId) : Vec4{1, 1, 0, 0};
  const SurfacePoint surface = SurfaceAt(hit, mesh);
  const Vec2 uv{surface.uv.x * repeats.x, surface.uv.y * repeats.y};

  Color albedo = ColorOf(material, ground->albedoColor) * ground->albedoMultiply *
                 SampleTexture(material, ground->albedoTexture, uv).value_or(Color());
  Color light = ColorOf(material, ground->lightColor) * ground->lightMultiply;
  if (const std::optional<Color> baked = SampleTexture(material, ground->lightTexture, surface.lightmapUv)) {
    const float share = std::array{baked->r, baked->g, baked->b, baked->a}.at(
        static_cast<size_t>(ground->lightLerpComponent));
    // With blending, the chosen channel is a position between the two colours: 0.25 lies a quarter
    // of the way from color0 to color1. Otherwise the baked colour itself tints the light.
    light = light * (ground->lightLerp ? LerpUnclamped(ground->color0, ground->color1, share) : *baked);
  }
  if (ground->albedoUseVertexColor) albedo = albedo * surface.color;
  if (ground->lightUseVertexColor) light = light * surface.color;
  const float facing = std::max(nDotL, 0.0f);
  // Squaring keeps the gain small at grazing angles. With a scattering of 2, a facing of 0.5 gives
  // a factor of 1.5 and full facing gives 3; ground turned away keeps a factor of 1.
  return GroundColors{light, albedo * (facing * facing * ground->subSurfaceScaterring + 1)};
}

std::optional<Color> GroundShaderDescriptionsForSplineShadowing::SampleTexture(const Material& material,
                                                                               const std::string& name,
                                                                               Vec2 uv) {
  std::shared_ptr<Texture> texture = name.empty() ? nullptr : material.GetTexture(name);
  if (const auto* target = dynamic_cast<const RenderTexture*>(texture.get())) {
    // Reading back from the graphics card is slow, so it is done once for each target. Anything
    // drawn into the target later is not seen until ClearCache is called. The copy takes over the
    // wrap mode so that it is sampled in the same way.
    std::shared_ptr<Texture>& copy = _cachedTextures[texture];
    if (!copy) (copy = target->ReadBack())->wrap = target->wrap;
    texture = copy;
  }
  // Without pixels there is no sample: Sample then takes white for the albedo and leaves the
  // light's colour untinted.
  if (!texture || texture->pixels.empty()) return {};
  return SampleBilinear(*texture, uv);
}

void GroundShaderDescription::Describe(FieldTable& table) {
  using D = GroundShaderDescription;
  table.Field("Shader", &D::shader).Field("AlbedoTexture", &D::albedoTexture);
  table.Field("AlbedoColor", &D::albedoColor).Field("AlbedoUseVertexColor", &D::albedoUseVertexColor);
  table.Field("AlbedoMultiply", &D::albedoMultiply).Field("LightTexture", &D::lightTexture);
  table.Field("LightColor", &D::lightColor).Field("LightUseVertexColor", &D::lightUseVertexColor);
  table.Field("LightMultiply", &D::lightMultiply).Field("LightLerp", &D::lightLerp);
  table.Field("LightLerpComponent", &D::lightLerpComponent).Field("Color0", &D::color0);
  table.Field("Color1", &D::color1).Field("SubSurfaceScaterring", &D::subSurfaceScaterring);
}

void GroundShaderDescriptionsForSplineShadowing::Describe(FieldTable& table) {
  table.Field("GroundShaderDescriptions",
              &GroundShaderDescriptionsForSplineShadowing::groundShaderDescriptions);
}

}  // namespace zr
