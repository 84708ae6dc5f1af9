/*
 * Lets lower layers ask about the race, and steer parts of it, without including race code. They
 * see just the four interfaces, while this singleton implements them all and offers itself under
 * each in Init.
 */
#pragma once

#include "foundation/startup/singletons.h"
#include "foundation/upward/current_race.h"
#include "foundation/upward/performance_report_facts.h"
#include "rendering/upward/road_places.h"
#include "server/upward/race_facts.h"

namespace zr {

// Answers the layers below the race, from the start of the program on. It keeps no state of its own.
class RaceLink : public SingletonDontdestroy<RaceLink>,
                 public CurrentRace,
                 public RaceFacts,
                 public PerformanceReportFacts,
                 public RoadPlaces {
 public:
  bool IsRaceOn() const override;
  bool IsRaceActive() const override;
  void SetRaceActive(bool active) override;
  void ForgetCars() override;
  void CreateOfflineTeams() override;
  // Creates the teams whatever the kind of race, so the caller has to know that they are wanted.
  void CreateFakeMultiplayerTeams() override;

  bool IsLeague() const override;
  std::string PlayerId() const override;
  std::optional<Result> PlayerResult() const override;
  int GetCountByAllCars(const std::string& playerId, RaceStatsType type) const override;

  bool IsBeingDriven() const override;
  void FillIn(PerformanceReport& report) const override;
  std::optional<Place> FindClosest(const Vec3& position, float radius) const override;

  // Until this has run, the object isn't offered under any of its interfaces.
  void Init() override;
};

}  // namespace zr
