#pragma once

#include "foundation/upward.h"
#include "race/session/participants/team_competition_manager.h"

namespace zr {

// The banners that the HUD shows while the intro cameras fly round the grid.
class RaceIntroBanners {
 public:
  class Absent;
  virtual ~RaceIntroBanners() = default;
  virtual void HideAll() = 0;
  virtual void ShowCity() = 0;
  virtual void ShowTeam(int teamIdx, bool show) = 0;
  virtual void ShowTeamPlayer(const TeamCompetitionManager::TeamPlayer& player, bool show) = 0;
  virtual void SetVisibleTeamCarHud(bool visible) = 0;
};

class RaceIntroBanners::Absent : public RaceIntroBanners {
  void HideAll() override {}
  void ShowCity() override {}
  void ShowTeam(int, bool) override {}
  void ShowTeamPlayer(const TeamCompetitionManager::TeamPlayer&, bool) override {}
  void SetVisibleTeamCarHud(bool) override {}
};

}  // namespace zr
