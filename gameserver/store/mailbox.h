#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "gameserver/store/database.h"
#include "schema/types/game_server.h"
#include "schema/types/mail.h"

namespace zr {

// One player's mail at a moment. Mail that has expired by then counts as gone.
class Mailbox {
 public:
  Mailbox(Database& database, const std::string& account, int32_t timestamp)
      : _database(database), _account(account), _timestamp(timestamp) {}

  void Add(schema::StoredMail& stored);  // fills in the mail's id
  // Removes what has expired, and the oldest above `capacity`. Gives those that were never read.
  static constexpr int capacity = 500;
  std::vector<schema::StoredMail> RemoveOverdue();

  using Mails = std::vector<std::shared_ptr<schema::Mail>>;
  Mails Unread(const std::vector<schema::MailType>& types);  // oldest first
  Mails Latest(int count);                                   // newest first, read or not

  // Marks the mail as read and returns it, or none if there is no such unread mail.
  std::optional<schema::StoredMail> Read(const std::string& id);

 private:
  Database& _database;
  const std::string& _account;
  int32_t _timestamp;
};

}  // namespace zr
