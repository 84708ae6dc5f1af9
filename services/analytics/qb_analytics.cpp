/*
 * Wraps an event as a message with one record, starts a coroutine that posts it, and logs a
 * failure when the answer comes. AddEvent turns the event into text before the coroutine starts,
 * so the caller's Json may go away while the request runs.
 */
#include "services/analytics/qb_analytics.h"

#include "foundation/time/coroutine_starter.h"
#include "platform/core/log.h"
#include "platform/network/http.h"
#include "services/analytics/analytic_settings.h"

namespace zr {

void QBAnalytics::AddEvent(std::string_view table, const Json& event) {
  if (AnalyticSettings::Instance().restAddress.empty()) return;
  CoroutineStarter::StartCoroutine(
      SendAsync(MakeSendingData(event).Write(), std::string(table), isEnableLogs));
}

Json QBAnalytics::MakeSendingData(const Json& event) {
  return Json::Object{{"records", Json::Array{Json(Json::Object{{"value", event}})}}};
}

// The texts are taken by value because the coroutine outlives the call that starts it, and
// references would dangle.
Routine QBAnalytics::SendAsync(std::string json, std::string table, bool logSuccess) {
  const AnalyticSettings& settings = AnalyticSettings::Instance();
  // The table "_prod" gives the path /topics/zoomrails_prod_0_1.
  const std::string url = Format("{0}/topics/{1}{2}{3}", settings.restAddress, topic, table, version);
  const auto call =
      SendHttp({.url = url,
                .method = "POST",
                .headers = {{"Content-Type", "application/vnd.kafka.json.v2+json"},
                            {"Accept", "application/vnd.kafka.v2+json"},
                            {"Authorization", Format("Basic {0}", settings.authorizationBasic)}},
                .body = json});
  co_await For(call);
  const HttpResponse& response = call->Response();
  if (!response.IsSuccess()) {
    // The request's own error text comes first; a bare status 500 is logged as "HTTP 500". The
    // headers stay out of the message, as they carry the authorization.
    const std::string error = response.error.empty() ? Format("HTTP {0}", response.status) : response.error;
    LogError("<b>QB Analytics</b> Url: {0}\nError: {1}\nResponse: {2}\nJSON: {3}", url, error, response.body,
             json);
  } else if (logSuccess) {
    LogInfo("<b>QB Analytics</b>: Form '{0}' upload complete!\nJSON: {1}", url, json);
  }
}

}  // namespace zr
