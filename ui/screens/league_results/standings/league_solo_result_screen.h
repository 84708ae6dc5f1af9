#pragma once

#include "ui/screens/league_results/standings/league_result_screen.h"

namespace zr {

// The result of a league race without teams: the podium with its cars, and the other places in lines.
class LeagueSoloResultScreen : public LeagueResultScreen<LeagueSoloResultScreen> {
 public:
  static LeagueSoloScreenDesc GetDescription();
  static void Test();  // for developers: logs the description

  void OnDisabled() override;
  static void Describe(FieldTable& table);

 private:
  Routine Repaint() override;
  LeagueTeamBottomView& Bottom() const override { return *_bottomView; }

  Ref<LeagueSoloTopView> _topView;
  Ref<LeagueSoloCarsView> _carsView;
  Ref<LeagueSoloPlayersView> _playersWinView;
  Ref<LeagueSoloBottomView> _bottomView;
};

}  // namespace zr
