#pragma once

#include "ui/examples/example_test.h"

namespace zr {

// A page that stays open while something else happens: a friend's late answer covers it with their party's page, or the
// connection is lost and all is synchronised. The player then has to find it as it was.
class InterruptedPageTest : public ExampleTest {
 protected:
  // Names each text and control of the top page that has gone or is new, and whether the page still takes input.
  void ExpectSameAfterInterruptions(const ScreenExample& example);
  // For a page that ignores the back key: one of its own controls leads away from it.
  void ExpectWayOn(const ScreenExample& example);

 private:
  using Look = std::vector<std::string>;  // sorted

  static Look LookAtTop();
  Look LookAtRest();
  void GoToPartyAndBack();
  void LoseConnection();

  // No race rotates and no event begins meanwhile: the game server's clock stands. Examples of events have their own.
  const EventCalendar _quietDay{100};
};

}  // namespace zr
