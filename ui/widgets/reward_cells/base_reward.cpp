/*
 * Routes generic calls on a reward cell to whichever optional interfaces the cell implements, and
 * drives the animator of the cells that have one. A trigger stays set in the animator until a
 * transition uses it, so RunAnimation clears its four before setting one, and OnDisabled clears
 * those and the replacement triggers before going back to rest. UIDoneMark stands apart and just
 * switches two groups of objects.
 */
#include "ui/widgets/reward_cells/base_reward.h"

#include "foundation/objects/animation_extensions.h"
#include "foundation/objects/object_extensions.h"
#include "platform/core/log.h"

namespace zr {

template struct Registered<UIDoneMark>;

void BaseUIReward::SetReward(const std::string& item) {
  // The interface isn't a base of BaseUIReward, so this casts sideways to another base of the
  // actual cell. That needs dynamic_cast, and gives null when the cell lacks the interface.
  if (auto* cell = dynamic_cast<IReward*>(this)) cell->Set(item);
}

void BaseUIReward::SetReward(const RewardItemData& reward) {
  if (auto* cell = dynamic_cast<IUIPlainReward*>(this)) cell->Set(reward);
}

void BaseUIReward::SetDone(bool done) {
  if (auto* cell = dynamic_cast<IDoable*>(this)) cell->MarkDone(done);
}

void BaseUIReward::SetClaimState(UIRewardClaimState state) {
  if (auto* cell = dynamic_cast<IClaimableReward*>(this)) cell->MarkClaimState(state);
}

void BaseUIReward::SetLock(bool locked) {
  if (auto* cell = dynamic_cast<ILockable*>(this)) cell->MarkLocked(locked);
}

void BaseUIReward::SetPremium(bool premium) {
  if (auto* cell = dynamic_cast<IPremium*>(this)) cell->MarkPremium(premium);
}

void UIRewardAnimation::RunAnimation(AnimationReward animation) {
  if (!_animator) return;
  // The enum value is the index, so this order must match AnimationReward: Hide is 2 and picks
  // _hideAnim. A new value needs an entry at its own place.
  const std::string_view triggers[] = {_showAnim, _selectedAnim, _hideAnim, _offAnim};
  for (const std::string_view trigger : triggers) _animator->ResetTrigger(trigger);
  _animator->SetTrigger(triggers[int(animation)]);
}

void UIRewardAnimation::PlayAnimation(std::string_view state) {
  if (_animator) _animator->Play(state);
}

float UIRewardAnimation::GetReplacementStartAnimationTime() const {
  // The length is looked up by clip name, while the animation is started by another name, "Change"
  // by default. If one setting is changed, the other has to be kept in step.
  return GetDurationClip(_animator, _replacementStartAnimationClipName);
}

void UIRewardAnimation::SetAnimatorTrigger(std::string_view trigger) {
  // Unlike RunAnimation, which quietly does nothing, a replacement without an animator is logged.
  if (!_animator) return LogError("Animator not found!");
  _animator->SetTrigger(trigger);
}

// An animator keeps its state while it is hidden, so a pooled cell would come back as it left: perhaps faded out.
void UIRewardAnimation::OnDisabled() {
  if (_keepStateOnDisable || !_animator) return;
  for (const std::string& trigger :
       {_showAnim, _selectedAnim, _hideAnim, _offAnim, _replacementStartAnimationStateName,
        _replacementFinishAnimationStateName})
    _animator->ResetTrigger(trigger);
  // This comes after the triggers are cleared, since one left over could pull the cell out of rest
  // when it is shown again. The name is fixed here, so the animator needs a state called "Idle".
  _animator->Play("Idle");
}

void UIRewardAnimation::Describe(FieldTable& table) {
  table.Field("animator", &UIRewardAnimation::_animator, "none");
  table.Field("showAnim", &UIRewardAnimation::_showAnim);
  table.Field("selectedAnim", &UIRewardAnimation::_selectedAnim);
  table.Field("hideAnim", &UIRewardAnimation::_hideAnim);
  table.Field("offAnim", &UIRewardAnimation::_offAnim);
  table.Field("replacementAnimationDelay", &UIRewardAnimation::_replacementAnimationDelay);
  table.Field("replacementStartAnimationStateName", &UIRewardAnimation::_replacementStartAnimationStateName);
  table.Field("replacementFinishAnimationStateName",
              &UIRewardAnimation::_replacementFinishAnimationStateName);
  table.Field("replacementStartAnimationClipName", &UIRewardAnimation::_replacementStartAnimationClipName);
}

void UIDoneMark::Set(bool on) {
  SetActiveSafe(_active, on);
  SetActiveSafe(_inactive, !on);
}

void UIDoneMark::Describe(FieldTable& table) {
  table.Field("active", &UIDoneMark::_active);
  table.Field("inactive", &UIDoneMark::_inactive, "none");
}

}  // namespace zr
