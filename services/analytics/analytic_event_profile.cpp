/*
 * Counts a session in the profile's analytics data when a new session id appears, and once a day
 * sends a description of the device, the settings and the player. Profile updates, session changes
 * and synchronisations all lead to CheckSession, which saves the number, restarts the sending
 * routine and, for a new session, has AnalyticsService release its held events. The sending is a
 * coroutine because it may wait many frames for the age check.
 */
#include "services/analytics/analytic_event_profile.h"

#include "foundation/text/text.h"
#include "platform/core/log.h"
#include "platform/core/system_info.h"
#include "platform/input/input.h"
#include "rendering/quality/gpu_info.h"
#include "rendering/quality/quality_profile.h"
#include "schema/types/analytics.h"
#include "schema/types/common.h"
#include "server/facade/network_service_manager.h"
#include "server/profile/profile.h"
#include "services/analytics/analytics_service.h"

namespace zr {

namespace {

std::string GpuInformation() {
  // Indexed by the value of device.api, so the order has to follow that enum, and a new API needs
  // its name here.
  static constexpr std::string_view apiNames[] = {"OpenGL", "Vulkan", "Metal", "Direct3D11"};
  const Device::Description& device = Device::Info();
  return Format("{0}, {1}, {2}", device.renderer, apiNames[static_cast<int>(device.api)], device.vendor);
}

Json::Object DeviceFields() {
  static constexpr std::string_view targetFpsNames[] = {"unlimited", "60", "30"};
  const ZRQualitySettings::Profile& quality = ZRQualitySettings::Profile::Current();
  return {{"gender", ""},
          {"specs_screenheight", Screen::Height()},
          {"specs_screenwidth", Screen::Width()},
          {"specs_systemmemorysize", SystemInfo::SystemMemoryMegabytes()},
          {"specs_graphicsshaderlevel", Device::Info().shaderLevel},
          {"specs_graphicsmemorysize", 0},  // the graphics interface has no way to ask for it
          {"specs_gpu_information", GpuInformation()},
          {"settings_target_fps", targetFpsNames[static_cast<int>(quality.targetFps)]},
          {"settings_show_obstacles", quality.useObstacles},
          {"settings_redused_resolution", quality.resolutionMultiplier * 100},
          {"settings_textures_resolution", quality.DownsampleToFraction(quality.textureResolutionDownsample)},
          {"settings_vfx", quality.useVfx},
          {"settings_sfx", quality.useSfx},
          {"astc_support", GpuInfo::IsAstcSupported() ? 1 : 0},
          {"specs_screen_size", AnalyticEventProfile::GetScreenSizeString()}};
}

}  // namespace

// The first row whose bound is not below the age wins, so the rows must stay in ascending order: 8
// gives "5-8", while 9 passes 4 and 8 and gives "9-12". Zero and negative ages give "1-4".
std::string_view AnalyticEventProfile::GetAgeLabel(int age) {
  static constexpr std::pair<int, std::string_view> labels[] = {
      {4, "1-4"},    {8, "5-8"},    {12, "9-12"},  {16, "13-16"}, {24, "17-24"},
      {29, "25-29"}, {39, "30-39"}, {49, "40-49"}, {59, "50-59"}, {64, "60-64"}};
  for (const auto& [oldest, label] : labels)
    if (age <= oldest) return label;
  return "65+";
}

std::string AnalyticEventProfile::GetScreenSizeString() {
  return Format("{0}x{1}", Screen::Width(), Screen::Height());
}

AnalyticEventProfile::Codes AnalyticEventProfile::GetLanguageAndCountryCodes() {
  // The locale is cut at its first separator: "en_US.UTF-8" gives "EN".
  return {.language = ToUpper(Split(SystemInfo::Locale(), "_.@").front()),
          .country = ToUpper(Profile::Client().country->isoCode)};
}

void AnalyticEventProfile::OnStarted() {
  Profile::onProfileUpdate.Add(this, &AnalyticEventProfile::CheckSession);
  AnalyticsService::onSessionIdChanged.Add(this, &AnalyticEventProfile::CheckSession);
  // A synchronisation that brings no newer profile raises no profile update.
  if (const Ref<NetworkServiceManager> network = NetworkServiceManager::Instance())
    network->onSyncSuccess.Add(this, &AnalyticEventProfile::CheckSession);
  CheckSession();
}

void AnalyticEventProfile::CheckSession() {
  const Ref<NetworkServiceManager> network = NetworkServiceManager::Instance();
  if (!network || !network->IsClientConnected() || !Profile::Instance()) return;
  if (!Profile::Client().analyticsData) return LogError("AnalyticsData is null!");

  schema::TAnalyticsData& data = Profile::Client().analyticsData.Edit();
  const std::optional<std::string> sessionId = AnalyticsService::SessionId();
  // A missing id never counts as a new session. With 7 in the profile a new session makes 8; if a
  // server profile then brings 7 back under the same id, 7 >= 8 fails and 8 is written again.
  const bool isNewSession = sessionId && sessionId != _countedSessionId;
  if (isNewSession) {
    _countedSessionId = sessionId;
    _sessionNumber = data.sessionNumber + 1;
  } else if (data.sessionNumber >= _sessionNumber) {
    return;  // otherwise a profile from the server lags behind
  }
  // Set before the save: a call that comes in while saving finds the id counted and the numbers
  // equal, and returns.
  data.sessionNumber = _sessionNumber;
  Profile::Instance()->SaveProfile();
  TryToSendProfileEvent();
  // Comes last, since the released events read their session_index from the profile.
  if (isNewSession) AnalyticsService::SessionNumberIsSet();
}

void AnalyticEventProfile::TryToSendProfileEvent() {
  // Two routines waiting for the age would both be past the day check and would send the event
  // twice.
  _send.Stop();
  _send = StartRoutine(SendProfileEvent());
}

Routine AnalyticEventProfile::SendProfileEvent() {
  const DateTime lastSent =
      FromUnixTimeStampSeconds(Profile::Client().analyticsData->sendProfileEventTimestamp);
  // Compares calendar days, not 24 hours: sent at 23:50, it may go again at 00:10.
  if (StartOfDay(lastSent) == StartOfDay(UnbiasedTime::Now())) co_return;
  while (!Profile::IsAgeChecked()) co_await NextFrame();

  // Built after the wait, because IsChild decides below whether age and country go along; the
  // language goes in both cases.
  Json::Object fields = DeviceFields();
  const Codes codes = GetLanguageAndCountryCodes();
  fields.emplace_back("specs_lang", codes.language);
  if (!Profile::IsChild()) {
    fields.emplace_back("age", GetAgeLabel(Profile::Instance()->profile.playerAge));
    fields.emplace_back("specs_country", codes.country);
  }
  Profile::Client().analyticsData.Edit().sendProfileEventTimestamp = UnbiasedTime::ToUnixSeconds();
  Profile::Instance()->SaveProfile();
  LogAtOnce("profile_information", fields);
}

template struct Registered<AnalyticEventProfile>;

}  // namespace zr
