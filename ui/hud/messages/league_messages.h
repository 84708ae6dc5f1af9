#pragma once

#include <deque>
#include <string>
#include <vector>

#include "foundation/settings/race_stats_type.h"
#include "platform/scene/object.h"
#include "ui/hud/messages/message_slot.h"

namespace zr {

class Collidable;
class Participant;

// One line of the feed about the racers of a multiplayer race.
class HUDLeaguePlayerMessage : public HUDMessageSlot {
 public:
  enum class MessageType { Kill, Crash, CollectScore, CollectTime };
  struct MessageData {
    Ref<Participant> source, target;
    float value = 0;  // points, or hundredths of a second
    MessageType type = MessageType::Crash;
  };
  struct ActionData {
    MessageType type = MessageType::Kill;
    std::string text;
    static void Describe(FieldTable& table);
  };

  // Keys; {0} is the name or the number.
  std::string formatTeammate, formatOpponent, formatSeconds, formatPoints;
  std::vector<ActionData> actionText;

  void ShowData(const MessageData& data);

  static void Describe(FieldTable& table);

 private:
  std::string NameText(Ref<Participant> racer) const;
  std::string DeedText(const MessageData& data) const;
};

// The feed of who wrecked whom, who crashed and who took a gate. A new message pushes the oldest one out. Where more
// happens than the lines can tell in time, gates are left out first.
class HUDLeaguePlayersMessages : public Component {
 public:
  std::vector<Ref<HUDLeaguePlayerMessage>> uiMessages;  // one more than are shown

  void RegisterMessage(const HUDLeaguePlayerMessage::MessageData& message);

  void OnCreated() override;
  void OnEnabled() override;
  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  void OnDestructed(Collidable& victim, Ref<Collidable> attacker);
  void OnStatsChange(const std::string& participantId, RaceStatsType type, int value);

  std::vector<Ref<HUDLeaguePlayerMessage>> _msgActive;  // the oldest first
  std::deque<HUDLeaguePlayerMessage::MessageData> _messagesToProcess;
};

}  // namespace zr
