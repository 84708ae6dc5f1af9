#pragma once

#include "foundation/time/coroutine_starter.h"
#include "testing/event_calendar.h"
#include "ui/examples/screen_examples.h"
#include "ui/tests/screen_driver.h"

namespace zr {

// The shapes of display that every screen has to fit.
struct DisplayShape {
  const char* name;
  int width, height;  // pixels
  int notch;          // pixels on the left and on the right that the display hides

  void Apply() const {
    Screen::Set(width, height, 160, {float(notch), 0, float(width - 2 * notch), float(height)});
  }
};

inline constexpr DisplayShape displayShapes[] = {
    {"16x9", 1280, 720, 0}, {"4x3", 960, 720, 0}, {"20x9", 1600, 720, 60}};

// The whole game, brought to the screen of one example.
class ExampleTest : public ScreenTest {
 protected:
  void Open(const ScreenExample& example) {
    if (example.eventDay >= 0) _calendar.emplace(example.eventDay);
    ASSERT_NO_FATAL_FAILURE(StartMidGame());
    const Routine opening = CoroutineStarter::StartCoroutine(example.open());
    ASSERT_TRUE(FramesUntil([&] { return !opening.IsRunning(); }, longestOpening));
    Pass(settleSeconds);
  }

 private:
  static constexpr double longestOpening = 600;  // seconds; some examples drive a whole race first
  static constexpr float settleSeconds = 0.8f;   // for the screen's opening animation

  std::optional<EventCalendar> _calendar;
};

}  // namespace zr
