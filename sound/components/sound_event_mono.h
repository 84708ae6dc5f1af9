#pragma once

#include <string>
#include <vector>

#include "platform/canvas/pointer.h"
#include "schema/enumerations/common.h"
#include "sound/sound_event.h"

namespace zr {

// Plays a sound on its object on one occasion, and stops it on another.
class SoundEventMono : public Component {
 public:
  enum class TypeEvent { None, Click, Enable, Disable, Start, TriggerEnter, TriggerExit, PointerUp };

  TypeEvent startEvent = TypeEvent::None, stopEvent = TypeEvent::None;
  SoundEvent sound;

  virtual void StartSound() { sound.Play(Object()); }

  void OnEnabled() override { Handle(TypeEvent::Enable); }
  void OnDisabled() override { Handle(TypeEvent::Disable); }
  void OnStarted() override { Handle(TypeEvent::Start); }
  void OnTriggerEnter(Collider&) override { Handle(TypeEvent::TriggerEnter); }
  void OnTriggerExit(Collider&) override { Handle(TypeEvent::TriggerExit); }
  static void Describe(FieldTable& table);

 protected:
  void Handle(TypeEvent occasion);
};

// The same for a control, with clicks and releases as further occasions.
class SoundEventUI : public SoundEventMono, public PointerClickHandler, public PointerUpHandler {
 public:
  // When there are any, it plays only while a global event is visible that is none of these.
  std::vector<schema::UniqueEvent> globalEvents;

  void StartSound() override;

  void OnPointerClick(PointerEvent&) override { Handle(TypeEvent::Click); }
  void OnPointerUp(PointerEvent&) override { Handle(TypeEvent::PointerUp); }
  static void Describe(FieldTable& table);
};

// Hands the speed of its object to the sound of the SoundEventMono beside it.
class SoundParamVelocity : public Component {
 public:
  std::string paramName = "CarVelocity";

  float Velocity() const { return _velocity; }  // metres per second

  void OnStarted() override;
  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  Ref<SoundEventMono> _sound;
  Vec3 _lastPos;
  float _velocity = 0;
};

}  // namespace zr
