#pragma once

#include <memory>
#include <vector>

#include "platform/drawing/meshes/mesh.h"
#include "platform/scene/object.h"

namespace zr {

class Graphic;
class Texture;

// A group of images and texts in the scene that the UIBatchRenderer draws instead of their canvas. Its geometry is made
// anew only when one of its graphics looks different. Moving, scaling and tinting the group cost nothing; its rotation
// isn't applied.
class UIBatch : public Component {
 public:
  struct IndexContainer {  // the triangles that use one texture
    std::shared_ptr<Texture> texture;
    bool isText = false;  // as the first graphic with that texture was
    std::vector<uint32_t> indices;
  };

  // --- settings ---
  Color color;
  float pixelsPerUnit = 1;  // for which its texts and pictures are made

  void InitializeChildren();  // takes over the enabled graphics on its object and its active children
  bool IsDirty() const { return _isDirty; }
  void SetDirty();
  void Rebuild();

  // In the group's own space, as of the last rebuild.
  const std::vector<Vertex>& VertexBuffer() const { return _vertices; }
  const std::vector<IndexContainer>& IndexContainers() const { return _indexContainers; }
  Bounds GetBounds() const;
  void LogThings() const;

  // The container for the texture, which is added if it is missing.
  static std::vector<uint32_t>& GetIndices(std::vector<IndexContainer>& containers,
                                           const std::shared_ptr<Texture>& texture, bool isText);

  void OnCreated() override { InitializeChildren(); }
  void OnEnabled() override;
  void OnDisabled() override;
  void OnDestroyed() override { ReleaseGraphics(); }
  static void Describe(FieldTable& table);

 private:
  void Gather(const SceneObject& object);
  void ReleaseGraphics();

  std::vector<Ref<Graphic>> _graphics;
  bool _isDirty = true;
  std::vector<Vertex> _vertices;
  std::vector<IndexContainer> _indexContainers;
};

// Fades the colour of the UIBatch on its object between two looks.
class UIBatchStateAnimation : public Component {
 public:
  Color enabledColor, disabledColor;
  float enablingDuration = 0, disablingDuration = 0;  // seconds

  void SetState(bool enabled) { _targetEnabled = enabled; }

  void OnCreated() override;
  void OnLateFrame() override;
  static void Describe(FieldTable& table);

 private:
  Ref<UIBatch> _uiBatch;
  float _t = 1;  // 0 disabled, 1 enabled
  bool _targetEnabled = true;
};

}  // namespace zr
