/*
 * Turns a pooled or newly created car into one that a given driver can race. OnCreated gathers the
 * components and ties the step's parts together, Init and OnSpawn put the car on the road, and
 * CompleteInitialization gives it a driver, figures, bonuses and nitro. Nearly all of this writes
 * into the records held by _step, which the physics step later reads. The order matters: driver
 * and profile car come first, then the figures from that car, then the bonuses that scale them,
 * and last the part that lets the car go.
 */
#include "foundation/dev/monitors.h"
#include "foundation/localization/localization.h"
#include "foundation/settings/car_settings.h"
#include "foundation/settings/gameplay_settings.h"
#include "foundation/upward/tutorial_state.h"
#include "platform/core/log.h"
#include "platform/maths/curve.h"
#include "platform/maths/random.h"
#include "platform/physics/physics.h"
#include "race/car/controller/car_events.h"
#include "race/car/controller/car_layers.h"
#include "race/car/controller/car_step.h"
#include "race/car/input/car_player_input.h"
#include "race/car/physics/car_physics.h"
#include "race/gameplay/collidables/collidable.h"
#include "race/gameplay/collidables/collision_param.h"
#include "race/gameplay/damage/damage_dealer.h"
#include "race/gameplay/damage/gameplay_destructible.h"
#include "race/gameplay/fill_abilities/car_ability_abstract.h"
#include "race/gameplay/pickups/power_up_receiver.h"
#include "race/net/cars/car_network_error_compensator.h"
#include "race/net/u_network.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/modes/near_miss_processor.h"
#include "race/session/participants/participant.h"
#include "race/session/participants/player_context.h"
#include "race/session/participants/team_competition_manager.h"
#include "race/traffic/ambient/statist_car_spawner.h"
#include "race/upward/car_plates.h"
#include "race/upward/looks/car_dents.h"
#include "race/upward/looks/car_launch_effects.h"
#include "race/upward/looks/car_vfx_lifetime.h"
#include "race/upward/looks/car_visuals.h"
#include "race/upward/looks/crash_cameras.h"
#include "race/upward/modes/collection_bonus_source.h"
#include "server/profile/owned_car.h"

// How a car comes into being, goes onto the road and gets its driver with the figures of his car.

namespace zr {

CarController::CarController() : _step(std::make_unique<Step>(*this)) {
  // The processor gets the car's own records here, before OnCreated hands it the handling.
  _step->processor.Bind(_step->state, _step->persistentState, _step->clientInput, _step->serverInput);
}
CarController::~CarController() = default;

// Components are looked up once and kept. ResetState comes after them and after the curves have
// been handed to the step.
void CarController::OnCreated() {
  LeakDetector::Watch(*this, Name());
  if (carBaseId == schema::CarBaseId::None) LogError("Car base id is none for: {0}", Name());
  _isStatist = StatistCarSpawner::IsStatist(carBaseId);
  _carName = Name();
  _carPhysics = Get<CarPhysics>();
  _collidable = Get<Collidable>();
  _destructible = Get<GameplayDestructible>();
  _powerUpReceiver = Get<PowerUpReceiver>();
  if (const Ref<Body> body = Get<Body>()) _originalAngularDamping = body->angularDamping;
  if (!_isStatist) Upward<CarPlates>::Get().CreateHUD(*this);
  _ability = Get<CarAbilityAbstract>();
  // Ability() dereferences without a check, so a car that has no ability gets an empty one.
  if (!_ability) _ability = Ref(Object().Add<CarAbilityEmptyV2>());
  _step->persistentState.accelCurve = accelerationCurve;
  _step->handling.handlingCurve = handlingCurve;
  _step->processor.Strafe_Init(&_step->handling);
  // False because the car has no place on a road yet; OnSpawn resets again with true.
  ResetState(false);
  Upward<CarVfxLifetime>::Get().CreateVfxData(*this);
  _step->launch.onUpdate.Add(this, &CarController::ShowCountdown);
  _step->launch.onStart.Add(this, &CarController::EndCountdown);
}

// Called from both OnStarted and FinishInitialization, because either may come first. The last
// condition makes the second call do nothing. Offline and on a server there is no compensator.
void CarController::CreateErrorCompensator() {
  if (UNetwork::IsConnected() && UNetwork::IsPureClient() && !_carNetworkErrorCompensator)
    _carNetworkErrorCompensator = CarNetworkErrorCompensator::Create(*this);
}

void CarController::OnStarted() {
  CreateErrorCompensator();
  Upward<CarVisuals>::Get().AddCameraCutRemover(*this);
  Upward<CarVisuals>::Get().AddOutlineTo(*this);
}

void CarController::StartCountdownEffects() {
  if (!RaceEndController::IsGameStarted()) Upward<CarLaunchEffects>::Get().StartCountdownEffects(*this);
}

void CarController::ShowCountdown() {
  Upward<CarLaunchEffects>::Get().ShowCountdown(*this, _step->launch.GetCurrentZone(),
                                                _step->launch.IsAccelerate());
}
// Raised for a car by its own launch manager, but the gesture input is shared by the scene.
// Without the IsPlayer check, an opponent's start would reset the local player's gestures and
// delay them.
void CarController::EndCountdown() {
  Upward<CarLaunchEffects>::Get().EndCountdown(*this);
  if (!IsPlayer()) return;
  CarPlayerInput::Shared().ResetInput();
  CarPlayerInput::Shared().StartDelay(GameplaySettings::PlayerInput().afterStartDelay);
}

// Gestures are reset before the input is tied to this car, so that none begun earlier steers it.
// The control scheme is set up only if there is none or if the player has changed to another type
// of input; otherwise the present one stays.
void CarController::SetupInput() {
  CarPlayerInput& gestures = CarPlayerInput::Shared();
  gestures.ResetInput();
  gestures.SetCar(*this);
  if (!_step->input.HasScheme() || _step->input.Type() != InputManager::CurrentInputType())
    InputManager::InitCurrentInput(_step->input);
}

Ref<CarPlayerInput> CarController::PlayerInput() { return CarPlayerInput::Existing(); }

// Does nothing if there is no input object. Otherwise the whole object goes, not just the
// component.
void CarController::ClearInput() {
  if (const Ref<CarPlayerInput> input = PlayerInput()) Destroy(input->Object());
}

// The car enters the list before the notification, so listeners already find it there.
void CarController::OnEnabled() {
  Instances().push_back(this);
  UpdateGameObjectName();
  onChangeInstancesCount.SafetyInvoke();
}

// Leaves both lists, since a car may be disabled while racing or as a wreck; erasing from a list
// that lacks it does nothing. The object gets back its name as created, without the driver's
// suffix, ready for the next use from the pool.
void CarController::OnDisabled() {
  std::erase(Instances(), this);
  std::erase(DestroyedInstances(), this);
  _collidable->lastAttacker = {};
  onCarDisabled.SafetyInvoke(*this);
  // Nitro is reset only where this program decides about it.
  if (CanProcessBoost()) _step->boost.ResetState(true);
  Upward<CarVfxLifetime>::Get().StopBoostEffect(*this);
  Upward<CarVisuals>::Get().HideVisual(*this, false);
  Object().name = _carName;
  onChangeInstancesCount.SafetyInvoke();
}

// A car "roadster" driven by a bot becomes, for instance, "roadster_BOT_417"; without a driver it
// is plain "roadster". The physics is told of the driver here too, so this has to run after each
// change of _player.
void CarController::UpdateGameObjectName() {
  Object().name = _player ? Format("{0}_{1}_{2}", _carName, _player->isBot ? "BOT" : "PLAYER",
                                   Random::Shared().Range(0, 1000))
                          : _carName;
  if (_carPhysics) _carPhysics->SetPlayer(_player);
}

void CarController::Init(const RoadPosition& position) {
  CarState::Physics& physics = _step->state.physics;
  physics.roadPosition = position;
  _turnState = Turn::None;
  _step->state.roadSurfaceType = RoadSurfaceType::None;
  physics.traceRoad = true;
  physics.simulationType = SimulationType::Road;
  physics.forward = Object().Forward();
  physics.up = Object().Up();
  RigidbodyModel& model = _carPhysics->Model();
  // Input and output start as the same reading of the body, and the model is then loaded from
  // them. State and model thus agree with the pose in which the object was placed before the first
  // step.
  physics.rigidbodyInput = physics.rigidbodyOutput = model.ReadFromRigidbody();
  model.ReadFromState(physics.rigidbodyInput, physics.rigidbodyOutput);
  _step->serverInput.Clear();
}

// The flags are cleared before the reset, and onSpawn comes last, so its listeners see a car that
// is neither paused nor a wreck and is already reset.
void CarController::OnSpawn() {
  RemoveFromCollisions();  // a pooled car may have been a wreck at a wall
  _isPause = _isDestroy = false;
  Object().layer = CarLayers::Car();
  ResetState(true);
  _carPhysics->ResetState(_step->state);
  Upward<CarDents>::Get().ClearDamage(*this);
  onSpawn.SafetyInvoke();
}

// Bonuses have three sources: the line-up on a race server with a team competition, the
// collections for the local player with a profile car in a known race, and none for everyone else.
// The empty set is still applied, as a pooled car could otherwise keep its last driver's bonuses.
void CarController::CompleteInitialization(Participant& participant, std::shared_ptr<OwnedCar> profileCar) {
  SetupDriver(participant, std::move(profileCar));
  const RaceEventPtr& race = RaceEndController::TargetRaceEvent();
  if (UNetwork::IsServer() && TeamCompetitionManager::Instance())
    SetupBonusesOnGameServer();
  else if (!participant.isBot && IsPlayer() && _carProfile && race)
    SetupBonuses(Upward<CollectionBonusSource>::Get().GetBonusValues(
        _carProfile->ModelId(), GetSceneNameEnum(race->trackLocation.sceneName)));
  else
    SetupBonuses({});
  FinishInitialization();
}

// An empty list is logged but doesn't stop the setup: the car then races with neutral bonuses.
void CarController::CompleteInitialization(Participant& participant, std::shared_ptr<OwnedCar> profileCar,
                                           std::span<const float> bonuses) {
  SetupDriver(participant, std::move(profileCar));
  if (bonuses.empty()) LogInfo("Can't set bonuses, player '{0}'! Reseting...", participant.id);
  SetupBonuses(bonuses);
  FinishInitialization();
}

// Links car and driver both ways. _player is set before the name is made, because the name and the
// physics take the driver from it.
void CarController::SetPlayerAndCarProfile(Participant& participant, std::shared_ptr<OwnedCar> profileCar) {
  _player = participant;
  participant.currentCarController = *this;
  UpdateGameObjectName();
  _carProfile = std::move(profileCar);
}

void CarController::SetupDriver(Participant& participant, std::shared_ptr<OwnedCar> profileCar) {
  SetPlayerAndCarProfile(participant, std::move(profileCar));
  // May replace the profile car, so it has to run before the figures are read from it.
  SetTutorialCarIfNeeded();
  // Without a profile car the earlier figures stay, and SetupCarStats works them in again.
  if (_carProfile) _step->stats = CarStats::Of(*_carProfile);
  SetupCarStats();
}

// All cars of the tutorial's first race drive alike, whatever they look like.
void CarController::SetTutorialCarIfNeeded() {
  const TutorialState& tutorial = Tutorial();
  const RaceEventPtr& race = RaceEndController::TargetRaceEvent();
  // Applies only between two steps of the tutorial: the first race has been launched but the intro
  // isn't complete. Ambient traffic keeps its own figures even then.
  if (_isStatist || !tutorial.EnableTutorial() ||
      !tutorial.IsStepComplete(TutorialStepName::Step1LaunchFirstRace) ||
      tutorial.IsStepComplete(TutorialStepName::Step1Intro) || !race ||
      race->trackLocation.sceneName != GetName(SceneName::Track_tutorial))
    return;
  // If no car is found for the model, the driver keeps the car he came with.
  if (const auto car = CarInfo::GetCarByModel(CarInfo::TryGetModelByBaseId(tutorial.CarModelParams())))
    _carProfile = car;
}

// Bonuses that the values lack become neutral.
void CarController::SetupBonuses(std::span<const float> values) {
  _step->persistentState.bonuses.SetValues(values);
  OnBonusesChanged();
}

// Needs a team competition manager and a driver; CompleteInitialization sees to both before the
// call. A driver that isn't playable gets neutral bonuses without a search, and so does one with
// no row or a row without bonuses.
void CarController::SetupBonusesOnGameServer() {
  if (_player->isNotPlayable) return SetupBonuses({});
  const auto row = TeamCompetitionManager::Instance()->GetTeamPlayerById(_player->id);
  if (row && row->bonuses) {
    LogInfo("CarController.SetupBonuses: bonuses exist for player {0}!", _player->name);
    return SetupBonuses(row->bonuses->GetValues());
  }
  LogInfo("CarController.SetupBonuses: no bonuses! Player {0} ({1})", _player->name,
          row ? "exists" : "doesnt exist");
  SetupBonuses({});
}

// The common end of both ways to complete a car. It relies on _player, the figures and the bonuses
// being set.
void CarController::FinishInitialization() {
  Participant& participant = *_player;
  if (Ref<DamageDealer> dealer = Get<DamageDealer>())
    dealer->opponentName = participant.isNotPlayable && participant.carData
                               ? Localize(participant.carData->title)
                               : participant.name;
  _step->reconciliation.Reset();
  CreateErrorCompensator();  // the camera looks for it before a new car has started
  _step->processor.CarPhysics_EnableForwardAcceleration();
  InitBoostCharge();
  if (!participant.isNotPlayable) {
    onCarStarted.SafetyInvoke();
    Upward<CarPlates>::Get().ShowHUD(*this, !PlayerContext::IsPlayer(participant));
    if (_carProfile) participant.UpdateCarRank(*_carProfile);
  }
  if (!participant.isBot) _destructible->SetDestructionDelayForPlayer();
  // The processor outlives a driver: a car used again only initialises the one it has.
  if (_nearMissProcessor)
    _nearMissProcessor->Init(*this);
  else
    _nearMissProcessor = NearMissProcessor::Create(*this);
  participant.OnCompleteCarInitialization();
  _step->launch.SetupMinigameDataAndBonuses();
  UnFreeze(true);
  SetSpeedAfterRespawn();
  onCompleteInitialization.SafetyInvoke(*this);
  if (_isStatist) StatistCarSpawner::SetupAsStatist(*this);
  // A mine hit from before must not count in this new start.
  _blastedByMine = false;
}

// Copies the figures of _step->stats into the records that the step reads. Bonuses aren't in them
// yet; OnBonusesChanged adds those afterwards.
void CarController::SetupCarStats() {
  _destructible->ResetMaxHP(1);
  Get<CollisionParamCar>()->SetupCarStats();
  // What follows needs the curve. Without one, only the hit points and the collision figures have
  // been renewed.
  if (!accelerationCurve) return LogError("Can't find acceleration curve for: {0}", Name());
  CarPersistentState& figures = _step->persistentState;
  figures.SetWheelBase(_step->stats.wheelBase);
  figures.flotationFactor = _step->stats.flotation;
  figures.nitroChargeTime = _step->stats.nitroRestoreTime;
  figures.nitroActiveChargeTime = _step->stats.nitroActiveRestoreTime;
  figures.nitroSpendTime = _step->stats.nitroDuration;
  _step->boost.Init(*this, _step->stats.nitroDuration, _step->stats.nitroRestoreTime,
                    _step->stats.nitroActiveRestoreTime);
  _step->processor.Boost_ReleaseListeners();
  _step->state.boost = {};  // a pooled car may have been wrecked while its nitro burnt
  figures.boostPower = _step->stats.nitroPower;
  figures.power = _step->stats.power;
  // Factors of 1 leave the curve as it is until OnBonusesChanged scales it.
  figures.accelCurveSpeedFactor = figures.accelCurveAccelFactor = 1;
  figures.accelCurve = accelerationCurve;
  figures.pseudoCarClass = _step->stats.pseudoCarClass;
  _step->state.engine.amplifyAccel = _step->state.engine.amplifyMaxSpeed = 1;
  _step->state.surfaceFlotation = {};
  _step->handling.Init(_step->stats.handlingLossSpeedKmh);
  _step->launch.Setup(*this);
  _step->driftBonus.Setup(*this);
}

void CarController::SetVelocityCurve(const Curve&) { LogError("This code should be unreachable!"); }

// Works from the car's base figures each time, not from the last result, so repeated calls don't
// add up.
void CarController::OnBonusesChanged() {
  CarPersistentState& figures = _step->persistentState;
  // The flotation bonus is a share of the maximum. With a maximum of 80, a base of 60 and a bonus
  // of 0.1, the result is 80 * 0.1 + 60 = 68; a base of 76 would give 84 and is held at 80.
  double flotation = static_cast<double>(_step->stats.flotationMax) * figures.bonuses.surfaceFlotation +
                     _step->stats.flotation;
  figures.flotationFactor =
      Round(Clamp(static_cast<float>(flotation), _step->stats.flotationMin, _step->stats.flotationMax));
  if (figures.accelCurve) {
    // Cars may share a curve, so a factor stretches it to this car's figures. A top speed of 210
    // with a bonus of 10 on a curve that ends at 200 gives 220 / 200 = 1.1. Acceleration works the
    // same way.
    figures.accelCurveSpeedFactor =
        (_step->stats.maxSpeed + figures.bonuses.topSpeed) / figures.accelCurve->MaxSpeedInKmph();
    figures.accelCurveAccelFactor =
        (_step->stats.acceleration + figures.bonuses.acceleration) / figures.accelCurve->InitialAccel();
  }
  _step->driftBonus.SetupBonuses();
}

// New players and simulated tracks get the number from the settings, whatever the driver has
// stored. Offline, the local player starts with at least one charge; online, a stored 0 stays 0.
// Has to follow SetupCarStats, which clears the boost state.
void CarController::InitBoostCharge() {
  int charges = _player->energyCapacitiesCount;
  if (_player->isNewPlayer || RaceRole::Current().isSimulatingTrack)
    charges = GameplaySettings::Nitro().initialCapacities;
  else if (!UNetwork::IsConnected() && charges == 0 && PlayerContext::IsPlayer(*_player))
    charges = 1;
  AddBoostCharge(charges);
}

// A bot gets its hit points back at every attachment, even when no reset is asked for. Another
// driver without a reset gets 1 or 0, depending on whether his figures say that the car is alive.
void CarController::OnAttachParticipant(bool resetHitPoints, bool isPitStop) {
  if ((_player && _player->isBot) || resetHitPoints)
    _destructible->ResetMaxHP(1);
  else
    _destructible->InitHP(_step->stats.isAlive ? 1 : 0);
  if (_player && _player->isBot) {
    _destructible->destructionModifier.AddInstantRemoveTargets(CollidableType::Car);
    _destructible->destructionModifier.AddInstantRemoveTargets(CollidableType::BounceWall);
  }
  onAttachParticipant.SafetyInvoke(*this, isPitStop);
  onAttachParticipantToCar.SafetyInvoke();
  CrashCameras& crashCameras = Upward<CrashCameras>::Get();
  // Only once the race clock runs, and only for the local player's car: another car's new driver
  // must not end the player's crash view.
  if (RaceEndController::RaceTime() > 0 && IsPlayer() && crashCameras.IsActive()) crashCameras.Deactivate();
}

// Looks the component up at each call and adds it if there is none, so the reference is valid even
// for a car that has had no listeners.
CarEvents& CarController::Events() {
  Ref<CarEvents> events = Get<CarEvents>();
  return events ? *events : Object().Add<CarEvents>();
}

void CarController::Describe(FieldTable& table) {
  table.Field("carBaseId", &CarController::carBaseId);
  table.Field("accelerationCurve", &CarController::accelerationCurve);
  table.Field("handlingCurve", &CarController::handlingCurve);
}
template struct Registered<CarController>;

}  // namespace zr
