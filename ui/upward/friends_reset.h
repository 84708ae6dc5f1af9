#pragma once

#include "foundation/upward.h"

namespace zr {

// What erasing the account asks of the friend list and the party.
class FriendsReset {
 public:
  class Absent;
  virtual ~FriendsReset() = default;

  virtual void ClearFriendList() = 0;
  virtual void ClearFriendGroup() = 0;
};

class FriendsReset::Absent : public FriendsReset {
  void ClearFriendList() override {}
  void ClearFriendGroup() override {}
};

}  // namespace zr
