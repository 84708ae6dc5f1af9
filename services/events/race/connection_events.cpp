/*
 * Times the stages of a connection and limits how often a bad ping is reported. Fire measures from
 * the stage before and remembers the new one; a disconnect and the race's start then decide from
 * that remembered stage what to send. A race turned on too early is held back by a flag until
 * loading completes. The session id stays through the stages and is cleared on a reset.
 */
#include "services/events/race/connection_events.h"

#include "foundation/upward/tutorial_state.h"
#include "platform/core/time.h"
#include "services/upward/online_race_facts.h"

namespace zr {

void AnalyticEventMatchMakingStatus::Fire(Stage stage, bool success, std::string_view comment) {
  const Ref<AnalyticEventMatchMakingStatus> self = Instance();
  if (!self) return;
  // Drops what an earlier attempt left, its session id included, so the first stage doesn't count
  // the idle time before it.
  if (stage == Stage::MM_Start) ResetStatus();
  const DateTime now = UnbiasedTime::Now();
  // Stores the new time and yields the old one in a single step, so the next stage is measured
  // from here.
  const std::chrono::duration<double> spent = now - std::exchange(self->_prevStageTime, now);
  self->_prevStage = stage;
  LogAtOnce("mm_to_race", {{"step_name", ToText(stage)},
                           {"league_session_id", self->_sessionId},
                           {"time_spent", spent.count()},
                           {"result", success ? "success" : "fail"},
                           {"comment", comment}});
  if (stage == Stage::LoadingComplete && self->_isRaceOn) OnLeagueRaceStart();
}

void AnalyticEventMatchMakingStatus::OnServerDisconnect() {
  if (!Instance() || Instance()->_prevStage == Stage::LoadingComplete) return;
  // The next stage is the next member of the enum: after MM_End, JoinToServer is reported as
  // failed.
  Fire(static_cast<Stage>(static_cast<int>(Instance()->_prevStage) + 1), false, "serverDisconnect");
}

void AnalyticEventMatchMakingStatus::OnLeagueRaceStart() {
  const Ref<AnalyticEventMatchMakingStatus> self = Instance();
  if (!self || Tutorial().IsTutorialEnabledAndStepNotComplete(TutorialStepName::Step2Unpacking)) return;
  // While JoinToServer is the last stage, the start is just noted. Fire calls this again at
  // LoadingComplete; the flag then turns false and the start is sent.
  self->_isRaceOn = self->_prevStage == Stage::JoinToServer;
  if (self->_isRaceOn) return;
  Fire(Stage::RaceStart, true);
  // Comes after Fire, which still needs the session id and the time of the stage before.
  ResetStatus();
}

void AnalyticEventMatchMakingStatus::SetSessionId(std::string playerSessionId) {
  if (Instance()) Instance()->_sessionId = std::move(playerSessionId);
}

void AnalyticEventMatchMakingStatus::ResetStatus() {
  const Ref<AnalyticEventMatchMakingStatus> self = Instance();
  if (!self) return;
  self->_prevStageTime = UnbiasedTime::Now();
  self->_prevStage = Stage::None;
  self->_isRaceOn = false;
  self->_sessionId.clear();
}

void AnalyticEventPingIssue::PingIssue(int pingMilliseconds) {
  if (!Instance() || Time::Now() - Instance()->_lastSendTime <= sendIntervalInSeconds) return;
  Instance()->_lastSendTime = Time::Now();
  const OnlineRaceFacts& race = Upward<OnlineRaceFacts>::Get();
  LogAtOnce("ping_issue", {{"league_session_id", race.GameSessionId()},
                           {"ping", pingMilliseconds},
                           {"ip", race.GameServerIP()},
                           {"region", race.ServerRegion()}});
}

template struct Registered<AnalyticEventMatchMakingStatus>;
template struct Registered<AnalyticEventPingIssue>;

}  // namespace zr
