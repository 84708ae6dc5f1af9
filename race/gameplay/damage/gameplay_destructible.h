#pragma once

#include <vector>

#include "platform/core/notification.h"
#include "platform/scene/object.h"
#include "race/gameplay/damage/destruct_listeners.h"
#include "race/gameplay/damage/destruction_modifier.h"

namespace zr {

class Renderer;

// The hit points of a car or a breakable object, and the way from their loss to the object's removal: alive, being
// destroyed (for the destruction delay), destroyed (the component is disabled). ResetMaxHP revives it from any of them.
// Stands beside a Collidable, which is the sender of all its notifications.
class GameplayDestructible : public Component {
 public:
  static constexpr float playerDestructionDelay = 0.01f;  // seconds

  // --- settings ---
  bool autoDestroyObject = false;  // the end of the destruction destroys the whole object
  float maxHp = 1;
  float delayBeforeDestroy = 0;  // seconds from the start of a destruction to its end
  DestructionModifier destructionModifier;

  float predictedDamage = 0;  // expected soon; health bars show it ahead of the real damage

  // Every hit that it survives, with the damage.
  Notification<Collidable&, float, DamageType, Ref<DamageDealer>> onHit;
  Notification<Collidable&> onGetDamage;  // after any damage above 0

  bool IsAlive() const { return _hp > 0; }
  float Hp() const { return _hp; }
  bool IsUndamageable() const { return _isUndamageable; }
  bool IsVisible() const;  // to some camera

  // The one entry for all damage. A client of a race server deals only what it initiates itself, and damage to one-hit
  // cars. A prediction changes nothing here: the race server registers it when it would destroy.
  void DoDamage(float damage, Ref<DamageDealer> dealer = {}, DamageType type = DamageType::Default,
                const Contact* contact = nullptr, bool isPrediction = false, bool initiateByClient = false);
  // What the race server reports; only a client takes it.
  void OnClientDamage(float currentHp, float damage, Ref<DamageDealer> dealer, DamageType type);
  void OnClientDamage(bool isAlive, Ref<DamageDealer> dealer, DamageType type);

  // Starts the destruction whatever the hit points, unless one runs. Without a delay it also ends inside the call.
  void Destruct(DestructReason reason, Ref<DamageDealer> dealer = {}, const Contact* contact = nullptr,
                bool initiateByClient = false);
  void StartDestructRoutine(DestructReason reason, Ref<DamageDealer> dealer, const Contact* contact);

  void ResetMaxHP(float value);
  void InitHP(float value) { _hp = value; }
  void Heal() { _hp = maxHp; }
  void ActivateShield(bool on);  // on a car also shows or hides the shield
  void SetUndamageable(bool on) { _isUndamageable = on; }
  void SetDestructionDelay(float seconds) { _currentDelayBeforeDestroy = seconds; }  // until it is disabled
  void SetDestructionDelayForPlayer() { SetDestructionDelay(playerDestructionDelay); }

  void OnCreated() override;
  void OnStarted() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 protected:
  virtual void OnAfterDestructed(DestructReason /*reason*/, Ref<DamageDealer> /*dealer*/) {}
  Collidable& Sender() const { return *_collidable; }

 private:
  void ApplyDamage(float damage, Ref<DamageDealer> dealer, DamageType type, const Contact* contact,
                   bool isPrediction, bool initiateByClient);
  void StoreDeathInfoForPlayer(DestructReason reason, Ref<DamageDealer> dealer, const Contact* contact);
  void DestroyCarByClient(DestructReason reason, Ref<DamageDealer> dealer, const Contact* contact);
  Routine DestructAsync(DestructReason reason, Ref<DamageDealer> dealer);
  void DestructNow(DestructReason reason, Ref<DamageDealer> dealer);
  float Delay() const;

  Ref<Collidable> _collidable;
  Ref<Renderer> _objectRenderer;
  std::vector<Ref<IOnHitListener>> _onHitListeners;
  std::vector<Ref<IOnStartDestructListener>> _onStartDestructListeners;
  std::vector<Ref<IOnDestructListener>> _onDestructListeners;

  float _hp = 1;
  bool _isUndamageable = false;
  bool _isBeingDestroyed = false;
  float _currentDelayBeforeDestroy = 0;  // seconds; above 0 it wins over the setting
};

}  // namespace zr
