/*
 * Draws a car's skins as a heading with its stars, a row of pooled buttons and one gain button
 * that selects or buys. Init has to come before Repaint, since it stores the two gain callbacks
 * and prepares the pool. Each Repaint then pushes the model into the heading, picks the gain
 * action from the selected skin and repaints one button for each entry. A tap goes the other way,
 * from the toggle through onClick with the button's skin id, and the model stays untouched here.
 */
#include "ui/screens/garage/skins/skin_select_view.h"

#include "foundation/containers/lists.h"
#include "platform/canvas/layout.h"
#include "platform/controls/toggle.h"
#include "server/cars/car_info.h"
#include "ui/framework/loading/icon_manager.h"
#include "ui/framework/rewards/ui_helper.h"
#include "ui/screens/garage/car_cards/car_card_parts.h"
#include "ui/screens/garage/car_list/car_list_service.h"
#include "ui/widgets/car_upgrade/car_stars_view.h"
#include "ui/widgets/display/optional_parts.h"
#include "ui/widgets/kit/car_badges.h"

namespace zr {

// Explicit instantiations, which emit Registered's members for these types although nothing else
// here refers to them.
template struct Registered<SkinSelectLocalization>;
template struct Registered<SkinSelectItemView>;
template struct Registered<SkinSelectView>;

void SkinSelectLocalization::Describe(FieldTable& table) {
  table.Field("btnGainSelectText", &SkinSelectLocalization::btnGainSelectText);
  table.Field("btnGainBuyText", &SkinSelectLocalization::btnGainBuyText);
}

// A tap on the chosen skin must not switch it off.
void SkinSelectItemView::OnCreated() {
  _toggle->onValueChanged.Add(this, [this](bool on) {
    // The toggle has already flipped when this runs, so a tap on a chosen skin arrives as off, is
    // put back to on, and isn't reported.
    _toggle->SetIsOn(true);
    if (on && onClick) onClick(_skinCarBaseId);
  });
}

void SkinSelectItemView::Repaint(const SkinSelectItemViewModel& model) {
  // Has to be stored before RepaintState, which reads it to tell base skins apart; the tap handler
  // reports it too.
  _skinCarBaseId = model.skinCarBaseId;
  _carIcon->Repaint(_skinCarBaseId);
  RepaintPromo(model.uniqueSkinEvent);
  RepaintState(model);
}

void SkinSelectItemView::RepaintPromo(schema::UniqueEvent event) {
  _promoView->SetActive(event != schema::UniqueEvent::None);
  // The icon loads asynchronously, so the old one is taken away first. Otherwise a reused button
  // could show its former badge until the new one arrives.
  ShowIcon(_promoImage, nullptr);
  if (event == schema::UniqueEvent::None) return;
  if (const std::string badge = CarListService::GetUniqueEventLabelIconId(event); !badge.empty())
    IconManager::GetLabelIconAsync(badge, IconInto(_promoImage));
}

// Sorts the skin into worn, owned, for sale or locked. A skin that is neither worn nor owned is
// for sale if its price isn't zero, and locked otherwise, so the two exclude each other. An offer
// is judged apart from that and may come on top of either.
void SkinSelectItemView::RepaintState(const SkinSelectItemViewModel& model) {
  const bool isMissing = !model.isActiveSkin && !model.hasSkin;
  const bool isLocked = isMissing && !model.isNonZeroPrice, isForSale = isMissing && model.isNonZeroPrice;
  const bool isInOffer = !model.isActiveSkin && model.CanBuyInOffer();
  SetActiveSafe(_lockedIcon, isLocked);
  _lockedIcon->color = _lockedIconNormalColor;
  // Base skins get no origin label, even when they are locked.
  _originLabel->SetActive(isLocked && !CarInfo::IsBaseSkin(_skinCarBaseId));
  // A skin for sale shows just the amounts above zero: with 0 parts and a price of 300, the price
  // label appears alone.
  SetActiveSafe(_partsLabel, isForSale && model.upgradeParts > 0);
  _partsLabel->SetText(model.upgradeParts);
  SetActiveSafe(_priceLabel, isForSale && model.priceVaziruru > 0);
  _priceLabel->SetText(model.priceVaziruru);
  SetActiveSafe(_offerView, isInOffer);
  if (isInOffer) _offerView->Repaint(model.canBuyInOfferId);
  _toggle->SetIsOn(model.isSelectedSkin);
  _activeDoneMark->SetActive(model.isActiveSkin);
  // The first match wins: a selected skin in an offer gets the selected colour, and a locked one
  // in an offer gets the offer colour.
  _background->color = model.isSelectedSkin ? _backgroundSelectedColor
                       : isInOffer          ? _backgroundOfferColor
                       : isLocked           ? _backgroundLockedColor
                                            : _backgroundNormalColor;
  // Here the worn skin comes before the selected one, so a skin that is both has the active frame
  // on the selected background.
  _frame->color = model.isActiveSkin     ? _frameActiveColor
                  : model.isSelectedSkin ? _frameSelectedColor
                  : isLocked             ? _frameLockedColor
                                         : _frameNormalColor;
}

void SkinSelectItemView::ShowBuyVFX() { _vfxAnimator->SetTrigger("PanelUpgradeFX_fx"); }

void SkinSelectItemView::Describe(FieldTable& table) {
  using T = SkinSelectItemView;
  // The keys are the member names without the underscore. The garage test clicks
  // SkinSelectItemView.toggle, spelt as it is here, so a renamed key needs a look at the tests as
  // well.
  table.Field("toggle", &T::_toggle).Field("background", &T::_background).Field("frame", &T::_frame);
  table.Field("backgroundNormalColor", &T::_backgroundNormalColor);
  table.Field("backgroundSelectedColor", &T::_backgroundSelectedColor);
  table.Field("backgroundLockedColor", &T::_backgroundLockedColor);
  table.Field("backgroundOfferColor", &T::_backgroundOfferColor);
  table.Field("frameNormalColor", &T::_frameNormalColor).Field("frameActiveColor", &T::_frameActiveColor);
  table.Field("frameSelectedColor", &T::_frameSelectedColor).Field("frameLockedColor", &T::_frameLockedColor);
  table.Field("lockedIcon", &T::_lockedIcon).Field("lockedIconNormalColor", &T::_lockedIconNormalColor);
  table.Field("carIcon", &T::_carIcon)
      .Field("partsLabel", &T::_partsLabel)
      .Field("priceLabel", &T::_priceLabel);
  table.Field("activeDoneMark", &T::_activeDoneMark).Field("offerView", &T::_offerView);
  table.Field("originLabel", &T::_originLabel);
  table.Field("promoView", &T::_promoView)
      .Field("promoImage", &T::_promoImage)
      .Field("vfxAnimator", &T::_vfxAnimator);
}

void SkinSelectView::Init(std::function<void()> onClickSelect, std::function<void()> onClickBuy) {
  _onClickSelect = std::move(onClickSelect);
  _onClickBuy = std::move(onClickBuy);
  // The prefab is just the pattern for the pool's copies, so it is hidden itself.
  SetActiveSafe(_skinButtonPrefab, false);
  _skinButtonPool.Init(_skinButtonPrefab, _skinButtonCacheRectTransform);
}

// Decides by the selected skin alone. Ownership is tested before the price, so an owned skin that
// also has a price gives Select, not Buy. Without the base skin the result is None, because
// canBuyForVaziruru requires the base skin too.
SkinSelectView::SkinGainType SkinSelectView::GetGainType(const SkinSelectViewModel& model) {
  const SkinSelectItemViewModel skin = At(model.skinButtonViewModels, model.selectedSkinIdx);
  if (skin.isActiveSkin) return SkinGainType::None;  // nothing is left to gain
  if (model.hasBaseSkin && skin.hasSkin) return SkinGainType::Select;
  return skin.canBuyForVaziruru ? SkinGainType::Buy : SkinGainType::None;
}

void SkinSelectView::Repaint(const SkinSelectViewModel& model, const SkinSelectLocalization& localization,
                             const std::function<void(schema::CarBaseId)>& onClickSkin,
                             bool isSkinSuccessBought) {
  _uiCarStarsView->Repaint(model.carName, model.carClass, model.stars, false, model.canUpgradeStar, false);
  const SkinGainType gain = GetGainType(model);
  SetActiveSafe(_btnGain, gain != SkinGainType::None);
  // For None the label and action fall back to those of Select, which doesn't matter while the
  // button is hidden.
  _btnGainLabel->text =
      Localize(gain == SkinGainType::Buy ? localization.btnGainBuyText : localization.btnGainSelectText);
  UIHelper::SetAction(_btnGain, this, gain == SkinGainType::Buy ? _onClickBuy : _onClickSelect);

  SceneObject& list = _skinListRectTransform->Object();
  const auto buttons =
      _skinButtonPool.ReleaseAllExtraAndGetRangeIncludingActive(int(model.skinButtonViewModels.size()), list);
  for (size_t i = 0; i < buttons.size(); i++) {
    const SkinSelectItemViewModel& skin = model.skinButtonViewModels[i];
    // Set anew on each repaint, because OnDisabled empties it when a button is switched off.
    buttons[i]->onClick = onClickSkin;
    buttons[i]->Repaint(skin);
    // Moving each button to the end in turn leaves them in the model's order, whatever order the
    // pool returned them in.
    buttons[i]->Object().SetSiblingIndex(list.ChildCount());
    // The effect plays on the selected button alone, and just in a repaint that reports a
    // purchase.
    if (isSkinSuccessBought && skin.isSelectedSkin) buttons[i]->ShowBuyVFX();
  }
  // Comes last, when the number and order of the children are settled.
  LayoutGroup::Rebuild(*_skinListRectTransform);
}

void SkinSelectView::Describe(FieldTable& table) {
  using T = SkinSelectView;
  table.Field("uiCarStarsView", &T::_uiCarStarsView).Field("btnGain", &T::_btnGain);
  table.Field("btnGainLabel", &T::_btnGainLabel).Field("skinButtonPrefab", &T::_skinButtonPrefab);
  table.Field("skinButtonCacheRectTransform", &T::_skinButtonCacheRectTransform);
  table.Field("skinListRectTransform", &T::_skinListRectTransform);
}

}  // namespace zr
