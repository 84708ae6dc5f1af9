/*
 * Switches two sets of objects and a greyscale effect according to whether a purchased offer of
 * the set type is found. It repaints on enabling and on offer updates, and listens only between
 * OnEnabled and OnDisabled.
 */
#include "ui/screens/offers/notifications/show_if_offer_active.h"

#include "foundation/objects/object_extensions.h"
#include "meta/offers/offers_helper.h"
#include "platform/controls/button.h"

namespace zr {

template struct Registered<ShowIfOfferActive>;

void ShowIfOfferActive::OnEnabled() {
  Repaint();
  OffersHelper::onUpdateOffers.Add(this, &ShowIfOfferActive::OnUpdateOffers);
  if (_btn) _btn->onClick.Add(this, &ShowIfOfferActive::OnClick);
}

void ShowIfOfferActive::OnDisabled() {
  OffersHelper::onUpdateOffers.Remove(this, &ShowIfOfferActive::OnUpdateOffers);
  if (_btn) _btn->onClick.RemoveAll();
}

void ShowIfOfferActive::OnUpdateOffers() {
  if (IsActiveAndEnabled()) Repaint();
}

void ShowIfOfferActive::Repaint() {
  const bool isActive = OffersHelper::GetPurchasedOfferByType(_offerType) != nullptr;
  RepaintObjects(isActive);
  RepaintGrayscale(isActive);
}

void ShowIfOfferActive::RepaintObjects(bool isActive) {
  // The two lists get opposite states, so an object should stand in one of them only. In both, the
  // second call would decide.
  SetActiveSafe(_showIfActiveObjects, isActive);
  SetActiveSafe(_showIfNotActiveObjects, !isActive);
}

void ShowIfOfferActive::RepaintGrayscale(bool isActive) {
  // std::exchange returns the old flag and sets it in one step, so the group is built on the first
  // repaint and later repaints merely switch it.
  if (!std::exchange(_isGrayscaleControllerInitialized, true)) InitGrayscaleController();
  // The group name has to be the one that InitGrayscaleController passes to AddGroup.
  _grayscaleController.SetGrayscale("", !isActive);
}

void ShowIfOfferActive::InitGrayscaleController() {
  _grayscaleController.Clear();
  _grayscaleController.AddGroup("", _grayscaleImages, _grayscaleLabels, _grayscaleShader, 1, true);
}

void ShowIfOfferActive::Describe(FieldTable& table) {
  using Self = ShowIfOfferActive;
  table.Field("offerType", &Self::_offerType).Field("btn", &Self::_btn, "none");
  table.Field("showIfActiveObjects", &Self::_showIfActiveObjects, "none");
  table.Field("showIfNotActiveObjects", &Self::_showIfNotActiveObjects, "none");
  table.Field("grayscaleShader", &Self::_grayscaleShader);
  table.Field("grayscaleImages", &Self::_grayscaleImages, "none")
      .Field("grayscaleLabels", &Self::_grayscaleLabels, "none");
}

}  // namespace zr
