/*
 * Runs a racing car on both ends of the connection. On the server, stored input goes into the car
 * before its tick, and the resulting state is captured afterwards and sent with a stamp of the
 * server's clock. On a client, SetServerState keeps the newest state and its stamp,
 * UpdateDeltaError compares that stamp with the local clock, and SetSimulationState passes
 * re-simulated results to the reconciliation. A return from the background suspends input
 * recording until the clock and the incoming states agree again.
 */
#include "race/net/cars/car_sync_protocol_v2.h"

#include "platform/core/time.h"
#include "platform/core/world_state.h"
#include "race/car/controller/car_controller.h"
#include "race/car/controller/car_controller_utils.h"
#include "race/car/physics/car_physics.h"
#include "race/car/state/car_network.h"
#include "race/net/blocks/state_check.h"
#include "race/net/cars/u_network_car_reconciliation.h"
#include "race/net/cars/u_network_car_sync.h"
#include "race/net/cars/u_network_cars.h"
#include "race/net/resim/network_simulator.h"
#include "race/net/session/u_network_time.h"
#include "race/net/transport/u_statistic.h"
#include "race/net/u_network.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/participants/player_context.h"
#include "race/upward/race_hud.h"

namespace zr {

namespace {

struct Silence {
  int longest = CarSyncProtocolV2::CRITICAL_DISCONNECT_DELTA;
};

}  // namespace

Notification<CarController&, const CarState&> CarSyncProtocolV2::onCorrection;

int& CarSyncProtocolV2::LongestSilence() { return WorldState<Silence>().longest; }

Ref<CarController> CarSyncProtocolV2::Car() const { return _sync ? _sync->GetCarController() : nullptr; }

// A state captured before the respawn belongs to the car's previous life.
bool CarSyncProtocolV2::IsValid() const { return _sync && _serverState.tick >= _sync->respawnTick; }

bool CarSyncProtocolV2::IsLocalCar() const { return Car() && Car()->IsPlayer(); }

void CarSyncProtocolV2::Init(UNetworkCarSync& sync) {
  _sync = sync;
  // Car() goes through _sync, so that has to be set first.
  _inputStorage.Init(*Car());
  if (PlayerContext::IsPlayer(*Car()->Player())) Upward<RaceHud>::Get().HideOffFocusScreen(false);
}

void CarSyncProtocolV2::Destroy(bool isLocalPlayer) {
  if (isLocalPlayer) Upward<RaceHud>::Get().HideOffFocusScreen(false);
  // An answer of the clock may still be awaited when this protocol is replaced.
  UNetwork::NetworkTime().onAnySync.Remove(this, &CarSyncProtocolV2::OnClockSynchronized);
  Clear();
}

void CarSyncProtocolV2::ResetData() {
  // Unlike Clear, this keeps the stored inputs.
  if (UNetwork::IsClient()) NetworkSimulator::RemoveCarFromSimulation(*this);
}

void CarSyncProtocolV2::Clear() {
  _inputStorage.Clear();
  NetworkSimulator::RemoveCarFromSimulation(*this);
}

// --- the race server ---

void CarSyncProtocolV2::UpdateServerInput() {
  _inputStorage.ApplyClientInputOnServer(UNetwork::ServerTick());
}

void CarSyncProtocolV2::UpdateServerData(float) {
  Car()->CopyState(_serverState, false);
  // The pose and the tick are written after the copy, so these values stand whatever CopyState
  // puts there.
  _serverState.physics.rigidbodyInput = Car()->Physics().Model().ReadFromRigidbody();
  _serverState.tick = UNetwork::ServerTick();
}

bool CarSyncProtocolV2::Serialize(MessageWriter& writer, bool) {
  if (_serverState.tick < 1) return false;
  const std::span<const uint8_t> bytes = CarNetwork::Serialize(_serverState);
  // This stamp is separate from the tick inside the state. The client orders packets and measures
  // their delay by the stamp.
  writer.WriteInt32(UNetwork::Ticks().fixedTicks);
  writer.WriteBytesAndSize(bytes);
  UNetworkStatistics::HandleSerialization(SerializationEntity::Car, static_cast<int>(bytes.size()));
  return true;
}

// --- a client ---

void CarSyncProtocolV2::Deserialize(MessageReader& reader, bool) {
  if (!TakesServerStates()) return;
  const int stamp = reader.ReadInt32();
  // The last stamp starts at -1, so a first stamp of 0 can pass. It moves on only in
  // SetServerState, so a state refused as unusable doesn't count as received.
  if (stamp <= _lastReceivedTick || !IsUsableTick(stamp)) return;
  CarState state;
  CarNetwork::Deserialize(state, reader.ReadBytesAndSize());
  if (IsUsable(state)) SetServerState(stamp, state);
}

bool CarSyncProtocolV2::TakesServerStates() {
  if (_sync && _sync->IsCarRacing()) return true;
  NetworkSimulator::RemoveCarFromSimulation(*this);
  return false;
}

void CarSyncProtocolV2::SetServerState(int tick, const CarState& state) {
  if (!TakesServerStates()) return;
  _serverState = state;
  _lastReceivedTick = tick;
  // Comes last because the restore reads both the state and the stamp stored above.
  if (_isRestoringAfterLostFocus) AdvanceFocusRestore();
}

void CarSyncProtocolV2::Update() {
  if (_errorDelta <= MAX_ERROR_DELTA) _inputStorage.SendPlayerInputToServer();
}

void CarSyncProtocolV2::UpdateClientData(float) {
  // The delay is checked before the restore flag, so the clock stays watched during a restore
  // while no input is recorded.
  if (_sync->IsCarRacing() && UpdateDeltaError() && !_isRestoringAfterLostFocus)
    _inputStorage.Client_UpdateClientInput(UNetwork::ClientTick());
}

// States that are always too old, or from the future, mean that this client's clock has slipped. Where setting the clock
// doesn't help and no state comes any more, the race is lost.
bool CarSyncProtocolV2::UpdateDeltaError() {
  // After the finish no states may come any more, but the player stays to hear the others finish.
  if (!IsLocalCar() || PlayerContext::Player().isRaceEnded) return true;
  _delta = UNetwork::Ticks().fixedTicks - _lastReceivedTick;
  UNetwork::NetworkTime().WatchDelay(_delta);
  // With a queue of 40 ticks and a last stamp of 100, a clock at 130 gives 30 and is in step. At
  // 141 the state is too old to run again from, and at 99 it lies in the future.
  if (_delta >= 0 && _delta <= CLIENT_QUEUE_SIZE) {
    _errorDelta = _stepsOutOfStep = 0;
    return true;
  }
  // Both conditions are needed. A slipped clock with states still coming may hold the delay at 60
  // for long, which only calls for a new clock, whereas real silence lets the delay grow past the
  // limit.
  if (++_stepsOutOfStep > LongestSilence() && _delta > LongestSilence()) {
    UNetworkCars::Instance()->LeaveRace("Disconnect by critical delta!");
    return false;
  }
  // On a slow link it takes longer until the first state comes, which tells nothing about the clock.
  if (_lastReceivedTick < 0 || ++_errorDelta < MAX_ERROR_DELTA) return true;
  // Reached on the 20th counted step in a row. Only _errorDelta starts again, while
  // _stepsOutOfStep runs on, so repeated clock settings can't put off giving up.
  NetworkSimulator::RemoveCarFromSimulation(*this);
  UNetwork::NetworkTime().ReSyncTime();
  _errorDelta = 0;
  return false;
}

void CarSyncProtocolV2::SetSimulationState(const CarState& simulated, const CarState& /*source*/,
                                           bool isFull) {
  const Ref<CarController> car = Car();
  if (!car) return;
  // Listeners are told before the state is applied, while the car still has its uncorrected pose
  // to compare with.
  onCorrection.SafetyInvoke(*car, simulated);
  if (isFull)
    car->UNetReconciliation().ApplyFullState(simulated, *car);
  else
    car->UNetReconciliation().ApplyState(simulated, *car);
  if (car->IsPlayer()) CarControllerUtils::ShowCarVisualOnRespawn(*car);
}

// --- after the game was in the background ---

void CarSyncProtocolV2::OnRestoreFocus() {
  _isRestoringAfterLostFocus = true;
  NetworkSimulator::RemoveCarFromSimulation(*this);
  RequestClock();
}

void CarSyncProtocolV2::RequestClock() {
  // A negative time holds back the retry in AdvanceFocusRestore until the clock has answered.
  _restoreFocusSyncTime = -1;
  UNetwork::NetworkTime().SyncTimeOnce();
  if (!IsLocalCar()) return;
  // Removing first keeps the handler registered once when a retry asks again before an answer.
  UNetwork::NetworkTime().onAnySync.Remove(this, &CarSyncProtocolV2::OnClockSynchronized);
  UNetwork::NetworkTime().onAnySync.Add(this, &CarSyncProtocolV2::OnClockSynchronized);
}

void CarSyncProtocolV2::OnClockSynchronized() {
  UNetwork::NetworkTime().onAnySync.Remove(this, &CarSyncProtocolV2::OnClockSynchronized);
  if (!_isRestoringAfterLostFocus) return;
  _restoreFocusSyncTime = Time::RealNow();
  // In a running game the clock's answer isn't enough, and the restore ends with a state that fits
  // it. Before the start it ends right here.
  if (RaceEndController::IsGameStarted()) return;
  _isRestoringAfterLostFocus = false;
  OnCarSynchronized();
}

void CarSyncProtocolV2::AdvanceFocusRestore() {
  constexpr double clockRetrySeconds = 0.5;
  CarController& car = *Car();
  car.ForceApplyState(_serverState);
  const int behind = UNetwork::Ticks().fixedTicks - _lastReceivedTick;
  // Here the delay must be 1 to 39 ticks, a little stricter than in UpdateDeltaError. Until then
  // each new state is forced onto the car.
  if (behind > 0 && behind < CLIENT_QUEUE_SIZE) {
    _isRestoringAfterLostFocus = false;
    car.UNetReconciliation().SetSynchronizing();
    if (car.IsPlayer())
      car.UNetReconciliation().OnSynchronized.Add(this, &CarSyncProtocolV2::OnCarSynchronized);
  } else if (car.IsPlayer() && _restoreFocusSyncTime > 0 &&
             Time::RealNow() - _restoreFocusSyncTime > clockRetrySeconds) {
    // If the clock answered at 12.0 s and a state at 12.6 s still doesn't fit, the clock is asked
    // again. The waiting time then counts from the new answer.
    RequestClock();
  }
}

void CarSyncProtocolV2::OnCarSynchronized() {
  Upward<RaceHud>::Get().HideOffFocusScreen(false);
  // Both the clock and the reconciliation can lead here, and the car may be gone by then.
  if (Car()) Car()->UNetReconciliation().OnSynchronized.Remove(this, &CarSyncProtocolV2::OnCarSynchronized);
}

}  // namespace zr
