/*
 * Declares the popup that sets an upgraded car beside its earlier state, with its model, its view
 * and the helper that fills the model. The popup owns the model: OnEnabled and OnShow refresh it
 * from the offer, and RepaintAsync passes it to the view.
 */
#pragma once

#include <memory>

#include "ui/framework/screens/base_screen.h"
#include "ui/screens/offers/cars/car_offer_packs.h"

namespace zr {

// Both are null when the player has no such car.
struct RewardOfferCarUpgradeViewModel : ScreenViewModel {
  std::shared_ptr<OwnedCar> carBeforeUpgrade, carAfterUpgrade;
};

struct RewardOfferCarUpgradeViewModelHelper {
  // Writes both cars each time, null included, so none is left over from another offer.
  static void UpdateModel(RewardOfferCarUpgradeViewModel& model, const Offer& offer);
  static std::shared_ptr<OwnedCar> GetCarBeforeUpgrade(const OwnedCar& upgraded, const Offer& offer);
};

class RewardOfferCarUpgradeView : public Component {
 public:
  void Init() { _isInitialized = true; }
  void ResetView() { _isInitialized = false; }
  bool IsInitialized() const { return _isInitialized; }
  void Repaint(const RewardOfferCarUpgradeViewModel& model);

  static void Describe(FieldTable& table);

 private:
  BaseOfferCarPack::CarView _carViewBeforeUpgrade, _carViewAfterUpgrade;

  // Set by the popup's UpdateView and cleared by OnHide; Repaint doesn't look at it.
  bool _isInitialized = false;
};

// Shows a car as it was before an offer upgraded it, beside what it is now.
class RewardOfferCarUpgradePopup : public SimpleScreen<RewardOfferCarUpgradePopup> {
 public:
  static Ref<RewardOfferCarUpgradePopup> Open(std::shared_ptr<Offer> offer);

  void OnEnabled() override;
  void OnShow(bool) override { UpdateView(); }
  void OnHide() override { _view->ResetView(); }
  IScreenEntityViewModel* GetViewModel() override { return &_model; }
  Routine RepaintAsync() override { co_return _view->Repaint(_model); }
  static void Describe(FieldTable& table);

 private:
  void UpdateView();

  Ref<RewardOfferCarUpgradeView> _view;

  // Set by Open and kept after hiding, so showing the screen again works from the same offer.
  std::shared_ptr<Offer> _offer;
  RewardOfferCarUpgradeViewModel _model;
};

}  // namespace zr
