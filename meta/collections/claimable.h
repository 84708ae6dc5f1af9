#pragma once

#include <functional>

#include "platform/core/log.h"
#include "server/facade/server_call.h"

namespace zr {

// An element of the collections that gives collector points and a bonus when the player claims it.
class IClaimable {
 public:
  virtual ~IClaimable() = default;
  virtual bool CanBeClaimed() const = 0;
};

// How a claim ends: with one of the first two, then the third. Each may be empty. None of them runs when there was
// nothing to claim.
struct ClaimCallbacks {
  std::function<void()> onSuccess, onFail, onComplete;

  void End(bool isAccepted) const {
    if (const auto& outcome = isAccepted ? onSuccess : onFail) outcome();
    if (onComplete) onComplete();
  }
};

// `accept` judges the reply, whose profile is the player's by then, and changes the model. The model may have been
// rebuilt since the claim was sent, so it has to look its element up again and may find it claimed already.
template <class Reply, class Accept>
void AwaitClaim(const Living* owner, const ServerCall<Reply>& call, ClaimCallbacks callbacks, Accept accept) {
  call.OnResult(owner, [callbacks, accept](const Reply& reply) { callbacks.End(accept(reply)); })
      .OnError(owner, [callbacks](const std::exception& error) {
        LogError("OnClaimFailed! {0}", error.what());
        callbacks.End(false);
      });
}

}  // namespace zr
