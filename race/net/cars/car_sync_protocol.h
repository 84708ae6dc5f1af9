#pragma once

#include <cstdint>
#include <span>

#include "platform/core/life.h"

namespace zr {

class MessageReader;
class MessageWriter;
class UNetworkCarSync;
struct CarClientInput;
struct CarState;

// How one car is kept in step between the race server and its clients. Every operation does nothing unless a protocol
// needs it.
class ICarSyncProtocol : public Living {
 public:
  virtual ~ICarSyncProtocol() = default;

  virtual void Init(UNetworkCarSync&) {}
  virtual void Destroy(bool /*isLocalPlayer*/) {}  // before another protocol replaces it
  virtual void ResetData() {}
  virtual void Clear() {}

  // --- the race server ---
  virtual void UpdateServerInput() {}  // in every step, before the car's tick, and then:
  virtual void UpdateServerData(float /*dt*/) {}
  virtual const CarState* GetServerState() const { return nullptr; }  // for the block of all cars
  virtual bool Serialize(MessageWriter&, bool /*forceAll*/) { return false; }
  virtual void ApplyStateAck(uint16_t /*stateIndex*/, uint16_t /*keyIndex*/, uint32_t /*flags*/,
                             int /*connectionId*/) {}

  // --- a client ---
  virtual void Deserialize(MessageReader&, bool /*initialState*/) {}
  virtual void UpdateClientData(float /*dt*/) {}  // in every step, before the car's tick
  virtual void Update() {}                        // in every frame
  virtual void OnRestoreFocus() {}
  virtual void OnLostFocus() {}

  // --- inputs that have arrived ---
  virtual void ApplyInput(int /*tick*/, uint32_t /*inputFlags*/) {}
  virtual void ApplyInputPull(std::span<const CarClientInput> /*inputs*/) {}
};

// Before a car is bound, and after it was destroyed.
class CarSyncEmptyProtocol final : public ICarSyncProtocol {};

}  // namespace zr
