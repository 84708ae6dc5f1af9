/*
 * Paints the parts of the weekly challenge screen: the day's rewards, the best scores, the rank
 * rewards and the bonus cars. Each view takes its own piece of the view model and sets its widgets
 * from it, hiding those for which there is no data. Taps travel the other way, through callbacks
 * that are given to Init and bound to buttons. The views for rank rewards and bonus cars therefore
 * need Init as well as Repaint, and the latter's Init also prepares the pool of rows.
 */
#include "ui/screens/challenges/weekly/weekly_challenge_cells.h"

#include "foundation/localization/label_localizator.h"
#include "platform/controls/toggle.h"
#include "ui/framework/lists/pooled_rows.h"
#include "ui/framework/rewards/ui_helper.h"
#include "ui/screens/garage/car_cards/car_card_parts.h"
#include "ui/widgets/car_labels/car_slot.h"
#include "ui/widgets/kit/car_badges.h"

namespace zr {

template struct Registered<WeeklyChallengeInstantRewardView>;
template struct Registered<WeeklyChallengeBestScoreCarView>;
template struct Registered<WeeklyChallengeBestScoreView>;
template struct Registered<WeeklyChallengeRankRewardsView>;
template struct Registered<WeeklyChallengeRentalCarView>;
template struct Registered<WeeklyChallengeRentalView>;

// Goes by the labels, not the rewards: with three labels and two rewards the third label is
// hidden, and rewards beyond the last label aren't shown. A reward whose text can't be read hides
// its label, too. The index is checked before the list is read, so a short or empty list is fine.
void RepaintRewardLabels(const std::vector<Ref<FormatLabel>>& labels,
                         const std::vector<std::string>& rewards) {
  for (size_t i = 0; i < labels.size(); i++) {
    const auto text = i < rewards.size() ? ReadRewardText(rewards[i]) : std::nullopt;
    SetActiveSafe(labels[i], text.has_value());
    if (text) labels[i]->SetText(text->spriteTag, text->count);
  }
}

// --- the day's rewards ---

void WeeklyChallengeInstantRewardView::Repaint(
    const WeeklyChallengeViewModel::InstantRewardViewModel& model) {
  SetActiveSafe(_collectedLabel, model.isCollected);
  _pointsLabel->SetText(model.points, model.isCollected ? _collectedColor : _numColor,
                        model.isCollected ? _collectedColor : _ptsColor);
  // Once collected, the empty list hides all the reward labels.
  RepaintRewardLabels(_rewardLabels, model.isCollected ? ItemList() : model.rewards);
}

void WeeklyChallengeInstantRewardView::Describe(FieldTable& table) {
  using T = WeeklyChallengeInstantRewardView;
  table.Field("pointsLabel", &T::_pointsLabel).Field("rewardLabels", &T::_rewardLabels);
  table.Field("collectedLabel", &T::_collectedLabel).Field("collectedColor", &T::_collectedColor);
  table.Field("numColor", &T::_numColor).Field("ptsColor", &T::_ptsColor);
}

// --- the week's scores ---

void WeeklyChallengeBestScoreCarView::Repaint(
    const WeeklyChallengeViewModel::BestScoreViewModel::BestScoreCar& car) {
  // A slot without a car shows the empty state and leaves the icon as it was, but its points are
  // still set.
  const bool isEmpty = car.carBaseId == schema::CarBaseId::None;
  SetActiveSafe(_emptyStateHolder, isEmpty);
  _carStateHolder->SetActive(!isEmpty);
  if (!isEmpty) _carIcon->Repaint(car.carBaseId);
  _pointsLabel->SetText(car.points);
}

void WeeklyChallengeBestScoreCarView::Describe(FieldTable& table) {
  using T = WeeklyChallengeBestScoreCarView;
  table.Field("emptyStateHolder", &T::_emptyStateHolder, "none").Field("carStateHolder", &T::_carStateHolder);
  table.Field("carIcon", &T::_carIcon).Field("pointsLabel", &T::_pointsLabel);
}

void WeeklyChallengeBestScoreView::Repaint(const WeeklyChallengeViewModel::BestScoreViewModel& model) {
  SetActiveSafe(_carTierLabel, model.tier != schema::CarTier::None);
  if (model.tier != schema::CarTier::None) _carTierLabel->Set(model.tier);
  _titleLabel->text = model.title;
  _pointsLabel->SetText(model.points);
  // Runs over the views that exist, so spare ones are hidden and cars beyond the last view are
  // left out.
  for (size_t i = 0; i < _cars.size(); i++) {
    SetActiveSafe(_cars[i], i < model.cars.size());
    if (i < model.cars.size()) _cars[i]->Repaint(model.cars[i]);
  }
  // Nothing here resets the flag, so the effect plays again on each repaint for which the model
  // still has it set.
  if (model.playUnlockVfx) _unlockVfx->Play();
  // The accordion is switched a frame later, after this repaint's other changes. The flag is
  // copied into the lambda, so that it doesn't refer to the model by then.
  CoroutineStarter::InvokeAfterFrames(
      this, 1, [this, isOpen = model.isSelected] { _accordionElement->SetIsOn(isOpen); });
}

void WeeklyChallengeBestScoreView::Describe(FieldTable& table) {
  using T = WeeklyChallengeBestScoreView;
  table.Field("carTierLabel", &T::_carTierLabel).Field("titleLabel", &T::_titleLabel);
  table.Field("pointsLabel", &T::_pointsLabel).Field("cars", &T::_cars);
  table.Field("accordionElement", &T::_accordionElement).Field("unlockVfx", &T::_unlockVfx);
}

void WeeklyChallengeRankRewardsView::Init(std::function<void()> onClick) {
  UIHelper::SetAction(_button, this, std::move(onClick));
}

void WeeklyChallengeRankRewardsView::Repaint(const WeeklyChallengeViewModel::RankRewardViewModel& model) {
  // An empty text means that there is no reward to show. The two holders take opposite values, so
  // one of them is always active.
  _rewardStateHolder->SetActive(!model.rewards.empty());
  _infoStateHolder->SetActive(model.rewards.empty());
  _titleLabel->text = model.title;
  _rewardsLabel->text = model.rewards;
}

void WeeklyChallengeRankRewardsView::Describe(FieldTable& table) {
  using T = WeeklyChallengeRankRewardsView;
  table.Field("rewardStateHolder", &T::_rewardStateHolder).Field("infoStateHolder", &T::_infoStateHolder);
  table.Field("button", &T::_button)
      .Field("titleLabel", &T::_titleLabel)
      .Field("rewardsLabel", &T::_rewardsLabel);
}

// --- the bonus cars ---

void WeeklyChallengeRentalCarView::Repaint(const WeeklyChallengeViewModel::CarViewModel& car,
                                           const OnOffer& onOffer) {
  // An empty offer id marks a car that isn't on offer: it keeps its icon, but loses the offer view
  // and a working button.
  const bool isOnOffer = !car.offerId.empty();
  _carIcon->Repaint(car.carBaseId);
  _button->interactable = isOnOffer;
  SetActiveSafe(_offerView, isOnOffer);
  if (isOnOffer) _offerView->Repaint(car.offerId);
  // Bound on each repaint, because a pooled row may show another car than before. The binding
  // keeps its own copies of the callback and the id, so it doesn't depend on the model afterwards.
  UIHelper::SetAction(_button, this, std::bind_front(onOffer, car.offerId));
}

void WeeklyChallengeRentalCarView::Describe(FieldTable& table) {
  using T = WeeklyChallengeRentalCarView;
  table.Field("carIcon", &T::_carIcon).Field("offerView", &T::_offerView).Field("button", &T::_button);
}

void WeeklyChallengeRentalView::Init(WeeklyChallengeRentalCarView::OnOffer onOffer) {
  // Kept for Repaint, which hands it to each row along with its car.
  _onOffer = std::move(onOffer);
  InitPoolOnce(_carsPool, _carPrefab);
}

void WeeklyChallengeRentalView::Repaint(const WeeklyChallengeViewModel::CarsPanelViewModel& model) {
  // The rows need the callback besides their car, so the lambda makes the call to Repaint with
  // both.
  RepaintRows(_carsPool, _carPrefab->Object().Parent(), model.cars,
              [this](WeeklyChallengeRentalCarView& view, const auto& car) { view.Repaint(car, _onOffer); });
}

void WeeklyChallengeRentalView::Describe(FieldTable& table) {
  table.Field("carPrefab", &WeeklyChallengeRentalView::_carPrefab);
}

}  // namespace zr
