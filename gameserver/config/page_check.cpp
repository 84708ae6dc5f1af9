/*
 * Finds entries that are well formed but that the game's pages couldn't show or honour, such as a
 * ninth race in a chapter or an offer that ends before it starts. FindWhatNoPageShows runs a
 * series of rules over the tables of one file, each a condition that every row must meet and the
 * words for a row that doesn't. The small functions before it hold the longer conditions. Those
 * that look up items or shop rules need a catalogue that has its rules and item index already.
 */
#include "gameserver/config/page_check.h"

#include <algorithm>
#include <set>

#include "foundation/containers/lists.h"
#include "foundation/time/calendar.h"
#include "gameserver/config/catalogue.h"
#include "gameserver/config/config_check.h"
#include "platform/core/format.h"
#include "server/rules/shop_prices.h"

namespace zr {
namespace {

// What the page of a new player's tasks holds (content/ui/screens/UserTasksScreen.layout).
constexpr int newUserDays = 7, newUserRewards = 5;

// `read` turns the text of both ends into a time, in the format of that table, and gives nothing
// for a text it can't read.
struct ConfigPeriod {
  std::string_view table, start, end;
  std::optional<DateTime> (*read)(const std::string&);
  TimeSpan lastDay{};  // what belongs to the period from `end` on
};

// The end date of an offer is its last day, so one that starts and ends on the same date is valid.
// For the other two, which have times, the end must be later than the start.
const ConfigPeriod configPeriods[] = {
    {"seasonsConfig", "startTime", "endTime", [](const std::string& text) { return ParseDateTime(text); }},
    {"globalEvents", "startsAt", "endsAt", ParseScheduleTime},
    {"offers", "startDate", "endDate", [](const std::string& text) { return ParseDate(text); },
     std::chrono::days(1)},
};

// Puts the three numbers into the form that ParseDate reads and lets it judge them: 5, 3 and 2027
// become "05.03.2027".
bool HasStartDate(const Json& event) {
  return ParseDate(Format("{0:00}.{1:00}.{2:0000}", event["customStartDay"].AsInteger(),
                          event["customStartMonth"].AsInteger(), event["customStartYear"].AsInteger()))
      .has_value();
}

// Six small cells and then the car that the page has announced from the first day on.
bool FitsLoginCalendar(const Json& calendar, const Catalogue& catalogue) {
  constexpr int cells = 7;
  const Json::Array& rewards = calendar["rewards"].Items();
  // A calendar of fewer days than cells would end before the car is reached.
  if (rewards.size() != cells || calendar["days"].AsInteger() < cells) return false;
  for (size_t day = 0; day < cells; day++) {
    const std::optional<Item> item = catalogue.FindItem(rewards[day].AsText());
    // The two sides must agree: a car in the last cell, where day is 6, and none before it.
    // Unknown items are passed over, as the reference check reports them already.
    if (item && (item->type == DropType::Car) != (day + 1 == cells)) return false;
    if (item && item->type == DropType::Lootbox) return false;
  }
  return true;
}

// Two single offers and their bundle, in the order of their groups.
bool HasSuperOfferSet(const Json& offer, const Json& offers) {
  constexpr size_t shownTogether = 3;
  size_t count = 0;
  std::set<std::string> groups;
  // The offer meets itself in this loop and is counted, so a complete set gives three. Groups a, b
  // and b also give a count of three but only two groups, and fail.
  for (const Json& other : offers.Items())
    if (other["type"] == offer["type"] && other["startDate"] == offer["startDate"]) {
      count++;
      groups.insert(other["group"].AsText());
    }
  return count == shownTogether && groups.size() == shownTogether;
}

// A box that is opened where it is bought. Whatever else its item names is paid, but never comes.
bool SellsBoxAlone(const Json& shopItem, const Catalogue& catalogue) {
  const std::string& id = shopItem["id"].AsText();
  // The rule concerns only boxes opened on purchase, which are the material box and those that the
  // server's rules list. Any other shop item may sell what it likes.
  if (id != materialBoxShopItem && !Contains(*catalogue.rules.regularBoxShopItems, id) &&
      !Contains(*catalogue.rules.seasonBoxShopItems, id))
    return true;
  const Json::Array& goods = shopItem["dropItemsIds"].Items();
  const std::optional<Item> box = goods.size() == 1 ? catalogue.FindItem(goods[0].AsText()) : std::nullopt;
  return box && box->type == DropType::Lootbox && box->count == 1;
}

// Claims name a reward by its text.
bool AreClaimable(const Json& rewards) {
  // Texts are compared as written: "Gear#250" and "Gear#100" can stand together, but "Gear#250"
  // can't come twice.
  std::set<std::string> texts;
  return std::ranges::all_of(rewards.Items(),
                             [&](const Json& reward) { return texts.insert(reward.AsText()).second; });
}

}  // namespace

std::vector<std::string> FindWhatNoPageShows(const ConfigFile& file, const Catalogue& catalogue) {
  std::vector<std::string> faults;
  // Applies one rule to each row of a table and adds a line for each row that fails. The row is
  // named by its id, or by table and index if it has none, as in "offers[2]". A file without the
  // table has no rows to fail.
  const auto require = [&](std::string_view table, const auto& isMet, std::string_view otherwise) {
    const Json::Array& rows = file.fields[table].Items();
    for (size_t index = 0; index < rows.size(); index++) {
      if (isMet(rows[index])) continue;
      const std::string& id = rows[index]["id"].AsText();
      faults.push_back(file.path + ": " +
                       (id.empty() ? Format("{0}[{1}] ", table, index) : Format("\"{0}\" ", id)) +
                       std::string(otherwise));
    }
  };

  for (const ConfigPeriod& period : configPeriods)
    require(
        period.table,
        [&](const Json& row) {
          const auto start = period.read(row[period.start].AsText()),
                     end = period.read(row[period.end].AsText());
          // Unreadable ends pass here, because the reference check covers the same fields and a
          // second line would only repeat its fault.
          return !start || !end || *start < *end + period.lastDay;
        },
        "ends before it starts");
  // Only an event with a duration needs a start date.
  require(
      "gameEventPrefabs",
      [](const Json& event) { return event["durationHours"].AsInteger() <= 0 || HasStartDate(event); },
      "has no real date in customStartDay, customStartMonth and customStartYear");
  require(
      "campaignChapters",
      [](const Json& chapter) { return chapter["normalRaces"].Items().size() <= placesOnCampaignMap; },
      Format("has more races than the campaign's map has places for, {0}", placesOnCampaignMap));

  require(
      "seasonPass",
      [](const Json& level) {
        return AreClaimable(level["freeReward"]) && AreClaimable(level["premiumReward"]);
      },
      "has one reward twice, which can be claimed only once");

  require(
      "offers", [](const Json& offer) { return offer["free"].AsBool(); },
      "can't be had: nothing sells offers, so each needs \"free\": true");
  require(
      "offers",
      [](const Json& offer) {
        const std::string& type = offer["type"].AsText();
        // Both dates or neither. After that comparison, looking at endDate alone settles whether
        // the two types that can't do without dates have them.
        return offer.Has("startDate") == offer.Has("endDate") &&
               (offer.Has("endDate") || (type != "super_offer" && type != "fixed_date"));
      },
      "needs both startDate and endDate");
  require(
      "offers",
      [&](const Json& offer) {
        return offer["type"].AsText() != "super_offer" || HasSuperOfferSet(offer, file.fields["offers"]);
      },
      "isn't one of three super offers that start together, each with a group of its own");

  require(
      "shopItems", [&](const Json& item) { return SellsBoxAlone(item, catalogue); },
      "is opened where it is bought, so it sells one box and nothing else");
  require(
      "newUserTasks",
      [](const Json& task) { return task["day"].AsInteger() >= 1 && task["day"].AsInteger() <= newUserDays; },
      Format("isn't for one of the page's {0} days", newUserDays));
  // Counts the rows with the same taskSetId, the row itself included. If six share one, each of
  // the six is reported, since none of them is more at fault than the others.
  require(
      "newUserTasksRewards",
      [&](const Json& reward) {
        return std::ranges::count(file.fields["newUserTasksRewards"].Items(), reward["taskSetId"],
                                  [](const Json& other) { return other["taskSetId"]; }) <= newUserRewards;
      },
      Format("is one of more rewards than the page has places for, {0}", newUserRewards));
  // The calendar is a single object and not a table of rows, so it is tested directly, and a file
  // without one is skipped.
  if (const Json& calendar = file.fields["firstDayLogin"];
      !calendar.IsNull() && !FitsLoginCalendar(calendar, catalogue))
    faults.push_back(file.path +
                     ": firstDayLogin: the page has seven days, six with currencies or parts and then a car");
  return faults;
}

}  // namespace zr
