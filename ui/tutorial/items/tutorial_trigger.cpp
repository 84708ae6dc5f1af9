/*
 * Remembers which tutorial steps the player has reached by driving through a volume. The steps lie
 * in one list in the world's state, so IsTriggered can answer without knowing the trigger that
 * added them.
 */
#include "ui/tutorial/items/tutorial_trigger.h"

#include <algorithm>

#include "foundation/containers/lists.h"
#include "platform/core/world_state.h"
#include "race/session/events/car_lookup.h"
#include "race/session/participants/participant.h"

namespace zr {

template struct Registered<DynamicTutorialTrigger>;

namespace {

struct ReachedTutorialSteps {
  std::vector<DynamicTutorialStepReference> listTriggered;
};

std::vector<DynamicTutorialStepReference>& ListTriggered() {
  return WorldState<ReachedTutorialSteps>().listTriggered;
}

}  // namespace

bool DynamicTutorialTrigger::IsTriggered(DynamicTutorialBlockType block, std::string_view step) {
  return std::ranges::any_of(ListTriggered(), [&](const DynamicTutorialStepReference& reached) {
    return reached.block == block && reached.step == step;
  });
}

void DynamicTutorialTrigger::OnTriggerEnter(Collider& other) {
  // A trigger works once: afterwards the driver stays null and the lookup is spared. Bots and
  // things that aren't cars don't use it up.
  const Ref<Participant> driver = _isTriggered ? nullptr : ParticipantOf(Collidable::GetCarCollidable(other));
  if (!driver || driver->isBot) return;
  _isTriggered = true;
  // A step that is already listed isn't added again.
  for (const DynamicTutorialStepReference& step : _showSettings)
    if (!Contains(ListTriggered(), step)) ListTriggered().push_back(step);
}

void DynamicTutorialTrigger::OnDestroyed() {
  // Erasing a step that isn't listed does nothing, so there is no need to ask whether the trigger
  // was ever reached.
  for (const DynamicTutorialStepReference& step : _showSettings) std::erase(ListTriggered(), step);
}

void DynamicTutorialTrigger::Describe(FieldTable& table) {
  table.Field("showSettings", &DynamicTutorialTrigger::_showSettings);
}

}  // namespace zr
