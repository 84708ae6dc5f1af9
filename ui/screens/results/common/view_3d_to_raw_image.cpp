/*
 * Lets a camera draw into a texture and shows that texture in an image. Setting up makes the
 * texture and hands it to both sides, after releasing the one before.
 */
#include "ui/screens/results/common/view_3d_to_raw_image.h"

#include <utility>

#include "platform/canvas/painter.h"
#include "platform/canvas/rectangle.h"
#include "platform/drawing/camera.h"
#include "platform/drawing/textures/texture.h"
#include "platform/scene/fingerprint.h"

namespace zr {

void RawImage::Paint(CanvasPainter& painter) {
  if (sprite) painter.Draw(*sprite, painter.Area(), uvRect, color);
}

// Paint depends on uvRect, so it has to count here: a change of it alone would otherwise leave the
// fingerprint the same.
void RawImage::Sign(Fingerprint& fingerprint) const {
  Image::Sign(fingerprint);
  fingerprint.Add(uvRect);
}
template struct Registered<RawImage>;

void View3DToRawImage::Describe(FieldTable& table) {
  table.Field("image", &View3DToRawImage::_image);
  table.Field("androidImageRect", &View3DToRawImage::_androidImageRect);
}
template struct Registered<View3DToRawImage>;

// The texture takes its size from the image's current area, so the layout must be settled before:
// 640 by 360 gives 640 by 360 pixels.
void View3DToRawImage::SetupCamera(Camera& camera) {
  const Vec2 size = _image->Area().Size();
  CleanupMemory();
  _texture = std::make_shared<RenderTexture>(ToInt(size.x), ToInt(size.y));
  _texture->name = "View3DRawImage";
  _image->uvRect = _androidImageRect;
  camera.target = _texture;
  _image->sprite = std::make_shared<Sprite>(_texture);
  _image->color = {1, 1, 1, 1};
}

// The member is emptied as it is released, so a second call, such as the one from OnDestroyed,
// does nothing.
void View3DToRawImage::CleanupMemory() {
  if (_texture) std::exchange(_texture, nullptr)->Release();
}

}  // namespace zr
