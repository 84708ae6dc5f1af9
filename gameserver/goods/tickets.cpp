#include "gameserver/goods/tickets.h"

#include <cmath>

#include "gameserver/goods/garage.h"
#include "gameserver/goods/wallet.h"
#include "server/rules/refill.h"

namespace zr {
namespace {

constexpr double mostTickets = 1'000'000;  // the curve is read in single precision

// A booster speeds the refill up until it ends, which may be before the tickets are full or before the player's last
// look. It already ran at the stored moment, because buying one stores the tickets anew.
schema::LinearSpline TicketCurve(const Player& player) {
  const schema::ValueWithTimestamp& stored = *player.Server().tickets;
  // The stored moment lies ahead when the clock was put back.
  const int32_t start = std::min(*stored.timestamp, player.timestamp);
  const int most = MaxTicketsOf(player);
  const double minutes = player.prefabs.ticketsPrefab->restoreIntervalMinutes;
  const auto& booster = player.Server().boosters[schema::BoosterType::Ticket];
  const auto prefab =
      booster ? FindRecord(player.prefabs.boosters, &schema::BoosterPrefab::id, booster->id) : nullptr;
  if (!prefab || booster->endTime <= start) return RefillCurve(stored.value, start, most, minutes);

  schema::LinearSpline boosted =
      RefillCurve(stored.value, start, most, minutes / std::max(*prefab->ticketsSpeedUp, 1.0));
  if (boosted.values->back()->timestamp <= booster->endTime) return boosted;
  schema::LinearSpline curve =
      RefillCurve(GetValueOnSpline(boosted, booster->endTime).value, booster->endTime, most, minutes);
  auto& points = curve.values.Edit();
  points.insert(points.begin(), boosted.values->front());
  return curve;
}

double ExactTickets(const Player& player) {
  return GetValueOnSpline(TicketCurve(player), player.timestamp).value;
}

}  // namespace

int64_t TicketsOf(const Player& player) { return int64_t(std::floor(ExactTickets(player))); }

int MaxTicketsOf(const Player& player) {
  int most = 0;
  for (const auto& level : player.prefabs.playerLevels)
    if (level->number <= std::max(*player.Server().level, 1)) most = level->maxTickets;
  return most + CollectorBonusOf(player, schema::TCollectionBonusType::MaxTickets);
}

void ChangeTickets(Player& player, int64_t change) {
  player.Server().tickets = schema::ValueWithTimestamp{
      .timestamp = player.timestamp, .value = std::min(ExactTickets(player) + double(change), mostTickets)};
}

void WriteTicketCurve(Player& player) {
  if (player.timestamp < player.Server().tickets->timestamp) ChangeTickets(player, 0);
  schema::CalculatedValuesForClient& values = player.Server().clientValues.Edit();
  values.maxTickets = MaxTicketsOf(player);
  values.tickets = TicketCurve(player);
}

}  // namespace zr
