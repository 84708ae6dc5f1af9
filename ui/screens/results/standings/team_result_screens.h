#pragma once

#include <string>
#include <vector>

#include "schema/enumerations/events.h"
#include "ui/screens/results/common/race_result_screen.h"
#include "ui/screens/results/standings/standings_screen.h"

namespace zr {

class Animator;
class Button;
class CanvasGroup;
class Image;
class Label;
class Participant;
class ResultScreenTeamLeaderboard;

// The plain scoreboard of a team race; team 1 is the player's. No mode opens it at present.
class ResultScreenV5Team : public RaceResultScreen<ResultScreenV5Team>, public IScreenWithAnimation {
 public:
  struct ResultScreenMode {
    schema::TRaceGoalType raceType = schema::TRaceGoalType::None;
    Ref<SceneObject> leaderboardRoot;
    Ref<ResultScreenTeamLeaderboard> leaderboardTeam1, leaderboardTeam2;
    static void Describe(FieldTable& table);
  };
  static constexpr const char *winMessage = "WINNERS", *loseMessage = "DEFEATED", *drawMessage = "DRAW";

  void Repaint();

  Routine AnimationBeforeHide() override { co_return; }
  void OnShow() override;
  void OnHide() override;
  static void Describe(FieldTable& table);

 private:
  void OnBackKey() override { Hide(); }
  void OnRacerFinished(Participant& participant);

  // --- settings ---
  Ref<Animator> _victoryAnim;
  Ref<Label> _blueTeamScore, _redTeamScore, _victoryLabel;
  Ref<Button> _nextBtn;                                 // only stored, and may be missing
  std::vector<ResultScreenMode> _leaderboardsForModes;  // the first serves all that have none of their own

  // --- state ---
  ResultScreenMode _mode;
};

// The full result of a team race, which leads to the league's reward. No mode opens it at present.
class ResultScreenV6Team : public StandingsScreen<ResultScreenV6Team> {
 public:
  enum class ShownResult { None, OurTeamWon, OtherTeamWon, Draw };
  struct TitleTeam {
    Ref<SceneObject> holder, blueTeam, redTeam;
    Ref<Label> blueTeamScore, redTeamScore;
    static void Describe(FieldTable& table);
  };

  void Repaint();
  // Starts the title's animation when it is another than before.
  const TitleTeam& SelectTeamTitle(int ourScore, int otherScore, bool timeMode);
  void OnButtonHide();
  void OnNextBtn() override { ClaimLeagueReward(); }

  void OnShow() override;
  void OnStarted() override;
  static void Describe(FieldTable& table);

 private:
  void OnRacerFinished(Participant& participant) override;
  void RevealOnceDecided();

  // --- settings ---
  Ref<Animator> _animator;  // with the triggers "Triumph", "Defeat" and "Draw"
  std::vector<Ref<Label>> _raceTypeLabel;
  TitleTeam _titleDraw, _titleVictory, _titleDefeat;
  std::vector<Ref<Image>> _leagueIcons;
  Ref<ResultScreenTeamLeaderboard> _leaderboardTeam1, _leaderboardTeam2;
  Ref<SceneObject> _headHolder;
  Ref<CanvasGroup> _leaderboardsHolder;
  Ref<Button> _hideBtn;
  Ref<Label> _hideBtnLabel;
  std::string _secondStr = "s";

  // --- state ---
  ShownResult _currentShownResult = ShownResult::None;
};

}  // namespace zr
