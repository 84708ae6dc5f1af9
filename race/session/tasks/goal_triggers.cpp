/*
 * Makes two kinds of collider into triggers that announce a car entering them; the hidden object's
 * one also removes itself when the campaign has no use for it.
 */
#include "race/session/tasks/goal_triggers.h"

#include "platform/physics/physics.h"
#include "race/session/events/car_lookup.h"
#include "race/session/scene/race.h"
#include "race/upward/modes/campaign_hidden_object.h"

namespace zr {

void GoalVolumeTrigger::OnStarted() { Get<Collider>()->SetTrigger(true); }

void GoalVolumeTrigger::OnTriggerEnter(Collider& other) {
  // Colliders that belong to no car are ignored.
  if (const Ref<CarController> car = CarOf(other)) onEnter.SafetyInvoke(*car);
}
template struct Registered<GoalVolumeTrigger>;

void HiddenObjectTrigger::OnStarted() {
  Get<Collider>()->SetTrigger(true);
  DestroyIfNeedToHide();
}

void HiddenObjectTrigger::DestroyIfNeedToHide() {
  if (!Race::Instance() || !Race::IsCampaign()) return;
  const CampaignHiddenObject& campaign = Upward<CampaignHiddenObject>::Get();
  // While the campaign has a current race, the object stays only if that is the main race and its
  // goal is still open.
  if (campaign.HasCurrentRace() && (!campaign.IsMainRace() || campaign.IsHiddenObjecGoalAlreadyCompleted()))
    Destroy(Ref(Object()));
}

void HiddenObjectTrigger::OnTriggerEnter(Collider& other) {
  if (const Ref<CarController> car = CarOf(other)) onEnter.SafetyInvoke(*car);
}
template struct Registered<HiddenObjectTrigger>;

}  // namespace zr
