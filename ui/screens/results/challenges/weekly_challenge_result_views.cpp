/*
 * Paints the result model as either a win or a loss. The root view switches the matching title and
 * body on and chooses between a tap area, which leads to the next page, and the final buttons. The
 * win view in turn shows the single page named by winState. Init has to run before Repaint,
 * because it sets up the pool that the goal rows come from.
 */
#include "ui/screens/results/challenges/weekly_challenge_result_views.h"

#include "foundation/localization/label_localizator.h"
#include "foundation/localization/localization.h"
#include "foundation/objects/object_extensions.h"
#include "platform/canvas/text/label.h"
#include "platform/controls/button.h"
#include "ui/framework/rewards/drop_items_utils.h"
#include "ui/framework/rewards/rich_text.h"
#include "ui/framework/rewards/ui_helper.h"
#include "ui/widgets/reward_lists/pooled_reward_lists.h"

namespace zr {

template struct Registered<WeeklyChallengeResultTitleView>;
template struct Registered<WeeklyChallengeResultScoreView>;
template struct Registered<WeeklyChallengeResultRewardsView>;
template struct Registered<WeeklyChallengeResultGoalsView>;
template struct Registered<WeeklyChallengeResultWinView>;
template struct Registered<WeeklyChallengeResultFailView>;
template struct Registered<WeeklyChallengeResultView>;

void WeeklyChallengeResultTitleView::Repaint(int racePoints, int bonusPoints) {
  // A bonus of zero hides its view and also passes an empty text for {1}, so no earlier bonus
  // stays in the label. A positive one is formatted by itself first and then placed behind the
  // points.
  _pointsBonusView->SetActive(bonusPoints > 0);
  _pointsLabel->SetText(
      AmountText(racePoints),
      bonusPoints > 0 ? Format(Localize(_pointsBonusFormatText), AmountText(bonusPoints)) : "");
}

void WeeklyChallengeResultTitleView::Describe(FieldTable& table) {
  table.Field("pointsLabel", &WeeklyChallengeResultTitleView::_pointsLabel);
  table.Field("pointsBonusView", &WeeklyChallengeResultTitleView::_pointsBonusView);
  table.Field("pointsBonusFormatText", &WeeklyChallengeResultTitleView::_pointsBonusFormatText);
}

void WeeklyChallengeResultScoreView::Repaint(int from, int to) {
  constexpr float pulseScale = 1.15f;
  // The starting value is written directly, so the label does not show an old number before the
  // counter takes its first step.
  _totalPointsLabel->text = AmountText(from);
  // The callback writes each step through AmountText, so the running number looks like the
  // starting one. Each repaint starts the count again from the old total.
  DropItemsUtils::AnimateCounterWithScale(
      _totalPointsLabel->Object(), from, to,
      [this](int points) { _totalPointsLabel->text = AmountText(points); }, _totalPointsAnimationDuration,
      pulseScale);
}

void WeeklyChallengeResultScoreView::Describe(FieldTable& table) {
  table.Field("totalPointsLabel", &WeeklyChallengeResultScoreView::_totalPointsLabel);
  table.Field("totalPointsAnimationDuration", &WeeklyChallengeResultScoreView::_totalPointsAnimationDuration);
}

void WeeklyChallengeResultRewardsView::Repaint(const ItemList& rewards,
                                               const std::vector<ItemList>& convertedRewards) {
  // The list expects the converted rewards first, the reverse of this method's own order.
  _rewardsList->RepaintRewardAndPlayReplacementAnimation(convertedRewards, rewards);
}

void WeeklyChallengeResultRewardsView::Describe(FieldTable& table) {
  table.Field("rewardsList", &WeeklyChallengeResultRewardsView::_rewardsList);
}

void WeeklyChallengeResultGoalsView::Init() {
  // The root view runs Init again after each ResetView, but the pool outlives the reset and must
  // be set up only once.
  if (_goalViewPool.IsInitialized()) return;
  // The prototype is a sample for the rows and must not appear as a goal of its own.
  SetActiveSafe(_goalViewProto, false);
  _goalViewPool.Init(_goalViewProto, _goalViewProto->Object().Parent());
}

void WeeklyChallengeResultGoalsView::Repaint(const std::vector<WeeklyChallengeGoalModel>& goals) {
  // The pool is asked for as many rows as there are goals, and row i gets goal i, so the rows
  // follow the order that the model has sorted. An empty list asks for none.
  const auto views = _goalViewPool.ReleaseAllExtraAndGetRangeIncludingActive(int(goals.size()), _goalsHolder);
  for (size_t i = 0; i < goals.size(); i++) views[i]->Repaint(goals[i]);
}

void WeeklyChallengeResultGoalsView::Describe(FieldTable& table) {
  table.Field("goalViewProto", &WeeklyChallengeResultGoalsView::_goalViewProto);
  table.Field("goalsHolder", &WeeklyChallengeResultGoalsView::_goalsHolder);
}

void WeeklyChallengeResultWinView::Repaint(const WeeklyChallengeResultModel& model) {
  using enum WeeklyChallengeResultModel::WinScreenState;
  // All three pages are switched on each repaint, which turns the previous one off. With winState
  // None none of them is visible.
  SetActiveSafe(_scoreView, model.winState == Score);
  SetActiveSafe(_rewardsView, model.winState == Rewards);
  SetActiveSafe(_goalsView, model.winState == Goals);
  // Only the visible page is painted, after it has been switched on. Painting the others too would
  // start the score count or the reward animation while they are hidden.
  if (model.winState == Score) _scoreView->Repaint(model.beforeRaceTotalPoints, model.totalPoints);
  if (model.winState == Rewards) _rewardsView->Repaint(model.raceRewards, model.convertedRaceRewards);
  if (model.winState == Goals) _goalsView->Repaint(model.goalModels);
}

void WeeklyChallengeResultWinView::Describe(FieldTable& table) {
  table.Field("scoreView", &WeeklyChallengeResultWinView::_scoreView);
  table.Field("rewardsView", &WeeklyChallengeResultWinView::_rewardsView);
  table.Field("goalsView", &WeeklyChallengeResultWinView::_goalsView);
}

void WeeklyChallengeResultFailView::Init(std::function<void()> onShop) {
  // The fail view uses its own goals view, so this pool is separate from the one of the win view.
  _goalsView->Init();
  UIHelper::SetAction(_btnShop, this, std::move(onShop));
}

void WeeklyChallengeResultFailView::Describe(FieldTable& table) {
  table.Field("goalsView", &WeeklyChallengeResultFailView::_goalsView);
  table.Field("btnShop", &WeeklyChallengeResultFailView::_btnShop);
}

void WeeklyChallengeResultView::Init(const Actions& actions) {
  if (std::exchange(_isInitialized, true)) return;
  _winView->Init();
  _failView->Init(actions.onShop);
  // The tap area and the buttons get the same onNext: the first serves the pages before the last,
  // the second the last page.
  UIHelper::SetAction(_btnTapArea, this, actions.onNext);
  _buttonsView->Init(actions.onRestart, actions.onNext, actions.ads);
}

void WeeklyChallengeResultView::Repaint(const WeeklyChallengeResultModel& model) {
  // A loss counts as the last page although its winState is None, so its goals and the buttons
  // appear at once. A win reaches this point only on Goals.
  const bool isLastPage = !model.isWin || model.winState == WeeklyChallengeResultModel::WinScreenState::Goals;
  SetActiveSafe(_winTitleView, model.isWin);
  SetActiveSafe(_winView, model.isWin);
  SetActiveSafe(_failTitleView, !model.isWin);
  SetActiveSafe(_failView, !model.isWin);
  // Exactly one of the tap area and the buttons is meant to be on, so a tap anywhere cannot skip
  // past the final choice.
  SetActiveSafe(_btnTapArea, !isLastPage);
  SetActiveSafe(_buttonsView, isLastPage);
  if (model.isWin) {
    _winTitleView->Repaint(model.racePoints, model.bonusRacePoints);
    _winView->Repaint(model);
  } else {
    _failView->Repaint(model);
  }
  // The buttons are painted on every page, even while hidden, so they are up to date when the last
  // page switches them on.
  _buttonsView->Repaint(model.buttonsModel);
}

void WeeklyChallengeResultView::ResetView() {
  // Only the buttons and the flag are reset. The goal pools keep their rows for the next showing.
  _buttonsView->ResetView();
  _isInitialized = false;
}

void WeeklyChallengeResultView::Describe(FieldTable& table) {
  table.Field("winTitleView", &WeeklyChallengeResultView::_winTitleView);
  table.Field("winView", &WeeklyChallengeResultView::_winView);
  table.Field("failTitleView", &WeeklyChallengeResultView::_failTitleView);
  table.Field("failView", &WeeklyChallengeResultView::_failView);
  table.Field("btnTapArea", &WeeklyChallengeResultView::_btnTapArea);
  table.Field("buttonsView", &WeeklyChallengeResultView::_buttonsView);
}

}  // namespace zr
