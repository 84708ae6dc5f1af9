/*
 * Binds one networked object to a car and passes its updates, messages and focus changes to a
 * protocol chosen by the kind of car. SetCar brings in the real protocol and ResetCar puts the
 * empty one back, so _protocol is never null and needs no check. The client's updates start only
 * after a first server state has arrived and the game has started.
 */
#include "race/net/cars/u_network_car_sync.h"

#include "race/car/controller/car_controller.h"
#include "race/gameplay/damage/gameplay_destructible.h"
#include "race/net/cars/car_sync_protocol_statist.h"
#include "race/net/cars/car_sync_protocol_v2.h"
#include "race/net/session/u_network_players.h"
#include "race/net/u_network.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/participants/participant.h"
#include "race/session/participants/player_context.h"

namespace zr {

namespace {
bool HasLocalDriver(Ref<CarController> car) {
  return car && car->Player() && PlayerContext::IsPlayer(*car->Player());
}
}  // namespace

int UNetworkSync::GetNetworkChannel() const { return UNetwork::carsSyncChannel; }

UNetworkCarSync::UNetworkCarSync() : _channelId(UNetwork::carsSyncChannel) {}

void UNetworkCarSync::SetCar(CarController& car, int channel) {
  // The server needs a car with a player here, because SetChannel reads it unchecked. A client
  // given no positive channel keeps the one it has.
  if (UNetwork::IsServer())
    SetChannel(car);
  else if (channel > 0)
    _channelId = channel;
  // The old protocol ends before the car is replaced, and the new one starts only when
  // _carController is set, since Init gets this object and may ask it for the car.
  _protocol->Destroy(HasLocalDriver(car));
  _carController = car;
  _wasBound = true;
  car.ResetState(true);
  if (car.IsStatist())
    _protocol = std::make_unique<CarSyncProtocolStatist>();
  else
    _protocol = std::make_unique<CarSyncProtocolV2>();
  _protocol->Init(*this);
}

void UNetworkCarSync::SetChannel(const CarController& car) {
  if (car.Player()->isNotPlayable) return;
  const int own = UNetwork::carSyncChannel + UNetworkPlayers::GetIndexPlayerByParticipant(*car.Player());
  // Players whose index goes past the last car channel share the common one.
  _channelId = own < UNetwork::maxCarSyncChannel ? own : UNetwork::carsSyncChannel;
}

void UNetworkCarSync::ResetCar() {
  _protocol->Destroy(HasLocalDriver(_carController));
  _protocol = std::make_unique<CarSyncEmptyProtocol>();
  // _wasBound stays true, which tells a lost car from one that never came.
  _carController = {};
}

bool UNetworkCarSync::IsCarRacing() const {
  const Ref<CarController> car = _carController;
  return car && car->Player() && !car->Player()->isRaceEnded && !car->State().race.isFinished &&
         car->Destructible()->IsAlive();
}

bool UNetworkCarSync::CarIsValidAndRaceIsOn() const {
  return RaceEndController::IsGameStarted() && IsCarRacing();
}

// --- the race server ---

void UNetworkCarSync::UpdateServerData(float dt) {
  // This also proves that the car exists, so it can be used unchecked below.
  if (!UNetwork::IsServer() || !CarIsValidAndRaceIsOn()) return;
  _protocol->UpdateServerData(dt);
  if (_carController->IsStatist()) MarkChanged();  // racing cars travel in the block of all cars
}

bool UNetworkCarSync::OnSerialize(MessageWriter& writer, bool initialState) {
  return _carController && _protocol->Serialize(writer, initialState);
}

// --- a client ---

void UNetworkCarSync::OnDeserialize(MessageReader& reader, bool initialState) {
  SetServerStateReceived();
  _protocol->Deserialize(reader, initialState);
}

bool UNetworkCarSync::HasCarOnClient() const {
  // A host is excluded, because its cars are the server's own.
  return _carController && !UNetwork::IsServer() && UNetwork::IsConnected();
}

bool UNetworkCarSync::IsFollowingServer() const {
  // The flag is set by OnDeserialize, and for racing cars also when the block of all cars arrives.
  return _serverStateReceivedAtLeastOnce && HasCarOnClient() && RaceEndController::IsGameStarted();
}

void UNetworkCarSync::UpdateData(float dt) {
  if (IsFollowingServer()) _protocol->UpdateClientData(dt);
}

void UNetworkCarSync::OnFrame() {
  if (IsFollowingServer()) _protocol->Update();
}

void UNetworkCarSync::OnLostFocus() {
  if (_serverStateReceivedAtLeastOnce && HasCarOnClient()) _protocol->OnLostFocus();
}

void UNetworkCarSync::OnRestoreFocus() {
  if (HasCarOnClient()) _protocol->OnRestoreFocus();
}

void UNetworkCarSync::Describe(FieldTable&) {}

template struct Registered<UNetworkCarSync>;

}  // namespace zr
