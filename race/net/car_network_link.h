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
  class Absent;
  virtual ~CarNetworkLink() = default;

  virtual int ServerIdOf(const CarController&) const = 0;  // of its player, -1 none
  virtual CarSyncProtocolV2* ProtocolOf(int serverId) const = 0;
  virtual void UpdateTick(float dt) = 0;                        // all cars, before their steps
  virtual void SaveState(CarController&, const CarState&) = 0;  // after every tick
  virtual void OnDestruct(CarController&) = 0;            // tells clients, and ends the car's corrections
  virtual void SendLaunch(CarController&, int zone) = 0;  // of the start minigame, to those who need it
  virtual void OnRespawnBegin(Participant&) = 0;
  virtual void ResetReconciliation(CarController&) = 0;
  virtual void CreateErrorCompensator(CarController&) = 0;  // unless it has one
  virtual void ApplyErrorCompensator(CarController&) = 0;
  virtual void ReportRenderingError(CarController&, const Vec3& position, const Quat& rotation) = 0;
  virtual void EnableErrorCompensator(CarController&, bool enable) = 0;
  // Shows a car that the server corrects at its smoothed pose; none for any other. The call moves it there at once.
  virtual Ref<SceneObject> ErrorCompensator(const CarController&) const = 0;
  virtual Matrix ErrorMatrix(const CarController&) const = 0;  // of the correction that is shown
};

class CarNetworkLink::Absent : public CarNetworkLink {
 public:
  int ServerIdOf(const CarController&) const override { return -1; }
  CarSyncProtocolV2* ProtocolOf(int) const override { return nullptr; }
  void UpdateTick(float) override {}
  void SaveState(CarController&, const CarState&) override {}
  void OnDestruct(CarController&) override {}
  void SendLaunch(CarController&, int) override {}
  void OnRespawnBegin(Participant&) override {}
  void ResetReconciliation(CarController&) override {}
  void CreateErrorCompensator(CarController&) override {}
  void ApplyErrorCompensator(CarController&) override {}
  void ReportRenderingError(CarController&, const Vec3&, const Quat&) override {}
  void EnableErrorCompensator(CarController&, bool) override {}
  Ref<SceneObject> ErrorCompensator(const CarController&) const override { return {}; }
  Matrix ErrorMatrix(const CarController&) const override { return {}; }
};

inline CarNetworkLink& NetworkLink() { return Upward<CarNetworkLink>::Get(); }

}  // namespace zr
