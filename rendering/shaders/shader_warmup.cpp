/*
 * Compiles shader programs by drawing with them, and keeps the materials so that the programs stay
 * loaded. ShaderCache spreads its variants over several frames and stores the result in the world
 * state, where later caches see that the work is taken. ShaderLibrary warms up its plain shaders
 * in one go when it is created, holds the materials itself, and builds its index of names at the
 * first search.
 */
#include "rendering/shaders/shader_warmup.h"

#include <chrono>
#include <span>

#include "platform/core/log.h"
#include "platform/core/world_state.h"
#include "platform/drawing/device.h"
#include "platform/drawing/immediate.h"
#include "platform/drawing/material.h"
#include "platform/drawing/meshes/mesh.h"
#include "platform/drawing/textures/texture.h"
#include "rendering/quality/gpu_info.h"
#include "rendering/quality/quality_manager.h"

namespace zr {

template struct Registered<ShaderCache>;
template struct Registered<ShaderLibrary>;

namespace {

using Materials = std::vector<std::shared_ptr<Material>>;

struct CachedShaders {
  // Without a value no warm-up has begun; an empty list already counts as begun.
  std::optional<Materials> materials;  // they keep the compiled programs alive
};

#ifdef __OPTIMIZE__
constexpr bool isDebugBuild = false;
#else
constexpr bool isDebugBuild = true;
#endif

// Drivers finish a program only when something is drawn with it, so each one draws an empty triangle.
Materials Warmup(std::span<const ShaderVariant> shaders, bool logsEach) {
  constexpr int targetSize = 4;  // pixels
  Mesh triangle;
  triangle.vertices.resize(3);
  triangle.indices = {0, 1, 2};
  triangle.Changed();
  Immediate::SetTarget(std::make_shared<RenderTexture>(targetSize, targetSize, false));
  Materials materials;
  for (const ShaderVariant& variant : shaders) {
    if (logsEach && variant.shader) LogInfo("Warmup shader: {0}", variant.shader->Name());
    Material& material = *materials.emplace_back(std::make_shared<Material>(variant.shader));
    // Keywords choose the program, so they must be set before the draw, or a different one would
    // be compiled.
    for (const std::string& keyword : variant.keywords) material.SetKeyword(ShaderId(keyword), true);
    Immediate::Draw(triangle, material, {.pass = variant.pass});
  }
  Immediate::SetTarget(nullptr);
  return materials;
}

using Clock = std::chrono::steady_clock;
using Milliseconds = std::chrono::duration<float, std::milli>;

}  // namespace

void ShaderCache::OnCreated() {
  if (WorldState<CachedShaders>().materials) return;
  // The routine runs over many frames and reads this component's list, so a scene load must not
  // destroy it midway.
  Object().SurviveSceneLoads();
  QualityManager::Init();
  if (GpuInfo::Instance().family == GpuFamily::PowerVR) Device::ClearShaderCache();
  StartRoutine(WarmupFrameByFrame());
}

Routine ShaderCache::WarmupFrameByFrame() {
  constexpr Milliseconds frameShare(30);
  // Set before the first wait, so that a cache created while this one is still working finds the
  // list and stops in OnCreated.
  Materials& materials = WorldState<CachedShaders>().materials.emplace();
  Milliseconds total(0);
  for (size_t next = 0; next < _shaders.size();) {
    co_await NextFrame();
    const auto start = Clock::now();
    Milliseconds passed(0);
    // The time is checked before each shader and starts at zero, so a frame compiles at least one,
    // however slow it is. At 12 ms each, a frame takes three: 0, 12 and 24 are below 30, but 36 is
    // not.
    for (; next < _shaders.size() && passed < frameShare; passed = Clock::now() - start)
      materials.push_back(Warmup({&_shaders[next++], 1}, isDebugBuild).front());
    total += passed;
  }
  LogInfo("Shaders precompiled in ({0}): {1} ms", _shaders.size(), total.count());
}

void ShaderCache::WarmupAllShaders() {
  WorldState<CachedShaders>().materials = Warmup(_shaders, isDebugBuild);
}

void ShaderVariant::Describe(FieldTable& table) {
  table.Field("shader", &ShaderVariant::shader);
  table.Field("keywords", &ShaderVariant::keywords).Field("pass", &ShaderVariant::pass);
}

void ShaderCache::Describe(FieldTable& table) { table.Field("_shaders", &ShaderCache::_shaders); }

void ShaderLibrary::OnCreated() {
  const auto start = Clock::now();
  WarmupAllShaders();
  LogInfo("All shaders are preloaded ({0}): {1} ms", _shaders.size(),
          Milliseconds(Clock::now() - start).count());
}

void ShaderLibrary::WarmupAllShaders() {
  std::vector<ShaderVariant> plain;
  for (const std::shared_ptr<Shader>& shader : _shaders) plain.push_back({shader, {}});
  _dummyMaterials = Warmup(plain, false);
}

std::shared_ptr<Shader> ShaderLibrary::FindShader(std::string_view name) {
  // The index is built once, so shaders that join the list after the first search are not found.
  if (!_dictionary) {
    constexpr std::string_view prefix = "ShaderLibrary/";
    _dictionary.emplace();
    for (const std::shared_ptr<Shader>& shader : _shaders) {
      if (!shader) continue;
      std::string key(shader->Name());
      // A shader called "ShaderLibrary/Car/Paint" is stored as "Car/Paint", which is the form that
      // callers must pass.
      for (size_t at; (at = key.find(prefix)) != key.npos;) key.erase(at, prefix.size());
      // The first shader keeps a name that occurs twice; the later one is logged and cannot be
      // found.
      if (!_dictionary->emplace(key, shader).second)
        LogError("The name is already taken. Shader name {0}", key);
    }
  }
  const auto found = _dictionary->find(name);
  return found == _dictionary->end() ? nullptr : found->second;
}

void ShaderLibrary::Describe(FieldTable& table) { table.Field("_shaders", &ShaderLibrary::_shaders); }

}  // namespace zr
