/*
 * Serves the two seasonal roulettes by choosing, for each question, between the pumpkin and the
 * ghost fields of the configuration and the profile. The board itself comes from RoulettePrizes
 * and is then adapted to the seasonal cell type. The class keeps no state, so an answer changes as
 * soon as the configuration or the profile does, and Draw reports its outcome through the
 * callbacks alone.
 */
#include "meta/global_events/roulette/halloween_roulette_controller.h"

#include "meta/global_events/seasonal/halloween_event.h"
#include "platform/core/log.h"
#include "schema/enumerations/global_events.h"
#include "schema/types/prefabs.h"
#include "schema/types/seasonal_event.h"
#include "schema/types/seasonal_event_calls.h"
#include "server/calls/event_calls.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/profile/profile.h"

namespace zr {
namespace {

// Looked up again on each call, so a replaced configuration is picked up. Don't store the
// reference.
const schema::THalloweenSettings& SeasonalSettings() {
  return *RemotePrefabsManager::Prefabs().halloweenSettings;
}

}  // namespace

RoulettePrizes HalloweenRouletteController::Prizes(RouletteType type) {
  const schema::THalloweenSettings& settings = SeasonalSettings();
  if (type == RouletteType::pumpkin)
    return {*settings.pRouletteFillerGroup, *settings.pRouletteGoodGroup, *settings.pRouletteBestGroup};
  return {*settings.gRouletteFillerGroup, *settings.gRouletteGoodGroup, *settings.gRouletteBestGroup};
}

auto HalloweenRouletteController::GetRouletteCells(RouletteType type) const -> std::vector<RouletteCell> {
  std::vector<RouletteCell> cells;
  // The prizes object is a temporary that holds references, but Board returns its cells by value
  // and the loop keeps that vector alive, so moving the cells out is fine.
  for (zr::RouletteCell& cell : Prizes(type).Board()) {
    // RoulettePrizes tells coin and gear from the rest, but the seasonal tab has a single kind of
    // currency.
    if (cell.cellType == RouletteCellTypes::EventCurrency) cell.cellType = RouletteCellTypes::Currency;
    cells.push_back({std::move(cell), type});
  }
  return cells;
}

void HalloweenRouletteController::Draw(RouletteType type, schema::TDrawAttemptType attempt, OnDrawn onSuccess,
                                       std::function<void()> onFail) const {
  // The caller asks for a plain single draw and the switch to the free one happens here. Ghost
  // draws and multi draws pass through unchanged.
  if (type == RouletteType::pumpkin && attempt == schema::TDrawAttemptType::single && HasFreeAttempt())
    attempt = schema::TDrawAttemptType::free;
  server::HalloweenRouletteTryDraw({.type = type, .attemptsType = attempt})
      .OnResult([=](const schema::TDrawRouletteResponse& reply) {
        reply.result == schema::TRouletteDrawCode::success ? onSuccess(reply) : onFail();
      })
      .OnError([onFail](const std::exception& error) {
        LogError("Seasonal roulette draw failed: {0}", error.what());
        onFail();
      });
}

// The flag in the profile decides alone; no time is compared here, unlike in GlobalEventRoulette.
bool HalloweenRouletteController::HasFreeAttempt() const {
  return !Profile::Server().halloweenInfo->freeAttemptUsed;
}

int HalloweenRouletteController::GetMaxAttemptsCount(RouletteType type) const {
  return type == RouletteType::pumpkin ? SeasonalSettings().pBestRewardConfirmedAttempts
                                       : SeasonalSettings().gBestRewardConfirmedAttempts;
}

int HalloweenRouletteController::GetCurrentBestAttemptsCount(RouletteType type) const {
  const schema::THalloweenInfo& info = *Profile::Server().halloweenInfo;
  return (type == RouletteType::pumpkin ? info.pAttempts : info.gAttempts)->best;
}

int HalloweenRouletteController::MultiDrawCount() const { return SeasonalSettings().multiDrawAttempts; }

// With a multi draw of 10, 10 tickets are enough and 9 are not. A caller that offers the free
// attempt must ask HasFreeAttempt as well.
bool HalloweenRouletteController::IsEnoughTickets(RouletteType type, bool multi) const {
  using enum schema::THalloweenCurrency;
  return HalloweenEvent::GetCash(type == RouletteType::pumpkin ? pumpkinTicket : ghostTicket) >=
         (multi ? MultiDrawCount() : 1);
}

}  // namespace zr
