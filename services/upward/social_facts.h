#pragma once

#include <optional>
#include <string>
#include <vector>

#include "foundation/upward.h"
#include "schema/record.h"

namespace zr {

// What the services read of the player's friends.
class SocialFacts {
 public:
  struct Group {
    std::string id;
    std::vector<schema::Bytes> playerIds;  // with the player's own
  };

  class Absent;
  virtual ~SocialFacts() = default;
  virtual std::optional<Group> FriendGroup() const = 0;  // none until a group is created
  virtual std::vector<schema::Bytes> FriendIds() const = 0;
};

class SocialFacts::Absent : public SocialFacts {
  std::optional<Group> FriendGroup() const override { return {}; }
  std::vector<schema::Bytes> FriendIds() const override { return {}; }
};

}  // namespace zr
