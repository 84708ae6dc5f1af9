#include "ui/screens/global_events/bingo/global_event_bingo_popup.h"

#include "meta/achievements/achievement_mechanic.h"
#include "meta/global_events/engine/global_event_manager.h"
#include "meta/global_events/engine/global_events.h"
#include "platform/controls/button.h"
#include "ui/framework/loading/icon_manager.h"
#include "ui/screens/events/list/events_screen.h"
#include "ui/screens/leagues/modes/league_mode_screen.h"
#include "ui/screens/shop/shop_screen_with_tabs.h"
#include "ui/upward/lootbox_screens.h"
#include "ui/widgets/display/optional_parts.h"

namespace zr {

template struct Registered<GlobalEventBingoPopup>;

void GlobalEventBingoPopup::Open(std::shared_ptr<AchievementMechanic> task) {
  ScreenController::Instance().GetScreen<GlobalEventBingoPopup>()->_task = std::move(task);
  Show();
}

void GlobalEventBingoPopup::OnCreated() {
  _buttonLeague->onClick.Add(this, &GlobalEventBingoPopup::OnLeagues);
  _buttonBoxes->onClick.Add(this, &GlobalEventBingoPopup::OnBoxes);
  _buttonChallenge->onClick.Add(this, &GlobalEventBingoPopup::OnChallenges);
  _buttonShop->onClick.Add(this, &GlobalEventBingoPopup::OnShop);
  for (const Ref<Button>& button : {_buttonClose, _areaClose}) button->onClick.Add(this, &Hide);
}

void GlobalEventBingoPopup::Repaint() {
  _title->text = Localize(_task->Name());
  _desc->text = Format(_task->Description(), _task->Count());
  SetActiveSafe(_eventPanel, false);
  ShowIcon(_icon, nullptr);
  if (_task->MechanicType() == schema::AchievementMechanicType::COLLECT_COIN)
    ShowEventIcon();
  else
    LoadTaskIcon();
  UpdateButtons();
}

void GlobalEventBingoPopup::LoadTaskIcon() {
  IconManager::GetDailyTasksIconAsync(_task->Icon(), IconInto(_icon));
}

void GlobalEventBingoPopup::ShowEventIcon() {
  IconManager::GetEventIconAsync(_task->Icon(), OnIcon(this, [this, task = _task](const Icon& icon) {
                                   if (!icon || task != _task) return;
                                   _eventIcon->sprite = icon;
                                   _eventPanel->SetActive(true);
                                 }));
}

void GlobalEventBingoPopup::UpdateButtons() {
  using enum schema::AchievementMechanicType;
  const schema::AchievementMechanicType type = _task->MechanicType();
  const bool isStunt = type == BARREL_ROLLS || type == KNOCKDOWNS || type == TIME_IN_AIR ||
                       (type >= MAKE_PERFECT_START && type <= TRIPLE_NITRO);
  const bool isBox = type == OPEN_BOX_COUNT;
  const bool isForLeague =
      type == RACE_IN_LEAGUE || type == LEAGUE_WIN_COUNT || type == WIN_FIST_POSITION || type == GEARS_COUNT;
  SetActiveParent(_buttonLeague->Object(), isStunt || isBox || isForLeague);
  SetActiveParent(_buttonBoxes->Object(), isBox);
  SetActiveParent(_buttonChallenge->Object(),
                  isStunt || type == COLLECT_COIN || type == TAKE_UP_CHALLENGE || type == WIN_FIST_POSITION);
  SetActiveParent(_buttonShop->Object(), isBox);
}

void GlobalEventBingoPopup::OnLeagues() {
  Hide();
  LeagueModeScreen::Open();
}

void GlobalEventBingoPopup::OnBoxes() {
  Hide();
  Upward<LootboxScreens>::Get().OpenScene(false);
}

void GlobalEventBingoPopup::OnChallenges() {
  const bool isOfEvent = _task->MechanicType() == schema::AchievementMechanicType::COLLECT_COIN;
  Hide();
  if (isOfEvent)
    GlobalEventManager::GlobalEvents().OpenActiveEventHUB();
  else
    EventsScreen::Show();
}

void GlobalEventBingoPopup::OnShop() {
  Hide();
  ShopScreenWithTabs::Open(ShopScreenWithTabs::CenteredOn::MaterialLootbox);
}

void GlobalEventBingoPopup::Describe(FieldTable& table) {
  using Popup = GlobalEventBingoPopup;
  BaseScreen::Describe(table);
  table.Field("title", &Popup::_title).Field("desc", &Popup::_desc).Field("icon", &Popup::_icon);
  table.Field("eventPanel", &Popup::_eventPanel).Field("eventIcon", &Popup::_eventIcon);
  table.Field("buttonLeague", &Popup::_buttonLeague).Field("buttonBoxes", &Popup::_buttonBoxes);
  table.Field("buttonChallenge", &Popup::_buttonChallenge).Field("buttonShop", &Popup::_buttonShop);
  table.Field("buttonClose", &Popup::_buttonClose).Field("areaClose", &Popup::_areaClose);
}

}  // namespace zr
