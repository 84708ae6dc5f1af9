#pragma once

#include <functional>
#include <vector>

#include "ui/screens/race_pass/seasons_screen_model.h"

namespace zr {

class Label;
class RacePassLevelView;
class SeasonsScreenBattlePassView;
class SeasonsScreenTasksView;
class UIGeneralToggle;

// The header and the tabs of the season's screen. The pages have views of their own.
class SeasonsScreenView : public Component {
 public:
  using Tab = SeasonsScreenModel::Tab;

  struct TabData {
    Tab tabType = Tab::BattlePass;
    Ref<UIGeneralToggle> toggle;
    Ref<SceneObject> holder;  // both task tabs have the same one

    static void Describe(FieldTable& table);
  };

  void InitTabs(std::function<void(Tab)> onSwitchTab);
  SeasonsScreenBattlePassView& BattlePassView() const { return *_battlePassView; }
  SeasonsScreenTasksView& TasksView() const { return *_tasksView; }
  Routine Repaint(const SeasonsScreenModel& model);

  static void Describe(FieldTable& table);

 private:
  void RepaintTabs(const SeasonsScreenModel& model);

  Ref<Label> _title;
  Ref<RacePassLevelView> _racePassLevelView;
  Ref<SeasonsScreenBattlePassView> _battlePassView;
  Ref<SeasonsScreenTasksView> _tasksView;
  std::vector<TabData> _tabs;
  std::function<void(Tab)> _onSwitchTab;
};

}  // namespace zr
