#pragma once

#include <string>
#include <vector>

#include "foundation/settings/race_stats_type.h"
#include "platform/scene/object.h"
#include "ui/hud/messages/message_slot.h"
#include "ui/hud/screen/hud_helpers.h"

namespace zr {

class CarController;
class HUDPlayerGoalProgressMessage;
struct DriftBonusData;

// One message about something that the player did. More of the same kind refresh it.
class HUDPlayerActionMessage : public HUDMessageSlot {
 public:
  struct MessageData {
    int delta = 0;                     // of the score or value
    std::string reason, reasonSingle;  // keys, for several and for one
    RaceStatsType statType = RaceStatsType::Unknown;
  };

  std::string msgFormat;  // {0} the reason, {1} the amount or the count of repeats, {2} a total of gates
  std::string animUpdate;

  RaceStatsType MessageType() const { return _msgType; }
  void ShowData(const MessageData& data);
  void UpdateData(MessageData data);

  static void Describe(FieldTable& table);

 private:
  static std::string GetNumberString(const MessageData& data);
  void RepaintText(const MessageData& data) const;

  RaceStatsType _msgType = RaceStatsType::Unknown;
  int _repeatedCount = 0;
  int _previousDelta = 0;  // the running total of a gate message
};

// The stack of messages about the player's scores and feats. What it hears waits in a queue, where messages of one kind
// merge. In each tick:
//   1. messages that a waiting one supersedes begin to hide;
//   2. waiting ones refresh the showing message of their kind;
//   3. one new message comes in, unless another is still coming in. One slot stays free for a message that hides.
class HUDPlayerMessages : public Component {
 public:
  using MessageData = HUDPlayerActionMessage::MessageData;

  Ref<HUDPlayerGoalProgressMessage> goalProgressMessage;
  std::vector<Ref<HUDPlayerActionMessage>> uiMessages;
  std::string driftTooLongText;  // a key
  float updateRate = 0.1f;       // seconds between ticks

  void RegisterNotification(int delta, const std::string& reason, const std::string& reasonSingle,
                            RaceStatsType type);

  void OnCreated() override;
  void OnEnabled() override;
  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  // --- listening: player_message_sources.cpp ---
  void AddListeners(GoalType goal);
  void FollowCar(Ref<CarController> car);
  void OnScoreChange(int delta, RaceStatsType type, const std::string& text, const std::string& textSingle);
  void OnDriftStop(const DriftBonusData* bonus, int score);
  void OnTooLongDrift();
  void OnBoostActivated(CarController& car);
  void RegisterStat(RaceStatsType type);

  bool IsIgnoreMessage(RaceStatsType type) const;
  Ref<HUDPlayerActionMessage> FindShowing(RaceStatsType type) const;
  void RemoveIrrelevantMessages();
  void UpdateActiveMessages();
  void AddNewMessages();

  std::vector<Ref<HUDPlayerActionMessage>> _msgActive;  // the oldest first
  std::vector<MessageData> _messagesToProcess;
  Ref<CarController> _cachedCarController;  // whose drifts and nitro are followed
  float _updateTimer = 0;                   // seconds to the next tick
};

}  // namespace zr
