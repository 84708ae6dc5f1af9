#pragma once

#include <memory>

#include "platform/scene/object.h"

namespace zr {

class MeshClass;
class MeshRenderer;

// Has its object drawn in the batches of the InstancingManager. The object's own renderer goes on deciding whether it is
// visible, and casting its shadow. While this is disabled the object draws itself. It disables itself where the object
// can't be instanced, and when the renderer gets another mesh, other materials or properties than it had at first.
class InstancingRenderer : public Component {
 public:
  Color color;          // multiplied with the renderer's
  int listHandle = -1;  // its place among the visible instances of its class; -1: not visible

  bool IsValid() const { return !_meshClass.expired(); }
  MeshRenderer& Source() const { return *_renderer; }
  bool IsSourceVisible() const;
  Color Tint() const;               // of its copy in a batch
  void SetMaterialPropertyBlock();  // makes the object's own renderer show `color`

  void OnEnabled() override;
  void OnDisabled() override;
  void OnVisible() override;
  void OnInvisible() override;
  static void Describe(FieldTable& table) { table.Field("Color", &InstancingRenderer::color); }

 private:
  void Register();

  Ref<MeshRenderer> _renderer;
  std::weak_ptr<MeshClass> _meshClass;
};

}  // namespace zr
