#pragma once

#include <string>
#include <vector>

#include "race/session/definitions/race_goal.h"
#include "ui/screens/results/standings/standings_screen.h"

namespace zr {

class Animator;
class Button;
class Image;
class Label;
class Participant;
class ResultScreenLeaderboard;
class ResultTitleView;

// The result of a race without teams, from which a lost race can be started again. No mode opens it at present.
class ResultScreenV5 : public StandingsScreen<ResultScreenV5> {
 public:
  struct ResultScreenMode {
    RaceGoal::ScoringType scoringType = RaceGoal::ScoringType::Unknown;
    Ref<SceneObject> leaderboardRoot;
    static void Describe(FieldTable& table);
  };

  static std::string GetFuelNumbersText(int current, int max, int needed);  // red when there is too little

  void OnHideBtn();
  void OnNextBtn() override;
  void OnRestartBtn();
  void RepaintSingleMode();
  void RepaintLastStanding();
  void RepaintFuelOrTickets();
  void RepaintNoFuelOrTicketsNotification(bool show);

  void OnShow() override;
  void OnStarted() override;
  void OnHide() override;
  static void Describe(FieldTable& table);

 private:
  void OnRacerFinished(Participant&) override { StartRoutine(RedrawLeaderboard(_leaderboard)); }

  // --- settings ---
  Ref<ResultTitleView> _resultTitle;
  Ref<Label> _timeText, _hideBtnText, _emptyTankText;
  Ref<Button> _hideBtn, _restartBtn;
  std::vector<Ref<Label>> _fuelLabels;
  std::vector<Ref<Image>> _fuelIcons, _ticketIcons;
  std::vector<Ref<SceneObject>> _objectsToHide;  // while the car is shown
  Ref<SceneObject> _emptyTankNotification, _ticketArrow, _txtTime, _txtScore;
  Ref<Image> _emptyTankFuelIcon, _emptyTankTicketIcon;
  std::string _noFuelText = "Tank is empty", _noTicketsText = "Not enough tickets";
  std::string _statsText = "STATS", _showCarText = "SHOW CAR";
  std::vector<ResultScreenMode> _leaderboardsForModes;  // the first serves all that have none of their own

  // --- state ---
  ResultScreenMode _mode;
  Ref<ResultScreenLeaderboard> _leaderboard;
  bool _hidden = false;
};

// The result of a league's knockout race. No mode opens it at present.
class ResultScreenLastStanding : public StandingsScreen<ResultScreenLastStanding> {
 public:
  void Repaint();
  void RepaintWin();
  void OnButtonHide();
  void OnNextBtn() override { ClaimLeagueReward(); }

  Routine AnimationBeforeHide() override { co_await NextFrame(); }
  void OnShow() override;
  void OnStarted() override;
  static void Describe(FieldTable& table);

 private:
  void OnRacerFinished(Participant& participant) override;

  // --- settings ---
  Ref<Animator> _animator;  // with the triggers "Triumph", "Defeat" and "Draw"
  Ref<Image> _leagueIcon, _winBkg;
  Ref<Image> _loseBkg;  // only stored, and may be missing
  Ref<SceneObject> _headHolder, _leaderboardsHolder;
  Ref<ResultScreenLeaderboard> _leaderboard;
  Ref<Button> _hideBtn;
  Ref<Label> _hideBtnLabel, _descriptionHeader, _descriptionContent, _winLabel;
  std::string _timeString = "Race Time", _scoreString = "Score";
  std::string _winString = "VICTORY!", _loseString = "DEFEAT", _drawString = "DRAW";
  Color _winColor, _failColor;
};

}  // namespace zr
