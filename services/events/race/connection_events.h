#pragma once

#include <string>
#include <string_view>

#include "foundation/time/unbiased_time.h"
#include "services/analytics/base_analytic_event.h"

namespace zr {

// Sends "mm_to_race" for each stage on the way from the matchmaking request to the running online race, with the time
// since the stage before.
class AnalyticEventMatchMakingStatus : public BaseAnalyticEvent<AnalyticEventMatchMakingStatus> {
 public:
  // The members' names are the texts of "step_name". In time, LoadingComplete comes before RaceStart.
  enum class Stage { None, MM_Start, MM_End, JoinToServer, RaceStart, LoadingComplete };

  static void Fire(Stage stage, bool success, std::string_view comment = {});
  static void OnServerDisconnect();  // reports the stage that was due next as failed
  // An online race is turned on shortly before its server accepts the player, and is reported after that.
  static void OnLeagueRaceStart();
  static void SetSessionId(std::string playerSessionId);
  static void ResetStatus();

 private:
  DateTime _prevStageTime = UnbiasedTime::Now();
  Stage _prevStage = Stage::None;
  bool _isRaceOn = false;  // and not reported yet
  std::string _sessionId;
};

// Sends "ping_issue" when the HUD warns of a bad connection, at most once every five seconds.
class AnalyticEventPingIssue : public BaseAnalyticEvent<AnalyticEventPingIssue> {
 public:
  static void PingIssue(int pingMilliseconds);

 private:
  static constexpr double sendIntervalInSeconds = 5;
  double _lastSendTime = 0;
};

}  // namespace zr
