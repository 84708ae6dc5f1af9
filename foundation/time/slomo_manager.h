#pragma once

#include <vector>

#include "foundation/startup/singletons.h"
#include "platform/maths/curve.h"

namespace zr {

// Owns the time scale of a scene and keeps the physics step in proportion. Anyone may ask for a scale on its own
// behalf; the smallest request counts, at most 1, so that slow motions and a pause combine. Connected to a race server,
// requests are only recorded.
class SloMoManager : public SingletonDestructible<SloMoManager> {
 public:
  static Notification<float> onSetTimeScale;  // raised with every scale that is applied
  static float DefaultStep();                 // seconds of a physics step at scale 1

  // Each source has at most one request, which holds until the source calls Reset.
  void Set(const Living& source, float timeScale);
  void Reset(const Living& source);
  void Pause(const Living& source, bool on);
  void ResetAll();      // scale 1 at once, even while connected; ends the slow motions and raises nothing
  void SetTimeScale();  // applies the smallest request

  // Slow motions over real time that withdraw their request at the end. The curve gives the scale over 0..1 of the
  // duration, -1 ends it early.
  void SetAndResetAsync(const Living& source, float duration, Curve curve);
  void SetAndResetAsync(const Living& source, float minScaleRealTime, float minTimeScaleValue);
  // Returns to normal speed with an accelerating ramp.
  void ResetAsync(const Living& source);

  // 1 at time 0, least at `minScaleTime`, then rising 1.7 times as fast; -1 when it is over.
  static float TimeScaleFunction(float time, float minScaleTime, float minScaleValue);

  void Init() override;
  void OnBeforeDestroy() override { ResetAll(); }

 private:
  struct Request {
    LifeId source;
    float timeScale;
  };
  struct Ramp {
    LifeId source;
    Routine routine;
  };
  void Record(LifeId source, float timeScale);
  void Withdraw(LifeId source);
  Routine FollowCurve(LifeId source, float duration, Curve curve);
  Routine FollowShape(LifeId source, float minScaleRealTime, float minTimeScaleValue);
  Routine RampUp(LifeId source);

  std::vector<Request> _slomos;
  std::vector<Ramp> _ramps;
};

}  // namespace zr
