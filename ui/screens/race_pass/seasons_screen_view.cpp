/*
 * Paints the header and the tabs of the season screen and hands the page itself to the view of the
 * selected tab. A click on a toggle only reports its tab through the callback given to InitTabs;
 * the look changes when Repaint is run with an updated model.
 */
#include "ui/screens/race_pass/seasons_screen_view.h"

#include <algorithm>

#include "foundation/localization/localization.h"
#include "ui/screens/race_pass/race_pass_widget.h"
#include "ui/screens/race_pass/season_tasks/seasons_screen_tasks_view.h"
#include "ui/screens/race_pass/seasons_screen_battle_pass_view.h"

namespace zr {

template struct Registered<SeasonsScreenView>;

void SeasonsScreenView::InitTabs(std::function<void(Tab)> onSwitchTab) {
  _onSwitchTab = std::move(onSwitchTab);
  for (const TabData& tab : _tabs) {
    tab.toggle->ToggleData = tab.tabType;
    // Clearing first keeps a repeated InitTabs from reporting each click twice.
    tab.toggle->OnToggle.RemoveAll();
    tab.toggle->OnToggle.Add(this,
                             [this](bool, const std::any& data) { _onSwitchTab(std::any_cast<Tab>(data)); });
  }
}

// The model is held by reference across the awaits, so the caller has to keep it alive until the
// routine ends. The page is painted a frame after the header.
Routine SeasonsScreenView::Repaint(const SeasonsScreenModel& model) {
  _title->text = Localize(model.battlePass.title);
  _racePassLevelView->Set(model.battlePass.level, model.battlePass.expUntilNextLevel);
  RepaintTabs(model);
  co_await NextFrame();
  if (model.selectedTab == Tab::BattlePass)
    co_await _battlePassView->Repaint(model.battlePass);
  else
    _tasksView->Repaint(model.tasks);
}

void SeasonsScreenView::RepaintTabs(const SeasonsScreenModel& model) {
  // The result of the search isn't checked, so _tabs needs an entry for each tab that can be
  // selected.
  const Ref<SceneObject> page = std::ranges::find(_tabs, model.selectedTab, &TabData::tabType)->holder;
  for (const TabData& tab : _tabs) {
    if (tab.tabType == Tab::TrialTasks) SetActiveSafe(tab.toggle, !model.tasks.trialTabs.empty());
    tab.toggle->SetIsOn(tab.tabType == model.selectedTab);
    // Compares holders and not tab types: with the daily tab selected, the trial entry would
    // otherwise switch off the page they share.
    tab.holder->SetActive(tab.holder == page);
    tab.toggle->ShowNotification(tab.tabType == Tab::BattlePass   ? model.battlePass.hasNotification
                                 : tab.tabType == Tab::DailyTasks ? model.tasks.hasDailyNotification
                                                                  : model.tasks.HasTrialNotification());
  }
}

void SeasonsScreenView::TabData::Describe(FieldTable& table) {
  table.Field("tabType", &TabData::tabType)
      .Field("toggle", &TabData::toggle)
      .Field("holder", &TabData::holder);
}

void SeasonsScreenView::Describe(FieldTable& table) {
  using T = SeasonsScreenView;
  table.Field("title", &T::_title).Field("racePassLevelView", &T::_racePassLevelView);
  table.Field("battlePassView", &T::_battlePassView)
      .Field("tasksView", &T::_tasksView)
      .Field("tabs", &T::_tabs);
}

}  // namespace zr
