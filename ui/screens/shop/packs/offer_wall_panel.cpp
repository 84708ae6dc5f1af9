/*
 * Opens the offer wall behind a waiting popup and reports the outcome. A tap locks the button, and
 * the answer, whether success, refusal or exception, goes through one handler that unlocks it and
 * ends the wait.
 */
#include "ui/screens/shop/packs/offer_wall_panel.h"

#include "services/events/menus/menu_events.h"
#include "services/offer_wall/offer_wall_service.h"

namespace zr {

template struct Registered<UIOfferWallPanel>;

void UIOfferWallPanel::OnClick() {
  constexpr float waitPopupDelay = 2;  // seconds
  _button->interactable = false;
  WaitPopupScreen::TimeoutAware([this](auto guard) { OpenOfferWall(guard); }, waitPopupDelay);
}

void UIOfferWallPanel::OpenOfferWall(std::shared_ptr<WaitPopupScreen::Timeout> guard) {
  // The panel may be gone when the answer comes, so it is tested first. The guard is held by the
  // handler itself and is finished even then, or the waiting popup would be left without its
  // signal.
  const auto onAnswer = [self = Ref(this), guard](bool wasShown) {
    if (self) {
      self->OnOfferWallOpened(wasShown);
      self->_button->interactable = true;
    }
    guard->Done();
  };
  OfferWallService::Instance()->OpenOfferWall().Then(onAnswer).Catch(
      [onAnswer](const std::exception&) { onAnswer(false); });
}

void UIOfferWallPanel::OnOfferWallOpened(bool wasShown) {
  if (wasShown)
    AnalyticEventOfferWall::OfferWallOpen();
  else
    ShowErrorMessage();
}

void UIOfferWallPanel::Describe(FieldTable& table) {
  table.Field("button", &UIOfferWallPanel::_button).Field("errorMessage", &UIOfferWallPanel::_errorMessage);
}

}  // namespace zr
