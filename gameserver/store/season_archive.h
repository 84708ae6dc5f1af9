#pragma once

#include <string>

#include "gameserver/store/database.h"
#include "schema/types/game_server.h"

namespace zr {

namespace schema {
struct Prefabs;
}

// What each season pays. A season leaves the configuration when it ends, but players come back months later for what
// they left of it.
class SeasonArchive {
 public:
  explicit SeasonArchive(Database& database) : _database(database) {}

  // Keeps the seasons of a configuration, in place of what was known of them. Tasks that it has dropped since stay, because
  // players may have finished them.
  void Keep(const schema::Prefabs& prefabs);
  schema::SeasonRewards RewardsOf(const std::string& seasonId);  // empty for an unknown season
  // Whether this database has players from before its server had an archive.
  bool LacksPast();

 private:
  Database& _database;
};

}  // namespace zr
