#include "gameserver/store/replies.h"

#include "gameserver/store/accounts.h"

namespace zr {

void Replies::Remember(const std::string& account, std::string_view request, std::string_view reply) {
  // The call may have erased the account.
  _database.Run("INSERT OR REPLACE INTO replies SELECT id, ?, ? FROM accounts WHERE id = ?", Sha256(request),
                reply, account);
  KeepLatest(_database, "replies", account, capacity);
}

std::optional<Replies::Known> Replies::Find(const std::string& account, std::string_view request) {
  auto rows = _database.Run("SELECT reply, rowid FROM replies WHERE account = ? AND request = ?", account,
                            Sha256(request));
  return rows ? std::optional(Known{rows.Bytes(0), rows.Integer(1)}) : std::nullopt;
}

int64_t Replies::LatestOrder(const std::string& account) {
  return _database.Run("SELECT MAX(rowid) FROM replies WHERE account = ?", account).Integer(0);
}

void Replies::Forget(const std::string& account, int64_t lastOrder) {
  _database.Run("DELETE FROM replies WHERE account = ? AND rowid <= ?", account, lastOrder);
}

}  // namespace zr
