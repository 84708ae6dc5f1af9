/*
 * Declares the model, helper, view and widget for the remaining reward of an offer. The helper
 * writes the model and the view reads it, while the widget ties both together and keeps the
 * routine that opens the offer.
 */
#pragma once

#include <functional>
#include <memory>

#include "schema/enumerations/common.h"
#include "schema/enumerations/offers.h"
#include "ui/framework/widgets/base_widget.h"

namespace zr {

class Offer;
class UICost;

struct CampaignGrowInvestViewModel : WidgetViewModel {
  // True only for an amount above 0; otherwise the view hides its content and doesn't read the
  // other two fields.
  bool isActive = false;
  schema::TCashType typeCash = schema::TCashType::Coin;
  int countCash = 0;
};

class CampaignGrowInvestViewModelHelper : public WidgetViewModelHelper<CampaignGrowInvestViewModel> {
 public:
  // Used both for the purchased offer that fills the model and for the offer that the widget
  // opens.
  static constexpr schema::TOfferType OfferType = schema::TOfferType::grow_invest_pack;

  void UpdateModel(CampaignGrowInvestViewModel& model) override;
};

class CampaignGrowInvestView : public WidgetViewOf<CampaignGrowInvestViewModel> {
 public:
  void Repaint(const CampaignGrowInvestViewModel& model) override;

  static void Describe(FieldTable& table);

 private:
  Ref<SceneObject> _content;
  Ref<UICost> _reward;
};

// Shows how much the player's campaign bonus pack has still to pay. While the pack is only on offer, it opens that
// offer once.
class CampaignGrowInvestWidget
    : public BaseAutoInitWidget<CampaignGrowInvestViewModel, CampaignGrowInvestViewModelHelper,
                                CampaignGrowInvestView> {
 public:
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void OnUpdateOffers();
  void TryAutoOpenGrowInvestOffer();
  void StartTryAutoOpenCoroutine(std::shared_ptr<Offer> offer, std::function<void(bool isOpened)> onEnd);
  void StopTryAutoOpenCoroutine();

  // The current attempt to open the offer; starting another one stops it first.
  Routine _tryAutoOpenCoroutine;
};

}  // namespace zr
