#pragma once

#include <utility>
#include <vector>

#include "foundation/settings/gameplay_settings.h"
#include "foundation/settings/race_settings.h"

namespace zr {

// The first place decides a team race at once with the usual points. As long as this lives, it doesn't.
class EvenTeamPoints {
 public:
  EvenTeamPoints() : _usual(std::exchange(Points(), {8, 7, 6, 5, 4, 3, 2, 1})) {}
  ~EvenTeamPoints() { Points() = std::move(_usual); }
  EvenTeamPoints(const EvenTeamPoints&) = delete;

 private:
  static std::vector<int>& Points() {
    return const_cast<TeamCompetitionSettings&>(GameplaySettings::TeamCompetition()).pointsForPosition;
  }

  std::vector<int> _usual;
};

}  // namespace zr
