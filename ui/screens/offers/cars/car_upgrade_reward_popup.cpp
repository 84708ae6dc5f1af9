/*
 * Builds and shows a car before and after an offer's upgrade. Open stores the offer on the screen,
 * the screen's hooks turn it into a model, and the repaint routine hands that model to the two car
 * views. Only the upgraded car is looked up; the earlier state is worked back from it.
 */
#include "ui/screens/offers/cars/car_upgrade_reward_popup.h"

#include "meta/offers/offer.h"
#include "server/profile/owned_car.h"
#include "server/profile/profile.h"

namespace zr {

template struct Registered<RewardOfferCarUpgradeView>;
template struct Registered<RewardOfferCarUpgradePopup>;

void RewardOfferCarUpgradeViewModelHelper::UpdateModel(RewardOfferCarUpgradeViewModel& model,
                                                       const Offer& offer) {
  model.carAfterUpgrade = Profile::GetCarById(ToText(*offer.Status().carBaseId));
  model.carBeforeUpgrade =
      model.carAfterUpgrade ? GetCarBeforeUpgrade(*model.carAfterUpgrade, offer) : nullptr;
}

std::shared_ptr<OwnedCar> RewardOfferCarUpgradeViewModelHelper::GetCarBeforeUpgrade(const OwnedCar& upgraded,
                                                                                    const Offer& offer) {
  // The reverse of OfferUpgradePack::GetCarUpgraded: level 7 with 3 stars, less 3 levels and 1
  // star, gives level 4 with 2 stars. The upgrade must already be in the profile, or the result is
  // too low.
  return OwnedCar::CreateClientCar(upgraded.BaseId(), upgraded.Level() - offer.Status().upgradeLevels,
                                   upgraded.Stars() - offer.Status().upgradeStars);
}

void RewardOfferCarUpgradeView::Repaint(const RewardOfferCarUpgradeViewModel& model) {
  _carViewBeforeUpgrade.Repaint(model.carBeforeUpgrade);
  _carViewAfterUpgrade.Repaint(model.carAfterUpgrade);
}

void RewardOfferCarUpgradeView::Describe(FieldTable& table) {
  table.Field("carViewBeforeUpgrade", &RewardOfferCarUpgradeView::_carViewBeforeUpgrade);
  table.Field("carViewAfterUpgrade", &RewardOfferCarUpgradeView::_carViewAfterUpgrade);
}

Ref<RewardOfferCarUpgradePopup> RewardOfferCarUpgradePopup::Open(std::shared_ptr<Offer> offer) {
  // Stored before opening, as UpdateView reads it when the screen is enabled or shown.
  ScreenController::Instance().GetScreen<RewardOfferCarUpgradePopup>()->_offer = std::move(offer);
  return OpenAsync();
}

void RewardOfferCarUpgradePopup::OnEnabled() {
  if (IsRepaint()) return;
  UpdateView();
  StartRepaintAsync();
}

void RewardOfferCarUpgradePopup::UpdateView() {
  _view->Init();
  // Without an offer the model keeps its last content.
  if (_offer) RewardOfferCarUpgradeViewModelHelper::UpdateModel(_model, *_offer);
}

void RewardOfferCarUpgradePopup::Describe(FieldTable& table) {
  BaseScreen::Describe(table);
  table.Field("view", &RewardOfferCarUpgradePopup::_view);
}

}  // namespace zr
