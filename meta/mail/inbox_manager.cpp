/*
 * Fetches and claims the mails that the inbox does not show. The claiming runs as a coroutine that
 * alternates between asking for unread race rewards and marking the first one as read, until the
 * server returns none or too many rounds have failed.
 */
#include "meta/mail/inbox_manager.h"

#include <set>

#include "foundation/time/coroutine_starter.h"
#include "platform/core/log.h"
#include "schema/types/mail.h"
#include "server/calls/social_calls.h"
#include "server/facade/call_outcome.h"

namespace zr {

template struct Registered<InboxManager>;

namespace {

// Claims one mail a round until the server has none left. A mail that comes again counts as a failed round.
Routine ClaimLeftRaceRewards(std::function<void()> onComplete) {
  constexpr int mostFailedRounds = 3;
  std::set<std::string> triedIds;
  for (int failures = 0; failures < mostFailedRounds;) {
    const auto unread = OutcomeOf(InboxManager::Utils::GetOnlineRaceReward());
    co_await For(unread);
    if (!unread->reply) {
      failures++;
      continue;
    }
    if (unread->reply->mails.empty()) break;
    const std::string id = unread->reply->mails->front()->id;
    // A mail whose claim keeps failing is sent four times: the first round is free and the next
    // three count as failures. Without this the loop would never end on such a mail.
    if (!triedIds.insert(id).second) failures++;
    const auto marked = OutcomeOf(InboxManager::Utils::MarkMailAsRead(id));
    co_await For(marked);
    // A failed claim is not counted here, as the mail then turns up again in the next round.
    if (marked->reply) LogInfo("Mark unread mail as read::{0}", id);
  }
  onComplete();
}

}  // namespace

ServerCall<schema::TUnreadMailResponse> InboxManager::Utils::GetOnlineRaceReward() {
  return server::GetUnreadMail({.type = schema::MailType::OnlineRaceReward});
}

ServerCall<schema::TUnreadMailResponse> InboxManager::Utils::GetSubscriptionDailyReward() {
  return server::GetUnreadMail({.type = schema::MailType::SubscriptionDailyReward});
}

ServerCall<schema::TMarkMailReadResponse> InboxManager::Utils::MarkMailAsRead(const std::string& mailId) {
  return server::MarkMailAsRead(mailId).OnResult([](const schema::TMarkMailReadResponse& reply) {
    if (reply.ok) server::UseServerHalfIfSet::Handle(reply);
  });
}

void InboxManager::Utils::ValidateOnlineRaceReward(std::function<void()> onComplete) {
  CoroutineStarter::StartOn(Instance(), ClaimLeftRaceRewards(std::move(onComplete)));
}

}  // namespace zr
