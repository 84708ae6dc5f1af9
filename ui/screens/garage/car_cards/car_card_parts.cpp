/*
 * Fills the small views of a car card. Two of them take ready numbers, and the other two look up
 * what they show: an offer's icon by the offer's id, and a car's rank and worn skin from the
 * managers. The parts label and the parts bar are given the same pair of numbers and agree on its
 * meaning: a count that reaches the target is done, and a negative target is no target.
 */
#include "ui/screens/garage/car_cards/car_card_parts.h"

#include "foundation/text/text.h"
#include "meta/bonuses/bonus_manager.h"
#include "meta/offers/offers_helper.h"
#include "server/cars/rating_manager.h"
#include "server/profile/owned_car.h"
#include "server/profile/profile.h"
#include "ui/framework/loading/icon_manager.h"
#include "ui/widgets/car_labels/car_rank_view.h"
#include "ui/widgets/display/optional_parts.h"
#include "ui/widgets/kit/car_badges.h"

namespace zr {

template struct Registered<CarCardOfferView>;
template struct Registered<CarCardPartsView>;
template struct Registered<CarCardProgressView>;
template struct Registered<CarCardRankUpView>;

void CarCardOfferView::Repaint(const std::string& offerId) {
  const OfferPtr offer = OffersHelper::FindOfferById(offerId);
  // The null test comes first, so a missing offer and an offer without an icon id both end in a
  // null icon.
  ShowIcon(_iconImage,
           offer && !offer->IconId().empty() ? IconManager::GetOfferIcon(offer->IconId()) : nullptr);
}

void CarCardOfferView::Describe(FieldTable& table) {
  table.Field("iconImage", &CarCardOfferView::_iconImage);
}

// A car with all its stars needs no parts, and shows only those that are held.
void CarCardPartsView::Set(int count, int maxCount, bool arrows) {
  // With the default texts 3 of 10 reads "3/10", while a target of -1 leaves just "3".
  const std::string& text = count < maxCount ? _inProgressAmountText : _doneAmountText;
  _amountLabel->text = maxCount < 0 ? GetDigits(count) : Format(Localize(text), count, maxCount);
  SetActiveSafe(_arrowsHolder, arrows);
}

void CarCardPartsView::Describe(FieldTable& table) {
  using T = CarCardPartsView;
  table.Field("arrowsHolder", &T::_arrowsHolder, "none").Field("amountLabel", &T::_amountLabel);
  table.Field("inProgressAmountText", &T::_inProgressAmountText).Field("doneAmountText", &T::_doneAmountText);
}

void CarCardProgressView::Set(int count, int maxCount) {
  _progressBar->color = count < maxCount ? _inProgressColor : _doneColor;
  // The casts prevent a whole-number division: 3 of 10 fills 0.3, and 12 of 10 is held at 1. A
  // target of 0 or -1 never reaches the division.
  _progressBar->fillAmount = maxCount > 0 ? Clamp01(float(count) / float(maxCount)) : 1;
}

void CarCardProgressView::Describe(FieldTable& table) {
  using T = CarCardProgressView;
  table.Field("progressBar", &T::_progressBar);
  table.Field("inProgressColor", &T::_inProgressColor).Field("doneColor", &T::_doneColor);
}

void CarCardRankUpView::Repaint(const OwnedCar& car, int rankDelta) {
  // The car must already have the upgrade, because the gain is taken off again below: a rank of
  // 540 with a delta of 40 is passed on as 500 and 40.
  const int rank =
      RatingManager::GetRating(car) + BonusManager::Instance().GetOverallBonusCarRankGain(car.BaseId());
  _carIcon->Repaint(Profile::Instance()->GetWornSkin(car.ModelId()));
  _rankView->SetWithDelta(rank - rankDelta, rankDelta);
}

void CarCardRankUpView::Describe(FieldTable& table) {
  table.Field("carIcon", &CarCardRankUpView::_carIcon).Field("rankView", &CarCardRankUpView::_rankView);
}

}  // namespace zr
