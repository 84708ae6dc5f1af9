/*
 * Gives the screen and its tabs one component to talk to instead of seven tab views. Init connects
 * the tab row, the per-tab methods pass callbacks on to their tab view, and Repaint then shows a
 * model. Nothing here checks that order, so the callbacks have to be set before the first repaint.
 */
#pragma once

#include <functional>
#include <memory>

#include "ui/screens/collections/achievements/achievement_tab_views.h"
#include "ui/screens/collections/achievements/explorer_views.h"
#include "ui/screens/collections/cars/zr_tab_view.h"
#include "ui/screens/collections/profile/profile_tab_view.h"
#include "ui/screens/collections/skins/skins_tab_view.h"
#include "ui/screens/collections/upgrade_sets/upgrade_tab_view.h"

namespace zr {

class ToggleBaseGroup;
class UIGeneralToggle;

// The row of tabs with their badges, and the view of the tab that is selected.
class CollectionsMainScreenView : public Component {
 public:
  // Turns true at the end of Init and does not go back. The per-tab Init methods leave it alone.
  bool Initialized() const { return _initialized; }
  void Init(std::function<void(int tab)> onTabSelected, std::function<void()> onRepaintStart,
            std::function<void()> onRepaintComplete);

  void InitExplorerTab(OnCollectAchievement onCollect, OnSelectCity onSelectCity) {
    _explorerTabView->Init(onCollect, onSelectCity);
  }
  void InitProfileTab(const CollectionsProfileTabView::Actions& actions) { _profileTabView->Init(actions); }
  void InitCommonAchievementsTab(OnCollectAchievement onCollect, OnSelectAchievementGroup onSelectGroup) {
    _commonTabView->Init(onCollect, onSelectGroup);
  }
  void InitZRCollectionTab(std::function<void(int)> onTierSelect, OnCarClicked onCarSelect) {
    _zrTabView->Init(onTierSelect, onCarSelect);
  }
  void InitCoilerAchievementsTab(OnCollectAchievement onCollect, OnSelectAchievementGroup onSelectGroup) {
    _coilerTabView->Init(onCollect, onSelectGroup);
  }
  void InitSkinsTab(const CollectionsSkinsTabView::Actions& actions) { _skinsTabView->Init(actions); }
  void InitUpgradeSetTab(const CollectionsUpgradeTabView::Actions& actions) {
    _upgradeTabView->Init(actions);
  }
  // Repaint does not call these two resets; whoever wants a fresh tab has to ask for it.
  void ResetZRCollectionTab() { _zrTabView->ResetView(); }
  void ResetSkinsTab() { _skinsTabView->ResetView(); }

  Routine Repaint(std::shared_ptr<const CollectionsMainScreenViewModel> model);

  static void Describe(FieldTable& table);

 private:
  Routine RepaintSelectedTab(const CollectionsMainScreenViewModel& model);

  // Repaint casts the tab to an index and a tap reports an index, so a toggle out of place would
  // open the wrong tab.
  Ref<ToggleBaseGroup> _tabs;  // in the order of CollectorScreenTabs
  Ref<CollectionsProfileTabView> _profileTabView;
  Ref<CollectionsZRTabView> _zrTabView;
  Ref<CollectionsSkinsTabView> _skinsTabView;
  Ref<CollectionsUpgradeTabView> _upgradeTabView;
  Ref<CollectionsCoilerTabView> _coilerTabView;
  Ref<CollectionsExplorerTabView> _explorerTabView;
  Ref<CollectionsCommonTabView> _commonTabView;
  // Set on each repaint, whichever tab is open.
  Ref<UIGeneralToggle> _profileNotification, _carsNotification, _skinsNotification, _upgradesNotification,
      _coilerNotification, _explorerNotification, _commonNotification;
  Ref<SceneObject> _cardsButton, _cardsNotification, _milestonesNotification;

  bool _initialized = false;
  // Repaint calls both without testing them; an empty std::function would throw.
  std::function<void()> _onRepaintStart, _onRepaintComplete;
};

}  // namespace zr
