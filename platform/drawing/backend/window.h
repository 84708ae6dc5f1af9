#pragma once

#include "platform/drawing/device.h"

namespace zr {

// Inside of the drawing layer: the OpenGL context with its window, if any, and the device's events.
class Window {
 public:
  static void Open(const Device::Settings& settings);
  static void Close();
  static void PollEvents();  // touches, keys and size go to Input and Screen
  static bool IsClosing();
  static bool IsVisible();  // false for an off-screen context: there is nothing to show a frame on
  // The frame that has been drawn, at the pace that is asked for.
  static void Show(const Device::Quality& quality);
};

}  // namespace zr
