#pragma once

#include <functional>
#include <string>

#include "platform/maths/curve.h"
#include "ui/screens/collections/profile/leaderboard_views.h"

namespace zr {

class CollectionsProfileShieldView;
class ToggleBaseGroup;
class UIRadialDiagram;

// The collector level, the five bonus categories as shields and as a diagram, and the leaderboards.
class CollectionsProfileTabView : public CollectionsTabView {
 public:
  struct Actions {
    std::function<void()> onAddFriends;
    std::function<void(int index)> onSwitchLeaderboard;
    OnLeaderboardAction onSelectItem;
    std::function<void()> onLevelUp, onNextLevel;
  };

  void Init(const Actions& actions);  // only the first call counts
  Routine Repaint(const ProfileTabViewModel& model);
  float GetDiagramValue(int value, int maximum) const {
    return _diagramScaleCurve.Evaluate(ShareOf(value, maximum));
  }

  static void Describe(FieldTable& table);

 private:
  void RepaintLevel(const ProfileTabViewModel& model);
  void RepaintBonuses(const ProfileTabViewModel& model);

  Ref<ToggleBaseGroup> _leaderboradTabs;
  Ref<CollectionsProfileLeaderboardView> _friendsLeaderboard, _worldLeaderboard;
  Ref<CollectionsProfileShieldView> _economyShield, _accelerationShield, _nitroShield, _driftShield,
      _speedShield;
  Ref<SceneObject> _addFriendsHolder, _defaultProgressHolder, _levelupProgressHolder;
  Ref<Button> _addFriendsButton, _levelUpButton, _nextLevelButton;
  Ref<Image> _progressBarImage;
  Ref<Label> _progressLabel, _playerLevelLabel;
  std::string _progressText = "{0}/{1}", _highestLevelText = "Highest level";  // text keys
  Ref<UIRadialDiagram> _diagram;
  Curve _diagramScaleCurve = Curve::Linear(0, 0, 1, 1);  // from a category's share to its corner's distance

  bool _initialized = false;
};

}  // namespace zr
