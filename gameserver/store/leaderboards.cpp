/*
 * Ranks accounts from two sources. Lists join standings with accounts and are sorted by the query,
 * while places come from score_sums and score_counts, which triggers keep in step with standings
 * and scores. A league counts there as a board of its name, so league and board names must differ,
 * or their players would be added up together.
 */
#include "gameserver/store/leaderboards.h"

namespace zr {
namespace {

// The condition is SQL text and each distinct one stays prepared, so varying data belongs in the
// values.
template <class... Values>
std::vector<Leaderboards::Standing> SelectStandings(Database& database, const std::string& condition,
                                                    const Values&... values) {
  std::vector<Leaderboards::Standing> standings;
  auto rows = database.Run(
      "SELECT account, name, trophies, collector_level, collector_points "
      "FROM standings JOIN accounts ON id = account " +
          condition,
      values...);
  for (; rows; rows.Next())
    standings.push_back(
        {rows.Bytes(0), rows.Bytes(1), rows.Integer(2), int32_t(rows.Integer(3)), int32_t(rows.Integer(4))});
  return standings;
}

}  // namespace

std::vector<Leaderboards::Standing> Leaderboards::OfLeague(const std::string& league, int count) {
  return SelectStandings(_database, "WHERE league = ? ORDER BY trophies DESC LIMIT ?", league, count);
}

std::vector<Leaderboards::Standing> Leaderboards::OfCollectors(int count) {
  return SelectStandings(_database, "ORDER BY collector_level DESC, collector_points DESC LIMIT ?", count);
}

std::vector<Leaderboards::Standing> Leaderboards::OfCollectorFriends(const std::string& account) {
  return SelectStandings(_database, R"(WHERE account IN (SELECT ?1
                                         UNION SELECT target FROM friendships WHERE initiator = ?1 AND confirmed
                                         UNION SELECT initiator FROM friendships WHERE target = ?1 AND confirmed)
                                       ORDER BY collector_level DESC, collector_points DESC)",
                         account);
}

Leaderboards::Place Leaderboards::PlaceInLeague(const std::string& league, int64_t trophies) {
  return PlaceOfScore(league, trophies);
}

// Players with equal scores share a place. A score of 3000 is in block 2: blocks from 3 up count
// whole, and within block 2 the scores 3001 to 3071 are added. TOTAL gives 0 instead of NULL, so
// an empty board yields place 1 of 0 players.
Leaderboards::Place Leaderboards::PlaceOfScore(const std::string& board, int64_t score) {
  // The better blocks, and the better scores of the same block.
  auto rows = _database.Run(
      R"(SELECT 1 + TOTAL(players * (block > ?2 >> 10))
                  + (SELECT TOTAL(players) FROM score_counts
                       WHERE board = ?1 AND score > ?2 AND score < ((?2 >> 10) + 1) << 10),
                TOTAL(players) FROM score_sums WHERE board = ?1)",
      board, score);
  return {rows.Integer(0), rows.Integer(1)};
}

void Leaderboards::SetScore(const std::string& board, const std::string& account, int64_t score) {
  // The upsert fires the update trigger, which takes the old score out of the counts. INSERT OR
  // REPLACE would skip the delete trigger unless recursive triggers are on, and the old score
  // would stay counted.
  _database.Run("INSERT INTO scores VALUES (?1, ?2, ?3) ON CONFLICT DO UPDATE SET score = ?3", board, account,
                score);
}

std::optional<int64_t> Leaderboards::Score(const std::string& board, const std::string& account) {
  auto rows = _database.Run("SELECT score FROM scores WHERE board = ? AND account = ?", board, account);
  return rows ? std::optional(rows.Integer(0)) : std::nullopt;
}

Leaderboards::Place Leaderboards::PlaceOn(const std::string& board, const std::string& account) {
  std::optional<int64_t> score = Score(board, account);
  // Without a score the query still runs, with 0, for the number of players.
  Place place = PlaceOfScore(board, score.value_or(0));
  if (!score) place.place = 0;
  return place;
}

}  // namespace zr
