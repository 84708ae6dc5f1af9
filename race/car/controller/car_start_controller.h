#pragma once

#include "platform/maths/curve.h"
#include "platform/scene/object.h"

namespace zr {

// A rev gauge that a scene can put before a start of its own: held in the band that a curve marks, it launches well.
class CarStartController : public Component {
 public:
  enum class LaunchResult { Normal, Good, Perfect, EngineExploded };

  // Revolutions at which the bands begin and end.
  struct LauncRpmInfo {
    float goodRpmStart = 0, goodRpm = 0;
    float perfectRpmFrom = 0, perfectRpmTo = 0, perfectRpmEnd = 0;
    float penaltyRpm = 0;
  };
  // How near the needle is to the middle of each band, 0..1.
  struct LauncStat {
    float goodNormalized = 0, perfectNormalized = 0;
  };

  void Activate();
  void Deactivate() { _isActive = false; }
  void Accelerate(bool isAccelerating) { _isAccelerating = isAccelerating; }
  void ProcessStart();

  float MinRpm() const { return _minRpm; }
  float MaxRpm() const { return _maxRpm; }
  float Rpm() const { return _rpm; }
  bool IsActive() const { return _isActive; }
  const LauncStat& LaunchStat() const { return _launchStat; }
  const LauncRpmInfo& LaunchRpmInfo() const { return _launchRpmInfo; }
  LaunchResult LaunchResultType() const { return _launchResult; }

  void OnCreated() override;
  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  LauncStat StatAt(float rpm) const;

  float _minRpm = 0, _maxRpm = 0;
  float _cutOffRpm = 0;                      // where the needle falls to from the top
  float _rpmUpSpeed = 0, _rpmDownSpeed = 0;  // per second; the second is negative
  float _rpmPenalty = 0;                     // above it the engine bursts
  float _penaltyTime = 0;                    // seconds, without effect
  Curve _boostTimeByRpm;                     // 7 keys; the inner ones mark the bands

  LauncRpmInfo _launchRpmInfo;
  LauncStat _launchStat;
  LaunchResult _launchResult = LaunchResult::Normal;
  float _rpm = 0;
  bool _isActive = false, _isAccelerating = false;
};

}  // namespace zr
