#pragma once

#include <array>
#include <memory>
#include <optional>
#include <string_view>
#include <vector>

#include "platform/content/fields.h"
#include "schema/enumerations/common.h"

namespace zr {

namespace schema {
struct BotMatchingInfo;
struct LeagueRankBotMatching;
}  // namespace schema

// Which cars the bots of a race drive, and at which levels. They are matched either by the player or by the race: first
// the cars that the race names, then random ones of a tier and a range of levels. Part of every race definition; the bots are
// drawn anew whenever a race creates its opponents.
//
// The player counts by his league trophies, but in a game event by the car that he drives: an event may keep out the car that
// has won him the trophies. A league race then gives better cars to bots that have much worse ones than he, and worse cars
// to those that have much better ones.
class OpponentCarMatchingSettings {
 public:
  struct OpponentBotSettings {
    schema::CarModel model = schema::CarModel::None;  // None: any
    int level = 1;
    schema::CarTier tier = schema::CarTier::None;  // None: any; counts only without a model
    static void Describe(FieldTable& table);
  };

  struct BotSpawnData {
    schema::CarBaseId baseId;
    int level;
  };

  // Reads the configuration's table of tiers and levels by league trophies.
  struct GradeManager {
    struct Grade {
      schema::CarTier tier = schema::CarTier::Tier1;
      int level = 1;
    };
    struct Bracket {
      std::shared_ptr<schema::LeagueRankBotMatching> settings;
      float lerpFactor;  // 0..1: where the trophies lie in it
    };
    struct MatchingOption {
      schema::CarTier tier;
      int minLevel, maxLevel;
    };
    static Grade GetSettings(int rank);  // of a random option of the bracket
    static std::optional<Bracket> GetMatchingSettings(int rank);
    static std::vector<MatchingOption> GetOpponentOptions(const schema::LeagueRankBotMatching& settings);
  };

  static constexpr schema::CarBaseId errorBaseId = schema::CarBaseId::Slugward_V04;  // when no car fits

  // --- settings ---
  bool matchByPlayer = true;
  int carLevelDeviation = 2, carLevelOffset = 0;     // without effect
  schema::CarTier raceTier = schema::CarTier::None;  // None: any
  int minLevel = 1, maxLevel = 1;                    // both included
  std::vector<OpponentBotSettings> predefinedOpponents;

  // The first entry for the event; the defaults when there is none.
  static OpponentCarMatchingSettings Convert(
      std::string_view eventId, const std::vector<std::shared_ptr<schema::BotMatchingInfo>>& matchingInfo);

  // --- drawing bots; an index beyond the drawn ones throws ---
  void Single_CreateBots(int count);
  void Single_CreateTeamBots(int team1Count, int team2Count);
  BotSpawnData Single_GetBot(int botIndex) const;
  // Team -1: the first of team 1.
  std::optional<BotSpawnData> Single_GetTeamBot(int team, int botIndex) const;

  // --- the humans of a team race ---
  struct TeamPlayersData {
    int playersCount = 0, leagueCupsPlayers = 0;
  };
  void Network_Setup(int teamCount);
  void Network_RegisterHumanPlayer(int team, int leagueCups);
  void Network_CreateBots(int count,
                          int leagueCups);  // for Single_GetBot, by the humans' trophies if matchByPlayer
  // Those outside of these ranks get cars that come nearer: of the tier or of their own, whichever is higher, or of a lower
  // one if none of its cars starts so low.
  void Network_KeepBotsWithin(int lowestRank, int highestRank, schema::CarTier tier);
  BotSpawnData Network_GetTeamBot(int team, int botIndex);  // drawn by the race when first asked for

  static void Describe(FieldTable& table);

 private:
  std::vector<BotSpawnData> CreateForRace(int count) const;

  std::vector<BotSpawnData> _spawnData;  // team 1 first
  int _team1Count = 0;
  std::vector<TeamPlayersData> _teamPlayersData;  // by team - 1
  std::array<std::vector<BotSpawnData>, 2> _teamNetworkSpawnData;
};

}  // namespace zr
