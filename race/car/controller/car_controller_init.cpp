#include "foundation/settings/car_settings.h"
#include "foundation/settings/gameplay_settings.h"
#include "platform/core/log.h"
#include "platform/maths/random.h"
#include "platform/physics/physics.h"
#include "race/car/controller/car_controller.h"
#include "race/car/controller/car_events.h"
#include "race/car/controller/car_layers.h"
#include "race/car/input/car_player_input.h"
#include "race/car/physics/car_physics.h"
#include "race/gameplay/collidables/collision_param.h"
#include "race/gameplay/fill_abilities/car_ability_abstract.h"
#include "race/gameplay/pickups/power_up_receiver.h"
#include "race/net/u_network.h"
#include "race/session/participants/participant.h"
#include "race/upward/car_effects.h"

// How a car comes into being, goes onto the road and gets its driver with the figures of his car.

namespace zr {

CarController::CarController() {
  _networkProcessor.Bind(_state, _persistentState, _clientInput, _serverInput);
}
CarController::~CarController() = default;

void CarController::OnCreated() {
  _carName = Name();
  _carPhysics = Get<CarPhysics>();
  _collidable = Get<Collidable>();
  _destructible = Get<GameplayDestructible>();
  _powerUpReceiver = Get<PowerUpReceiver>();
  _ability = Get<CarAbilityAbstract>();
  if (!_ability) _ability = Ref(Object().Add<CarAbilityEmptyV2>());
  _handlingProcessor.handlingCurve = handlingCurve;
  _networkProcessor.Strafe_Init(&_handlingProcessor);
  ResetState(false);
  _launchGameStartupManager.onUpdate.Add(this, &CarController::ShowCountdown);
  _launchGameStartupManager.onStart.Add(this, &CarController::EndCountdown);
}

void CarController::ShowCountdown() {
  Effects().ShowCountdown(*this, _launchGameStartupManager.GetCurrentZone(),
                          _launchGameStartupManager.IsAccelerate());
}
void CarController::EndCountdown() {
  Effects().EndCountdown(*this);
  if (!IsPlayer()) return;
  CarPlayerInput::Shared().ResetInput();
  CarPlayerInput::Shared().StartDelay(GameplaySettings::PlayerInput().afterStartDelay);
}

void CarController::SetupInput() {
  CarPlayerInput& gestures = CarPlayerInput::Shared();
  gestures.ResetInput();
  gestures.SetCar(*this);
  if (!_input.HasScheme() || _input.Type() != InputManager::CurrentInputType())
    InputManager::InitCurrentInput(_input);
}

void CarController::OnEnabled() {
  instances.push_back(this);
  UpdateGameObjectName();
  onChangeInstancesCount.SafetyInvoke();
}

void CarController::OnDisabled() {
  std::erase(instances, this);
  std::erase(destroyedInstances, this);
  _collidable->lastAttacker = {};
  onCarDisabled.SafetyInvoke(*this);
  if (CanProcessBoost()) _boostInputManager.ResetState(true);
  Object().name = _carName;
  onChangeInstancesCount.SafetyInvoke();
}

void CarController::UpdateGameObjectName() {
  Object().name = _player ? Format("{0}_{1}_{2}", _carName, _player->isBot ? "BOT" : "PLAYER",
                                   Random::Shared().Range(0, 1000))
                          : _carName;
  if (_carPhysics) _carPhysics->SetPlayer(_player);
}

void CarController::Init(const RoadPosition& position) {
  CarState::Physics& physics = _state.physics;
  physics.roadPosition = position;
  _turnState = Turn::None;
  _state.roadSurfaceType = RoadSurfaceType::None;
  physics.traceRoad = true;
  physics.simulationType = SimulationType::Road;
  physics.forward = Object().Forward();
  physics.up = Object().Up();
  RigidbodyModel& model = _carPhysics->Model();
  physics.rigidbodyInput = physics.rigidbodyOutput = model.ReadFromRigidbody();
  model.ReadFromState(physics.rigidbodyInput, physics.rigidbodyOutput);
  _serverInput.Clear();
}

void CarController::OnSpawn() {
  _isPause = _isDestroy = false;
  Object().layer = CarLayers::Car();
  ResetState(true);
  _carPhysics->ResetState(_state);
  onSpawn.SafetyInvoke();
}

void CarController::CompleteInitialization(Participant& participant, const CarStats& stats,
                                           std::span<const float> bonuses) {
  _player = participant;
  participant.currentCarController = *this;
  UpdateGameObjectName();
  _stats = stats;
  SetupCarStats();
  if (bonuses.empty())
    _persistentState.bonuses.Reset();
  else
    _persistentState.bonuses.SetValues(bonuses);
  OnBonusesChanged();

  _networkProcessor.CarPhysics_EnableForwardAcceleration();
  InitBoostCharge();
  if (!participant.isNotPlayable) {
    onCarStarted.SafetyInvoke();
    if (Ref<DamageDealer> dealer = Get<DamageDealer>()) dealer->opponentName = participant.name;
  }
  if (!participant.isBot) _destructible->SetDestructionDelayForPlayer();
  participant.OnCompleteCarInitialization();
  _launchGameStartupManager.SetupMinigameDataAndBonuses();
  UnFreeze(true);
  SetSpeedAfterRespawn();
  onCompleteInitialization.SafetyInvoke(*this);
  _blastedByMine = false;
}

void CarController::SetupCarStats() {
  _destructible->ResetMaxHP(1);
  Get<CollisionParamCar>()->SetupCarStats();
  if (!accelerationCurve) return LogError("Can't find acceleration curve for: {0}", Name());
  CarPersistentState& figures = _persistentState;
  figures.SetWheelBase(_stats.wheelBase);
  figures.flotationFactor = _stats.flotation;
  figures.nitroChargeTime = _stats.nitroRestoreTime;
  figures.nitroActiveChargeTime = _stats.nitroActiveRestoreTime;
  figures.nitroSpendTime = _stats.nitroDuration;
  _boostInputManager.Init(*this, _stats.nitroDuration, _stats.nitroRestoreTime,
                          _stats.nitroActiveRestoreTime);
  _networkProcessor.Boost_ReleaseListeners();
  figures.boostPower = _stats.nitroPower;
  figures.power = _stats.power;
  figures.accelCurveSpeedFactor = figures.accelCurveAccelFactor = 1;
  figures.accelCurve = accelerationCurve;
  figures.pseudoCarClass = _stats.pseudoCarClass;
  _state.engine.amplifyAccel = _state.engine.amplifyMaxSpeed = 1;
  _state.surfaceFlotation = {};
  _handlingProcessor.Init(_stats.handlingLossSpeedKmh);
  _launchGameStartupManager.Setup(*this);
  _driftBonusManager.Setup(*this);
}

void CarController::OnBonusesChanged() {
  CarPersistentState& figures = _persistentState;
  double flotation =
      static_cast<double>(_stats.flotationMax) * figures.bonuses.surfaceFlotation + _stats.flotation;
  figures.flotationFactor =
      Round(Clamp(static_cast<float>(flotation), _stats.flotationMin, _stats.flotationMax));
  if (figures.accelCurve) {
    figures.accelCurveSpeedFactor =
        (_stats.maxSpeed + figures.bonuses.topSpeed) / figures.accelCurve->MaxSpeedInKmph();
    figures.accelCurveAccelFactor =
        (_stats.acceleration + figures.bonuses.acceleration) / figures.accelCurve->InitialAccel();
  }
  _driftBonusManager.SetupBonuses();
}

void CarController::InitBoostCharge() {
  int charges = _player->energyCapacitiesCount;
  if (_player->isNewPlayer)
    charges = GameplaySettings::Nitro().initialCapacities;
  else if (!UNetwork::IsConnected() && charges == 0 && _player == PlayerContext::player)
    charges = 1;
  AddBoostCharge(charges);
}

void CarController::OnAttachParticipant(bool resetHitPoints, bool isPitStop) {
  if ((_player && _player->isBot) || resetHitPoints)
    _destructible->ResetMaxHP(1);
  else
    _destructible->InitHP(_stats.isAlive ? 1 : 0);
  if (_player && _player->isBot) {
    _destructible->destructionModifier.AddInstantRemoveTargets(CollidableType::Car);
    _destructible->destructionModifier.AddInstantRemoveTargets(CollidableType::BounceWall);
  }
  onAttachParticipant.SafetyInvoke(*this, isPitStop);
  onAttachParticipantToCar.SafetyInvoke();
  if (IsPlayer()) Effects().EndCrash();
}

CarEvents& CarController::Events() {
  Ref<CarEvents> events = Get<CarEvents>();
  return events ? *events : Object().Add<CarEvents>();
}

void CarController::Describe(FieldTable& table) {
  table.Field("accelerationCurve", &CarController::accelerationCurve);
  table.Field("handlingCurve", &CarController::handlingCurve);
}
template struct Registered<CarController>;

}  // namespace zr
