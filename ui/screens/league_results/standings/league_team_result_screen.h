#pragma once

#include <memory>

#include "ui/screens/league_results/standings/league_result_screen.h"

namespace zr {

// The result of a league race in teams: both scores, the winners with their cars, and the losers. In a race cup it
// waits until the winning team is known.
class LeagueTeamResultScreen : public LeagueResultScreen<LeagueTeamResultScreen> {
 public:
  static LeagueTeamScreenDesc GetDescription();
  static void ShowTutorialLeagueRewardScreen();
  static void Test();  // for developers: logs the description

  void OnCreated() override { _report.showTutorialReward = ShowTutorialLeagueRewardScreen; }
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 private:
  Routine Repaint() override;
  LeagueTeamBottomView& Bottom() const override { return *_bottomView; }

  Ref<LeagueTeamTopView> _topView;
  Ref<LeagueTeamCarsView> _carsView;
  Ref<LeagueTeamPlayersView> _playersWinView, _playersDefeatView;
  Ref<LeagueTeamMiddleView> _midView;
  Ref<LeagueTeamBottomView> _bottomView;
  std::shared_ptr<LeagueTeamResultLocalization> _localization;
};

}  // namespace zr
