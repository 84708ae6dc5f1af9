#pragma once

#include <string>
#include <vector>

#include "platform/scene/routine.h"

namespace zr {

// One way to bring a screen up as the game does, with real data. The gallery makes a picture of every example, and the
// manifest test uses each as a player does. Every screen that is built needs at least one.
//
// An example starts in the garage of a mid-game account on a real game server. Its routine ends when the screen is
// ready. Examples lie in an examples/ folder beside their screens and are not part of the game:
//
//   const bool examplesAdded = AddScreenExamples({
//       {"MessageBox", "", []() -> Routine { co_return MessageBox::Open({"Garage full", "Sell a car first."}); }},
//   });
struct ScreenExample {
  std::string screen;   // its row in content/ui/screens.json
  std::string variant;  // tells several examples of one screen apart: "empty", "locked"
  Routine (*open)();
  bool ignoresBackKey = false;
  int eventDay = -1;  // of the limited-time events' schedule (testing/event_calendar.h); -1: without them

  std::string Name() const { return variant.empty() ? screen : screen + "_" + variant; }
};

constexpr bool ignoresBackKey = true;  // of an example whose screen can only be left by its own buttons

bool AddScreenExamples(std::vector<ScreenExample> examples);
const std::vector<ScreenExample>& ScreenExamples();

}  // namespace zr
