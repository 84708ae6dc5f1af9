#pragma once

#include <functional>
#include <string>
#include <vector>

#include "ui/framework/lists/ui_pool.h"
#include "ui/screens/challenges/weekly/weekly_challenge_view_model.h"

// The rows and panels on the tabs of the weekly challenge. Their layouts are in content/ui/challenges/.
namespace zr {

class CarCardOfferView;
class ClipPlayer;
class Toggle;
class UICarIcon;
class UICarTierLabel;

// Gives each label the icon and the count of one reward, and hides those that get none. It logs what it can't read.
void RepaintRewardLabels(const std::vector<Ref<FormatLabel>>& labels,
                         const std::vector<std::string>& rewards);

class WeeklyChallengeInstantRewardView : public Component {
 public:
  void Repaint(const WeeklyChallengeViewModel::InstantRewardViewModel& model);

  static void Describe(FieldTable& table);

 private:
  Ref<FormatLabel> _pointsLabel;  // {0} is the points, {1} their colour, {2} that of the unit
  std::vector<Ref<FormatLabel>> _rewardLabels;
  Ref<SceneObject> _collectedLabel;
  std::string _collectedColor = "#A6F56A", _numColor = "#FFF200", _ptsColor = "#FFFFFF";
};

class WeeklyChallengeBestScoreCarView : public Component {
 public:
  void Repaint(const WeeklyChallengeViewModel::BestScoreViewModel::BestScoreCar& car);

  static void Describe(FieldTable& table);

 private:
  Ref<SceneObject> _emptyStateHolder;  // may be missing
  Ref<SceneObject> _carStateHolder;
  Ref<UICarIcon> _carIcon;
  Ref<FormatLabel> _pointsLabel;
};

// One day's points. It opens to show the cars that have earned them.
class WeeklyChallengeBestScoreView : public Component {
 public:
  void Repaint(const WeeklyChallengeViewModel::BestScoreViewModel& model);

  static void Describe(FieldTable& table);

 private:
  Ref<UICarTierLabel> _carTierLabel;
  Ref<Label> _titleLabel;
  Ref<FormatLabel> _pointsLabel;
  std::vector<Ref<WeeklyChallengeBestScoreCarView>> _cars;
  Ref<Toggle> _accordionElement;
  Ref<ClipPlayer> _unlockVfx;
};

// What the player's place on the leader board would earn.
class WeeklyChallengeRankRewardsView : public Component {
 public:
  void Init(std::function<void()> onClick);
  void Repaint(const WeeklyChallengeViewModel::RankRewardViewModel& model);

  static void Describe(FieldTable& table);

 private:
  Ref<SceneObject> _rewardStateHolder, _infoStateHolder;
  Ref<Button> _button;
  Ref<Label> _titleLabel, _rewardsLabel;
};

class WeeklyChallengeRentalCarView : public Component {
 public:
  using OnOffer = std::function<void(const std::string& offerId)>;

  void Repaint(const WeeklyChallengeViewModel::CarViewModel& car, const OnOffer& onOffer);

  static void Describe(FieldTable& table);

 private:
  Ref<UICarIcon> _carIcon;
  Ref<CarCardOfferView> _offerView;
  Ref<Button> _button;
};

// The cars that earn a bonus today. One that an offer sells leads there.
class WeeklyChallengeRentalView : public Component {
 public:
  void Init(WeeklyChallengeRentalCarView::OnOffer onOffer);
  void Repaint(const WeeklyChallengeViewModel::CarsPanelViewModel& model);

  static void Describe(FieldTable& table);

 private:
  Ref<WeeklyChallengeRentalCarView> _carPrefab;
  UIPool<WeeklyChallengeRentalCarView> _carsPool;
  WeeklyChallengeRentalCarView::OnOffer _onOffer;
};

}  // namespace zr
