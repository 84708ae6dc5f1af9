#pragma once

#include "race/net/cars/car_sync_protocol.h"
#include "race/net/codec/state_serializer.h"

namespace zr {

class CarController;

// The protocol of a background car, which every program drives along its lane by itself. The race server tells ten times
// a second where on the road it is, and clients ease their car there.
class CarSyncProtocolStatist final : public ICarSyncProtocol {
 public:
  using State = StatistCarState;

  Ref<CarController> Car() const;

  void Init(UNetworkCarSync& sync) override;
  void UpdateServerData(float dt) override;
  bool Serialize(MessageWriter& writer, bool forceAll) override;
  void Deserialize(MessageReader& reader, bool initialState) override;
  void UpdateClientData(float dt) override;

 private:
  bool HasLivingCar() const;

  Ref<UNetworkCarSync> _sync;  // none once the car is out of the race
  State _serverState;          // captured in this step
  State _goalState;            // the newest that has arrived
};

}  // namespace zr
