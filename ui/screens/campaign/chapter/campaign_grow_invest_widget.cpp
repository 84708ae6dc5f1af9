/*
 * Turns what is left of a purchased offer into a currency and an amount, and starts the automatic
 * opening of an offer of the same type. The helper fills the model, and the view draws it or hides
 * its content. While enabled, the widget listens for offer updates; each one asks for a repaint
 * and checks again whether to open the offer.
 */
#include "ui/screens/campaign/chapter/campaign_grow_invest_widget.h"

#include "foundation/objects/object_extensions.h"
#include "meta/offers/offers_helper.h"
#include "ui/screens/offers/packs/offer_pack.h"
#include "ui/screens/offers/scene/offer_scene_screen.h"
#include "ui/widgets/prices/cost_labels.h"

namespace zr {

template struct Registered<CampaignGrowInvestView>;
template struct Registered<CampaignGrowInvestWidget>;

void CampaignGrowInvestViewModelHelper::UpdateModel(CampaignGrowInvestViewModel& model) {
  // Clearing first means that the early return without a purchased offer leaves the model inactive
  // with a count of 0.
  model = {};
  const OfferPtr offer = OffersHelper::GetPurchasedOfferByType(OfferType);
  if (!offer) return;

  const Currencies remaining =
      Currencies::FromItemsList(OfferBonusCampaignPack::GetRemainBonusRewards(offer.get()), false);
  // When no single currency can be extracted, a default CashAmount stands in, and its amount
  // decides below whether the widget is active.
  const CashAmount cash = remaining.TryExtractSingleCurrency().value_or(CashAmount());
  model.typeCash = cash.type;
  model.countCash = cash.amount;
  model.isActive = cash.amount > 0;
}

void CampaignGrowInvestView::Repaint(const CampaignGrowInvestViewModel& model) {
  // An inactive model leaves the old figures in the reward, which is hidden with the content.
  if (model.isActive) _reward->Set(model.typeCash, model.countCash);
  SetActiveSafe(_content, model.isActive);
}

void CampaignGrowInvestView::Describe(FieldTable& table) {
  table.Field("content", &CampaignGrowInvestView::_content).Field("reward", &CampaignGrowInvestView::_reward);
}

void CampaignGrowInvestWidget::OnEnabled() {
  BaseAutoInitWidget::OnEnabled();
  TryAutoOpenGrowInvestOffer();
  OffersHelper::onUpdateOffers.Add(this, &CampaignGrowInvestWidget::OnUpdateOffers);
}

void CampaignGrowInvestWidget::OnDisabled() {
  OffersHelper::onUpdateOffers.Remove(this, &CampaignGrowInvestWidget::OnUpdateOffers);
}

void CampaignGrowInvestWidget::OnUpdateOffers() {
  StartRepaintAsync();
  TryAutoOpenGrowInvestOffer();
}

void CampaignGrowInvestWidget::TryAutoOpenGrowInvestOffer() {
  const OfferPtr offer = OffersHelper::GetOfferByType(CampaignGrowInvestViewModelHelper::OfferType);
  // An offer that is gone or was opened automatically before also ends an attempt still under way.
  if (!offer || offer->IsAutoOpenedEver()) return StopTryAutoOpenCoroutine();

  StartTryAutoOpenCoroutine(offer, [](bool isOpened) {
    if (isOpened) OffersHelper::TryUpdateOffers();
  });
}

void CampaignGrowInvestWidget::StartTryAutoOpenCoroutine(OfferPtr offer, std::function<void(bool)> onEnd) {
  // The field holds one routine, so the previous attempt is stopped before its handle is
  // overwritten.
  StopTryAutoOpenCoroutine();
  _tryAutoOpenCoroutine =
      StartRoutine(OfferSceneScreen::TryAutoOpenCoroutine(std::move(offer), std::move(onEnd)));
}

// The exchange empties the field before the old routine is stopped, so a later call finds an empty
// Routine rather than the stopped one.
void CampaignGrowInvestWidget::StopTryAutoOpenCoroutine() { std::exchange(_tryAutoOpenCoroutine, {}).Stop(); }

}  // namespace zr
