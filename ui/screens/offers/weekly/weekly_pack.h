#pragma once

#include <string>
#include <vector>

#include "ui/screens/offers/packs/offer_pack.h"

namespace zr {

class CarRankView;
class OfferWeeklyPackState;
class UICarClassIcon;
class UICarSlot;
class UIStarsView;

// The weekly offer. With a car among its rewards it has the car layout; otherwise it has the supply layout with as many
// places as there are rewards.
class OfferWeeklyPack : public OfferPack {
 public:
  static constexpr int repaintLockFrames = 1;

  void Init(OfferPtr offer) override;
  void Repaint() override;  // at most once in a frame
  void SetWeeklyPackDescription(const std::string& text);

  static void Describe(FieldTable& table);

 private:
  void SetPurchaseViewInteractable(bool value) override;
  void RepaintCarState();
  void RepaintSupplyState();
  void DisableResourceStates();
  void ActivateState(OfferWeeklyPackState& state);

  // --- settings ---
  std::vector<Ref<OfferWeeklyPackState>> _resourceStates;
  Ref<OfferWeeklyPackState> _carState;
  Ref<SceneObject> _carStateHolder, _resourcesStateHolder;
  Ref<OfferPurchaseView> _carStatePurchaseView, _resourcesPurchaseView;
  Ref<UICarSlot> _carStateCarView;
  Ref<UIStarsView> _carStateStars;
  Ref<CarRankView> _carRank;
  Ref<UICarClassIcon> _classIcon;
  Ref<SceneObject> _newCarIcon;
  std::string _carStateDescription, _supplyStateDescription;
  Ref<Label> _viewDropDscription;

  // --- state ---
  bool _isCarState = false, _isRepaint = false;
};

}  // namespace zr
