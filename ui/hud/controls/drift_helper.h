#pragma once

#include <string>

#include "platform/scene/object.h"

namespace zr {

class CarController;
struct DriftApplyData;

// Coaches a player who keeps holding drifts too long: after a few of those it says when to let go.
class HUDDriftHelper : public Component {
 public:
  int maxFailDriftForTrigger = 3;
  std::string releaseDriftText = "RELEASE THE DRIFT!", tooLongOverDriftText = "TOO LONG! OVERDRIFT!";
  float timeShowOverdrift = 2;  // seconds

  void OnCreated() override;
  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  void OnStartDrift(CarController& car);
  void OnStopDrift(CarController& car, const DriftApplyData& result);
  void OnFailDrift(CarController& car);
  bool IsNeeded() const;

  bool _isStartedDrift = false, _wasShownHelper = false;
  float _timeShowHelper = 0;  // seconds of a drift after which it speaks
};

}  // namespace zr
