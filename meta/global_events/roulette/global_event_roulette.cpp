/*
 * Answers questions about one roulette of a global event and sends its draws to the server. The
 * constructor fixes the settings record, while the player's side, the attempt counts and free
 * tries, is fetched through GetState for each question, so a new profile shows at once. The static
 * methods take an event or a settings record and work without an instance.
 */
#include "meta/global_events/roulette/global_event_roulette.h"

#include <algorithm>
#include <stdexcept>

#include "foundation/containers/lists.h"
#include "foundation/time/calendar.h"
#include "meta/global_events/engine/global_event_manager.h"
#include "meta/global_events/roulette/global_event_roulette_controller.h"
#include "platform/core/log.h"
#include "schema/enumerations/global_events.h"
#include "schema/find_record.h"
#include "schema/types/global_events_calls.h"
#include "schema/types/prefabs.h"
#include "server/calls/event_calls.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/profile/profile.h"

namespace zr {

// The fields are initialised in the order the class declares them, so _globalEventPrefab is filled
// before GetSettings reads it. Declaring _settingsPrefab above it would break this.
GlobalEventRoulette::GlobalEventRoulette(int index, GlobalEventRow event)
    : _rouletteIndex(index),
      _globalEventPrefab(std::move(event)),
      _settingsPrefab(GetSettings(_globalEventPrefab->eventId, index)) {
  if (!_settingsPrefab) throw std::out_of_range("The event has no such roulette");
  _rouletteId = _settingsPrefab->id;
}

std::shared_ptr<schema::TGERouletteSettings> GlobalEventRoulette::GetSettings(schema::GlobalEvent event,
                                                                              int index) {
  return At(FindRecords(RemotePrefabsManager::Prefabs().globalEventsRoulette,
                        &schema::TGERouletteSettings::event, event),
            index);
}

// Missing settings, event state or roulette entry all end in a default state, so callers need no
// null check.
schema::TPlayerRouletteState GlobalEventRoulette::GetState(schema::GlobalEvent event, int index) {
  const auto settings = GetSettings(event, index);
  const auto ofEvent = Profile::Server().geState[event];
  const auto state = settings && ofEvent ? ofEvent->roulette[*settings->id] : nullptr;
  return state ? *state : schema::TPlayerRouletteState{};
}

RoulettePrizes GlobalEventRoulette::Prizes() const {
  return {*_settingsPrefab->commonRewards, *_settingsPrefab->goodRewards, *_settingsPrefab->bestRewards};
}

// The price is per draw: at a price of 5 and 10 multi draws, 50 is enough and 49 is not. The
// 64-bit count also makes the product 64 bits wide.
bool GlobalEventRoulette::IsEnoughTickets(const schema::TGERouletteSettings& settings, bool multi) {
  const int64_t draws = multi ? *settings.multiDrawAttempts : 1;
  return GlobalEventManager::GetCurrency(settings.currency) >= settings.price * draws;
}

bool GlobalEventRoulette::IsEnoughTickets(bool multi) const {
  return (!multi && HasFreeAttempt()) || IsEnoughTickets(*_settingsPrefab, multi);
}

// all_of holds for an empty list, so a player with no recorded try has the attempt. A try taken at
// 1000 blocks it until 87400.
bool GlobalEventRoulette::HasFreeAttempt() const {
  const schema::TPlayerRouletteState state = State();
  return _rouletteIndex == 0 && std::ranges::all_of(*state.freeTriesTimestamp, [](int64_t taken) {
           return taken + secondsPerDay <= UnbiasedTime::ToUnixSeconds();
         });
}

GlobalEventRoulette::Rewards GlobalEventRoulette::GetUncommonRewards(const Rewards& rewards) const {
  Rewards uncommon = rewards;
  std::erase_if(uncommon, [this](const std::string& reward) { return GetStarsForReward(reward) == 0; });
  return uncommon;
}

// The handlers copy the callbacks and don't use this object, so the roulette may be dropped before
// the reply comes.
void GlobalEventRoulette::Draw(int amount, OnDrawn onSuccess, std::function<void()> onFail) const {
  server::GEDrawRoulette({.rouletteId = _rouletteId,
                          .count = amount,
                          .event = _globalEventPrefab->eventId,
                          .useFreeTry = amount == 1 && HasFreeAttempt()})
      .OnResult([=](const schema::TGEDrawRouletteResponse& reply) {
        if (reply.result != schema::TRouletteDrawCode::success) return onFail();
        // Set before onSuccess, so a badge queried from that callback already sees it. Free single
        // draws count too.
        if (amount == 1) GlobalEventRouletteController::RollRouletteInThisSession() = true;
        onSuccess(reply);
      })
      .OnError([onFail](const std::exception& error) {
        LogError("Roulette draw failed: {0}", error.what());
        onFail();
      });
}

}  // namespace zr
