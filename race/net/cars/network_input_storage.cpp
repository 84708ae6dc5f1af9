#include "race/net/cars/network_input_storage.h"

#include "race/car/controller/car_controller.h"
#include "race/car/processor/car_network_processor.h"
#include "race/car/state/car_state.h"
#include "race/gameplay/damage/gameplay_destructible.h"
#include "race/net/cars/u_network_cars.h"
#include "race/net/packets/u_packet_input_pull.h"
#include "race/net/u_network.h"
#include "race/session/participants/participant.h"

namespace zr {

void NetworkInputStorage::Init(CarController& car) {
  Clear();
  _car = car;
}

void NetworkInputStorage::Clear() {
  _clientInputQueue.Clear();
  _clientInputQueueForSending.Clear();
  _car = {};
  _missingInputs = 0;
  _hasMissedRelease = false;
}

int NetworkInputStorage::FindInput(int tick) const {
  int index = _clientInputQueue.Length() - 1;
  while (index >= 0 && _clientInputQueue[index].tick > tick) --index;
  return index;
}

bool NetworkInputStorage::ClientHasDiffInInput() const {
  const int count = _clientInputQueue.Length();
  return count == 1 || (count > 1 && !_clientInputQueue.Newest().Equal(_clientInputQueue[count - 2]));
}

void NetworkInputStorage::ApplyInput(int tick, uint32_t inputFlags) {
  if (!_car || _car->Player()->isRaceEnded) return;
  CarClientInput input{.tick = tick};
  input.Decode(inputFlags);
  if (!UNetwork::IsServer()) return Client_ApplyServerInputOnClient(input);
  if (!IsExpectedOnServer(tick)) return;
  _clientInputQueue.Add(input);
  UNetworkCars::SendInputToClients(*_car, input);
}

// --- a client ---

void NetworkInputStorage::Client_UpdateClientInput(int tick) {
  if (!_car->IsPlayer()) {
    _car->ClientInput() = GetClientInput(tick + 1);  // a client's cars apply their input a step later
    _car->ClientInput().onRelease |= std::exchange(_hasMissedRelease, false);
    return;
  }
  if (!IsAfterNewest(tick)) Init(*_car);  // the clock was set back
  _car->CollectInput();
  CarClientInput input = _car->ClientInput();
  input.tick = tick;
  _clientInputQueue.Add(input);
  _clientInputQueueForSending.Add(input);
  // After a jump of the clock the old ones don't fit into one pull with the new.
  while (_clientInputQueueForSending[0].tick < tick - UPacketInputPull::maxTickDelta)
    _clientInputQueueForSending.RemoveFirst(1);
}

std::vector<CarClientInput> NetworkInputStorage::UnconfirmedInputs() const {
  std::vector<CarClientInput> inputs;
  for (int i = 0; i < _clientInputQueueForSending.Length(); ++i)
    inputs.push_back(_clientInputQueueForSending[i]);
  return inputs;
}

void NetworkInputStorage::SendPlayerInputToServer() {
  if (!_car || !_car->IsPlayer() || _car->Player()->isRaceEnded || _car->State().race.isFinished ||
      !_car->Destructible()->IsAlive())
    return;
  if (const std::optional<int> serverId = _car->ServerId())
    UPacketInputPull::SendToServer(*serverId, UnconfirmedInputs());
}

CarClientInput NetworkInputStorage::GetClientInput(int tick) const {
  const int index = FindInput(tick);
  CarClientInput input = index < 0 ? CarClientInput() : _clientInputQueue[index];
  if (std::exchange(input.tick, tick) != tick) input.ClearOneTimeEvents();
  return input;
}

// What the server has used replaces what is stored for that tick. Other cars learn their inputs only this way.
void NetworkInputStorage::Client_ApplyServerInputOnClient(const CarClientInput& input) {
  while (_clientInputQueueForSending.Length() > 0 && _clientInputQueueForSending[0].tick <= input.tick)
    _clientInputQueueForSending.RemoveFirst(1);
  const int index = FindInput(input.tick);
  if (index >= 0 && _clientInputQueue[index].tick == input.tick) {
    _clientInputQueue[index].Decode(input.Encode());
  } else if (!_car->IsPlayer() || !IsAfterNewest(input.tick)) {
    // One that was lost comes again, after newer ones.
    _clientInputQueue.Add(input);
    for (int i = _clientInputQueue.Length() - 1; i > 0 && _clientInputQueue[i - 1].tick > input.tick; --i)
      std::swap(_clientInputQueue[i - 1], _clientInputQueue[i]);
    _hasMissedRelease |= input.onRelease && input.tick <= UNetwork::ClientTick() + 1;
  }
}

// --- the race server ---

// One from too far ahead would push out those that are needed first, and shut out all that follow.
bool NetworkInputStorage::IsExpectedOnServer(int tick) const {
  return IsAfterNewest(tick) && tick < UNetwork::ServerTick() + queueSize;
}

void NetworkInputStorage::AddInputToQueue(const CarClientInput& input) {
  _clientInputQueue.Add(input);
  if (ClientHasDiffInInput()) UNetworkCars::SendInputToClients(*_car, input);
}

void NetworkInputStorage::ApplyInputPull(std::span<const CarClientInput> inputs) {
  if (!_car || _car->IsPlayer() || !UNetwork::IsServer()) return;
  for (const CarClientInput& input : inputs)
    if (IsExpectedOnServer(input.tick)) AddInputToQueue(input);
}

// A missing input repeats the last one, with steering that fades.
CarClientInput NetworkInputStorage::GetInputForServer(int tick) {
  constexpr float steeringKept = 0.75f;  // from tick to tick
  constexpr int longestGap = 50;         // ticks
  const bool isMissing = IsAfterNewest(tick);
  _missingInputs = isMissing ? _missingInputs + 1 : 0;
  // His single nitro would burn until the AI takes over from a player whose line is dead.
  if (_missingInputs == longestGap && _car->IsHumanPlayer()) _car->NetworkProcessor().Boost_Stop();
  if (const int index = FindInput(tick); index >= 0 && !isMissing) return _clientInputQueue[index];
  CarClientInput input = GetClientInput(tick);
  input.DecreaseStrafeValue(steeringKept);
  if (isMissing) AddInputToQueue(input);
  return input;
}

void NetworkInputStorage::ApplyClientInputOnServer(int tick) {
  if (_car) _car->ClientInput() = GetInputForServer(tick);
}

}  // namespace zr
