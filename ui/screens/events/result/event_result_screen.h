#pragma once

#include <memory>
#include <string>
#include <vector>

#include "ui/screens/results/standings/standings_screen.h"

namespace zr {

class Button;
class Label;
class Participant;
class RaceResultLocaleData;
class ResultScreenLeaderboard;

// The standings of a game event's race against opponents. Next leads to its rewards.
class ResultScreenV6Event : public StandingsScreen<ResultScreenV6Event> {
 public:
  static std::string GetFuelNumbersText(int current, int max, int needed);

  void OnHideBtn();
  void OnNextBtn() override;
  void RepaintSingleMode();
  void RepaintLastStanding();
  void RepaintFuelOrTickets();

  void OnShow() override;
  void OnStarted() override;
  static void Describe(FieldTable& table);

 private:
  void OnRacerFinished(Participant&) override { StartRoutine(RedrawLeaderboard(_leaderboard)); }
  void RepaintWith(std::string resultLine);

  // --- settings ---
  Ref<Label> _timeLabel, _ticketsText, _hideBtnText;
  Ref<Button> _hideBtn;
  std::vector<Ref<SceneObject>> _objectsToHide;  // while the car is shown
  std::shared_ptr<RaceResultLocaleData> _raceResultLocaleData;
  Ref<ResultScreenLeaderboard> _leaderboard;

  // --- state ---
  bool _hidden = false;
};

}  // namespace zr
