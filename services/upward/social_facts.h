#pragma once

#include <optional>
#include <string>
#include <vector>

#include "foundation/upward.h"
#include "platform/core/notification.h"
#include "platform/core/promise.h"
#include "schema/record.h"

namespace zr::schema {
struct TSocialNetwork;
}

namespace zr {

// What the services read of the player's friends and social-network accounts.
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
  // Starts the social network's SDK once; all callers share the result.
  virtual Promise<> InitSocialSdk() = 0;

  // SocialNetworkManager raises these after a sign-in and a sign-out.
  static inline Notification<const schema::TSocialNetwork&> onLogin, onLogout;
};

class SocialFacts::Absent : public SocialFacts {
  std::optional<Group> FriendGroup() const override { return {}; }
  std::vector<schema::Bytes> FriendIds() const override { return {}; }
  Promise<> InitSocialSdk() override { return {}; }
};

}  // namespace zr
