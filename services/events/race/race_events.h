#pragma once

#include <string>

#include "platform/core/notification.h"
#include "platform/core/world_state.h"
#include "services/upward/race_end_report.h"

// What others tell the events "race_start" and "race_end". Their recorders read the race and lie in analytics/race/.

namespace zr {

struct AnalyticEventRaceStart {
  // The "race_uid" of both events. Matchmaking sets it to the race server's game session; other races get a random one.
  static std::string& GameSessionId() { return WorldState<AnalyticEventRaceStart>()._gameSessionId; }

 private:
  std::string _gameSessionId;
};

struct AnalyticEventRaceEnd {
  // Sends the event as soon as the race's result is known, and once for each race. The league result screens call this
  // when they have the rewards.
  static void Complete() { Upward<RaceEndReport>::Get().Complete(); }

  // HudEnergyBar raises this whenever the nitro bar is refilled.
  static inline Notification<> onRefillNitroBar;
};

}  // namespace zr
