#include "ui/screens/global_events/bingo/bingo_claims.h"

#include "meta/global_events/bingo/global_event_bingo.h"
#include "platform/core/log.h"
#include "schema/types/global_events_calls.h"
#include "schema/types/seasonal_event_calls.h"
#include "server/calls/event_calls.h"
#include "services/events/progress/analytic_event_content_unlock.h"

namespace zr {

void ClaimBingoReward(const GlobalEventBingo& board, const std::string& type, const Living* owner,
                      std::function<void(bool granted)> onEnd) {
  AnalyticEventContentUnlock::SpecialEvent::Global::BeforePickUp();
  server::GEBingoCollectReward({.event = board.Event(), .type = type})
      .OnResult(owner,
                [onEnd](const schema::TGEBingoRewardResponse& reply) {
                  onEnd(reply.code == schema::TGEBingoRewardResponseCode::ok);
                })
      .OnError(owner, [onEnd] { onEnd(false); });
}

void ClaimSeasonalBingoReward(const std::string& type, const Living* owner,
                              std::function<void(bool granted)> onEnd) {
  LogInfo("====>>>>>Collection halloween bingo reward: {0}", type);
  AnalyticEventContentUnlock::SpecialEvent::Global::BeforePickUp();
  server::HalloweenBingoCollectReward({.rewardType = type})
      .OnResult(owner,
                [onEnd](const schema::TBingoResponse& reply) {
                  onEnd(reply.result == schema::TBingoCode::success);
                })
      .OnError(owner, [onEnd] { onEnd(false); });
}

}  // namespace zr
