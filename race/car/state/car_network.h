#pragma once

#include <memory>
#include <span>
#include <vector>

#include "foundation/containers/containers.h"
#include "foundation/startup/singletons.h"
#include "race/car/state/car_inputs.h"
#include "race/car/state/car_state.h"

namespace zr {

struct StatistCarState;

// Pools of car records for histories and re-simulations, and car states as bytes. Those that are returned lie in one
// shared buffer and hold until the next call.
class CarNetwork : public SingletonDestructible<CarNetwork> {
 public:
  int inputPoolSize = 256, statePoolSize = 512;

  // A record comes as it was given back; null when the pool is empty.
  CarClientInput* AllocInput() { return _inputPool->Alloc(); }
  void FreeInput(CarClientInput* input) { _inputPool->Free(input); }
  CarState* AllocState() { return _statePool->Alloc(); }
  void FreeState(CarState* state) { _statePool->Free(state); }

  static std::span<const uint8_t> Serialize(const CarState& state);
  static void Deserialize(CarState& state, std::span<const uint8_t> bytes);
  // Only what differs from the base, which the receiver has to hold too.
  static std::span<const uint8_t> DeltaSerialize(const CarState& base, const CarState& state);
  static void DeltaDeserialize(const CarState& base, CarState& state, std::span<const uint8_t> bytes);
  // The same bytes deflated, as DataPacker unpacks them.
  static std::vector<uint8_t> SerializeAndCompress(const CarState& state);
  static std::vector<uint8_t> DeltaSerializeAndCompress(const CarState& base, const CarState& state);
  static std::span<const uint8_t> SerializeStatistState(const StatistCarState& state);
  static void DeserializeStatistState(StatistCarState& state, std::span<const uint8_t> bytes);

  // In every field that travels. Two missing states are equal.
  static bool StatesAreEqual(const CarState* a, const CarState* b);

  void LateInit() override;
  static void Describe(FieldTable& table);

 private:
  std::unique_ptr<GenericPool<CarClientInput>> _inputPool;
  std::unique_ptr<GenericPool<CarState>> _statePool;
};

}  // namespace zr
