/*
 * Keeps a background car near the race server's version of it with small, infrequent states. On
 * the server, UpdateServerData captures a state in each step and Serialize sends the captured one,
 * while clients take only newer ones and ease the car towards them in UpdateClientData. The
 * reference to the sync object doubles as the mark of being in the race: once it is cleared,
 * HasLivingCar fails and the other steps do nothing until Init binds a car again.
 */
#include "race/net/cars/car_sync_protocol_statist.h"

#include "race/car/controller/car_controller.h"
#include "race/car/state/car_network.h"
#include "race/gameplay/damage/gameplay_destructible.h"
#include "race/net/blocks/state_check.h"
#include "race/net/cars/u_network_car_reconciliation.h"
#include "race/net/cars/u_network_car_sync.h"
#include "race/net/transport/u_statistic.h"
#include "race/net/u_network.h"
#include "race/session/participants/player_context.h"

namespace zr {

Ref<CarController> CarSyncProtocolStatist::Car() const { return _sync ? _sync->GetCarController() : nullptr; }

bool CarSyncProtocolStatist::HasLivingCar() const {
  return Car() && Car()->Destructible()->IsAlive() && Car()->IsActiveAndEnabled();
}

void CarSyncProtocolStatist::Init(UNetworkCarSync& sync) { _sync = sync; }

void CarSyncProtocolStatist::UpdateServerData(float) {
  if (!HasLivingCar()) {
    _sync = {};
    return;
  }
  const CarState::Physics& physics = Car()->State().physics;
  _serverState = {UNetwork::ServerTick(), physics.forwardSpeed, Car()->IsInTheAir(),
                  physics.rigidbodyInput.position, physics.roadPosition};
}

bool CarSyncProtocolStatist::Serialize(MessageWriter& writer, bool) {
  if (!HasLivingCar() || Car()->IsInTheAir()) return false;
  const std::span<const uint8_t> bytes = CarNetwork::SerializeStatistState(_serverState);
  writer.WriteBytesAndSize(bytes);
  UNetworkStatistics::HandleSerialization(SerializationEntity::Statist, static_cast<int>(bytes.size()));
  return true;
}

// Only a car on the road can be traced along it.
void CarSyncProtocolStatist::Deserialize(MessageReader& reader, bool) {
  if (!HasLivingCar()) return;
  State state;
  CarNetwork::DeserializeStatistState(state, reader.ReadBytesAndSize());
  // An equal or older tick is dropped, so a late or repeated packet can't pull the car back.
  if (state.tick <= _goalState.tick || !IsUsable(state)) return;
  // Stored for a car in the air too, so that an older state from the road is still refused
  // afterwards.
  _goalState = state;
  if (!state.isInTheAir) Car()->UNetReconciliation().ApplyStatistState(state, *Car());
}

void CarSyncProtocolStatist::UpdateClientData(float) {
  if (!HasLivingCar() || PlayerContext::Player().isRaceEnded)
    _sync = {};
  else
    Car()->UNetReconciliation().InterpolatePositionAndRotation(*Car());
}

}  // namespace zr
