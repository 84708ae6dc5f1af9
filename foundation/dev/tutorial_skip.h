#pragma once

namespace zr {

// A world state. While it is on, an account that hasn't finished the tutorial gets the profile of one that has: every
// lesson complete and every feature unlocked. That is how tests, tools, scripts and single races start. The game
// switches it off for a player, and so does a test of the tutorial, before the first scene loads. Nor is such an
// account greeted with the new season or its login reward.
struct TutorialSkip {
  bool isOn = true;
};

}  // namespace zr
