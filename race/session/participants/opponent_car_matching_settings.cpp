/*
 * Decides which cars the bots drive and at what level. The create methods fill one shared list,
 * either from these settings, from league trophies or by the rating of the player's own car, and
 * the Single getters only index into it, so creation has to come first. Network_GetTeamBot works
 * apart from that list: it draws a team's bots at the first request and keeps them until a setup
 * clears them. Within a draw, a car that no earlier bot has is preferred.
 */
#include "race/session/participants/opponent_car_matching_settings.h"

#include <ranges>

#include "foundation/containers/lists.h"
#include "platform/core/log.h"
#include "race/car/rating/rating_influence.h"
#include "race/net/u_network.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/scene/race_starter.h"
#include "race/upward/modes/game_event_races.h"
#include "schema/types/matchmaking.h"
#include "schema/types/prefabs.h"
#include "server/cars/car_limitations.h"
#include "server/cars/car_utils.h"
#include "server/cars/rating_manager.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/profile/profile.h"

namespace zr {
namespace {

using Matching = OpponentCarMatchingSettings;
using Candidates = std::vector<CarUtils::CarPtr>;

Candidates OfTier(const Candidates& cars, schema::CarTier tier) {
  // None stands for any tier and leaves the list whole.
  return tier == schema::CarTier::None ? cars : CarUtils::Select(cars, &CarInfo::Data::tier, tier);
}

// The cars that random bots may drive: in a game event only those that the event admits.
Candidates AdmittedCars() {
  Candidates cars = CarUtils::GetAllAvailablePlayableDefaultCars();
  if (RaceEndController::CurrentMode() != schema::TRaceMode::Event) return cars;
  const auto event = Upward<GameEventRaces>::Get().CurrentEventPrefab();
  if (!event) {
    LogError("Current event missing, cant apply limitations");
    // An empty list is passed on, and PickBaseId answers it with the fallback id.
    return {};
  }
  const auto limitations =
      InternalCarLimitation::CreateLimitationsFromEventPrefab(*event, RemotePrefabsManager::Prefabs());
  std::erase_if(cars, [&](const CarUtils::CarPtr& car) { return !IsCarAllowed(limitations, *car); });
  return cars;
}

// From a random candidate on, the first that no bot drives yet; that random one when all are taken.
schema::CarBaseId PickBaseId(const Candidates& candidates,
                             const std::vector<Matching::BotSpawnData>& existing) {
  if (candidates.empty()) {
    LogError("Cant get base id for bot spawn");
    LogError("Bot spawn failsafe activated");
    return Matching::errorBaseId;
  }
  // Range leaves out its upper end, so this is a valid index. With 5 candidates and a start of 3,
  // the order tried is 3, 4, 0, 1, 2.
  const size_t start = Random::Shared().Range(0, static_cast<int>(candidates.size()));
  for (size_t i = 0; i < candidates.size(); ++i) {
    const schema::CarBaseId id = candidates[(start + i) % candidates.size()]->BaseId();
    if (!FindEntry(existing, &Matching::BotSpawnData::baseId, id)) return id;
  }
  return candidates[start]->BaseId();
}

void AddSpawnData(const Candidates& candidates, std::vector<Matching::BotSpawnData>& existing, int minLevel,
                  int maxLevel) {
  const schema::CarBaseId id = PickBaseId(candidates, existing);
  // The added 1 makes the highest level reachable: 4 and 6 give 4, 5 or 6.
  int level = Random::Shared().Range(minLevel, maxLevel + 1);
  // If no car can be made from the id, the drawn level stays as it is.
  if (const CarUtils::CarPtr car = OwnedCar::CreateClientCar(id, level, 0)) {
    car->SetLevel(level);  // holds it within the levels of its model and tier
    level = car->Level();
  }
  existing.push_back({id, level});
}

std::vector<Matching::BotSpawnData> CreateForPlayer(int count, int leagueCups) {
  std::vector<Matching::BotSpawnData> bots;
  const Candidates cars = AdmittedCars();
  for (int i = 0; i < count; ++i) {
    // Asked anew for each bot, because the tier is drawn at random among those of the bracket; one
    // field can therefore mix tiers.
    const auto grade = Matching::GradeManager::GetSettings(leagueCups);
    // An event may admit no car of the tier that the trophies call for.
    const Candidates matching = OfTier(cars, grade.tier);
    AddSpawnData(matching.empty() ? cars : matching, bots, grade.level, grade.level);
  }
  return bots;
}

// At the level at which its rank comes nearest to the given one.
Matching::BotSpawnData PickOfRank(const Candidates& candidates, double rank,
                                  const std::vector<Matching::BotSpawnData>& existing) {
  const schema::CarBaseId id = PickBaseId(candidates, existing);
  // Entry 0 belongs to level 1, hence the 1 added below. Ranks of 100, 140 and 200 with a wanted
  // 150 give entry 1 and so level 2. A tie goes to the lower level, and an empty list gives level
  // 1.
  const std::vector<double> ranks = RatingManager::GetRanksForLevels(CarInfo::TryGetModelByBaseId(id), 0);
  const auto nearest =
      std::ranges::min_element(ranks, {}, [&](double level) { return std::abs(level - rank); });
  return {id, int(nearest - ranks.begin()) + 1};
}

// As good as the player's, and of its tier.
std::vector<Matching::BotSpawnData> CreateForCarOfPlayer(int count) {
  const double rank = RatingInfluence::CalculateDeltaRating(0);
  // Needs a car chosen by the player, whose tier is read without a check. If the event admits none
  // of that tier, all admitted cars are used.
  const Candidates admitted = AdmittedCars(), equal = OfTier(admitted, RaceStarter::PlayersCar()->data->tier);
  std::vector<Matching::BotSpawnData> bots;
  while (std::ssize(bots) < count) bots.push_back(PickOfRank(equal.empty() ? admitted : equal, rank, bots));
  return bots;
}

void AdjustBotsLevelByRatingInfluence(std::vector<Matching::BotSpawnData>& bots) {
  const RatingInfluence& influence = RatingInfluence::Current();
  if (!influence.isActive || influence.botsLevelIncrease == 0) return;
  const int maxLevel = GetMaxCarLevel(RemotePrefabsManager::Prefabs());
  // The increase may be negative, so both ends are held: level 3 with -5 becomes 1, and 48 with +5
  // under a maximum of 50 becomes 50. The outer limit of 1 wins over the maximum.
  for (Matching::BotSpawnData& bot : bots)
    bot.level = std::max(1, std::min(bot.level + influence.botsLevelIncrease, maxLevel));
}

}  // namespace

// --- grades by league trophies ---

std::optional<Matching::GradeManager::Bracket> Matching::GradeManager::GetMatchingSettings(int rank) {
  const auto& table = *RemotePrefabsManager::Prefabs().leagueBotMatchingSettings;
  for (size_t i = 0; i < table.size(); ++i) {
    // A row stores only its upper end and begins where the previous one ends, so the table has to
    // be in ascending order.
    const int lower = i == 0 ? 0 : *table[i - 1]->leagueCups, upper = table[i]->leagueCups;
    // A rank on a border belongs to the lower row, which is met first, and the last row is open
    // upwards. With rows ending at 100 and 300, rank 150 falls in the second at 0.25, and 500
    // falls there too, held at 1. A negative rank finds no row.
    if (rank < lower || (rank > upper && i + 1 < table.size())) continue;
    // Also keeps the division below from a width of zero.
    if (lower < 0 || lower >= upper) return {};
    return Bracket{table[i], Clamp01(static_cast<float>(rank - lower) / static_cast<float>(upper - lower))};
  }
  return {};
}

std::vector<Matching::GradeManager::MatchingOption> Matching::GradeManager::GetOpponentOptions(
    const schema::LeagueRankBotMatching& settings) {
  using enum schema::CarTier;
  std::vector<MatchingOption> options{{Tier1, settings.tier1Min, settings.tier1Max},
                                      {Tier2, settings.tier2Min, settings.tier2Max},
                                      {Tier3, settings.tier3Min, settings.tier3Max},
                                      {Tier4, settings.tier4Min, settings.tier4Max},
                                      {Tier5, settings.tier5Min, settings.tier5Max}};
  // A tier takes part only with a positive minimum below its maximum; equal values leave it out as
  // well.
  std::erase_if(options, [](const MatchingOption& option) {
    return option.minLevel <= 0 || option.minLevel >= option.maxLevel;
  });
  return options;
}

Matching::GradeManager::Grade Matching::GradeManager::GetSettings(int rank) {
  const std::optional<Bracket> bracket = GetMatchingSettings(rank);
  const std::vector<MatchingOption> options =
      bracket ? GetOpponentOptions(*bracket->settings) : std::vector<MatchingOption>();
  // Both failures are logged and give a default grade, so callers get no other sign of them.
  if (options.empty()) {
    LogError(bracket ? "Cant find opponent options!" : "Cant find prefab matching settings!");
    return {};
  }
  const MatchingOption option = AtRandom(options);
  // All tiers share the bracket's factor: levels 10 to 30 at 0.25 give 15.
  return {option.tier, RoundToInt(Lerp(static_cast<float>(option.minLevel),
                                       static_cast<float>(option.maxLevel), bracket->lerpFactor))};
}

// --- drawing bots ---

std::vector<Matching::BotSpawnData> Matching::CreateForRace(int count) const {
  std::vector<BotSpawnData> bots;
  const Candidates all = CarUtils::GetAllAvailablePlayableDefaultCars();
  // Predefined cars come from all available ones, without the event's limits. A negative count is
  // taken as 0.
  for (const OpponentBotSettings& bot : predefinedOpponents | std::views::take(std::max(count, 0))) {
    const bool hasModel = bot.model != schema::CarModel::None;
    // A named model outweighs the tier. The same level is passed as both ends, so nothing is drawn
    // at random there.
    AddSpawnData(hasModel ? CarUtils::Select(all, &CarInfo::Data::model, bot.model) : OfTier(all, bot.tier),
                 bots, bot.level, bot.level);
  }
  if (std::ssize(bots) >= count) return bots;

  // The random bots may repeat a predefined car.
  std::vector<BotSpawnData> random;
  const Candidates cars = OfTier(AdmittedCars(), raceTier);
  while (std::ssize(bots) + std::ssize(random) < count) AddSpawnData(cars, random, minLevel, maxLevel);
  // The predefined bots stay in front, so their indices match the order in the settings.
  bots.insert(bots.end(), random.begin(), random.end());
  return bots;
}

void Matching::Single_CreateBots(int count) {
  // The player's trophies or car count only offline and with matchByPlayer set; in an event his
  // car decides, elsewhere his trophies.
  if (UNetwork::IsConnected() || !matchByPlayer)
    _spawnData = CreateForRace(count);
  else if (RaceEndController::CurrentMode() == schema::TRaceMode::Event)
    _spawnData = CreateForCarOfPlayer(count);
  else
    _spawnData = CreateForPlayer(count, Profile::GetCashByType(schema::TCashType::LeagueTrophies));
  // Comes last, so it shifts the levels of whichever way was taken. Network_CreateBots has no such
  // step.
  AdjustBotsLevelByRatingInfluence(_spawnData);
}

void Matching::Single_CreateTeamBots(int team1Count, int team2Count) {
  // Both teams share one list, with team 1 in front; _team1Count marks where team 2 begins.
  Single_CreateBots(team1Count + team2Count);
  _team1Count = team1Count;
  _teamNetworkSpawnData = {};
}

Matching::BotSpawnData Matching::Single_GetBot(int botIndex) const {
  return _spawnData.at(static_cast<size_t>(botIndex));
}

std::optional<Matching::BotSpawnData> Matching::Single_GetTeamBot(int team, int botIndex) const {
  switch (team) {
    // The bot index isn't used for this team: it gets the first bot.
    case -1: return Single_GetBot(0);
    case 1: return Single_GetBot(botIndex);
    // With three bots in team 1, bot 1 of team 2 is entry 4 of the list.
    case 2: return Single_GetBot(_team1Count + botIndex);
    default: return {};
  }
}

void Matching::Network_Setup(int teamCount) {
  // Has to run before players are registered, as it makes the entries that they are counted in; a
  // new setup starts from zero.
  _teamPlayersData.assign(static_cast<size_t>(teamCount), {});
  _teamNetworkSpawnData = {};
}

void Matching::Network_RegisterHumanPlayer(int team, int leagueCups) {
  // Teams are numbered from 1, and lower numbers count as team 1. A team beyond the number set up
  // makes at() throw.
  TeamPlayersData& data = _teamPlayersData.at(static_cast<size_t>(std::max(team, 1) - 1));
  ++data.playersCount;
  data.leagueCupsPlayers += leagueCups;
}

void Matching::Network_CreateBots(int count, int leagueCups) {
  _spawnData = matchByPlayer ? CreateForPlayer(count, leagueCups) : CreateForRace(count);
}

// Exchanges bots rated outside the limits for cars closer to them and leaves the others alone. It
// works on the list already made, so bots have to be created first.
void Matching::Network_KeepBotsWithin(int lowestRank, int highestRank, schema::CarTier tier) {
  const Candidates admitted = AdmittedCars();
  const auto rankOf = [](const BotSpawnData& bot) {
    return RatingManager::GetRating(CarInfo::TryGetModelByBaseId(bot.baseId), bot.level, 0);
  };
  for (BotSpawnData& bot : _spawnData) {
    // The target is the nearer limit: with 400 to 600, a bot rated 700 aims for 600. The lower
    // limit must not exceed the higher one, as clamp requires.
    const int had = rankOf(bot), rank = std::clamp(had, lowestRank, highestRank);
    if (rank == had) continue;
    // Level 1 is the lowest level a bot can get, so a car rated above the target there is no help
    // in reaching it.
    const auto startsLowEnough = [rank](const CarUtils::CarPtr& car) {
      return RatingManager::GetRating(car->ModelId(), 1, 0) <= rank;
    };
    schema::CarTier from = std::max(tier, CarInfo::GetDataById(bot.baseId)->tier);
    Candidates cars = OfTier(admitted, from);
    // Begins at the higher of the given tier and the bot's own, and goes down a tier at a time
    // until some car starts low enough. Tier1 ends the search even if none does.
    while (from > schema::CarTier::Tier1 && std::ranges::none_of(cars, startsLowEnough)) {
      from = static_cast<schema::CarTier>(static_cast<int>(from) - 1);
      cars = OfTier(admitted, from);
    }
    // The list still holds the bot being replaced, so its own model is picked again only when the
    // other candidates are taken too.
    const BotSpawnData better = PickOfRank(cars, rank, _spawnData);
    // Only a strictly closer bot gets in: one that misses the target by 20 replaces one that
    // misses it by 100, but an equal miss changes nothing.
    if (std::abs(rankOf(better) - rank) < std::abs(had - rank)) bot = better;
  }
}

Matching::BotSpawnData Matching::Network_GetTeamBot(int team, int botIndex) {
  constexpr int largestTeam = 8;
  std::vector<BotSpawnData>& bots = _teamNetworkSpawnData.at(static_cast<size_t>(team - 1));
  // Drawn once for the largest team, so later requests for the same index return the same bot.
  // Indices run from 0 to 7, and teams from 1.
  if (bots.empty()) bots = CreateForRace(largestTeam);
  return bots.at(static_cast<size_t>(botIndex));
}

// --- settings ---

Matching Matching::Convert(std::string_view eventId,
                           const std::vector<std::shared_ptr<schema::BotMatchingInfo>>& matchingInfo) {
  Matching settings;
  const auto found =
      std::ranges::find_if(matchingInfo, [&](const auto& info) { return info && *info->eventId == eventId; });
  // An event without an entry of its own gets the default settings.
  if (found == matchingInfo.end()) return settings;

  const schema::BotMatchingInfo& info = **found;
  settings.matchByPlayer = info.matchByPlayer;
  settings.carLevelDeviation = info.playerMatchLevelDeviation;
  settings.carLevelOffset = info.playerMatchLevelOffset;
  settings.raceTier = static_cast<schema::CarTier>(*info.raceMatchCarTier);
  settings.minLevel = info.raceMatchMinLevel;
  settings.maxLevel = info.raceMatchMaxLevel;
  // The three lists should be equally long; an opponent that one of them lacks is left out.
  const size_t count = std::min({info.predefinedOpponentsLevels.size(), info.predefinedOpponentsModels.size(),
                                 info.predefinedOpponentsTiers.size()});
  // With 3 models, 3 levels and 2 tiers, two opponents are made.
  for (size_t i = 0; i < count; ++i)
    settings.predefinedOpponents.push_back({info.predefinedOpponentsModels[i],
                                            info.predefinedOpponentsLevels[i],
                                            info.predefinedOpponentsTiers[i]});
  return settings;
}

void Matching::OpponentBotSettings::Describe(FieldTable& table) {
  using Own = OpponentBotSettings;
  table.Field("model", &Own::model).Field("level", &Own::level).Field("tier", &Own::tier);
}

void Matching::Describe(FieldTable& table) {
  table.Field("matchByPlayer", &Matching::matchByPlayer).Field("raceTier", &Matching::raceTier);
  table.Field("carLevelDeviation", &Matching::carLevelDeviation)
      .Field("carLevelOffset", &Matching::carLevelOffset);
  table.Field("minLevel", &Matching::minLevel).Field("maxLevel", &Matching::maxLevel);
  table.Field("predefinedOpponents", &Matching::predefinedOpponents);
}

}  // namespace zr
