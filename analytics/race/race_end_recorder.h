#pragma once

#include <optional>

#include "analytics/race/race_details.h"
#include "services/analytics/base_analytic_event.h"
#include "services/upward/race_end_report.h"

namespace zr::schema {
struct TLeagueStatusResponse;
}

namespace zr {

class AnalyticsFPSMeter;
class AnalyticsPingMeter;

// Gathers the "race_end" event and sends it once for each race:
//
// 1. At the start it notes what the player has, and starts the meters and the details.
// 2. At the finish it adds the result and the details.
// 3. It stops the meters, in a league race only when the game server has told the new trophies.
// 4. Complete adds what the race has brought and sends the event. Campaign races, game events and challenges do so at
//    once; league races wait for their result screen.
class RaceEndRecorder : public BaseAnalyticEvent<RaceEndRecorder>, public RaceEndReport {
 public:
  Ref<AnalyticsFPSMeter> fpsMeter;
  Ref<AnalyticsPingMeter> pingMeter;

  void Complete() override;

  void OnCreated() override;
  static void Describe(FieldTable& table);

 private:
  enum class Awaited { Nothing, OfflineRaceEnd, LeagueStatus };

  static bool IsLeagueRace();
  void OnRaceStart();
  void OnRaceEnd();
  void OnLeagueStatus(const schema::TLeagueStatusResponse& status);
  void OnRaceEndComplete(int64_t trophiesEarned);
  Routine SendWhenFinished();
  void ResetEvent();

  std::optional<RaceDetails> _details;
  Awaited _awaited = Awaited::Nothing;
  Routine _send;
  bool _wasSent = true;  // or no race has begun
};

}  // namespace zr
