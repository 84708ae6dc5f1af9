#pragma once

#include "platform/scene/object.h"

namespace zr {

class Canvas;
class Raycaster;

// Lifts a control above the tutorial's popup, or to an exact sorting order, and lets it take taps there. It does so
// with a canvas and a raycaster on the control, which lowering destroys.
class DynamicTutorialUILayerController : public Living {
 public:
  DynamicTutorialUILayerController(Ref<SceneObject> target, bool onTopOfTutorialPopup, int exactLayer)
      : _target(target), _onTopOfTutorialPopup(onTopOfTutorialPopup), _exactLayer(exactLayer) {}

  void SetActive(bool state);
  // After a lowering this waits a frame, because destroyed components exist until the frame's end.
  void UpdateDesiredState();

 private:
  void Apply();

  Ref<SceneObject> _target;
  bool _onTopOfTutorialPopup;
  int _exactLayer;

  Ref<Canvas> _canvas;
  Ref<Raycaster> _raycaster;
  bool _isComponentsDestroyed = false;
  int _desiredSortingOrder = -1;
  bool _desiredState = false;
};

}  // namespace zr
