#pragma once

#include <optional>

#include "platform/input/input.h"

namespace zr {

// Turns touches into what the orbit cameras of the menus need: a drag with one finger and a pinch with two. Touches that
// begin outside the rectangle are ignored for all their life. Update once a frame, then read.
class InputWrapper {
 public:
  InputWrapper() = default;  // of the whole window, whatever size that gets
  // With `noFingerSwitch` the second finger never takes the first one's place.
  explicit InputWrapper(const Rect& filterRect, bool noFingerSwitch = false)
      : _filterRect(filterRect), _noFingerSwitch(noFingerSwitch) {}

  void Update();
  void ClearInput();

  // Pixels in this frame.
  float Dx() const { return _drag.x; }
  float Dy() const { return _drag.y; }
  float dz = 0;  // the change of the distance between the fingers

  bool IsZoomGesture() const { return _finger1.id >= 0 && _finger2.id >= 0; }
  Vec2 Finger1() const { return _finger1.position; }
  Vec2 Finger2() const { return _finger2.position; }

  // What happened in this frame.
  bool inputStart1 = false, inputStart2 = false, inputEnd1 = false, inputEnd2 = false;
  bool inputOccured = false;

 private:
  struct Finger {
    int id = -1;  // -1: none
    Vec2 position;
  };
  void Handle(const Touch& touch);

  std::optional<Rect> _filterRect;
  bool _noFingerSwitch = false;
  Finger _finger1, _finger2;
  Vec2 _drag;
  float _distance = 0;  // between the fingers, at the last measurement
};

}  // namespace zr
