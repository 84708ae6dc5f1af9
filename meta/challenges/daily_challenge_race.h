#pragma once

#include "meta/challenges/challenge_race.h"
#include "meta/challenges/daily_challenge_table.h"

namespace zr {

// A race of the daily challenge that the player drives. The states that replies bring go to DailyChallengeManager.
class DailyChallengeRaceNormal : public ChallengeRace {
 public:
  explicit DailyChallengeRaceNormal(DailyRacePtr race);
  const DailyRacePtr& GetActiveRace() const { return _currentRace; }
  virtual int CostInTickets() const;  // of another start
  virtual bool IsOnOffer() const;     // not once another class's day has begun

  void StartRace() override;
  void Restart(std::function<void()> onRestart) override;
  void EndRace(std::function<void()> onResult) override;

 protected:
  void StartRaceInternal() override;

  DailyRacePtr _currentRace;
};

// The lesson's race, which the server starts whatever the day's class is, and for nothing until it is won.
class DailyChallengeRaceTutorial : public DailyChallengeRaceNormal {
 public:
  using DailyChallengeRaceNormal::DailyChallengeRaceNormal;
  int CostInTickets() const override;
  bool IsOnOffer() const override { return true; }
  void StartRace() override;
  void Restart(std::function<void()> onRestart) override;
};

// A race that is completed without driving: it has only an end.
class DailyChallengeRaceAuto : public DailyChallengeRaceNormal {
 public:
  using DailyChallengeRaceNormal::DailyChallengeRaceNormal;
  void StartRace() override {}
  void Restart(std::function<void()>) override {}
  void EndRace(std::function<void()> onResult) override;
};

}  // namespace zr
