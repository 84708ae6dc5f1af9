/*
 * Stands in for the suite on the local machine: settings are read from a content file into
 * _fetched and take effect only when activated into _active. Events are written to the journal
 * once collection is on.
 */
#include "services/backend/backend_suite.h"

#include "platform/content/resources.h"
#include "platform/core/json.h"
#include "platform/core/log.h"
#include "platform/scene/world.h"
#include "services/analytics/analytics_journal.h"

namespace zr {

Promise<BackendSuite::DependencyStatus> BackendSuite::Local::CheckAndFixDependencies() {
  return Promise<DependencyStatus>::Resolved(DependencyStatus::Available);
}

Promise<std::string> BackendSuite::Local::GetInstallationToken() {
  return Promise<std::string>::Rejected(std::runtime_error("There is no installation token on this machine"));
}

// The answer comes a frame later, so that here too a request hands out what earlier ones have fetched.
Promise<BackendSuite::Fetch> BackendSuite::Local::FetchSettings() {
  constexpr std::string_view file = "settings/remote_settings.json";
  Fetch fetch;
  try {
    const Json settings = Json::Parse(Resources::ReadFile(file).value_or(""));
    // Cleared only after the parse, so a file that can't be parsed leaves the earlier fetched
    // values in place.
    _fetched.clear();
    // Text is kept without quotes, other values as their JSON text: 5 becomes "5".
    for (const auto& [key, value] : settings.Members())
      _fetched[key] = value.IsText() ? value.AsText() : value.Write();
  } catch (const JsonError& error) {
    LogError("content/{0}: {1}", file, error.what());
    fetch = {Outcome::Faulted, Fetch::Status::Failed};
  }
  Promise<Fetch> answer;
  World::Post([answer, fetch] { answer.Resolve(fetch); });
  return answer;
}

Promise<bool> BackendSuite::Local::ActivateSettings() {
  // The exchange copies _fetched into _active and returns the old values, so a second activation
  // without a new fetch gives false.
  return Promise<bool>::Resolved(std::exchange(_active, _fetched) != _fetched);
}

void BackendSuite::Local::LogEvent(std::string_view name, const TextValues& parameters) {
  // Events logged before collection is switched on are lost, not kept for later.
  if (!_collectsAnalytics) return;
  Json event = Json::Object(parameters.begin(), parameters.end());
  event.Set("event_name", name);
  AnalyticsJournal::Append("app_analytics", event);
}

Promise<BackendSuite::Completion> BackendSuite::Local::RequestPushPermission() {
  // The promise resolves although the request failed: the failure is in the outcome, so the
  // caller's Then handler still runs.
  return Promise<Completion>::Resolved(
      Completion{Outcome::Faulted, {{0, "Push messages are not available"}}});
}

}  // namespace zr
