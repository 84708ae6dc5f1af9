#pragma once

#include <memory>

#include "platform/drawing/camera.h"

namespace zr {

// For recordings: the scene and the interface are drawn into a picture each, and the screen shows both as always. Add
// it to any object of a scene.
class RecorderViewComposer : public Component {
 public:
  // Both textures have the size of the screen and exist after the first frame.
  std::shared_ptr<RenderTexture> gameView;
  std::shared_ptr<RenderTexture> uiView;  // transparent where there is no interface

  void OnLateFrame() override;
  void OnDisabled() override;
  static void Describe(FieldTable&) {}

 private:
  void Release();

  Ref<Camera> _gameCamera;
  Ref<Camera> _uiCamera;  // renders no layers, so it only clears the interface's texture in every frame
};

}  // namespace zr
