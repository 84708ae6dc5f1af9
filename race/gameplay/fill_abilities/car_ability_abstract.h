#pragma once

#include "platform/core/notification.h"
#include "platform/scene/object.h"
#include "race/car/state/car_state.h"
#include "race/gameplay/collidables/collidable_types.h"
#include "race/gameplay/damage/damage_types.h"

namespace zr {

class CarController;
class Participant;

// The base of the abilities that fill up, are activated once when they are full, and empty again. Every car has exactly
// one of this family, the empty one unless its template brings another. The whole family is switched off in races:
// whoever wants to use it clears IsDisabled, sets the ability up, fills it, processes it and ends its active state.
class CarAbilityAbstract : public Component {
 public:
  // --- settings, seconds ---
  float fillTime = 0;
  float duration = 0;  // 0 acts at once

  static inline Notification<Participant& /*attacker*/, Participant& /*victim*/, CarAbilityType>
      onTakedownByAbility;
  Notification<> onFillBegin, onFillComplete;

  // While it is set, every ability reads as empty, unavailable and inactive.
  static bool IsDisabled();
  static void SetDisabled(bool disabled);
  static void Clear();  // forgets the fill levels kept for participants

  virtual CarAbilityType GetType() const { return CarAbilityType::None; }
  float FillTime() const { return std::fmax(fillTime, 0); }
  float Duration() const { return std::fmax(duration, 0); }
  float FillAmount() const { return IsDisabled() ? 0 : _fillValue; }
  bool IsActive() const { return !IsDisabled() && _isActive; }
  virtual bool IsAvailable() const { return FillAmount() == 1; }

  // --- for whoever drives it ---
  virtual void SetupInternal() = 0;
  virtual void ProcessInternal(float dt) = 0;
  void Fill(float dt);  // by so many seconds of its fill time
  virtual bool Activate();
  virtual void Terminate() { _fillValue = 0; }  // stops its effects and empties it, but leaves it active
  void EndActiveState() { _isActive = false; }

  // Asked before a jam kills the car: true when the ability takes the hit.
  virtual bool ValidateShieldig(CarHitDirection /*hitDirection*/, DamageType /*damageType*/) { return false; }

  // A participant gets his fill level back with his next car.
  void OnCarRelease(CarController& car);
  void OnAttachParticipant();
  void OnStartupCountDownChanged(int count);

  static void Describe(FieldTable& table);

 protected:
  virtual bool ApplyInternal() = 0;
  CarController& Car() const;
  bool IsEngineRunning() const;
  bool IsTeamMate(const CarController& other) const;  // teams count only in a race of several players
  void TerminateOnSpawn();

 private:
  float _fillValue = 0;  // 0..1
  bool _isActive = false;
};

// Of a car without an ability of its own: never activates.
class CarAbilityEmptyV2 : public CarAbilityAbstract {
 public:
  void SetupInternal() override {}
  void ProcessInternal(float) override {}

 protected:
  bool ApplyInternal() override { return false; }
};

}  // namespace zr
