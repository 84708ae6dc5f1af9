/*
 * Subscribes to race, score, gate and car events and turns them into announcements that wait in
 * two priority queues until they are popped. A listener builds a draft with Plain, Filled or Named
 * from the settings entry of its kind, then hands it to Announce or AnnounceLatest, which drop
 * empty drafts and, while muted, all drafts. What gets through is stamped with an expiry time and
 * sorted in by AddNotification. TryPop later discards what has expired and returns the front
 * entry, localized. The subscriptions are made in LateInit, so events raised before it leave no
 * announcement.
 */
#include "race/session/events/gameplay_notifications.h"

#include <stdexcept>

#include "foundation/containers/lists.h"
#include "foundation/localization/localization.h"
#include "foundation/settings/gameplay_settings.h"
#include "foundation/settings/interface_settings.h"
#include "foundation/settings/score_settings.h"
#include "foundation/text/text.h"
#include "platform/canvas/text/label.h"
#include "platform/core/time.h"
#include "race/car/controller/car_controller.h"
#include "race/gameplay/fill_abilities/car_ability_emp_blast.h"
#include "race/session/events/race_events_mediator.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/gates/gate_score.h"
#include "race/session/modes/last_standing_mode_manager.h"
#include "race/session/participants/participant.h"
#include "race/session/participants/player_context.h"
#include "race/session/scoring/race_score_manager.h"
#include "race/upward/player_name.h"

namespace zr {

namespace {

using Kind = GameplayNotificationType;
// None when the settings don't list the kind.
using Draft = std::optional<GameplayNotifications::Announcement>;

// A placeholder that stays in a translated text because the caller of Filled passes no name for it
// is shown as it stands.
constexpr std::string_view keyVictim = "#victim#", keyPlayer = "#player#", keyAttacker = "#attacker#";

// The message is still a localization key here, and name and colour keep their defaults for the
// caller to fill in. The stage picks among entries of the same kind, such as 1 for a lead measured
// in seconds.
Draft Plain(Kind kind, int stage = 0) {
  const RaceEventsSettings::EventData* data = GameplaySettings::RaceEvents().GetEventData(kind, stage);
  if (!data) return {};
  return GameplayNotifications::Announcement{.type = kind,
                                             .message = data->message,
                                             .priority = data->priority,
                                             .maxDelay = data->maxDelay,
                                             .isPositive = data->positive};
}

// Translated at once, with names in place of its placeholders. The HUD shows the message as rich text.
Draft Filled(Kind kind, std::initializer_list<std::pair<std::string_view, std::string_view>> names,
             int stage = 0) {
  Draft draft = Plain(kind, stage);
  if (!draft) return {};
  // The placeholders stand in the translation, not in the key, so it has to be fetched before they
  // can be replaced.
  draft->message = Localize(draft->message);
  // Names are escaped so that a character with a meaning in rich text shows as itself instead of
  // formatting the message.
  for (const auto& [key, name] : names)
    draft->message = ReplaceAll(std::move(draft->message), key, EscapeRichText(name));
  return draft;
}

// Leaves the message a key and puts the name in its own field, unescaped, because that line is
// plain text.
Draft Named(Kind kind, const Participant& participant) {
  Draft draft = Plain(kind);
  if (draft) draft->name = participant.name;
  return draft;
}

Kind TakedownBy(TrapTypes trap) {
  switch (trap) {
    case TrapTypes::GiantGator: return Kind::TakedownByGiantGator;
    case TrapTypes::Gorvak: return Kind::TakedownByGorvak;
    case TrapTypes::Taxi: return Kind::TakedownByTaxi;
    case TrapTypes::PhantomDog: return Kind::TakedownByPhantomDog;
    case TrapTypes::Twinstack: return Kind::TakedownByTwinstack;
    case TrapTypes::None: break;
  }
  // Reached for None and for a value outside the enumeration. A new trap needs its own case above,
  // or its first announced takedown ends in this exception.
  throw std::out_of_range(Format("No announcement for the trap {0}", trap));
}

// Decides two things: which queue AddNotification uses, and whether a takedown shows the victim on
// a second line. NemesisTakedownByPlayer isn't among these kinds, so it goes to the common queue
// with both names in its text.
bool IsAboutThePlayer(Kind kind) {
  return kind == Kind::LeaderTakedownByPlayer || kind == Kind::BotTakedownByPlayer ||
         kind == Kind::GateScore || kind == Kind::Expulsion;
}

// Many races have no scores; there the leader by score is just the first on the list.
bool HasLeaderAScore() {
  const Ref<RaceScoreManager> scores = RaceScoreManager::Instance();
  // Without a score manager the leader is null too, so the return below stops before it touches
  // scores. A leader with 0 points doesn't count.
  const Ref<Participant> leader = scores ? scores->Leader() : nullptr;
  return leader && scores->GetScore(leader->id) > 0;
}

// The feed of a gate cup names them.
bool AreTakedownsInTheFeed() {
  using enum schema::TRaceGoalType;
  const schema::TRaceGoalType goal = RaceEndController::GetRaceType();
  return goal == GateCup_MP || goal == GateTimeCup_MP;
}

}  // namespace

// --- the queues ---

bool GameplayNotifications::Announcement::IsObsolete() const { return lifeTimeEnd <= Time::Now(); }

// Doesn't look at the mute flag; Announce and AnnounceLatest do that before they call it.
void GameplayNotifications::AddNotification(Announcement announcement) {
  if (announcement.type == Type::None) return;
  // The wait counts from now: at game time 40 with a maxDelay of 3, the announcement is obsolete
  // from 43 on. With a maxDelay of 0 it is obsolete at once, and TryPop discards it.
  announcement.lifeTimeEnd = Time::Now() + announcement.maxDelay;
  std::vector<Announcement>& queue =
      IsAboutThePlayer(announcement.type) ? _collectionPlayer : _collectionCommon;
  // Into priorities 5, 3, 3, 1 a new 3 goes at index 1, before both older ones, so the latest of
  // equals is taken first. If the queue is empty or holds only higher priorities, find_if gives
  // the end and the insert appends.
  const auto place = std::ranges::find_if(
      queue, [&](const Announcement& queued) { return queued.priority <= announcement.priority; });
  queue.insert(place, std::move(announcement));
}

Draft GameplayNotifications::TryPop(std::vector<Announcement>& queue) {
  // Expiry is checked only here, so the collections that the getters expose can still hold
  // obsolete entries between two pops.
  std::erase_if(queue, [](const Announcement& queued) { return queued.IsObsolete(); });
  if (queue.empty()) return {};
  // Moved out before the erase, which destroys the front element or overwrites it with the next
  // one.
  Announcement next = std::move(queue.front());
  queue.erase(queue.begin());
  next.message = Localize(next.message);
  return next;
}

void GameplayNotifications::Announce(Draft announcement) {
  if (announcement && !_mute) AddNotification(std::move(*announcement));
}

void GameplayNotifications::AnnounceLatest(Draft announcement) {
  // While muted this returns before the erase, so an older announcement of the same kind keeps
  // waiting.
  if (!announcement || _mute) return;
  // Searches the common queue only, which suits Leading and TeamNearWin. A kind that
  // IsAboutThePlayer accepts would pile up in the other queue.
  std::erase_if(_collectionCommon,
                [&](const Announcement& queued) { return queued.type == announcement->type; });
  AddNotification(std::move(*announcement));
}

// --- what is announced ---

void GameplayNotifications::LateInit() {
  // The bus, the score manager and the knock-out manager may each be absent; then just their
  // announcements are missing. Gates and shocks come from class-wide events and need no instance.
  if (const Ref<RaceEventsMediator> bus = RaceEventsMediator::Instance()) {
    AnnounceTakedowns(*bus);
    AnnounceStandings(*bus);
    AnnounceTraps(*bus);
    AnnounceRaceFlow(*bus);
  }
  GateScore::onPassed.Add(this, &GameplayNotifications::OnPlayerGate);
  if (const Ref<RaceScoreManager> scores = RaceScoreManager::Instance())
    scores->onTeamScoreCriticalStateChanged.Add(this,
                                                &GameplayNotifications::OnTeamScoreCriticalStateChanged);
  if (const Ref<LastStandingModeManager> knockOut = LastStandingModeManager::Instance())
    knockOut->onExpulseParticipant.Add(this,
                                       [this](Participant& out) { Announce(Named(Type::Expulsion, out)); });
  CarAbilityEmpBlast::onShocked.Add(this, [this](CarController& car, float) {
    if (car.IsPlayer()) Announce(Plain(Type::Shocked));
  });
}

void GameplayNotifications::AnnounceTakedowns(RaceEventsMediator& bus) {
  // The player's own takedowns show the victim's name on the second line; the others have both names in their text.
  const auto takedown = [this](Type type) {
    // The kind is captured by value, since the listener outlives the call that made it.
    return [this, type](Participant& attacker, Participant& victim) {
      if (attacker.isNotPlayable || victim.isNotPlayable) return;
      if (PlayerContext::IsPlayer(victim)) return;  // a banner tells him already
      if (IsAboutThePlayer(type) && AreTeamMates(attacker.team, victim.team)) return;  // no feat
      // This holds back takedowns by opponents only; LeaderTakedownByPlayer doesn't depend on a
      // score.
      if (type == Type::LeaderTakedown && !HasLeaderAScore()) return;
      if (type == Type::BotTakedownByBot && AreTakedownsInTheFeed()) return;
      Announce(IsAboutThePlayer(type)
                   ? Named(type, victim)
                   : Filled(type, {{keyVictim, victim.name}, {keyAttacker, attacker.name}}));
    };
  };
  bus.onNemesisTakedownByPlayer.Add(this, takedown(Type::NemesisTakedownByPlayer));
  bus.onNemesisTakedownByOpponent.Add(this, takedown(Type::NemesisTakedown));
  bus.onLeaderTakedownByPlayer.Add(this, takedown(Type::LeaderTakedownByPlayer));
  bus.onLeaderTakedownByOpponent.Add(this, takedown(Type::LeaderTakedown));
  bus.onBotTakedownByPlayer.Add(this, takedown(Type::BotTakedownByPlayer));
  bus.onBotTakedownByBot.Add(this, takedown(Type::BotTakedownByBot));
  bus.onPlayerTakedownsInARowNewStage.Add(
      this, [this](int stage, int) { Announce(Plain(Type::TakedownsInARow, stage)); });
}

void GameplayNotifications::AnnounceStandings(RaceEventsMediator& bus) {
  // The settings word a lead on points first, then one on seconds.
  const auto unit = [] { return GateScore::IsGateTime() ? 1 : 0; };
  // The unit is asked for when the event arrives, not when subscribing. AnnounceLatest keeps a
  // quick change of leaders from queuing several outdated names.
  const auto leading = [this, unit](const std::string& name) {
    if (HasLeaderAScore()) AnnounceLatest(Filled(Type::Leading, {{keyPlayer, name}}, unit()));
  };
  bus.onNewLeader.Add(this, leading);
  // This event carries no name, so the player's is fetched when it is raised. The lambda holds a
  // copy of leading, a local that is gone once this method returns.
  bus.onPlayerBecomeALeader.Add(this, [leading] { leading(Upward<PlayerName>::Get().PlayerNameForUI()); });
  bus.onPlayerLoseLeadership.Add(this, [this, unit] { Announce(Plain(Type::LoseLeadership, unit())); });
  bus.onPlayerLeadingNewStage.Add(this,
                                  [this](int stage, int) { Announce(Plain(Type::LeadingTime, stage)); });
  bus.onPlayerNemesisChange.Add(this, [this] { Announce(Plain(Type::NemesisChange)); });
}

void GameplayNotifications::AnnounceTraps(RaceEventsMediator& bus) {
  const auto activation = [this](Type type) {
    return [this, type](Participant& activator) {
      if (!activator.isNotPlayable) Announce(Filled(type, {{keyPlayer, activator.name}}));
    };
  };
  bus.onActivateGiantGatorTrap.Add(this, activation(Type::GiantGatorTrapActivated));
  bus.onActivateGorvakTrap.Add(this, activation(Type::GorvakTrapActivated));
  bus.onActivateTaxiTrap.Add(this, activation(Type::TaxiTrapActivated));
  // The attacker is ignored, and unlike in the car takedowns the victim may be the player. The
  // kind is looked up only for playable victims.
  bus.onDestructedByTrap.Add(this, [this](TrapTypes trap, Participant& victim, Ref<Participant>) {
    if (!victim.isNotPlayable) Announce(Filled(TakedownBy(trap), {{keyVictim, victim.name}}));
  });
  bus.onBossArrived.Add(this, [this] { Announce(Plain(Type::BossArrived)); });
  bus.onBossEscaped.Add(this, [this] { Announce(Plain(Type::BossEscaped)); });
}

void GameplayNotifications::AnnounceRaceFlow(RaceEventsMediator& bus) {
  bus.onRaceEndByCondition.Add(this, [this](Participant& participant, RaceEndType end) {
    if (end == RaceEndType::TimeIsOver) Announce(Filled(Type::TimeIsOver, {{keyPlayer, participant.name}}));
  });
  bus.onRespawnCar.Add(this, [this](Participant& participant) {
    if (!participant.isNotPlayable && !PlayerContext::IsPlayer(participant))
      Announce(Filled(Type::CarSpawn, {{keyPlayer, participant.name}}));
  });
}

// In a gate-time cup the critical team is the one that runs out of time, so it is the other one that nearly wins.
void GameplayNotifications::OnTeamScoreCriticalStateChanged(int team, bool isCritical) {
  // Only entering the critical state is news. Leaving it doesn't withdraw a message that is
  // already queued.
  if (!isCritical) return;
  const bool isGateTime = GateScore::IsGateTime();
  // Comparing with isGateTime flips the result in a gate-time cup. If our team turns critical
  // there, true != true gives false and the opponents are named; in a score cup true != false
  // gives true and we are.
  const bool isOursWinning = (team == PlayerContext::Player().team) != isGateTime;
  const std::string name =
      Localize(At(GameplaySettings::AdditionalLocalized().teamNames, isOursWinning ? 0 : 1));
  Draft draft = Filled(Type::TeamNearWin, {{keyVictim, name}});
  const std::vector<Color>& colors = GameplaySettings::ColorSettings().teamColors;
  // In a score cup team 1 takes colour 1 - 1 = 0, its own. In a gate-time cup with two colours it
  // takes 1 % 2 = 1 and team 2 takes 2 % 2 = 0, the colour of the other team, which is the one
  // named.
  if (draft && !colors.empty())
    draft->color = At(colors, isGateTime ? team % static_cast<int>(colors.size()) : team - 1);
  AnnounceLatest(std::move(draft));
}

void GameplayNotifications::OnPlayerGate(int comboCount) {
  const RaceEventsSettings& settings = GameplaySettings::RaceEvents();
  const RaceEventsSettings::GateComboData* combo = settings.GetGateCombosData(comboCount);
  Draft draft = Plain(Type::GateScore);
  // A combo count without settings data gives no announcement, even if the kind itself is listed.
  if (!draft || !combo) return;
  // The combo's text replaces that of the kind's entry, whose priority and delay still apply.
  draft->message = combo->message;
  draft->disableBlackStrip = true;
  // Only the bonus that counts in this mode is tested; without one the second line stays empty.
  if (GateScore::IsGateTime() ? combo->timeBonus > 0 : combo->scoreBonus > 0)
    draft->name = GateScore::RewardText(combo->scoreBonus, combo->timeBonus);
  Announce(std::move(draft));
}

template struct Registered<GameplayNotifications>;

}  // namespace zr
