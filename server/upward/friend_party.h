#pragma once

#include "foundation/upward.h"

namespace zr {

// The group of friends with whom the player enters league races.
class FriendParty {
 public:
  class Absent;
  virtual ~FriendParty() = default;

  virtual bool IsCreated() const = 0;
  virtual int OccupiedSlots() const = 0;
  virtual int RaceSlot() const = 0;  // the league slot in which the group races
};

class FriendParty::Absent : public FriendParty {
  bool IsCreated() const override { return false; }
  int OccupiedSlots() const override { return 0; }
  int RaceSlot() const override { return -1; }
};

}  // namespace zr
