#pragma once

#include "foundation/upward.h"

namespace zr {

// What the friend list has that the player hasn't seen.
class FriendNews {
 public:
  class Absent;
  virtual ~FriendNews() = default;

  virtual bool HaveUnreadInvites() const = 0;
  virtual bool HaveNewFriends() const = 0;
};

class FriendNews::Absent : public FriendNews {
  bool HaveUnreadInvites() const override { return false; }
  bool HaveNewFriends() const override { return false; }
};

}  // namespace zr
