#pragma once

#include "ui/framework/icons/pixel_canvas.h"

namespace zr {

class SceneObject;

// From where a model is seen. The picture is always framed so that the model fills it.
struct ModelView {
  float yaw = 215;     // degrees; 180 looks at the front, 270 at the right side
  float pitch = 14;    // degrees from above
  float distance = 3;  // in diameters of the model; nearer exaggerates the perspective
};

// A picture of the opaque meshes of a template or an object, in studio light, over a soft shadow on a clear background.
// It is painted on the processor, so it needs no device and no scene, and leaves the frame's lights and cameras alone.
PixelCanvas PaintModel(const SceneObject& root, const ModelView& view, int width, int height);

}  // namespace zr
