#pragma once

#include <functional>
#include <string>
#include <vector>

#include "ui/framework/widgets/base_widget.h"

// The bar of a new player's points, with a reward at each threshold and a car at the last.
namespace zr {

class Button;
class CarRankView;
class Image;
class Label;
class UICarClassIcon;
class UICarSlot;
class UIResourcesHolder;
class UIRewardAnimation;
class UIRewardCurrency;
class UIStarsView;

struct NewUserTasksProgressBarViewModel : WidgetViewModel {
  struct RewardViewModel {
    int points = 0;
    std::string reward;
    float progressNormalized = 0;  // from the threshold before: below 0 ahead of that, above 1 past this one
    bool hasReward = false;        // the threshold is reached
    bool isTaken = false;

    bool CanTake() const { return hasReward && !isTaken; }
  };

  std::vector<RewardViewModel> rewards;
};

struct NewUserTasksProgressBarViewModelHelper : WidgetViewModelHelper<NewUserTasksProgressBarViewModel> {
  void UpdateModel(NewUserTasksProgressBarViewModel& model) override;
};

// The stretch of the bar up to one threshold.
class NewUserTasksProgressBarPiece : public Component {
 public:
  void Init(float progressNormalized, int rewardPoints);
  void SetRewardObject(Ref<SceneObject> cell);  // takes it over, and destroys the one before
  void ClearReward() { SetRewardObject({}); }
  Ref<SceneObject> RewardPlaceholder() const { return _rewardPlaceholder; }

  static void Describe(FieldTable& table);

 private:
  Ref<SceneObject> _rewardPlaceholder;
  Ref<Image> _progressImage;
  Ref<Label> _rewardText;
  Ref<SceneObject> _reward;
};

class NewUserTasksProgressBarView : public WidgetViewOf<NewUserTasksProgressBarViewModel> {
 public:
  void Init(std::function<void(int points)> onClaimReward) { _onClaimReward = std::move(onClaimReward); }
  void Repaint(const NewUserTasksProgressBarViewModel& model) override;

  static void Describe(FieldTable& table);

 private:
  using Reward = NewUserTasksProgressBarViewModel::RewardViewModel;

  Ref<UIRewardAnimation> CreateCell(const Reward& reward, Ref<SceneObject> parent) const;  // may be null
  void RepaintReward(NewUserTasksProgressBarPiece& piece, const Reward& reward);
  void RepaintCar(const Reward& reward);
  void BindClaim(Ref<Button> button, const Reward& reward);

  Ref<UIRewardCurrency> _rewardCurrency;
  Ref<UIResourcesHolder> _rewardTools, _rewardTierBlueprints, _rewardClassMaterials;
  Ref<SceneObject> _carInfoContainer, _carCanClaimVFX, _carClaimTag, _carTakenMark;
  Ref<UICarSlot> _carView;
  Ref<UIStarsView> _carStarsView;
  Ref<UICarClassIcon> _carClassIcon;
  Ref<CarRankView> _carRankIcon;
  Ref<Button> _carClaimButton;
  std::vector<Ref<NewUserTasksProgressBarPiece>> _progressBarPieces;
  std::function<void(int)> _onClaimReward;
};

class NewUserTasksProgressBarWidget
    : public BaseAutoInitWidget<NewUserTasksProgressBarViewModel, NewUserTasksProgressBarViewModelHelper,
                                NewUserTasksProgressBarView> {
 public:
  void Setup() override;
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void OnClaimReward(int points);
  void RepaintIfShown();
};

}  // namespace zr
