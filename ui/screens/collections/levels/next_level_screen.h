#pragma once

#include <functional>
#include <string>
#include <vector>

#include "ui/framework/lists/ui_pool.h"
#include "ui/framework/screens/base_screen.h"
#include "ui/screens/collections/common/bonus_views.h"

namespace zr {

class Button;
class Image;

// The player's collector points, counted from the threshold of the current level.
struct CollectorLevelPoints {
  int reached = 0;
  int needed = 0;  // for the next level; 0 at the last one

  static CollectorLevelPoints OfPlayer();
};

struct CollectionsProfileNextLevelViewModel {
  int level = 0;  // the current one
  float progress = 0;
  int points = 0, nextLevelPoints = 0;
  std::vector<BonusViewModel> bonuses;  // that the next level raises

  // The next bonus of a kind that the player has none of.
  BonusCategoryType unlockBonusCategory = BonusCategoryType::None;
  int unlockBonusCategoryLevel = 0;
  std::string unlockBonusCategoryDescription;
  bool hasNextBonus = false;
};

class CollectionsProfileNextLevelView : public Component {
 public:
  void Init(const std::function<void()>& onClose);
  Routine Repaint(CollectionsProfileNextLevelViewModel model);

  static void Describe(FieldTable& table);

 private:
  std::vector<Ref<Button>> _closeButtons;
  Ref<Label> _pointsLabel, _levelLabel, _categoryUnlockLabel, _categoryDescriptionLabel;
  Ref<Image> _progressBar;
  Ref<CollectionsBonusView> _bonusPrototype;
  Ref<CollectionsSmallShieldView> _categoryUnlockShield;
  Ref<SceneObject> _nextBonusInfoHolder, _noNextBonusLabel;
  std::string _categoryUnlockText = "New bonus at level {0}", _pointsText = "{0}/{1}";

  UIPool<CollectionsBonusView> _items;
};

// Shows how far the next collector level is, and what it will bring.
class CollectionsProfileNextLevelScreen : public SimpleScreen<CollectionsProfileNextLevelScreen> {
 public:
  static CollectionsProfileNextLevelViewModel GetDescription();
  static void OnClose() { Close(); }

  Routine RepaintAsync() override;

  static void Describe(FieldTable& table);

 private:
  Ref<CollectionsProfileNextLevelView> _view;
};

}  // namespace zr
