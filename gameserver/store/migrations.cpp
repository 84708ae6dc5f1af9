#include "gameserver/store/migrations.h"

#include <array>

#include "gameserver/store/accounts.h"
#include "gameserver/store/database.h"
#include "platform/core/format.h"
#include "platform/core/log.h"
#include "schema/records.h"

namespace zr {
namespace {

// The first servers kept no version, so their files have these tables at version 0 already.
void CreateAccounts(Database& database) {
  database.Execute(R"(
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

// Adds the tables of the meta-game, and moves each client half out of its profile, which every call has to read.
void AddMetaGame(Database& database) {
  database.Execute(R"(
    ALTER TABLE accounts ADD COLUMN ledger BLOB;
    ALTER TABLE accounts ADD COLUMN tag BLOB;
    CREATE UNIQUE INDEX tags ON accounts (tag);
    CREATE TABLE client_halves (
      account BLOB PRIMARY KEY REFERENCES accounts ON DELETE CASCADE, half BLOB NOT NULL);
    CREATE TABLE standings (
      account BLOB PRIMARY KEY REFERENCES accounts ON DELETE CASCADE, league BLOB NOT NULL,
      trophies INTEGER NOT NULL, collector_level INTEGER NOT NULL, collector_points INTEGER NOT NULL);
    CREATE INDEX by_trophies ON standings (league, trophies);
    CREATE INDEX by_collector_points ON standings (collector_points);
    CREATE TABLE scores (
      board BLOB NOT NULL, account BLOB NOT NULL REFERENCES accounts ON DELETE CASCADE, score INTEGER NOT NULL,
      PRIMARY KEY (account, board));
    CREATE INDEX by_score ON scores (board, score);
    CREATE TABLE mail (
      id INTEGER PRIMARY KEY AUTOINCREMENT, account BLOB NOT NULL REFERENCES accounts ON DELETE CASCADE,
      type INTEGER NOT NULL, unread INTEGER NOT NULL, expires INTEGER NOT NULL, body BLOB NOT NULL);
    CREATE INDEX mail_of ON mail (account, unread);
    CREATE TABLE bindings (
      network INTEGER NOT NULL, identity BLOB NOT NULL,
      account BLOB NOT NULL REFERENCES accounts ON DELETE CASCADE, PRIMARY KEY (network, identity));
    CREATE UNIQUE INDEX bindings_of ON bindings (account, network);
    CREATE TABLE friendships (
      initiator BLOB NOT NULL REFERENCES accounts ON DELETE CASCADE,
      target BLOB NOT NULL REFERENCES accounts ON DELETE CASCADE,
      confirmed INTEGER NOT NULL, updated INTEGER NOT NULL, PRIMARY KEY (initiator, target));
    CREATE INDEX friendships_of_target ON friendships (target);
    CREATE INDEX replies_of ON replies (account);
  )");

  std::vector<std::string> ids;
  for (auto rows = database.Run("SELECT id FROM accounts"); rows; rows.Next()) ids.push_back(rows.Bytes(0));
  Accounts accounts(database);
  for (const std::string& id : ids) {
    schema::Profile profile;
    try {
      schema::Decode(database.Run("SELECT profile FROM accounts WHERE id = ?", id).Bytes(0), profile);
    } catch (const std::exception& error) {
      LogWarning("An account that can't be read stays as it is: {0}", error.what());
      continue;
    }
    accounts.SaveClientHalf(id, schema::Encode(*profile.clientPart));
    profile.clientPart.Clear();
    profile.playerTag = accounts.ClaimTag(id, profile.playerTag);
    accounts.Save(id, {.profile = schema::Encode(profile)});
    accounts.SaveStanding(id, *profile.serverPart);
  }
}

// Replies were kept as bodies, which the server would now send as they are.
void KeepRepliesAsFrames(Database& database) { database.Execute("DELETE FROM replies"); }

// How many players have each score on each board, so that a place is found without looking at all of them.
void CountScores(Database& database) {
  database.Execute(R"(
    CREATE TABLE score_counts (
      board BLOB NOT NULL, score INTEGER NOT NULL, players INTEGER NOT NULL, PRIMARY KEY (board, score)) WITHOUT ROWID;
    INSERT INTO score_counts SELECT league, trophies, COUNT(*) FROM standings GROUP BY 1, 2;
    INSERT INTO score_counts SELECT board, score, COUNT(*) FROM scores GROUP BY 1, 2;
    DROP INDEX by_score;
  )");
  for (auto [table, board, score] :
       {std::array{"standings", "league", "trophies"}, std::array{"scores", "board", "score"}}) {
    const std::string add = Format(R"(INSERT INTO score_counts VALUES (NEW.{0}, NEW.{1}, 1)
                                        ON CONFLICT DO UPDATE SET players = players + 1;)",
                                   board, score);
    const std::string remove = Format(R"(UPDATE score_counts SET players = players - 1
                                           WHERE board = OLD.{0} AND score = OLD.{1};
                                         DELETE FROM score_counts
                                           WHERE board = OLD.{0} AND score = OLD.{1} AND players = 0;)",
                                      board, score);
    database.Execute(Format(R"(
      CREATE TRIGGER {0}_added AFTER INSERT ON {0} BEGIN {3} END;
      CREATE TRIGGER {0}_removed AFTER DELETE ON {0} BEGIN {4} END;
      CREATE TRIGGER {0}_changed AFTER UPDATE OF {1}, {2} ON {0} BEGIN {4} {3} END;
    )",
                            table, board, score, add, remove)
                         .c_str());
  }
}

void FindTokensByAccount(Database& database) {
  database.Execute("CREATE INDEX tokens_of ON tokens (account)");
}

// Two devices of an account may send equal requests. Which of them sent the earlier ones isn't known, so each device that
// the account has then is given them: what got lost when the old server ended comes again to the new one.
void KeepRepliesByDevice(Database& database) {
  database.Execute(R"(
    ALTER TABLE replies RENAME TO earlier_replies;
    CREATE TABLE replies (
      account BLOB NOT NULL REFERENCES accounts ON DELETE CASCADE, device BLOB NOT NULL, request BLOB NOT NULL,
      reply BLOB NOT NULL, PRIMARY KEY (device, request));
    INSERT INTO replies SELECT earlier.account, secrets.hash, request, reply
      FROM earlier_replies AS earlier JOIN secrets ON secrets.account = earlier.account ORDER BY earlier.rowid;
    DROP TABLE earlier_replies;
    CREATE INDEX replies_of ON replies (account, device);
  )");
}

// A championship has nearly as many scores as players, so their counts are added up in blocks of 1024 scores.
void SumScoreCounts(Database& database) {
  database.Execute(R"(
    CREATE TABLE score_sums (
      board BLOB NOT NULL, block INTEGER NOT NULL, players INTEGER NOT NULL, PRIMARY KEY (board, block)) WITHOUT ROWID;
    INSERT INTO score_sums SELECT board, score >> 10, SUM(players) FROM score_counts GROUP BY 1, 2;
    CREATE TRIGGER score_counts_added AFTER INSERT ON score_counts BEGIN
      INSERT INTO score_sums VALUES (NEW.board, NEW.score >> 10, NEW.players)
        ON CONFLICT DO UPDATE SET players = players + NEW.players;
    END;
    CREATE TRIGGER score_counts_changed AFTER UPDATE ON score_counts BEGIN
      UPDATE score_sums SET players = players + NEW.players - OLD.players
        WHERE board = NEW.board AND block = NEW.score >> 10;
    END;
  )");
}

// Collectors are ranked by their level and then by their points.
void RankCollectorsByLevel(Database& database) {
  database.Execute(R"(
    DROP INDEX by_collector_points;
    CREATE INDEX by_collector_level ON standings (collector_level, collector_points);
  )");
}

void KeepSeasons(Database& database) {
  database.Execute("CREATE TABLE seasons (id BLOB PRIMARY KEY, rewards BLOB NOT NULL)");
}

// A database's version is the number of these that it has been through. Steps are only ever added.
constexpr void (*migrations[])(Database&) = {CreateAccounts, AddMetaGame,           KeepRepliesAsFrames,
                                             CountScores,    FindTokensByAccount,   KeepRepliesByDevice,
                                             SumScoreCounts, RankCollectorsByLevel, KeepSeasons};

}  // namespace

void Migrate(Database& database) {
  Database::Transaction transaction(database);
  size_t version = size_t(database.Run("PRAGMA user_version").Integer(0));
  if (version > std::size(migrations))
    throw std::runtime_error(
        Format("The database has version {0}, which this server is too old for", version));
  if (version == std::size(migrations)) return;
  for (; version < std::size(migrations); version++) migrations[version](database);
  database.Execute(Format("PRAGMA user_version = {0}", version).c_str());
  transaction.Commit();
}

}  // namespace zr
