#include "gameserver/goods/tickets.h"

#include <cmath>

#include "gameserver/goods/garage.h"
#include "gameserver/goods/wallet.h"
#include "server/rules/refill.h"

namespace zr {
namespace {

constexpr double mostTickets = 1'000'000;  // the curve is read in single precision

schema::LinearSpline TicketCurve(const Player& player) {
  const schema::ValueWithTimestamp& stored = *player.Server().tickets;
  double minutes = player.prefabs.ticketsPrefab->restoreIntervalMinutes;
  if (const auto* booster = FindActiveBooster(player, schema::BoosterType::Ticket))
    minutes /= std::max(*booster->ticketsSpeedUp, 1.0);
  // The stored moment lies ahead when the clock was put back.
  return RefillCurve(stored.value, std::min(*stored.timestamp, player.timestamp), MaxTicketsOf(player),
                     minutes);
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
