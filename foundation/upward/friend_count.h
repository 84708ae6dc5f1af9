#pragma once

#include "foundation/upward.h"

namespace zr {

// What the local saves ask of the friend list when they make a new record.
class FriendCount {
 public:
  class Absent;
  virtual ~FriendCount() = default;

  virtual int CountFriends() const = 0;
};

class FriendCount::Absent : public FriendCount {
  int CountFriends() const override { return 0; }
};

}  // namespace zr
