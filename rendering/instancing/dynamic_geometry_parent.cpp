#include "rendering/instancing/dynamic_geometry_parent.h"

#include <chrono>
#include <utility>

#include "foundation/objects/object_extensions.h"
#include "foundation/scenes/destroy_for_server.h"
#include "platform/core/log.h"
#include "platform/core/world_state.h"
#include "platform/drawing/material.h"
#include "platform/drawing/mesh.h"
#include "platform/drawing/renderer.h"
#include "rendering/baking/baking_profiler.h"
#include "rendering/instancing/combining.h"
#include "rendering/instancing/instancing_renderer.h"
#include "rendering/materials/color_maths.h"
#include "rendering/spline_shading/segment_shading.h"
#include "rendering/upward/road_places.h"

namespace zr {

template struct Registered<DynamicGeometryParent>;

namespace {

struct QueuedGeometry {
  std::vector<Ref<SceneObject>> roots;
};

template <class Duration>
int64_t Since(std::chrono::steady_clock::time_point start) {
  return std::chrono::duration_cast<Duration>(std::chrono::steady_clock::now() - start).count();
}

bool CanBeInstanced(const MeshRenderer& renderer) {
  if (!renderer.mesh || renderer.MaterialCount() != renderer.mesh->SectionCount()) return false;
  for (size_t i = 0; i < renderer.MaterialCount(); ++i) {
    // A material that code has made is there to be changed, which the copies of a batch would not follow.
    const std::shared_ptr<Material>& material = renderer.MaterialAt(i);
    if (material->path.empty() && material != Mesh::PlainMaterial()) return false;
    const std::shared_ptr<Shader>& shader = material->UsedShader();
    if (!shader || !Combining::ValidateShader(shader->Name())) return false;
  }
  return true;
}

// Children before their parent. An object that qualifies keeps one instancing component, and any other none.
void GetRenderers(const SceneObject& root, std::vector<Ref<MeshRenderer>>& found) {
  for (SceneObject* child : root.Children()) {
    GetRenderers(*child, found);
    const Ref<MeshRenderer> renderer = child->Get<MeshRenderer>();
    const bool qualifies = child->IsActive() && renderer && CanBeInstanced(*renderer);
    const std::vector<Ref<InstancingRenderer>> existing = child->GetAll<InstancingRenderer>();
    for (size_t i = qualifies ? 1 : 0; i < existing.size(); ++i) DestroyNow(existing[i]);
    if (!qualifies) continue;
    if (existing.size() > 1) renderer->isBatched = existing.front()->IsActiveAndEnabled();
    found.push_back(renderer);
  }
}

}  // namespace

Color DynamicGeometryParent::ColorSettings::GetColor(const Color& light, const Color& albedo) const {
  const Color lit =
      LerpUnclamped(Color(), light, lightInfluence) * LerpUnclamped(Color(), albedo, albedoInfluence);
  return Saturate(lit, saturation) * brightness + addAmbient;
}

void DynamicGeometryParent::OnCreated() {
  if (DestroyForServer(*this)) return;
  _lastCreated = this;
  const Ref<SceneObject> own = Object();
  Initialize({&own, 1}, bakeShadingAtStart ? &splineShadingSettings : nullptr);
}

void DynamicGeometryParent::AddToInitialize(SceneObject& root) {
  std::vector<Ref<SceneObject>>& queue = WorldState<QueuedGeometry>().roots;
  std::erase(queue, nullptr);  // scenes without a manager never empty it
  if (std::ranges::find(queue, Ref(root)) == queue.end()) queue.push_back(root);
}

void DynamicGeometryParent::AddToInitialize(Roots roots) {
  for (const Ref<SceneObject>& root : roots) AddToInitialize(*root);
}

void DynamicGeometryParent::ProcessInitialization() {
  std::vector<Ref<SceneObject>> roots = std::exchange(WorldState<QueuedGeometry>().roots, {});
  std::erase(roots, nullptr);
  if (!roots.empty()) Initialize(roots, _lastCreated ? &_lastCreated->splineShadingSettings : nullptr);
}

std::vector<Ref<MeshRenderer>> DynamicGeometryParent::FindInstanceable(Roots roots) {
  std::vector<Ref<MeshRenderer>> renderers;
  for (const Ref<SceneObject>& root : roots) GetRenderers(*root, renderers);
  return renderers;
}

void DynamicGeometryParent::Initialize(Roots roots, const ColorSettings* colorSettings) {
  const auto start = std::chrono::steady_clock::now();
  for (const Ref<MeshRenderer>& renderer : FindInstanceable(roots)) {
    SceneObject& object = renderer->Object();
    if (!object.Get<InstancingRenderer>()) object.Add<InstancingRenderer>();
    const Ref<InstancingRenderer> instance = object.Get<InstancingRenderer>();  // gone on the race server
    if (instance && colorSettings)
      instance->color = GetSplineShading(object.Position(), *colorSettings).value_or(instance->color);
  }
  LogInfo("<color=orange>Instancing:</color> {0} Initialisation took: {1}ms",
          roots.size() == 1 ? PathName(*roots.front(), ".") : Format("{0} parents", roots.size()),
          Since<std::chrono::milliseconds>(start));
}

void DynamicGeometryParent::Validate(Roots roots, std::string& brief, std::string& detailed) {
  using Ticks = std::chrono::duration<int64_t, std::ratio<1, 10'000'000>>;
  const auto start = std::chrono::steady_clock::now();
  FindInstanceable(roots);
  detailed += Format("{0} parents were being processed:\n", roots.size());
  for (const Ref<SceneObject>& root : roots) detailed += PathName(*root, ".") + "\n";
  detailed += Format("validation took {0}\n", BakingProfiler::TicksToTime(Since<Ticks>(start)));
  brief += detailed.find("<color=red>") == std::string::npos ? "Has no errors" : "Has errors";
}

std::optional<Color> DynamicGeometryParent::GetSplineShading(const Vec3& position,
                                                             const ColorSettings& settings) {
  constexpr float searchRadius = 50;  // metres
  const std::optional<RoadPlaces::Place> place =
      Upward<RoadPlaces>::Get().FindClosest(position, searchRadius);
  const Ref<SegmentShading> shading = place ? SegmentShading::Of(place->segmentId) : nullptr;
  if (!shading) return {};
  const auto [light, albedo] = shading->SampleColors(place->splineParameter, place->lanePosition);
  return settings.GetColor(light, albedo);
}

std::string DynamicGeometryParent::PathToParent(const SceneObject& parent, const SceneObject& target) {
  constexpr int mostAncestors = 16;
  std::string path = target.name;
  Ref<SceneObject> above = target.Parent();
  for (int i = 0; i < mostAncestors && above && above.Get() != &parent; ++i, above = above->Parent())
    path = above->name + "/" + path;
  return path;
}

void DynamicGeometryParent::ColorSettings::Describe(FieldTable& table) {
  using S = ColorSettings;
  table.Field("Brightness", &S::brightness).Field("Saturation", &S::saturation);
  table.Field("LightInfluence", &S::lightInfluence).Field("AlbedoInfluence", &S::albedoInfluence);
  table.Field("AddAmbient", &S::addAmbient);
}

void DynamicGeometryParent::Describe(FieldTable& table) {
  table.Priority(30);  // after the objects below it have been placed and the road's shading has been baked
  table.Field("SplineShadingSettings", &DynamicGeometryParent::splineShadingSettings);
  table.Field("BakeShadingAtStart", &DynamicGeometryParent::bakeShadingAtStart);
  table.Field("IncludePrefabs", &DynamicGeometryParent::includePrefabs);
}

}  // namespace zr
