/*
 * Holds the suite's analytics switch and its link subscription back until BackendInitializer finds
 * the suite available. Events themselves are passed on without that wait.
 */
#include "services/backend/app_analytics.h"

#include "platform/core/log.h"
#include "services/backend/backend_initializer.h"

namespace zr {

void AppAnalytics::TrackRichEvent(std::string_view name, const TextValues& values) {
  Outside<BackendSuite>::Get().LogEvent(name, values);
}

void AppAnalytics::OnStarted() {
  BackendInitializer::RunAfterInit(this,
                                   [] { Outside<BackendSuite>::Get().SetAnalyticsCollectionEnabled(true); });
}

void DynamicLinks::OnStarted() {
  BackendInitializer::RunAfterInit(this, [this] {
    // Subscribes only once the suite is ready; each new link replaces the one kept before.
    Outside<BackendSuite>::Get().onDynamicLinkReceived.Add(this, [this](const std::string& link) {
      LogInfo("DynamicLinks: Received dynamic link {0}", link);
      _lastLink = link;
    });
  });
}

template struct Registered<AppAnalytics>;
template struct Registered<DynamicLinks>;

}  // namespace zr
