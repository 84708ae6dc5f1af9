#pragma once

#include <memory>
#include <vector>

#include "rendering/ui_batching/ui_batch.h"

namespace zr {

class MeshRenderer;
class Shader;

// Draws all enabled UIBatch groups with the MeshRenderer on its object, as one mesh with a section for each texture. The
// shader takes each group's position, scale and colour from arrays that are refreshed in every frame.
// content/rendering/ui_batch_renderer.json is one that is ready for use.
class UIBatchRenderer : public Component {
 public:
  static constexpr size_t batchSize = 16;  // groups

  std::shared_ptr<Shader> shader;
  float tmpGradientScale = 10;  // for shaders that draw texts from distance fields

  static void Add(UIBatch& group);  // refuses, with an error, one more than there is room for
  static void Remove(UIBatch& group);
  static void SetDirty();
  static bool TurnOffByPlatform() { return false; }  // every platform can batch

  void OnEnabled() override;
  void OnStarted() override { StartRoutine(RebuildOnceLaidOut()); }
  void OnLateFrame() override;
  static void Describe(FieldTable& table);

 private:
  static Routine RebuildOnceLaidOut();
  void Rebuild();
  void SetupMaterials();
  void SetMeshRendererPropertyBlock();

  Ref<MeshRenderer> _meshRenderer;
  std::vector<UIBatch::IndexContainer> _submeshes;  // in the order in which their textures first appeared
};

}  // namespace zr
