#pragma once

#include "platform/scene/object.h"
#include "sound/sfx/sfx_type.h"

// Components with which content can note a kind of effect on an object. They find what they belong to and listen to it,
// but none of them emits anything: the game's sounds are events (sound/sound_event.h).
namespace zr {

class Button;
class Collidable;
class PowerUp;
class PowerUpReceiver;

struct ButtonOnClickSFXListener : Component {
  SFXType sfxType = SFXType::ButtonClick, sfxTypeDisabled = SFXType::ButtonClickDisabled;
  Ref<Button> btn;

  void OnCreated() override;

  static void Describe(FieldTable& table);
};

struct ToggleOnClickSFXListener : Component {};

struct SFXOnHit : Component {
  SFXType sfx = SFXType::None;

  void OnCreated() override;  // removes itself on the race server
  static void Describe(FieldTable& table);
};

struct SFXOnDestruct : Component {
  SFXType sfx = SFXType::None;

  static void Describe(FieldTable& table);
};

struct SFXOnTriggerWithPlayer : Component {
  SFXType sfxOnCollisionEnter = SFXType::None;

  static void Describe(FieldTable& table);
};

struct SFXPowerupReciveListener : Component {
  Ref<PowerUp> powerUp;

  void OnCreated() override;  // removes itself on the race server
  void OnPowerUpRecive(PowerUp&, PowerUpReceiver&) {}
};

struct SFXCarCollisionProcessor : Component {
  void OnEnabled() override;
  void OnDisabled() override;
  void OnResolveCollisionBegin(Collidable&, Collidable&) {}
};

struct SFXAnimation : Component {};

}  // namespace zr
