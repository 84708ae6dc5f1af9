#pragma once

#include <array>
#include <compare>
#include <functional>

#include "platform/drawing/shader_values.h"
#include "rendering/materials/cubemap_storage.h"
#include "rendering/materials/graphics_resource_cache.h"

namespace zr {

class LocationRenderSettings;
class Material;

// Makes the cubemaps from which shiny materials read the highlight of the location's first light. How each texel faces
// the light is worked out once; a cubemap for a colour and a power then costs only lookups in tables.
class SpecularCubemapGenerator {
 public:
  // Two highlights, each with a colour and a sharpness. The colours' alpha plays no part.
  struct Key {
    Color specularColor1;
    float specularPower1 = 1;
    Color specularColor2{0, 0, 0, 1};
    float specularPower2 = 1;
    bool packPower2InAlpha = false;  // the second highlight goes into the alpha, without its colour

    bool operator<(const Key& other) const;
  };

  // A function from 0 to 1 as a table, read with a 16-bit index: eight bits choose the entry, eight lead to the next.
  class TableFunction {
   public:
    explicit TableFunction(const std::function<float(float)>& function);
    static uint16_t GetIndex(float argument);
    float Evaluate(uint16_t index) const;

   private:
    static constexpr int entries = 256, steps = 256;
    // The last entry only repeats, so that 1 has a next one too.
    static constexpr int intervals = entries - 2;
    std::array<float, entries> _table;
  };

  static SpecularCubemapGenerator& Instance();

  void SetCubemapSize(int size);  // texels along an edge; nothing is generated until it is set
  // Other ones purge the cache.
  void SetRenderSettings(const LocationRenderSettings& settings, bool forceUpdate);

  std::shared_ptr<Cubemap> GenerateWithCache(const Key& key);
  void RemoveFromCache(const std::shared_ptr<Texture>& cubemap);
  void PurgeCache() { _cache.Purge(); }

  std::shared_ptr<Cubemap> Generate(const Key& key) const;  // none, with an error, without render settings
  void UpdateColor(Cubemap& cubemap, const Key& key) const;

 private:
  CubemapStorage<uint16_t> _lutSamplerCubemap;  // the index of each texel's cosine to the light
  Ref<const LocationRenderSettings> _renderSettings;
  GraphicsResourceCache<Key, Cubemap> _cache;
};

// The highlight of one material.
struct SpecularSettings {
  Color specularColor;
  float specularPower = 10;

  // Where the material has that value. Releases the cubemap that it held before.
  void SetSpecularCubemap(Material& material, ShaderId id) const;
  static void Describe(FieldTable& table);
};

}  // namespace zr
