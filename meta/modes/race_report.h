#pragma once

#include <functional>
#include <memory>

#include "foundation/upward/game_server_link.h"
#include "meta/modes/start_request.h"
#include "server/calls/race_calls.h"
#include "services/upward/task_toasts.h"

namespace zr {

// Whether a report that failed may still count later: it got no answer, or the server was being looked after.
inline bool MayStillCount(const std::exception& error) {
  const schema::TRpcException* refusal = RefusalOf(error);
  return !refusal || refusal->errorCode == schema::TRpcErrorCode::MAINTENANCE;
}

// Reports a race that is over. A report that may still count is sent again after the next synchronisation, so that a race
// which was won isn't lost with the connection. `onReply` hears the answer, whenever it comes; what the caller adds to
// the returned call is about the first attempt alone. The server takes each race once, and only until the next begins.
template <class Method, class Handler>
ServerCall<typename Method::Response> ReportRace(const Method& method, typename Method::Request request,
                                                 const Living* owner, Handler onReply) {
  if (!request.tasksResult) request.tasksResult = server::GetOwnTasksResult();  // the next scene forgets them
  StartRequest::Current().Withdraw();
  const ServerCall<typename Method::Response> call = method(request);
  call.OnResult(owner, onReply).OnError(owner, [=](const std::exception& error) {
    // Such as a race of an event that ended while the player paused for hours.
    if (!MayStillCount(error))
      return Upward<TaskToasts>::Get().ShowMessage("Your last race came too late to count.", true);
    const auto token = std::make_shared<Notification<>::Token>();
    *token = GameServerLink::onSyncSuccess.Add(owner, [=] {
      GameServerLink::onSyncSuccess.Remove(*token);
      ReportRace(method, request, owner, onReply).OnResult([] {
        Upward<TaskToasts>::Get().ShowMessage("Your last race has been counted.", true);
      });
    });
  });
  return call;
}

}  // namespace zr
