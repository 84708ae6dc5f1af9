/*
 * Paints the upgrade tab from its view model and passes taps back through the callbacks in
 * Actions. The tab view hands each repaint down to its parts: the flow of sets and the cars get
 * the whole model, the top and bottom views just the selected set. Init has to come first, since
 * Repaint passes on the callbacks that it stored.
 */
#include "ui/screens/collections/upgrade_sets/upgrade_tab_view.h"

#include "foundation/localization/localization.h"
#include "foundation/maths/approximately.h"
#include "foundation/time/late_callback.h"
#include "ui/framework/rewards/ui_helper.h"

namespace zr {

template struct Registered<CollectionsUpgradeTopView>;
template struct Registered<CollectionsUpgradeBottomView>;
template struct Registered<CollectionsUpgradeTabView>;

void CollectionsUpgradeTopView::Init(std::function<void()> onInfo) {
  UIHelper::SetAction(_buttonInfo, this, std::move(onInfo));
}

void CollectionsUpgradeTopView::Repaint(const UpgradeTabViewModel::SetModel& set) {
  _title->text = Format(Localize(_formatLabelTitle), set.progressStage);
  _progressBar->fillAmount = set.progressAtLevel;
  // The share is a computed float, so full is tested with a tolerance.
  _progressBar->color = Approximately(set.progressAtLevel, 1.0f) ? _fullColor : _defaultColor;
  _labelProgress->text = Format(Localize(_formatLabelProgress), set.currentPoints, set.countPoints);
}

void CollectionsUpgradeTopView::Describe(FieldTable& table) {
  using T = CollectionsUpgradeTopView;
  table.Field("title", &T::_title).Field("formatLabelTitle", &T::_formatLabelTitle);
  table.Field("progressBar", &T::_progressBar).Field("labelProgress", &T::_labelProgress);
  table.Field("formatLabelProgress", &T::_formatLabelProgress).Field("buttonInfo", &T::_buttonInfo);
  table.Field("defaultColor", &T::_defaultColor).Field("fullColor", &T::_fullColor);
}

void CollectionsUpgradeBottomView::Repaint(const UpgradeTabViewModel::SetModel& set, OnCollectSet onCollect) {
  SetActiveSafe(_bonusView, !set.maxSetReached);
  if (!set.maxSetReached) _bonusView->Repaint(set.bonus);
  // Beside the bonuses, a set being filled shows the description and points, a claimable one the
  // points and the button; a finished set shows just the two completion containers.
  _descriptionContainer->SetActive(!set.maxSetReached && !set.canBeClaimed);
  _pointsContainer->SetActive(!set.maxSetReached);
  _rewardsCollectedContainer->SetActive(set.maxSetReached);
  _setIsCompletedContainer->SetActive(set.maxSetReached);
  // Kept for OnDropCollectorPoints, which runs after the claim.
  _collectorPoints = set.rewardPoints;
  _levelPoints->text = std::to_string(set.rewardPoints);

  // Undoes the disabling by an earlier tap; without it the next level's button would stay dead.
  _btnCollect->interactable = true;
  UIHelper::SetAction(_btnCollect, this, [this, onCollect] {
    _btnCollect->interactable = false;
    // The effect is handed up instead of played here, because the tab runs it only once the claim
    // is confirmed.
    onCollect(LateCallback<>(this, [this] { OnDropCollectorPoints(); }));
  });
  SetActiveSafe(_btnCollect, set.canBeClaimed);
}

// _collectorPoints is left out, as Repaint fills it from the model.
void CollectionsUpgradeBottomView::Describe(FieldTable& table) {
  using T = CollectionsUpgradeBottomView;
  table.Field("bonusView", &T::_bonusView).Field("levelPoints", &T::_levelPoints);
  table.Field("btnCollect", &T::_btnCollect).Field("collectorPointsHolder", &T::_collectorPointsHolder);
  table.Field("descriptionContainer", &T::_descriptionContainer);
  table.Field("pointsContainer", &T::_pointsContainer);
  table.Field("rewardsCollectedContainer", &T::_rewardsCollectedContainer);
  table.Field("setIsCompletedContainer", &T::_setIsCompletedContainer);
}

void CollectionsUpgradeTabView::Init(const Actions& actions) {
  _actions = actions;
  _carSetFlowView->Init();
  _carSetView->Init();
  _carSetTopView->Init(actions.onInfo);
}

Routine CollectionsUpgradeTabView::Repaint(const UpgradeTabViewModel& model) {
  _carSetFlowView->Repaint(model, _actions.onSelectSet);
  _carSetView->Repaint(model, _actions.onSelectCar);
  SetActiveSafe(_carSetTopView, !model.sets.empty());
  SetActiveSafe(_carSetBottomView, !model.sets.empty());
  // Without sets there is nothing at selectedSet, and at() below would throw.
  if (model.sets.empty()) co_return;
  const UpgradeTabViewModel::SetModel& set = model.sets.at(size_t(model.selectedSet));
  _carSetTopView->Repaint(set);
  _carSetBottomView->Repaint(set, _actions.onCollectSet);
}

void CollectionsUpgradeTabView::Describe(FieldTable& table) {
  using T = CollectionsUpgradeTabView;
  table.Field("carSetFlowView", &T::_carSetFlowView).Field("carSetTopView", &T::_carSetTopView);
  table.Field("carSetView", &T::_carSetView).Field("carSetBottomView", &T::_carSetBottomView);
}

}  // namespace zr
