#pragma once

#include <functional>
#include <string_view>

#include "platform/core/notification.h"
#include "race/creatures/common/victim.h"
#include "sound/sound_event.h"

// What the creatures that swallow cars have in common: the two gators and the shark.
namespace zr {

class BiteVolume;
class Participant;

struct BiteSettings {
  float respawnOffset = 0;  // metres ahead at which the victim comes back; 50 when not positive
  float crashAnimDelay =
      0;  // real seconds before the player sees the crash cameras; has to end before the kill
  SoundEvent idleSound, attackSound;

  void PlayIdle(SceneObject& source);  // each of the two stops the other
  void PlayAttack(SceneObject& source);
  void StopSounds();

  static void Describe(FieldTable& table);
};

// Seizes a car and destroys it. A car that the damage doesn't reach, because its race has ended or a race server decides,
// is put on the road where it would have respawned.
class Bite {
 public:
  using Callback = std::function<void(CarController&)>;

  Victim victim;

  void Setup(const BiteSettings& settings, Callback onCarDestroyed);  // the settings have to outlive it
  void Start();                                                       // Seize, then ShowCrash
  void Seize();
  void ShowCrash() const;
  void Kill(Victim& prey) const;  // leaves it released
  void StopAction() { victim.Release(); }

  static void ShowCrashTo(CarController& car, float delay);  // nothing unless it is the local player's

 private:
  const BiteSettings* _settings = nullptr;
  Callback _onCarDestroyed;
};

// The base of a creature whose bite a separate state component leads through its steps.
class BitingCreature : public Component {
 public:
  struct Data : BiteSettings {
    Ref<BiteVolume> collider;
    static void Describe(FieldTable& table);
  };

  Data biteSettings;
  bool onTrigger = false;  // a car is inside the volume

  virtual void OnBiteVolume1Enter(CarController& car) = 0;
  virtual void OnBiteExitTrigger(CarController& /*car*/) { onTrigger = false; }
  virtual void OnCarDestroyed(CarController& car) = 0;

  void StarAction() { _biteFsm.Start(); }
  void Bax() { _biteFsm.Kill(_biteFsm.victim); }
  void StopAnimations() { _biteFsm.StopAction(); }
  void ProcessSound(std::string_view name);  // "idle" or "attack"
  const Victim& Prey() const { return _biteFsm.victim; }

  void OnCreated() override;
  void OnDisabled() override { biteSettings.StopSounds(); }
  static void Describe(FieldTable& table);

 protected:
  Bite _biteFsm;
};

// Raises it with the car's racer, unless the car races nobody.
void ReportRacer(const Notification<Participant&>& event, const CarController& car);

// How far a creature has turned to its victim or pulled it in, and how far it has turned back.
struct BiteTimer {
  float lookTime = 0.2f, backTime = 2;  // seconds
  float delay = 0.2f;                   // seconds; without effect
  float countDown = 0;                  // seconds left

  // Each of the three advances its timer by the frame's time. The first two give the share that has passed.
  float LookingTiming();
  float BackTiming();
  float CountDown();
  void ResetLookTimer() { _timerLook = _lookValue = 0; }
  void ResetBackTimer() { _timerBack = _backValue = 0; }

  static void Describe(FieldTable& table);

 private:
  float _timerLook = 0, _timerBack = 0;  // seconds
  float _lookValue = 0, _backValue = 0;
};

// Moves the object a share of the way to the mouth, and tells whether it has arrived.
bool PullTowards(SceneObject& object, const SceneObject& mouth, float share);

}  // namespace zr
