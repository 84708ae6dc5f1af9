/*
 * Configures and starts the attribution SDK, then passes the link data it calls back with to the
 * deep-link component. Events go out through a static method that needs a living service. A
 * separate component listens to the age gate and waits, frame by frame, until the profile and the
 * service are both ready before it sends its one event.
 */
#include "services/attribution/attribution_service.h"

#include "foundation/scenes/deep_link_manager.h"
#include "platform/core/application.h"
#include "platform/core/log.h"
#include "server/profile/profile.h"
#include "services/analytics/analytics.h"
#include "services/analytics/analytics_service.h"
#include "services/upward/age_gate.h"

namespace zr {

// Made here and not in OnStarted, because the SDK may call back during Start and the handlers use
// this component.
void AttributionService::OnCreated() { _deepLinking = Object().Add<AttributionDeepLinking>(); }

void AttributionService::OnStarted() {
  AttributionSdk& sdk = Outside<AttributionSdk>::Get();
  // The id is set only if the device may be identified, and before Start.
  if (AnalyticsService::MayIdentifyDevice()) sdk.SetCustomerUserId(AnalyticsService::DeviceId());
  if (isDebug) {
    if (emulateDeepLink)
      _deepLinking->EmulateDeepLink([this](const auto& data) { OnConversionDataSuccess(data); });
    LogInfo("AttributionService: debug mode");
    sdk.SetIsDebug(true);
  }
  sdk.SetCollectHardwareIds(false);  // before the start, which would report them
  // The receiver can be called before Start returns: the local SDK reports its failure right here,
  // while _inited is still false.
  sdk.Start(devKey, Application::identifier, {this, Life()});
  _inited = true;
  LogInfo("AttributionService: started");
}

void AttributionService::TrackRichEvent(std::string_view name, const AttributionSdk::Values& values) {
  // Without a service the event is dropped, not queued, so a caller that must not lose it waits
  // for IsInited first.
  if (!Instance()) return;
  LogInfo("AttributionService: event '{0}' = {1}", name,
          Analytics::ToStringExt(Json::Object(values.begin(), values.end())));
  Outside<AttributionSdk>::Get().SendEvent(name, values);
}

void AttributionService::OnConversionDataSuccess(const std::string& data) {
  LogInfo("AttributionService: received {0}", data);
  _deepLinking->ProcessConversionData(data);
}

void AttributionService::OnConversionDataFail(const std::string& error) {
  LogInfo("AttributionService: {0}", error);
}

void AttributionService::OnInviteLinkGenerated(const std::string& link) {
  LogInfo("AttributionService: generated invite link {0}", link);
}

bool AttributionService::IsSafeStoreLink(std::string_view link) { return link.starts_with("https://"); }

void AttributionService::OnOpenStoreLinkGenerated(const std::string& link) {
  LogInfo("onOpenStoreLinkGenerated:: generated store link {0}", link);
  if (IsSafeStoreLink(link))
    Application::OpenWebPage(link);
  else
    LogWarning("AttributionService: only https links are opened");
}

void AttributionService::Describe(FieldTable& table) {
  table.Field("devKey", &AttributionService::devKey)
      .Field("isDebug", &AttributionService::isDebug)
      .Field("emulateDeepLink", &AttributionService::emulateDeepLink);
}
template struct Registered<AttributionService>;

void AgeGateAttribution::OnCreated() { AgeGate::onSetAge.Add(this, &AgeGateAttribution::OnSetAge); }

void AgeGateAttribution::OnSetAge() {
  // A wait still running from an earlier age is ended, so two quick changes don't leave two
  // routines that both send.
  _send.Stop();
  _send = StartRoutine(SendWhenReady());
}

Routine AgeGateAttribution::SendWhenReady() {
  // The age is looked at in the next frame at the earliest, even if it is already checked.
  do co_await NextFrame();
  while (!Profile::IsAgeChecked());
  if (Profile::IsChild()) co_return;  // their game has no such service
  while (!AttributionService::IsInited()) co_await NextFrame();
  AttributionService::TrackRichEvent("AgeGateCompleted", {{"playerTag", Analytics::PlayerTag()}});
}
template struct Registered<AgeGateAttribution>;

}  // namespace zr
