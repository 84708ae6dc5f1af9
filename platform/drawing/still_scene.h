#pragma once

namespace zr {

class Camera;
class RenderTexture;

// A scene that mostly stands still, as behind a menu, needn't be drawn whole in every frame.
struct StillScene {
  // Renders a camera that has a target of its own. Where `mayReuse` and the device's quality allow it, only what has moved is
  // drawn, over a picture of the rest, and what is drawn on the screen afterwards is limited to that as well. Then it answers
  // true. Every few frames the whole picture is renewed, for what changes slowly.
  static bool Render(Camera& camera, bool mayReuse);
  // For what has been drawn anew to lie over that picture, such as its bloom: where it has changed, so has the screen.
  static void AddLayer(const RenderTexture& layer);
};

}  // namespace zr
