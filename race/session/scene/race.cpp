/*
 * Moves a race scene between off, on and paused, and applies the selected race definition to it.
 * LateInit ends in Off(); On() then applies the definition and, when coming from off, creates the
 * opponents and announces the start, while coming from a pause it only brings the camera back. All
 * of this hangs on _state: On() writes it after its work, because the steps before still need the
 * old value, whereas Pause() and Off() write it first. Bundle loading runs beside this as a
 * routine with a flag of its own.
 */
#include "race/session/scene/race.h"

#include "foundation/containers/lists.h"
#include "foundation/objects/object_extensions.h"
#include "foundation/upward/tutorial_state.h"
#include "platform/core/log.h"
#include "platform/core/time.h"
#include "platform/scene/world.h"
#include "race/car/ai/car_ai_settings.h"
#include "race/car/controller/car_controller.h"
#include "race/car/controller/car_startup_rpm_manager.h"
#include "race/car/rating/rating_influence.h"
#include "race/gameplay/fill_abilities/car_ability_abstract.h"
#include "race/net/resim/network_simulator.h"
#include "race/net/u_network.h"
#include "race/session/definitions/scene_stuffing.h"
#include "race/session/flow/race_end_collider.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/modes/competition_manager.h"
#include "race/session/participants/player_context.h"
#include "race/session/participants/team_competition_manager.h"
#include "race/session/scoring/race_score_manager.h"
#include "race/session/scoring/race_stats.h"
#include "race/session/spawning/car_pool_temp.h"
#include "race/session/spawning/car_spawn_manager.h"
#include "race/session/standings/race_leader_board.h"
#include "race/traffic/ambient/statist_car_spawner.h"
#include "race/upward/looks/crash_cameras.h"
#include "race/upward/looks/race_cameras.h"
#include "race/upward/looks/start_cameras.h"
#include "race/upward/modes/unique_event_stuffing.h"
#include "race/upward/network/race_network.h"
#include "race/upward/race_controls.h"
#include "rendering/baking/stripping_settings.h"
#include "server/profile/profile.h"
#include "sound/music_manager.h"

namespace zr {

template struct Registered<Race>;

// --- life ---

void Race::Init() {
  SingletonDestructible::Init();
  RaceStats::Init();
  PlayerContext::Player().Reset();
  _raceLeaderBoard = Get<RaceLeaderBoard>();
}

// The cameras are a singleton of the scene, too, and known only after the first pass.
void Race::LateInit() {
  // Off() must come before _isFullInited is set: this first call tells the listeners that the race
  // is off, but leaves the music alone.
  SelectCamera(TypeCarCamera::StartRace, false);
  Off();
  _isFullInited = true;
}

void Race::OnStarted() {
  if (const Ref<CarSpawnManager> spawner = CarSpawnManager::Instance()) spawner->PrepareSpawnPoints();
}

// This doesn't go through Off(), so competitions, music and onSwitchStateToOff stay untouched;
// listeners hear onDisable instead.
void Race::OnDisabled() {
  DestroyOpponentsCars();
  SetActiveSafe(spectatorCameras, false);
  _state = State::Off;  // whoever hears of it may begin to count for the next race
  onDisable.SafetyInvoke();
}

// Clears what is held outside this object and would otherwise carry over into the next scene. The
// line-up has to stay last, since the method returns early when there is no manager for it. Its
// participants are destroyed before ClearTeams() empties the list through which they are reached.
void Race::OnBeforeDestroy() {
  CarSpawnManager::ClearRespawnPointsMap();
  RaceStats::CleanUp();
  PlayerContext::Clear();
  CarAbilityAbstract::Clear();
  Upward<RaceControls>::Get().ClearAccelerationButton();
  CarStartupRpmManager::Clear();
  CarController::ClearInput();
  Upward<RaceNetwork>::Get().ClearPlayers();
  const Ref<TeamCompetitionManager> lineUp = TeamCompetitionManager::Instance();
  if (!lineUp) return;
  for (const auto& player : lineUp->Players())
    if (player->participant) player->participant->Destroy();
  lineUp->ClearTeams();
}

// --- state ---

void Race::On() {
  // A second call while the race is on does nothing, so opponents aren't created twice and
  // listeners aren't told twice.
  if (Upward<RaceNetwork>::Get().IsPreWarm() || _state == State::On) return;
  // Has to precede StartRace(), because it sets the _opponentsLimit that CreateOpponents() works
  // with. When it returns false, that limit keeps its earlier value, which is 0 at first.
  if (!OverrideSettingsForCurrentRace(RaceEndController::TargetRaceEvent().get()))
    PositionStartCameraAtBasePoint();
  if (const Ref<StatistCarSpawner> traffic = StatistCarSpawner::Instance()) traffic->OnRaceTurnedOn();
  // Comes after the override, which may have exchanged the finish collider, so that the new one is
  // passed as the one in use.
  RaceEndCollidersCollection::DestroyNotUsedFinishColliders(RaceEndController::Instance()->FinishCollider());
  Time::SetScale(1);
  // _state still holds the value from before the call and tells a fresh start from a resume.
  // Setting it to On any earlier would skip StartRace() and, in the override, the time limits.
  if (_state == State::Off) {
    if (const Ref<CompetitionManager> competitions = CompetitionManager::Instance())
      competitions->Activate(0);
    StartRace();
  } else {
    SetupCamera();  // back from the spectator camera
  }
  // Listeners of onRaceStart have been called by now and saw IsOn() as false; those of
  // onSwitchStateToOn see it as true.
  _state = State::On;
  onSwitchStateToOn.SafetyInvoke();
}

void Race::StartRace() {
  // Opponents come before onRaceStart, so its listeners find the list filled wherever this side
  // creates them.
  if (!withoutOpponents) CreateOpponents();
  MusicManager::Switch(MusicType::RaceTheme);
  onRaceStart.SafetyInvoke();
  // With the tutorial enabled, races don't count in the profile until its first step is complete.
  const bool isCounted =
      !Tutorial().EnableTutorial() || Tutorial().IsStepComplete(TutorialStepName::Step1PrepareRace);
  if (const Ref<Profile> profile = Profile::Instance(); profile && isCounted)
    profile->UpdateStatsOnRaceStart();
}

// Without a spectator camera the race's own shows on, also when a crash camera had taken its place.
void Race::Pause() {
  _state = State::Pause;
  Upward<CrashCameras>::Get().Deactivate();
  if (const Ref<SceneObject> spectator = AtRandom(spectatorCameras)) {
    // The exchange stores the new camera and hands back the one of the previous pause to be
    // hidden. If the same one is drawn again, it goes off here and SwitchCamera() turns it on.
    SetActiveSafe(std::exchange(_currentSpectatorCamera, spectator), false);
    SwitchCamera(Upward<RaceCameras>::Get().CurrentCameraObject(), spectator);
  } else {
    SetActiveSafe(Upward<RaceCameras>::Get().CurrentCameraObject(), true);
  }
  MusicManager::Switch(MusicType::MenuTheme);
  onSwitchStateToPause.SafetyInvoke();
}

void Race::Off() {
  _state = State::Off;
  if (const Ref<CompetitionManager> competitions = CompetitionManager::Instance()) competitions->Deactivate();
  if (_isFullInited) MusicManager::Switch(MusicType::MenuTheme);
  onSwitchStateToOff.SafetyInvoke();
}

bool Race::IsLeague() { return RaceEndController::CurrentMode() == schema::TRaceMode::League; }
bool Race::IsCampaign() { return RaceEndController::CurrentMode() == schema::TRaceMode::Campaign; }
bool Race::IsEvent() { return RaceEndController::CurrentMode() == schema::TRaceMode::Event; }
bool Race::IsDailyChallenge() {
  return RaceEndController::CurrentMode() == schema::TRaceMode::DailyChallenge;
}

// Empty when the scene has no AI asset, so callers can loop over it without a check.
std::span<const CarAIShare> Race::CarAI() const {
  if (!carAI) return {};
  return carAI->CurrentAISettings(static_cast<int32_t>(RaceEndController::GetRaceType()));
}

// --- the race definition ---

Race::ModeSettings* Race::GetModeSettings(std::string_view trackCodeName) {
  // Searched from the back, so a later entry wins over an earlier one of the same name; RaceCourse
  // appends its entry at the end. The pointer leads into the vector and is invalid once an entry
  // is added.
  for (ModeSettings& track : modeSettings | std::views::reverse)
    if (track.trackCodeName == trackCodeName) return &track;
  return nullptr;
}

// Called for a resume as well as for a start, so apart from the time limits each step here must
// bear repetition. Bundles begin to load even when it returns false.
bool Race::OverrideSettingsForCurrentRace(const RaceEvent* race) {
  StartLoadingBundles();
  // A null race gives a null track, so below the next check both can be used freely.
  ModeSettings* track = race ? GetModeSettings(race->trackLocation.trackCodeName) : nullptr;
  if (!track) return false;
  LogInfo("==>>>> Race: overriding settings for event {0}. Track is {1}", race->codeName,
          track->trackCodeName);
  LogInfo("RaceGoal is {0}. MP = {1}. Scoring = {2}", RaceEndController::GetRaceType(),
          RaceEndController::IsMultiplayer(), RaceEndController::GetScoringType());

  // The group has to be active first, since the base point is then asked from it. The result is
  // written back into the track's settings, where the start cameras find it below. A track without
  // a group keeps the start it was configured with.
  if (track->startGroup) {
    CarSpawnManager::SetActiveStart(*track->startGroup);
    track->start = CarSpawnManager::GetBasePoint();
  }
  // The old finish goes off first and the new one comes on last, when both the controller and the
  // leader board know it. After a pause the two can be the same object, which then just goes off
  // and on.
  if (track->finishCollider) {
    RaceEndController& flow = *RaceEndController::Instance();
    SetActiveSafe(flow.FinishCollider(), false);
    flow.ReplaceFinishCollider(track->finishCollider);
    _raceLeaderBoard->ReplaceFinishCollider(*track->finishCollider);
    track->finishCollider->Object().SetActive(true);
  }

  // Stored before the traffic is told that the limit has changed. A definition with a limit of 5
  // gives 5, or 0 if it is marked withoutOpponents.
  _opponentsLimit = race->withoutOpponents ? 0 : race->opponentsLimit;
  if (const Ref<StatistCarSpawner> traffic = StatistCarSpawner::Instance()) {
    traffic->SetSettings(race);
    traffic->OnOpponentsLimitChanged();
  }
  if (track->start) Upward<StartCameras>::Get().SetFlyAroundPosition(track->start->Object().Position());
  // After a pause the clocks go on as they stand, with the time that gates have added.
  if (_state == State::Off) ApplyTimeLimits(*race);

  SceneStuffing::SetupStuffing(race->stuffing, stuffing);
  AdditionalRaceElement::ApplyToScene(race->additionalEffects);
  // Only a pure client copies the finish into its simulation scene; a server or an offline game
  // skips this.
  if (UNetwork::IsPureClient() && track->finishCollider)
    NetworkSimulator::AddCollidersToSimulationSceneFromRoot(track->finishCollider->Object(), true);
  Upward<UniqueEventStuffing>::Get().ActivateEvents();
  RatingInfluence::Calculate();
  return true;
}

// GateTimeCup_MP gets the two team times only. GateTimeCup_Single gets them and the overall limit,
// whatever timedRace says. Any other goal gets just the overall limit, and only if timedRace is
// set. With 60 seconds, the single cup thus hands 60 to team 1, to team 2 and to the controller.
void Race::ApplyTimeLimits(const RaceEvent& race) const {
  using enum schema::TRaceGoalType;
  const schema::TRaceGoalType goal = RaceEndController::GetRaceType();
  const bool hasTeamTimes = goal == GateTimeCup_MP || goal == GateTimeCup_Single;
  if (hasTeamTimes) {
    RaceScoreManager::Instance()->AddTeam1Time(race.timeLimitInSeconds);
    RaceScoreManager::Instance()->AddTeam2Time(race.timeLimitInSeconds);
  }
  if (hasTeamTimes ? goal == GateTimeCup_Single : race.timedRace)
    RaceEndController::Instance()->SetTimeLimit(race.timeLimitInSeconds, race.alertTimeInSeconds);
}

void Race::OnPlayerCarSelected() const {
  if (raceType == RaceType::Vantor || raceType == RaceType::LineRace)
    LogError("Wrong type of race: {0}!!", raceType);
}

// --- content ---

void Race::StartLoadingBundles() {
  // Ends a load that is still running, so that it can't set the flag for the new one.
  // IsBundleLoaded() is false from here until the new load finishes, also on a resume.
  StopLoadingBundles();
  _bundleLoader = StartRoutine(LoadBundles());
}

void Race::StopLoadingBundles() {
  _bundleLoader.Stop();
  _isBundleLoaded = false;
}

Routine Race::LoadBundles() {
  // The name is a copy kept in the routine's own frame, so it remains valid across the wait.
  const std::string scene = Object().InScene().Name();
  LogInfo("Stripping: Start loading bundles for scene: {0}...", scene);
  co_await StrippingSettings::LoadSceneBundlesAsync(scene);
  _isBundleLoaded = true;
  LogInfo("Stripping: Finished loading bundles!");
}

void Race::PrewarmNonPlayable(schema::CarBaseId car, int count) {
  // A negative count would turn into a huge size for the vector, so it is raised to 0. A count of
  // 3 gives a list with the same car three times.
  if (const Ref<CarPoolTemp> pool = CarPoolTemp::Instance())
    pool->PrewarmCars(std::vector(std::max(count, 0), car));
}

void Race::ModeSettings::Describe(FieldTable& table) {
  table.Field("trackCodeName", &ModeSettings::trackCodeName).Field("startGroup", &ModeSettings::startGroup);
  table.Field("start", &ModeSettings::start).Field("finishCollider", &ModeSettings::finishCollider);
  table.Field("stuffing", &ModeSettings::stuffing);
  table.Field("recommendedCarClass", &ModeSettings::recommendedCarClass);
}

// Lists the settings only; the private state isn't described. The strings stand apart from the
// members, so renaming a member doesn't rename its field.
void Race::Describe(FieldTable& table) {
  table.Field("raceType", &Race::raceType)
      .Field("carAI", &Race::carAI)
      .Field("modeSettings", &Race::modeSettings);
  table.Field("rootColliders", &Race::rootColliders).Field("spectatorCameras", &Race::spectatorCameras);
  table.Field("stuffing", &Race::stuffing).Field("withoutOpponents", &Race::withoutOpponents);
  table.Field("countdownPostStartDuration", &Race::countdownPostStartDuration);
}

}  // namespace zr
