/*
 * Paints one task card and reports its clicks and watched ads to the callbacks it was given.
 * Repaint stores the model and the collect callback before it calls RepaintButtons, which reads
 * the model from the member. The card claims nothing itself: the receiver gets the task along with
 * the card as an IBindingData, calls Action to start the effect and waits for Duration before it
 * goes on.
 */
#include "ui/screens/race_pass/season_tasks/season_task_view.h"

#include <algorithm>

#include "ui/framework/loading/icon_manager.h"
#include "ui/framework/rewards/rich_text.h"
#include "ui/framework/rewards/ui_helper.h"
#include "ui/widgets/buttons/watch_ad_buttons.h"
#include "ui/widgets/display/optional_parts.h"

namespace zr {

template struct Registered<SeasonTaskView>;

namespace {

// Without the blanks, a picture would touch the number before it and read as its unit.
std::string TaskRewardsText(const DropItemsInfo::Counts& rewards) {
  std::string text;
  for (const auto& [id, count] : rewards) {
    // Drops of other types add no text, so a task that grants only those shows an empty reward
    // label.
    const DropType type = DropItemsInfo::GetDropItemType(id);
    if (type == DropType::Currency) text += Format(" {0} ", UIFontSprite::CurrencyString(id, count));
    if (type == DropType::UpgradePart) text += Format(" {0} ", UIFontSprite::UpgradePartString(id, count));
  }
  return text;
}

}  // namespace

void SeasonTaskView::Repaint(const SeasonTaskModel& model, OnCollect onCollect,
                             OnAdSuccessShown onAdSuccessShown) {
  _model = model;
  _onCollect = std::move(onCollect);
  RepaintButtons(std::move(onAdSuccessShown));

  SetActiveSafe(_premiumGo, model.isPremium && !model.rewarded);
  _backGraphic->color = model.isPremium ? _backPremiumColor : _backRegularColor;
  SetActiveSafe(_rewardLabel, !model.rewarded);
  _rewardLabel->text = TaskRewardsText(model.rewards);
  SetActiveSafe(_rewardDescription, !model.rewarded);
  SetActiveSafe(_rewardCollected, model.rewarded);

  // The target is at least 1, which keeps the division below valid. Progress of 7 towards 5 shows
  // as 5 of 5 with a full bar, and negative progress shows as 0.
  const int target = std::max(model.prefabParameter, 1), reached = std::clamp(model.progressValue, 0, target);
  // An ad task becomes collectable one step early: with 2 of 3 reached it gets the collect sprite,
  // though the bar is filled to only two thirds.
  _foregroundBar->sprite = model.CanCollect() ? _collectdBar : _regularBar;
  _foregroundBar->fillAmount = float(reached) / float(target);
  _stickImage->color = model.CanCollect() ? _stickCollectColor : _stickRegularColor;
  _countLabel->SetText(reached, target);
  _taskLabel->text = model.description;
  IconManager::GetDailyTasksIconAsync(model.progressType, IconInto(_icon));
}

void SeasonTaskView::RepaintButtons(OnAdSuccessShown onAdSuccessShown) {
  // At most one of the two buttons is visible, chosen by isAdvertising, and neither once the
  // reward has been taken.
  SetActiveSafe(_collectBtn, !_model->isAdvertising && !_model->rewarded);
  // A missing pass doesn't disable the button, because the click is what leads such a player to
  // the pass.
  _collectBtn->interactable = _model->CanCollect();
  // Reads the members at the time of the click, and so reports the task that the card shows then.
  const std::function<void()> collect = [this] { _onCollect(*_model, Ref(this)); };
  UIHelper::SetAction(_collectBtn, this, collect);

  // The task goes along as a copy, because the card may show another one by the end of the ad. The server doesn't
  // count the ad of a premium task without the pass, so that button leads to the pass as the other one does.
  const bool isTrial = _model->taskType == SeasonTasksType::Trial;
  _collectAdBtn->Init(
      isTrial ? AdsManager::ShowFor::TrialTaskSeason : AdsManager::ShowFor::DailyTaskSeason,
      [onAdSuccessShown, task = *_model, card = Ref(this)](AdDone onDone) {
        onAdSuccessShown(task, card, std::move(onDone));
      },
      _model->lacksPass ? collect : nullptr);
  SetActiveSafe(_collectAdBtn, _model->isAdvertising && !_model->rewarded);
}

// Only starts the animation and returns at once.
void SeasonTaskView::Action() { _animator->SetTrigger("collect"); }

void SeasonTaskView::Describe(FieldTable& table) {
  using T = SeasonTaskView;
  table.Field("collectBtn", &T::_collectBtn)
      .Field("collectAdBtn", &T::_collectAdBtn)
      .Field("premiumGo", &T::_premiumGo);
  table.Field("backGraphic", &T::_backGraphic).Field("backRegularColor", &T::_backRegularColor);
  table.Field("backPremiumColor", &T::_backPremiumColor).Field("stickImage", &T::_stickImage);
  table.Field("stickRegularColor", &T::_stickRegularColor).Field("stickCollectColor", &T::_stickCollectColor);
  table.Field("icon", &T::_icon)
      .Field("foregroundBar", &T::_foregroundBar)
      .Field("regularBar", &T::_regularBar);
  table.Field("collectdBar", &T::_collectdBar)
      .Field("countLabel", &T::_countLabel)
      .Field("taskLabel", &T::_taskLabel);
  table.Field("rewardLabel", &T::_rewardLabel).Field("rewardDescription", &T::_rewardDescription);
  table.Field("rewardCollected", &T::_rewardCollected).Field("animator", &T::_animator);
  table.Field("collectVfxDelay", &T::_collectVfxDelay);
}

}  // namespace zr
