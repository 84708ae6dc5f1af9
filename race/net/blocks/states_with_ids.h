#pragma once

#include <vector>

#include "race/car/state/car_state.h"

namespace zr {

// The states of up to eight cars in one tick, each with the server id of its driver.
class StatesWithIds {
 public:
  static constexpr int MaxCarsNumber = 8;

  CarState& Add(int id, const CarState& state);  // throws std::length_error when it is full
  void Clear() { _entries.clear(); }
  void CopyFrom(const StatesWithIds& other);  // all but the tick

  int Count() const { return static_cast<int>(_entries.size()); }
  int GetId(int index) const { return _entries.at(static_cast<size_t>(index)).id; }
  void SetId(int index, int id) { _entries.at(static_cast<size_t>(index)).id = id; }
  void SetNumCars(int count);  // at most MaxCarsNumber; new entries hold the default state
  // Both give the default state where there is no such entry.
  const CarState& GetState(int index) const;
  const CarState& GetStateForId(int id) const;

  int GetTick() const { return _tick; }  // of the server's clock when the block was sent
  void SetTick(int tick) { _tick = tick; }

 private:
  struct Entry {
    int id;
    CarState state;
  };

  std::vector<Entry> _entries;
  int _tick = 0;
};

}  // namespace zr
