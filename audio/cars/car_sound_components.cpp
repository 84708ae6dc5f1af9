/*
 * Lets objects start car sounds by themselves. One component plays at a chosen moment of its
 * object's life, through a routine because its car may have to be looked up a frame later; the
 * other plays for cars that touch its object.
 */
#include "audio/cars/car_sound_components.h"

#include "foundation/objects/object_extensions.h"
#include "platform/core/log.h"
#include "race/car/controller/car_controller.h"
#include "race/gameplay/collidables/contacts.h"

namespace zr {

void CarSoundEventMono::StartOn(Event occasion) {
  if (occasion == startEvent) StartSound();
}

void CarSoundEventMono::StartSound(Ref<CarController> car) {
  // A wait still under way is dropped, so two calls in one frame don't both go on to play.
  _startSoundRoutine.Stop();
  _startSoundRoutine = StartRoutine(PlayForCar(car));
}

Routine CarSoundEventMono::PlayForCar(Ref<CarController> car) {
  if (!car) {
    co_await NextFrame();
    car = Object().GetInParents<CarController>();
  }
  if (car)
    sound.Play(*car);
  else
    LogError("Can't find car! Sound '{0}' ({1})", sound.EventName(), PathName(Object(), "."));
}

void CarSoundEventMono::OnDisabled() {
  // A routine still waiting for its frame would otherwise start the sound after the stop below.
  _startSoundRoutine.Stop();
  sound.Stop();
}

void CarSoundEventMono::Describe(FieldTable& table) {
  table.Field("startEvent", &CarSoundEventMono::startEvent).Field("sound", &CarSoundEventMono::sound);
}
template struct Registered<CarSoundEventMono>;

void SoundEventCollision::OnCreated() {
  if (carEvent.EventName().empty()) Destroy(Ref<Component>(this));
}

void SoundEventCollision::OnContactBegin(const Contact& contact) {
  // A contact looks for the car on the touched object itself, whereas a trigger searches upwards
  // from the collider.
  const Ref<CarController> car = contact.other ? OtherObjectOf(contact).Get<CarController>() : nullptr;
  if (!car) return;
  carEvent.Play(*car);
  // A relative velocity of (3, 0, 4) is sent as 5.
  carEvent.SetRTPC("impact_power", Length(contact.relativeVelocity));
}

void SoundEventCollision::OnTriggerEnter(Collider& other) {
  if (Ref<CarController> car = other.Object().GetInParents<CarController>()) carEvent.Play(*car);
}

void SoundEventCollision::Describe(FieldTable& table) {
  table.Field("carEvent", &SoundEventCollision::carEvent);
}
template struct Registered<SoundEventCollision>;

}  // namespace zr
