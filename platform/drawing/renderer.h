#pragma once

#include <memory>
#include <vector>

#include "platform/maths.h"
#include "platform/object.h"

namespace zr {

class Material;
class Mesh;

// Base of everything that cameras draw. Culled by its bounds; tells its object's components when some camera begins
// or ceases to see it.
class Renderer : public Component {
 public:
  std::vector<std::shared_ptr<Material>>
      materials;  // one for each section; missing ones are named by the mesh
  Color color;    // multiplied with the materials'; equal meshes stay one draw call
  bool castsShadow = true;

  virtual const Mesh* DrawnMesh() const = 0;  // none: nothing to draw now
  virtual Bounds LocalBounds() const;
  Bounds WorldBounds() const;
  bool IsVisible() const { return _visible; }  // to some camera, in the last frame
  const std::shared_ptr<Material>& MaterialOf(size_t section) const;

  static const std::vector<Renderer*>& All();  // enabled ones, in no order

  void OnEnabled() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 private:
  friend class Visibility;
  bool _visible = false;
  int64_t _seenInFrame = -1;
  size_t _index = 0;  // in All()
  mutable Bounds _localBounds, _worldBounds;
  mutable uint32_t _poseVersion = UINT32_MAX;
  mutable std::vector<std::shared_ptr<Material>> _named;  // by the mesh that is drawn now
  mutable LifeId _namedBy;
};

class MeshRenderer : public Renderer {
 public:
  std::shared_ptr<Mesh> mesh;

  const Mesh* DrawnMesh() const override { return mesh.get(); }
  static void Describe(FieldTable& table);
};

}  // namespace zr
