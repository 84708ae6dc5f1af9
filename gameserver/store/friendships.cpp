/*
 * Keeps each link as one row and finds it from either side. Of, Between and AreFriends ignore the
 * direction, while Save and Remove go by it. LinkOfRow reads by position, so SELECT * and the
 * INSERT rely on the column order initiator, target, confirmed, updated.
 */
#include "gameserver/store/friendships.h"

namespace zr {
namespace {

Friendships::Link LinkOfRow(const Database::Rows& row) {
  return {row.Bytes(0), row.Bytes(1), row.Integer(2) != 0, row.Integer(3)};
}

}  // namespace

std::vector<Friendships::Link> Friendships::Of(const std::string& account) {
  std::vector<Link> links;
  for (auto rows = _database.Run("SELECT * FROM friendships WHERE initiator = ?1 OR target = ?1", account);
       rows; rows.Next())
    links.push_back(LinkOfRow(rows));
  return links;
}

std::optional<Friendships::Link> Friendships::Between(const std::string& one, const std::string& other) {
  auto rows = _database.Run(
      "SELECT * FROM friendships WHERE (initiator = ?1 AND target = ?2) OR (initiator = ?2 AND target = ?1)",
      one, other);
  return rows ? std::optional(LinkOfRow(rows)) : std::nullopt;
}

bool Friendships::AreFriends(const std::string& one, const std::string& other) {
  return Between(one, other).value_or(Link()).confirmed;
}

// The key is the ordered pair, so this replaces a link of the same direction but not one of the
// opposite direction.
void Friendships::Save(const Link& link) {
  _database.Run("INSERT OR REPLACE INTO friendships VALUES (?, ?, ?, ?)", link.initiator, link.target,
                int64_t(link.confirmed), link.updated);
  if (link.confirmed) return;
  // Replacing gives a row a new rowid, so the highest were saved last. LIMIT -1 OFFSET 100 skips
  // the newest 100 and takes the rest: of 101 open requests, the one with the lowest rowid goes.
  constexpr std::string_view removeOldest[] = {
      R"(DELETE FROM friendships WHERE rowid IN (SELECT rowid FROM friendships
           WHERE initiator = ? AND NOT confirmed ORDER BY rowid DESC LIMIT -1 OFFSET ?))",
      R"(DELETE FROM friendships WHERE rowid IN (SELECT rowid FROM friendships
           WHERE target = ? AND NOT confirmed ORDER BY rowid DESC LIMIT -1 OFFSET ?))"};
  _database.Run(removeOldest[0], link.initiator, mostRequests);
  _database.Run(removeOldest[1], link.target, mostRequests);
}

void Friendships::Remove(const Link& link) {
  _database.Run("DELETE FROM friendships WHERE initiator = ? AND target = ?", link.initiator, link.target);
}

}  // namespace zr
