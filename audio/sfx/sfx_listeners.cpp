#include "audio/sfx/sfx_listeners.h"

#include "sound/sound_singleton.h"

namespace zr {

void ButtonOnClickSFXListener::Describe(FieldTable& table) {
  table.Field("sfxType", &ButtonOnClickSFXListener::sfxType);
  table.Field("sfxTypeDisabled", &ButtonOnClickSFXListener::sfxTypeDisabled);
}

void SFXOnHit::OnCreated() {
  if (IsSilentServer()) Destroy(Ref<Component>(this));
}

void SFXOnHit::Describe(FieldTable& table) { table.Field("sfx", &SFXOnHit::sfx); }

void SFXOnDestruct::Describe(FieldTable& table) { table.Field("sfx", &SFXOnDestruct::sfx); }

void SFXOnTriggerWithPlayer::Describe(FieldTable& table) {
  table.Field("sfxOnCollisionEnter", &SFXOnTriggerWithPlayer::sfxOnCollisionEnter);
}

void SFXPowerupReciveListener::OnCreated() {
  if (IsSilentServer()) Destroy(Ref<Component>(this));
}

template struct Registered<ButtonOnClickSFXListener>;
template struct Registered<ToggleOnClickSFXListener>;
template struct Registered<SFXOnHit>;
template struct Registered<SFXOnDestruct>;
template struct Registered<SFXOnTriggerWithPlayer>;
template struct Registered<SFXPowerupReciveListener>;
template struct Registered<SFXCarCollisionProcessor>;
template struct Registered<SFXAnimation>;

}  // namespace zr
