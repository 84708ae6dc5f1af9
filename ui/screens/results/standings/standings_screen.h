#pragma once

#include <string>
#include <vector>

#include "platform/canvas/graphic.h"
#include "platform/controls/button.h"
#include "race/session/definitions/race_goal.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/participants/participant.h"
#include "ui/framework/rewards/ui_helper.h"
#include "ui/framework/screens/base_screen.h"
#include "ui/screens/league_results/standings/league_race_report.h"
#include "ui/screens/results/common/race_result_screen.h"
#include "ui/screens/results/leaderboards/result_leaderboards.h"

namespace zr {

// Fill the lists once they are ready, a frame later at the earliest: by then a finish has been booked.
Routine RedrawLeaderboard(Ref<ResultScreenLeaderboard> leaderboard);
Routine RedrawTeamLeaderboards(Ref<ResultScreenTeamLeaderboard> team1,
                               Ref<ResultScreenTeamLeaderboard> team2);

// Hides the images until the icon of the player's league has arrived.
void ShowCurrentLeagueIcon(const std::vector<Ref<Image>>& images);

// A list of the racers over the race's scene, which others may still join, and a next button.
template <class T>
class StandingsScreen : public RaceResultScreen<T>, public IScreenWithAnimation {
 public:
  static std::string FormatTime(float seconds) { return FormatRaceTime(seconds); }
  static std::string FormatTime(TimeSpan span) {
    return FormatTime(std::chrono::duration<float>(span).count());
  }

  virtual void OnNextBtn() = 0;

  Routine AnimationBeforeHide() override { co_return; }
  void OnStarted() override {
    UIHelper::SetAction(_nextBtn, this, [this] { OnNextBtn(); });
  }
  void OnHide() override {
    this->StopAllRoutines();
    RaceEndController::onParticipantReachedFinish.Remove(this, &StandingsScreen::OnRacerFinished);
    _report.Cancel();
  }
  static void Describe(FieldTable& table) {
    BaseScreen::Describe(table);
    table.Field("nextBtn", &StandingsScreen::_nextBtn);
  }

 protected:
  virtual void OnRacerFinished(Participant& participant) = 0;

  // Until the screen is hidden. A popup that closes shows the screen again without having hidden it.
  void FollowFinishes() {
    RaceEndController::onParticipantReachedFinish.Remove(this, &StandingsScreen::OnRacerFinished);
    RaceEndController::onParticipantReachedFinish.Add(this, &StandingsScreen::OnRacerFinished);
  }

  // Leads to the league's reward screen. The next button is gone meanwhile, and comes back after a failure.
  void ClaimLeagueReward() {
    if (_isPressed) return;
    SetPressed(true);
    _report.onFailed = [this] { SetPressed(false); };
    _report.Send();
  }

  Ref<Button> _nextBtn;
  LeagueRaceReport _report;
  bool _isPressed = false;

 private:
  void OnBackKey() override {
    if (_nextBtn->Object().IsActive()) OnNextBtn();
  }
  void SetPressed(bool isPressed) {
    _isPressed = isPressed;
    _nextBtn->Object().SetActive(!isPressed);
  }
};

}  // namespace zr
