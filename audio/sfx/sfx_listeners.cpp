/*
 * Names the fields of small effect components for content and subscribes two of them to gameplay
 * events. The power-up listener subscribes once, at its creation, while the collision listener
 * does so for as long as it is enabled. Some of the components remove themselves on the race
 * server.
 */
#include "audio/sfx/sfx_listeners.h"

#include "foundation/scenes/destroy_for_server.h"
#include "platform/controls/button.h"
#include "race/gameplay/collidables/collidable.h"
#include "race/gameplay/collisions/collision_processor.h"
#include "race/gameplay/pickups/power_up.h"
#include "race/gameplay/pickups/power_up_receiver.h"

namespace zr {

void ButtonOnClickSFXListener::OnCreated() { btn = Get<Button>(); }

void ButtonOnClickSFXListener::Describe(FieldTable& table) {
  table.Field("sfxType", &ButtonOnClickSFXListener::sfxType);
  table.Field("sfxTypeDisabled", &ButtonOnClickSFXListener::sfxTypeDisabled);
}

void SFXOnHit::OnCreated() { DestroyForServer(*this); }

void SFXOnHit::Describe(FieldTable& table) { table.Field("sfx", &SFXOnHit::sfx); }

void SFXOnDestruct::Describe(FieldTable& table) { table.Field("sfx", &SFXOnDestruct::sfx); }

void SFXOnTriggerWithPlayer::Describe(FieldTable& table) {
  table.Field("sfxOnCollisionEnter", &SFXOnTriggerWithPlayer::sfxOnCollisionEnter);
}

void SFXPowerupReciveListener::OnCreated() {
  // The early return keeps a component that has just been removed from subscribing.
  if (DestroyForServer(*this)) return;
  powerUp = Get<PowerUp>();
  // An object without a PowerUp is allowed; its listener then stays unsubscribed.
  if (powerUp) powerUp->onPowerUpReciveEvent.Add(this, &SFXPowerupReciveListener::OnPowerUpRecive);
}

void SFXCarCollisionProcessor::OnEnabled() {
  // If there is no processor yet, nothing is subscribed until the component is enabled again.
  if (const Ref<CollisionProcessor> processor = CollisionProcessor::Instance())
    processor->onResolveCollisionBegin.Add(this, &SFXCarCollisionProcessor::OnResolveCollisionBegin);
}

void SFXCarCollisionProcessor::OnDisabled() {
  // The processor may be gone before this component, and then there is no event left to leave.
  if (const Ref<CollisionProcessor> processor = CollisionProcessor::Instance())
    processor->onResolveCollisionBegin.Remove(this, &SFXCarCollisionProcessor::OnResolveCollisionBegin);
}

// Explicit instantiation makes the compiler emit Registered for each type, although no other code
// here uses it.
template struct Registered<ButtonOnClickSFXListener>;
template struct Registered<ToggleOnClickSFXListener>;
template struct Registered<SFXOnHit>;
template struct Registered<SFXOnDestruct>;
template struct Registered<SFXOnTriggerWithPlayer>;
template struct Registered<SFXPowerupReciveListener>;
template struct Registered<SFXCarCollisionProcessor>;
template struct Registered<SFXAnimation>;

}  // namespace zr
