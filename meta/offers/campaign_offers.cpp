/*
 * Selects at most one offer for the chapter screen. Process drops the earlier choice and tries
 * three types in order of priority; the first that passes IsActual wins. Done blocks further
 * choices until Init starts afresh.
 */
#include "meta/offers/campaign_offers.h"

#include "foundation/text/text.h"
#include "meta/offers/offers_helper.h"
#include "platform/core/log.h"

namespace zr {

namespace CampaignOffers {

void ShowProcessor::Init(std::optional<std::string> justFinishedRaceId) {
  *this = {};
  // Must follow the reset, which would otherwise wipe the race id.
  _justFinishedRaceId = std::move(justFinishedRaceId);
}

void ShowProcessor::Done() {
  *this = {};
  // The reset has also cleared the choice, so IsOfferExists is false from here on.
  _isDone = true;
}

void ShowProcessor::Process(const RewardSequenceStatus* status) {
  using enum schema::TOfferType;
  if (_isDone) return;
  _showOffer.reset();
  const Ref<OffersHelper> helper = OffersHelper::Instance();
  // This is logged but does not stop the choice, which goes on with the offers at hand.
  if (helper && helper->RequestState() != OffersHelper::UpdateRequestState::ResponseProcessed)
    LogError("CampaignOffers.ShowProcessor: offers request is NOT processed: current state = {0}",
             helper->RequestState());
  for (schema::TOfferType type : {campaign_new_car, beginner_pack1, upgrade_pack})
    if (!_showOffer && IsActual(type, status)) _showOffer = type;
}

bool ShowProcessor::IsActual(schema::TOfferType type, const RewardSequenceStatus* status) const {
  const OfferPtr offer = OffersHelper::GetOfferByType(type);
  if (!offer) return false;
  if (!offer->PrefabData()) {
    LogError("CampaignOffers.BaseOffer.IsActual(): {0} offer prefab not found!", type);
    return false;
  }
  switch (type) {
    case schema::TOfferType::campaign_new_car:
      if (!status) LogError("CampaignOffers.CampaignNewCarOffer.IsActual(): rewardSequenceStatus is NULL!");
      return status && status->isChapterCompleteRewardClaimed && offer->IsAvailable();
    case schema::TOfferType::beginner_pack1:
      // The trigger race decides here, compared without regard to case; IsAvailable is not asked.
      return _justFinishedRaceId && ToLower(*_justFinishedRaceId) == ToLower(offer->Trigger());
    default: return _justFinishedRaceId && offer->IsAvailable();
  }
}

}  // namespace CampaignOffers

}  // namespace zr
