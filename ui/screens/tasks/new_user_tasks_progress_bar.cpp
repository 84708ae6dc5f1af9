/*
 * Paints a new player's points as a row of pieces, one for each reward threshold, and lets the
 * player claim the rewards that are reached. The helper turns the manager's points and reward list
 * into a view model, and the view hands its entries to the pieces by position, with the last piece
 * standing for the car. A tap on a claim button runs through the callback that Setup gives to the
 * view, back to the widget and on to the manager. Task updates, profile updates and the claim's
 * own callback all end in a repaint, as long as the widget is active.
 */
#include "ui/screens/tasks/new_user_tasks_progress_bar.h"

#include <utility>

#include "foundation/time/late_callback.h"
#include "meta/new_user_tasks/new_user_tasks_manager.h"
#include "platform/core/log.h"
#include "server/profile/profile.h"
#include "ui/framework/rewards/ui_helper.h"
#include "ui/framework/screens/button_effects.h"
#include "ui/screens/garage/car_list/car_list_service.h"
#include "ui/widgets/car_labels/car_rank_view.h"
#include "ui/widgets/car_labels/car_slot.h"
#include "ui/widgets/car_labels/stars_view.h"
#include "ui/widgets/resources/resource_icons.h"
#include "ui/widgets/reward_cells/card_holders.h"
#include "ui/widgets/reward_cells/reward_cells.h"
#include "ui/widgets/reward_data/reward_item_data.h"

namespace zr {

template struct Registered<NewUserTasksProgressBarPiece>;
template struct Registered<NewUserTasksProgressBarView>;
template struct Registered<NewUserTasksProgressBarWidget>;

// Measures each threshold from the one before it, so that the list has to be in ascending order of
// points. With thresholds 10, 30 and 50 and 20 points, the entries get 20/10 = 2, (20-10)/(30-10)
// = 0.5 and (20-30)/(50-30) = -0.5. Such values outside 0 to 1 stay in the model and are cut off
// only by the piece.
void NewUserTasksProgressBarViewModelHelper::UpdateModel(NewUserTasksProgressBarViewModel& model) {
  const int current = NewUserTasksManager::CurrentPoints();
  int previous = 0;
  model.rewards.clear();
  for (const auto& threshold : NewUserTasksManager::GetRewardsList()) {
    const int points = threshold->points;
    const bool isReached = current >= points;
    // Two equal thresholds, or a first one at 0, would make the divisor zero, so such a stretch is
    // simply full or empty.
    model.rewards.push_back({.points = points,
                             .reward = threshold->reward,
                             .progressNormalized = points == previous
                                                       ? float(isReached)
                                                       : float(current - previous) / float(points - previous),
                             .hasReward = isReached,
                             .isTaken = NewUserTasksManager::IsRewardTaken(points)});
    previous = points;
  }
}

// --- a piece ---

void NewUserTasksProgressBarPiece::Init(float progressNormalized, int rewardPoints) {
  // The model's 2 becomes a full stretch here and its -0.5 an empty one.
  _progressImage->fillAmount = Clamp(progressNormalized, 0.0f, 1.0f);
  _rewardText->text = std::to_string(rewardPoints);
}

// Hides the old cell before destroying it, so that it can't be seen beside the new one. An empty
// ref just clears the piece. The cell has to be a new one: passing the one already held would
// destroy it.
void NewUserTasksProgressBarPiece::SetRewardObject(Ref<SceneObject> cell) {
  SetActiveSafe(_reward, false);
  Destroy(std::exchange(_reward, cell));
}

// _reward is left out, because it starts empty and is filled only by SetRewardObject.
void NewUserTasksProgressBarPiece::Describe(FieldTable& table) {
  using T = NewUserTasksProgressBarPiece;
  table.Field("rewardPlaceholder", &T::_rewardPlaceholder).Field("progressImage", &T::_progressImage);
  table.Field("rewardText", &T::_rewardText);
}

// --- the view ---

void NewUserTasksProgressBarView::Repaint(const NewUserTasksProgressBarViewModel& model) {
  // Hidden first, so that the car's details show only if RepaintCar finds car data in this pass.
  // With fewer rewards than pieces it isn't reached at all.
  _carInfoContainer->SetActive(false);
  for (size_t i = 0; i < _progressBarPieces.size(); i++) {
    NewUserTasksProgressBarPiece& piece = *_progressBarPieces[i];
    if (i >= model.rewards.size()) {
      piece.Init(0, 0);
      continue;
    }
    const Reward& reward = model.rewards[i];
    piece.Init(reward.progressNormalized, reward.points);
    // The place decides, not the kind of reward: with five pieces, rewards 0 to 3 get cells and
    // reward 4 is painted as the car.
    i + 1 < _progressBarPieces.size() ? RepaintReward(piece, reward) : RepaintCar(reward);
  }
}

// Gives an empty ref for a reward without data, for one that is neither currency nor an upgrade
// part, and for a part whose kind has no prefab. Only the first case is logged. The view keeps no
// hold on the new cell; the piece takes it over in SetRewardObject.
Ref<UIRewardAnimation> NewUserTasksProgressBarView::CreateCell(const Reward& reward,
                                                               Ref<SceneObject> parent) const {
  const RewardItemData::Ptr item = RewardItemData::GetRewardItem(reward.reward);
  if (!item) {
    LogError("No reward data for {0}", reward.reward);
    return {};
  }
  if (item->rewardType == DropType::Currency) {
    const Ref<UIRewardCurrency> cell = Copy(_rewardCurrency, parent);
    cell->Set(reward.reward, reward.isTaken);
    return cell;
  }
  const Ref<UIResourcesHolder> prefab =
      ByMaterialKind(GetItemTypeByName(item->id), _rewardClassMaterials, _rewardTierBlueprints, _rewardTools);
  if (item->rewardType != DropType::UpgradePart || !prefab) return {};
  const Ref<UIResourcesHolder> cell = Copy(prefab, parent);
  cell->Set(item->id, item->count, reward.isTaken);
  return cell;
}

// Makes a new cell on each repaint instead of updating the old one, so a ref to a cell or its
// button doesn't outlast the next repaint.
void NewUserTasksProgressBarView::RepaintReward(NewUserTasksProgressBarPiece& piece, const Reward& reward) {
  using enum UIRewardAnimation::AnimationReward;
  const Ref<UIRewardAnimation> cell = CreateCell(reward, piece.RewardPlaceholder());
  // Clearing keeps the cell of an earlier repaint from staying on a piece that now has none.
  if (!cell) return piece.ClearReward();
  piece.SetRewardObject(cell->Object());
  BindClaim(cell->Get<Button>(), reward);
  cell->RunAnimation(reward.CanTake() ? Selected : Off);
  // The effects are optional; a cell without the holder goes without them.
  if (const auto effects = cell->Get<UIVfxHolder>())
    effects->VfxSetActive(UIVfxHolder::VfxTypes::ReadyToCollectReward, reward.CanTake());
}

// The cast gives null both for missing data and for a reward that isn't a car. The details then
// stay hidden, but the claim button and the marks below are still brought up to date.
void NewUserTasksProgressBarView::RepaintCar(const Reward& reward) {
  const auto car = std::dynamic_pointer_cast<RewardItemCarData>(RewardItemData::GetRewardItem(reward.reward));
  if (car && car->carData) {
    _carInfoContainer->SetActive(true);
    _carView->Set(car->carData);
    _carStarsView->Repaint(car->carData->model);
    _carClassIcon->Set(car->carData->carClass);
    const auto own = CarListService::Instance().GetCarByBaseId(CarInfo::GetBaseIdBySkin(car->carBaseId));
    SetActiveSafe(_carRankIcon, own != nullptr);
    if (own) _carRankIcon->Set(*own);
  }
  BindClaim(_carClaimButton, reward);
  for (const Ref<SceneObject>& sign : {_carCanClaimVFX, _carClaimTag}) sign->SetActive(reward.CanTake());
  _carTakenMark->SetActive(reward.isTaken);
}

// The bound action holds copies of the callback and of the points, so it doesn't depend on the
// model staying as it is. For the same reason Init has to come before the first Repaint: a
// callback set later wouldn't reach buttons that are already bound.
void NewUserTasksProgressBarView::BindClaim(Ref<Button> button, const Reward& reward) {
  UIHelper::SetAction(button, this, std::bind_front(_onClaimReward, reward.points));
  button->interactable = reward.CanTake();
}

void NewUserTasksProgressBarView::Describe(FieldTable& table) {
  using T = NewUserTasksProgressBarView;
  table.Field("rewardCurrency", &T::_rewardCurrency).Field("rewardTools", &T::_rewardTools);
  table.Field("rewardTierBlueprints", &T::_rewardTierBlueprints)
      .Field("rewardClassMaterials", &T::_rewardClassMaterials);
  table.Field("carInfoContainer", &T::_carInfoContainer).Field("carView", &T::_carView);
  table.Field("carStarsView", &T::_carStarsView).Field("carClassIcon", &T::_carClassIcon);
  table.Field("carRankIcon", &T::_carRankIcon).Field("carCanClaimVFX", &T::_carCanClaimVFX);
  table.Field("carClaimTag", &T::_carClaimTag).Field("carTakenMark", &T::_carTakenMark);
  // The order of progressBarPieces matters, as piece i shows reward i and the last one is the
  // car's.
  table.Field("carClaimButton", &T::_carClaimButton).Field("progressBarPieces", &T::_progressBarPieces);
}

// --- the widget ---

void NewUserTasksProgressBarWidget::Setup() {
  // The lambda holds a plain pointer to the widget, so the view must not call it once the widget
  // is gone.
  View()->Init([this](int points) { OnClaimReward(points); });
}

void NewUserTasksProgressBarWidget::OnEnabled() {
  BaseAutoInitWidget::OnEnabled();
  NewUserTasksManager::onTasksUpdated.Add(this, &NewUserTasksProgressBarWidget::RepaintIfShown);
  Profile::onProfileUpdate.Add(this, &NewUserTasksProgressBarWidget::RepaintIfShown);
}

// Takes away the same pairs of object and method that OnEnabled added; an event added there needs
// its counterpart here.
void NewUserTasksProgressBarWidget::OnDisabled() {
  NewUserTasksManager::onTasksUpdated.Remove(this, &NewUserTasksProgressBarWidget::RepaintIfShown);
  Profile::onProfileUpdate.Remove(this, &NewUserTasksProgressBarWidget::RepaintIfShown);
}

// Changes nothing on the bar by itself. The threshold's points identify the reward, and its cell
// keeps its look until the next repaint.
void NewUserTasksProgressBarWidget::OnClaimReward(int points) {
  NewUserTasksManager::Instance()->ClaimPointsReward(points,
                                                     LateCallback<>(this, [this] { RepaintIfShown(); }));
}

// The check matters for the claim's callback above all, since that isn't removed in OnDisabled as
// the two events are.
void NewUserTasksProgressBarWidget::RepaintIfShown() {
  if (IsActiveAndEnabled()) StartRepaintAsync();
}

}  // namespace zr
