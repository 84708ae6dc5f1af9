/*
 * Keeps a list of the enabled counters and passes launches and arrivals on to them. OnEnabled
 * subscribes and joins the list, and OnDisabled undoes both, so the two must stay in step. Init
 * may come after enabling, because lookups and events pass over a target that has no link or type
 * yet.
 */
#include "ui/widgets/resources/reward_movement_target.h"

#include "foundation/text/text.h"
#include "platform/core/world_state.h"
#include "ui/widgets/resources/item_movement_launcher.h"

namespace zr {

template struct Registered<UIIconRewardMovementTarget>;

namespace {

struct ShownRewardTargets : std::vector<Ref<UIIconRewardMovementTarget>> {};

}  // namespace

void UIIconRewardMovementTarget::Init(Ref<IUIIconRewardMoverTargetLink> link, std::string_view targetType) {
  _targetLink = link;
  // Lookups and events compare exactly, so a target set up as "Gold" answers only to "gold".
  _targetType = ToLower(targetType);
}

Ref<UIIconRewardMovementTarget> UIIconRewardMovementTarget::GetTargetByType(std::string_view targetType) {
  for (const auto& target : WorldState<ShownRewardTargets>())
    if (target && target->IsValid() && target->_targetType == targetType) return target;
  return {};
}

void UIIconRewardMovementTarget::OnEnabled() {
  ItemMovementLauncher::onLaunch.Add(this, &UIIconRewardMovementTarget::OnLaunch);
  ItemMovementLauncher::onItemReachDestination.Add(this, &UIIconRewardMovementTarget::OnArrival);
  ItemMovementLauncher::onAllItemsReachDestination.Add(this, &UIIconRewardMovementTarget::OnArrival);
  WorldState<ShownRewardTargets>().push_back(this);
}

void UIIconRewardMovementTarget::OnDisabled() {
  ItemMovementLauncher::onLaunch.Remove(this, &UIIconRewardMovementTarget::OnLaunch);
  ItemMovementLauncher::onItemReachDestination.Remove(this, &UIIconRewardMovementTarget::OnArrival);
  ItemMovementLauncher::onAllItemsReachDestination.Remove(this, &UIIconRewardMovementTarget::OnArrival);
  std::erase_if(WorldState<ShownRewardTargets>(),
                [this](const auto& target) { return !target || target.Get() == this; });
}

// Launches come through here too, negated: launching 5 reports -5 to the counter, and arrivals add
// to it again.
void UIIconRewardMovementTarget::OnArrival(const std::string& type, int amount) {
  if (IsValid() && type == _targetType) _targetLink->UpdateCount(amount);
}

}  // namespace zr
