/*
 * Queues what the player did and shows it in a small set of reusable slots. RegisterNotification
 * filters and merges into the queue; on a timed tick OnFrame lets waiting messages push out,
 * refresh or join those on screen. The slots run their own countdowns, so the two classes meet
 * only through slot state: a slot leaves the active list when it is free or superseded, and can be
 * taken again only when it is free.
 */
#include "ui/hud/messages/player_messages.h"

#include "foundation/localization/localization.h"
#include "foundation/localization/numbers.h"
#include "foundation/settings/gameplay_settings.h"
#include "foundation/settings/race_settings.h"
#include "foundation/settings/score_settings.h"
#include "meta/events/active_game_event.h"
#include "meta/events/game_event_goals.h"
#include "meta/events/game_events_manager.h"
#include "platform/animation/animator.h"
#include "platform/canvas/text/label.h"
#include "platform/core/format.h"
#include "platform/core/log.h"
#include "platform/core/time.h"
#include "race/car/controller/car_controller.h"
#include "race/car/processor/drift_bonus_data.h"
#include "race/gameplay/collidables/collidable.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/flow/race_end_utils.h"
#include "race/session/participants/player_context.h"
#include "race/session/scene/race.h"
#include "ui/hud/messages/goal_progress_message.h"

namespace zr {

template struct Registered<HUDPlayerActionMessage>;
template struct Registered<HUDPlayerMessages>;

void HUDPlayerActionMessage::ShowData(const MessageData& data) {
  if (CurrentState() != State::Inactive) return LogError("HUDPlayerActionMessage ShowData state error");
  // These fields are set before the repaint because RepaintText reads the repeat count, and Begin
  // comes last so that the animation starts on the new text.
  _msgType = data.statType;
  _repeatedCount = 1;
  _previousDelta = data.delta;
  RepaintText(data);
  Begin(State::ActivationProcess);
}

void HUDPlayerActionMessage::UpdateData(MessageData data) {
  if (!IsShowing()) return LogError("HUDPlayerActionMessage UpdateData state error");
  // Gate messages show a running total: after 100, an update of 50 turns both the stored value and
  // the shown one into 150. Other types show just the newest delta. The data is taken by value, so
  // the queue's entry keeps its own delta.
  if (IsOneOf(data.statType, RaceStatsType::GateScore, RaceStatsType::GateTime))
    data.delta = _previousDelta += data.delta;
  // Only the countdown restarts. The state stays as it is, so an Active message remains for
  // another full showDuration without coming in again.
  RestartTimer();
  ++_repeatedCount;
  RepaintText(data);
  // While the message is still coming in, the update animation is skipped so that it doesn't
  // replace animShow halfway.
  if (CurrentState() == State::Active) animation->Play(animUpdate);
}

std::string HUDPlayerActionMessage::GetNumberString(const MessageData& data) {
  switch (data.statType) {
    case RaceStatsType::JumpDuration:
      // The number is the player's current jump duration and not the delta, which only decides
      // whether there is a number and what sign it gets.
      return LocalizeNumber(Format("{0:N2}", PlayerContext::Player().JumpDuration()));
    case RaceStatsType::NearMiss:
    // An empty number also drops the sign in RepaintText, so the reason stands alone.
    case RaceStatsType::StatistTakedown: return "";
    case RaceStatsType::Shocked:
    case RaceStatsType::GateTime:
      // A delta of 250 or -250 gives 2.5 here. The sign is left to RepaintText.
      return LocalizeNumber(ToText(float(std::abs(data.delta)) / 100));  // from hundredths of a second
    default: return std::to_string(std::abs(data.delta));
  }
}

void HUDPlayerActionMessage::RepaintText(const MessageData& data) const {
  if (IsOneOf(data.statType, RaceStatsType::GateScore, RaceStatsType::GateTime)) {
    const GoalType cup =
        data.statType == RaceStatsType::GateScore ? GoalType::GateCup_MP : GoalType::GateTimeCup_MP;
    // Without a HUD text for the goal, a gate message falls through to the general form below.
    if (const std::string& goal = GameplaySettings::RaceGoal().GetGoalData(cup).hudGoal; !goal.empty()) {
      text->text = Format(msgFormat, Localize(goal) + ":", "", GetNumberString(data));
      return;
    }
  }
  if (data.delta == 0) {
    // The first message uses the singular text with no count; from the second on it is the plural
    // text with "x2", "x3" and so on. Type Unknown is never counted.
    const bool isCounted = _repeatedCount >= 2 && data.statType != RaceStatsType::Unknown;
    text->text = isCounted ? Format(msgFormat, Localize(data.reason), Format("x{0}", _repeatedCount), "")
                           : Format(msgFormat, Localize(data.reasonSingle), "", "");
    return;
  }
  // The stat's settings decide by the size of the delta whether the plural text applies, so -3 and
  // 3 read alike apart from the sign.
  const ScoreSettings::ScoreStatData& stat = GameplaySettings::Score().GetScoreStatData(data.statType);
  const std::string reason =
      Localize(stat.CountsSeveral(std::abs(data.delta)) ? data.reason : data.reasonSingle);
  if (reason.empty()) return;
  const std::string number = GetNumberString(data);
  const char* sign = data.statType == RaceStatsType::Shocked || number.empty() ? ""
                     : data.delta > 0                                          ? "+"
                                                                               : "-";
  text->text = Format(msgFormat, reason, sign + number, "");
}

// --- HUDPlayerMessages ---

void HUDPlayerMessages::OnCreated() { AddListeners(RaceEndController::GetRaceType()); }

void HUDPlayerMessages::OnEnabled() {
  _msgActive.clear();
  _messagesToProcess.clear();
  _updateTimer = 0;
  // The instant hide puts every slot into Inactive, the one state that ShowData accepts, whatever
  // was on screen when the HUD was switched off.
  for (const Ref<HUDPlayerActionMessage>& slot : uiMessages) slot->Hide(true);
}

// In an event the goal's own display tells of what counts towards it.
bool HUDPlayerMessages::IsIgnoreMessage(RaceStatsType type) const {
  const GameEventPtr event = Race::IsEvent() ? RunningEvent() : nullptr;
  if (!event) return false;
  for (const ActiveGameEventGoal& goal : event->Goals()) {
    const GoalType goalType = goal.raceGoal.type;
    // The first reached goal in the list settles the answer for every type, and later goals are
    // not looked at: messages are held back only while the goal display is busy with that very
    // goal.
    if (goalProgressMessage->IsGoalReached(goalType))
      return goalProgressMessage->IsBusy() && goalProgressMessage->Showing() == goalType;
    // For goals not yet reached, a message is dropped if its type is the goal's own stat.
    // StatistTakedown counts as the stat of a goal to destroy cars.
    const RaceStatsType stat = RaceEndUtils::RaceEndTypeToStat(goalType);
    if ((type == stat && stat != RaceStatsType::Unknown) ||
        (type == RaceStatsType::StatistTakedown && stat == RaceStatsType::DestroyCar))
      return true;
  }
  return false;
}

void HUDPlayerMessages::RegisterNotification(int delta, const std::string& reason,
                                             const std::string& reasonSingle, RaceStatsType type) {
  if (IsIgnoreMessage(type)) return;
  // Messages of one type are summed while they wait: two of 50 come out as a single 100, with the
  // texts of the first.
  if (const auto waiting = std::ranges::find(_messagesToProcess, type, &MessageData::statType);
      waiting != _messagesToProcess.end()) {
    waiting->delta += delta;
    return;
  }
  // Different types may lead to the same words on screen. The comparison is on the localized
  // texts, since different keys can read alike, and the later message is dropped.
  const auto readsTheSame = [&](const MessageData& other) {
    return Localize(other.reason) == Localize(reason) &&
           Localize(other.reasonSingle) == Localize(reasonSingle);
  };
  if (std::ranges::none_of(_messagesToProcess, readsTheSame))
    _messagesToProcess.push_back({delta, reason, reasonSingle, type});
}

void HUDPlayerMessages::OnFrame() {
  // The car is checked before the timer can return, so a change of car is noticed at once and not
  // just on a tick.
  FollowCar(PlayerContext::Car());
  if (_updateTimer > 0) {
    _updateTimer -= Time::Delta();
    return;
  }
  _updateTimer = updateRate;
  // This has to come before AddNewMessages. A freed slot that was still listed could be taken
  // again and would then be in the list twice.
  std::erase_if(_msgActive, [](const auto& slot) { return slot->IsFree(); });
  RemoveIrrelevantMessages();
  UpdateActiveMessages();
  AddNewMessages();
}

// A slot that is already hiding is found too, so callers that want to refresh it must check
// IsShowing.
Ref<HUDPlayerActionMessage> HUDPlayerMessages::FindShowing(RaceStatsType type) const {
  const auto found =
      std::ranges::find_if(_msgActive, [type](const auto& slot) { return slot->MessageType() == type; });
  return found == _msgActive.end() ? nullptr : *found;
}

void HUDPlayerMessages::RemoveIrrelevantMessages() {
  using enum RaceStatsType;
  for (const MessageData& waiting : _messagesToProcess)
    std::erase_if(_msgActive, [&](const auto& slot) {
      const RaceStatsType shown = slot->MessageType();
      const bool isSuperseded =
          (waiting.statType == TripleNitro && IsOneOf(shown, Nitro, NitroFlash)) ||
          (waiting.statType == DriftFail &&
           IsOneOf(shown, DriftLength, DriftScore, DriftNice, DriftGreat, DriftPerfect, DriftFail));
      // The slot leaves the list while its exit still plays. It no longer counts against the
      // limit, yet it can't be reused until its object is inactive. As DriftFail supersedes
      // itself, a second one comes in as a new message instead of refreshing the first.
      if (isSuperseded) slot->Hide(false);
      return isSuperseded;
    });
}

void HUDPlayerMessages::UpdateActiveMessages() {
  // The predicate does the update as well as choosing what to erase. A message whose slot is
  // hiding stays queued, and AddNewMessages passes over it too until that slot is gone from the
  // list.
  std::erase_if(_messagesToProcess, [this](const MessageData& waiting) {
    const Ref<HUDPlayerActionMessage> slot = FindShowing(waiting.statType);
    if (!slot || !slot->IsShowing()) return false;
    slot->UpdateData(waiting);
    return true;
  });
}

void HUDPlayerMessages::AddNewMessages() {
  const auto isComingIn = [](const auto& slot) {
    return slot->CurrentState() == HUDMessageSlot::State::ActivationProcess;
  };
  // With four slots at most three are listed at once. At least two slots are needed for anything
  // to appear.
  if (_msgActive.size() + 1 >= uiMessages.size() || std::ranges::any_of(_msgActive, isComingIn)) return;
  // The queue is not strictly first come, first served: a message whose type is still on screen is
  // overtaken by the next type that isn't.
  const auto next = std::ranges::find_if(
      _messagesToProcess, [this](const MessageData& waiting) { return !FindShowing(waiting.statType); });
  const auto free = std::ranges::find_if(uiMessages, [](const auto& slot) { return slot->IsFree(); });
  if (next == _messagesToProcess.end() || free == uiMessages.end()) return;
  (*free)->ShowData(*next);
  _msgActive.push_back(*free);
  _messagesToProcess.erase(next);
}

void HUDPlayerActionMessage::Describe(FieldTable& table) {
  HUDMessageSlot::Describe(table);
  table.Field("msgFormat", &HUDPlayerActionMessage::msgFormat);
  table.Field("animUpdate", &HUDPlayerActionMessage::animUpdate);
}

void HUDPlayerMessages::Describe(FieldTable& table) {
  table.Field("goalProgressMessage", &HUDPlayerMessages::goalProgressMessage);
  table.Field("uiMessages", &HUDPlayerMessages::uiMessages);
  table.Field("driftTooLongText", &HUDPlayerMessages::driftTooLongText);
  table.Field("updateRate", &HUDPlayerMessages::updateRate);
}

}  // namespace zr
