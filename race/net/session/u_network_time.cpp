#include "race/net/session/u_network_time.h"

#include <algorithm>
#include <chrono>
#include <cmath>
#include <ranges>

#include "platform/core/time.h"
#include "race/net/session/u_network_players.h"
#include "race/net/transport/network_log.h"
#include "race/net/transport/u_network_manager.h"
#include "race/session/flow/race_end_controller.h"

namespace zr {

namespace {

float DownToWholeStep(float seconds) { return seconds - std::fmod(seconds, Time::Step()); }

float ApparentClockDifference(const UNetworkTime::SyncTimeMessage& sample) {
  return std::fabs(static_cast<float>((sample.timeReceivedServer - sample.timeSendClient) +
                                      (sample.timeReceivedServer - sample.timeReceivedClient)) /
                   2);
}

// The last answer sets the clock, by the round trip of the best ones. If it has lain there during a freeze, it is older than that.
bool IsLastOneLate(const std::vector<UNetworkTime::SyncTimeMessage>& samples) {
  constexpr double usualJitter = 0.1;  // seconds
  const auto roundTrip = [](const auto& sample) { return sample.timeReceivedClient - sample.timeSendClient; };
  return roundTrip(samples.back()) >
         std::ranges::min(samples | std::views::transform(roundTrip)) + usualJitter;
}

// The race server refuses inputs for ticks that its cars have driven, and these lag its clock by `serverTimeInPast`. On a line
// that takes longer, a client's clock runs ahead by what is missing. The states that arrive are then that much older for it,
// and it uses none beyond 0.8 s. On the slowest lines that isn't enough, so there the clock stays where it was.
float LeadFor(float delay) {
  constexpr float punctual = 0.14f;  // seconds; frames and jitter need the rest of serverTimeInPast
  constexpr float longest = 0.38f, farthest = 0.18f;  // seconds
  return delay <= longest ? Clamp(delay - punctual, 0.0f, farthest) : 0;
}

}  // namespace

void UNetworkTime::SyncTimeMessage::Serialize(MessageWriter& writer) const {
  writer.WriteDouble(timeSendClient);
  writer.WriteFloat(fixedTimeSendClient);
  writer.WriteDouble(timeReceivedServer);
  writer.WriteFloat(fixedTimeReceivedServer);
  writer.WriteDouble(timeReceivedClient);
  writer.WriteFloat(fixedTimeReceivedClient);
  writer.WritePacked(fixedTickServer);
}

UNetworkTime::SyncTimeMessage UNetworkTime::SyncTimeMessage::Deserialize(MessageReader& reader) {
  return {reader.ReadDouble(),
          reader.ReadFloat(),
          reader.ReadDouble(),
          reader.ReadFloat(),
          reader.ReadDouble(),
          reader.ReadFloat(),
          static_cast<int>(reader.ReadPacked())};
}

// --- readings ---

UNetworkTime::UNetworkTime()
    : _worldStart(std::chrono::duration<double>(std::chrono::system_clock::now().time_since_epoch()).count() -
                  zr::Time::RealNow()) {}

// The world's real time can't jump when the device's clock is set.
double UNetworkTime::TimeLocal() const { return _worldStart + zr::Time::RealNow(); }
double UNetworkTime::Time() const { return TimeLocal() + (UNetwork::IsServer() ? 0 : _timeOffsetSync); }
float UNetworkTime::TimePhysicLocal() const { return static_cast<float>(zr::Time::StepNow()); }

float UNetworkTime::TimePhysic() const {
  return TimePhysicLocal() + (UNetwork::IsServer() ? 0 : _timeOffsetSyncPhysic);
}

void UNetworkTime::SetStartGameTick(int tick) {
  UNetwork::Ticks().startGameTick = tick;
  NetworkLog::Add("Set start game tick: {0}", tick);
}

void UNetworkTime::TickPhysic() {
  if (std::exchange(_syncTime, 0) > 0) ReSyncTime();
  if (UNetwork::IsPureClient() && std::exchange(_lastSteppedFrame, zr::Time::Frame()) != zr::Time::Frame())
    CatchUpWithCutFrame();
  if (_surplus > 0) {
    constexpr float slowdown = 0.0005f;  // seconds a step, which nobody sees
    zr::Time::DelayNextStep(slowdown);
    _surplus -= slowdown;
  }
  ++UNetwork::Ticks().fixedTicks;
}

// A frame after a freeze has fewer steps than the race server has made meanwhile, and inputs for ticks that are over there
// are refused. So the clock skips the missing ones, before the steps that bring it to the present.
void UNetworkTime::CatchUpWithCutFrame() {
  _lostSeconds += std::max(0.0f, zr::Time::RealDelta() - zr::Time::longestFrame);
  const int missingSteps = ToInt(_lostSeconds / zr::Time::Step());
  const float seconds = static_cast<float>(missingSteps) * zr::Time::Step();
  _lostSeconds -= seconds;
  UNetwork::Ticks().fixedTicks += missingSteps;
  _timeOffsetSyncPhysic += seconds;
  if (const Ref<RaceEndController> flow = RaceEndController::Instance())
    flow->RaceTimeMutator().SetStartTime(flow->Timer().StartTime() - seconds);
}

void UNetworkTime::Reset() {
  _syncRoutine.Stop();
  _timeOffsetSync = _timeOffsetSyncPhysic = 0;
  _syncTime = UNetwork::Ticks().fixedTicks = _lateSteps = _calmSteps = 0;
  _surplus = 0;
  _syncTimers.clear();
  _lostSeconds = 0;
  _isSync = _isInited = _readyToStartPacketSent = false;
}

// --- a client asks ---

void UNetworkTime::StartSyncTime() {
  if (_isSync) return;
  Reset();
  BeginSampling(false);
}

void UNetworkTime::ReSyncTime() { BeginSampling(false); }
void UNetworkTime::SyncTimeOnce() { BeginSampling(true); }

// The line may become slower in mid-race, and quick again. An input is under way for as long as a state.
void UNetworkTime::WatchDelay(int ticksSinceState) {
  // Seconds from an input's tick to its arrival: above the first it is late, and below the second the lead is longer than needed.
  constexpr float latest = 0.19f, early = 0.08f;
  constexpr float worthwhile = 0.06f;  // seconds of lead
  constexpr int patience = 100;        // steps
  constexpr int longPatience = 500;    // a line that changes every few seconds had better keep its lead
  const float delay = static_cast<float>(ticksSinceState) * zr::Time::Step() - _lead - _surplus;
  const float arrival = delay - _lead;
  _lateSteps = arrival > latest ? _lateSteps + 1 : 0;
  // A lost state makes some steps look slow on any line.
  _calmSteps = arrival < early && _lead > worthwhile ? _calmSteps + 1 : std::max(_calmSteps - 5, 0);
  if (_lateSteps == patience) SyncTimeOnce();
  if (_calmSteps == longPatience) {
    _calmSteps = 0;
    ReSyncTime();
  }
}

void UNetworkTime::BeginSampling(bool oneTimeSync) {
  if (std::exchange(_isSync, true)) return;
  _oneTimeSync = oneTimeSync;
  _syncTimers.clear();
  if (oneTimeSync) SendRequest();
  _syncRoutine = UNetwork::Instance().StartRoutine(Sample());
}

// Requests and answers may be lost, so it asks until enough answers are there.
Routine UNetworkTime::Sample() {
  for (;;) {
    co_await Seconds(timeSend);
    co_await EndOfStep();
    SendRequest();
  }
}

void UNetworkTime::SendRequest() const {
  MessageWriter body;
  SyncTimeMessage{.timeSendClient = Time(), .fixedTimeSendClient = TimePhysic()}.Serialize(body);
  UNetwork::Instance().SendToServer(msgSyncTime, body.Bytes(), UNetwork::timeChannel);
}

// --- the server answers ---

void UNetworkTime::OnServerRequestNetworkTime(NetworkMessage& message) {
  UNetwork::Instance().StartRoutine(Answer(SyncTimeMessage::Deserialize(message.reader),
                                           UNetwork::GetConnectionById(message.connectionId)));
}

Routine UNetworkTime::Answer(SyncTimeMessage request, Ref<NetworkConnection> connection) {
  co_await EndOfStep();
  if (!connection) co_return;
  request.timeReceivedServer = Time();
  request.fixedTimeReceivedServer = TimePhysic();
  request.fixedTickServer = TicksPhysic();
  MessageWriter body;
  request.Serialize(body);
  UNetwork::Instance().SendToClient(connection->connectionId, msgSyncTime, body.Bytes(),
                                    UNetwork::timeChannel);
}

// --- the client sets its clock ---

void UNetworkTime::OnClientChangedNetworkTime(NetworkMessage& message) {
  constexpr double longestRoundTrip = 10;  // seconds
  constexpr int highestTick = 1 << 30;
  SyncTimeMessage sample = SyncTimeMessage::Deserialize(message.reader);
  sample.timeReceivedClient = Time();
  sample.fixedTimeReceivedClient = TimePhysic();
  // A late answer to an earlier synchronisation was stamped with other offsets.
  const auto isRoundTrip = [](double seconds) { return seconds >= 0 && seconds <= longestRoundTrip; };
  if (!_isSync || _syncTimers.size() >= countSyncTimers ||
      !isRoundTrip(sample.timeReceivedClient - sample.timeSendClient) ||
      !isRoundTrip(sample.fixedTimeReceivedClient - sample.fixedTimeSendClient) ||
      !std::isfinite(sample.timeReceivedServer + sample.fixedTimeReceivedServer) ||
      sample.fixedTickServer < 0 || sample.fixedTickServer > highestTick)
    return;
  // A single answer has no others to be compared with. If it may have lain there during a freeze, the next one has to do. Until
  // then the clock is right, because it has caught up with that freeze.
  if (_oneTimeSync && zr::Time::RealDelta() > zr::Time::longestFrame) return;
  _syncTimers.push_back(sample);
  if (!_oneTimeSync && _syncTimers.size() < countSyncTimers) return;
  if (IsLastOneLate(_syncTimers)) {
    // The next one has to do. Where all take so long, the quick ones soon are gone.
    _syncTimers.erase(_syncTimers.begin());
    return;
  }
  _syncRoutine.Stop();
  if (std::exchange(_oneTimeSync, false))
    SyncTime();
  else
    _syncRoutine = UNetwork::Instance().StartRoutine(SyncTimeAfterStep());
}

Routine UNetworkTime::SyncTimeAfterStep() {
  co_await EndOfStep();
  SyncTime();
}

UNetworkTime::TimeData UNetworkTime::Average(std::vector<SyncTimeMessage> samples) {
  const SyncTimeMessage reference = samples.back();
  std::ranges::stable_sort(samples, {}, ApparentClockDifference);
  samples.resize(std::min(samples.size(), countBestResult));
  double half = 0;
  float fixedHalf = 0;
  for (const SyncTimeMessage& sample : samples) {
    half += (sample.timeReceivedClient - sample.timeSendClient) / 2;
    fixedHalf += (sample.fixedTimeReceivedClient - sample.fixedTimeSendClient) / 2;
  }
  const float share = 1 / static_cast<float>(samples.size());
  half *= share;
  fixedHalf *= share;
  return {half + reference.timeReceivedServer, DownToWholeStep(fixedHalf + reference.fixedTimeReceivedServer),
          half, fixedHalf, reference.fixedTickServer};
}

void UNetworkTime::SyncTime() {
  const TimeData server = Average(_syncTimers);
  _timeOffsetSync = server.time - TimeLocal();
  _timeOffsetSyncPhysic = server.fixedTime - TimePhysicLocal();
  _lead = LeadFor(server.fixedTimeOffset);
  const int correction = ToInt(std::ceil((server.fixedTimeOffset + _lead) / zr::Time::Step()));
  SetTicks(server.fixedTick + correction);
  NetworkLog::Add("Set server time for client, delay: {0}, local time: {1}, sync time: {2}", _timeOffsetSync,
                  TimeLocal(), Time());
  NetworkLog::Add("Set fixed server time for client, delay: {0}, local time: {1}, sync time: {2}",
                  _timeOffsetSyncPhysic, TimePhysicLocal(), TimePhysic());
  NetworkLog::Add("Set fixed server ticks for client, correct: {0}, sync ticks: {1}", correction,
                  TicksPhysic());
  _isSync = false;
  CompleteSync();
}

// Going back at once would throw the player's own car back by metres. So in a race a count that is a little ahead gets there
// by steps that take longer.
void UNetworkTime::SetTicks(int ticks) {
  constexpr float most = 0.3f;  // seconds
  int& current = UNetwork::Ticks().fixedTicks;
  _surplus = static_cast<float>(current - ticks) * zr::Time::Step();
  if (RaceEndController::IsGameStarted() && _surplus > 0 && _surplus < most) return;
  _surplus = 0;
  current = ticks;
}

void UNetworkTime::CompleteSync() {
  if (!std::exchange(_isInited, true)) {
    _syncTime = static_cast<int64_t>(TimeLocal() * 1000);
    onFirstSync.SafetyInvoke();
    return onAnySync.SafetyInvoke();
  }
  onAnySync.SafetyInvoke();
  if (!std::exchange(_readyToStartPacketSent, true)) UNetworkPlayers::Client_SendReadyToStart();
}

}  // namespace zr
