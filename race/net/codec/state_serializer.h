#pragma once

#include "race/car/controller/road_position.h"

namespace zr {

class UNetworkReader;
class UNetworkWriter;
enum class FloatMatch;
struct CarState;

// What clients learn of a background car.
struct StatistCarState {
  int32_t tick = 0;
  float forwardSpeed = 0;  // m/s
  bool isInTheAir = false;
  Vec3 position;
  RoadPosition roadPosition;
};

// Car states as they travel between race server and clients. A delta leaves out what equals a base that both ends hold.
class StateSerializer {
 public:
  static void Serialize(const CarState& state, UNetworkWriter& writer);
  static void SerializeDelta(const CarState& base, const CarState& state, UNetworkWriter& writer,
                             FloatMatch match);
  // Damaged bytes throw std::out_of_range and may leave the state half read.
  static void Deserialize(CarState& state, UNetworkReader& reader);
  static void DeserializeDelta(CarState& state, UNetworkReader& reader);  // onto a copy of the base

  static void SerializeStatist(const StatistCarState& state, UNetworkWriter& writer);
  static void DeserializeStatist(StatistCarState& state, UNetworkReader& reader);
};

}  // namespace zr
