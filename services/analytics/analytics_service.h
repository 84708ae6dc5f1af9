#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "foundation/startup/singletons.h"
#include "platform/core/json.h"
#include "server/upward/start_marks.h"

namespace zr {

// The hub that every analytics event passes. It stamps the event with the common envelope, writes it to the journal and
// hands it to the REST sender. Events wait in memory until the profile has counted the session.
//
// Beside that it drives the event-upload SDK: its sessions, which restart after a long absence, and its uploads.
class AnalyticsService : public SingletonDontdestroy<AnalyticsService>, public StartMarks {
 public:
  // `values` is a JSON object, or null for none. Null members are dropped, except from debug events. A debug event that
  // comes before the service is ready is dropped as a whole.
  static void LogEvent(std::string_view name, const Json& values = {}, bool isDebug = false);
  static void SessionNumberIsSet();  // the service is ready and sends what has waited
  // Start-up marks are accepted and not recorded.
  static void LogStartEvent(std::string_view /*step*/, bool /*failed*/ = false) {}

  static std::optional<std::string> SessionId();
  static inline Notification<> onSessionIdChanged;
  static std::string_view GetTableName(bool isDebug);

  // No id of the device goes to any service before the player's age is known, or for a child.
  static bool MayIdentifyDevice();
  static std::string DeviceId();  // empty unless it may be identified
  static const std::string& AdvertisingId();
  static void SetAdvertisingId(std::string id);

  void Init() override;
  void OnFrame() override;
  void OnDestroyed() override;

 private:
  static constexpr double timeoutToRestartSession = 60;               // real seconds without the focus
  static constexpr float timeIntervalBetweenEndAndStartSession = 11;  // real seconds
  static constexpr double uploadHoldWhileRestarting = 200;            // real seconds

  void Mark(std::string_view step, bool failed) override { LogStartEvent(step, failed); }
  static void OnRuntimeInitialization();
  static void StartNewSession();
  static void EndSession();
  static void UploadEvents();
  void UpdateDeviceIdentification();
  void OnFocusChanged(bool hasFocus);
  void ResetSessionByTimeout();
  Routine StartNewSessionDelayed();

  double _nextSendingTime = 0;  // real time
  double _focusLostTimeStamp = 0;
  bool _identifiesDevice = false;
};

}  // namespace zr
