/*
 * Loads the analytics settings on first use and keeps them in the world state, so later calls to
 * Instance return the same object.
 */
#include "services/analytics/analytic_settings.h"

#include "platform/core/log.h"
#include "platform/core/world_state.h"

namespace zr {

AnalyticSettings& AnalyticSettings::Instance() {
  auto& settings = WorldState<std::shared_ptr<AnalyticSettings>>();
  if (!settings) settings = Resources::Load<AnalyticSettings>("settings/analytics");
  if (!settings) {
    LogError("Couldn't load AnalyticSettings asset!");
    // Kept like a loaded asset, so a missing file is logged once and not at each call.
    settings = std::make_shared<AnalyticSettings>();
  }
  return *settings;
}

float AnalyticSettings::DelayBetweenUploadings() const {
  constexpr float defaultSeconds = 5;
  // A negative value passes through; only 0 is replaced, by 5 seconds.
  return delayBetweenUploadings == 0 ? defaultSeconds : delayBetweenUploadings;
}

void AnalyticSettings::Describe(FieldTable& fields) {
  fields.Field("delayBetweenUploadings", &AnalyticSettings::delayBetweenUploadings)
      .Field("writeOnlyApiKey", &AnalyticSettings::writeOnlyApiKey)
      .Field("encryptionKey", &AnalyticSettings::encryptionKey)
      .Field("restAddress", &AnalyticSettings::restAddress)
      .Field("authorizationBasic", &AnalyticSettings::authorizationBasic)
      .Field("journalBytes", &AnalyticSettings::journalBytes);
}
template struct Registered<AnalyticSettings>;

}  // namespace zr
