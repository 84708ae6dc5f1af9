/*
 * Holds the rules that timed events share: whether a scheduled run is on, when a player's progress
 * starts anew, and how rewards are drawn, sold or mailed. A run is known by the day on which it
 * starts. JoinRun compares that day with the one in the player's ledger, so progress is reset once
 * for each new run.
 */
#include "gameserver/calls/events/events.h"

#include "gameserver/calls/progress/mail.h"
#include "gameserver/goods/garage.h"
#include "gameserver/goods/wallet.h"

namespace zr {
namespace {

int32_t ScheduleTimestamp(const std::string& text) {
  // A schedule text that cannot be parsed throws here and does not pass for an event that is not
  // running.
  return ToUnixTimestamp(ParseScheduleTime(text).value());
}

bool IsRunningAt(const schema::TGlobalEvent& row, int32_t timestamp) {
  // The end is exclusive, so a run that starts at the very second another ends does not overlap
  // it.
  return ScheduleTimestamp(row.startsAt) <= timestamp && timestamp < ScheduleTimestamp(row.endsAt);
}

}  // namespace

std::optional<int32_t> FirstDayOfRun(const Player& player, schema::GlobalEvent event) {
  // If several rows of the event are running, the first in the table decides.
  for (const auto& row : FindRecords(player.prefabs.globalEvents, &schema::TGlobalEvent::eventId, event))
    if (IsRunningAt(*row, player.timestamp)) return DayOf(ScheduleTimestamp(row->startsAt));
  return std::nullopt;
}

bool IsEventRunningAt(const Player& player, schema::UniqueEvent event, int32_t timestamp) {
  return std::ranges::any_of(player.prefabs.globalEvents, [&](const auto& row) {
    return row->uniqueEvent == event && IsRunningAt(*row, timestamp);
  });
}

std::optional<int32_t> JoinRun(Player& player, schema::GlobalEvent event,
                               const std::function<void()>& startAnew) {
  std::optional<int32_t> firstDay = FirstDayOfRun(player, event);
  // The exchange stores the new day and yields the old one. With 20000 in the ledger and a run
  // from day 20007, startAnew is called once; the next call finds 20007 and leaves the progress
  // alone. Without a run the ledger is not touched.
  if (firstDay && std::exchange(player.ledger.globalEventRuns.Edit()[event], *firstDay) != *firstDay)
    startAnew();
  return firstDay;
}

int EventDayIndex(int32_t firstDay, const std::string& date) {
  std::optional<DateTime> day = ParseDate(date);
  // Unreadable dates give -1, but so does the day before the run, and later days have no upper
  // limit here. Callers have to check the range before using the result as an index.
  return day ? int((*day - FromUnixTimeStampSeconds(TimestampOfDay(firstDay))) / std::chrono::days(1)) : -1;
}

void MailUnclaimed(Player& player, const Items& items, const std::string& templateKey) {
  if (items.empty()) return;
  schema::Map<std::string, int64_t> sums;  // the letter has little room for cards
  for (const std::string& text : items) {
    const Item item = player.catalogue.ItemOf(text);
    // Items with the same id are merged: "Gear#1" and "Gear#2" become "Gear#3".
    sums[item.id] += item.count;
  }
  Items summed;
  for (const auto& [id, count] : sums) summed.push_back(Format("{0}#{1}", id, count));
  SendMail(player, {.type = schema::MailType::UnhandledItems, .items = summed, .templateKey = templateKey});
}

std::vector<int32_t> FinishedCells(const std::shared_ptr<schema::AchievementProfile>& card,
                                   int32_t lastsUntil, int32_t day,
                                   const Rows<schema::AchievementPrefab>& tasks) {
  std::vector<int32_t> finished;
  // A card counts for `day` only if it runs out on the following day: for day 10, `lastsUntil`
  // must fall on day 11. Cards of other days give an empty list.
  if (!card || DayOf(lastsUntil) != day + 1) return finished;
  for (size_t cell = 0; cell < card->achievementStates.size(); cell++) {
    const schema::AchievementState& state = *card->achievementStates[cell];
    const auto task = FindRecord(tasks, &schema::AchievementPrefab::id, state.id);
    if (task && state.current >= task->count) finished.push_back(int32_t(cell));
  }
  return finished;
}

Items SpinRoulette(Player& player, const Roulette& roulette, int draws) {
  Items drawn;
  for (int draw = 0; draw < draws; draw++) {
    // Both counters include the current draw. With `goodWithin` 10, nine draws without a good item
    // leave 9, and the tenth is forced.
    bool goodIsDue = ++roulette.sinceGood.Edit() >= roulette.goodWithin;
    bool bestIsDue = ++roulette.sinceBest.Edit() >= roulette.bestWithin;
    std::string item = bestIsDue   ? DrawOne(roulette.best, player.random)
                       : goodIsDue ? DrawOne(roulette.good, player.random)
                                   : roulette.rewards.at(DrawIndex(roulette.chances, player.random));
    // Lucky draws reset the counters just as forced ones do. A best item resets both, so no good
    // one falls due straight after it.
    if (Contains(roulette.best, item)) roulette.sinceBest = 0;
    if (Contains(roulette.best, item) || Contains(roulette.good, item)) roulette.sinceGood = 0;
    drawn.push_back(item);
  }
  Grant(player, drawn);
  return drawn;
}

schema::TBuyResult BuyInBazaar(Player& player, const BazaarOffer& offer, schema::CarModel carForParts) {
  using enum schema::TBuyResult;
  Item first = player.catalogue.ItemOf(offer.goods.at(0));
  // Only the first item of the offer is checked, so a car has to stand there to be refused as
  // already owned.
  if (first.type == DropType::Car && FindOwnedCar(player, first.As<schema::CarBaseId>())) return already_has;
  if (offer.perDay > 0 && ++player.ledger.bazaarPurchasesToday.Edit()[offer.id] > offer.perDay)
    return already_has;
  // Payment comes before the goods, so a player who cannot pay receives nothing.
  if (!Charge(player, offer.price)) return not_enough_funds;
  Grant(player, offer.goods, carForParts);
  return ok;
}

}  // namespace zr
