#pragma once

#include <cstdint>
#include <vector>

#include "platform/core/notification.h"
#include "platform/multiplayer/network_manager.h"
#include "race/net/u_network.h"

namespace zr {

// The clock that a client shares with the race server: wall-clock time, physics time and the count of physics steps.
// The server's is its own. A client measures round trips, estimates the server's clock from the best of them, and
// keeps offsets to its own. It does so twice after its race scene has loaded, and again when its cars are out of step or
// its line has become slower or quick again.
// On a slow line its count runs ahead of the server's, so that inputs arrive in time.
// After a frame that was cut it skips the steps that the frame lacks.
class UNetworkTime {
 public:
  // The server sends back what it has received, with its own three values filled in.
  struct SyncTimeMessage {
    double timeSendClient = 0;
    float fixedTimeSendClient = 0;
    double timeReceivedServer = 0;
    float fixedTimeReceivedServer = 0;
    double timeReceivedClient = 0;
    float fixedTimeReceivedClient = 0;
    int fixedTickServer = 0;

    void Serialize(MessageWriter& writer) const;
    static SyncTimeMessage Deserialize(MessageReader& reader);
  };
  // The server's clock at the arrival of the last sample. The offsets are half a round trip.
  struct TimeData {
    double time;
    float fixedTime;
    double timeOffset;
    float fixedTimeOffset;
    int fixedTick;
  };

  static constexpr uint16_t msgSyncTime =
      NetworkManager::MessageType::highest + UNetwork::baseOffsetPacketTime;
  static constexpr float timeSend = 0.2f;        // seconds between two requests
  static constexpr size_t countSyncTimers = 10;  // samples of a full synchronisation
  static constexpr size_t countBestResult = 3;   // of those that are averaged

  Notification<> onFirstSync;  // the first synchronisation after a reset is complete
  Notification<> onAnySync;

  UNetworkTime();

  // --- readings, in seconds ---
  double TimeLocal() const;  // since 1970, UTC
  double Time() const;
  float TimePhysicLocal() const;  // at the start of the current physics step
  float TimePhysic() const;
  int TicksPhysic() const { return UNetwork::Ticks().fixedTicks; }
  int StartGameTick() const { return UNetwork::Ticks().startGameTick; }
  void SetStartGameTick(int tick);

  bool IsSync() const { return _isSync; }      // a synchronisation is running
  bool IsInited() const { return _isInited; }  // the first one is complete

  void TickPhysic();
  void Reset();

  // These three do nothing while a synchronisation is running.
  void StartSyncTime();  // from scratch
  void ReSyncTime();
  void SyncTimeOnce();  // with a single sample

  // A client calls it in each step of its race, with the ticks since the server sent its newest state.
  void WatchDelay(int ticksSinceState);

  void OnServerRequestNetworkTime(NetworkMessage& message);
  void OnClientChangedNetworkTime(NetworkMessage& message);

  static TimeData Average(
      std::vector<SyncTimeMessage> samples);  // at least one, in the order of their arrival

 private:
  void CatchUpWithCutFrame();
  void BeginSampling(bool oneTimeSync);
  Routine Sample();
  void SendRequest() const;
  Routine Answer(SyncTimeMessage request, Ref<NetworkConnection> connection);
  Routine SyncTimeAfterStep();
  void SyncTime();
  void SetTicks(int ticks);
  void CompleteSync();

  double _worldStart;  // UTC seconds at which the world's real time was 0
  std::vector<SyncTimeMessage> _syncTimers;
  Routine _syncRoutine;
  int64_t _syncTime =
      0;  // Unix milliseconds of the first synchronisation, until the next step starts the second
  bool _isSync = false, _isInited = false;
  bool _oneTimeSync = false;
  bool _readyToStartPacketSent = false;
  double _timeOffsetSync = 0;  // the server's clock minus the local one
  float _timeOffsetSyncPhysic = 0;
  float _lead = 0;     // seconds by which the count runs ahead of the server's
  float _surplus = 0;  // seconds by which it is still ahead of that
  int _lateSteps = 0;  // in a row in which the line was too slow for the lead
  int _calmSteps = 0;  // in which it was quick enough for a shorter one; others count against them
  int64_t _lastSteppedFrame = -1;
  float _lostSeconds = 0;  // that long frames were cut by, and that don't fill a step yet
};

}  // namespace zr
