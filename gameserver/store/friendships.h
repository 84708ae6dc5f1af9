#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "gameserver/store/database.h"

namespace zr {

// Friendships and the requests for them. Two players have at most one between them.
class Friendships {
 public:
  explicit Friendships(Database& database) : _database(database) {}

  struct Link {
    std::string initiator, target;
    bool confirmed = false;
    int64_t updated = 0;  // Unix seconds

    const std::string& OtherThan(const std::string& account) const {
      return account == initiator ? target : initiator;
    }
  };

  std::vector<Link> Of(const std::string& account);  // in either direction
  std::optional<Link> Between(const std::string& one, const std::string& other);
  bool AreFriends(const std::string& one, const std::string& other);

  void Save(const Link& link);
  // Each player has this many open requests of either direction; another one takes the place of the oldest.
  static constexpr int mostRequests = 100;
  void Remove(const Link& link);

 private:
  Database& _database;
};

}  // namespace zr
