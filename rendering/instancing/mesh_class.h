#pragma once

#include <array>
#include <memory>
#include <vector>

#include "platform/core/life.h"
#include "platform/maths/maths.h"
#include "rendering/instancing/instancing_pool.h"

namespace zr {

class InstancingRenderer;
class Material;
class Mesh;
class MeshRenderer;

using MaterialSet = std::vector<std::shared_ptr<Material>>;  // by section

// The batch meshes of one source mesh, with 1, 2, 4, 8, 16 and 32 copies, or as many as fit. Each is built when it is
// first needed.
class BatchCollection {
 public:
  static constexpr int maxPower = 5, maxBatchSize = 1 << maxPower;

  BatchCollection(const Mesh& source, const MaterialSet& materials);  // both have to outlive it

  // Invalid when a shader can't be instanced, or the mesh is too large.
  bool IsValid() const { return _batchSize > 0; }
  int BatchSize() const { return _batchSize; }
  const std::shared_ptr<Mesh>& GetMesh(int count);  // the smallest that has so many copies
  static int GetMeshIndex(int count);

 private:
  const Mesh& _source;
  std::vector<std::string_view> _shaderNames;
  int _batchSize = 0;
  std::array<std::shared_ptr<Mesh>, maxPower + 1> _batches;
};

// The visible instances of a mesh class, without gaps. Each knows its place in the list as its handle.
class DoubleLinkedFastList {
 public:
  struct Entry {
    Ref<InstancingRenderer> instance;
    Vec4 position, rotation;  // as the shader takes them
    uint32_t poseVersion = 0;
    // In this frame.
    bool isCoarse = false;
    float squaredDistance = 0;  // from the camera

    void ReadPose();
  };

  void Add(InstancingRenderer& instance);
  void Remove(int handle);  // the last one takes its place
  void SortByDistance();    // the nearest first, so that they hide the others before those are shaded
  std::vector<Entry>& Entries() { return _entries; }

  // The shader finds the scale in the whole part of the rotation's x, y and z, in steps of 1/64.
  static float EncodeScaleComponent(float scale) { return std::trunc(scale * 64 + 128); }

 private:
  std::vector<Entry> _entries;
};

// What the objects with the same mesh, materials and layer share. Objects that are far enough away for the coarse
// version of the mesh get batches of their own.
class MeshClass {
 public:
  MeshClass(std::shared_ptr<Mesh> sourceMesh, MaterialSet sourceMaterials, int layer);
  MeshClass(const MeshClass&) = delete;

  bool HasCoarseMesh() const;
  // It has this mesh and these materials, and no properties of its own.
  bool Fits(const MeshRenderer& renderer) const;
  MaterialSet GetMaterials() const;  // new copies, set up for instancing

  const std::shared_ptr<Mesh> sourceMesh;
  const MaterialSet sourceMaterials;
  const int layer;
  BatchCollection batchCollection, coarseBatchCollection;
  // The arrays are set on the materials, so each batch needs its own.
  InstancingPool<MaterialSet> materialPool;
  DoubleLinkedFastList list;
};

}  // namespace zr
