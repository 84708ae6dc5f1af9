#pragma once

#include <optional>

#include "foundation/startup/singletons.h"

namespace zr {

class CarController;

// The lap-runner race: laps of a closed track without a limit. It counts the player's laps, turns the reports of the
// track's lap detector into the race's lap event, and keeps the time since the first human's car was placed.
class VantorRunerManager : public SingletonDestructible<VantorRunerManager> {
 public:
  // --- settings ---
  float attackerCarCollisionSpeedPenalty = 0.7f;  // share of its speed; the mode doesn't apply it itself

  Notification<int /*lapsDone*/, int /*lapTotal*/> onPlayerLapComplete;  // the total is the largest int
  Notification<CarController&> onLapComplete;                            // of any car

  float GetTimeSeconds() const;  // 0 until a human's car has been placed

  void LateInit() override;
  static void Describe(FieldTable& table);

 private:
  void OnAttachParticipant(CarController& car, bool isPitStop);
  void OnCarLapComplete(CarController& car);

  std::optional<double> _startTime;  // seconds of game time
  int _playerLapsCount = 0;
};

}  // namespace zr
