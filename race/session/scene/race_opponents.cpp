/*
 * Fills and keeps _opponents, the list of everyone but the local player. CreateOpponents() takes
 * one of three ways: the server seats its line-up, an offline multiplayer race makes one up, and
 * other races draw bots. Each way puts the participant on a spawn point first and then enters it
 * through AddOpponent(), which also tells the scores. The local player is reached through
 * PlayerContext, so lookups that include him ask there as well.
 */
#include <ranges>

#include "foundation/containers/lists.h"
#include "foundation/settings/gameplay_settings.h"
#include "race/car/controller/car_controller.h"
#include "race/net/u_network.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/participants/player_context.h"
#include "race/session/participants/team_competition_manager.h"
#include "race/session/scene/race.h"
#include "race/session/scoring/race_score_manager.h"
#include "race/session/spawning/car_spawn_manager.h"
#include "race/traffic/ambient/statist_car_spawner.h"
#include "race/upward/network/race_network.h"
#include "race/upward/race_hud.h"
#include "server/profile/owned_car.h"
#include "server/profile/profile.h"
#include "services/analytics/event_upload_sdk.h"

// Who races against the local player.

namespace zr {
namespace {

CarSpawnPoint& NextOpponentPoint() {
  return CarSpawnManager::SelectSpawnPoint(CarSpawnPoint::Type::SpawnOpponentAtOnTime);
}

}  // namespace

// --- creating them ---

void Race::CreateOpponents() {
  // A pure client creates no one itself, and neither does a race in pre-warm.
  if (UNetwork::IsPureClient() || Upward<RaceNetwork>::Get().IsPreWarm()) return;
  // Bots of an earlier race go first, or they would stay beside the new ones. Humans remain in the
  // list, and AddOnce() in AddOpponent() keeps them from entering it twice.
  DestroyOpponentsCars();
  if (UNetwork::IsServer())
    CreateServerMultiplayerRaceOpponents();
  else if (RaceEndController::IsMultiplayer())
    CreateMultiplayerRaceOpponents();
  else
    CreateRaceOpponents();
  if (const Ref<StatistCarSpawner> traffic = StatistCarSpawner::Instance())
    traffic->OnOpponentsLimitChanged();
  if (UNetwork::IsServer()) Upward<RaceNetwork>::Get().SendDelayAuth();
}

void Race::CreateServerMultiplayerRaceOpponents() {
  // This is a copy, so the sorting below leaves the manager's own line-up in its order.
  TeamCompetitionManager::Team players = TeamCompetitionManager::Instance()->Players();
  // Seats go out team by team, and within a team in line-up order. Players A, B, C and D of teams
  // 1, 0, 1 and 0 are seated as B, D, A, C, and B gets the base point.
  std::ranges::stable_sort(players, {}, [](const auto& player) { return player->participant->team; });
  for (const auto& player : players) {
    CarSpawnPoint& point = player == players.front()
                               ? CarSpawnManager::SelectSpawnPoint(CarSpawnPoint::Type::Base)
                               : NextOpponentPoint();
    CarSpawnManager::InitOpponent(*player->participant, player->car->data, point, false, RaceType::Main);
    AddOpponent(player->participant);
  }
}

void Race::CreateMultiplayerRaceOpponents() {
  TeamCompetitionManager& lineUp = *TeamCompetitionManager::Instance();
  lineUp.CreateOffline(RaceEndController::IsTeamRace());
  // The one extra entry is for the local player, who is in the line-up but skipped below. A limit
  // of 7 takes 8 entries and leaves 7 opponents if he is among them. A negative limit counts as 0,
  // because take() must not get a negative number.
  for (const auto& player : lineUp.Players() | std::views::take(std::max(_opponentsLimit, 0) + 1)) {
    if (PlayerContext::IsPlayer(*player->participant)) continue;
    CarSpawnManager::InitOpponent(*player->participant, player->car->data, NextOpponentPoint(), false,
                                  RaceType::Main);
    AddOpponent(player->participant);
  }
}

// No more bots than the grid has places for: a further one would start inside the player's car.
void Race::CreateRaceOpponents() {
  const auto places =
      std::ranges::count(CarSpawnPoint::Instances(), CarSpawnPoint::Type::SpawnOpponentAtOnTime,
                         [](const Ref<CarSpawnPoint>& point) { return point->spawnType; });
  // With 7 places and a limit of 9 there are 7 bots; with a limit of 3 there are 3. At 0 the
  // method ends before it touches the race definition.
  const int count = std::min(static_cast<int>(places), _opponentsLimit);
  if (count <= 0) return;
  OpponentCarMatchingSettings& bots = RaceEndController::TargetRaceEvent()->opponentBotSettings;
  // All bots are drawn at once for this count, and the loop then fetches them by index from 0 to
  // count - 1.
  bots.Single_CreateBots(count);
  for (int i = 0; i < count; ++i) {
    const auto [baseId, level] = bots.Single_GetBot(i);
    AddOpponent(
        CreateOpponent(CarSpawnManager::NewProfileCar(baseId, level)->data, NextOpponentPoint(), level));
  }
}

ParticipantPtr Race::CreateParticipant(bool isBot, std::string name, int team, bool isNotPlayable,
                                       std::string iconId, int level) {
  // The id is new for each human made here. isNotPlayable matters only for bots, and such a
  // participant takes none of the name, team, icon and level passed in.
  if (!isBot)
    return std::make_shared<PlayerParticipant>(NewGuid(), std::move(name), team, -1, std::move(iconId),
                                               level);
  if (isNotPlayable) return std::make_shared<NotPlayableParticipant>();
  return std::make_shared<BotParticipant>(level, std::move(name), team, std::move(iconId));
}

// The bot gets no name and team -1. It is placed but not entered in the list; that is left to the
// caller, as CreateRaceOpponents() does with AddOpponent().
ParticipantPtr Race::CreateOpponent(const CarInfo::DataPtr& car, CarSpawnPoint& point, int level) {
  ParticipantPtr bot = CreateParticipant(true, {}, -1, false, Upward<RaceHud>::Get().RandomHelmet(), level);
  CarSpawnManager::InitOpponent(*bot, car, point, false, RaceType::Main);
  return bot;
}

ParticipantPtr Race::CreateMultiplayerNotPlayableOpponent(const CarInfo::DataPtr& car, CarSpawnPoint& point,
                                                          RaceType type) const {
  ParticipantPtr participant = CreateParticipant(true, Name(), -1, true, {}, 1);
  CarSpawnManager::InitOpponent(*participant, car, point, false, type);
  return participant;
}

float Race::GetCreateOpponentRandomDelay() {
  const Vec2 range = GameplaySettings::Race().delaySpawnOpponent;
  return Random::Shared().Range(range.x, range.y);
}

int Race::CalculateBotLevel() {
  return CalculateBotLevel(Profile::GetCashByType(schema::TCashType::LeagueTrophies),
                           Random::Shared().Value());
}

int Race::CalculateBotLevel(int trophies, float random) {
  constexpr float trophiesPerLevel = 60;
  constexpr int highestLevel = 69;
  const float spread = (10 * random * random - 3) * 2;  // from -6 to 14 levels, mostly low
  // 600 trophies give 11 before the spread. A random value of 0 makes that 5, 0.5 makes it 10 and
  // 1 makes it 25. The clamp is needed at both ends: no trophies and a random value of 0 would
  // give -5, which becomes 0, and 6000 trophies start from 101, which becomes 69.
  return std::clamp(ToInt(static_cast<float>(trophies) / trophiesPerLevel + 1 + spread), 0, highestLevel);
}

// --- the list ---

void Race::DestroyOpponentsCars() {
  // The list is emptied before the loop, which walks the old contents, so whatever Destroy() sets
  // off can change _opponents without upsetting it. Humans go back to the front one at a time, so
  // A and B end up as B and A.
  for (const ParticipantPtr& opponent : std::exchange(_opponents, {})) {
    if (opponent->isBot)
      opponent->Destroy();
    else
      _opponents.insert(_opponents.begin(), opponent);
  }
}

void Race::AddOpponent(const ParticipantPtr& opponent) {
  AddOnce(_opponents, opponent);
  if (const Ref<RaceScoreManager> scores = RaceScoreManager::Instance())
    scores->AddOpponentStandings(*opponent);
}

bool Race::RemoveOpponent(const Participant& opponent) {
  // The standings go first, while the list still holds the participant: erasing may release the
  // last pointer to it, and the reference would then be dead. The match is by address, not by id.
  if (const Ref<RaceScoreManager> scores = RaceScoreManager::Instance())
    scores->RemoveOpponentStandings(opponent);
  return std::erase_if(_opponents, [&](const ParticipantPtr& other) { return other.get() == &opponent; }) > 0;
}

Ref<Participant> Race::GetOpponentById(std::string_view id) const {
  const auto found = std::ranges::find(_opponents, id, &Participant::id);
  return found == _opponents.end() ? nullptr : found->get();
}

Ref<Participant> Race::GetOpponentByIndex(int index) const { return At(_opponents, index).get(); }

// The player's own id is checked first, as he isn't in the list. An id that belongs to no one
// gives null.
Ref<Participant> Race::GetParticipantById(std::string_view id) const {
  return id == PlayerContext::PlayerId() ? PlayerContext::Player() : GetOpponentById(id);
}

bool Race::IsHumanNear(const Vec3& position, float metres, Ref<Participant> except) {
  const auto isNear = [&](const ParticipantPtr& racer) {
    if (!racer->IsHuman() || racer.get() == except.Get()) return false;
    // With a car, only its distance counts, even after the race has ended for its driver. The
    // limit itself is outside: at 50 metres, a car exactly 50 away isn't near.
    if (const Ref<CarController> car = racer->currentCarController)
      return Distance(car->Object().Position(), position) < metres;
    // Without a car, the last known position stands in, but only while he is still racing and has
    // one.
    return !racer->isRaceEnded && racer->LastWorldPosition() &&
           Distance(*racer->LastWorldPosition(), position) < metres;
  };
  // The local player is tested even when there is no Race; the opponents need one.
  return isNear(PlayerContext::SharedPlayer()) ||
         (Instance() && std::ranges::any_of(Instance()->_opponents, isNear));
}

}  // namespace zr
