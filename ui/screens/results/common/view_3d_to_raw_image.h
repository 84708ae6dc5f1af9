#pragma once

#include <memory>

#include "platform/scene/object.h"

namespace zr {

class Image;
class RenderTexture;

// Shows what a camera sees in an image of the interface, through a texture of the image's size.
class View3DToRawImage : public Component {
 public:
  void SetupCamera(Camera& camera);  // replaces the texture
  void CleanupMemory();

  void OnDestroyed() override { CleanupMemory(); }
  static void Describe(FieldTable& table);

 private:
  Ref<Image> _image;
  std::shared_ptr<RenderTexture> _texture;
};

}  // namespace zr
