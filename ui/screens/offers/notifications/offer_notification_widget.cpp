/*
 * Keeps a button in step with the current priority offer of its types, and starts the attempt to
 * open that offer by itself. Repaint is the centre: it runs on enabling and on offer updates,
 * picks the offer, checks that it fits the screen, fills the content, and starts or stops the
 * attempt. A click opens the offer that the last Repaint stored. When an attempt ends, the offer
 * wall gets its chance.
 */
#include "ui/screens/offers/notifications/offer_notification_widget.h"

#include "foundation/containers/lists.h"
#include "foundation/time/coroutine_starter.h"
#include "meta/offers/offers_helper.h"
#include "platform/controls/button.h"
#include "server/cars/car_info.h"
#include "services/offer_wall/offer_wall_service.h"
#include "ui/framework/loading/icon_manager.h"
#include "ui/screens/garage/menu/garage_screen.h"
#include "ui/screens/garage/skins/skin_select_screen.h"
#include "ui/screens/garage/upgrade/upgrade_screen.h"
#include "ui/screens/offers/scene/offer_scene_screen.h"
#include "ui/screens/settings/settings_popup.h"
#include "ui/widgets/display/optional_parts.h"
#include "ui/widgets/display/ui_timer.h"

namespace zr {

template struct Registered<OfferNotificationWidget>;

bool OfferNotificationWidget::ContainsOfferType(schema::TOfferType type) const {
  return Contains(_offerTypes, type);
}

void OfferNotificationWidget::OnCreated() { _button->onClick.Add(this, &OfferNotificationWidget::OnClick); }

void OfferNotificationWidget::OnEnabled() {
  // Updates are not heard while the widget is disabled, so it paints itself afresh here before it
  // listens again.
  Repaint();
  OffersHelper::onUpdateOffers.Add(this, &OfferNotificationWidget::OnUpdateOffers);
}

void OfferNotificationWidget::OnDisabled() {
  OffersHelper::onUpdateOffers.Remove(this, &OfferNotificationWidget::OnUpdateOffers);
}

void OfferNotificationWidget::OnUpdateOffers() {
  if (IsActiveAndEnabled()) Repaint();
}

void OfferNotificationWidget::Repaint() {
  _offer = OffersHelper::GetCurrentPriorityOffer(_offerTypes);
  const bool isVisible = IsVisible(_offer.get());
  // The content needs an icon as well as a fitting offer. Without an icon it stays hidden, but the
  // automatic opening below still goes ahead, because that depends on isVisible alone.
  const Icon icon = isVisible ? IconManager::GetOfferIcon(_offer->IconId()) : nullptr;
  if (icon) UpdateUI(*_offer, icon);
  SetActiveSafe(_content, icon != nullptr);

  // A repaint during an attempt starts it anew with the offer just picked. If the offer no longer
  // fits or was opened today, the running attempt is stopped.
  if (isVisible && !OfferSceneScreen::WasOpenedToday(*_offer))
    StartTryAutoOpenCoroutine(_offer, [this](bool isOpened) { OnAutoOpenEnded(isOpened); });
  else
    StopTryAutoOpenCoroutine();
}

bool OfferNotificationWidget::IsVisible(const Offer* offer) {
  if (!offer) return false;
  const ScreenController& stack = ScreenController::Instance();
  // Any offer passes when the garage is the previous screen, or when none of the three listed
  // screens is on top. Only the remaining case goes on to the test by car.
  if (stack.IsPreviousByOrder<GarageScreen>() ||
      !stack.IsAnyTop({&TypeOf<UpgradeScreen>(), &TypeOf<SkinSelectScreen>(), &TypeOf<SettingsPopup>()}))
    return true;

  // The current car may be a skin, while reward cars are compared by base car, so the id is
  // converted first.
  const schema::CarBaseId car = CarInfo::GetBaseIdBySkin(UpgradeScreen::CurrentCarId());
  if (offer->IsSuperOffer()) return OffersHelper::Instance()->GetSuperOffers().IsSuperOfferContainCar(car);
  return FindEntry(offer->RewardCars(), &RewardCar::baseId, car) != nullptr;
}

void OfferNotificationWidget::UpdateUI(const Offer& offer, Icon icon) {
  SetTextSafe(_nameLabel, Localize(offer.Name()));
  SetActiveSafe(_timer, offer.HasActivePeriod());
  if (_timer && offer.HasActivePeriod()) _timer->Init(offer.GetLeftTimeSpan(), {}, OnEndTimer);
  ShowIcon(_iconImage, icon);
  ShowIcon(_iconImage2, icon);
}

// The second request is for a server whose clock is a little behind.
void OfferNotificationWidget::OnEndTimer() {
  constexpr float secondsUntilSecondRequest = 2;
  OffersHelper::TryUpdateOffers();
  // The lambda captures nothing, so the second request does not depend on the widget still
  // existing when the delay is over.
  CoroutineStarter::InvokeAfterDelay(secondsUntilSecondRequest, [] {
    OffersHelper::TryUpdateOffers();
    OfferSceneScreen::ClearPendingFlag();
  });
}

void OfferNotificationWidget::OnClick() { OfferSceneScreen::Open(_offer); }

void OfferNotificationWidget::StartTryAutoOpenCoroutine(OfferPtr offer, std::function<void(bool)> onEnd) {
  // The routine member holds one attempt, so the old one is stopped before the new one takes its
  // place.
  StopTryAutoOpenCoroutine();
  _tryAutoOpenCoroutine =
      StartRoutine(OfferSceneScreen::TryAutoOpenCoroutine(std::move(offer), std::move(onEnd)));
}

void OfferNotificationWidget::OnAutoOpenEnded(bool isOpened) {
  // Offers are requested again only after a real opening. The wall is tried in both cases, unless
  // the widget was switched off in the meantime.
  if (isOpened) OffersHelper::TryUpdateOffers();
  if (const Ref<OfferWallService> wall = OfferWallService::Instance(); wall && IsActiveAndEnabled())
    StartRoutine(wall->WaitAndTryOpenOffer());
}

void OfferNotificationWidget::Describe(FieldTable& table) {
  using Self = OfferNotificationWidget;
  table.Field("offerTypes", &Self::_offerTypes)
      .Field("content", &Self::_content)
      .Field("button", &Self::_button);
  table.Field("nameLabel", &Self::_nameLabel, "none").Field("timer", &Self::_timer, "none");
  table.Field("iconImage", &Self::_iconImage, "none").Field("iconImage2", &Self::_iconImage2, "none");
}

}  // namespace zr
