#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "gameserver/database.h"
#include "schema/types/profile.h"

namespace zr {

// The players' accounts in the server's database. Ids and secrets are random bytes; of secrets and tokens only hashes
// are kept. Every change belongs to the transaction of the call that makes it.
class Accounts {
 public:
  explicit Accounts(Database& database);

  struct Credentials {
    std::string id;      // 16 bytes
    std::string secret;  // 32 bytes
  };

  Credentials Create(schema::Profile profile);   // fills in id and tag
  std::string AddSecret(const std::string& id);  // one more device logs in with it
  bool IsSecret(const std::string& id, std::string_view secret);
  void Erase(const std::string& id);

  schema::Profile Load(const std::string& id);  // throws std::runtime_error for an unknown one
  void Save(const std::string& id, const schema::Profile& profile);

  // Lets another device take the account over, once.
  std::string MakeToken(const std::string& id, int64_t expiresAt);  // Unix seconds
  std::optional<std::string> UseToken(std::string_view token, int64_t now);

  bool IsNameTaken(const std::string& name, const std::string& exceptFor);
  void SetName(const std::string& id, const std::string& name);

  // The last replies to calls that changed the account, for the case that one gets lost with its connection. `request`
  // is everything by which the repeated call is known again.
  void Remember(const std::string& id, std::string_view request, std::string_view reply);
  std::optional<std::string> FindReply(const std::string& id, std::string_view request);
  void ForgetReplies(const std::string& id);

 private:
  Database& _database;
};

}  // namespace zr
