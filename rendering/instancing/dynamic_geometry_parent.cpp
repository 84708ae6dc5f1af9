/*
 * Finds the mesh objects below given roots that can be drawn as instances, gives each an
 * InstancingRenderer and can tint it from the nearest road. A parent does this for its own object
 * when it is created; roots queued with AddToInitialize wait until the instancing manager calls
 * ProcessInitialization in its frame. Both ways end in Initialize, which collects renderers with
 * FindInstanceable and then adds the components. Validate shares the collecting step.
 */
#include "rendering/instancing/dynamic_geometry_parent.h"

#include <algorithm>
#include <chrono>
#include <ranges>
#include <utility>

#include "foundation/objects/object_extensions.h"
#include "foundation/scenes/destroy_for_server.h"
#include "platform/core/log.h"
#include "platform/core/world_state.h"
#include "platform/drawing/material.h"
#include "platform/drawing/meshes/mesh.h"
#include "platform/drawing/renderer.h"
#include "rendering/baking/baking_profiler.h"
#include "rendering/instancing/combining.h"
#include "rendering/instancing/instancing_renderer.h"
#include "rendering/materials/color_maths.h"
#include "rendering/spline_shading/ground_shader_descriptions.h"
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

constexpr std::string_view instancingLabel = "<color=orange>Instancing:</color> ";

// A material that code has made is there to be changed, which the copies of a batch would not follow.
bool HasSharedMaterials(const MeshRenderer& renderer) {
  // Each section needs a material of its own, and each material a shader, because ValidateShaders
  // later dereferences UsedShader without a test. The caller must have made sure that the renderer
  // has a mesh.
  if (renderer.MaterialCount() != renderer.mesh->SectionCount()) return false;
  return std::ranges::all_of(std::views::iota(size_t{0}, renderer.MaterialCount()), [&](size_t i) {
    const std::shared_ptr<Material>& material = renderer.MaterialAt(i);
    return (!material->path.empty() || material == Mesh::PlainMaterial()) && material->UsedShader();
  });
}

}  // namespace

Color DynamicGeometryParent::ColorSettings::GetColor(const Color& light, const Color& albedo) const {
  // With light 0.5 and influence 1 the first factor is 0.5; with albedo 0.2 and influence 0.1 the
  // second is 1 + 0.1 * (0.2 - 1) = 0.92, so the channel is 0.46 before saturation. Influences
  // above 1 overshoot, as the interpolation isn't clamped. The ambient colour comes last, so
  // brightness doesn't scale it.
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
  // Takes the whole queue out first, so that a root queued during the work waits for the next call
  // instead of changing the list being read. Roots destroyed since they were queued are dropped.
  std::vector<Ref<SceneObject>> roots = std::exchange(WorldState<QueuedGeometry>().roots, {});
  std::erase(roots, nullptr);
  // The last parent's settings apply here even if its bakeShadingAtStart is off. Without a parent,
  // nothing is coloured.
  if (!roots.empty()) Initialize(roots, _lastCreated ? &_lastCreated->splineShadingSettings : nullptr);
}

DynamicGeometryParent::Renderers DynamicGeometryParent::FindInstanceable(Roots roots, std::string& problems) {
  Renderers renderers;
  for (const Ref<SceneObject>& root : roots) GetRenderers(*root, renderers, problems);
  ValidateShaders(renderers);
  return renderers;
}

// Children before their parent. An object that qualifies keeps one instancing component, and any other none.
void DynamicGeometryParent::GetRenderers(const SceneObject& root, Renderers& found, std::string& problems) {
  // Only children are examined, so a mesh on the root itself is neither collected nor stripped of
  // components. The search also goes below inactive children, whose own instancing components are
  // removed.
  for (SceneObject* child : root.Children()) {
    GetRenderers(*child, found, problems);
    const Ref<MeshRenderer> renderer = child->Get<MeshRenderer>();
    if (child->IsActive() && renderer && renderer->mesh && ValidateMesh(*renderer->mesh, problems) &&
        HasSharedMaterials(*renderer)) {
      RemoveInstancingRendererDuplicates(*child);
      found.push_back(renderer);
    } else {
      RemoveAllInstancingRenderers(*child);
    }
  }
}

bool DynamicGeometryParent::ValidateMesh(const Mesh& mesh, std::string& problems) {
  // A mesh without triangles passes. Each object that uses a rejected mesh adds its own line to
  // the problems.
  const bool isReadable = mesh.indices.empty() || !mesh.vertices.empty();
  if (!isReadable) problems += Format("\nthe mesh '{0}' has triangles but no vertices", mesh.path);
  return isReadable;
}

void DynamicGeometryParent::ValidateShaders(Renderers& renderers) {
  // An object stays only if every one of its materials has an instanced shader; the first that
  // hasn't costs it its components and its place in the list.
  std::erase_if(renderers, [](const Ref<MeshRenderer>& renderer) {
    for (size_t i = 0; i < renderer->MaterialCount(); ++i) {
      if (Combining::ValidateShader(renderer->MaterialAt(i)->UsedShader()->Name())) continue;
      RemoveAllInstancingRenderers(renderer->Object());
      return true;
    }
    return false;
  });
}

void DynamicGeometryParent::AddInstancingRenderers(const Renderers& renderers,
                                                   const ColorSettings* colorSettings) {
  for (const Ref<MeshRenderer>& renderer : renderers) {
    SceneObject& object = renderer->Object();
    if (!object.Get<InstancingRenderer>()) object.Add<InstancingRenderer>();
    const Ref<InstancingRenderer> instance = object.Get<InstancingRenderer>();  // gone on the race server
    // Where no road with shading is near, value_or keeps the colour the instance already has.
    if (instance && colorSettings)
      instance->color = GetSplineShading(object.Position(), *colorSettings).value_or(instance->color);
  }
}

void DynamicGeometryParent::RemoveAllInstancingRenderers(const SceneObject& object) {
  for (const Ref<InstancingRenderer>& instance : object.GetAll<InstancingRenderer>()) DestroyNow(instance);
}

void DynamicGeometryParent::RemoveInstancingRendererDuplicates(const SceneObject& object) {
  const std::vector<Ref<InstancingRenderer>> existing = object.GetAll<InstancingRenderer>();
  if (existing.size() < 2) return;
  for (size_t i = 1; i < existing.size(); ++i) DestroyNow(existing[i]);
  // The survivor decides the flag, so that the renderer agrees with the one component left. The
  // caller has checked that the object has a MeshRenderer.
  object.Get<MeshRenderer>()->isBatched = existing.front()->IsActiveAndEnabled();
}

void DynamicGeometryParent::Initialize(Roots roots, const ColorSettings* colorSettings) {
  const auto start = std::chrono::steady_clock::now();
  std::string problems;
  AddInstancingRenderers(FindInstanceable(roots, problems), colorSettings);
  if (!problems.empty()) LogError("{0} has problems(for artists):{1}", instancingLabel, problems);
  LogInfo("{0}{1} Initialisation took: {2}ms", instancingLabel,
          roots.size() == 1 ? PathName(*roots.front(), ".") : Format("{0} parents", roots.size()),
          Since<std::chrono::milliseconds>(start));
}

void DynamicGeometryParent::Validate(Roots roots, std::string& brief, std::string& detailed) {
  using Ticks = std::chrono::duration<int64_t, std::ratio<1, 10'000'000>>;
  const auto start = std::chrono::steady_clock::now();
  std::string problems;
  // The result is dropped, but the call still removes instancing components from objects that
  // don't qualify and surplus ones from those that do.
  FindInstanceable(roots, problems);
  detailed += Format("{0} parents were being processed:\n", roots.size());
  for (const Ref<SceneObject>& root : roots) detailed += PathName(*root, ".") + "\n";
  if (!problems.empty()) detailed += Format("<color=red>{0}</color>\n", problems);
  detailed += Format("validation took {0}\n", BakingProfiler::TicksToTime(Since<Ticks>(start)));
  // Judged by the red markup in the whole text, so errors already in `detailed` when it was passed
  // in count too.
  brief += detailed.find("<color=red>") == std::string::npos ? "Has no errors" : "Has errors";
}

std::optional<Color> DynamicGeometryParent::GetSplineShading(const Vec3& position,
                                                             const ColorSettings& settings) {
  constexpr float searchRadius = 50;  // metres
  const std::optional<RoadPlaces::Place> place =
      Upward<RoadPlaces>::Get().FindClosest(position, searchRadius);
  const Ref<SegmentShading> shading = place ? SegmentShading::Of(place->segmentId) : nullptr;
  // Also none when a road is in range but its segment has no shading.
  if (!shading) return {};
  const auto [light, albedo] = shading->SampleColors(place->splineParameter, place->lanePosition);
  return settings.GetColor(light, albedo);
}

std::string DynamicGeometryParent::PathToParent(const SceneObject& parent, const SceneObject& target) {
  // If `parent` isn't met, the climb ends at the top of the hierarchy or after 16 ancestors, and a
  // deeper path loses its uppermost names. For a target C below A and B, the path grows from "C"
  // to "B/C" and "A/B/C".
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

void DynamicGeometryParent::BakingSettings::Describe(FieldTable& table) {
  using S = BakingSettings;
  table.Field("groundShaderDescriptions", &S::groundShaderDescriptions);
  table.Field("CubeSideRayCount", &S::cubeSideRayCount).Field("rayLength", &S::rayLength);
  table.Field("layerMask", &S::layerMask);
}

void DynamicGeometryParent::Describe(FieldTable& table) {
  // The instancing manager's priority of -170 puts it ahead of this component, so GetMeshClass can
  // already find a manager when the instancing components appear.
  table.Priority(30);  // after the objects below it have been placed and the road's shading has been baked
  table.Field("SplineShadingSettings", &DynamicGeometryParent::splineShadingSettings);
  table.Field("ShadingBakingSettings", &DynamicGeometryParent::shadingBakingSettings);
  table.Field("BakeShadingAtStart", &DynamicGeometryParent::bakeShadingAtStart);
  table.Field("IncludePrefabs", &DynamicGeometryParent::includePrefabs);
}

}  // namespace zr
