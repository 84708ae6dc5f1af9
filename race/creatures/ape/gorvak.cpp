/*
 * Runs a trap in which an ape appears beside the road and throws bombs at marked spots. A car
 * entering a trigger calls StartGorvakEvent, which plays a clip and notes in _changeStateType what
 * follows. Clip events and transitions set flags, and OnFrame acts on them: it throws the bomb,
 * hides the ape or starts the Attack routine. Attack picks markers, warns drivers and plays the
 * throw clip, whose event leads to the bomb. GorvakStage moves the ape to its place once the start
 * clip begins, and bomb hits are relayed to GorvakEvents.
 */
#include "race/creatures/ape/gorvak.h"

#include <utility>

#include "foundation/containers/lists.h"
#include "foundation/objects/object_extensions.h"
#include "platform/animation/animator.h"
#include "platform/core/time.h"
#include "race/car/controller/car_controller.h"
#include "race/creatures/ape/gorvak_bomb.h"
#include "race/creatures/ape/gorvak_markers.h"
#include "race/gameplay/collidables/collidable.h"
#include "race/gameplay/collisions/collision_processor.h"
#include "race/gameplay/effects/player_camera_shake.h"
#include "race/session/events/trap_states.h"
#include "race/session/participants/player_context.h"
#include "race/session/scene/race.h"
#include "race/upward/looks/camera_shakes.h"

namespace zr {
namespace {

constexpr std::string_view throwEvent = "OnThrow", finishEvent = "OnFinishStartOrEndAnimation";

}  // namespace

template struct Registered<GorvakColliderTrigger>;
template struct Registered<GameplayGorvak>;
template struct Registered<GorvakStage>;

// --- GorvakColliderTrigger ---

bool GorvakColliderTrigger::CanBeActivatedByThisCar(Ref<CarController> car) {
  // In a league bots set it off too; elsewhere it takes a human player.
  return Race::IsLeague() ? CarIsPlayerOrBot(car) : CarIsPlayer(car);
}

bool GorvakColliderTrigger::CarIsPlayerOrBot(Ref<CarController> car) {
  return car && car->Player() && !car->Player()->isNotPlayable;
}

bool GorvakColliderTrigger::CarIsPlayer(Ref<CarController> car) { return car && car->IsHumanPlayer(); }

// Keeps a second car, or the same one coming back, from restarting an attack that this trigger
// already runs.
bool GorvakColliderTrigger::AlreadyActiveOnThisTrigger() const {
  return gorvak->Activated() && gorvak->CurrentTrigger().Get() == this;
}

bool GorvakColliderTrigger::IsMaxNumberOfActivationsReached() const {
  // A limit of 0 or less means no limit. With 2, the third entry finds 2 >= 2 and starts nothing.
  return maxActivationsPerRace > 0 && _currentActivationsNumber >= maxActivationsPerRace;
}

void GorvakColliderTrigger::IncreaseCurrentActivationsNumber() {
  if (maxActivationsPerRace > 0) ++_currentActivationsNumber;
}

void GorvakColliderTrigger::OnTriggerEnter(Collider& other) {
  const Ref<CarController> car = other.Get<CarController>();
  // Both car checks refuse null, so anything without a CarController ends here and car can be used
  // below.
  if (!CanBeActivatedByThisCar(car) || AlreadyActiveOnThisTrigger()) return;
  if (!IsMaxNumberOfActivationsReached())
    gorvak->StartGorvakEvent(*this, car->GetCollidable(), markerHolder, attack);
  IncreaseCurrentActivationsNumber();
}

// --- GameplayGorvak: setting up ---

void GameplayGorvak::OnCreated() {
  // Out of sight until a trigger calls for it.
  gorvak->SetActive(false);
  for (const GorillaLocationData& point : locationData) {
    AddClipEvent(point.startAnimationName, finishEvent, {});
    AddClipEvent(point.endAnimationName, finishEvent, {});
    // The throw event lies inside the attack clip, at the moment the bomb leaves the hand, while
    // the finish events lie at the end of their clips.
    AddClipEvent(point.attackAnimationName, throwEvent, animationThrowTime);
  }
  gorvakAnimator->onEvent.Add(this, [this](const std::string& event) {
    if (event == throwEvent) OnThrow();
    if (event == finishEvent) OnFinishStartOrEndAnimation();
  });
  GorvakBomb::onBombHitTheGround.Add(this, &GameplayGorvak::OnBombHitTheGround);
}

// Without a time it lies at the clip's end. Clips are shared by points and outlive a race, so each gets its event once.
void GameplayGorvak::AddClipEvent(const std::string& clip, std::string_view event,
                                  std::optional<float> time) const {
  for (const std::shared_ptr<AnimationClip>& candidate : gorvakAnimator->Clips()) {
    // A point may leave a clip name empty; it then gets no event.
    if (clip.empty() || candidate->name != clip) continue;
    // Just events of the same name go, so a clip can hold a throw and a finish event. If points
    // share a clip, the last time given wins.
    std::erase_if(candidate->events, [&](const AnimationClip::Event& old) { return old.name == event; });
    candidate->events.push_back({time.value_or(candidate->Length()), std::string(event)});
  }
}

void GameplayGorvak::OnStarted() {
  CollisionProcessor& collisions = *CollisionProcessor::Instance();
  collisions.onDestructedByTrapObstacle.Add(this, [](Collidable& victim, Collidable& obstacle) {
    Relay(GorvakEvents::onDestructedByGorvak, victim, obstacle);
  });
  // This event passes the obstacle first and the victim second, the other way round from the one
  // above, so the two are swapped for Relay.
  collisions.onDamageByObstacle.Add(this, [](Collidable& obstacle, Collidable& victim, const Vec3&, float) {
    Relay(GorvakEvents::onDamagedByGorvak, victim, obstacle);
  });
}

// --- coming and going ---

void GameplayGorvak::StartGorvakEvent(GorvakColliderTrigger& trigger, Ref<Collidable> activator,
                                      Ref<GorvakMarkerHolder> markerHolder, const GorvakAttack& attack) {
  // The idle point is asked first, so for it isActivationTrigger has no effect.
  if (trigger.gorillaPoint == GorillaPosition::IdlePoint)
    StartTransitionToIdle();
  else if (trigger.isActivationTrigger)
    StartTransitionToActive(trigger, activator, markerHolder, attack);
  else
    StartTransitionToHidden();
}

void GameplayGorvak::StartTransitionToIdle() {
  // Idling is for an ape that has no place yet; one that already has a point isn't pulled back.
  if (_currentPosition != GorillaPosition::None) return;
  gorvak->SetActive(true);
  PlayAnimation(GorillaPosition::IdlePoint, GorillaTriggerType::Start);
  _currentPosition = GorillaPosition::IdlePoint;
}

void GameplayGorvak::StartTransitionToActive(GorvakColliderTrigger& trigger, Ref<Collidable> activator,
                                             Ref<GorvakMarkerHolder> markerHolder,
                                             const GorvakAttack& attack) {
  // The trigger left behind is switched off, so that driving through it again can't call the ape
  // back. EnableDisabledTriggers brings it back.
  if (_currentTrigger && _currentTrigger != Ref(trigger)) DisableTrigger(*_currentTrigger);
  _currentTrigger = trigger;
  _markerHolder = markerHolder;
  // Has to come before Attack asks for its first marker. The holder is used unchecked, so an
  // activation trigger needs one.
  _markerHolder->Reset(attack.shootRepetitions);
  _attack.Stop();
  gorvak->SetActive(true);
  PlayAnimation(trigger.gorillaPoint, GorillaTriggerType::Start);
  // The attack waits until the start clip is over, so its arguments are kept here for OnFrame.
  _delayedActivator = activator;
  _delayedAttack = attack;
  _changeStateType = ChangeStateType::ToAttack;
  _currentPosition = trigger.gorillaPoint;
  // Tells listeners just on the step from inactive to active; moving on to another point during an
  // attack isn't a new activation. The flag must therefore be set after this check.
  if (activator && activator->Driver() && !_gorvakIsActive) {
    GorvakEvents::onActivateTrap.SafetyInvoke(*activator->Driver());
    TrapStates::onGorvakActivate.SafetyInvoke();
  }
  _gorvakIsActive = true;
}

void GameplayGorvak::StartTransitionToHidden() {
  _attack.Stop();
  if (_gorvakIsActive) SetInactive();  // the attack was cut short, and can't say so itself
  _changeStateType = ChangeStateType::ToHidden;
  // Without a point there is no end clip to wait for, so the flag is set at once and the next
  // OnFrame hides the ape.
  _timeToChangeState = _currentPosition == GorillaPosition::None;
  if (_timeToChangeState)
    gorvak->SetActive(true);
  else
    PlayAnimation(_currentPosition, GorillaTriggerType::End);
}

void GameplayGorvak::DisableTrigger(GorvakColliderTrigger& trigger) {
  trigger.Object().SetActive(false);
  _disabledTriggers.push_back(trigger);
}

// The list is emptied before the triggers come back on, so one that is disabled meanwhile lands in
// a fresh list and isn't lost.
void GameplayGorvak::EnableDisabledTriggers() { SetActiveSafe(std::exchange(_disabledTriggers, {}), true); }

void GameplayGorvak::PlayAnimation(GorillaPosition point, GorillaTriggerType type) const {
  // The enum's value is the index, so locationData must follow the order of GorillaPosition; at()
  // throws for a point without an entry.
  const GorillaLocationData& data = locationData.at(static_cast<size_t>(point));
  switch (type) {
    case GorillaTriggerType::Start: return gorvakAnimator->Play(data.startAnimationName);
    case GorillaTriggerType::End: return gorvakAnimator->Play(data.endAnimationName);
    case GorillaTriggerType::Attack: return gorvakAnimator->Play(data.attackAnimationName);
  }
}

void GameplayGorvak::PlayFinalDesappearingAnimation() {
  PlayAnimation(GorillaPosition::Active03, GorillaTriggerType::End);
  _timeToChangeState = false;
  // With ToAttack still set, the end of this clip would start the attack anew. None makes OnFrame
  // return early instead.
  _changeStateType = ChangeStateType::None;
}

void GameplayGorvak::SpawnGorvak(SceneObject& anchor) {
  gorvak->SetParent(anchor);
  gorvak->SetLocalPose({}, {});
  // Drops requests left over from the former place, so that no bomb or change of state meant for
  // it happens here.
  _timeToThrowBomb = _timeToChangeState = false;
}

void GameplayGorvak::OnFrame() {
  // Each flag is cleared as it is read, so a request is served once. The throw comes first, so a
  // bomb already due still flies when the state changes in the same frame.
  if (std::exchange(_timeToThrowBomb, false)) ThrowBomb();
  if (!std::exchange(_timeToChangeState, false) || _changeStateType == ChangeStateType::None) return;
  _attack.Stop();
  if (_changeStateType == ChangeStateType::ToHidden)
    gorvak->SetActive(false);
  else
    _attack = StartRoutine(Attack(_delayedActivator, _delayedAttack));
}

// --- the attack ---

Routine GameplayGorvak::Attack(Ref<Collidable> activator, GorvakAttack attack) {
  // Without any marker the ape waits one interval, skips the loop and goes inactive.
  Ref<GorvakBombMarker> marker = _markerHolder->GetNextMarker();
  if (marker)
    _activator = activator;
  else
    co_await Seconds(attack.shootInterval);
  const double stopTime = Time::Now() + attack.shootDuration;
  // Ends when time or markers run out. With an interval of 2 s and a duration of 5 s, throws start
  // at about 0, 2 and 4 s; at 6 s the loop is over.
  while (marker && Time::Now() < stopTime) {
    // Set before the clip plays, because the throw event comes later and the bomb takes its target
    // and flying time from these fields.
    _currentMarker = marker;
    _timeFlying = attack.bombFlyingTime;
    marker->SetSpawnPointsActive(false);
    marker->Activate();  // warns the drivers
    PlayAnimation(_currentPosition, GorillaTriggerType::Attack);
    // Goes into the local variable, so _currentMarker remains the spot the drivers were warned of
    // while the clip runs.
    marker = _markerHolder->GetNextMarker();
    co_await Seconds(attack.shootInterval);
  }
  if (_currentTrigger->gorillaPoint == GorillaPosition::Active03) PlayFinalDesappearingAnimation();
  // Reached when the attack ends by itself; a stopped routine doesn't get here.
  SetInactive();
}

void GameplayGorvak::SetInactive() {
  _gorvakIsActive = false;
  TrapStates::onGorvakDeactivate.SafetyInvoke();
}

void GameplayGorvak::OnThrow() {
  // Just sets the flag, so the bomb is created in OnFrame and not inside the animator's callback.
  // Before the first marker there is no target, and the event is ignored.
  if (_currentMarker) _timeToThrowBomb = true;
}

void GameplayGorvak::ThrowBomb() const {
  // The marker's position is read at the moment of the throw, not when the warning began.
  SpawnBomb(_activator, _currentMarker->Object().Position(), _timeFlying);
}

void GameplayGorvak::SpawnBomb(Ref<Collidable> activator, const Vec3& target, float timeFlying) const {
  SceneObjectPool::Create(AtRandom(bombPrefabs))->Throw(activator, handPoint->Position(), target, timeFlying);
}

void GameplayGorvak::OnBombHitTheGround(const Vec3& point) const {
  // There may be no player's car when a bomb lands, and the shake is optional; either one missing
  // means no shake.
  const Ref<CarController> car = PlayerContext::Car();
  if (car && gorillaBombShake && Distance(car->Object().Position(), point) <= distanceToBoulderForCameraShake)
    Upward<CameraShakes>::Get().AddShake(*gorillaBombShake);
}

void GameplayGorvak::Relay(const TrapHit& event, Collidable& victim, const Collidable& obstacle) {
  // The collision events report other obstacles too, so anything but a bomb is dropped here. The
  // bomb knows who set off the trap, which lets listeners credit that car.
  if (const Ref<GorvakBomb> bomb = obstacle.Get<GorvakBomb>()) event.SafetyInvoke(victim, bomb->Activator());
}

void GorvakStage::OnCreated() {
  GameplayGorvak& trap = *Get<GameplayGorvak>();
  trap.gorvakAnimator->onStateEntered.Add(&trap, [&trap](const std::string& state) {
    // Idling sets no trigger, so a missing one stands for the idle point.
    const GorillaPosition point =
        trap.CurrentTrigger() ? trap.CurrentTrigger()->gorillaPoint : GorillaPosition::IdlePoint;
    const GorillaLocationData& data = trap.locationData.at(static_cast<size_t>(point));
    // Moves the ape when the start clip really begins, not when the trigger fires. This needs the
    // animator's state to have the same name as the clip.
    if (state == data.startAnimationName) trap.SpawnGorvak(*data.location);
  });
}

// --- stored fields ---

void GorillaLocationData::Describe(FieldTable& table) {
  using T = GorillaLocationData;
  table.Field("location", &T::location).Field("startAnimationName", &T::startAnimationName);
  table.Field("endAnimationName", &T::endAnimationName).Field("attackAnimationName", &T::attackAnimationName);
}

void GorvakAttack::Describe(FieldTable& table) {
  using T = GorvakAttack;
  table.Field("shootInterval", &T::shootInterval).Field("shootDuration", &T::shootDuration);
  table.Field("bombFlyingTime", &T::bombFlyingTime).Field("shootRepetitions", &T::shootRepetitions);
}

void GorvakColliderTrigger::Describe(FieldTable& table) {
  using T = GorvakColliderTrigger;
  table.Field("gorvak", &T::gorvak)
      .Field("gorillaPoint", &T::gorillaPoint)
      .Field("markerHolder", &T::markerHolder);
  table.Field("attack", &T::attack).Field("maxActivationsPerRace", &T::maxActivationsPerRace);
  table.Field("isActivationTrigger", &T::isActivationTrigger);
}

void GameplayGorvak::Describe(FieldTable& table) {
  using T = GameplayGorvak;
  table.Field("gorvak", &T::gorvak)
      .Field("handPoint", &T::handPoint)
      .Field("gorvakAnimator", &T::gorvakAnimator);
  table.Field("bombPrefabs", &T::bombPrefabs).Field("locationData", &T::locationData);
  table.Field("animationThrowTime", &T::animationThrowTime).Field("gorillaBombShake", &T::gorillaBombShake);
  table.Field("distanceToBoulderForCameraShake", &T::distanceToBoulderForCameraShake);
}

}  // namespace zr
