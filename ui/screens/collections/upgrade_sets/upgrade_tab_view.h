/*
 * Declares the views of the upgrade tab: one for the level, one for its reward, and the parent
 * that feeds both. State flows down through Repaint, while taps go up as callbacks. Collecting
 * goes both ways, as its callback carries another one that plays the drop effect in the view.
 */
#pragma once

#include <functional>
#include <string>

#include "ui/screens/collections/upgrade_sets/upgrade_set_views.h"

namespace zr {

using OnCollectSet = std::function<void(std::function<void()> playDropEffect)>;

// The selected set's level, and how far that is reached.
class CollectionsUpgradeTopView : public Component {
 public:
  void Init(std::function<void()> onInfo);
  void Repaint(const UpgradeTabViewModel::SetModel& set);

  static void Describe(FieldTable& table);

 private:
  Ref<Label> _title, _labelProgress;
  // With 12 of 30 points the second one gives "12/30 car levels", unless Localize replaces the
  // format.
  std::string _formatLabelTitle = "Set level {0}", _formatLabelProgress = "{0}/{1} car levels";
  Ref<Image> _progressBar;
  Ref<Button> _buttonInfo;
  Color _defaultColor, _fullColor;
};

// What that level brings, and the button that collects it.
class CollectionsUpgradeBottomView : public Component {
 public:
  void Repaint(const UpgradeTabViewModel::SetModel& set, OnCollectSet onCollect);
  // Launches the number that the last Repaint stored, so it needs a repaint before it.
  void OnDropCollectorPoints() {
    LaunchFrom(*_collectorPointsHolder, collectorPointType, _collectorPoints, {});
  }

  static void Describe(FieldTable& table);

 private:
  Ref<CollectionsBonusView> _bonusView;
  Ref<Label> _levelPoints;
  Ref<Button> _btnCollect;
  Ref<SceneObject> _collectorPointsHolder;
  Ref<SceneObject> _descriptionContainer, _pointsContainer, _rewardsCollectedContainer,
      _setIsCompletedContainer;

  int _collectorPoints = 0;
};

class CollectionsUpgradeTabView : public CollectionsTabView {
 public:
  struct Actions {
    std::function<void(int index)> onSelectSet;
    std::function<void(schema::CarModel)> onSelectCar;
    OnCollectSet onCollectSet;
    std::function<void()> onInfo;
  };

  void Init(const Actions& actions);
  Routine Repaint(const UpgradeTabViewModel& model);

  static void Describe(FieldTable& table);

 private:
  Ref<CollectionsUpgradeFlowView> _carSetFlowView;
  Ref<CollectionsUpgradeTopView> _carSetTopView;
  Ref<CollectionsUpgradeCarsView> _carSetView;
  Ref<CollectionsUpgradeBottomView> _carSetBottomView;

  // Copied by Init; each Repaint passes them on to the parts.
  Actions _actions;
};

}  // namespace zr
