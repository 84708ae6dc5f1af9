/*
 * Registers one component as the implementation of the OfferScreens interface and passes its calls
 * straight on to static functions, keeping no state itself.
 */
#include "meta/upward/offer_screens.h"
#include "ui/screens/offers/notifications/offers_popup.h"
#include "ui/screens/offers/scene/offer_scene_screen.h"
#include "ui/screens/offers/weekly/weekly_pack_state.h"

namespace zr {

// Answers what the offers engine asks of the offers' screens.
class OfferScreensLink : public Component, public OfferScreens {
 public:
  // Calls made through the interface can reach this object only after it has been offered here.
  void OnCreated() override { Upward<OfferScreens>::Offer(this); }

 private:
  void OpenOffersPopup(const std::shared_ptr<Offer>& offer) override { OffersPopup::Open(offer); }
  bool IsAutoOpenedPerAppStart(const Offer& offer) const override {
    return OfferSceneScreen::IsAutoOpenedPerAppStart(&offer);
  }
  void PrepareWeeklyPack() override { OfferWeeklyPackState::Prepare(); }
};

template struct Registered<OfferScreensLink>;

}  // namespace zr
