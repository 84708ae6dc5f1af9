#pragma once

#include <functional>
#include <string>

#include "foundation/startup/singletons.h"
#include "schema/types/mail_calls.h"
#include "server/facade/server_call.h"

namespace zr {

// The mails that bypass the inbox: the rewards of league races and of subscriptions. It lives with a scene, and so does
// the work that it starts.
class InboxManager : public SingletonDestructible<InboxManager> {
 public:
  struct Utils {
    static ServerCall<schema::TUnreadMailResponse> GetOnlineRaceReward();
    static ServerCall<schema::TUnreadMailResponse> GetSubscriptionDailyReward();
    // Claims its attachment, with the current car for parts that fit every car. The profile takes the new server half.
    static ServerCall<schema::TMarkMailReadResponse> MarkMailAsRead(const std::string& mailId);
    // Claims every race reward that was left unclaimed. It gives up after a few failures, and always calls back.
    static void ValidateOnlineRaceReward(std::function<void()> onComplete);
  };
};

}  // namespace zr
