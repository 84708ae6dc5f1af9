#pragma once

#include <functional>
#include <string>

#include "server/rules/currencies.h"
#include "ui/screens/collections/common/collections_tab_view.h"
#include "ui/screens/collections/common/collections_view_model.h"

namespace zr {

class Button;
class Image;
class UICarClassIcon;
class UICarIcon;
class UICarTierLabel;

using OnCollectAchievement =
    std::function<void(const std::string& achievementId, Ref<IActionWithCallback> cell)>;

// One achievement at its current stage: in progress, ready to collect, or done. Its effect lets the stage's rewards fly
// to their counters.
class CollectionsAchievementView : public Component, public IActionWithCallback {
 public:
  void Init(OnCollectAchievement onCollect) { _onCollectAchievement = std::move(onCollect); }
  void Repaint(const AchievementViewModel& model);
  void CollectAchievement();

  void PlayAction(std::function<void()> onComplete) override;
  void OnCompleteDropEffect();  // one kind of reward has arrived

  void OnEnabled() override;

  static void Describe(FieldTable& table);

 private:
  struct Drop {
    const char* sprite;
    std::string counterType;
    int amount;
  };
  std::vector<Drop> Drops() const;  // the kinds of reward that the stage has
  std::string RewardsLine() const;

  // --- settings ---
  Ref<Image> _icon, _progressDefault, _progressComlete;
  Ref<Label> _stageLabel, _progresslabel, _description, _rewardsForCollectState, _rewardsForRewardState;
  Ref<Button> _button;
  Ref<SceneObject> _collectStateHolder, _rewardStateHolder, _rewardedStateHolder;
  std::string _progressText = "{0}/{1}", _stageText = "Stage {0} of {1}";
  std::string _rewardText = R"(<sprite="Atlas_for_tags" name="{0}"> <font="Oswald Bold SDF">{1}</font>)";

  // --- state ---
  OnCollectAchievement _onCollectAchievement;
  std::function<void()> _onDropEffectCompleted;
  std::string _achievementId;
  int _collectorPointsDrop = 0;
  Currencies _currencies;
  int _dropTypesCount = 0;  // still in the air
};

// The car of a Coiler achievement, and the bonus for its tier and class.
class CollectionsCoilerDetailsAchievementView : public Component {
 public:
  void Repaint(const CoilerTabViewModel::DetailsAchievementViewModel& model);

  static void Describe(FieldTable& table);

 private:
  Ref<UICarIcon> _carIcon;
  Ref<UICarTierLabel> _carTier;
  Ref<UICarClassIcon> _carClassIcon;
  Ref<CollectionsBonusView> _bonusView;
};

class CollectionsCoilerAchievementView : public Component {
 public:
  void Init(OnCollectAchievement onCollect) { _achievementView->Init(std::move(onCollect)); }
  void Repaint(const CoilerTabViewModel::CoilerAchievementModel& model);

  static void Describe(FieldTable& table);

 private:
  Ref<CollectionsAchievementView> _achievementView;
  Ref<CollectionsCoilerDetailsAchievementView> _detailsView;
};

// A city's achievement, and the bonus for that city.
class CollectionsExplorerAchievementView : public Component {
 public:
  void Init(OnCollectAchievement onCollect) { _achievement->Init(std::move(onCollect)); }
  void Repaint(const ExplorerTabViewModel::CityAchievement& model);

  static void Describe(FieldTable& table);

 private:
  Ref<CollectionsAchievementView> _achievement;
  Ref<Label> _cityLabel;
  std::string _cityTemplateString = "Bonus in {0}:";
  Ref<CollectionsBonusView> _bonus;
};

}  // namespace zr
