/*
 * Turns a light direction and a highlight's colours and powers into a cubemap. SetRenderSettings
 * stores for each texel a table index made from its cosine to the light; UpdateColor then reads
 * two power tables with these indices and mixes the colours. Cubemaps are shared through a
 * counting cache that is purged when the settings are taken over anew. The size has to be set
 * first, then the settings, before anything can be generated.
 */
#include "rendering/materials/specular_cubemap_generator.h"

#include <tuple>
#include <utility>

#include "platform/core/log.h"
#include "platform/core/world_state.h"
#include "platform/drawing/light.h"
#include "platform/drawing/material.h"
#include "platform/drawing/meshes/mesh.h"
#include "rendering/location/location_render_settings.h"

namespace zr {

// Leaves out both alphas, so keys that differ in them alone share a cubemap.
bool SpecularCubemapGenerator::Key::operator<(const Key& other) const {
  const auto ordered = [](const Key& key) {
    const Color &first = key.specularColor1, &second = key.specularColor2;
    return std::tie(first.r, first.g, first.b, second.r, second.g, second.b, key.specularPower1,
                    key.specularPower2, key.packPower2InAlpha);
  };
  return ordered(*this) < ordered(other);
}

SpecularCubemapGenerator::TableFunction::TableFunction(const std::function<float(float)>& function) {
  // Entry 254 holds the value at 1, and entry 255 repeats it.
  for (int i = 0; i < entries; ++i)
    _table[i] = function(static_cast<float>(std::min(i, intervals)) / intervals);
}

// An argument of 1 gives 254 * 256 = 65024, which fits 16 bits; 0.5 gives 32512, which is entry
// 127 with no remainder. Negative cosines, from texels facing away, become 0.
uint16_t SpecularCubemapGenerator::TableFunction::GetIndex(float argument) {
  return ToInteger<uint16_t>(Clamp01(argument) * (intervals * steps));
}

float SpecularCubemapGenerator::TableFunction::Evaluate(uint16_t index) const {
  const int entry = std::min(index / steps, intervals);
  return LerpUnclamped(_table[entry], _table[entry + 1], static_cast<float>(index % steps) / steps);
}

SpecularCubemapGenerator& SpecularCubemapGenerator::Instance() {
  return WorldState<SpecularCubemapGenerator>();
}

void SpecularCubemapGenerator::SetCubemapSize(int size) {
  if (size == _lutSamplerCubemap.Size()) return;
  _lutSamplerCubemap = CubemapStorage<uint16_t>(size);
  // Emptying _renderSettings first gets the same settings past the equality test in
  // SetRenderSettings, which then fills the new storage and purges cubemaps of the old size.
  if (const auto settings = std::exchange(_renderSettings, {})) SetRenderSettings(*settings, false);
}

void SpecularCubemapGenerator::SetRenderSettings(const LocationRenderSettings& settings, bool forceUpdate) {
  // Compares the object and not its contents: a light changed within the same settings needs
  // forceUpdate.
  if (_lutSamplerCubemap.Size() == 0 || (!forceUpdate && _renderSettings == &settings)) return;
  const Vec3 toLight = LocationRenderSettings::GetLightDirection(settings.lightSource1);
  _lutSamplerCubemap.Fill(
      [&](const Vec3& direction) { return TableFunction::GetIndex(Dot(direction, toLight)); });
  _renderSettings = settings;
  PurgeCache();
}

std::shared_ptr<Cubemap> SpecularCubemapGenerator::GenerateWithCache(const Key& key) {
  if (_lutSamplerCubemap.Size() == 0) return nullptr;
  return _cache.GetRef(key, [this](const Key& missing) { return Generate(missing); });
}

// A null texture, or one that isn't a cubemap, becomes a null pointer, which matches no cached
// resource.
void SpecularCubemapGenerator::RemoveFromCache(const std::shared_ptr<Texture>& cubemap) {
  _cache.ReleaseRef(dynamic_cast<const Cubemap*>(cubemap.get()));
}

std::shared_ptr<Cubemap> SpecularCubemapGenerator::Generate(const Key& key) const {
  if (!_renderSettings) {
    LogError("Render settings should be assigned before using SpecularCubemapGenerator");
    return nullptr;
  }
  auto cubemap = std::make_shared<Cubemap>(_lutSamplerCubemap.Size());
  cubemap->name = Format("SpecularCubemap.{0}", cubemap->Size());
  cubemap->filter = Texture::Filter::Mipmaps;
  UpdateColor(*cubemap, key);
  return cubemap;
}

// Needs render settings, whose light it reads. Sizes must agree because as many texels are written
// as there are indices.
void SpecularCubemapGenerator::UpdateColor(Cubemap& cubemap, const Key& key) const {
  if (cubemap.Size() != _lutSamplerCubemap.Size())
    throw std::invalid_argument("The cubemap has another size");
  const Color light = LocationRenderSettings::GetLightColor(_renderSettings->lightSource1);
  const Color first = Tinted(key.specularColor1, light);
  const Color second = key.packPower2InAlpha ? Color{0, 0, 0, 0} : Tinted(key.specularColor2, light);
  // Computes the power 256 times per table instead of once per texel.
  const TableFunction lobe1([&](float cosine) { return std::pow(cosine, key.specularPower1); });
  const TableFunction lobe2([&](float cosine) { return std::pow(cosine, key.specularPower2); });
  for (int face = 0; face < Cubemap::faceCount; ++face)
    std::ranges::transform(_lutSamplerCubemap.GetFace(face), cubemap.Face(face).begin(), [&](uint16_t index) {
      // With packPower2InAlpha the second colour is black, so b shows up in the alpha alone.
      const float a = lobe1.Evaluate(index), b = lobe2.Evaluate(index);
      return PackColor({first.r * a + second.r * b, first.g * a + second.g * b, first.b * a + second.b * b,
                        key.packPower2InAlpha ? b : 0});
    });
  cubemap.Changed();
}

void SpecularSettings::SetSpecularCubemap(Material& material, ShaderId id) const {
  if (!material.Has(id)) return;
  SpecularCubemapGenerator& generator = SpecularCubemapGenerator::Instance();
  const std::shared_ptr<Texture> previous = material.GetTexture(id);
  material.Set(id, generator.GenerateWithCache({specularColor, specularPower}));
  // Comes after the new request on purpose: with an unchanged key the count goes from 1 to 2 and
  // back, whereas releasing first would drop the cubemap and generate it again.
  generator.RemoveFromCache(previous);
}

void SpecularSettings::Describe(FieldTable& table) {
  table.Field("specularColor", &SpecularSettings::specularColor);
  table.Field("specularPower", &SpecularSettings::specularPower);
}

}  // namespace zr
