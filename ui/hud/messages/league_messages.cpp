/*
 * Feeds a small set of text lines with what the racers do. Race events and gate statistics become
 * MessageData in a bounded queue, and OnFrame moves them from there into free slots, where
 * ShowData builds the text. When the lines are full and something waits, the oldest is asked to
 * hide, and its place is filled in a later frame once the slot reports itself free.
 */
#include "ui/hud/messages/league_messages.h"

#include "foundation/containers/lists.h"
#include "foundation/localization/localization.h"
#include "foundation/localization/numbers.h"
#include "platform/canvas/text/label.h"
#include "platform/core/format.h"
#include "platform/core/log.h"
#include "race/gameplay/collidables/collidable.h"
#include "race/session/events/car_lookup.h"
#include "race/session/events/race_events_mediator.h"
#include "race/session/participants/participant.h"
#include "race/session/scene/race.h"
#include "race/session/scoring/race_stats.h"
#include "ui/hud/screen/hud_helpers.h"

namespace zr {

template struct Registered<HUDLeaguePlayerMessage>;
template struct Registered<HUDLeaguePlayersMessages>;

void HUDLeaguePlayerMessage::ShowData(const MessageData& data) {
  // A slot in use keeps its text: the call is logged and the new message dropped.
  if (CurrentState() != State::Inactive) return LogError("HUDLeaguePlayerMessage ShowData state error");
  text->text = NameText(data.source) + " " + DeedText(data);
  Begin(State::Active);
}

// Gives an empty string for a null racer, so the callers needn't check.
std::string HUDLeaguePlayerMessage::NameText(Ref<Participant> racer) const {
  return racer ? Format(Localize(IsPlayersTeam(racer->team) ? formatTeammate : formatOpponent),
                        EscapeRichText(racer->name))
               : "";
}

std::string HUDLeaguePlayerMessage::DeedText(const MessageData& data) const {
  if (data.type == MessageType::CollectScore)
    return Format(Localize(formatPoints), Format("{0:N0}", data.value));
  // The value is in hundredths and a float, so 1234 becomes 12.34 and is written with one decimal,
  // as 12.3.
  if (data.type == MessageType::CollectTime)
    return Format(Localize(formatSeconds), LocalizeNumber(Format("{0:N1}", data.value / 100)));
  // A type without an entry in actionText gets an empty verb, and the line still shows the name.
  const ActionData* action = FindEntry(actionText, &ActionData::type, data.type);
  const std::string verb = action ? Localize(action->text) : "";
  return data.type == MessageType::Kill ? verb + " " + NameText(data.target) : verb;
}

void HUDLeaguePlayersMessages::OnCreated() {
  RaceEventsMediator::Instance()->onDestructed.Add(this, &HUDLeaguePlayersMessages::OnDestructed);
  RaceStats::onStatsChange.Add(this, &HUDLeaguePlayersMessages::OnStatsChange);
}

// List, queue and slots are reset together, because OnFrame takes the slots outside _msgActive to
// be free.
void HUDLeaguePlayersMessages::OnEnabled() {
  _msgActive.clear();
  _messagesToProcess.clear();
  for (const Ref<HUDLeaguePlayerMessage>& slot : uiMessages) slot->Hide(true);
}

void HUDLeaguePlayersMessages::OnDestructed(Collidable& victim, Ref<Collidable> attacker) {
  using enum HUDLeaguePlayerMessage::MessageType;
  const Ref<Participant> wrecked = ParticipantOf(victim), wrecker = ParticipantOf(attacker);
  if (!wrecked || wrecked->isNotPlayable) return;
  // Wrecking oneself counts as a crash, just like a wreck without a participant behind it.
  if (wrecker && wrecker != wrecked)
    RegisterMessage({wrecker, wrecked, 0, Kill});
  else
    RegisterMessage({wrecked, {}, 0, Crash});
}

void HUDLeaguePlayersMessages::OnStatsChange(const std::string& participantId, RaceStatsType type,
                                             int value) {
  using enum HUDLeaguePlayerMessage::MessageType;
  // A gate time of 0 is still told, a gate score of 0 isn't, and other statistics are ignored.
  if (type != RaceStatsType::GateTime && (type != RaceStatsType::GateScore || value == 0)) return;
  if (const Ref<Participant> racer = Race::Instance()->GetParticipantById(participantId))
    RegisterMessage({racer, {}, float(value), type == RaceStatsType::GateTime ? CollectTime : CollectScore});
}

void HUDLeaguePlayersMessages::RegisterMessage(const HUDLeaguePlayerMessage::MessageData& message) {
  using enum HUDLeaguePlayerMessage::MessageType;
  _messagesToProcess.push_back(message);
  // At most one message fewer than there are slots may wait. With four slots, the fourth waiting
  // message makes the oldest gate go, or the oldest of all if there is no gate. The message just
  // added can itself be the one removed.
  if (_messagesToProcess.size() < uiMessages.size()) return;
  const auto gate = std::ranges::find_if(_messagesToProcess, [](const auto& waiting) {
    return IsOneOf(waiting.type, CollectScore, CollectTime);
  });
  _messagesToProcess.erase(gate != _messagesToProcess.end() ? gate : _messagesToProcess.begin());
}

void HUDLeaguePlayersMessages::OnFrame() {
  const auto isFree = [](const auto& slot) { return slot->IsFree(); };
  // One slot stays in reserve: of four, three active ones count as full.
  const auto isFull = [this] { return _msgActive.size() + 1 >= uiMessages.size(); };
  std::erase_if(_msgActive, isFree);
  if (isFull() && !_messagesToProcess.empty() && !_msgActive.empty() && _msgActive.front()->IsShowing())
    _msgActive.front()->Hide(false);
  for (; !_messagesToProcess.empty() && !isFull(); _messagesToProcess.pop_front()) {
    // The result is dereferenced at once, which relies on a free slot. Where isFull() is false, at
    // least two slots lie outside _msgActive.
    _msgActive.push_back(*std::ranges::find_if(uiMessages, isFree));
    _msgActive.back()->ShowData(_messagesToProcess.front());
  }
}

void HUDLeaguePlayerMessage::ActionData::Describe(FieldTable& table) {
  table.Field("type", &ActionData::type);
  table.Field("text", &ActionData::text);
}

void HUDLeaguePlayerMessage::Describe(FieldTable& table) {
  // The base's fields go into the same table, ahead of this class's own.
  HUDMessageSlot::Describe(table);
  table.Field("formatTeammate", &HUDLeaguePlayerMessage::formatTeammate);
  table.Field("formatOpponent", &HUDLeaguePlayerMessage::formatOpponent);
  table.Field("formatSeconds", &HUDLeaguePlayerMessage::formatSeconds);
  table.Field("formatPoints", &HUDLeaguePlayerMessage::formatPoints);
  table.Field("actionText", &HUDLeaguePlayerMessage::actionText);
}

void HUDLeaguePlayersMessages::Describe(FieldTable& table) {
  table.Field("uiMessages", &HUDLeaguePlayersMessages::uiMessages);
}

}  // namespace zr
