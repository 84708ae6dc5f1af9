/*
 * Takes a race from its selection through the countdown to the result. The selection lives in the
 * world state, so it can be made before a race scene has its controller; Init completes it,
 * subscribes to the finish line and starts the timer. Each frame then advances the countdown or,
 * once the race is on, looks for the end of time. Finish line, time limit and lost server all lead
 * to CarEndRace, and from there to EndRace and the result. Offline the program decides on its own,
 * a race server decides for everybody and tells its clients, and a pure client mostly waits.
 * Several flags see to it that an end is handled once, although more than one path may lead to it.
 */
#include "race/session/flow/race_end_controller.h"

#include "foundation/scenes/loading_scene_manager.h"
#include "foundation/settings/gameplay_settings.h"
#include "foundation/time/coroutine_starter.h"
#include "foundation/upward/tutorial_state.h"
#include "platform/core/log.h"
#include "platform/core/world_state.h"
#include "platform/scene/world.h"
#include "race/car/controller/car_controller.h"
#include "race/gameplay/damage/gameplay_destructible.h"
#include "race/net/session/u_network_time.h"
#include "race/net/u_network.h"
#include "race/session/definitions/race_list.h"
#include "race/session/flow/race_end_collider.h"
#include "race/session/flow/race_end_utils.h"
#include "race/session/flow/race_result.h"
#include "race/session/modes/last_standing_mode_manager.h"
#include "race/session/participants/player_context.h"
#include "race/session/participants/team_competition_manager.h"
#include "race/session/scene/race.h"
#include "race/session/scoring/race_score_manager.h"
#include "race/session/scoring/race_stats.h"
#include "race/session/spawning/car_spawn_manager.h"
#include "race/session/standings/race_leader_board.h"
#include "race/upward/looks/race_cameras.h"
#include "race/upward/looks/start_cameras.h"
#include "race/upward/modes/tutorial_races.h"
#include "race/upward/network/race_network.h"
#include "race/upward/race_controls.h"
#include "race/upward/race_hud.h"
#include "server/calls/matchmaking_calls.h"
#include "server/profile/profile.h"

// The selected race, the countdown and the ways in which a race ends. Whether the goal is reached: race_end_goals.cpp.

namespace zr {
namespace {

// Kept apart from the controller, which comes and goes with the race scene. What must not carry
// over into the next race has to be reset by hand: Init and OnBeforeDestroy do that.
struct RaceSelection {
  RaceEventPtr race;
  // A copy of the goal, empty without a race. It can differ from the race's own goal, see
  // SelectRaceForScene.
  std::optional<RaceGoal> goal;
  schema::TRaceMode mode = schema::TRaceMode::League;
  AdditionalRaceSettings additionalSettings;
  bool isRaceActive = false;
  bool isServersRace = false;  // this program has been a client in it
};

RaceSelection& Selection() { return WorldState<RaceSelection>(); }

RaceNetwork& RaceNet() { return Upward<RaceNetwork>::Get(); }

float OfflineCountdown() { return static_cast<float>(GameplaySettings::RaceJoinSettings().countdown); }

// A client counts down only once it knows the start tick and has all cars.
bool IsClientReadyForCountdown() {
  // A start tick of 0 means that the server hasn't told it yet. With an empty line-up all_of is
  // true, so then the first two conditions decide alone.
  return RaceNet().IsClockInited() && UNetwork::Ticks().startGameTick != 0 &&
         std::ranges::all_of(TeamCompetitionManager::Instance()->Players(), [](const auto& player) {
           return player->participant && player->participant->currentCarController;
         });
}

void SwitchToCountdownCamera() {
  if (UNetwork::IsServer()) return;
  StartCameras& cameras = Upward<StartCameras>::Get();
  cameras.SkipStaticTeamFlyAround();
  // This runs for each announced second, so the camera is selected only if it isn't the
  // countdown's already.
  if (!cameras.IsCountdownCamera()) Race::Instance()->SelectCamera(TypeCarCamera::CountDown, false);
}

}  // namespace

template struct Registered<RaceEndController>;

// --- the selected race ---

void RaceEndController::SetTargetEvent(RaceEventPtr race, bool noLog) {
  RaceSelection& selection = Selection();
  if (!noLog && selection.race && selection.race != race) LogInfo("Trying to switch target race event");
  // The goal has to be read before the next line moves the race away; afterwards the pointer would
  // be empty and the goal lost.
  selection.goal = race ? std::optional(race->goal.Impl()) : std::nullopt;
  selection.race = std::move(race);
}

const RaceEventPtr& RaceEndController::TargetRaceEvent() { return Selection().race; }
// Points into the selection, so it holds only until the next SetTargetEvent. Null means that no
// goal is set.
const RaceGoal* RaceEndController::Goal() { return Selection().goal ? &*Selection().goal : nullptr; }
schema::TRaceMode RaceEndController::CurrentMode() { return Selection().mode; }
void RaceEndController::SetMode(schema::TRaceMode mode) { Selection().mode = mode; }
AdditionalRaceSettings& RaceEndController::GetAdditionalRaceSettings() {
  return Selection().additionalSettings;
}
bool RaceEndController::IsRaceActive() { return Selection().isRaceActive; }
void RaceEndController::SetRaceActive(bool active) { Selection().isRaceActive = active; }

bool RaceEndController::IsIntroRace() { return Tutorial().IsIntroRace(); }

schema::TRaceGoalType RaceEndController::GetRaceType() {
  return Goal() ? Goal()->type : schema::TRaceGoalType::None;
}

RaceGoal::ScoringType RaceEndController::GetScoringType() {
  return Goal() ? Goal()->Scoring() : RaceGoal::ScoringType::Unknown;
}

// Any connection counts, also with a goal that isn't a multiplayer one.
bool RaceEndController::IsMultiplayer() {
  return (Goal() && Goal()->IsMultiplayer()) || UNetwork::IsConnected();
}
bool RaceEndController::IsTeamRace() { return Goal() && Goal()->IsTeamRace() && IsMultiplayer(); }

// A race scene that was opened without a race, or with one of another scene, runs a race of its own.
void RaceEndController::SelectRaceForScene() const {
  const RaceListAsset& list = RaceListAsset::AllRaces();
  // The default race is looked up by its code name; without a name the first race of the list is
  // taken.
  if (!TargetRaceEvent() && !list.RaceList().empty())
    SetTargetEvent(defaultRace.empty() ? list.RaceList().front() : list.GetRaceByCodeName(defaultRace));
  if (IsIntroRace())
    Profile::Instance()->DebugSetCar(Upward<TutorialRaces>::Get().TutorialCarModelVisual(), 0, 0);

  const auto isHere = [this](const RaceEventPtr& race) {
    return race && race->trackLocation.sceneName == Object().InScene().Name();
  };
  if (isHere(TargetRaceEvent())) return;
  const auto found = std::ranges::find_if(list.RaceList(), isHere);
  // If no race belongs to this scene, the selected one stays, even though it names another scene.
  if (found == list.RaceList().end()) return;
  // Sets the race directly instead of through SetTargetEvent, because that would replace the goal
  // as well. A goal that was chosen beforehand stays, and only a missing one is filled in.
  Selection().race = *found;
  if (!Goal()) Selection().goal = (*found)->goal.Impl();
}

// --- life ---

void RaceEndController::Init() {
  SingletonDestructible::Init();
  _raceTime.SetLimit(raceTimeSeconds);
  SelectRaceForScene();
  if (_raceEndCollider)
    _raceEndCollider->onFinishColliderEnter.Add(this, &RaceEndController::OnFinishColliderEnter);
  raceEndEffectProcessor.onParticipantFinished.Add(this, &RaceEndController::OnParticipantReachFinish);

  RaceResult::onShown.Add(this, &RaceEndController::OnResultShown);

  SetRaceActive(true);
  // Cleared for each race, since OnFrame only ever turns it on.
  Selection().isServersRace = false;
  RaceStats::onStatsChange.Add(this, &RaceEndController::OnStatsChange);
  // On a pure client the player's state is left as it is.
  if (!UNetwork::IsPureClient()) {
    PlayerContext::Player().isRaceEnded = false;
    PlayerContext::Player().SetNewStatus();
  }
  // Comes last because on a server it already sends the race's parameters, for which the race has
  // to be selected.
  StartTimer();
}

void RaceEndController::LateInit() {
  if (const auto lastStanding = World::Current().FindAny<LastStandingModeManager>(true))
    lastStanding->Object().SetActive(GetRaceType() == schema::TRaceGoalType::LastCoilerStandingGates);
  // The scores are optional. OnDisabled asks for them again, as they may be gone before this
  // object is.
  if (const Ref<RaceScoreManager> scores = RaceScoreManager::Instance()) {
    scores->onParticipantScoreChange.Add(this, &RaceEndController::OnParticipantScoreChange);
    scores->onTeamScoreChange.Add(this, &RaceEndController::OnTeamScoreChange);
  }
}

void RaceEndController::OnFrame() {
  if (!Race::Instance()) return;
  // Once true, this stays true after the connection breaks. That is how a lost server is told
  // apart from a race that was offline from the start.
  Selection().isServersRace |= UNetwork::IsPureClient();
  // A team's result hangs on all places, so those who still drive keep the ones that they have when the server is lost.
  if (Selection().isServersRace && !UNetwork::IsClient() && IsTeamRace() &&
      PlayerContext::Player().isRaceEnded)
    MakeAllFinish();
  if (!_isCountdownFinish) UpdateCountdown();
  // Stands before the check for a running race, since a team's result may become known only after
  // the race is switched off.
  UpdateProfileStatsWhenResultIsKnown();
  if (!Race::IsOn()) return;
  _raceTime.StopTime();
  CheckTimeOver();
  CheckServerEnd();
}

void RaceEndController::OnStep() {
  if (Race::Instance()) raceEndEffectProcessor.ProcessFinish();
}

void RaceEndController::OnDisabled() {
  RaceStats::onStatsChange.Remove(this, &RaceEndController::OnStatsChange);
  if (const Ref<RaceScoreManager> scores = RaceScoreManager::Instance()) {
    scores->onParticipantScoreChange.Remove(this, &RaceEndController::OnParticipantScoreChange);
    scores->onTeamScoreChange.Remove(this, &RaceEndController::OnTeamScoreChange);
  }
}

// On a restart the next race is on its way already, and counts as running.
void RaceEndController::OnBeforeDestroy() {
  SetRaceActive(LoadingSceneManager::IsLoading() && LoadingSceneManager::loadingRace);
  // The additional settings are meant for one race only and would otherwise reach the next.
  GetAdditionalRaceSettings().Reset();
}

// --- the clock ---

bool RaceEndController::IsServerLost() {
  // True after a client has lost its server. Time limit and finish line are then ignored; team
  // races are left out because OnFrame ends them for everybody.
  return Selection().isServersRace && !UNetwork::IsClient() && !IsTeamRace();
}

// Online the ticks decide, offline the clock. With a start tick of 500 the race has not begun at
// tick 499, but it has at 500; a start tick of 0 means that none is set.
bool RaceEndController::IsGameStarted() {
  if (UNetwork::IsConnected())
    return UNetwork::Ticks().startGameTick != 0 &&
           UNetwork::Ticks().fixedTicks >= UNetwork::Ticks().startGameTick;
  return RaceTime() > 0;
}

bool RaceEndController::IsDrivingTime() { return IsGameStarted() || RaceRole::Current().isSimulatingTrack; }
float RaceEndController::RaceTime() { return Instance() ? Instance()->_raceTime.RaceTime() : 0; }
float RaceEndController::CountdownTime() { return Instance() ? Instance()->_raceTime.GetCountdownTime() : 0; }

void RaceEndController::SetTimeLimit(float limitSeconds, float alertSeconds) {
  // The limit from Init doesn't end a race by itself. CheckTimeOver heeds it only after this flag
  // is set.
  _isTimeLimited = true;
  _raceTime.SetLimit(limitSeconds);
  _alertTime = alertSeconds;
}

// --- the countdown ---

void RaceEndController::StartTimer() {
  _sceneLoadTime = Time::Now();
  // A server puts the start a whole session away, so in effect it waits until ResetStartTimer,
  // SkipStartTimer or StartCountdownForAllCars brings it nearer.
  SetStartRaceTime(Time::Now() + (UNetwork::IsServer() ? maxSessionTime : OfflineCountdown()));
}

void RaceEndController::ResetStartTimer() {
  SetStartRaceTime(Time::Now() + (UNetwork::IsServer() ? delayStartTime : OfflineCountdown()));
}

void RaceEndController::SkipStartTimer() {
  // Can only shorten the wait. If fastStartTime were 3 s, a countdown with 10 s left would drop to
  // 3 s, and one with 2 s left would go on unchanged.
  if (!UNetwork::IsPureClient() && _raceTime.GetCountdownTime() > fastStartTime)
    SetStartRaceTime(Time::Now() + fastStartTime);
}

// Every change of the start goes through here, so that a server's clients hear of it.
void RaceEndController::SetStartRaceTime(double startTime) {
  _isStarted = true;
  _raceTime.SetStartTime(startTime);
  if (!UNetwork::IsServer()) return;
  // The race time is negative before the start, so subtracting it gives a tick in the future. With
  // steps of 0.02 s and 3 s to go, -3 / 0.02 = -150, and the start lies 150 ticks ahead. The tick
  // must be set before the parameters are sent.
  UNetwork::NetworkTime().SetStartGameTick(UNetwork::Ticks().fixedTicks -
                                           ToInt(std::ceil(_raceTime.RaceTime() / Time::Step())));
  RaceNet().SendRaceParam();
}

void RaceEndController::StartCountdownForAllCars(float seconds) {
  // Does nothing once the race has begun, and won't lengthen a countdown. Without a controller
  // RaceTime() is 0, so this line also keeps the next one from using a null instance.
  if (UNetwork::IsPureClient() || RaceTime() >= 0 || seconds >= CountdownTime()) return;
  Instance()->SetStartRaceTime(Time::Now() + seconds);
  for (CarController* car : CarController::Instances()) car->StartCountdownEffects();
}

void RaceEndController::HideUI() {
  RaceControls& controls = Upward<RaceControls>::Get();
  controls.ShowNitroButton(false);
  controls.ShowAccelerationButton(false);
  controls.ShowAbilityButton(false);
  controls.ShowTurnsAndBrakes(false);
}

void RaceEndController::UpdateCountdown() {
  constexpr int firstAnnouncedSecond = 4;
  if (UNetwork::IsPureClient() && !IsClientReadyForCountdown()) return;
  const float left = _raceTime.GetCountdownTime();
  // A last second of 0 marks a countdown that hasn't begun. Both values set below differ from 0,
  // so the buttons are hidden only once: 10.4 s left give 10, and 3.2 s give -1, which equals no
  // second and so lets the first one be announced.
  if (left > 0 && _lastCountdown == 0) {
    HideUI();
    // A longer countdown begins with a whole second that is announced for all of its length.
    _lastCountdown = left > firstAnnouncedSecond ? ToInt(left) : -1;
  }
  // Tested ahead of the tutorial, which can silence the announcements but must not hold up the
  // start.
  if (IsGameStarted()) return OnCountdownFinished();

  const TutorialState& tutorial = Tutorial();
  if (tutorial.EnableTutorial() && tutorial.IsStepComplete(TutorialStepName::Step1LaunchFirstRace) &&
      !tutorial.IsStepComplete(TutorialStepName::Step2ReachFinish))
    return;
  // Rounds up, so 2.3 s left are announced as 3. The second stays the same for many frames and is
  // announced only when it changes; below 1 there is nothing to announce, as when the clock has
  // run out but the start tick isn't reached yet.
  const int second = ToInt(std::ceil(left));
  if (second < 1 || second > firstAnnouncedSecond || second == _lastCountdown) return;
  SwitchToCountdownCamera();
  _lastCountdown = second;
  onCountdownChanged.SafetyInvoke(second);
}

void RaceEndController::OnCountdownFinished() {
  RaceControls& controls = Upward<RaceControls>::Get();
  controls.ShowNitroButton(true);
  controls.ShowAccelerationButton(false);
  controls.ShowTurnsAndBrakes(true);
  // The second argument is true only within the first second of the race, so it is false for
  // somebody who joins later.
  if (!Tutorial().EnableTutorial() || Tutorial().CurrentStep() != TutorialStepName::Step1Intro2)
    Race::Instance()->SelectCamera(TypeCarCamera::Race, _raceTime.RaceTime() <= 1);
  // Keeps OnFrame from coming here again, so the start is reported once.
  _isCountdownFinish = true;
  server::OnRaceStart(CurrentMode());
  onRaceStart.SafetyInvoke();
}

// --- the end of time ---

void RaceEndController::CheckTimeOver() {
  // Leaves the end of time to the server on a client, and handles it a single time elsewhere. The
  // flag _isStarted is set by the first SetStartRaceTime.
  if (UNetwork::IsPureClient() || !_isStarted || _isTimeOver || IsServerLost()) return;
  const Ref<RaceScoreManager> scores = RaceScoreManager::Instance();
  // In this mode a team that has used up its time ends the race for both, even if no time limit
  // was set.
  const bool isTeamTimeOver = GetRaceType() == schema::TRaceGoalType::GateTimeCup_MP && scores &&
                              (scores->Team1Time() <= 0 || scores->Team2Time() <= 0);
  if (!isTeamTimeOver && !(_isTimeLimited && _raceTime.IsTimeOver())) return;

  _isTimeOver = true;
  // Must be set before MakeAllFinish: EndRace then doesn't send a finish for each racer, because
  // FinishAll below tells all of them together.
  if (UNetwork::IsServer()) _simultaneousFinish = true;
  MakeAllFinish();
  // The goal is judged after everybody has been ended, on the final places.
  CheckGoalOnTimeOver();
  if (!UNetwork::IsServer()) return;
  if (scores) scores->ForceUpdateAndSendToServer();  // the finish carries them, with the last gates
  RaceNet().FinishAll({});
}

void RaceEndController::CheckServerEnd() {
  if (!UNetwork::IsServer()) return;
  // The session ends when all teams are through, or after its longest time if somebody doesn't
  // finish.
  if (Time::Now() - _sceneLoadTime <= maxSessionTime && !RaceLeaderBoard::Current()->AllTeamsFinished())
    return;
  // With the race off, OnFrame no longer gets as far as this check, so the shutdown is scheduled
  // once.
  Race::Instance()->Off();
  CoroutineStarter::InvokeAfterDelay(this, shutdownDelay, [] { RaceNet().Shutdown(); });
}

// --- the finish ---

void RaceEndController::ReplaceFinishCollider(Ref<RaceEndCollider> finish) {
  // Moves the subscription along with the line, so that the old one can't end the race any more.
  // Null is allowed and leaves the race without a finish line.
  if (finish == _raceEndCollider) return;
  if (_raceEndCollider)
    _raceEndCollider->onFinishColliderEnter.Remove(this, &RaceEndController::OnFinishColliderEnter);
  _raceEndCollider = finish;
  if (finish) finish->onFinishColliderEnter.Add(this, &RaceEndController::OnFinishColliderEnter);
}

void RaceEndController::OnFinishColliderEnter(CarController& car) {
  Participant& participant = *car.Player();
  // Without the race server, the cars that still drive here don't arrive in the order that it sees.
  if (participant.positionOnFinish != 0 || IsServerLost()) return;
  CarEndRace(participant, true);
  // Comes after CarEndRace, so that the player's place is known when the goal is judged.
  if (PlayerContext::IsPlayer(participant)) CheckGoalOnFinish(participant);
}

void RaceEndController::MakeAllFinish() {
  // Goes by the order of the standings, so the racers are reported to the board in the places that
  // they hold.
  for (const Ref<Participant>& participant : RaceLeaderBoard::Current()->SortedParticipants())
    CarEndRace(participant, false);
}

// Books a racer's end, and in some races that of everybody else. The part that reports the finish
// runs once per racer, as isRaceEnded guards it, but the leader board is told at each call.
void RaceEndController::CarEndRace(Ref<Participant> participant, bool finishReached) {
  if (!participant) return;
  const bool isPlayer = PlayerContext::IsPlayer(*participant);
  RaceLeaderBoard::Current()->OnParticipantRaceOver(*participant, finishReached);
  if (!participant->isRaceEnded) {
    // A car is handed to the effect processor first, while a racer without one has nothing to show
    // and is ended at once.
    if (participant->currentCarController)
      raceEndEffectProcessor.AddFinishingCar(*participant->currentCarController);
    else
      EndRace(*participant, RaceEndType::ReachFinish);
    onParticipantReachedFinish.SafetyInvoke(*participant);
    // Has to be set before the opponents are gone through below. The calls there can come back to
    // the same list, and this flag is what stops them.
    participant->isRaceEnded = true;
    if (isPlayer) Upward<RaceHud>::Get().EndRace();
  }
  // A team's score has to be final by the time that the result is reported, also against bots.
  // The race server follows the first human over the line, or it would book another result than that player is shown.
  const bool endsForAll = (isPlayer && (UNetwork::IsConnected() || IsTeamRace())) ||
                          (UNetwork::IsServer() && finishReached && !participant->isBot);
  // Offline and without teams the bots drive on after the player's finish. In the modes that
  // EndRaceInstantly excludes, others drive on in any case.
  if (!endsForAll || !EndRaceInstantly()) return;
  // Goes through a copy of the list, because ending a bot can destroy it and change the original.
  // The flag is read anew for each opponent, as a nested call may have ended him already.
  for (const ParticipantPtr& opponent : std::vector(Race::Instance()->Opponents()))
    if (!opponent->isRaceEnded) CarEndRace(*opponent, finishReached);
  // Otherwise a gate just before the line would count only after the verdict.
  if (const Ref<RaceScoreManager> scores = RaceScoreManager::Instance(); scores && !UNetwork::IsPureClient())
    scores->UpdateScores();
}

// Whoever sees his result may leave at once, while his car still rolls out. Online the race server has told the end.
void RaceEndController::OnResultShown() {
  const bool isOver = _isAnyConditionTrue || UNetwork::IsConnected();
  // Ends the race directly, without waiting for the finish effects. If these lead to FinishRace
  // later, its flag makes that call do nothing.
  if (!isOver && !IsIntroRace()) EndRace(PlayerContext::Player(), RaceEndType::ReachFinish);
}

// False for the goals in which one arrival must not stop the others. In race cups the finish line
// may shorten the wait through SpeedUpFinish instead.
bool RaceEndController::EndRaceInstantly() {
  using enum schema::TRaceGoalType;
  const schema::TRaceGoalType goal = GetRaceType();
  return goal != RaceCup && goal != RaceCup_MP && goal != LastCoilerStandingGates;
}

// The last step for one racer, and it differs by role. A server reports the finish to its clients,
// an offline race shows the player's result and removes bots, and a pure client only notes the end
// and sees to the profile.
void RaceEndController::EndRace(Participant& participant, RaceEndType type) {
  const bool isPlayer = PlayerContext::IsPlayer(participant);
  const Ref<CarController> car = participant.currentCarController;
  participant.isRaceEnded = true;
  // Offline a player whose car is missing or wrecked gets a new one at the finish before the
  // result is shown.
  if (isPlayer && !UNetwork::IsConnected() && (!car || !car->Destructible()->IsAlive()))
    CarSpawnManager::RespawnOurPlayerAtFinish();

  if (UNetwork::IsServer() && !_simultaneousFinish) {
    // The score goes out before the finish, so that the points are up to date when the end
    // arrives.
    RaceNet().UpdateScore();
    RaceNet().Finish(participant);
  } else if (!UNetwork::IsPureClient()) {
    if (isPlayer)
      FinishRace(participant, type);
    else if (participant.isBot)
      participant.Destroy();
  }

  // Moves on only from NotDue, so a second call for the player can't count the race twice in his
  // profile.
  if (isPlayer && !IsIntroRace() && _profileStats == ProfileStats::NotDue) _profileStats = ProfileStats::Due;
  UpdateProfileStatsWhenResultIsKnown();
}

// The winner of a team race is often known only after the player's own finish.
void RaceEndController::UpdateProfileStatsWhenResultIsKnown() {
  // In a team race the update stays due until the winning team is known, and OnFrame tries again
  // each frame. Other races pass at the first call.
  if (_profileStats != ProfileStats::Due || (IsTeamRace() && !RaceEndUtils::IsWinningTeamKnown())) return;
  // Set before the profile and the listeners are called, so that a call back into this method
  // finds nothing left to do.
  _profileStats = ProfileStats::Updated;
  if (const Ref<Profile> profile = Profile::Instance()) profile->UpdateStatsOnRaceEnd();
  onResultKnown.SafetyInvoke();
}

void RaceEndController::FinishRace(Participant& participant, RaceEndType type) {
  // The first end wins: whichever reason arrives later is ignored, together with its type.
  if (std::exchange(_isAnyConditionTrue, true)) return;
  // In a boss trial the race counts as completed even when the player has lost all his cars.
  if (type == RaceEndType::AllPlayerCarsDestroyed && GetRaceType() == schema::TRaceGoalType::BossTrial)
    _isCompleted = true;
  // Comes before the events, so their listeners find the race no longer active.
  ShowResult(false);
  onRaceEnd.SafetyInvoke(participant, type);
  onRaceFinish.SafetyInvoke();
}

void RaceEndController::ShowResult(bool pause) {
  const Ref<RaceEndController> flow = Instance();
  // The result is shown once, whoever asks for it first. A later call is dropped entirely,
  // including its wish to pause.
  if (!flow || std::exchange(flow->_alreadyShowingResult, true)) return;
  if (pause) Race::Instance()->Pause();
  if (IsInstantWin())
    RaceResult::EndRaceInstantWin();
  else
    RaceResult::EndRace();
  SetRaceActive(false);
}

void RaceEndController::Describe(FieldTable& table) {
  table.Field("raceTimeSeconds", &RaceEndController::raceTimeSeconds)
      .Field("defaultRace", &RaceEndController::defaultRace);
  table.Field("raceEndEffectProcessor", &RaceEndController::raceEndEffectProcessor);
  table.Field("raceEndCollider", &RaceEndController::_raceEndCollider);
}

}  // namespace zr
