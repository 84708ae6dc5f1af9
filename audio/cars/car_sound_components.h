#pragma once

#include "sound/sound_event.h"

namespace zr {

class CarController;

// Plays a sound of the car above it, for parts and effects that are put on a car.
class CarSoundEventMono : public Component {
 public:
  enum class Event { Awake, Start, Enable, Custom };

  Event startEvent = Event::Enable;
  CarSoundEvent sound;

  void StartSound(Ref<CarController> car = {});  // without a car it looks for one in the next frame

  void OnCreated() override { StartOn(Event::Awake); }
  void OnEnabled() override { StartOn(Event::Enable); }
  void OnStarted() override { StartOn(Event::Start); }
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 private:
  void StartOn(Event occasion);
  Routine PlayForCar(Ref<CarController> car);

  Routine _startSoundRoutine;
};

// Plays a sound on every car that hits its object or enters its trigger volume.
class SoundEventCollision : public Component {
 public:
  CarSoundEvent carEvent;

  void OnCreated() override;
  void OnContactBegin(const Contact& contact) override;
  void OnTriggerEnter(Collider& other) override;
  static void Describe(FieldTable& table);
};

}  // namespace zr
