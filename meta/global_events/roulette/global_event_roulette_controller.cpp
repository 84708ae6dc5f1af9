/*
 * Makes a roulette object on request and decides whether the roulettes deserve a badge, with the
 * help of one session flag that GlobalEventRoulette::Draw sets.
 */
#include "meta/global_events/roulette/global_event_roulette_controller.h"

#include "meta/global_events/roulette/global_event_roulette.h"
#include "platform/core/world_state.h"

namespace zr {
namespace {

struct RouletteSession {
  bool hasRolled = false;
};

}  // namespace

bool& GlobalEventRouletteController::RollRouletteInThisSession() {
  return WorldState<RouletteSession>().hasRolled;
}

std::shared_ptr<IGlobalEventRoulette> GlobalEventRouletteController::GetRoulette(int index) const {
  // Tested first because the GlobalEventRoulette constructor throws when the settings are missing.
  if (!_globalEventPrefab || !GlobalEventRoulette::GetSettings(_globalEventPrefab->eventId, index))
    return nullptr;
  return std::make_shared<GlobalEventRoulette>(index, _globalEventPrefab);
}

// One flag serves both roulettes: a single draw on either removes the affordable single draw as a
// reason for both.
bool GlobalEventRouletteController::HasNotification() const {
  for (const auto& roulette : {GetRoulette(0), GetRoulette(1)})
    if (roulette && (roulette->HasFreeAttempt() || roulette->IsEnoughTickets(true) ||
                     (!RollRouletteInThisSession() && roulette->IsEnoughTickets(false))))
      return true;
  return false;
}

}  // namespace zr
