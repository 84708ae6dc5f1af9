#pragma once

#include "platform/core/notification.h"
#include "race/car/state/car_state.h"
#include "race/net/cars/car_sync_protocol.h"
#include "race/net/cars/network_input_storage.h"

namespace zr {

// The protocol of a racing car. The race server drives the car with its driver's inputs and captures its state in every
// step. A client keeps the newest of those states for the re-simulation, records and sends the own car's input, watches
// that its clock stays in step, and catches up after the game was in the background.
class CarSyncProtocolV2 final : public ICarSyncProtocol {
 public:
  static constexpr int MAX_ERROR_DELTA = 20;  // steps out of step after which the clock is set anew
  static constexpr int CRITICAL_DISCONNECT_DELTA = 250;  // ticks; see LongestSilence
  static constexpr int CLIENT_QUEUE_SIZE = NetworkInputStorage::queueSize;

  static int& LongestSilence();  // ticks without a state after which a client gives up; longer in fast worlds

  // A car is about to get this state from the re-simulation. For measuring the corrections.
  static Notification<CarController&, const CarState&> onCorrection;

  Ref<CarController> Car() const;
  const CarState& LastServerState() const { return _serverState; }
  bool IsValid() const;                 // that state is of this life of the car
  int Delta() const { return _delta; }  // ticks since the server sent it; kept for the own car
  int ErrorDelta() const { return _errorDelta; }

  void OnSpawn(const CarState& state) { _serverState = state; }
  void SetServerState(int tick, const CarState& state);  // `tick` is that of the server's clock
  CarClientInput GetClientInput(int tick) const { return _inputStorage.GetClientInput(tick); }
  void SetSimulationState(const CarState& simulated, const CarState& source, bool isFull);

  void Init(UNetworkCarSync& sync) override;
  void Destroy(bool isLocalPlayer) override;
  void ResetData() override;
  void Clear() override;
  void UpdateServerInput() override;
  void UpdateServerData(float dt) override;
  const CarState* GetServerState() const override { return &_serverState; }
  bool Serialize(MessageWriter& writer, bool forceAll) override;
  void Deserialize(MessageReader& reader, bool initialState) override;
  void UpdateClientData(float dt) override;
  void Update() override;
  void OnRestoreFocus() override;
  void ApplyInput(int tick, uint32_t inputFlags) override { _inputStorage.ApplyInput(tick, inputFlags); }
  void ApplyInputPull(std::span<const CarClientInput> inputs) override {
    _inputStorage.ApplyInputPull(inputs);
  }

 private:
  bool IsLocalCar() const;
  bool TakesServerStates();  // a car that doesn't leaves the re-simulation
  bool UpdateDeltaError();

  void RequestClock();
  void OnClockSynchronized();
  void AdvanceFocusRestore();
  void OnCarSynchronized();

  Ref<UNetworkCarSync> _sync;
  NetworkInputStorage _inputStorage;
  CarState _serverState;       // captured in this step, or the newest that has arrived
  int _lastReceivedTick = -1;  // of the server's clock when it sent that
  int _delta = 0;
  int _errorDelta = 0;  // steps in a row with the delta out of range, since the clock was last set for that
  int _stepsOutOfStep = 0;  // the same, however often the clock was set

  bool _isRestoringAfterLostFocus = false;
  double _restoreFocusSyncTime = -1;  // real time at which the clock answered during the restore
};

}  // namespace zr
