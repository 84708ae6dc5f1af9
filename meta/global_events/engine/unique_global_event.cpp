/*
 * Runs one event of the schedule by giving its row to five parts, updating them together and
 * stopping them together. Init must come before anything that reads the row, because the
 * constructor makes the parts while the row is still empty. The phase is asked of
 * GlobalEventManager on each call and not stored here. The daily reward joins a shop item from the
 * configuration with the claim time in the profile.
 */
#include "meta/global_events/engine/unique_global_event.h"

#include "foundation/time/calendar.h"
#include "meta/global_events/bazaar/global_event_bazaar.h"
#include "meta/global_events/bingo/global_event_bingo.h"
#include "meta/global_events/engine/global_event_manager.h"
#include "meta/global_events/investment/global_event_invest_controller.h"
#include "meta/global_events/roulette/global_event_roulette_controller.h"
#include "meta/global_events/shop/global_event_shop_controller.h"
#include "schema/types/global_events.h"
#include "schema/types/prefabs.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/profile/profile.h"

namespace zr {

UniqueGlobalEvent::UniqueGlobalEvent()
    : _bingo(std::make_unique<GlobalEventBingo>()),
      _bazaar(std::make_unique<GlobalEventBazaar>()),
      _invest(std::make_unique<GlobalEventInvestController>()),
      _roulette(std::make_unique<GlobalEventRouletteController>()),
      _shop(std::make_unique<GlobalEventShopController>()) {}

// Defined here because the header only declares the parts, and unique_ptr needs their full types
// to delete them.
UniqueGlobalEvent::~UniqueGlobalEvent() = default;

void UniqueGlobalEvent::Init(GlobalEventRow row) {
  // The row is stored first, since Id and the parts' setters below read it from the member.
  _eventData = std::move(row);
  _bazaar->SetEventType(Id());
  _bingo->SetEvent(_eventData);
  _invest->SetEventType(_eventData);
  _roulette->SetEventType(_eventData);
  _shop->SetEventType(_eventData);
}

void UniqueGlobalEvent::Update() {
  _bazaar->Update();
  // In the shop-only phase the bingo stands still while the other four parts go on.
  if (!IsActiveOnlyShop()) _bingo->Update();
  _invest->Update();
  _roulette->Update();
  _shop->Update();
}

void UniqueGlobalEvent::Destroy() {
  _bingo->Stop();
  _invest->Stop();
  _roulette->Stop();
  _shop->Stop();
  _bazaar->Stop();
}

schema::GlobalEvent UniqueGlobalEvent::Id() const { return _eventData->eventId; }
bool UniqueGlobalEvent::IsActive() const { return GlobalEventManager::EventIsActive(_eventData); }
bool UniqueGlobalEvent::IsActiveOnlyShop() const { return GlobalEventManager::EventIsShopOnly(_eventData); }

float UniqueGlobalEvent::TimeToStart() const {
  return float(TotalSeconds(GlobalEventManager::TimeBeforeUpcomingEventStart(_eventData)));
}

// Shop-only is tested first and counts to the end of the event; the active phase before it counts
// to the start of the shop-only phase. Outside both the answer is 0.
float UniqueGlobalEvent::TimeToLeft() const {
  if (IsActiveOnlyShop()) return float(TotalSeconds(GlobalEventManager::TimeUntilEventEnds(_eventData)));
  return IsActive() ? float(TotalSeconds(GlobalEventManager::TimeShopOnlyEventStart(_eventData))) : 0;
}

std::shared_ptr<const schema::TGEShopItem> UniqueGlobalEvent::DailyReward() const {
  for (const auto& item : RemotePrefabsManager::Prefabs().globalEventShop)
    if (item->slot == schema::TGEShopSlotType::DailyReward && item->event == Id()) return item;
  return nullptr;
}

bool UniqueGlobalEvent::CanCollectDailyReward() const {
  const auto reward = DailyReward();
  if (!reward) return false;
  const auto& state = Profile::Server().geState[Id()];
  const int32_t* timestamp = state ? state->rewardTimestamp->Find(reward->id) : nullptr;
  // No stored claim time means the reward was never claimed.
  if (!timestamp) return true;

  const DateTime now = UnbiasedTime::Now(), claimed = FromUnixTimeStampSeconds(*timestamp);
  if (now > claimed + std::chrono::minutes(*reward->timeoutMinutes)) return true;
  // A OnceInTimeSlot reward also returns once the day of the claim is over. With a timeout of 1440
  // minutes, a claim at 22:00 is free again just after midnight instead of after 22:00 the next
  // day.
  return reward->timeoutType == schema::TimeoutType::OnceInTimeSlot &&
         now > StartOfDay(claimed) + std::chrono::days(1);
}

}  // namespace zr
