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
  std::vector<std::shared_ptr<Material>> materials;  // one for each section; missing ones come from the mesh
  bool castsShadow = true;
  bool receivesShadow = true;

  virtual Bounds LocalBounds() const = 0;
  Bounds WorldBounds() const;
  bool IsVisible() const { return _visible; }        // to some camera, in the last frame drawn

  void OnEnabled() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 private:
  friend class Device;
  friend class CameraPass;
  bool _visible = false;
  uint32_t _seen = 0;
  mutable Bounds _worldBounds;
  mutable uint32_t _boundsVersion = 0;
};

class MeshRenderer : public Renderer {
 public:
  std::shared_ptr<Mesh> mesh;
  Color color;                                       // multiplied with the materials'; equal meshes stay one draw call

  Bounds LocalBounds() const override;
  static void Describe(FieldTable& table);
};

}  // namespace zr
