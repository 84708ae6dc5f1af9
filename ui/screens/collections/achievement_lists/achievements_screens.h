#pragma once

#include <vector>

#include "ui/framework/screens/base_screen.h"
#include "ui/screens/collections/achievement_lists/achievement_list_item.h"

namespace zr {

class ScrollView;

// A plain list of the chains' active achievements, which follows their controller.
class AchievementsScreen : public SimpleScreen<AchievementsScreen> {
 public:
  void Repaint();

  void OnShow() override { Repaint(); }
  void OnEnabled() override;
  void OnDisabled() override;

  static void Describe(FieldTable& table);

 private:
  Ref<SceneObject> _achievementList;  // holds at least one record, which is copied for the others
};

// The same achievements after a race, with the coins and the way back to the menus.
class RaceAchievementsScreen : public SimpleScreen<RaceAchievementsScreen> {
 public:
  void RepaintAchievements();
  void RepaintCoins();
  void Continue() { StartRoutine(GotoGarage()); }
  static Routine GotoGarage();

  void OnShow() override;
  void OnEnabled() override;
  void OnDisabled() override;

  static void Describe(FieldTable& table);

 private:
  // --- settings ---
  Ref<Button> _btnContinue;
  Ref<AchievementListItem> _achievementListItem;
  Ref<ScrollView> _achievementsScroll;
  Ref<Label> _coinsLabel;

  // --- state ---
  std::vector<Ref<AchievementListItem>> _achievementItemsPool;
  bool _sort = false;  // The order is taken at each showing and kept until the next.
  ChainAchievements _list;
};

}  // namespace zr
