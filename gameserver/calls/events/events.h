#pragma once

#include <optional>
#include <string>

#include "gameserver/core/player.h"
#include "schema/enumerations/common.h"
#include "schema/enumerations/economy.h"
#include "schema/types/achievements.h"
#include "schema/types/economy_calls.h"
#include "schema/types/global_events.h"

// What the two kinds of limited-time events share. Global events keep a player's state in `geState`; the seasonal
// event has records and calls of its own for the same features. Each new run of an event begins with a fresh state.

namespace zr {

// The day on which the event's present run began; none while it isn't running.
std::optional<int32_t> FirstDayOfRun(const Player& player, schema::GlobalEvent event);
// Whether it runs at that time, by the present round or the next one.
bool IsEventRunningAt(const Player& player, schema::UniqueEvent event, int32_t timestamp);
// As FirstDayOfRun, and `startAnew` is called if the player's state belongs to an earlier run.
std::optional<int32_t> JoinRun(Player& player, schema::GlobalEvent event,
                               const std::function<void()>& startAnew);

// Investments go by the date of their day. The index counts from the run's first day; -1 for a text that is no date.
int EventDayIndex(int32_t firstDay, const std::string& date);

// What a player has earned and not claimed in time. The template is the letter's text.
void MailUnclaimed(Player& player, const Items& items, const std::string& templateKey);

// The cells of that day's bingo card whose tasks the player has finished. Only his game counts them.
std::vector<int32_t> FinishedCells(const std::shared_ptr<schema::AchievementProfile>& card,
                                   int32_t lastsUntil, int32_t day,
                                   const Rows<schema::AchievementPrefab>& tasks);

struct Roulette {
  const Items& rewards;
  const std::vector<double>& chances;  // of the rewards
  const Items &good, &best;
  int goodWithin, bestWithin;  // draws
  schema::Field<int32_t>&sinceGood, &sinceBest;
};
// Draws and grants, and returns what was drawn. The draw that fills a window wins from that window's list.
Items SpinRoulette(Player& player, const Roulette& roulette, int draws);

// Buys from a bazaar, whose cars are sold once and whose other goods at most `perDay` times a day if that is above 0.
struct BazaarOffer {
  std::string id;
  Items goods, price;
  int perDay;
};
schema::TBuyResult BuyInBazaar(Player& player, const BazaarOffer& offer, schema::CarModel carForParts);

// Null when the id names none of the seasonal bazaar's offers.
std::optional<schema::TBuyResult> BuyInSeasonalBazaar(Player& player,
                                                      const schema::TBuyFundsRequest& request);

// Buying Coin fills the investments of the events that are running.
void InvestInGlobalEvents(Player& player, int64_t coins);
void InvestInSeasonalEvent(Player& player, int64_t coins);

// For the daily roll-over.
void RenewGlobalEvents(Player& player);
void RenewSeasonalEvent(Player& player);

}  // namespace zr
