#pragma once

#include "platform/scene/object.h"

namespace zr {

class PostProcessor;

// Hands the camera on its object to the post-processor. That camera then draws no geometry itself, only the composed
// picture. In a scene without a post-processor it draws as any other.
class PostProcessorAttacher : public Component {
 public:
  Ref<Camera> CreateSecondaryCamera();  // for the second view of a split screen; made once

  void OnEnabled() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 private:
  void Attach(int context, Camera& camera);
  void Detach(int context, Ref<Camera> camera);
  void BeforeCull(Camera& camera);
  void AfterRender(Camera& camera);

  Ref<PostProcessor> _postProcessor;  // none: the one that is enabled when this is
  Ref<Camera> _secondaryCamera;

  Ref<Camera> _targetCamera;
  std::optional<uint32_t> _prevCullingMask;  // while the target camera renders
};

// Gives a camera that the post-processor doesn't drive the shader values that go with a camera.
class PostProcessorSceneView : public Component {
 public:
  void OnEnabled() override;
  void OnDisabled() override;
  static void Describe(FieldTable&) {}
};

}  // namespace zr
