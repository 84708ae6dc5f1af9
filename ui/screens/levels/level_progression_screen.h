#pragma once

#include <string>
#include <vector>

#include "ui/framework/screens/base_screen.h"
#include "ui/screens/levels/level_up_items.h"

namespace zr {

class ScrollView;

// One player level with its rewards and how far the player is from it.
class LevelProgressionItem : public Component {
 public:
  void Repaint(int levelIndex);  // shows the level after that number
  bool IsCurretnLevel() const { return _isCurrentLevel; }

  static void Describe(FieldTable& table);

 private:
  void RepaintStanding(int level);
  void RepaintRewards(const schema::PlayerLevel& record);

  // --- settings; the texts are keys ---
  Ref<Label> _levelTitle, _levelDescription, _getMoreXpLabel;
  Ref<SceneObject> _getMoreXpHolder;
  std::string _currentLevelText = "Your level", _reachedLevelText = "Reached";
  std::string _reachBeforeLevelText = "Reach level % first";  // "%" is the level before
  Color _currentLevelColor, _reachedLevelColor;
  int _maxLayoutItemsCount = 2;  // in the top layout
  Ref<SceneObject> _layoutTop, _layoutBottom;
  Ref<LevelUpTicketsItem> _ticketsItem;
  Ref<LevelUpTierItem> _tierItem;
  Ref<LevelUpCarItem> _carItem;
  Ref<LevelUpGoldItem> _goldItem;
  Ref<LevelUpVaziruruItem> _vaziruruItem;
  Ref<SceneObject> _eventsItem;
  std::vector<Ref<SceneObject>> _items;  // all of those, in the order in which they are shown

  bool _isCurrentLevel = false;
};

// Every player level from the second on, in a row that opens at the player's own.
class LevelProgressionScreen : public SimpleScreen<LevelProgressionScreen> {
 public:
  void Clear();
  void Repaint();
  void CenterOn(Ref<AnchoredRect> target);  // null scrolls nowhere

  void OnEnabled() override;
  static void Describe(FieldTable& table);

 private:
  Ref<LevelProgressionItem> _item;
  Ref<ScrollView> _scrollRect;
  Ref<AnchoredRect> _layout;

  std::vector<Ref<LevelProgressionItem>> _items;
};

}  // namespace zr
