/*
 * Turns the registered instances into batches and hands each to a pooled drawer before the scene
 * camera renders. Objects get a shared MeshClass through GetMeshClass; the registry keeps these
 * classes in world state, while the drawers belong to the manager. OnFrame allows a new build and
 * prepares queued geometry, and the scene camera's next render then runs BuildBatches, which
 * refreshes and sorts each valid class and draws its fine and coarse instances separately. Drawers
 * left without a batch are emptied at the end.
 */
#include "rendering/instancing/instancing_manager.h"

#include <map>
#include <tuple>
#include <utility>

#include "foundation/dev/game_profiler.h"
#include "foundation/scenes/destroy_for_server.h"
#include "foundation/scenes/loading_scene_manager.h"
#include "platform/core/log.h"
#include "platform/core/world_state.h"
#include "platform/drawing/camera.h"
#include "platform/drawing/immediate.h"
#include "platform/drawing/material.h"
#include "platform/drawing/meshes/mesh.h"
#include "platform/scene/world.h"
#include "rendering/instancing/dynamic_geometry_parent.h"
#include "rendering/instancing/instancing_renderer.h"
#include "rendering/post/post_processor.h"

namespace zr {

template struct Registered<InstancingManager>;

namespace {

struct InstancingRegistry {
  // The key holds its mesh and materials, so no other asset can come to have their addresses.
  using Key = std::tuple<std::shared_ptr<Mesh>, MaterialSet, int /*layer*/>;

  std::map<Key, std::shared_ptr<MeshClass>> byKey;  // null for a class that can't be instanced
  std::vector<std::shared_ptr<MeshClass>> classes;  // the valid ones, in the order of their registration
  std::vector<Ref<Camera>> camerasToProcess;
  int invalidBatchCollections = 0;
  bool forceDisabled = false;
};

// Empties both containers together: a class left in only one would be drawn without being found by
// GetMeshClass, or found without being drawn. The count of invalid classes stays.
void ClearMeshClasses() {
  WorldState<InstancingRegistry>().byKey.clear();
  WorldState<InstancingRegistry>().classes.clear();
}

// Drops the instances whose renderers have been switched off or changed, of which no hook tells, and updates the others.
void RefreshInstances(MeshClass& meshClass, const Camera& camera) {
  auto& entries = meshClass.list.Entries();
  // Goes from the back because dropping an instance takes its entry out of this very list; the
  // lower indices, still to come, stay valid.
  for (size_t i = entries.size(); i-- > 0;) {
    InstancingRenderer& instance = *entries[i].instance;
    if (!instance.IsSourceVisible()) {
      instance.OnInvisible();
      continue;
    }
    if (!meshClass.Fits(instance.Source())) {
      instance.SetEnabled(false);
      continue;
    }
    if (entries[i].poseVersion != instance.Object().PoseVersion()) entries[i].ReadPose();
    entries[i].isCoarse = meshClass.HasCoarseMesh() && instance.Source().IsCoarseFor(camera);
    // Squares sort in the same order as the distances and need no root.
    entries[i].squaredDistance = LengthSquared(instance.Object().Position() - camera.Object().Position());
  }
  meshClass.list.SortByDistance();
}

// The comma expression registers the switch while statics are initialised and yields true just to
// have a value to store.
[[maybe_unused]] const bool hasInstancingSwitch =
    (GameProfiler::AddSwitch("instancing", [](bool on) { InstancingManager::SetForceDisabled(!on); }), true);

const auto instancingEndsWithTheScene =
    LoadingSceneManager::onClearStaticResources.AddForever(&InstancingManager::ClearStaticResources);

}  // namespace

void BatchDrawer::Enable(const MaterialSet& batchMaterials, std::shared_ptr<Mesh> mesh, const Vec3& place) {
  materials = batchMaterials;
  _mesh = std::move(mesh);
  _place = place;
}

void BatchDrawer::Disable() {
  materials.clear();
  _mesh = nullptr;
}

Bounds BatchDrawer::LocalBounds() const { return {_place, Mesh::neverCulled.extents}; }

std::shared_ptr<MeshClass> InstancingManager::GetMeshClass(std::shared_ptr<Mesh> mesh, MaterialSet materials,
                                                           int layer) {
  // Nothing is recorded in this case, so the same objects can ask again once a manager is enabled.
  if (!_instance || !_instance->IsActiveAndEnabled()) return nullptr;
  InstancingRegistry& registry = WorldState<InstancingRegistry>();
  // The key takes copies, because both arguments are moved into the class below. A new key starts
  // with null, so a combination that can't be instanced is built and counted once and then
  // answered from the map until it is cleared.
  const auto [entry, isNew] = registry.byKey.try_emplace({mesh, materials, layer});
  if (!isNew) return entry->second;
  auto meshClass = std::make_shared<MeshClass>(std::move(mesh), std::move(materials), layer);
  if (meshClass->batchCollection.IsValid())
    entry->second = registry.classes.emplace_back(std::move(meshClass));
  else
    ++registry.invalidBatchCollections;
  return entry->second;
}

int InstancingManager::InvalidBatchCollections() {
  return WorldState<InstancingRegistry>().invalidBatchCollections;
}

void InstancingManager::SetForceDisabled(bool disabled) {
  WorldState<InstancingRegistry>().forceDisabled = disabled;
}

void InstancingManager::UploadMeshes() {
  const auto uploadBelow = [](const SceneObject& root) {
    for (const Ref<MeshRenderer>& renderer : root.GetAllInChildren<MeshRenderer>(true))
      if (renderer->mesh) Immediate::Upload(*renderer->mesh);
  };
  for (const Ref<DynamicGeometryParent>& parent : World::Current().FindAll<DynamicGeometryParent>()) {
    uploadBelow(parent->Object());
    for (const Ref<SceneObject>& prefab : parent->includePrefabs)
      if (prefab) uploadBelow(*prefab);
  }
}

void InstancingManager::AddCamera(Camera& camera) {
  WorldState<InstancingRegistry>().camerasToProcess.push_back(camera);
}

void InstancingManager::RemoveCamera(Camera& camera) {
  std::erase(WorldState<InstancingRegistry>().camerasToProcess, Ref(camera));
}

void InstancingManager::ClearStaticResources() {
  // `_instance` is emptied first, so when this manager is destroyed later, OnDestroyed leaves the
  // classes of the next scene alone.
  if (_instance) std::exchange(_instance, {})->ClearPool();
  ClearMeshClasses();
  WorldState<InstancingRegistry>().camerasToProcess.clear();
}

void InstancingManager::OnCreated() {
  if (DestroyForServer(*this)) return;
  if (_instance) {
    for (const Ref<InstancingManager>& manager : {_instance, Ref(this)})
      LogError("there must be only one InstancingManager\nclick to select: {0}", manager->Name());
    // The newer manager takes over. The older one stays, but its empty pool makes its render hook
    // return at once.
    _instance->ClearPool();
  }
  _instance = this;
  // A drawer that is made after the camera has culled misses that frame, hence the spare ones.
  constexpr int layerCount = 32;
  constexpr size_t sparesOfDefaultLayer = 32, sparesOfOtherLayers = 2;
  // The order of the pools matters, since DrawClass uses the layer as index. Together they ask for
  // 32 + 31 * 2 = 94 spare drawers.
  for (int layer = 0; layer < layerCount; ++layer) {
    const auto make = [this, layer]() -> Ref<BatchDrawer> {
      SceneObject& object = SceneObject::Create("Instancing Batch", Object());
      object.layer = layer;
      return object.Add<BatchDrawer>();
    };
    _rendererPool.emplace_back(make, layer == 0 ? sparesOfDefaultLayer : sparesOfOtherLayers);
  }
}

void InstancingManager::OnEnabled() {
  Camera::BeforeRender().Add(this, 0, [this](Camera& camera) {
    const Ref<PostProcessor> post = PostProcessor::Instance();
    if (_thisFrameWasProcessed || _rendererPool.empty() || !post || post->Context().sceneCamera != &camera)
      return;
    // Set only after all the tests, so that another camera rendering earlier doesn't use up the
    // frame's one build.
    _thisFrameWasProcessed = true;
    BuildBatches(camera);
  });
}

void InstancingManager::OnDisabled() { Camera::BeforeRender().Remove(this); }

void InstancingManager::OnFrame() {
  _thisFrameWasProcessed = false;
  DynamicGeometryParent::ProcessInitialization();
}

void InstancingManager::OnDestroyed() {
  ClearPool();
  if (_instance != this) return;
  _instance = {};
  ClearMeshClasses();
}

void InstancingManager::ClearPool() {
  for (DrawerPool& pool : _rendererPool)
    for (const Ref<BatchDrawer>& drawer : pool.All())
      if (drawer) {
        drawer->Disable();
        Destroy(drawer->Object());
      }
  _rendererPool.clear();
}

void InstancingManager::BuildBatches(const Camera& camera) {
  // Drawers are handed out anew from the start, and those left over are disabled at the end: if a
  // pool holds 5 and 3 are used now, 2 lose their batch. With forceDisabled all of them do.
  for (DrawerPool& pool : _rendererPool) pool.Reset();
  const InstancingRegistry& registry = WorldState<InstancingRegistry>();
  if (!registry.forceDisabled)
    for (const auto& meshClass : registry.classes) {
      // Reset once for both passes, so that the coarse batches don't get materials that this
      // frame's fine ones are using.
      meshClass->materialPool.Reset();
      RefreshInstances(*meshClass, camera);
      DrawClass(*meshClass, false);
      DrawClass(*meshClass, true);
    }
  for (DrawerPool& pool : _rendererPool)
    for (const Ref<BatchDrawer>& drawer : pool.Rest()) drawer->Disable();
}

void InstancingManager::DrawClass(MeshClass& meshClass, bool coarse) {
  static const ShaderId positionsId("_InstancePositions"), rotationsId("_InstanceRotations"),
      colorsId("_InstanceColors");
  constexpr Vec4 scaleZero{128, 128, 128, 128};  // a copy without an instance shrinks to a point
  BatchCollection& batches = coarse ? meshClass.coarseBatchCollection : meshClass.batchCollection;
  std::array<Vec4, BatchCollection::maxBatchSize> positions, rotations;
  std::array<Color, BatchCollection::maxBatchSize> colors;
  size_t count = 0;

  const auto flush = [&] {
    // The mesh can have more copies than there are instances, so the rest of the array must not
    // keep the values of the previous batch.
    std::fill(rotations.begin() + count, rotations.end(), scaleZero);
    // The arrays are set now but read when the drawers are drawn later, so each batch needs a set
    // of materials of its own.
    const MaterialSet& materials = meshClass.materialPool.Get();
    for (const auto& material : materials) {
      material->SetArray(positionsId, positions);
      material->SetArray(rotationsId, rotations);
      material->SetArray(colorsId, colors);
    }
    _rendererPool[static_cast<size_t>(meshClass.layer)].Get()->Enable(
        materials, batches.GetMesh(static_cast<int>(count)),
        {positions[0].x, positions[0].y, positions[0].z});
    count = 0;
  };
  for (const DoubleLinkedFastList::Entry& entry : meshClass.list.Entries()) {
    if (entry.isCoarse != coarse) continue;
    positions[count] = entry.position;
    rotations[count] = entry.rotation;
    colors[count] = entry.instance->Tint();
    // Flushes as soon as the batch is full, before the next entry could run past the arrays. With
    // a batch size of 32, 70 matching instances give batches of 32, 32 and 6, the last one flushed
    // after the loop.
    if (static_cast<int>(++count) >= batches.BatchSize()) flush();
  }
  if (count) flush();
}

}  // namespace zr
