/*
 * Takes the rows of the schedule through their life: deferred, running, then destroyed once they
 * have ended. The first Update that the tutorial allows runs Init, which builds both lists, starts
 * the midnight routine and listens for the ends of races; later ones adopt new rows, promote those
 * that have become active, update or remove the running ones and save the bingo cards. Reset leads
 * back to the state before Init. Besides this, AutoConvertCurrency exchanges currencies that no
 * running event uses and reports the sum when the last request is complete.
 */
#include "meta/global_events/engine/global_events.h"

#include <algorithm>
#include <set>

#include "foundation/text/text.h"
#include "foundation/time/coroutine_starter.h"
#include "meta/events/game_events_manager.h"
#include "meta/global_events/bingo/global_event_bingo.h"
#include "meta/global_events/bingo/seasonal_bingo.h"
#include "meta/global_events/engine/global_event_manager.h"
#include "meta/global_events/engine/server_clock_wait.h"
#include "meta/global_events/seasonal/halloween_event.h"
#include "meta/upward/global_event_screens.h"
#include "race/session/flow/race_end_controller.h"
#include "schema/types/events.h"
#include "schema/types/global_events.h"
#include "schema/types/global_events_calls.h"
#include "schema/types/prefabs.h"
#include "server/calls/event_calls.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/items/item_registry.h"
#include "server/profile/profile.h"
#include "services/events/progress/analytic_event_content_unlock.h"

namespace zr {

namespace {

// The rates at which the player's leftovers are exchanged now: the first one for each currency that the player holds and
// that no running event uses. An event may have left the schedule while the player was away.
std::vector<std::shared_ptr<schema::TGEExchangeRate>> DueExchanges() {
  const schema::Prefabs& prefabs = RemotePrefabsManager::Prefabs();
  std::set<schema::GlobalEvent> running;
  for (const GlobalEventRow& row : GlobalEventManager::ActiveEventsData()) running.insert(row->eventId);

  // Currencies in use by a running event, either through its exchange rates or through its shop.
  std::set<schema::TGECurrency> taken;
  for (const auto& rate : prefabs.globalEventExchange)
    if (running.contains(rate->event)) taken.insert(rate->fromCurrency);
  for (const auto& item : prefabs.globalEventShop)
    if (running.contains(item->event) && item->priceCurrency.IsSet()) taken.insert(item->priceCurrency);

  std::vector<std::shared_ptr<schema::TGEExchangeRate>> due;
  // insert reports true just once per currency. With two rates for a currency the first is taken
  // and the second skipped; if a running event uses the currency it is already in the set, and
  // both are skipped.
  for (const auto& rate : prefabs.globalEventExchange)
    if (GlobalEventManager::GetCurrency(rate->fromCurrency) > 0 && taken.insert(rate->fromCurrency).second)
      due.push_back(rate);
  return due;
}

// Elsewhere the server's next answer leads to the new day's cards. In a race none may come before the finish, which would
// still count for those of the day before.
Routine UpdateAtMidnightInRaces(Ref<GlobalEvents> events) {
  constexpr double upload = 3;  // seconds, in which the cards reach the server
  constexpr double margin = 1;  // seconds, so that it is past midnight on the server as well
  for (;;) {
    co_await WaitOnServerClock(TotalSeconds(GetTimeToMidnight()) - upload);
    if (!events) co_return;
    // At midnight the server pays for the finished tasks that it knows of.
    if (RaceEndController::Instance()) {
      events->SaveToProfile();
      Profile::Instance()->ForceSaveProfile();
    }
    // The first wait was set to end 3 seconds before midnight; these 4 seconds lead to 1 second
    // after it.
    co_await WaitOnServerClock(upload + margin);
    if (!events) co_return;
    if (RaceEndController::Instance()) events->Update();
  }
}

}  // namespace

const std::vector<std::string>& GlobalEvents::Currency() {
  static const std::vector<std::string> names = [] {
    std::vector<std::string> ids;
    for (const EnumInfo::Member& member : EnumOf<schema::TGECurrency>().Members())
      ids.push_back(ToLower(member.name));
    return ids;
  }();
  return names;
}

bool GlobalEvents::IsCurrency(std::string_view type) {
  return std::ranges::count(Currency(), ToLower(type)) > 0;
}

void GlobalEvents::InitCurrency() {
  for (const std::string& name : Currency()) ItemRegistry::RegisterItem(name, DropType::Currency, false);
}

// --- life cycle ---

void GlobalEvents::Update() {
  // While the tutorial holds events back, Init leaves _isInit false, so the next Update tries
  // again.
  if (!_isInit) return Init();
  // The order lets a new row go through in one Update: it is adopted as deferred, becomes a
  // running event if it is already active, and is then updated for the first time.
  AdoptNewRows();
  UpdateDeferredEvents();
  UpdateActiveEvents();
  SaveToProfile();  // some tasks count what has come with the profile, such as a race's prize
}

void GlobalEvents::Init() {
  InitCurrency();  // a letter may bring some before the tutorial has introduced events
  if (GlobalEventManager::IsHeldByTutorial()) return;
  InitEvents();
  _isInit = true;
  _midnights = CoroutineStarter::StartCoroutine(UpdateAtMidnightInRaces(this));
  // Reset removes both handlers; until then _isInit keeps Update from running Init again and
  // adding them twice.
  RaceEndController::onRaceFinish.Add(this, &GlobalEvents::OnRaceStop);
  RaceEndController::onResultKnown.Add(this, &GlobalEvents::OnRaceStop);  // some wins count only now
}

void GlobalEvents::InitEvents() {
  Release();
  for (const GlobalEventRow& row : GlobalEventManager::ActiveEventsData())
    _events.push_back(CreateEvent(row));
  _deferredEvents = GlobalEventManager::DeferredActivateEventsData();
}

void GlobalEvents::Release() {
  for (const auto& event : _events) event->Destroy();
  _events.clear();
}

// Doesn't call Destroy on the events, whereas Release does. With _isInit false the next Update
// builds the lists again from the schedule.
void GlobalEvents::Reset() {
  _events.clear();
  _deferredEvents.clear();
  _isInit = false;
  _midnights.Stop();
  RaceEndController::onRaceFinish.Remove(this, &GlobalEvents::OnRaceStop);
  RaceEndController::onResultKnown.Remove(this, &GlobalEvents::OnRaceStop);
}

std::unique_ptr<UniqueGlobalEvent> GlobalEvents::CreateEvent(GlobalEventRow row) {
  auto event = std::make_unique<UniqueGlobalEvent>();
  event->Init(std::move(row));
  return event;
}

void GlobalEvents::AdoptNewRows() {
  const auto hasEnded = [](const GlobalEventRow& row) {
    return GlobalEventManager::TimeUntilEventEnds(row) == GlobalEventManager::ZeroTime;
  };
  for (GlobalEventRow row : RemotePrefabsManager::Prefabs().globalEvents) {
    // A held row blocks a configured one with the same id until it has ended. So a row that is
    // still running keeps its own dates when the configuration changes, while the next round is
    // adopted after the end of the last. Rows pushed here count at once: of two new rounds with
    // one id, the first is adopted and the second waits.
    const auto standsFor = [&](const GlobalEventRow& held) { return held->id == row->id && !hasEnded(held); };
    if (!hasEnded(row) && std::ranges::none_of(_deferredEvents, standsFor) &&
        std::ranges::none_of(_events, standsFor, &UniqueGlobalEvent::Data))
      _deferredEvents.push_back(row);
  }
}

void GlobalEvents::UpdateDeferredEvents() {
  // Runs from the back, so that erasing an entry moves just those already visited: with three rows
  // i is 2, 1, 0.
  for (size_t i = _deferredEvents.size(); i-- > 0;) {
    if (!GlobalEventManager::EventIsActive(_deferredEvents[i])) continue;
    _events.push_back(CreateEvent(_deferredEvents[i]));
    _deferredEvents.erase(_deferredEvents.begin() + std::ptrdiff_t(i));
  }
}

void GlobalEvents::UpdateActiveEvents() {
  for (size_t i = _events.size(); i-- > 0;) {
    if (_events[i]->IsActive()) {
      _events[i]->Update();
    } else {
      _events[i]->Destroy();
      _events.erase(_events.begin() + std::ptrdiff_t(i));
    }
  }
}

void GlobalEvents::SaveToProfile() {
  GlobalEventManager::Halloween().Bingo().SaveToProfile();
  for (const auto& event : _events) event->Bingo().SaveToProfile();
}

// Some tasks count at the same notification, and later than this.
void GlobalEvents::OnRaceStop() {
  CoroutineStarter::InvokeAfterFrames(this, 1, [this] { SaveToProfile(); });
}

// --- the running events ---

Ref<UniqueGlobalEvent> GlobalEvents::GetEvent(schema::GlobalEvent id) const {
  for (const auto& event : _events)
    if (event->Id() == id) return event.get();
  return {};
}

Ref<UniqueGlobalEvent> GlobalEvents::FirstActiveEvent() const {
  for (const auto& event : _events)
    if (!GlobalEventManager::IsSeasonal(event->Data())) return event.get();
  return {};
}

Ref<UniqueGlobalEvent> GlobalEvents::FirstActiveAndCurrentEvent() const {
  // An event with just its shop open is passed over unless the player holds a currency that the
  // shop takes.
  for (const auto& event : _events)
    if (!GlobalEventManager::IsSeasonal(event->Data()) &&
        (!event->IsActiveOnlyShop() || GlobalEventManager::HaveCurrency(event->Data())))
      return event.get();
  return {};
}

void GlobalEvents::OpenActiveEventHUB() const {
  GlobalEventScreens& screens = Upward<GlobalEventScreens>::Get();
  if (const Ref<UniqueGlobalEvent> current = FirstActiveAndCurrentEvent()) {
    const schema::UniqueEvent unique = GameEventsManager::Global2UniqueEvent(current->Id());
    for (const GameEventPtr& gameEvent : GameEventsManager::Instance()->GetEventsHUB())
      if (gameEvent->EventPrefab()->globalEvent == unique) return screens.OpenEventsScreen(gameEvent->Id());
  }
  screens.OpenEventsScreen({});
}

// --- the exchange of leftovers ---

void GlobalEvents::AutoConvertCurrency() {
  // While requests are on their way the balances may still be the old ones, and a second batch
  // would offer them again.
  if (!_isInit || _autoConvertCountRequests >= 1 || !RemotePrefabsManager::Prefabs().globalEventShop.IsSet())
    return;
  const auto exchanges = DueExchanges();
  if (exchanges.empty()) return;

  const std::function<void()> closeWaitPopup = Upward<GlobalEventScreens>::Get().ShowWaitPopup();
  AnalyticEventContentUnlock::BeforeSpecialEventEnds();
  const auto received = std::make_shared<schema::Map<schema::TCashType, int>>();
  // Set to the full number before the first request goes out. With two exchanges the first
  // completion leaves 1 and returns; the second reaches 0, closes the popup and shows the sum.
  _autoConvertCountRequests = int(exchanges.size());
  for (const auto& rate : exchanges) {
    // Kept for the callback, as the reply to another exchange may have replaced the profile by
    // then.
    const int balance = GlobalEventManager::GetCurrency(rate->fromCurrency);
    server::GEExchange({.fromCurrency = rate->fromCurrency,
                        .toCurrency = rate->toCurrency,
                        .amount = balance,
                        .event = rate->event})
        .OnResult(this,
                  [=](const schema::TGEExchangeResponse& reply) {
                    // A refused exchange adds nothing. Otherwise a balance of 8 at a rate of 0.5
                    // adds 4.
                    if (reply.code != schema::TGEBuyResponseCode::ok) return;
                    (*received)[rate->toCurrency] += RoundToInt(float(*rate->rate) * float(balance));
                    Profile::Instance()->SetServerProfileFromServer(reply.serverProfile);
                  })
        .OnComplete(this, [this, received, closeWaitPopup] {
          if (--_autoConvertCountRequests > 0) return;
          closeWaitPopup();
          ShowReceivedCurrency((*received)[schema::TCashType::Gear], (*received)[schema::TCashType::Coin]);
        });
  }
}

void GlobalEvents::ShowReceivedCurrency(int gears, int coins) {
  GlobalEventScreens& screens = Upward<GlobalEventScreens>::Get();
  if ((gears < 1 && coins < 1) || screens.IsEventEndingRewardOpen()) return;
  // Gears go first, and one currency is shown: with 3 gears and 5 coins the screen gets 3 gears.
  screens.ShowEventEndingReward(gears > 0 ? "Gear" : "Coin", gears > 0 ? gears : coins);
  AnalyticEventContentUnlock::PickUpSpacialEventEndReward();
}

}  // namespace zr
