/*
 * Supplies balance counters and shortcut buttons for the global event and the Halloween event,
 * plus a helper that launches a reward's flying icons. Each counter reads its amount from its
 * event's own code by `_type`, and uses the same `_type` to name the target that flying items head
 * for. Each shortcut hooks its click handler up on creation and checks the event's state at click
 * time before opening a tab.
 */
#include "ui/screens/global_events/widgets/event_balances.h"

#include "meta/global_events/engine/global_event_manager.h"
#include "meta/global_events/engine/global_events.h"
#include "meta/global_events/seasonal/halloween_event.h"
#include "meta/rewards/drop_items_info.h"
#include "platform/controls/button.h"
#include "platform/core/log.h"
#include "ui/screens/global_events/hub/global_event_screen.h"
#include "ui/screens/global_events/seasonal/halloween_screen.h"
#include "ui/widgets/resources/item_movement_launcher.h"

namespace zr {

template struct Registered<UIGECashValue>;
template struct Registered<UIHalloweenCashValue>;
template struct Registered<UIGECashPlus>;
template struct Registered<UIHalloweenCashPlus>;

// An item that yields no drop info launches nothing.
void FlyToBalance(SceneObject& start, const std::string& item) {
  if (const std::optional<DropItem> reward = DropItemsInfo::GetOneDropItemInfo(item))
    ItemMovementLauncher::Launch(start.GetInParents<BaseScreen>(true), start, reward->id, reward->count, {});
}

std::string UIGECashValue::GetMoverTargetType() const { return ItemMovementLauncher::GetCashString(_type); }
int UIGECashValue::GetCurrentProfileValue() const { return GlobalEventManager::GetCurrency(_type); }
// Formats the stored `_currentValue` rather than asking the manager again, so the text can differ
// from the latest balance. With the default format "{0}", a stored 250 gives "250".
std::string UIGECashValue::GetCurrentProfileValueText() const { return Format(_format, _currentValue); }

void UIGECashValue::Describe(FieldTable& table) {
  BaseUIProfileValue::Describe(table);
  table.Field("type", &UIGECashValue::_type).Field("format", &UIGECashValue::_format);
}

std::string UIHalloweenCashValue::GetMoverTargetType() const {
  return ItemMovementLauncher::GetCashString(_type);
}
int UIHalloweenCashValue::GetCurrentProfileValue() const { return HalloweenEvent::GetCash(_type); }
std::string UIHalloweenCashValue::GetCurrentProfileValueText() const {
  return Format(_format, _currentValue);
}

void UIHalloweenCashValue::Describe(FieldTable& table) {
  BaseUIProfileValue::Describe(table);
  table.Field("type", &UIHalloweenCashValue::_type).Field("format", &UIHalloweenCashValue::_format);
}

// In the last days only the bazaar is open.
void UIGECashPlus::OnClink() {
  const Ref<UniqueGlobalEvent> event = GlobalEventManager::GlobalEvents().FirstActiveEvent();
  // The null test must come first, as there may be no active event.
  if (event && !event->IsActiveOnlyShop()) GlobalEventScreen::ShowTab(_goto);
}

// `_button` is dereferenced here, so it must be set before creation.
void UIGECashPlus::OnCreated() { _button->onClick.Add(this, &UIGECashPlus::OnClink); }

void UIGECashPlus::Describe(FieldTable& table) {
  table.Field("goto", &UIGECashPlus::_goto).Field("button", &UIGECashPlus::_button);
}

void UIHalloweenCashPlus::OnClink() {
  if (!HalloweenEvent::IsActive()) return;
  switch (_goto) {
    case GoTo::Shop: return HalloweenScreen::ShowTab(EventTab::Shop);
    case GoTo::Roulette: return HalloweenScreen::ShowTab(EventTab::Roulette);
    case GoTo::Bingo: return HalloweenScreen::ShowTab(EventTab::Bingo);
  }
  // Each case returns, so only a number outside the enum gets here: 3 would log "Wrong _goto == 3"
  // and open no tab.
  LogError("Wrong _goto == {0}", int(_goto));
}

void UIHalloweenCashPlus::OnCreated() { _button->onClick.Add(this, &UIHalloweenCashPlus::OnClink); }

void UIHalloweenCashPlus::Describe(FieldTable& table) {
  table.Field("goto", &UIHalloweenCashPlus::_goto).Field("button", &UIHalloweenCashPlus::_button);
}

}  // namespace zr
