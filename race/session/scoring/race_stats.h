#pragma once

#include <string>

#include "foundation/containers/containers.h"
#include "foundation/settings/race_stats_type.h"
#include "platform/core/notification.h"

namespace zr {

class Participant;

// What each participant has done in the running race: for every kind of statistic a value, which is its points after
// the score multiplier, and a count, which says how often or how much it happened. One record covers all cars of a
// participant. Most of it is booked by RaceStatsRecorder from the event bus; scores, goals, tasks and the HUD read it.
class RaceStats {
 public:
  class Data {
   public:
    int GetValue(RaceStatsType type) const { return _carStats.GetValueByType(type); }
    int GetCount(RaceStatsType type) const { return _carStats.GetCountByType(type); }
    int GetSumValues() const { return _carStats.GetSum(); }
    const ValuablesContainer<RaceStatsType>& GetValues() const { return _carStats; }
    void SetValue(RaceStatsType type, int value) { _carStats.SetValue(type, value); }  // and the count
    void SetValueAndCount(RaceStatsType type, int value, int count) {
      _carStats.SetValueAndCount(type, value, count);
    }
    void AddValueWithCost(RaceStatsType type, int cost, int deltaCount) {
      _carStats.AddValueWithCost(type, cost, deltaCount);
    }
    void Reset() { _carStats.Reset(); }

   private:
    ValuablesContainer<RaceStatsType> _carStats;
  };

  using Change = Notification<const std::string& /*participantId*/, RaceStatsType, int /*amount*/>;
  static inline Change onStatsChange;             // with the change of the value, which may be 0 or negative
  static inline Change onUpdatesStatsInProgress;  // a statistic is still growing, such as a jump in the air

  // Start and stop listening to the race. Both leave all records empty.
  static void Init();
  static void CleanUp();

  // --- queries: 0 for an empty id ---
  static int GetValueByAllCars(const std::string& participantId, RaceStatsType type);
  static int GetCountByAllCars(const std::string& participantId, RaceStatsType type);
  static int GetSumValuesStatsForCar(const std::string& participantId);
  static Data& GetStats(const std::string& participantId);  // created empty when missing

  // --- changes: the forms that take a participant do nothing while it has no living car ---
  // The value grows by `count` times the score multiplier, rounded up. The count grows by `count`, too, or by 1 where that
  // is the size of one event and so not countable.
  static void AddStatsForCar(const Participant& participant, RaceStatsType type, int count = 1,
                             bool countable = true);
  static void AddStatsForCar(const std::string& participantId, RaceStatsType type, int count = 1,
                             bool countable = true);
  // Adds the value as it is given.
  static void AddStatWithCostForCar(const Participant& participant, RaceStatsType type, int value,
                                    int count = 1);
  static void AddStatWithCostForCar(const std::string& participantId, RaceStatsType type, int value,
                                    int count = 1);
  // Replaces value and count. Raises nothing when the value stays the same.
  static void SetStatsForCar(const Participant& participant, RaceStatsType type, int value);
  static void SetStatsForCar(const std::string& participantId, RaceStatsType type, int value);
  static void UpdateStatsInProgress(const Participant& participant, RaceStatsType type, int amount);

  static void ResetStatsForParticipant(const std::string& participantId);
  static void ResetStatsForAllParticipants();
};

}  // namespace zr
