#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "foundation/startup/singletons.h"
#include "race/car/rating/collection_bonuses.h"
#include "race/session/participants/opponent_car_matching_settings.h"
#include "race/session/participants/participant.h"

namespace zr {

// The line-up of a multiplayer race, solo or in two teams: one row for each racer. Offline it is the player and bots that
// look like players; on a client it is what the race server sends. It lasts across scenes until ClearTeams, and gives the
// rows of the result screens.
class TeamCompetitionManager : public SingletonDontdestroy<TeamCompetitionManager> {
 public:
  struct TeamPlayer {
    std::string name;
    schema::CarBaseId carBaseId = schema::CarBaseId::None;
    int teamId = -1;
    ParticipantPtr participant;
    std::shared_ptr<OwnedCar> car;  // none on the matching screen
    int rank = 0, cups = 0;
    std::string remoteId;  // on the game server; may be empty
    int serverId = 0;      // on the race server; negative for rows made here
    std::optional<CollectionBonuses> bonuses;
    int bonusesRankGain = 0;
  };
  using TeamPlayerPtr = std::shared_ptr<TeamPlayer>;
  using Team = std::vector<TeamPlayerPtr>;

  // One row of a result list. What `place`, `pts` and `isMvp` mean depends on the race's goal.
  struct RewardItemData {
    int place = 0;
    std::string name;
    int pts = 0, takedown = 0;
    std::string time;
    bool isPlayer = false;
    int cups = 0, rank = 0;
    bool isRaceEnded = false, isMvp = false;
    std::string iconId;
    schema::CarBaseId car = schema::CarBaseId::None;
    std::string id;  // of the participant
  };

  static constexpr int defaultPlayerTeam = 1;   // of the local player in team races
  static constexpr int defaultTeamSingle = -1;  // of everybody in solo races

  // --- settings ---
  int teamSize = 4;
  int playersCount = 8;  // of a solo race

  // --- making the line-up ---
  void CreateOffline(bool teamMode);          // an existing one only gets the player's current car
  void CreateFakeMultiplayer(bool teamMode);  // only bots, whose rows the connecting players take over
  void FillWithBots(bool teamMode);           // the places that the humans of a race server have left
  void AddTeamPlayer(ParticipantPtr participant, std::shared_ptr<OwnedCar> car, std::string remoteId,
                     int cups, std::optional<CollectionBonuses> bonuses, int bonusesRankGain);
  void AddClientTeamPlayer(int serverId, ParticipantPtr participant, std::shared_ptr<OwnedCar> car, int cups,
                           int bonusesRankGain);
  void AddPlayerForMatchingScreen(std::string name, schema::CarBaseId carBaseId, int cups,
                                  ParticipantPtr participant, int rank, int bonusesRankGain);
  void AddPlayer(TeamPlayer player);
  void UpdateOurCar();
  void ClearTeams();

  // --- reading it; a row that isn't found is null ---
  const Team& Players() const { return _players; }  // in the order in which they were added
  const Team& GetTeam(int teamId) const;
  TeamPlayerPtr GetTeamPlayerById(std::string_view participantId) const;
  TeamPlayerPtr GetTeamPlayerByRemoteId(std::string_view remoteId) const;
  // From 1; makes a fake line-up when there is none.
  TeamPlayerPtr GetTeamPlayerByConnectionId(int connectionId);
  int GetServerIdForPlayer(const Participant& participant);  // a new one when it has no row
  static int GetBonusesRankGain(schema::CarModel model);

  // Best first. With `onlyRaceEnded` the racers that still drive are left out.
  std::vector<RewardItemData> PopulateListForCurrentRace(const Team& allPlayers,
                                                         bool onlyRaceEnded = false) const;

  static void Describe(FieldTable& table);

 private:
  void AddOurPlayerToTeam(int team);
  void FillBots(int team, int count, int cups);
  void AddBot(const OpponentCarMatchingSettings::BotSpawnData& bot, int team, int cups);

  Team _players;
  std::map<int, Team> _teams;
  int _serverIds = -100;  // the next one; counts down
};

}  // namespace zr
