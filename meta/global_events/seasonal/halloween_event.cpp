/*
 * Runs the seasonal event: it asks the server for the status once, then passes each Update on to
 * the bazaar and the bingo according to which schedule rows are active. Until the status has
 * arrived, Update only leads to Init. The static methods need no instance and read the schedule,
 * the profile and the configuration directly.
 */
#include "meta/global_events/seasonal/halloween_event.h"

#include "foundation/time/calendar.h"
#include "meta/global_events/bazaar/halloween_bazaar.h"
#include "meta/global_events/bingo/seasonal_bingo.h"
#include "meta/global_events/engine/global_event_manager.h"
#include "meta/global_events/investment/halloween_invest_controller.h"
#include "meta/global_events/roulette/halloween_roulette_controller.h"
#include "meta/upward/text_tags.h"
#include "schema/types/prefabs.h"
#include "schema/types/seasonal_event.h"
#include "server/calls/event_calls.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/profile/profile.h"

namespace zr {

namespace {

std::string_view SpriteOfSeasonalCurrency(schema::THalloweenCurrency currency) {
  using enum schema::THalloweenCurrency;
  switch (currency) {
    case candy: return "candy_green";
    case pumpkinCandy: return "candy_pump";
    case ghostCandy: return "candy_skull";
    case pumpkinTicket: return "icn_pump";
    case ghostTicket: return "icn_skull";
  }
  return {};
}

}  // namespace

// The name is written zr::Bingo because the accessor Bingo() hides the class name in here.
HalloweenEvent::HalloweenEvent()
    : _bingo(std::make_unique<zr::Bingo>()),
      _bazaar(std::make_unique<HalloweenBazaar>()),
      _roulette(std::make_unique<HalloweenRouletteController>()),
      _invest(std::make_unique<HalloweenInvestController>()) {}

// Defined here, where the four owned types are complete; the header only declares them, and
// unique_ptr needs the full type to delete.
HalloweenEvent::~HalloweenEvent() = default;

// The reply rebuilds the profile, and so calls Update again, before the handlers here have run.
void HalloweenEvent::Init() {
  // That nested Update still finds _isInit false and comes back here. The flag is cleared only in
  // the handlers, so it stops a second request. After an error it is cleared as well, and the next
  // Update tries again.
  if (std::exchange(_initializing, true)) return;
  server::UpdateHalloweenStatus()
      .OnResult(this,
                [this] {
                  // Must be set before Update is called, or Update would turn back to Init and
                  // send another request.
                  _isInit = true;
                  _initializing = false;
                  Update();  // or the card would count nothing until the server's next reply
                })
      .OnError(this, [this] { _initializing = false; });
}

void HalloweenEvent::Update() {
  if (!IsActive() && !IsActiveShop()) return;
  if (!_isInit) return Init();
  if (IsActiveShop()) _bazaar->Update();
  if (IsActive())
    _bingo->Update();
  else
    _bingo->Stop();
}

// With _isInit cleared, the next Update in an active period asks for the status again before it
// touches the bingo or the bazaar.
void HalloweenEvent::Reset() {
  _bingo->Forget();
  _isInit = false;
}

bool HalloweenEvent::IsActive() {
  return GlobalEventManager::EventIsActive(GlobalEventManager::halloweenEventId);
}

bool HalloweenEvent::IsActiveShop() {
  return GlobalEventManager::EventIsActive(GlobalEventManager::halloweenShopEventId);
}

float HalloweenEvent::GetTimeToStart() {
  return float(
      TotalSeconds(GlobalEventManager::TimeBeforeUpcomingEventStart(GlobalEventManager::halloweenEventId)));
}

float HalloweenEvent::GetTimeToLeft() {
  if (!IsActive() && !IsActiveShop()) return 0;
  return float(TotalSeconds(GlobalEventManager::TimeUntilEventEnds(
      IsActive() ? GlobalEventManager::halloweenEventId : GlobalEventManager::halloweenShopEventId)));
}

// With a wait of 3600, a last reward at 1000 and the time at 2000, the result is 2600. A timestamp
// of 0 means no wait, and HasFreeToken then holds.
int HalloweenEvent::TimeToNextFreeToken() {
  const int32_t last = Profile::Server().halloweenInfo->lastAdvRewardTimestampSec;
  if (last == 0) return 0;
  return RemotePrefabsManager::Prefabs().halloweenSettings->advRewardTimeSec +
         (last - UnbiasedTime::ToUnixSeconds());
}

int HalloweenEvent::GetCash(schema::THalloweenCurrency currency) {
  return Profile::Server().halloweenInfo->cash[currency];
}

// The sprite tag stands outside the font and colour tags, so these style only the number.
std::string HalloweenEvent::GetHalloweenCurrencyCost(schema::THalloweenCurrency currency, int count,
                                                     std::string_view color) {
  return Format("{0}<font=\"Oswald Bold SDF\"><color={1}>{2}</color></font>",
                Upward<TextTags>::Get().GetSpriteTag(SpriteOfSeasonalCurrency(currency)), color, count);
}

}  // namespace zr
