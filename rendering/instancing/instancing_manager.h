#pragma once

#include <map>
#include <memory>
#include <vector>

#include "platform/drawing/renderer.h"
#include "rendering/instancing/mesh_class.h"

namespace zr {

// Draws one batch. It is never culled, so that it can be given its batch after the camera has culled.
class BatchDrawer : public Renderer {
 public:
  BatchDrawer() { castsShadow = false; }

  // `place` is where it counts as standing when draw calls are sorted.
  void Enable(const MaterialSet& batchMaterials, std::shared_ptr<Mesh> mesh, const Vec3& place);
  void Disable();

  const Mesh* DrawnMesh() const override { return _mesh.get(); }
  Bounds LocalBounds() const override;
  bool IsInWorldSpace() const override { return true; }

 private:
  std::shared_ptr<Mesh> _mesh;
  Vec3 _place;
};

// Draws the objects that have an InstancingRenderer. Once in a frame, just before the post-processor's scene camera
// renders, it cuts the visible objects of each mesh class into batches of up to 32, and gives each batch's materials the
// positions, rotations, scales and colours of its objects as arrays. There is one in a scene; without it, and while it
// is disabled, no further objects are instanced.
class InstancingManager : public Component {
 public:
  // Room for the draw calls of each camera, for a diagnostics view. Device::Figures has those of the whole frame.
  struct Statistics {
    struct Data {
      int drawCalls = 0, average = 0, max = 0, sum = 0, frames = 0, previousFrames = 0;
    };
    std::map<const Camera*, Data> cameraData;
  } statistics;

  static Ref<InstancingManager> Instance() { return _instance; }

  // Finds or makes the class. Null when such objects can't be instanced, or there is no enabled manager.
  static std::shared_ptr<MeshClass> GetMeshClass(std::shared_ptr<Mesh> mesh, MaterialSet materials,
                                                 int layer);
  static int InvalidBatchCollections();         // how many classes could not be instanced
  static void SetForceDisabled(bool disabled);  // for the profiler: instanced objects are not drawn

  // Sends the meshes of all dynamic geometry parents to the graphics card, ahead of their first draw.
  static void UploadMeshes();

  static bool TurnOffByPlatform() { return false; }  // every platform can instance

  // The post-processor's scene cameras.
  static void AddCamera(Camera& camera);
  static void RemoveCamera(Camera& camera);
  static void ClearStaticResources();

  void OnCreated() override;
  void OnEnabled() override;
  void OnFrame() override;
  void OnDisabled() override;
  void OnDestroyed() override;
  static void Describe(FieldTable& table) { table.Priority(-170); }  // before the objects that register

 private:
  using DrawerPool = InstancingPool<Ref<BatchDrawer>>;

  void BuildBatches(const Camera& camera);
  void DrawClass(MeshClass& meshClass, bool coarse);
  void ClearPool();

  static inline Ref<InstancingManager> _instance;
  std::vector<DrawerPool> _rendererPool;  // by layer
  bool _thisFrameWasProcessed = false;
};

}  // namespace zr
