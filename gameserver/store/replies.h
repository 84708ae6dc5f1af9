#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "gameserver/store/database.h"

namespace zr {

// The frames of the last replies to the calls of an account that changed something, kept for the case that they get lost with their
// connection. `request` is everything by which the repeated call is known again.
class Replies {
 public:
  static constexpr int capacity = 64;  // per account; more calls than these never wait at once

  explicit Replies(Database& database) : _database(database) {}

  void Remember(const std::string& account, std::string_view request, std::string_view reply);

  struct Known {
    std::string reply;
    int64_t order;  // from 1, higher for later ones
  };
  std::optional<Known> Find(const std::string& account, std::string_view request);
  int64_t LatestOrder(const std::string& account);             // 0 when there is none
  void Forget(const std::string& account, int64_t lastOrder);  // that one and all before it

 private:
  Database& _database;
};

}  // namespace zr
