#pragma once

namespace zr {

class Camera;

// A scene that mostly stands still, as behind a menu, needn't be drawn whole in every frame.
struct StillScene {
  // Renders a camera that has a target of its own. Where `mayReuse` and the device's quality allow it, only what has moved is
  // drawn, over a picture of the rest, and what is drawn on the screen afterwards is limited to that as well. Then it answers
  // true. Every few frames the whole picture is renewed, for what changes slowly.
  static bool Render(Camera& camera, bool mayReuse);
};

}  // namespace zr
