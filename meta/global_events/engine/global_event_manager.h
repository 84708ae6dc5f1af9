#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "foundation/time/unbiased_time.h"
#include "meta/global_events/engine/global_event_controller.h"
#include "schema/enumerations/common.h"
#include "schema/enumerations/global_events.h"

namespace zr::schema {
struct TGEShopItem;
}

namespace zr {

class GlobalEvents;
class HalloweenEvent;
struct GlobalEventSceneSwitchAsset;

// The schedule of the limited-time events, read against the server's clock, and the way to the running events. A row
// goes through these phases: hidden, announced (visible and deferred), active, active with only its shop open, ended.
// Nothing here has a timer: the events advance in Update, and views poll. No row is active or shop-only until the
// tutorial has introduced events.
class GlobalEventManager {
 public:
  static constexpr TimeSpan ZeroTime{0};
  // The ids of the seasonal event's two rows.
  static constexpr std::string_view halloweenEventId = "halloween2019";
  static constexpr std::string_view halloweenShopEventId = "halloween2019Shop";

  static HalloweenEvent& Halloween();
  static zr::GlobalEvents& GlobalEvents();
  // After every rebuild of the profile, and when the garage is made. Does nothing before the first synchronisation.
  static void Update();

  // --- times; ZeroTime once the date has passed, and without a row ---
  // A date of the schedule, "5.12.2019-10:00". A malformed one is logged once and counts as long past.
  static DateTime ParseScheduleDate(const std::string& text);
  static TimeSpan TimeBeforeUpcomingEventStart(std::string_view id);
  static TimeSpan TimeBeforeUpcomingEventStart(const GlobalEventRow& row);
  static TimeSpan TimeBeforeVisibleEventStart(const GlobalEventRow& row);
  static TimeSpan TimeShopOnlyEventStart(const GlobalEventRow& row);
  static TimeSpan TimeUntilEventEnds(std::string_view id);
  static TimeSpan TimeUntilEventEnds(const GlobalEventRow& row);

  // --- phases ---
  static bool IsHeldByTutorial();
  static bool EventIsActive(std::string_view id);
  static bool EventIsActive(const GlobalEventRow& row);  // also while it is shop-only
  static bool EventIsShopOnly(const GlobalEventRow& row);
  static bool EventIsDeferred(const GlobalEventRow& row);
  static bool EventIsVisible(const GlobalEventRow& row);
  static bool IsSeasonal(const GlobalEventRow& row);  // one of the seasonal event's two rows

  // --- rows, in the order of the configuration ---
  static GlobalEventRow FindEventData(
      std::string_view id);  // the round that runs or comes, else the last one
  static std::vector<GlobalEventRow> ActiveEventsData();
  static std::vector<GlobalEventRow> DeferredActivateEventsData();
  static GlobalEventRow FirstVisibleEventsData();
  static GlobalEventRow FirstWillStartEventsData();  // the deferred row that is announced first
  static schema::UniqueEvent GetCurrentRaceGlobalEvent();

  // --- currencies and prices ---
  static int GetCurrency(schema::TGECurrency currency);
  static bool HaveCurrency(const GlobalEventRow& row);  // any that the event's shop takes
  static bool HaveEnoughCurrencyForBuy(const schema::TGEShopItem& item);
  // Whether the item may be bought today, and how often. Without a limit or a running event: true and 0.
  static bool GetAvailableItems(const schema::TGEShopItem& item, int& count);
  static std::string GeCurrencyCost(const schema::TGEShopItem& item);  // rich text, red when it is too dear

  // --- event variants of resources and sounds; the name itself when there is none ---
  static std::shared_ptr<GlobalEventSceneSwitchAsset> SwitchAsset();  // null when the file is missing
  static std::string TrySwitchResourceByEvent(const std::string& name);
  static std::string TrySwitchResourceByEvent(schema::UniqueEvent event, const std::string& name);
  static std::string TrySwitchSound(const std::string& name);
};

}  // namespace zr
