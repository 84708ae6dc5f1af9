#pragma once

#include <vector>

#include "foundation/settings/race_stats_type.h"
#include "platform/core/notification.h"
#include "platform/scene/object.h"

namespace zr {

class Participant;

// What kind of thing on the track a car can set off.
enum class GameplayInteractableType { None, PowerUp, Trigger, Trap, TrapActivator };

// A trigger on the track that adds 1 to a statistic of every car that enters it, each time: a big ramp, a loop, a ring.
class RaceStatsChangeTrigger : public Component {
 public:
  // --- settings ---
  RaceStatsType statType = RaceStatsType::Unknown;
  bool isDynamic = false;    // it moves
  float splinePosition = 0;  // metres along its lane

  static inline Notification<RaceStatsType, Participant&> onRaceStatsTriggerEnter;
  static const std::vector<RaceStatsChangeTrigger*>& Instances();  // started and not destroyed

  static GameplayInteractableType InteractableType() { return GameplayInteractableType::Trigger; }
  const Vec3& Position() const { return _cachedPosition; }

  void OnEnabled() override { _cachedPosition = Object().Position(); }
  void OnStarted() override;
  void OnFrame() override;
  void OnDestroyed() override;
  void OnTriggerEnter(Collider& other) override;
  static void Describe(FieldTable& table);

 private:
  Vec3 _cachedPosition;
};

}  // namespace zr
