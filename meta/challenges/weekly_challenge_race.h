#pragma once

#include "meta/challenges/challenge_race.h"
#include "meta/events/active_game_event.h"

namespace zr {

// A race of the weekly challenge. It runs in the mode Event; the state that its end brings goes to
// WeeklyChallengeManager.
class WeeklyChallengeRaceNormal : public ChallengeRace {
 public:
  explicit WeeklyChallengeRaceNormal(GameEventPtr race);
  const GameEventPtr& GetActiveRace() const { return _currentRace; }

  void StartRace() override;
  void Restart(std::function<void()> onRestart) override;
  void EndRace(std::function<void()> onResult) override;

 private:
  void StartRaceInternal() override;

  GameEventPtr _currentRace;
};

}  // namespace zr
