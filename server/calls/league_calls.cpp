/*
 * Collects daily task rewards through one server method with two forms of request, and turns a
 * refused trial task into an exception.
 */
#include "server/calls/league_calls.h"

#include "schema/types/seasons_calls.h"
#include "schema/types/tasks_calls.h"

namespace zr::server {

ServerCall<schema::TGetDailyTaskRewardResponse> CollectDailyTask(const std::string& id) {
  return ServerMethod<TRpcMethod::get_daily_task_reward, PlayerWaits, UseServerHalfOnSuccess>()(
      {.collectSet = false, .id = id});
}

// Sends no id; collectSet alone tells this request from the one for a single task.
ServerCall<schema::TGetDailyTaskRewardResponse> CollectRewardByAllDailyTask() {
  return ServerMethod<TRpcMethod::get_daily_task_reward, PlayerWaits, UseServerHalfOnSuccess>()(
      {.collectSet = true});
}

// Result 0 passes; another value, such as 3, is logged and thrown as ReplyRefused.
void RefuseTrialTask(const schema::TGetTrialTaskRewardResponse& reply) {
  if (int(*reply.result) == 0) return;
  LogError("Can not Collect Trial Task! Code: {0}", *reply.result);
  throw ReplyRefused();
}

}  // namespace zr::server
