#pragma once

#include <memory>

#include "platform/multiplayer/network_identity.h"
#include "race/net/cars/car_sync_protocol.h"

namespace zr {

class CarController;

// The base of the race's networked components.
class UNetworkSync : public NetworkBehaviour {
 public:
  Ref<NetworkIdentity> NetIdentity() const { return Get<NetworkIdentity>(); }
  uint32_t NetId() const { return NetIdentity()->NetId(); }

  virtual void UpdateData(float dt) = 0;  // in every step of a client

  int GetNetworkChannel() const override;
};

// The networked object of one car, which lives as long as that car: the race server makes it, and the transport copies it to
// every client. It hands all network work of the car to the protocol that suits the car.
class UNetworkCarSync : public UNetworkSync {
 public:
  static constexpr float SEND_INTERVAL = 0.1f;  // seconds

  int respawnTick = 0;  // the server tick in which the car was announced

  UNetworkCarSync();

  void SetCar(CarController& car, int channel);  // the server chooses the channel itself
  void ResetCar();                               // a client's car is a wreck
  Ref<CarController> GetCarController() const { return _carController; }
  bool WasBound() const { return _wasBound; }  // it has or had a car
  ICarSyncProtocol& Protocol() const { return *_protocol; }

  bool IsCarRacing() const;  // it is there, alive, and hasn't finished
  bool CarIsValidAndRaceIsOn() const;
  void SetServerStateReceived() { _serverStateReceivedAtLeastOnce = true; }

  void UpdateData(float dt) override;
  void UpdateServerData(float dt);
  void OnLostFocus();
  void OnRestoreFocus();

  int GetNetworkChannel() const override { return _channelId; }
  float GetNetworkSendInterval() const override { return SEND_INTERVAL; }
  bool OnSerialize(MessageWriter& writer, bool initialState) override;
  void OnDeserialize(MessageReader& reader, bool initialState) override;

  void OnFrame() override;
  void OnDestroyed() override { _protocol->Clear(); }
  static void Describe(FieldTable& table);

 private:
  void SetChannel(const CarController& car);
  bool HasCarOnClient() const;
  bool IsFollowingServer() const;

  Ref<CarController> _carController;
  std::unique_ptr<ICarSyncProtocol> _protocol = std::make_unique<CarSyncEmptyProtocol>();
  int _channelId;
  bool _wasBound = false;
  bool _serverStateReceivedAtLeastOnce = false;
};

}  // namespace zr
