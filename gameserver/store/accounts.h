#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "gameserver/store/database.h"
#include "schema/types/common.h"
#include "schema/types/profile.h"

namespace zr {

// Account ids are bytes: a std::string in the server, schema::Bytes in records.
inline std::string AccountId(const schema::Bytes& bytes) { return {bytes.begin(), bytes.end()}; }
inline schema::Bytes ToBytes(std::string_view text) { return {text.begin(), text.end()}; }

// The players' accounts in the server's database. Ids and secrets are random bytes; of secrets and tokens only hashes
// are kept. Every change belongs to the transaction of the call that makes it.
class Accounts {
 public:
  explicit Accounts(Database& database) : _database(database) {}

  // An account without a secret, whose profile holds only its id and its tag.
  std::string Create();
  void Erase(const std::string& id);

  std::string AddSecret(const std::string& id);  // one more device logs in with it
  bool IsSecret(const std::string& id, std::string_view secret);

  // Lets another device take the account over, once.
  std::string MakeToken(const std::string& id, int64_t expiresAt);  // Unix seconds
  std::optional<std::string> UseToken(std::string_view token, int64_t now);

  // The encoded records. The profile is without its client half, which few calls need.
  struct Stored {
    std::string profile;
    std::string ledger;
    bool operator==(const Stored&) const = default;
  };
  std::optional<Stored> Load(const std::string& id);
  void Save(const std::string& id, const Stored& stored);
  void SaveStanding(const std::string& id, const schema::ServerProfile& half);  // for the leaderboards
  schema::ClientProfile LoadClientHalf(const std::string& id);
  void SaveClientHalf(const std::string& id, std::string_view encoded);

  // Gives the account the tag, or a new one if that is empty or taken, and returns the one given.
  std::string ClaimTag(const std::string& id, std::string wanted = {});
  std::optional<std::string> FindByTag(std::string_view tag);

  // Links to social networks: an identity belongs to one account, which has at most one in each network.
  void Bind(const std::string& id, const schema::TSocialNetwork& identity);
  void Unbind(const schema::TSocialNetwork& identity);
  std::optional<std::string> FindBound(const schema::TSocialNetwork& identity);
  std::vector<std::shared_ptr<schema::TSocialNetwork>> BindingsOf(const std::string& id);

  // Generated names are unique.
  bool IsNameTaken(const std::string& name, const std::string& exceptFor);
  void SetName(const std::string& id, const std::string& name);

 private:
  Database& _database;
};

// Not to be guessed, and fit for people to type: without letters that are easily taken for others.
std::string RandomText(int length);
std::string Sha256(std::string_view bytes);

// Of the owner's rows in the table. Its column needs an index.
void KeepLatest(Database& database, std::string_view table, std::string_view column, const std::string& owner,
                int count);

}  // namespace zr
