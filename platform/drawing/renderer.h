#pragma once

#include <memory>
#include <vector>

#include "platform/drawing/shader_values.h"
#include "platform/maths/maths.h"
#include "platform/scene/object.h"

namespace zr {

class Material;
class Mesh;

// Base of everything that cameras draw. Culled by its bounds; tells its object's components when some camera begins
// or ceases to see it.
class Renderer : public Component {
 public:
  // The late hooks of particles and trails run at this priority: after cars and cameras have moved, before any camera
  // renders.
  static constexpr int effectsPriority = 9000;

  std::vector<std::shared_ptr<Material>> materials;  // by section; missing ones are those of the mesh
  Color color;                                       // multiplied with the materials'
  bool castsShadow = true;
  bool isBatched = false;  // another renderer draws it; it is still culled, and casts its own shadow
  float farthest = 0;      // metres from a camera beyond which it isn't drawn; 0: always drawn
  float detail = 1;        // multiplies the distance from which the coarse version of its mesh is drawn

  // For a mesh that is large and flat: the size of the details that its coarse version lacks, in metres. 0: its own size.
  float detailSize = 0;
  // Values that go before the materials' for this renderer alone. With any of them it shares no draw call.
  PropertyBlock properties;
  std::vector<PropertyBlock> sectionProperties;  // by section; go before `properties`

  size_t MaterialCount() const;
  // The renderer's own material, else the mesh's, else a plain one.
  const std::shared_ptr<Material>& MaterialAt(size_t section) const;
  // Replaces its materials by copies that only it uses, the first time that it is asked.
  const std::vector<std::shared_ptr<Material>>& OwnMaterials();

  virtual const Mesh* DrawnMesh() const = 0;  // null: nothing to draw now
  virtual Bounds LocalBounds() const;
  virtual bool IsInWorldSpace() const { return false; }  // mesh and bounds ignore the object's pose
  virtual void Prepare(const Camera&) {}  // may build the mesh for the camera that is about to draw it
  const Matrix& Pose() const;
  const Bounds& WorldBounds() const;
  // Whether it is so small in the camera's picture that the coarse version of its mesh is drawn.
  bool IsCoarseFor(const Camera& camera) const;
  bool IsMoving()
      const;  // with its body, so that a shadow that isn't drawn in every frame would trail behind it
  bool IsVisible() const { return _visible; }  // to some camera, in the last frame

  static const std::vector<Renderer*>& All();  // enabled ones, in no order

  void OnEnabled() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 private:
  friend class Visibility;
  bool _ownsMaterials = false;
  bool _visible = false;
  int64_t _seenInFrame = -1;
  size_t _index = 0;  // in All()
  mutable Bounds _localBounds, _worldBounds;
  mutable uint32_t _poseVersion = UINT32_MAX;
};

class MeshRenderer : public Renderer {
 public:
  std::shared_ptr<Mesh> mesh;

  const Mesh* DrawnMesh() const override { return mesh.get(); }
  static void Describe(FieldTable& table);
};

}  // namespace zr
