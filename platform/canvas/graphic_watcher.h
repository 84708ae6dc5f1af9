#pragma once

#include "platform/canvas/painter.h"
#include "platform/core/notification.h"

namespace zr {

class Graphic;

// For code that draws graphics itself instead of their canvas: tells when one of them looks different, and gives its
// triangles.
class GraphicWatcher {
 public:
  // Raised after the layouts of each frame in which the graphic's look, colour or size has changed, but not when it
  // has only moved. A graphic is watched for as long as this has listeners.
  static Notification<>& OnChanged(Graphic& graphic);

  // A culled graphic still takes part in layouts and touches, but its canvas doesn't draw it.
  static void SetCulled(Graphic& graphic, bool culled);
  static bool IsCulled(const Graphic& graphic);

  // Replaces the drawing by the graphic's triangles in its own units. Texts and pictures are made for that many pixels.
  static void Tessellate(Graphic& graphic, float pixelsPerUnit, CanvasDrawing& drawing);
};

}  // namespace zr
