#pragma once

#include <functional>
#include <memory>

#include "foundation/time/late_callback.h"
#include "meta/modes/start_request.h"
#include "server/calls/race_calls.h"
#include "services/upward/task_toasts.h"

namespace zr {

// Whether a report that failed may still count later: it got no answer, or the server was being looked after.
inline bool MayStillCount(const std::exception& error) {
  const schema::TRpcException* refusal = RefusalOf(error);
  return !refusal || refusal->errorCode == schema::TRpcErrorCode::MAINTENANCE;
}

inline void TellOfLateRace(bool counts) {
  Upward<TaskToasts>::Get().ShowMessage(
      counts ? "Your last race has been counted." : "Your last race came too late to count.", true);
}

// The campaign refuses by a code, the others by an error.
bool IsRefusal(const auto& reply) {
  if constexpr (requires { reply.code; }) return int(*reply.code) != 0;
  return false;
}

// Reports a race that is over. A report that may still count is sent again later, so that a race which was won isn't lost
// with the connection. `onReply` hears the answer, whenever it comes; what the caller adds to the returned call is about
// the first attempt alone. The server takes each race once, and only until the next begins.
template <class Method, class Handler>
ServerCall<typename Method::Response> ReportRace(const Method& method, typename Method::Request request,
                                                 const Living* owner, Handler onReply) {
  using Reply = typename Method::Response;
  if (!request.tasksResult) request.tasksResult = server::GetOwnTasksResult();  // the next scene forgets them
  StartRequest& starts = StartRequest::Current();
  starts.Withdraw();
  const std::function<void(const Reply&)> onLateReply = LateCallback<const Reply&>(owner, onReply);
  const ServerCall<Reply> call = method(request);
  call.OnResult(owner, onReply).OnError(&starts, [=, &starts](const std::exception& error) {
    // Such as a race of an event that ended while the player paused for hours.
    if (!MayStillCount(error)) return TellOfLateRace(false);
    starts.KeepReport([=, &starts](const std::function<void(bool)>& onEnd) {
      ReportRace(method, request, &starts, onLateReply)
          .OnResult([onEnd](const Reply& reply) {
            TellOfLateRace(!IsRefusal(reply));
            onEnd(true);
          })
          .OnError([onEnd](const std::exception& failure) { onEnd(!MayStillCount(failure)); });
    });
  });
  return call;
}

}  // namespace zr
