#pragma once

#include "platform/drawing/device.h"

namespace zr {

// Inside of the drawing layer: the OpenGL context with its window, if any, and the device's events.
class Window {
 public:
  static void Open(const Device::Settings& settings);
  static void Close();
  static void Resize(int width, int height);  // pixels
  static void Appear();
  static void SetIcon(const Texture& picture);
  static void PollEvents();  // touches, keys and size go to Input and Screen
  static bool IsClosing();
  static bool IsVisible();  // false for an off-screen context: there is nothing to show a frame on
  static bool IsHidden();   // the player has minimised it
  static void Show(const Device::Quality& quality);      // the frame that has been drawn
  static void KeepPace(const Device::Quality& quality);  // sleeps until the next frame is due
};

}  // namespace zr
