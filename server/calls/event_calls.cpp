/*
 * Logs the day and type of a task, or the id of an investment, from the request, which stays
 * unchanged.
 */
#include "server/calls/event_calls.h"

#include "schema/types/seasonal_event_calls.h"

namespace zr::server {

void AnnounceTask(schema::THalloweenRewardTaskRequest& request) {
  LogInfo("Halloween invest reward task::{0}::{1}", *request.day, *request.type);
}

void AnnounceInvestment(schema::THalloweenRewardInvestmentRequest& request) {
  LogInfo("Halloween invest reward task id::{0}", *request.id);
}

}  // namespace zr::server
