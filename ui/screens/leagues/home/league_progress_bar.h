#pragma once

#include <string>

#include "platform/animation/tween.h"
#include "platform/scene/object.h"

namespace zr {

class Button;
class Image;
class Label;
class UITooltip;

// The league's daily reward: a bar of wins, the reward to collect once it is full, and then the time until the next
// one. In a race's scene it shows what that race adds, and can't be tapped. Its layout is ui/leagues/daily_bar.
class LeagueProgressBar : public Component {
 public:
  void UpdateBar();  // repaints in the next frame
  void Repaint();
  void RepaintWaiting();
  void RepaintInProgress();
  void RepaintReward();
  void Collect();

  void OnEnabled() override;
  void OnDisabled() override;
  void OnFrame() override;
  static void Describe(FieldTable& table);

 private:
  void ShowOnly(Ref<SceneObject> container);
  void SetControls(bool tooltip, bool button);
  std::string RefreshText() const;

  // --- settings ---
  Ref<SceneObject> _progressContainer, _waitingContainer, _rewardContainer;
  Ref<Label> _winsCountLabel, _winsBarRefreshLabel, _rewardAmountLabel, _readyRewardAmountLabel,
      _collectLabel;
  Ref<Image> _bar, _rewardIcon, _readyRewardIcon;
  Ref<SceneObject> _doneIcon, _rewardAmountHolder, _effect;
  Ref<UITooltip> _tooltip;
  Ref<Button> _btn;
  float _afterRaceProgressDuration = 1.5f;  // seconds
  Ease _afterRaceProgressEase = Ease::InOutQuad;
  // Text keys.
  std::string _winsCountDefaultText = "{0}/{1} wins", _winsCountCompletedText = "{0}/{1} done!";
  std::string _barTapText = "Tap for details", _barRefreshText = "Next reward in {0}";

  // --- state ---
  float _barTimer = 0;  // seconds since the last look at the period
  Tween _fill;
};

}  // namespace zr
