#pragma once

#include <memory>
#include <vector>

#include "platform/maths/maths.h"
#include "platform/scene/object.h"

namespace zr {

class Material;
class Mesh;

// Base of everything that cameras draw. Culled by its bounds; tells its object's components when some camera begins
// or ceases to see it.
class Renderer : public Component {
 public:
  std::vector<std::shared_ptr<Material>> materials;  // by section; missing ones are those of the mesh
  Color color;                                       // multiplied with the materials'
  bool castsShadow = true;
  float farthest = 0;  // metres from a camera beyond which it isn't drawn; 0: always drawn

  virtual const Mesh* DrawnMesh() const = 0;  // none: nothing to draw now
  virtual Bounds LocalBounds() const;
  const Bounds& WorldBounds() const;
  bool IsVisible() const { return _visible; }  // to some camera, in the last frame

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
};

class MeshRenderer : public Renderer {
 public:
  std::shared_ptr<Mesh> mesh;

  const Mesh* DrawnMesh() const override { return mesh.get(); }
  static void Describe(FieldTable& table);
};

}  // namespace zr
