#pragma once

#include "platform/scene/object.h"
#include "sound/sfx/sfx_type.h"

// Components with which content can note a kind of effect on an object. None of them emits anything, so they listen to
// nothing either: the game's sounds are events (sound/sound_event.h).
namespace zr {

struct ButtonOnClickSFXListener : Component {
  SFXType sfxType = SFXType::ButtonClick, sfxTypeDisabled = SFXType::ButtonClickDisabled;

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
  void OnCreated() override;  // removes itself on the race server
};

struct SFXCarCollisionProcessor : Component {};

struct SFXAnimation : Component {};

}  // namespace zr
