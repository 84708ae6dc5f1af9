/*
 * Drives the HUD's large banners, a general notification strip and the race announcements.
 * HUDMainMessages reacts to crash cameras directly, while the player's wrecks of others go through
 * a queue and a team's critical score through a settling time, both worked off in OnFrame.
 * HUDNotificationMessage is reached through static calls on one shared instance and times itself
 * with a routine. HUDRaceNotifications polls its queue and takes the next entry only after a
 * cooldown.
 */
#include "ui/hud/messages/main_messages.h"

#include "foundation/containers/lists.h"
#include "foundation/localization/localization.h"
#include "foundation/objects/object_extensions.h"
#include "platform/animation/animator.h"
#include "platform/canvas/graphic.h"
#include "platform/canvas/sprites/sprite.h"
#include "platform/canvas/text/label.h"
#include "platform/core/format.h"
#include "platform/core/time.h"
#include "race/gameplay/collidables/collidable.h"
#include "race/gameplay/damage/damage_types.h"
#include "race/session/events/car_lookup.h"
#include "race/session/events/gameplay_notifications.h"
#include "race/session/events/race_events_mediator.h"
#include "race/session/events/track_events.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/participants/participant.h"
#include "race/session/participants/player_context.h"
#include "race/session/scoring/race_score_manager.h"
#include "race/upward/looks/crash_cameras.h"
#include "ui/hud/screen/hud_helpers.h"

namespace zr {

// Explicit instantiation generates Registered's code for these types here, though nothing else in
// the code below refers to it.
template struct Registered<HUDMainMessages>;
template struct Registered<HUDNotificationMessage>;
template struct Registered<HUDRaceNotifications>;

void HUDMainMessages::OnCreated() {
  // Has to be read before the first banner, because ShowEliminated overwrites this label with the
  // finished text.
  _eliminatedFormat = eliminated.name->text;
  RaceEventsMediator& bus = *RaceEventsMediator::Instance();
  CrashCameras::onActivate.Add(this, &HUDMainMessages::CrashCameraOnActivate);
  CrashCameras::onDeactivate.Add(this, &HUDMainMessages::HideAll);
  RaceScoreManager::Instance()->onTeamScoreCriticalStateChanged.Add(this,
                                                                    &HUDMainMessages::OnTeamScoreCritical);
  bus.onDestructed.Add(this, &HUDMainMessages::OnDestructed);
  // CrashCameraOnActivate shows nothing for DestructReason::TrapGator; for the GiantGator trap the
  // crash banner comes from here.
  bus.onDestructedByTrap.Add(this, [this](TrapTypes trap, Participant& victim, Ref<Participant>) {
    if (trap == TrapTypes::GiantGator && PlayerContext::IsPlayer(victim)) ShowBanner(*crashed);
  });
}

// Waiting wrecks are dropped and the run ends, so the next wreck counts as 1. The team state is
// kept: a team already announced isn't announced again because its banner was hidden here.
void HUDMainMessages::HideAll() {
  SetActiveSafe(std::vector{crashed, eliminated.root, eliminateOpponent.root, teamWinning.root}, false);
  _wrecks.clear();
  _wreckCount = 0;
  _wreckTimer = 0;
}

void HUDMainMessages::ShowBanner(SceneObject& root) {
  root.SetActive(true);
  // The root is activated before its clip starts; a root without a clip player simply appears.
  if (const Ref<ClipPlayer> animation = root.Get<ClipPlayer>()) animation->Play();
}

void HUDMainMessages::OnFrame() {
  UpdateWrecks();
  UpdateTeams();
}

// --- the player's own wreck ---

void HUDMainMessages::CrashCameraOnActivate() {
  // Clears the other banners and the waiting wrecks first, so that the player's own wreck stands
  // alone.
  HideAll();
  switch (PlayerContext::Player().DestructInfo().reason) {
    case DestructReason::JamCollision: return ShowEliminated(eliminated.sandwitchedTxt);
    case DestructReason::BoostCollision:
    case DestructReason::VerticalCollision:
    case DestructReason::Ability: return ShowEliminated(eliminated.eliminatedTxt);
    case DestructReason::TrapGator: return;
    default: return ShowBanner(*crashed);
  }
}

void HUDMainMessages::ShowEliminated(const std::string& headerKey) const {
  const Participant::DestructionInfo& info = PlayerContext::Player().DestructInfo();
  const Ref<Participant> attacker =
      info.attackerCarController ? info.attackerCarController->Player() : nullptr;
  // In a team race the attacker's team decides, and without an attacker the colour is orange.
  // Elsewhere there are no team mates, so blue means that nobody else did it: no attacker, or the
  // player.
  const bool isTeammate = RaceEndController::IsTeamRace() ? attacker && IsPlayersTeam(attacker->team)
                                                          : !attacker || PlayerContext::IsPlayer(*attacker);
  eliminated.header->text = Localize(headerKey);
  // The name comes from the destruction info and not from the attacker, so it can be shown even
  // when no attacker is found. An empty name leaves the line blank.
  eliminated.name->text = info.attackerName.empty()
                              ? ""
                              : Format(Localize(_eliminatedFormat), EscapeRichText(info.attackerName),
                                       HexColor(isTeammate ? colorBlue : colorOrange));
  ShowBanner(*eliminated.root);
}

// --- the opponents' wrecks ---

void HUDMainMessages::OnDestructed(Collidable& victim, Ref<Collidable> attacker) {
  const Ref<Participant> wrecked = ParticipantOf(victim), wrecker = ParticipantOf(attacker);
  // Only wrecks caused by the player pass, and not the player's own.
  if (!wrecker || !PlayerContext::IsPlayer(*wrecker) || !wrecked || wrecked->isNotPlayable ||
      wrecked == wrecker)
    return;
  ShowOpponentEliminated(RaceEndController::IsTeamRace() && IsPlayersTeam(wrecked->team), wrecked->name);
}

void HUDMainMessages::ShowOpponentEliminated(bool isTeammate, const std::string& name) {
  // Queued with count 0 and without touching _wreckCount, so hitting a team mate neither adds to a
  // run nor resets it.
  if (isTeammate) return _wrecks.push_back({isTeammate, name, 0});
  // A run lasts as long as a banner is up or a wreck waits. A first wreck gets 1, a second during
  // its banner gets 2, and one after the banner has gone starts at 1 again. The count is stored
  // with the wreck, since more may follow before it is shown.
  _wreckCount = eliminateOpponent.root->IsActive() || !_wrecks.empty() ? _wreckCount + 1 : 1;
  _wrecks.push_back({isTeammate, name, _wreckCount});
}

// A waiting wreck cuts the showing banner short once its animation has played.
void HUDMainMessages::UpdateWrecks() {
  const EliminateOpponentMessage& banner = eliminateOpponent;
  _wreckTimer -= Time::Delta();
  // With 4 seconds of display and 1 of animation, a waiting wreck ends the banner once less than 3
  // seconds are left, that is after its first second.
  if (!_wrecks.empty() && _wreckTimer < banner.comboCollectDuration - banner.animationDurtation)
    _wreckTimer = 0;
  if (_wreckTimer > 0) return;
  // Hiding takes a frame of its own: the root goes inactive now, and the next wreck is shown in
  // the following frame at the earliest.
  if (banner.root->IsActive()) return banner.root->SetActive(false);
  if (_wrecks.empty()) return;

  // A reference into the queue, so the entry may be popped only after its last use below.
  const Wreck& wreck = _wrecks.front();
  _wreckTimer = banner.comboCollectDuration;
  banner.topZone->SetActive(wreck.count > 1);
  banner.bottomZone->SetActive(true);
  banner.name->color = wreck.isTeammate ? colorBlue : colorOrange;
  banner.name->text = EscapeRichText(wreck.name);
  // Runs longer than the list use its last text: with three entries, a count of 5 gives min(5, 3)
  // - 1 = 2. Team mates, whose count of 0 would give -1, take the other branch.
  banner.combo->text =
      Localize(wreck.isTeammate ? banner.teammateDescription
                                : At(banner.countDescription,
                                     std::min(wreck.count, int(banner.countDescription.size())) - 1));
  ShowBanner(*banner.root);
  _wrecks.pop_front();
}

void HUDMainMessages::OnTeamScoreCritical(int team, bool isCritical) {
  // The end of a critical state matters only for the team being followed. If team 2 is followed, a
  // report that team 1 is no longer critical changes nothing, while one that team 1 is critical
  // switches to it.
  if (!isCritical && team != _criticalTeam) return;
  _criticalTeam = isCritical ? team : 0;
  // Each accepted report starts the settling time anew, even one that repeats the same team.
  _criticalSeconds = 0;
}

// In a close race the teams take turns, so only one that stays critical is told, and only once until it is the other.
// That team is about to win, except in a gate-time cup, where its time is running out.
void HUDMainMessages::UpdateTeams() {
  constexpr float settleSeconds = 2, seconds = 2;
  // Done before the early returns below, or a banner would stay up when there is nothing new to
  // tell.
  if ((_teamTimer -= Time::Delta()) < 0) teamWinning.root->SetActive(false);
  // Places change hands all along a race cup, so there a lead tells little before the last part of the way.
  constexpr float lastPart = 80;  // percent
  // Returning here also keeps _criticalSeconds from growing, so the two settling seconds in a race
  // cup begin at 80 percent at the earliest.
  if (RaceEndController::GetRaceType() == GoalType::RaceCup_MP &&
      CoveredPercent(PlayerContext::Player()) < lastPart)
    return;
  // The order matters: time is added only for a team that is critical and not the one last
  // announced.
  if (_criticalTeam == 0 || _criticalTeam == _announcedTeam ||
      (_criticalSeconds += Time::Delta()) < settleSeconds)
    return;
  _announcedTeam = _criticalTeam;
  // The comparison flips the side for a gate-time cup. If the player's team is critical there,
  // true != true gives false and the orange banner shows; in other races true != false gives the
  // blue one.
  const bool isOurs =
      IsPlayersTeam(_criticalTeam) != (RaceEndController::GetRaceType() == GoalType::GateTimeCup_MP);
  teamWinning.winTxt->text = Localize(isOurs ? teamWinning.winBlueText : teamWinning.winOrangeText);
  teamWinning.arrow->sprite = isOurs ? teamWinning.teamBlue : teamWinning.teamOrange;
  teamWinning.arrow->color = isOurs ? colorBlue : colorOrange;
  _teamTimer = seconds;
  ShowBanner(*teamWinning.root);
}

// --- HUDNotificationMessage ---

void HUDNotificationMessage::Show(TypeMsg type, const std::string& text, float seconds) {
  // Without an instance the message is dropped, not kept for later.
  if (!_instance) return;
  // Stops the previous message's routine as well; otherwise its timer would hide the new message
  // too early.
  _instance->HideMsg();
  // A type without a scheme keeps the colours of the message before it.
  if (const ColorScheme* scheme = FindEntry(_instance->schemes, &ColorScheme::type, type)) {
    _instance->text->color = scheme->colorText;
    _instance->bg->color = scheme->colorBg;
  }
  _instance->StartRoutine(_instance->ShowMsg(text, seconds));
}

void HUDNotificationMessage::Hide() {
  if (_instance) _instance->HideMsg();
}

// The text is taken by value, because a coroutine can outlive the string its caller passed.
Routine HUDNotificationMessage::ShowMsg(std::string message, float seconds) {
  text->text = std::move(message);
  animatin->Object().SetActive(true);
  animatin->Play();
  if (seconds <= 0) co_return;
  co_await Seconds(seconds);
  // HideMsg stops all routines of the component, this one included, so it has to be the last step.
  HideMsg();
}

void HUDNotificationMessage::HideMsg() {
  StopAllRoutines();
  animatin->Stop();
  animatin->Object().SetActive(false);
}

// --- HUDRaceNotifications ---

void HUDRaceNotifications::OnFrame() {
  // Nothing is popped during the cooldown or before the start, so the entries wait in their queue.
  if (Time::Now() < _nextNotificationTime || !RaceEndController::IsGameStarted()) return;
  GameplayNotifications& queues = *GameplayNotifications::Instance();
  const auto news = collectionType == NotificationsCollection::Player ? queues.TryPopPlayerNotification()
                                                                      : queues.TryPopCommonNotification();
  // An empty queue doesn't start the cooldown, so the next entry is shown in the frame in which it
  // is found.
  if (!news) return;
  label->text = news->message;
  label->color = news->color;
  if (labelName) labelName->text = EscapeRichText(news->name);
  // A trigger stays set until the animator uses it, so both are cleared, or an old one could fire
  // along with the new.
  animatorBig->ResetTrigger("Positive");
  animatorBig->ResetTrigger("Negative");
  animatorBig->SetTrigger(news->isPositive ? "Positive" : "Negative");
  _nextNotificationTime = Time::Now() + cooldown;
  if (blackStrip) blackStrip->SetEnabled(!news->disableBlackStrip);
}

void HUDMainMessages::EliminatedMessage::Describe(FieldTable& table) {
  table.Field("root", &EliminatedMessage::root);
  table.Field("header", &EliminatedMessage::header);
  table.Field("name", &EliminatedMessage::name);
  table.Field("sandwitchedTxt", &EliminatedMessage::sandwitchedTxt);
  table.Field("eliminatedTxt", &EliminatedMessage::eliminatedTxt);
}

void HUDMainMessages::EliminateOpponentMessage::Describe(FieldTable& table) {
  table.Field("root", &EliminateOpponentMessage::root);
  table.Field("topZone", &EliminateOpponentMessage::topZone);
  table.Field("bottomZone", &EliminateOpponentMessage::bottomZone);
  table.Field("name", &EliminateOpponentMessage::name);
  table.Field("combo", &EliminateOpponentMessage::combo);
  table.Field("comboCollectDuration", &EliminateOpponentMessage::comboCollectDuration);
  table.Field("animationDurtation", &EliminateOpponentMessage::animationDurtation);
  table.Field("countDescription", &EliminateOpponentMessage::countDescription);
  table.Field("teammateDescription", &EliminateOpponentMessage::teammateDescription);
}

void HUDMainMessages::TeamWinningMessage::Describe(FieldTable& table) {
  table.Field("root", &TeamWinningMessage::root);
  table.Field("winTxt", &TeamWinningMessage::winTxt);
  table.Field("arrow", &TeamWinningMessage::arrow);
  table.Field("teamBlue", &TeamWinningMessage::teamBlue);
  table.Field("teamOrange", &TeamWinningMessage::teamOrange);
  table.Field("winBlueText", &TeamWinningMessage::winBlueText);
  table.Field("winOrangeText", &TeamWinningMessage::winOrangeText);
}

// Three of these fields are structs, whose parts are listed by their own Describe.
void HUDMainMessages::Describe(FieldTable& table) {
  table.Field("crashed", &HUDMainMessages::crashed);
  table.Field("eliminated", &HUDMainMessages::eliminated);
  table.Field("eliminateOpponent", &HUDMainMessages::eliminateOpponent);
  table.Field("teamWinning", &HUDMainMessages::teamWinning);
  table.Field("colorBlue", &HUDMainMessages::colorBlue);
  table.Field("colorOrange", &HUDMainMessages::colorOrange);
}

void HUDNotificationMessage::ColorScheme::Describe(FieldTable& table) {
  table.Field("type", &ColorScheme::type);
  table.Field("colorText", &ColorScheme::colorText);
  table.Field("colorBg", &ColorScheme::colorBg);
}

// The keys are plain strings, so renaming a member doesn't change the key it is listed under.
void HUDNotificationMessage::Describe(FieldTable& table) {
  table.Field("text", &HUDNotificationMessage::text);
  table.Field("bg", &HUDNotificationMessage::bg);
  table.Field("animatin", &HUDNotificationMessage::animatin);
  table.Field("schemes", &HUDNotificationMessage::schemes);
}

void HUDRaceNotifications::Describe(FieldTable& table) {
  table.Field("animatorBig", &HUDRaceNotifications::animatorBig);
  table.Field("label", &HUDRaceNotifications::label);
  table.Field("labelName", &HUDRaceNotifications::labelName);
  table.Field("blackStrip", &HUDRaceNotifications::blackStrip);
  table.Field("cooldown", &HUDRaceNotifications::cooldown);
  table.Field("collectionType", &HUDRaceNotifications::collectionType);
}

}  // namespace zr
