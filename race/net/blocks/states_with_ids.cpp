/*
 * Keeps the cars of one block in a short list that is searched by position or by id. Lookups that
 * find nothing return one shared default state, so callers get a valid reference in every case.
 */
#include "race/net/blocks/states_with_ids.h"

#include <algorithm>
#include <stdexcept>

namespace zr {

namespace {
const CarState& DefaultCarState() {
  static const CarState state;
  return state;
}
}  // namespace

CarState& StatesWithIds::Add(int id, const CarState& state) {
  if (Count() == MaxCarsNumber) throw std::length_error("too many cars in one block of states");
  // The reference holds until the entries change: another Add may move them.
  return _entries.emplace_back(Entry{id, state}).state;
}

void StatesWithIds::SetNumCars(int count) {
  _entries.resize(static_cast<size_t>(std::clamp(count, 0, MaxCarsNumber)));
}

void StatesWithIds::CopyFrom(const StatesWithIds& other) { _entries = other._entries; }

const CarState& StatesWithIds::GetState(int index) const {
  return index >= 0 && index < Count() ? _entries[static_cast<size_t>(index)].state : DefaultCarState();
}

const CarState& StatesWithIds::GetStateForId(int id) const {
  // If an id occurs twice, the first entry wins.
  const auto found = std::ranges::find(_entries, id, &Entry::id);
  return found == _entries.end() ? DefaultCarState() : found->state;
}

}  // namespace zr
