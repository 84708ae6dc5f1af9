/*
 * Declares the card of one daily difficulty and the plain data it is painted from. The caller
 * fills a DifficultyViewModel and passes it to Repaint with three callbacks. The view stores no
 * copy of the model, so a change in it shows only after another Repaint.
 */
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "platform/scene/object.h"
#include "schema/enumerations/cars.h"

namespace zr {

class Button;
class CollectionsSmallShieldView;
class Image;
class Label;
class Toggle;

struct DifficultyViewModel {
  std::string raceId;
  // Decides the painted state and which of the two click callbacks the card gets.
  bool avaliable = false;
  bool animateUnlock = false;  // it has just become available
  std::string name, icon, goal, mayDrop;
  bool isSelected = false;
  // A count of 0 hides that grade's reward.
  int factoryBlueprintCount = 0, advancedBlueprintCount = 0, prototypeBlueprintCount = 0;
};

// One difficulty of the daily challenge: its goal and the blueprints that it gives. Its layout is
// ui/daily_cards/difficulty.
class DailyChallangeDifficultyView : public Component {
 public:
  using Action = std::function<void()>;

  struct RewardItem {
    Ref<SceneObject> root;
    Ref<Label> countLabel, tooltipDescLabel;
    static void Describe(FieldTable& table);
  };

  void Repaint(const DifficultyViewModel& model, Action onCollectionBonusesInfo, Action onLockedClick,
               Action onClick);
  void RepaintAvailableState(const DifficultyViewModel& model);
  // Paints at once, without the delay that the overload above may add.
  void RepaintAvailableState(bool available);
  static void Describe(FieldTable& table);

 private:
  using Blueprints = std::vector<schema::TierBlueprint>;  // those of one grade

  Routine SetRewardsTooltipAsync();
  static Routine SetRewardTooltipDesc(schema::TierBlueprintType grade, Blueprints group, Ref<Label> label);

  Ref<Label> _nameLabel, _goalLabel, _mayDropLabel, _goalNameLabel;
  Ref<Image> _nameBackImage, _goalBackImage, _icon;
  Ref<SceneObject> _lockIcon, _goalIcon, _outlineFrame;
  Ref<Button> _button;
  Ref<Toggle> _accordion;
  Ref<CollectionsSmallShieldView> _collectionBonusesInfoIcon;
  RewardItem _factoryBlueprintsReward, _advancedBlueprintsReward, _prototypeBlueprintsReward;
  Color _goalEnabledColor, _goalDisabledColor, _nameEnabledColor, _nameDisabledColor;
  Color _nameEnabledBackColor, _nameDisabledBackColor, _goalEnabledBackColor, _goalDisabledBackColor;
  Ref<SceneObject> _unlockFxAnimation;
  float _unlockFxAnimationDelaySeconds = 0.8f;

  // The delayed unlock; a new repaint stops it, lest it unlock a card that shows a locked
  // difficulty by then.
  Routine _unlocking;
};

}  // namespace zr
