#pragma once

#include <memory>

#include "platform/canvas/graphic.h"

namespace zr {

class RenderTexture;

// An image that stretches a part of its texture over its whole rectangle.
class RawImage : public Image {
 public:
  Rect uvRect{0, 0, 1, 1};  // shares of the texture, from its lower left

  void Paint(CanvasPainter& painter) override;
  void Sign(Fingerprint& fingerprint) const override;
};

// Shows what a camera sees in an image of the interface, through a texture of the image's size.
class View3DToRawImage : public Component {
 public:
  void SetupCamera(Camera& camera);  // replaces the texture
  Ref<RawImage> GetRawImage() const { return _image; }
  const std::shared_ptr<RenderTexture>& GetRenderTexture() const { return _texture; }  // may be none
  void CleanupMemory();

  void OnDestroyed() override { CleanupMemory(); }
  static void Describe(FieldTable& table);

 private:
  Ref<RawImage> _image;
  Rect _androidImageRect{0, 0, 1, 1};  // the part of the texture that the image shows
  std::shared_ptr<RenderTexture> _texture;
};

}  // namespace zr
