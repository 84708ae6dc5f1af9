#pragma once

#include "platform/core/notification.h"

namespace zr {

// Hands a race that has ended to the manager of its mode, which reports it to the game server and calls ShowResult back.
// That opens the result screen of the mode. Also ends the tutorial's races.
struct RaceResult {
  static inline Notification<> onEndRaceInstantWin;
  // A screen of the result can be seen, or the tutorial's race has ended without one.
  static inline Notification<> onShown;

  static void EndRace();
  static void EndRaceInstantWin();
  static void ShowResult();

  // For a player who leaves the race or the game behind the finish line: his result counts as things stand, without the
  // finishing sequence. False when there is none.
  static bool EndFinishedRace();

  static void SendEndTutorialRaceRequest();  // reports the tutorial's first league race
  static void ClearRelatedSteps();           // so that this race can be played again
  static bool NetIsDisconnected();           // shows the disconnect window when it is
};

}  // namespace zr
