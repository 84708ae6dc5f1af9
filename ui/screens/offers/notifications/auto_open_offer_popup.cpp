/*
 * Opens one current offer by itself on the screen that holds this component. OnCreated stores that
 * screen's name and thins out the list of types. From then on the observer of the screen stack
 * calls TryOpen, which goes on to the offer scene only if the screen, the tutorial, the pending
 * unlocks and the turn for automatic popups all allow it.
 */
#include "ui/screens/offers/notifications/auto_open_offer_popup.h"

#include "foundation/containers/lists.h"
#include "foundation/dev/automatic_popups.h"
#include "meta/offers/offers_helper.h"
#include "meta/tutorial/tutorial_manager.h"
#include "ui/screens/offers/scene/offer_scene_screen.h"
#include "ui/screens/unlock/unlock_content_manager.h"

namespace zr {

template struct Registered<AutoOpenOfferPopup>;

bool AutoOpenOfferPopup::ContainsOfferType(schema::TOfferType type) const {
  return Contains(_offerTypes, type);
}

void AutoOpenOfferPopup::OnCreated() {
  _screenName = ScreenExtentions::GetName(Object().GetInParents<BaseScreen>());
  IgnoreNotificationWidgetOffers();
}

void AutoOpenOfferPopup::IgnoreNotificationWidgetOffers() {
  // Types of these groups are dropped even if the settings list them, so ContainsOfferType answers
  // false for them from here on.
  std::erase_if(_offerTypes, [](schema::TOfferType type) {
    return OffersHelper::IsStarterOffer(type) || OffersHelper::IsDailyOffer(type) ||
           OffersHelper::IsWeeklyOffer(type) || type == schema::TOfferType::glint_gold;
  });
}

void AutoOpenOfferPopup::TryOpen() {
  if (_screenName.empty() || ScreenExtentions::GetName(ScreenController::Instance().Top()) != _screenName ||
      TutorialManager::IsRunning() || !AutomaticPopups::AreOn())
    return;
  // TryTakeTurn stands last, so that a turn is asked for only when there is an offer and no unlock
  // is waiting.
  if (const OfferPtr offer = GetOpeningOffer(); offer &&
                                                !UnlockContentManager::Instance()->IsAnyUnlockAvailable() &&
                                                AutomaticPopups::TryTakeTurn(offer->Id())) {
    OffersHelper::OnOfferAutoOpening(offer);
    OfferSceneScreen::Open(offer);
  }
}

OfferPtr AutoOpenOfferPopup::GetOpeningOffer() const {
  // The first match in the order of CurrentOffers wins. An expired offer, or one that has already
  // opened by itself today, gives way to the next.
  for (const OfferPtr& offer : OffersHelper::CurrentOffers())
    if (ContainsOfferType(offer->Type()) && !offer->IsExpired() && !offer->IsAutoOpenedPerDay()) return offer;
  return nullptr;
}

void AutoOpenOfferPopup::Describe(FieldTable& table) {
  table.Field("offerTypes", &AutoOpenOfferPopup::_offerTypes);
}

}  // namespace zr
