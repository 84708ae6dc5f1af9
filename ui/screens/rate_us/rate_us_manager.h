#pragma once

#include <string>

#include "foundation/settings/race_kinds.h"
#include "foundation/startup/singletons.h"
#include "services/events/menus/menu_events.h"

namespace zr {

class Participant;

// Decides when to ask the player for a rating in the store: after an unboxing or a good multiplayer race, once a certain
// campaign race is done. It never asks a player who has rated, at most once a day, and not soon after a long absence.
// What it must remember is in the client profile.
class RateUsManager : public SingletonDontdestroy<RateUsManager> {
 public:
  using ShowReason = AnalyticEventRate::ShowReason;

  void Rate();    // opens the store's page
  void NotNow();  // until the end of the day, in UTC

  void LateInit() override;
  void OnDisabled() override { Unsubscribe(); }
  static void Describe(FieldTable& table);

 private:
  void InitRateUs();
  void Unsubscribe();
  bool CheckTriggers() const;
  bool Unlocked() const;
  void TryShowRateUsWhenChangeScreen();
  void TryShowRateUsWhenRaceEnd(Participant&, RaceEndType);
  bool CheckWinCountAndMVP();
  Routine WaitScreenAndTryShowRateUs(ShowReason reason);

  // --- settings ---
  std::string _campaignRaceName;
  int _raceWinsToShow = 3;  // in a row
  int _daysAbsenceCount = 7, _daysAfterAbsenceCount = 2;

  // --- state ---
  int _winsCount = 0;
  bool _isWaitingForScreen = false;
};

}  // namespace zr
