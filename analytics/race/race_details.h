#pragma once

#include <vector>

#include "platform/core/json.h"
#include "platform/core/life.h"
#include "platform/maths/maths.h"

namespace zr {

class CarController;
class Collidable;
struct DriftApplyData;

// Notes how the player drives in one race: drifts, crashes and refills of the nitro bar. It listens while it lives.
class RaceDetails : public Living {
 public:
  RaceDetails();

  // Writes these, with the player's speed, nitro and wall statistics.
  void Fill(Json& event) const;

 private:
  enum class CrashReason { undefined, bot, player, wall };  // the members' names are reported
  struct Crash {
    double time = 0;  // race seconds, rounded to hundredths
    CrashReason reason = CrashReason::undefined;
    Vec3 position;
  };

  static CrashReason ReasonOf(Ref<Collidable> attacker);
  void OnCrash(Ref<CarController> victim, CrashReason reason);
  void OnStopDrift(CarController& car, const DriftApplyData& drift);
  void FillCrashes(Json& event) const;

  int _nitroBarRefillCount = 0;
  Json::Array _drifts;
  std::vector<Crash> _crashes;
};

}  // namespace zr
