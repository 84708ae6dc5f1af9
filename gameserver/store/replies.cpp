/*
 * Stores replies under a device and the hash of the request, so only an exactly equal request
 * finds its reply again. Their order is the rowid, which also decides what Forget and
 * ForgetOldDevices delete.
 */
#include "gameserver/store/replies.h"

#include "gameserver/store/accounts.h"

namespace zr {

// Replacing gives a repeated request a new rowid, so it counts as the latest.
void Replies::Remember(const std::string& account, const std::string& device, std::string_view request,
                       std::string_view reply) {
  // The call may have erased the account.
  _database.Run("INSERT OR REPLACE INTO replies SELECT id, ?, ?, ? FROM accounts WHERE id = ?", device,
                Sha256(request), reply, account);
  KeepLatest(_database, "replies", "device", device, capacity);
}

std::optional<Replies::Known> Replies::Find(const std::string& device, std::string_view request) {
  auto rows = _database.Run("SELECT reply, rowid FROM replies WHERE device = ? AND request = ?", device,
                            Sha256(request));
  return rows ? std::optional(Known{rows.Bytes(0), rows.Integer(1)}) : std::nullopt;
}

int64_t Replies::LatestOrder(const std::string& device) {
  // MAX over no rows is NULL, which reads as 0.
  return _database.Run("SELECT MAX(rowid) FROM replies WHERE device = ?", device).Integer(0);
}

void Replies::Forget(const std::string& device, int64_t lastOrder) {
  _database.Run("DELETE FROM replies WHERE device = ? AND rowid <= ?", device, lastOrder);
}

void Replies::ForgetOldDevices(const std::string& account) {
  // Ranks devices by their latest reply: of five, the one whose highest rowid is the lowest loses
  // its replies.
  _database.Run(R"(DELETE FROM replies WHERE account = ?1 AND device NOT IN
                     (SELECT device FROM replies WHERE account = ?1
                        GROUP BY device ORDER BY MAX(rowid) DESC LIMIT ?2))",
                account, int64_t(mostDevices));
}

}  // namespace zr
