/*
 * Keeps accounts and what belongs to them in SQL tables: login secrets, takeover tokens,
 * standings, client halves and links to social networks. An account's row has to exist first,
 * because profile, tag and name are written by UPDATE, which does nothing for an unknown id.
 * Secrets and tokens are handed out once in plain form and later found or compared by their hash.
 * Lookups that find no row give an empty optional, false or a default record instead of throwing.
 */
#include "gameserver/store/accounts.h"

#include <openssl/crypto.h>
#include <openssl/rand.h>
#include <openssl/sha.h>

#include <stdexcept>

#include "platform/core/format.h"
#include "schema/enumerations/common.h"
#include "schema/records.h"
#include "schema/types/collections.h"
#include "schema/types/economy.h"
#include "schema/types/leagues.h"

namespace zr {
namespace {

// A letter of RandomText carries 5 bits, so a tag has 40 random bits and a token 60.
constexpr int idBytes = 16, secretBytes = 32, tagLetters = 8, tokenLetters = 12;
constexpr int mostTokens = 10, mostDevices = 50;  // of one account; the oldest go

std::string RandomBytes(int count) {
  std::string bytes(size_t(count), '\0');
  // Ids, secrets, tags and tokens all come from here, so a failure must throw: the buffer would
  // otherwise be used without random content.
  if (RAND_bytes(reinterpret_cast<unsigned char*>(bytes.data()), count) != 1)
    throw std::runtime_error("No random numbers");
  return bytes;
}

}  // namespace

std::string RandomText(int length) {
  // 32 divides 256, so all are as likely.
  constexpr std::string_view letters = "23456789ABCDEFGHJKLMNPQRSTUVWXYZ";
  // One random byte makes one letter: 40 % 32 = 8 gives 'A', 255 % 32 = 31 gives 'Z'. The
  // alphabet's length must go on dividing 256 if it is changed.
  std::string text = RandomBytes(length);
  for (char& letter : text) letter = letters[static_cast<unsigned char>(letter) % letters.size()];
  return text;
}

// Gives the 32 raw bytes, not hexadecimal text.
std::string Sha256(std::string_view bytes) {
  std::string hash(SHA256_DIGEST_LENGTH, '\0');
  SHA256(reinterpret_cast<const unsigned char*>(bytes.data()), bytes.size(),
         reinterpret_cast<unsigned char*>(hash.data()));
  return hash;
}

// The inner SELECT skips the owner's newest count rows and finds the next one, which is deleted
// with all older ones. With count 10 and rows 1 to 11, that is row 1. With 10 rows or fewer it
// yields NULL, the comparison is never true and nothing goes. Table and column become part of the
// SQL text, so they must be constants of the code, never input.
void KeepLatest(Database& database, std::string_view table, std::string_view column, const std::string& owner,
                int count) {
  database.Run(Format(R"(DELETE FROM {0} WHERE {1} = ?1 AND rowid <=
                           (SELECT rowid FROM {0} WHERE {1} = ?1 ORDER BY rowid DESC LIMIT 1 OFFSET ?2))",
                      table, column),
               owner, int64_t(count));
}

// The row is inserted with an empty profile first, since ClaimTag and Save only update. ClaimTag
// runs while Save's argument is being built, so the tag is in its column before the profile that
// repeats it is stored.
std::string Accounts::Create() {
  std::string id = RandomBytes(idBytes);
  _database.Run("INSERT INTO accounts (id, profile) VALUES (?, '')", id);
  Save(id, {.profile = schema::Encode(schema::Profile{.id = ToBytes(id), .playerTag = ClaimTag(id)})});
  return id;
}

void Accounts::Erase(const std::string& id) { _database.Run("DELETE FROM accounts WHERE id = ?", id); }

// The returned secret is the only plain copy and can't be read back later. A 51st one pushes out
// the account's oldest, whose device can then no longer log in with it.
std::string Accounts::AddSecret(const std::string& id) {
  std::string secret = RandomBytes(secretBytes);
  _database.Run("INSERT INTO secrets VALUES (?, ?)", id, Sha256(secret));
  KeepLatest(_database, "secrets", "account", id, mostDevices);
  return secret;
}

// Goes through all of the account's hashes without stopping at a match, and CRYPTO_memcmp takes
// equally long wherever bytes differ, so the time taken doesn't tell how close a guess was. The
// sizes are compared first because it reads hash.size() bytes from both sides.
bool Accounts::IsSecret(const std::string& id, std::string_view secret) {
  std::string hash = Sha256(secret);
  bool right = false;
  for (auto rows = _database.Run("SELECT hash FROM secrets WHERE account = ?", id); rows; rows.Next()) {
    std::string stored = rows.Bytes(0);
    right |= stored.size() == hash.size() && CRYPTO_memcmp(stored.data(), hash.data(), hash.size()) == 0;
  }
  return right;
}

std::string Accounts::MakeToken(const std::string& id, int64_t expiresAt) {
  std::string token = RandomText(tokenLetters);
  _database.Run("INSERT INTO tokens VALUES (?, ?, ?)", Sha256(token), id, expiresAt);
  KeepLatest(_database, "tokens", "account", id, mostTokens);
  return token;
}

// Expired tokens go first, so the second DELETE can only find valid ones. A token that expires at
// 1000 still works at 1000 but not at 1001. Finding and deleting are one statement, which is why a
// token works only once.
std::optional<std::string> Accounts::UseToken(std::string_view token, int64_t now) {
  _database.Run("DELETE FROM tokens WHERE expires < ?", now);
  auto rows = _database.Run("DELETE FROM tokens WHERE hash = ? RETURNING account", Sha256(token));
  if (!rows) return std::nullopt;
  std::string account = rows.Bytes(0);
  // Steps past the returned row so that the statement runs to its end. The account is copied
  // before that, while the row can still be read.
  rows.Next();
  return account;
}

std::optional<Accounts::Stored> Accounts::Load(const std::string& id) {
  auto rows = _database.Run("SELECT profile, ledger FROM accounts WHERE id = ?", id);
  return rows ? std::optional(Stored{rows.Bytes(0), rows.Bytes(1)}) : std::nullopt;
}

// Writes both columns: a Stored with only the profile set, as in Create, empties the ledger.
void Accounts::Save(const std::string& id, const Stored& stored) {
  _database.Run("UPDATE accounts SET profile = ?, ledger = ? WHERE id = ?", stored.profile, stored.ledger,
                id);
}

// Selecting from accounts makes an unknown id insert nothing. The last WHERE leaves an existing
// row untouched when all four values are the same, so a call without progress costs no write.
void Accounts::SaveStanding(const std::string& id, const schema::ServerProfile& half) {
  const schema::TCollectorData& collector = *half.collectionProgress->collectorData;
  _database.Run(R"(INSERT INTO standings SELECT id, ?2, ?3, ?4, ?5 FROM accounts WHERE id = ?1
                   ON CONFLICT DO UPDATE SET (league, trophies, collector_level, collector_points) = (?2, ?3, ?4, ?5)
                   WHERE (league, trophies, collector_level, collector_points) <> (?2, ?3, ?4, ?5))",
                id, *half.league->leagueId, half.fund->values[schema::TCashType::LeagueTrophies],
                *collector.level, *collector.points);
}

// An account that has never saved its client half gets a default one.
schema::ClientProfile Accounts::LoadClientHalf(const std::string& id) {
  auto rows = _database.Run("SELECT half FROM client_halves WHERE account = ?", id);
  return rows ? schema::Decode<schema::ClientProfile>(rows.Bytes(0)) : schema::ClientProfile();
}

void Accounts::SaveClientHalf(const std::string& id, std::string_view encoded) {
  _database.Run("INSERT INTO client_halves VALUES (?1, ?2) ON CONFLICT DO UPDATE SET half = ?2", id, encoded);
}

// Draws new tags until one is free. The account's own current tag counts as taken too, so asking
// for it again gives a different one.
std::string Accounts::ClaimTag(const std::string& id, std::string wanted) {
  while (wanted.empty() || FindByTag(wanted)) wanted = RandomText(tagLetters);
  _database.Run("UPDATE accounts SET tag = ? WHERE id = ?", wanted, id);
  return wanted;
}

std::optional<std::string> Accounts::FindByTag(std::string_view tag) {
  auto rows = _database.Run("SELECT id FROM accounts WHERE tag = ?", tag);
  return rows ? std::optional(rows.Bytes(0)) : std::nullopt;
}

// REPLACE removes rows that collide with the table's unique keys, so a new link displaces an older
// one instead of failing. The network is stored as the enumeration's number, which BindingsOf
// casts back: renumbering the enumeration would change the meaning of stored rows.
void Accounts::Bind(const std::string& id, const schema::TSocialNetwork& identity) {
  _database.Run("INSERT OR REPLACE INTO bindings VALUES (?, ?, ?)", int64_t(*identity.type), *identity.id,
                id);
}

// Goes by the identity alone, whichever account holds it.
void Accounts::Unbind(const schema::TSocialNetwork& identity) {
  _database.Run("DELETE FROM bindings WHERE network = ? AND identity = ?", int64_t(*identity.type),
                *identity.id);
}

std::optional<std::string> Accounts::FindBound(const schema::TSocialNetwork& identity) {
  auto rows = _database.Run("SELECT account FROM bindings WHERE network = ? AND identity = ?",
                            int64_t(*identity.type), *identity.id);
  return rows ? std::optional(rows.Bytes(0)) : std::nullopt;
}

std::vector<std::shared_ptr<schema::TSocialNetwork>> Accounts::BindingsOf(const std::string& id) {
  std::vector<std::shared_ptr<schema::TSocialNetwork>> identities;
  for (auto rows = _database.Run("SELECT network, identity FROM bindings WHERE account = ?", id); rows;
       rows.Next())
    identities.push_back(std::make_shared<schema::TSocialNetwork>(
        schema::TSocialNetwork{.type = schema::TSocialNetworkType(rows.Integer(0)), .id = rows.Bytes(1)}));
  return identities;
}

// The exception lets a player keep the name already held.
bool Accounts::IsNameTaken(const std::string& name, const std::string& exceptFor) {
  return bool(_database.Run("SELECT 1 FROM accounts WHERE name = ? AND id <> ?", name, exceptFor));
}

// Doesn't check for duplicates, so ask IsNameTaken first. It sets only the column that IsNameTaken
// searches, not the encoded profile.
void Accounts::SetName(const std::string& id, const std::string& name) {
  _database.Run("UPDATE accounts SET name = ? WHERE id = ?", name, id);
}

}  // namespace zr
