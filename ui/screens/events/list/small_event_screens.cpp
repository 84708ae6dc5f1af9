/*
 * Shows the currency reward of an ended event, and registers the other small event types. Show
 * hands the type and the count to the screen instance, and OnShow paints them into the currency
 * widget. The collect button only hides the screen and claims nothing.
 */
#include "ui/screens/events/list/small_event_screens.h"

#include "platform/content/fields.h"
#include "platform/controls/button.h"
#include "ui/framework/rewards/ui_helper.h"
#include "ui/framework/screens/base_screen.h"
#include "ui/framework/screens/screen_controller.h"
#include "ui/screens/garage/scene/race_garage_manager.h"
#include "ui/widgets/reward_cells/reward_cells.h"

namespace zr {

void EventEndingRewardScreen::Show(std::string currencyType, int currencyCount) {
  EventEndingRewardScreen& screen = *ScreenController::Instance().GetScreen<EventEndingRewardScreen>();
  screen._currencyType = std::move(currencyType);
  screen._currencyCount = currencyCount;
  // OnShow reads the stored values, so they are set before either branch. A screen that is already
  // up is repainted in place with the new reward.
  if (IsActive())
    screen.OnShow();
  else
    Open();
}

void EventEndingRewardScreen::OnShow() { _currency->Set(_currencyType, _currencyCount, false); }

void EventEndingRewardScreen::OnEnabled() { UIHelper::SetAction(_collectBtn, this, &Hide); }

void EventEndingRewardScreen::OnDisabled() {
  if (_collectBtn) _collectBtn->onClick.RemoveAll();
}

void EventPackScreen::OnShow() {
  if (const Ref<RaceGarageManager> garage = RaceGarageManager::Instance()) garage->SetState(GarageState::UI);
}

void EventEndingRewardScreen::Describe(FieldTable& table) {
  BaseScreen::Describe(table);
  table.Field("collectBtn", &EventEndingRewardScreen::_collectBtn);
  table.Field("currency", &EventEndingRewardScreen::_currency);
}
// An explicit instantiation emits the members of Registered for these types even though nothing
// here refers to them.
template struct Registered<EventEndingRewardScreen>;
template struct Registered<EventPackScreen>;
template struct Registered<EventDetailsScreenV2>;
template struct Registered<EventDetail>;

}  // namespace zr
