/*
 * Lifts a control above other UI by giving it its own canvas and raycaster, and lowers it by
 * destroying them. SetActive records the wanted state, which Apply reads when it runs, so a
 * delayed run follows the latest call.
 */
#include "ui/tutorial/popup/tutorial_layer_controller.h"

#include "foundation/objects/object_extensions.h"
#include "foundation/time/coroutine_starter.h"
#include "platform/canvas/canvas.h"
#include "ui/tutorial/popup/dynamic_tutorial_popup.h"

namespace zr {

void DynamicTutorialUILayerController::SetActive(bool state) {
  _desiredState = state;
  // Sampled at the call: popup at 40 gives 41, hidden popup (-1) gives 0.
  _desiredSortingOrder = _onTopOfTutorialPopup ? DynamicTutorialPopup::CurrentLayer() + 1 : _exactLayer;
  UpdateDesiredState();
}

void DynamicTutorialUILayerController::UpdateDesiredState() {
  // After a lowering, waiting a frame keeps GetOrCreate from picking up components still being
  // destroyed.
  if (_isComponentsDestroyed)
    CoroutineStarter::InvokeAfterFrames(this, 1, [this] { Apply(); });
  else
    Apply();
}

void DynamicTutorialUILayerController::Apply() {
  if (!_target) return;
  if (_desiredState) {
    _canvas = GetOrCreate<Canvas>(_target->Get<Component>());
    _raycaster = GetOrCreate<Raycaster>(_target->Get<Component>());
  } else {
    Destroy(Ref<Component>(_raycaster));
    Destroy(Ref<Component>(_canvas));
  }
  _isComponentsDestroyed = !_desiredState;
  if (!_canvas) return;
  _canvas->overrideSorting = _desiredState;
  _canvas->sortingOrder = _desiredState ? _desiredSortingOrder : 1;
}

}  // namespace zr
