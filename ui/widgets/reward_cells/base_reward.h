#pragma once

#include <functional>
#include <string>
#include <vector>

#include "platform/animation/animator.h"

namespace zr {

struct DropRewardItemData;
struct RewardItemData;

enum class UIRewardClaimState { None, Claimed, ClaimReady };

// What a reward cell may be able to do. Each cell implements the ones that it needs.
struct IReward {
  virtual ~IReward() = default;
  virtual void Set(const std::string& item) = 0;
};
struct IUIPlainReward {
  virtual ~IUIPlainReward() = default;
  virtual void Set(const RewardItemData& reward) = 0;
};
struct IAnimationCollectingReward {
  virtual ~IAnimationCollectingReward() = default;
  // Without an action the cell's button keeps the one that it had.
  virtual void Set(const std::string& item, bool collected, std::function<void()> onClick = {}) = 0;
};
struct IDoable {
  virtual ~IDoable() = default;
  virtual void MarkDone(bool done) = 0;
};
struct IClaimableReward {
  virtual ~IClaimableReward() = default;
  virtual void MarkClaimState(UIRewardClaimState state) = 0;
};
struct ILockable {
  virtual ~ILockable() = default;
  virtual void MarkLocked(bool locked) = 0;
};
struct ISelectable {
  virtual ~ISelectable() = default;
  virtual void MarkSelected(bool selected) = 0;
};
struct IPremium {
  virtual ~IPremium() = default;
  virtual void MarkPremium(bool premium) = 0;
};

// The base of every reward cell. Each call does nothing on a cell that lacks the capability, so a caller may use any
// cell with any of them.
class BaseUIReward : public Component {
 public:
  void SetReward(const std::string& item);
  void SetReward(const RewardItemData& reward);
  void SetDone(bool done);
  void SetClaimState(UIRewardClaimState state);
  void SetLock(bool locked);
  void SetPremium(bool premium);
  // The colour is "#RRGGBB", or empty.
  virtual void AnimateCounter(int /*from*/, int /*to*/, const std::string& /*hexColor*/ = {}) {}
};

// A cell with an animator, whose state of rest is "Idle".
class UIRewardAnimation : public BaseUIReward {
 public:
  enum class AnimationReward { Show, Selected, Hide, Off };

  Ref<Animator> GetAnimator() const { return _animator; }
  virtual void RunAnimation(AnimationReward animation);  // in place of any that hasn't begun yet
  void PlayAnimation(std::string_view state);
  // The cell returns to the state that it was hidden in, instead of starting anew.
  void SetKeepStateOnDisable(bool keep) { _keepStateOnDisable = keep; }

  // --- turning into what the server has converted the reward to; times in seconds ---
  float ReplacementAnimationDelay() const { return _replacementAnimationDelay; }
  float GetReplacementStartAnimationTime() const;
  void AnimateReplacementStart() { SetAnimatorTrigger(_replacementStartAnimationStateName); }
  void AnimateReplacementFinish() { SetAnimatorTrigger(_replacementFinishAnimationStateName); }

  void OnDisabled() override;
  static void Describe(FieldTable& table);

 private:
  void SetAnimatorTrigger(std::string_view trigger);

  // --- settings ---
  Ref<Animator> _animator;
  std::string _showAnim = "Blink", _selectedAnim = "Selected", _hideAnim = "Out", _offAnim = "Off";
  float _replacementAnimationDelay = 0.5f;
  std::string _replacementStartAnimationStateName = "Change", _replacementFinishAnimationStateName = "Finish";
  std::string _replacementStartAnimationClipName = "RewardCard_Template_Change";

  // --- state ---
  bool _keepStateOnDisable = false;
};

// A cell that can show an entry of a table of drops.
class BaseUIDropReward : public UIRewardAnimation {
 public:
  virtual void Set(const DropRewardItemData& drop) = 0;
};

// Shows some objects while a state is on, and others while it is off.
class UIDoneMark : public Component {
 public:
  void Set(bool on);
  static void Describe(FieldTable& table);

 private:
  std::vector<Ref<SceneObject>> _active, _inactive;
};

inline void SetMarkSafe(Ref<UIDoneMark> mark, bool on) {
  if (mark) mark->Set(on);
}

}  // namespace zr
