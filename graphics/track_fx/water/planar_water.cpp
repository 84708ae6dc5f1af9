/*
 * Animates water by drawing two small maps on the graphics device. OnEnabled makes the maps, the
 * materials and, if needed, a grid, and then copies the settings into the materials, so
 * CreateResources has to come first. OnLateFrame advances the time of each wave, draws the height
 * map from those times and then the normal map from the height map, which the surface material
 * samples. OnDisabled lets go of all of it, and the next enabling starts afresh.
 */
#include "graphics/track_fx/water/planar_water.h"

#include <cmath>

#include "foundation/dev/game_profiler.h"
#include "foundation/scenes/destroy_for_server.h"
#include "platform/core/format.h"
#include "platform/core/log.h"
#include "platform/core/time.h"
#include "platform/core/world_state.h"
#include "platform/drawing/immediate.h"
#include "platform/drawing/material.h"
#include "platform/drawing/meshes/mesh.h"
#include "platform/drawing/renderer.h"
#include "platform/drawing/textures/texture.h"
#include "platform/physics/physics.h"
#include "rendering/post/post_processor.h"
#include "rendering/shaders/snid.h"

namespace zr {

template struct Registered<PlanarWater>;

namespace {

constexpr const char* waterName = "PlanarWater";  // of the surface's material and of the generated mesh
constexpr float fullTurn = 2 * pi;

// The product of two sines, with its high byte in red and its low byte in green.
struct SineTable {
  // Fills one full turn along each axis and maps the product from -1..1 to 0..65535, which gives
  // 16 bits of precision in a texture with 8 bits a channel. At row 8 and column 8 both sines are
  // 0.707, so the product is 0.5 and the value 49151, or 0xBFFF: red gets 0xBF and green 0xFF.
  SineTable() {
    const auto sine = [](int i) { return std::sin(fullTurn * static_cast<float>(i) / size); };
    for (int row = 0; row < size; ++row) {
      for (int column = 0; column < size; ++column) {
        const auto value = ToInteger<uint32_t>((sine(column) * sine(row) * 0.5f + 0.5f) * 65535);
        texture->pixels[static_cast<size_t>(row * size + column)] = value >> 8 | (value & 0xFF) << 8;
      }
    }
    texture->filter = Texture::Filter::Linear;
    texture->Changed();
  }
  static constexpr int size = 64;
  std::shared_ptr<Texture> texture = std::make_shared<Texture>(size, size);
};

// The maps repeat because the surface lays them side by side as tiles.
std::shared_ptr<RenderTexture> MakeWaveMap(const char* name, Texture::Filter filter) {
  auto map = std::make_shared<RenderTexture>(PlanarWater::normalMapSize, PlanarWater::normalMapSize, false);
  map->name = name;
  map->filter = filter;
  map->wrap = Texture::Wrap::Repeat;
  return map;
}

// Builds a flat square with sides of one unit around the origin, so the object's scale sets the
// size of the water. It has 32 * 32 cells and 33 * 33 vertices.
std::shared_ptr<Mesh> MakeWaterGrid() {
  constexpr uint32_t cells = 32, line = cells + 1;
  auto mesh = std::make_shared<Mesh>();
  mesh->name = waterName;
  for (uint32_t row = 0; row < line; ++row) {
    for (uint32_t column = 0; column < line; ++column) {
      const Vec2 uv = Vec2{static_cast<float>(column), static_cast<float>(row)} / cells;
      mesh->vertices.push_back({{uv.x - 0.5f, 0, uv.y - 0.5f}, Vec3::Up(), uv});
      // The last row and column only close the cells before them; a cell starting there would
      // point at vertices that don't exist.
      if (row == cells || column == cells) continue;
      // Two triangles share the diagonal of a cell. The first cell uses vertices 0, 33, 34 and 0,
      // 34, 1, both clockwise when seen from above.
      for (uint32_t corner : {0u, line, line + 1, 0u, line + 1, 1u})
        mesh->indices.push_back(row * line + column + corner);
    }
  }
  mesh->Changed();
  return mesh;
}

// Puts back the target that was set before, so that whatever is drawn next doesn't land in the
// map. The blit needs no source, since the material brings its own inputs.
void DrawWaveMap(const std::shared_ptr<RenderTexture>& map, Material& material) {
  const std::shared_ptr<RenderTexture> before = Immediate::Target();
  Immediate::SetTarget(map);
  Immediate::Clear(Color());
  Immediate::Blit(nullptr, map, material);
  Immediate::SetTarget(before);
}

// The variable exists only so that the switch is registered when the program starts; the comma
// turns the call into a value for it.
[[maybe_unused]] const bool hasWaterSwitch = (GameProfiler::AddSwitch<PlanarWater>("water"), true);

}  // namespace

void PlanarWater::OnCreated() {
  if (DestroyForServer(*this)) return;
  Object().layer = Layers::Find("Water");
  if (!meshRenderer) meshRenderer = Get<MeshRenderer>();
}

void PlanarWater::OnEnabled() {
  CreateResources();
  SetSurfaceParameters();
  SetWaveParameters();
}

void PlanarWater::CreateResources() {
  _heightMap = MakeWaveMap("WavesHeightmap", Texture::Filter::Nearest);
  _normalMap = MakeWaveMap("WavesNormalmap", Texture::Filter::Linear);
  _materialWavesHeightmap = Material::ForScreen(shaderWavesHeightmap);
  _materialWavesHeightmap->name = _heightMap->name;
  _materialWavesNormalmap = Material::ForScreen(shaderWavesNormalmap);
  _materialWavesNormalmap->name = _normalMap->name;
  _materialWaterSurface = std::make_shared<Material>(shaderWaterSurface);
  _materialWaterSurface->name = waterName;
  _materialWaterSurface->castsShadow = false;
  _materialWaterSurface->order = 2;  // after the land, which hides most of it
  // A mesh that the renderer already has is kept. _mesh remembers which one was in use, and its
  // name tells OnDisabled whether it was generated here.
  if (!meshRenderer->mesh) meshRenderer->mesh = MakeWaterGrid();
  _mesh = meshRenderer->mesh;
  meshRenderer->materials = {_materialWaterSurface};
}

void PlanarWater::SetSurfaceParameters() const {
  Material& surface = *_materialWaterSurface;
  surface.SetKeyword("PLANAR_REFLECION", UsePlanarReflection());
  surface.Set("_NormalMap", _normalMap);
  // The first two numbers turn metres into map coordinates, so a tile of 7 metres gives 1/7; the
  // other two are the layers' weights and add up to 1.
  surface.Set("_TileData", Vec4{1 / tileSize1, 1 / tileSize2, 1 - tileBlend, tileBlend});
  surface.Set("_DistortionFactor", Vec4{distortion, distortion, 0, 0});
  surface.Set("_Specular", Vec3{shininess, specularBoost, bloomBoost});
  surface.Set("_PlanarReflectionColor", reflectionColor);
  surface.Set("_Tint", reflectionTint);
  surface.Set("_Diffuse", diffuseTint);
  surface.Set("_DiffuseFactor", diffuseFactor);
  surface.Set("_Fresnel", Vec4{reflectionIntensityMin, reflectionIntensityMax, 0, 0});
  // Each pair holds the slope and offset of a line that is 1 at the begin distance and 0 at the
  // end. From 1000 to 2000 metres they are -0.001 and 2, which gives 0.5 at 1500 metres. Begin and
  // end must differ, as their difference is the divisor.
  const float k1 = 1 / (normalAttenuationEnd1 - normalAttenuationBegin1);
  const float k2 = 1 / (normalAttenuationEnd2 - normalAttenuationBegin2);
  surface.Set("_NormalDistanceAttenuation",
              Vec4{-k1, normalAttenuationEnd1 * k1, -k2, normalAttenuationEnd2 * k2});
  // White stands in for a missing light map, so the water gets no shade.
  surface.Set("_LightMap", lightMap ? lightMap : Texture::White());
  surface.Set("_SpecDiffShadowFactors", Vec4{-specularShadow, -diffuseShadow, 0, 0});
}

// Waves run as fast as they do in deep water: their angular frequency is the root of gravity times wave number.
void PlanarWater::SetWaveParameters() {
  constexpr float gravity = 9.8f;
  // The arrays below have room for eight waves, so the list has to be cut before the loop. The cut
  // stays in waveDesc, so the message doesn't come again at the next enabling.
  if (waveDesc.size() > mostWaves) {
    LogError("{0} has {1} waves; only the first {2} are drawn", Name(), waveDesc.size(), mostWaves);
    waveDesc.resize(mostWaves);
  }
  float sum = 1e-7f;  // keeps calm water from dividing by zero
  for (const WaveDesc& wave : waveDesc) sum += wave.amplitude;
  _materialWavesNormalmap->Set("_HeightMap", _heightMap);
  // One texel in map coordinates, 1 / 128.
  _materialWavesNormalmap->Set("_Step", 1 / static_cast<float>(_normalMap->Width()));
  _materialWavesNormalmap->Set("_HeightScale", heightScale / sum);

  std::array<float, mostWaves> shares{};
  for (size_t i = 0; i < waveDesc.size(); ++i) {
    const WaveDesc& wave = waveDesc[i];
    // Left, Forward and Right become -1, 0 and 1 repeats across the map. The octaves divide 128,
    // so the other count is whole too: T16 gives 8. Whole counts let a wave meet itself at the
    // map's edges, and the tiles join without a seam.
    const Vec2 repeats{static_cast<float>(wave.direction) - 1, static_cast<float>(normalMapSize / wave.T())};
    // The wave number treats the map's side as one metre. With 32 repeats it is about 201, so w is
    // sqrt(9.8 * 201) = 44.4 radians a second, and the period 0.14 s. Both time scales multiply
    // the speed.
    const float w = wave.timeScale * timeScale * std::sqrt(gravity * Length(repeats * fullTurn));
    _materialWavesHeightmap->Set(Format("WaveDesc{0}", i),
                                 Vec4{repeats.x, repeats.y, w / fullTurn, wave.phaseShift});
    _waveSim[i].w = w;
    // With a time scale of 0 the period is infinite: OnLateFrame then doesn't wrap the time, and
    // the wave stands still.
    _waveSim[i].period = fullTurn / w;
    shares[i] = wave.amplitude / sum;
  }
  // Entries past the last wave are still zero, so unused waves add nothing to the height.
  _materialWavesHeightmap->Set("Amps0", Vec4{shares[0], shares[1], shares[2], shares[3]});
  _materialWavesHeightmap->Set("Amps1", Vec4{shares[4], shares[5], shares[6], shares[7]});
  _materialWavesHeightmap->Set("_lut", WorldState<SineTable>().texture);
}

void PlanarWater::OnLateFrame() {
  for (WaveSimulation& wave : _waveSim) {
    wave.time += Time::Delta();
    // A whole period brings the wave back to where it was, so taking it off causes no jump and
    // keeps the time small enough for a float to stay precise.
    if (wave.time > wave.period) wave.time -= wave.period;
  }
  // The times have moved on already, so the waves keep their pace in frames that don't redraw the
  // maps.
  if (!_mapRefresh.IsDue()) return;
  const auto times = [this](size_t first) {
    return Vec4{_waveSim[first].time, _waveSim[first + 1].time, _waveSim[first + 2].time,
                _waveSim[first + 3].time};
  };
  _materialWavesHeightmap->Set(Snid::Inst().time0, times(0));
  _materialWavesHeightmap->Set(Snid::Inst().time1, times(4));
  // The normal map is worked out from the height map, so the height map has to be drawn first.
  DrawWaveMap(_heightMap, *_materialWavesHeightmap);
  DrawWaveMap(_normalMap, *_materialWavesNormalmap);
}

void PlanarWater::OnDisabled() {
  _heightMap = _normalMap = nullptr;
  // The next enabling makes new, empty maps, which shouldn't wait for their turn to be drawn.
  _mapRefresh.Force();
  _materialWavesHeightmap = _materialWavesNormalmap = _materialWaterSurface = nullptr;
  if (meshRenderer) {
    meshRenderer->materials.clear();
    // Only a mesh with the generated name is dropped; one that came with the renderer stays on it.
    if (_mesh && _mesh->name == waterName) meshRenderer->mesh = nullptr;
  }
  _mesh = nullptr;
}

void PlanarWater::WaveDesc::Describe(FieldTable& table) {
  table.Field("octave", &WaveDesc::octave).Field("direction", &WaveDesc::direction);
  table.Field("amplitude", &WaveDesc::amplitude).Field("phaseShift", &WaveDesc::phaseShift);
  table.Field("timeScale", &WaveDesc::timeScale);
}

void PlanarWater::Describe(FieldTable& table) {
  // The waves are for the next frames, so that the scene needn't wait for them.
  table.Priority(PostProcessor::renderPriority + 1);
  using W = PlanarWater;
  table.Field("tileSize1", &W::tileSize1).Field("tileSize2", &W::tileSize2);
  table.Field("timeScale", &W::timeScale).Field("tileBlend", &W::tileBlend);
  table.Field("heightScale", &W::heightScale).Field("waveDesc", &W::waveDesc);
  table.Field("shaderWavesHeightmap", &W::shaderWavesHeightmap)
      .Field("shaderWavesNormalmap", &W::shaderWavesNormalmap);
  table.Field("shaderWaterSurface", &W::shaderWaterSurface).Field("meshRenderer", &W::meshRenderer);
  table.Field("clipPlaneOffset", &W::clipPlaneOffset).Field("applyVerticalBlur", &W::applyVerticalBlur);
  table.Field("applyAdditionalDownsample", &W::applyAdditionalDownsample)
      .Field("reflectLayers", &W::reflectLayers);
  table.Field("disablePlanarReflectionInEditor", &W::disablePlanarReflectionInEditor)
      .Field("reflectionColor", &W::reflectionColor);
  table.Field("reflectionTint", &W::reflectionTint).Field("diffuseTint", &W::diffuseTint);
  table.Field("diffuseFactor", &W::diffuseFactor).Field("distortion", &W::distortion);
  table.Field("shininess", &W::shininess).Field("specularBoost", &W::specularBoost);
  table.Field("normalAttenuationBegin1", &W::normalAttenuationBegin1)
      .Field("normalAttenuationEnd1", &W::normalAttenuationEnd1);
  table.Field("normalAttenuationBegin2", &W::normalAttenuationBegin2)
      .Field("normalAttenuationEnd2", &W::normalAttenuationEnd2);
  table.Field("reflectionIntensityMin", &W::reflectionIntensityMin)
      .Field("reflectionIntensityMax", &W::reflectionIntensityMax);
  table.Field("specularShadow", &W::specularShadow).Field("diffuseShadow", &W::diffuseShadow);
  table.Field("bloomBoost", &W::bloomBoost).Field("lightMap", &W::lightMap);
}

}  // namespace zr
