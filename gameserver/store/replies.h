#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "gameserver/store/database.h"

namespace zr {

// The frames of the last replies to the calls of a device that changed something, kept for the case that they get lost with their
// connection. Another device may use the account before the calls come again. A device is named by the hash of its secret,
// and `request` is everything by which the repeated call is known again.
class Replies {
 public:
  static constexpr int capacity = 64;    // per device; more calls than these never wait at once
  static constexpr int mostDevices = 4;  // of an account

  explicit Replies(Database& database) : _database(database) {}

  void Remember(const std::string& account, const std::string& device, std::string_view request,
                std::string_view reply);

  struct Known {
    std::string reply;
    int64_t order;  // from 1, higher for later ones
  };
  std::optional<Known> Find(const std::string& device, std::string_view request);
  int64_t LatestOrder(const std::string& device);             // 0 when there is none
  void Forget(const std::string& device, int64_t lastOrder);  // that one and all before it
  void ForgetOldDevices(const std::string& account);

 private:
  Database& _database;
};

}  // namespace zr
