#pragma once

#include <vector>

#include "platform/scene/object.h"

namespace zr {

class MeshRenderer;
class Renderer;

enum class HideReason { Respawn, CameraInside, Dissolved, Wrecked, ShadowOff, Profiler };

// Several features hide a car's renderers, at times that overlap. A renderer stays off while any reason holds, and then
// returns to what it was before the first.
void SetHidden(Renderer& renderer, HideReason reason, bool hidden);

// Hides everything below a car's node "geometry" while the car respawns.
class CarVisualHider : public Component {
 public:
  void Hide() { SetVisible(false); }
  void Show() { SetVisible(true); }

 private:
  void SetVisible(bool visible);

  std::vector<Ref<MeshRenderer>> _items;  // while they are hidden
  bool _isVisible = true;
};

}  // namespace zr
