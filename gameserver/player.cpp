/*
 * Builds the server half of a player's profile from the configuration and the current time.
 * NewProfile fills it once, for a fresh account, and WholeServerProfile renews its time-dependent
 * ticket values before a reply. Both take the ticket limit from the same level lookup, so a new
 * player starts with exactly the full amount of level 1.
 */
#include "gameserver/player.h"

#include <algorithm>

#include "foundation/containers/lists.h"
#include "foundation/text/reward_strings.h"
#include "schema/types/campaign.h"
#include "schema/types/cars.h"
#include "schema/types/economy.h"
#include "schema/types/leagues.h"
#include "schema/types/progress.h"
#include "schema/types/settings.h"
#include "server/rules/refill.h"

namespace zr {
namespace {

// The entry of the player's level; levels above the table have the last one's.
const schema::PlayerLevel& LevelOf(const schema::Prefabs& prefabs, int level) {
  // Stands in when no entry fits, such as with an empty table. It is static because the function
  // returns a reference.
  static const schema::PlayerLevel none;
  const schema::PlayerLevel* found = &none;
  // The last fitting entry wins, so the table must be sorted by rising number. With entries 1, 2
  // and 3, level 7 gets entry 3, and level 0 is treated as 1.
  for (const auto& entry : prefabs.playerLevels)
    if (entry->number <= std::max(level, 1)) found = entry.get();
  return *found;
}

}  // namespace

// Edits the profile in place and returns its own pointer, not a copy, so the calculated values
// stay in the profile.
const std::shared_ptr<schema::ServerProfile>& Player::WholeServerProfile() {
  schema::ServerProfile& server = Server();
  int32_t timestamp = ToUnixTimestamp(now);
  // Must come before RefillCurve, which reads the stored timestamp. With 1000 stored and a clock
  // at 900 it becomes 900, and the ticket count stays as it was.
  if (timestamp < server.tickets->timestamp)
    server.tickets.Edit().timestamp = timestamp;  // the clock was put back
  int maxTickets = LevelOf(prefabs, server.level).maxTickets;
  double interval = prefabs.ticketsPrefab->restoreIntervalMinutes;
  schema::CalculatedValuesForClient& values = server.clientValues.Edit();
  values.maxTickets = maxTickets;
  values.tickets = RefillCurve(server.tickets->value, server.tickets->timestamp, maxTickets, interval);
  return profile.serverPart;
}

// Leaves the id and the tag unset: Accounts::Create is what makes those.
schema::Profile NewProfile(const schema::Prefabs& prefabs, DateTime now) {
  int32_t timestamp = ToUnixTimestamp(now);
  schema::ServerProfile server{
      .modified = ToUnixTimestampMilliseconds(now),
      .accountType = schema::TAccountType::None,
      .level = 1,
      .registered = timestamp,
  };
  schema::Map<schema::TCashType, int64_t> fund;
  // Entries that don't parse, or whose id is no cash type, are skipped without an error. Repeated
  // ones add up: 100 and 50 of one type give 150.
  for (const std::string& text : prefabs.initialPrefab->items) {
    auto item = TryToParseIdCountString(text);
    if (auto cash = item ? ParseEnum<schema::TCashType>(item->id) : std::nullopt) fund[*cash] += item->count;
  }
  server.fund = schema::TFund{.values = fund};
  server.tickets =
      schema::ValueWithTimestamp{.timestamp = timestamp, .value = double(LevelOf(prefabs, 1).maxTickets)};
  server.league = schema::TProfileLeagueDetails{};
  server.cars.Edit();
  server.modelUpgrades.Edit();
  for (const auto& pack : prefabs.carPacks) {
    if (pack->id != *prefabs.initialPrefab->startCarPack) continue;
    for (schema::CarBaseId baseId : pack->cars) {
      auto info = std::ranges::find_if(*prefabs.carInfoList,
                                       [&](const auto& car) { return car->carBaseId == baseId; });
      // A start pack that names an unknown car stops the whole creation, so no profile with a part
      // of its cars is returned.
      if (info == prefabs.carInfoList->end()) throw std::runtime_error("No such car: " + ToText(baseId));
      const schema::TCarInfo& car = **info;
      server.cars.Edit().push_back(std::make_shared<schema::TPlayerCar>(schema::TPlayerCar{
          .baseId = baseId,
          .isAlive = true,
          .carModel = car.carModel,
          .carClass = car.carClass,
          .carRarity = car.carRarity,
          .carTier = car.carTier,
          .receivedTime = timestamp,
      }));
      // Stays 1 for a tier that baseStars doesn't list.
      int stars = 1;
      for (const auto& tier : prefabs.baseStars)
        if (tier->tier == car.carTier) stars = tier->baseStars;
      server.modelUpgrades.Edit().push_back(std::make_shared<schema::TPlayerModelUpgradeInfo>(
          schema::TPlayerModelUpgradeInfo{.carModel = car.carModel, .level = 1, .stars = stars}));
    }
  }
  schema::ClientProfile client;
  // Present, so that the client half counts as made by the server. It can't know the country: ISO's code for that.
  client.country = schema::TCountry{.isoCode = "ZZ"};
  return {
      .version = schema::ProfileVersion{.lastPersisted = ToUnixTimestampMilliseconds(now)},
      .clientPart = client,
      .serverPart = server,
  };
}

}  // namespace zr
