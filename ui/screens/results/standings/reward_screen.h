#pragma once

#include <optional>
#include <string>

#include "server/rules/currencies.h"
#include "ui/framework/screens/base_screen.h"
#include "ui/hud/goals/result_title.h"
#include "ui/screens/results/common/race_result_screen.h"

namespace zr {

class Button;
class GrayscaleImageContainer;
class Label;
class UIRewardList;

// Makes the head of a result a piece that layouts can share: ui/results/result_title.
class ResultTitleView : public Component {
 public:
  void Repaint() const { _head.Repaint(); }
  static void Describe(FieldTable& table);

 private:
  ResultTitle _head;
};

// The rewards of a race for one player that has no standings to show. Collecting is the only way out.
class RewardScreen : public RaceResultScreen<RewardScreen> {
 public:
  void ShowRewards();
  void ShowEventRewards();
  void ShowFakeRewards();  // of modes that pay elsewhere
  void InitRewardForRaceGoal(int reward);
  static void SetupTextControl(Label& text, bool enabled, const std::string& message, const Color& color);
  static void SetRewardText(Label& text, int number);
  void OnCollect() { GotoGarage(); }

  void OnStarted() override;
  static void Describe(FieldTable& table);

 private:
  static constexpr const char *_notReachedMessage = "Not reached",
                              *_alreadyCollectedMessage = "Already collected",
                              *_firstClearRewardMessage = "First clear reward";

  void OnBackKey() override { OnCollect(); }
  void ShowNoFirstClearReward(const std::string& message, const Color& color);
  void GotoGarage();

  // --- settings ---
  Ref<ResultTitleView> _resultTitle;
  Ref<Button> _collectBtn;
  Ref<UIRewardList> _reward;
  Ref<SceneObject> _goalReachedField, _firstClearHasReward, _transparentForeground;
  Ref<Label> _goalNotReachedText, _completionRewardNumber, _firstClearNoRewardText, _firstClearCardText,
      _standingRewardNumber, _totalRewardNumber;
  Ref<GrayscaleImageContainer> _firstClearCardContainer;
  Color _activeColor, _passiveColor;
};

// A few rewards, to be collected or only looked at.
class RewardPopup : public SimpleScreen<RewardPopup> {
 public:
  void Setup(ItemList rewardList, bool previewMode);
  void ShowRewards();
  static void CloseScreen() { Hide(); }

  void OnEnabled() override;
  void OnDisabled() override;
  static void Describe(FieldTable& table);

 private:
  // --- settings ---
  Ref<Label> _desc;
  std::string _descPreviewText = "This is what you can win.", _descCollectText = "These are yours!";
  Ref<UIRewardList> _reward;
  Ref<Button> _collectBtn, _closeBtn;

  // --- state ---
  std::optional<ItemList> _rewardList;
};

}  // namespace zr
