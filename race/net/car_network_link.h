#pragma once

#include "foundation/upward.h"
#include "platform/maths/maths.h"

namespace zr {

class CarController;
class CarSyncProtocolV2;
class Participant;
class SceneObject;
struct CarState;

// What cars ask of the race network, and tell it. Offline there is nobody.
class CarNetworkLink {
 public:
  virtual ~CarNetworkLink() = default;

  virtual int ServerIdOf(const CarController&) const { return -1; }  // of its player, -1 none
  virtual CarSyncProtocolV2* ProtocolOf(int /*serverId*/) const { return nullptr; }
  virtual void UpdateTick(float /*dt*/) {}                    // all cars, before their steps
  virtual void SaveState(CarController&, const CarState&) {}  // after every tick
  virtual void OnDestruct(CarController&) {}                  // tells clients, and ends the car's corrections
  virtual void SendLaunch(CarController&, int /*zone*/) {}    // of the start minigame, to those who need it
  virtual void OnRespawnBegin(Participant&) {}
  virtual void ResetReconciliation(CarController&) {}
  virtual void CreateErrorCompensator(CarController&) {}  // unless it has one
  virtual void ApplyErrorCompensator(CarController&) {}
  virtual void ReportRenderingError(CarController&, const Vec3& /*position*/, const Quat& /*rotation*/) {}
  virtual void EnableErrorCompensator(CarController&, bool /*enable*/) {}
  // Shows a car that the server corrects at its smoothed pose; none for any other. The call moves it there at once.
  virtual Ref<SceneObject> ErrorCompensator(const CarController&) const { return {}; }
  virtual Matrix ErrorMatrix(const CarController&) const { return {}; }  // of the correction that is shown
};

inline CarNetworkLink& NetworkLink() { return Upward<CarNetworkLink>::Get(); }

}  // namespace zr
