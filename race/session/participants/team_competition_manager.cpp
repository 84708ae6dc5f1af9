/*
 * Builds the line-up of a race and answers questions about it. Bots are first drawn into the
 * settings of the selected race, then kept near the humans' cars where that applies, and then
 * turned into rows by AddBot. All ways of adding a racer end in AddPlayer, which files the row
 * both in the overall list and under its team. The order matters, because the matching reads the
 * list while it holds just the humans.
 */
#include "race/session/participants/team_competition_manager.h"

#include "foundation/containers/lists.h"
#include "platform/core/log.h"
#include "race/car/rating/rating_influence.h"
#include "race/net/u_network.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/participants/bot_names.h"
#include "race/session/participants/player_context.h"
#include "race/session/scene/race.h"
#include "race/session/spawning/car_spawn_manager.h"
#include "race/upward/modes/collection_bonus_source.h"
#include "race/upward/modes/league_races.h"
#include "schema/types/friends.h"
#include "schema/types/prefabs.h"
#include "server/cars/rating_manager.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/profile/fleet.h"
#include "server/profile/owned_car.h"
#include "server/profile/profile.h"

namespace zr {
namespace {

using TeamPlayer = TeamCompetitionManager::TeamPlayer;

// Returns the race's own settings, not a copy: the drawn bots are kept in them, so the selected
// race must not change between drawing and filling.
OpponentCarMatchingSettings& BotSettings() {
  const RaceEventPtr& race = RaceEndController::TargetRaceEvent();
  if (!race) throw std::logic_error("A line-up needs a selected race");
  return race->opponentBotSettings;
}

Profile::CarPtr OurCar() { return Profile::Instance()->Fleets().CurrentFleet().CurrentCar(); }

// The team is read from the participant, so it has to be chosen before. Without a car the row gets
// no car id and a rank of 0.
TeamPlayer RowOf(ParticipantPtr participant, Profile::CarPtr car, int cups, int serverId,
                 int bonusesRankGain) {
  return {.name = participant->name,
          .carBaseId = car ? car->BaseId() : schema::CarBaseId::None,
          .teamId = participant->team,
          .participant = participant,
          .car = car,
          .rank = car ? RatingManager::GetRating(*car) : 0,
          .cups = cups,
          .serverId = serverId,
          .bonusesRankGain = bonusesRankGain};
}

TeamCompetitionManager::TeamPlayerPtr FindRow(const TeamCompetitionManager::Team& rows, auto matches) {
  const auto found = std::ranges::find_if(rows, [&](const auto& row) { return matches(*row); });
  return found == rows.end() ? nullptr : *found;
}

// A player's best car is soon far better than those that go with his trophies, and against these he would win without
// touching a key. So no bot drives a much worse one; with several humans, the weakest car counts. Nitro is worth more in a
// faster car, so the slowest ones have an advantage in rank, and the fastest ones a small disadvantage.
// Whoever mostly races in the leagues has more trophies than go with his car, and would win no more. So no bot drives a much
// better one than goes with the best human's.
void KeepBotsNear(OpponentCarMatchingSettings& bots, const TeamCompetitionManager::Team& humans) {
  // Humans with ranks of 600 and 800 give a lowest rank of 1.15 * 600 - 85 = 605 and a highest of
  // 1.15 * 800 - 85 + 40 = 875. Below about 567 the suited rank is lower than the human's own: 400
  // gives 375.
  constexpr float growth = 1.15f, advantage = 85;
  constexpr int range = 40;
  const auto rankOf = [](const auto& human) { return human->rank + human->bonusesRankGain; };
  // minmax needs at least one row.
  if (humans.empty()) return;
  const auto [weakest, best] = std::ranges::minmax(humans, {}, rankOf);
  const auto suited = [&](const auto& human) { return ToInt(growth * float(rankOf(human)) - advantage); };
  if (weakest->car)
    bots.Network_KeepBotsWithin(suited(weakest), suited(best) + range, weakest->car->data->tier);
}

}  // namespace

template struct Registered<TeamCompetitionManager>;

// --- making the line-up ---

void TeamCompetitionManager::CreateOffline(bool teamMode) {
  if (UNetwork::IsConnected()) return;
  // A line-up that exists keeps its bots; just the player's car is taken anew.
  if (!_players.empty()) return UpdateOurCar();

  // The line-up is made before the race scene loads, where the influence of the race before this one would still hold.
  RatingInfluence::Calculate();
  OpponentCarMatchingSettings& bots = BotSettings();
  const int cups = Profile::GetCashByType(schema::TCashType::LeagueTrophies);
  // The player's row must be there before KeepBotsNear reads its rank, and the bots' rows must
  // come after that, or they would count as humans. This also puts him first in the list, where
  // UpdateOurCar looks for him.
  AddOurPlayerToTeam(teamMode ? defaultPlayerTeam : defaultTeamSingle);
  if (teamMode) {
    bots.Network_Setup(2);
    bots.Network_RegisterHumanPlayer(defaultPlayerTeam, cups);
    // The player takes one place of his team: with a teamSize of 3 this draws 2 bots for team 1
    // and 3 for team 2.
    bots.Single_CreateTeamBots(teamSize - 1, teamSize);
  } else {
    bots.Single_CreateBots(playersCount - 1);
  }
  // Only the leagues match their bots by trophies.
  if (RaceEndController::CurrentMode() == schema::TRaceMode::League) KeepBotsNear(bots, _players);
  if (!teamMode) return FillBots(defaultTeamSingle, playersCount - 1, cups);
  FillBots(1, teamSize - 1, cups);
  FillBots(2, teamSize, cups);
}

// Fills the whole line-up with bots and keeps no place for a human. The bots are drawn anew even
// if there are rows already, but those rows stay.
void TeamCompetitionManager::CreateFakeMultiplayer(bool teamMode) {
  if (teamMode)
    BotSettings().Single_CreateTeamBots(teamSize, teamSize);
  else
    BotSettings().Single_CreateBots(playersCount);
  if (!_players.empty()) return;
  if (!teamMode) return FillBots(defaultTeamSingle, playersCount, 0);
  FillBots(1, teamSize, 0);
  FillBots(2, teamSize, 0);
}

// Slower bots beside a human leave his team's result to him.
static CollectionBonuses BonusesBesideHumans() {
  CollectionBonuses bonuses;
  bonuses.Reset();
  const bool areGatesCounted = RaceEndController::GetRaceType() != schema::TRaceGoalType::RaceCup_MP;
  bonuses.topSpeed = RemotePrefabsManager::GetCustomSettingFloat(
      areGatesCounted ? "LeagueGateTeammateTopSpeed" : "LeagueTeammateTopSpeed");
  return bonuses;
}

// The bots are matched to the mean of the humans' trophies, as they are to the player's in an offline race.
void TeamCompetitionManager::FillWithBots(bool teamMode) {
  OpponentCarMatchingSettings& bots = BotSettings();
  const int humans = static_cast<int>(_players.size());
  int cups = 0;
  bots.Network_Setup(teamMode ? 2 : 1);
  for (const TeamPlayerPtr& human : _players) {
    bots.Network_RegisterHumanPlayer(human->teamId, human->cups);
    // Each share is rounded down, so the result can lie a little below the mean: three humans with
    // 100 cups give 3 * 33 = 99. Without humans the loop doesn't run, so nothing is divided by 0.
    cups += human->cups / humans;
  }
  bots.Network_CreateBots((teamMode ? 2 * teamSize : playersCount) - humans, cups);
  KeepBotsNear(bots, _players);
  // Between two teams with humans it would favour the one that has more of them.
  const bool onlyOneHasHumans = teamMode && GetTeam(1).empty() != GetTeam(2).empty();
  // One index runs through both teams, since the bots were drawn into one list. With a teamSize of
  // 3, two humans in team 1 and none in team 2, team 1 gets bot 0 and team 2 gets bots 1 to 3.
  int drawn = 0;
  for (const int team : teamMode ? std::vector{1, 2} : std::vector{defaultTeamSingle}) {
    // Noted before the loop, because after the first bot the team isn't empty any more.
    const bool hasHumans = !GetTeam(team).empty();
    while (std::ssize(GetTeam(team)) < (teamMode ? teamSize : playersCount)) {
      AddBot(bots.Single_GetBot(drawn++), team, cups);
      if (onlyOneHasHumans && hasHumans) _players.back()->bonuses = BonusesBesideHumans();
    }
  }
}

void TeamCompetitionManager::AddOurPlayerToTeam(int team) {
  PlayerContext::Player().SelectTeam(team);
  const Profile::CarPtr car = OurCar();
  AddTeamPlayer(PlayerContext::SharedPlayer(), car, {}, Upward<LeagueRaces>::Get().LeagueRaceStartTrophies(),
                {}, car ? GetBonusesRankGain(car->ModelId()) : 0);
}

// Bots are taken by index from 0 for each team, so at least count of them must have been drawn for
// it. The optional of Single_GetTeamBot is read without a check.
void TeamCompetitionManager::FillBots(int team, int count, int cups) {
  OpponentCarMatchingSettings& bots = BotSettings();
  for (int i = 0; i < count; ++i) {
    if (team == defaultTeamSingle)
      AddBot(bots.Single_GetBot(i), team, cups);
    else
      AddBot(UNetwork::IsConnected() ? bots.Network_GetTeamBot(team, i) : *bots.Single_GetTeamBot(team, i),
             team, cups);
  }
}

// It looks like a human racer with about as many cups as the player.
void TeamCompetitionManager::AddBot(const OpponentCarMatchingSettings::BotSpawnData& bot, int team,
                                    int cups) {
  constexpr int cupsSpread = 50;
  const auto icon = AtRandom(*RemotePrefabsManager::Prefabs().icons);
  const ParticipantPtr participant = Race::CreateParticipant(false, BotNames::GetGeneratedName(), team, false,
                                                             icon ? *icon->id : "", bot.level);
  // From here on IsHuman is false and IsDrivenByAI true, whatever the row shows.
  participant->isBot = true;
  // The absolute value keeps the cups from going negative: 20 with an offset of -50 gives 30.
  AddTeamPlayer(participant, CarSpawnManager::NewProfileCar(bot.baseId, bot.level), {},
                std::abs(cups + Random::Shared().Range(-cupsSpread, cupsSpread)), {}, 0);
}

void TeamCompetitionManager::AddTeamPlayer(ParticipantPtr participant, std::shared_ptr<OwnedCar> car,
                                           std::string remoteId, int cups,
                                           std::optional<CollectionBonuses> bonuses, int bonusesRankGain) {
  // The counter falls with each row: if it stands at -5, this row gets -5 and the next one -6.
  TeamPlayer row = RowOf(std::move(participant), std::move(car), cups, _serverIds--, bonusesRankGain);
  row.remoteId = std::move(remoteId);
  row.bonuses = bonuses;
  AddPlayer(std::move(row));
}

void TeamCompetitionManager::AddClientTeamPlayer(int serverId, ParticipantPtr participant,
                                                 std::shared_ptr<OwnedCar> car, int cups,
                                                 int bonusesRankGain) {
  // Here the server id comes from the caller, so the counter isn't touched. On the server the call
  // does nothing.
  if (!UNetwork::IsServer())
    AddPlayer(RowOf(std::move(participant), std::move(car), cups, serverId, bonusesRankGain));
}

void TeamCompetitionManager::AddPlayerForMatchingScreen(std::string name, schema::CarBaseId carBaseId,
                                                        int cups, ParticipantPtr participant, int rank,
                                                        int bonusesRankGain) {
  AddPlayer({.name = std::move(name),
             .carBaseId = carBaseId,
             .teamId = RaceEndController::IsTeamRace() ? defaultPlayerTeam : defaultTeamSingle,
             .participant = std::move(participant),
             .rank = rank,
             .cups = cups,
             .bonusesRankGain = bonusesRankGain});
}

// A wrong team is logged, but the row is still added under that number. The team is read first
// because the row is moved from below.
void TeamCompetitionManager::AddPlayer(TeamPlayer player) {
  const int team = player.teamId;
  if (!RaceEndController::IsTeamRace()) {
    if (team != defaultTeamSingle) LogError("wrong solo team id!");
  } else if (team != 1 && team != 2) {
    LogError("wrong team id!");
  }
  // Both lists hold the same row, so a change such as the bonuses set by FillWithBots shows in
  // both.
  _teams[team].push_back(_players.emplace_back(std::make_shared<TeamPlayer>(std::move(player))));
}

void TeamCompetitionManager::UpdateOurCar() {
  if (!_players.empty()) _players.front()->car = OurCar();
}

void TeamCompetitionManager::ClearTeams() {
  _players.clear();
  _teams.clear();
}

// --- reading it ---

const TeamCompetitionManager::Team& TeamCompetitionManager::GetTeam(int teamId) const {
  // An unknown team gives a shared empty list, and find, unlike the index operator, adds no entry
  // to the map.
  static const Team emptyTeam;
  const auto found = _teams.find(teamId);
  return found == _teams.end() ? emptyTeam : found->second;
}

TeamCompetitionManager::TeamPlayerPtr TeamCompetitionManager::GetTeamPlayerById(
    std::string_view participantId) const {
  return FindRow(_players, [&](const TeamPlayer& row) {
    return row.participant && row.participant->id == participantId;
  });
}

TeamCompetitionManager::TeamPlayerPtr TeamCompetitionManager::GetTeamPlayerByRemoteId(
    std::string_view remoteId) const {
  return FindRow(_players, [&](const TeamPlayer& row) { return row.remoteId == remoteId; });
}

TeamCompetitionManager::TeamPlayerPtr TeamCompetitionManager::GetTeamPlayerByConnectionId(int connectionId) {
  if (_players.empty()) CreateFakeMultiplayer(RaceEndController::IsTeamRace());
  // Connections count from 1 and rows from 0, so connection 1 gets row 0. A number beyond the
  // line-up is logged and gives null.
  const TeamPlayerPtr row = At(_players, connectionId - 1);
  if (!row)
    LogError("The line-up of {0} racers has no place for connection {1}", _players.size(), connectionId);
  return row;
}

int TeamCompetitionManager::GetServerIdForPlayer(const Participant& participant) {
  const TeamPlayerPtr row =
      FindRow(_players, [&](const TeamPlayer& row) { return row.participant.get() == &participant; });
  // A participant without a row gets a fresh id on each call, so the caller has to keep it.
  return row ? row->serverId : _serverIds--;
}

int TeamCompetitionManager::GetBonusesRankGain(schema::CarModel model) {
  return Upward<CollectionBonusSource>::Get().GetOverallBonusCarRankGain(model);
}

void TeamCompetitionManager::Describe(FieldTable& table) {
  table.Field("teamSize", &TeamCompetitionManager::teamSize)
      .Field("playersCount", &TeamCompetitionManager::playersCount);
}

}  // namespace zr
