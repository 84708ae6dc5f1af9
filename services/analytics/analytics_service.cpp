/*
 * Takes events from the game, adds the shared envelope, writes them to the local journal and
 * QBAnalytics, and runs the upload SDK's sessions and uploads. Events logged before the session
 * number is known wait in AnalyticsState. Starting a session raises onSessionIdChanged; once its
 * number is in the profile, SessionNumberIsSet opens the gate and logs the waiting events.
 * LogEvent then marks that there is something to upload, and OnFrame uploads when the interval has
 * passed.
 */
#include "services/analytics/analytics_service.h"

#include "foundation/settings/network_settings.h"
#include "platform/core/application.h"
#include "platform/core/log.h"
#include "platform/core/system_info.h"
#include "platform/core/time.h"
#include "schema/types/analytics.h"
#include "server/profile/profile.h"
#include "services/ab_tests/ab_test_service.h"
#include "services/ab_tests/remote_ab_testing.h"
#include "services/analytics/analytic_settings.h"
#include "services/analytics/analytics.h"
#include "services/analytics/analytics_journal.h"
#include "services/analytics/event_upload_sdk.h"
#include "services/analytics/qb_analytics.h"
#include "services/attribution/attribution_sdk.h"

namespace zr {

namespace {

// This outlasts the service's object, which is made anew when the account is reset.
struct AnalyticsState {
  bool isConfigured = false;
  bool inited = false;
  bool needToUpload = false;
  // These carry their event_name but no envelope yet.
  std::vector<Json> delayedEvents;
  std::string advertisingId = "Unknown";
};

EventUploadSdk& UploadSdk() { return Outside<EventUploadSdk>::Get(); }

void AddPlayerData(Json& event) {
  event.Set("is_payer", *Profile::Client().analyticsData->isPayer);
  event.Set("playerTag", Analytics::PlayerTag());
}

void AddTimeData(Json& event) {
  event.Set("timestamp", UnbiasedTime::ToUnixSeconds());
  // Taken from the device's own clock and time zone, so it can differ from the timestamp above.
  const DateTime deviceTime = std::chrono::time_point_cast<TimeSpan>(std::chrono::system_clock::now());
  event.Set("local_time", Analytics::FormatDate(ToLocalTime(deviceTime), "%Y/%m/%d %H:%M:%S"));
}

void AddUniqueIdData(Json& event) {
  if (!AnalyticsService::MayIdentifyDevice()) return;
  event.Set("device_id", AnalyticsService::DeviceId());
  event.Set("advertising_id", AnalyticsService::AdvertisingId());
  event.Set("appsflyer_id", Outside<AttributionSdk>::Get().InstallId());
}

void AddSessionData(Json& event) {
  const std::optional<std::string> id = AnalyticsService::SessionId();
  // Null without a session; WithoutNullValues later drops the key, except in debug events, which
  // keep it.
  event.Set("session_id", id ? Json(*id) : Json());
  event.Set("session_index", *Profile::Client().analyticsData->sessionNumber);
}

void AddDeviceData(Json& event) {
  event.Set("device_model", SystemInfo::DeviceModel());
  event.Set("device_os", SystemInfo::PlatformName());
  event.Set("device_os_version", SystemInfo::OperatingSystem());
}

void AddABGroupData(Json& event) {
  if (const ABTest& test = ABTestService::GetActiveTest(); !test.IsType(schema::TABTestType::None)) {
    event.Set("test_name_offer_legacy", test.GetTestName());
    event.Set("test_group_offer_legacy", test.GetGroupName());
  }
  if (const Ref<RemoteABTesting> testing = RemoteABTesting::Instance()) {
    event.Set("test_name", testing->SplitTestForGroup());
    event.Set("test_group", testing->SplitGroup() ? Json(*testing->SplitGroup()) : Json());
  }
}

// Added at the release of a held event, not when it was first logged, so its timestamp and
// session_index are those of the release. A key that the event already has is overwritten.
void AddEnvelope(Json& event) {
  event.Set("app_version", Application::version);
  event.Set("app_env", ToText(NetworkSettings::Instance().serverType));
  AddPlayerData(event);
  AddTimeData(event);
  AddUniqueIdData(event);
  AddSessionData(event);
  AddDeviceData(event);
  AddABGroupData(event);
}

Json WithoutNullValues(const Json& event) {
  Json::Object members = event.Members();
  std::erase_if(members, [](const auto& member) { return member.second.IsNull(); });
  return members;
}

}  // namespace

// --- events ---

void AnalyticsService::LogEvent(std::string_view name, const Json& values, bool isDebug) {
  AnalyticsState& state = WorldState<AnalyticsState>();
  Json event = values;
  event.Set("event_name", name);
  // Also holds events back while no service object exists, as during an account reset. Debug
  // events are dropped instead.
  if (!Instance() || !state.inited) {
    if (!isDebug) state.delayedEvents.push_back(std::move(event));
    return;
  }

  AddEnvelope(event);
  const std::string_view table = GetTableName(isDebug);
  LogInfo("Analytics({0}): event '{1}' = {2}", table, name, Analytics::ToStringExt(event));
  try {
    if (!isDebug) event = WithoutNullValues(event);
    AnalyticsJournal::Append(table, event);
    QBAnalytics::AddEvent(table, event);
    // Reached only when neither call above threw; a debug event alone asks for no upload.
    if (!isDebug) state.needToUpload = true;
  } catch (const std::exception& error) {
    LogError("Analytics: add event '{0}' - Failed!\n{1}", name, error.what());
  }
}

void AnalyticsService::SessionNumberIsSet() {
  AnalyticsState& state = WorldState<AnalyticsState>();
  // Must come before the loop, or LogEvent would put the events back on the list. The exchange
  // empties the list first, so an event that is held again during the loop can't disturb the
  // iteration.
  state.inited = true;
  for (const Json& event : std::exchange(state.delayedEvents, {}))
    LogEvent(event["event_name"].AsText(), event);
}

std::string_view AnalyticsService::GetTableName(bool isDebug) {
  return isDebug ? AnalyticSettings::debugTable : AnalyticSettings::table;
}

// --- ids ---

std::optional<std::string> AnalyticsService::SessionId() { return UploadSdk().GlobalSessionId(); }

// A player whose age is not yet checked is treated like a child.
bool AnalyticsService::MayIdentifyDevice() { return Profile::IsAgeChecked() && !Profile::IsChild(); }
std::string AnalyticsService::DeviceId() { return MayIdentifyDevice() ? UploadSdk().DeviceId() : ""; }

const std::string& AnalyticsService::AdvertisingId() { return WorldState<AnalyticsState>().advertisingId; }
void AnalyticsService::SetAdvertisingId(std::string id) {
  WorldState<AnalyticsState>().advertisingId = std::move(id);
}

void AnalyticsService::UpdateDeviceIdentification() {
  // Runs each frame, so the SDK is told only about a change. Past this line the two values differ,
  // and flipping the field makes them equal.
  if (_identifiesDevice == MayIdentifyDevice()) return;
  _identifiesDevice = !_identifiesDevice;
  UploadSdk().SetAppendDeviceId(_identifiesDevice);
  if (_identifiesDevice) UploadSdk().RequestAdvertisingId(&SetAdvertisingId);
}

// --- the SDK's sessions and uploads ---

void AnalyticsService::Init() {
  SingletonDontdestroy::Init();
  Upward<StartMarks>::Offer(this);
  Application::onFocusChanged.Add(this, &AnalyticsService::OnFocusChanged);
  // The exchange returns the old value: the first object configures the SDK, and later ones only
  // start a session.
  if (!std::exchange(WorldState<AnalyticsState>().isConfigured, true))
    OnRuntimeInitialization();
  else
    StartNewSession();  // the last one ended with the previous object
}

void AnalyticsService::OnRuntimeInitialization() {
  const AnalyticSettings& settings = AnalyticSettings::Instance();
  UploadSdk().Configure({.writeOnlyApiKey = settings.writeOnlyApiKey,
                         .database = std::string(AnalyticSettings::database),
                         .table = std::string(AnalyticSettings::table),
                         .encryptionKey = settings.encryptionKey,
                         .appLifecycleEvents = true,
                         .customEvents = true,
                         .appendDeviceModel = true,
                         .appendAppInformation = true,
                         .appendLocale = true,
                         .uploadTimeColumn = "server_upload_time"});
  // Before the start event, so that the event falls within a session.
  StartNewSession();
  UploadSdk().SendAppStartEvent();
}

void AnalyticsService::StartNewSession() {
  UploadSdk().StartGlobalSession();
  // After the SDK's call, because listeners read the new id through SessionId.
  onSessionIdChanged.SafetyInvoke();
}

void AnalyticsService::EndSession() {
  if (SessionId()) UploadSdk().EndGlobalSession();
}

void AnalyticsService::UploadEvents() {
  UploadSdk().UploadEvents([](const std::string& code, const std::string& detail) {
    // Sets the flag again, so OnFrame retries after the interval. It reaches the flag through the
    // world state and captures nothing, so it doesn't depend on this object still being there.
    WorldState<AnalyticsState>().needToUpload = true;
    LogError("Analytics: upload failed with the code {0}: {1}", code, detail);
  });
}

void AnalyticsService::OnFrame() {
  UpdateDeviceIdentification();
  AnalyticsState& state = WorldState<AnalyticsState>();
  if (!state.needToUpload || Time::RealNow() < _nextSendingTime) return;
  state.needToUpload = false;  // first, because an upload may fail inside the call
  _nextSendingTime = Time::RealNow() + AnalyticSettings::Instance().DelayBetweenUploadings();
  UploadEvents();
}

// The program is paused and resumed together with its focus, and both changes upload at once.
void AnalyticsService::OnFocusChanged(bool hasFocus) {
  UploadEvents();
  if (hasFocus) return ResetSessionByTimeout();
  _focusLostTimeStamp = Time::RealNow();
  StopAllRoutines();
}

void AnalyticsService::ResetSessionByTimeout() {
  // An absence of exactly the timeout still keeps the session.
  if (Time::RealNow() - _focusLostTimeStamp <= timeoutToRestartSession) return;
  // Keeps OnFrame from uploading between the two sessions; StartNewSessionDelayed lifts the hold
  // once the new one has started.
  _nextSendingTime = Time::RealNow() + uploadHoldWhileRestarting;
  EndSession();
  StartRoutine(StartNewSessionDelayed());
}

Routine AnalyticsService::StartNewSessionDelayed() {
  co_await RealSeconds(timeIntervalBetweenEndAndStartSession);
  StartNewSession();
  _nextSendingTime = Time::RealNow();
}

void AnalyticsService::OnDestroyed() {
  // Uploads while the session is still open, then ends it.
  UploadEvents();
  EndSession();
  // The SDK is used again by the next object, so this setting must not carry over to another
  // account.
  UploadSdk().SetAppendDeviceId(false);
  SingletonDontdestroy::OnDestroyed();
}

template struct Registered<AnalyticsService>;

}  // namespace zr
