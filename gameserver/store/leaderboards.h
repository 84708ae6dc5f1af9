#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "gameserver/store/database.h"

namespace zr {

// Rankings of all players, read without loading their profiles.
class Leaderboards {
 public:
  explicit Leaderboards(Database& database) : _database(database) {}

  struct Standing {
    std::string account;
    std::string name;  // the generated one
    int64_t trophies;
    int32_t collectorLevel, collectorPoints;
  };
  // The best ones first. A client takes each row's place from its index, so nobody is added below the `count` best.
  std::vector<Standing> OfLeague(const std::string& league, int count);
  // By their level first: a player may have the points for the next one without having claimed it.
  std::vector<Standing> OfCollectors(int count);
  std::vector<Standing> OfCollectorFriends(const std::string& account);  // with the account itself

  struct Place {
    int64_t place = 0;  // from 1; 0 for a player without a score
    int64_t players = 0;
    int64_t Percent() const { return players ? (place * 100 + players - 1) / players : 0; }  // rounded up
  };
  Place PlaceInLeague(const std::string& league, int64_t trophies);

  // The boards of weekly challenges and championships, each under a name of its own. Higher scores are better.
  void SetScore(const std::string& board, const std::string& account, int64_t score);
  std::optional<int64_t> Score(const std::string& board, const std::string& account);
  Place PlaceOn(const std::string& board, const std::string& account);

 private:
  Place PlaceOfScore(const std::string& board, int64_t score);

  Database& _database;
};

}  // namespace zr
