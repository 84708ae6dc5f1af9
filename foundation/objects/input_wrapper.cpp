/*
 * Follows up to two fingers by id from frame to frame. Update clears the last results, measures
 * the pinch from the stored positions and only then hands each touch to Handle, which assigns,
 * moves or releases fingers. A pinch therefore shows one frame after the touches that made it,
 * while a drag shows at once.
 */
#include "foundation/objects/input_wrapper.h"

namespace zr {

// Assigning a fresh wrapper resets fingers, results and flags together; only the two settings from
// the constructor are carried over.
void InputWrapper::ClearInput() {
  InputWrapper cleared;
  cleared._filterRect = _filterRect;
  cleared._noFingerSwitch = _noFingerSwitch;
  *this = cleared;
}

void InputWrapper::Update() {
  _drag = {};
  dz = 0;
  if (IsZoomGesture()) {
    float distance = Distance(_finger1.position, _finger2.position);
    dz = distance - _distance;
    _distance = distance;
  }
  inputStart1 = inputStart2 = inputEnd1 = inputEnd2 = inputOccured = false;
  for (const Touch& touch : Input::Touches()) Handle(touch);
  if (Input::Touches().empty()) _finger1.id = _finger2.id = -1;  // their end may never have arrived
}

void InputWrapper::Handle(const Touch& touch) {
  const bool isFirst = touch.finger == _finger1.id, isSecond = touch.finger == _finger2.id;
  const bool isOutside = _filterRect && !_filterRect->Contains(touch.position);
  // Only the beginning of a touch is tested against the rectangle. Later phases need a finger
  // already followed, so a drag may leave the rectangle without breaking off.
  if (touch.phase == Touch::Phase::Began ? isOutside : !isFirst && !isSecond) return;
  inputOccured = true;
  const bool isAlone = _finger2.id < 0;
  switch (touch.phase) {
    case Touch::Phase::Moved:
    case Touch::Phase::Stationary:
      // Must come before the new position is stored, because the old one is the start of this
      // frame's drag.
      if (isFirst && isAlone) _drag = touch.position - _finger1.position;
      (isFirst ? _finger1 : _finger2).position = touch.position;
      break;
    case Touch::Phase::Ended:
    case Touch::Phase::Cancelled:
      if (!isFirst) {
        _finger2.id = -1;
        inputEnd2 = true;
        break;
      }
      inputEnd1 = true;
      if (!_noFingerSwitch && isAlone) _drag = touch.position - _finger1.position;
      if (!_noFingerSwitch && !isAlone) {
        // The position moves along with the id, so the drag goes on without a jump: a finger taken
        // over at 60 and moved to 65 drags by 5.
        _finger1 = _finger2;
        _finger2.id = -1;
      } else {
        _finger1.id = -1;
      }
      break;
    case Touch::Phase::Began:
      if (_finger1.id < 0) {
        _finger1 = {touch.finger, touch.position};
        inputStart1 = true;
      } else if (isAlone) {
        _finger2 = {touch.finger, touch.position};
        inputStart2 = true;
        _distance = Distance(_finger1.position, _finger2.position);
      }
  }
}

}  // namespace zr
