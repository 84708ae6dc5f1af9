/*
 * Keeps accounts in SQLite, with the profile as one encoded blob and the name in a column of its
 * own so that it can be searched. Secrets, tokens and remembered replies lie in tables that refer
 * to the account. Secrets, tokens and requests pass through Hash both when they are written and
 * when they are looked up, so the two sides must go on using the same function. The constructor
 * creates the tables that the other methods rely on.
 */
#include "gameserver/accounts.h"

#include <openssl/crypto.h>
#include <openssl/rand.h>
#include <openssl/sha.h>

#include <stdexcept>

#include "schema/records.h"

namespace zr {
namespace {

std::string RandomBytes(int count) {
  std::string bytes(size_t(count), '\0');
  // The string is still all zeros if this fails, so failure throws and never hands out a
  // predictable id or secret.
  if (RAND_bytes(reinterpret_cast<unsigned char*>(bytes.data()), count) != 1)
    throw std::runtime_error("No random numbers");
  return bytes;
}

// For people: without letters that are easily taken for others.
std::string RandomText(int length) {
  constexpr std::string_view letters = "23456789ABCDEFGHJKLMNPQRSTUVWXYZ";  // 32 of them: no one is likelier
  std::string text = RandomBytes(length);
  // Each letter stands for 256 / 32 = 8 byte values; byte 200, for example, gives 200 % 32 = 8,
  // the letter A. An alphabet whose size does not divide 256 would favour its first letters.
  for (char& letter : text) letter = letters[static_cast<unsigned char>(letter) % letters.size()];
  return text;
}

// Returns the 32 raw bytes of the digest, not hexadecimal text. Equal input gives an equal hash,
// which is what makes tokens and replies findable by it.
std::string Hash(std::string_view secret) {
  std::string hash(SHA256_DIGEST_LENGTH, '\0');
  SHA256(reinterpret_cast<const unsigned char*>(secret.data()), secret.size(),
         reinterpret_cast<unsigned char*>(hash.data()));
  return hash;
}

schema::Bytes ToBytes(std::string_view text) { return {text.begin(), text.end()}; }

}  // namespace

Accounts::Accounts(Database& database) : _database(database) {
  // The unique index on names still admits many accounts without one, since SQLite treats NULLs as
  // distinct. The cascades work only on a connection that has foreign keys enabled.
  _database.Execute(R"(
    CREATE TABLE IF NOT EXISTS accounts (id BLOB PRIMARY KEY, profile BLOB NOT NULL, name TEXT);
    CREATE UNIQUE INDEX IF NOT EXISTS names ON accounts (name);
    CREATE TABLE IF NOT EXISTS secrets (
      account BLOB NOT NULL REFERENCES accounts ON DELETE CASCADE, hash BLOB NOT NULL);
    CREATE INDEX IF NOT EXISTS secrets_of ON secrets (account);
    CREATE TABLE IF NOT EXISTS tokens (
      hash BLOB PRIMARY KEY, account BLOB NOT NULL REFERENCES accounts ON DELETE CASCADE, expires INTEGER);
    CREATE TABLE IF NOT EXISTS replies (
      account BLOB NOT NULL REFERENCES accounts ON DELETE CASCADE, request BLOB NOT NULL, reply BLOB NOT NULL,
      PRIMARY KEY (account, request));
  )");
}

// The id is written to the profile and to both of its halves, which have to agree. The returned
// secret is the only plain copy, as the table receives its hash.
Accounts::Credentials Accounts::Create(schema::Profile profile) {
  std::string id = RandomBytes(16);
  profile.id = ToBytes(id);
  profile.playerTag = RandomText(8);
  profile.clientPart.Edit().profileId = ToBytes(id);
  profile.serverPart.Edit().profileId = ToBytes(id);
  _database.Run("INSERT INTO accounts (id, profile) VALUES (?, ?)", id, schema::Encode(profile));
  return {id, AddSecret(id)};
}

std::string Accounts::AddSecret(const std::string& id) {
  std::string secret = RandomBytes(32);
  _database.Run("INSERT INTO secrets VALUES (?, ?)", id, Hash(secret));
  return secret;
}

bool Accounts::IsSecret(const std::string& id, std::string_view secret) {
  std::string hash = Hash(secret);
  bool right = false;
  for (auto rows = _database.Run("SELECT hash FROM secrets WHERE account = ?", id); rows; rows.Next()) {
    std::string stored = rows.Bytes(0);
    // The loop goes through all of the account's secrets and does not stop at a match, and
    // CRYPTO_memcmp takes the same time wherever the bytes differ. The size check keeps it from
    // reading past a shorter stored value.
    right |= stored.size() == hash.size() && CRYPTO_memcmp(stored.data(), hash.data(), hash.size()) == 0;
  }
  return right;
}

void Accounts::Erase(const std::string& id) { _database.Run("DELETE FROM accounts WHERE id = ?", id); }

schema::Profile Accounts::Load(const std::string& id) {
  auto rows = _database.Run("SELECT profile FROM accounts WHERE id = ?", id);
  if (!rows) throw std::runtime_error("Failed to find player");
  return schema::Decode<schema::Profile>(rows.Bytes(0));
}

void Accounts::Save(const std::string& id, const schema::Profile& profile) {
  // For an id that has been erased this updates no row, so a late save does not bring the account
  // back.
  _database.Run("UPDATE accounts SET profile = ? WHERE id = ?", schema::Encode(profile), id);
}

std::string Accounts::MakeToken(const std::string& id, int64_t expiresAt) {
  std::string token = RandomText(12);
  _database.Run("INSERT INTO tokens VALUES (?, ?, ?)", Hash(token), id, expiresAt);
  return token;
}

std::optional<std::string> Accounts::UseToken(std::string_view token, int64_t now) {
  // A token still works in the second it expires: with `expires` 100 it is accepted at 100 and
  // removed at 101.
  _database.Run("DELETE FROM tokens WHERE expires < ?", now);
  // Finding and deleting are one statement, so a second use of the same token finds no row.
  auto rows = _database.Run("DELETE FROM tokens WHERE hash = ? RETURNING account", Hash(token));
  if (!rows) return std::nullopt;
  std::string account = rows.Bytes(0);
  rows.Next();
  return account;
}

bool Accounts::IsNameTaken(const std::string& name, const std::string& exceptFor) {
  return bool(_database.Run("SELECT 1 FROM accounts WHERE name = ? AND id <> ?", name, exceptFor));
}

void Accounts::SetName(const std::string& id, const std::string& name) {
  _database.Run("UPDATE accounts SET name = ? WHERE id = ?", name, id);
}

void Accounts::Remember(const std::string& id, std::string_view request, std::string_view reply) {
  // Replacing a row gives it a new, highest rowid, so a repeated request counts as the newest when
  // the oldest beyond 64 are dropped.
  _database.Run("INSERT OR REPLACE INTO replies VALUES (?, ?, ?)", id, Hash(request), reply);
  // More than these never wait at once.
  _database.Run(R"(DELETE FROM replies WHERE account = ?1 AND rowid NOT IN
                   (SELECT rowid FROM replies WHERE account = ?1 ORDER BY rowid DESC LIMIT 64))",
                id);
}

std::optional<std::string> Accounts::FindReply(const std::string& id, std::string_view request) {
  auto rows = _database.Run("SELECT reply FROM replies WHERE account = ? AND request = ?", id, Hash(request));
  return rows ? std::optional(rows.Bytes(0)) : std::nullopt;
}

void Accounts::ForgetReplies(const std::string& id) {
  _database.Run("DELETE FROM replies WHERE account = ?", id);
}

}  // namespace zr
