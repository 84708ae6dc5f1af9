#pragma once

#include <vector>

#include "platform/core/notification.h"
#include "race/car/state/car_state.h"
#include "race/gameplay/damage/destruct_listeners.h"
#include "race/gameplay/obstacles/delayed_action.h"
#include "race/gameplay/pickups/power_up_data.h"
#include "sound/sound_event.h"

namespace zr {

class CarController;
class Participant;
class PowerUpReceiver;
enum class GameplayInteractableType;

// A pick-up on the track: a trigger that hands its data to the receiver of the car that drives into it. It then destroys
// itself through its destructible and waits for its delayed action; only a speed-up zone stays. Pick-ups of abilities
// switch themselves off when they are enabled.
class PowerUp : public Component, public IOnDestructListener, public IRespawnable {
 public:
  // --- settings ---
  PowerUpData data;
  bool isDisposable = false;         // lies in a crash coin, which returns to its pool when this is collected
  Ref<DelayedAction> delayedAction;  // enabled when it has been collected
  Ref<SceneObject> shadow;
  CarSoundEvent collectSound;

  bool isDynamic = false;  // moves: a flying crash coin, or a coin under a magnet

  Notification<PowerUp&, PowerUpReceiver&> onPowerUpReciveEvent;  // after it was taken

  static const std::vector<PowerUp*>& Instances();        // all that have started, collected ones too
  static const std::vector<PowerUp*>& ActiveInstances();  // those on the track now
  static int Layer();
  static GameplayInteractableType InteractableType();
  static CarAbilityType PowerUpToAbility(PowerUpReward reward);  // None for other rewards

  bool IsAbility() const { return PowerUpToAbility(data.reward) != CarAbilityType::None; }
  Vec3 Position() const { return Object().Position(); }
  void Translate(const Vec3& offset) { Object().SetPosition(Position() + offset); }

  void Collect(CarController& car);  // nothing when the car's receiver refuses
  void Respawn() override;
  void OnDestruct(Collidable& sender, DestructReason reason, Ref<DamageDealer> dealer) override;

  void OnCreated() override;
  void OnEnabled() override;
  void OnStarted() override;
  void OnDisabled() override;
  void OnDestroyed() override;
  void OnTriggerEnter(Collider& other) override;
  static void Describe(FieldTable& table);

 private:
  void OnParticipantReachFinish(Participant& participant);

  Vec3 _spawnPosition;
};

}  // namespace zr
