#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "platform/maths/maths.h"

namespace zr {

// Touches and keys as they stand in this frame. The mouse is finger 0. Positions are pixels, y up, from the lower
// left corner.
struct Touch {
  enum class Phase { Began, Moved, Stationary, Ended, Cancelled };
  int finger = 0;
  Phase phase = Phase::Began;
  Vec2 position;
  Vec2 delta;  // since the last frame
};

enum class Key {
  None,
  Left,
  Right,
  Up,
  Down,
  Space,
  Enter,
  Back,
  Tab,
  Shift,
  Control,
  Backspace,
  Delete,
  Home,
  End,
  SelectAll,  // Ctrl with the letter A, wherever the keyboard has it
  A,
  B,
  C,
  D,
  E,
  F,
  G,
  H,
  I,
  J,
  K,
  L,
  M,
  N,
  O,
  P,
  Q,
  R,
  S,
  T,
  U,
  V,
  W,
  X,
  Y,
  Z,
  Digit0,
  Digit1,
  Digit2,
  Digit3,
  Digit4,
  Digit5,
  Digit6,
  Digit7,
  Digit8,
  Digit9,
};

class Input {
 public:
  static const std::vector<Touch>& Touches();
  static bool IsDown(Key key);
  static bool WentDown(Key key);  // in this frame
  static bool WentUp(Key key);
  static bool Strikes(Key key);  // went down, or is held and repeats as in a text
  static bool AnyKeyWentDown();
  static const std::string& Typed();  // text entered in this frame, UTF-8
  static float Scroll();              // wheel steps in this frame
  static Vec2 ScrollPosition();       // where the mouse was at the last of them

  // Whatever takes typed text says so in each frame, and where it is, in pixels. At other times the device types nothing: an
  // input method would keep the keys of a race for itself.
  static void ExpectText(const Rect& field);
  static const std::optional<Rect>& TextField();

  // Queues input from the device or from a script. It takes effect in the next frame.
  static void PushTouch(int finger, Touch::Phase phase, Vec2 position);
  static void PushKey(Key key, bool down);  // down again while it is held: the keyboard repeats it
  static void PushText(std::string_view text);
  static void PushScroll(float steps, Vec2 position);

  // The picture changes under the player's finger: drops the presses that still wait for a frame, and tells the device
  // to drop those from before the next picture is shown. They were aimed at what is gone.
  static void DropEarlyPresses();
  static bool DropsEarlyPresses();  // for the device, while it reports events

 private:
  friend class World;
  static void NextFrame();
  static void Reset();
};

class Screen {
 public:
  static int Width();  // pixels
  static int Height();
  static float Dpi();      // 160 where the device doesn't tell
  static Rect SafeArea();  // without notches and rounded corners
  static void Set(int width, int height, float dpi = 160, Rect safeArea = {});
};

}  // namespace zr
