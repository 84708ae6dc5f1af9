#pragma once

#include <memory>
#include <string>

#include "platform/content/resources.h"
#include "rendering/codecs/byte_stream.h"

namespace zr {

class Mesh;

// A mesh of a car as five encoded streams. It is decoded once, and then holds the mesh in their place.
class CarCompactMesh {
 public:
  CarCompactMesh() = default;
  // Positions are quantised over `box`.
  CarCompactMesh(const Mesh& source, const Bounds& box, bool forceUncompressedColor);

  bool IsEmpty() const { return _vertices.empty() && !_runtimeMesh; }
  const std::shared_ptr<Mesh>& GetMesh();
  void Decode();
  void SetCacheName(std::string name) { _cacheName = std::move(name); }
  // Only a note: this platform keeps every mesh readable.
  void PreserveMeshDataForRead() { _preserveMeshDataForRead = true; }
  bool PreservesMeshDataForRead() const { return _preserveMeshDataForRead; }
  void CleanUp() { _runtimeMesh = nullptr; }

  static void Describe(FieldTable& table);

 private:
  ByteBlock _vertices, _indices, _uv0, _colors, _normals;
  Bounds _decompressBounds, _meshBounds;
  std::shared_ptr<Mesh> _runtimeMesh;
  std::string _cacheName;
  bool _preserveMeshDataForRead = false;
};

// A compact mesh that several cars share.
struct CarCompactMeshData : Asset {
  CarCompactMesh compactMesh;
  CarCompactMesh coarseMesh;  // for the distance and the sun's shadows; may be empty

  static void Describe(FieldTable& table);
};

// Decodes a compact mesh into the renderer beside it, before other components look at that.
class CarCompactMeshComponent : public Component {
 public:
  std::shared_ptr<CarCompactMeshData> data;  // goes before `compactMesh`
  CarCompactMesh compactMesh;

  CarCompactMesh* CompactMesh();  // null when it has none
  std::string GetCacheName() const;
  void CopyFrom(const CarCompactMeshComponent& source);

  // --- preparing content ---
  void Compress(const Bounds& box);  // takes the mesh out of the renderer
  static void CreateForGameObject(SceneObject& object, const Bounds& box);
  static void CreateForGameObject(SceneObject& object, const Bounds& box,
                                  std::shared_ptr<CarCompactMeshData>& shared);

  void OnCreated() override;
  void OnDestroyed() override { compactMesh.CleanUp(); }
  static void Describe(FieldTable& table);
};

}  // namespace zr
