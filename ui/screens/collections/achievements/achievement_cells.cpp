/*
 * Paints the cell of one achievement, alone or together with a car or a city and its bonus.
 * Repaint stores the id and the rewards, which the later steps read without the model. The button
 * hands the id and the cell to the collect handler, and whoever receives the cell can run
 * PlayAction on it to let the rewards fly. The reward text and the flights both come from Drops,
 * so they agree on kinds and amounts. Init must supply the handler before the button is used.
 */
#include "ui/screens/collections/achievements/achievement_cells.h"

#include "foundation/localization/localization.h"
#include "meta/rewards/drop_items_info.h"
#include "ui/framework/loading/icon_manager.h"
#include "ui/framework/rewards/rich_text.h"
#include "ui/framework/rewards/ui_helper.h"
#include "ui/widgets/car_labels/car_slot.h"
#include "ui/widgets/kit/car_badges.h"
#include "ui/widgets/resources/item_movement_launcher.h"

namespace zr {

template struct Registered<CollectionsAchievementView>;
template struct Registered<CollectionsCoilerDetailsAchievementView>;
template struct Registered<CollectionsCoilerAchievementView>;
template struct Registered<CollectionsExplorerAchievementView>;

// The holders stand for three states: ready to collect, collected, and in progress, which is
// neither of the two.
void CollectionsAchievementView::Repaint(const AchievementViewModel& model) {
  _achievementId = model.achievementId;
  _collectorPointsDrop = model.collectorPoints;
  _currencies = DropItemsInfo::GetCurrencyDrop(model.rewards);

  _collectStateHolder->SetActive(model.canCollect);
  _rewardedStateHolder->SetActive(model.isCollected);
  _rewardStateHolder->SetActive(!model.canCollect && !model.isCollected);
  SetActiveSafe(_rewardsForCollectState, model.canCollect);
  SetActiveSafe(_rewardsForRewardState, !model.isCollected);
  // RewardsLine reads the points and currencies stored at the top, so they must be set before
  // this.
  _rewardsForCollectState->text = _rewardsForRewardState->text = RewardsLine();

  IconManager::GetAchievementIconAsync(model.icon, _icon);
  // A collected stage reads as full whatever the current value is: with a next stage value of 10
  // it shows 10/10, while one in progress at 4 shows 4/10.
  _progresslabel->text = Format(_progressText, model.isCollected ? model.nextStageValue : model.currentValue,
                                model.nextStageValue);
  _stageLabel->text = Format(Localize(_stageText), model.currentStage, model.maxStage);
  SetActiveSafe(_progressComlete, model.canCollect);
  SetActiveSafe(_progressDefault, !model.canCollect);
  // The bar stops at 1, which is full, while the text above isn't capped: a value of 12 for a
  // stage of 10 shows 12/10 beside a full bar.
  _progressDefault->fillAmount = std::min(1.0f, ShareOf(model.currentValue, model.nextStageValue));
  _description->text = model.description;
}

// The order here is that of the text and of the launches. The collector points stay first, because
// RewardsLine leaves out the gap before them.
std::vector<CollectionsAchievementView::Drop> CollectionsAchievementView::Drops() const {
  const auto cash = [this](const char* sprite, schema::TCashType type) {
    return Drop{sprite, ItemMovementLauncher::GetCashString(type), _currencies.GetByCashType(type)};
  };
  std::vector<Drop> drops{{UIFontSprite::CollectorPoints, collectorPointType, _collectorPointsDrop},
                          cash(UIFontSprite::VaziruruCurrency, schema::TCashType::Gear),
                          cash(UIFontSprite::GoldCurrency, schema::TCashType::Coin),
                          {UIFontSprite::Tickets, "ticket", _currencies.tickets},
                          cash(UIFontSprite::SteelToken, schema::TCashType::SteelToken),
                          cash(UIFontSprite::TARNELToken, schema::TCashType::TarnelToken)};
  // With 5 points, 100 coins and nothing else, two drops remain, so PlayAction waits for two
  // flights and no kind shows an amount of 0.
  std::erase_if(drops, [](const Drop& drop) { return drop.amount <= 0; });
  return drops;
}

std::string CollectionsAchievementView::RewardsLine() const {
  std::string line;
  // The three spaces part a reward from the one before it.
  for (const Drop& drop : Drops())
    line +=
        (drop.counterType == collectorPointType ? "" : "   ") + Format(_rewardText, drop.sprite, drop.amount);
  return line;
}

void CollectionsAchievementView::OnEnabled() {
  UIHelper::SetAction(_button, this, [this] { CollectAchievement(); });
}

// An empty handler would throw here. The cell goes along as an IActionWithCallback, so the
// receiver can start the effect without knowing what kind of cell it is.
void CollectionsAchievementView::CollectAchievement() {
  _onCollectAchievement(_achievementId, Ref<IActionWithCallback>(this, Life()));
}

// Each launch reports its own end, also one whose icons can't fly, so the count always comes down to 0.
void CollectionsAchievementView::PlayAction(std::function<void()> onComplete) {
  // Taken from the last Repaint, so painting the next stage before this call would change what
  // flies.
  const std::vector<Drop> drops = Drops();
  // Without a launch nothing would call OnCompleteDropEffect, and the caller would wait forever.
  if (drops.empty()) return onComplete();
  _onDropEffectCompleted = std::move(onComplete);
  // The full count is set before the first launch. If it were counted up in the loop, a launch
  // that ended at once would bring it to 0 too early.
  _dropTypesCount = int(drops.size());
  for (const Drop& drop : drops)
    LaunchFrom(*_rewardedStateHolder, drop.counterType, drop.amount,
               LateCallback<>(this, [this] { OnCompleteDropEffect(); }));
}

// With three drops the first two ends leave 2 and 1 and return, and the third reaches 0 and
// reports to the caller.
void CollectionsAchievementView::OnCompleteDropEffect() {
  if (--_dropTypesCount > 0) return;
  // The field is emptied before the call, so the callback runs once, and a new PlayAction started
  // from inside it keeps its own callback.
  if (const auto onComplete = std::exchange(_onDropEffectCompleted, {})) onComplete();
}

// Lists the settings alone; the state comes from Init, Repaint and PlayAction.
void CollectionsAchievementView::Describe(FieldTable& table) {
  using T = CollectionsAchievementView;
  table.Field("icon", &T::_icon).Field("stageLabel", &T::_stageLabel);
  table.Field("progresslabel", &T::_progresslabel).Field("progressDefault", &T::_progressDefault);
  table.Field("progressComlete", &T::_progressComlete).Field("description", &T::_description);
  table.Field("button", &T::_button).Field("collectStateHolder", &T::_collectStateHolder);
  table.Field("rewardStateHolder", &T::_rewardStateHolder);
  table.Field("rewardedStateHolder", &T::_rewardedStateHolder);
  table.Field("rewardsForCollectState", &T::_rewardsForCollectState);
  table.Field("rewardsForRewardState", &T::_rewardsForRewardState).Field("progressText", &T::_progressText);
  table.Field("stageText", &T::_stageText).Field("rewardText", &T::_rewardText);
}

// --- with a car or a city ---

void CollectionsCoilerDetailsAchievementView::Repaint(
    const CoilerTabViewModel::DetailsAchievementViewModel& model) {
  _carIcon->Repaint(model.carBaseId);
  _carTier->Set(model.carTier);
  _carClassIcon->Set(model.carClass);
  _bonusView->Repaint(model.bonusModel);
}

void CollectionsCoilerDetailsAchievementView::Describe(FieldTable& table) {
  using T = CollectionsCoilerDetailsAchievementView;
  table.Field("carIcon", &T::_carIcon).Field("carTier", &T::_carTier);
  table.Field("carClassIcon", &T::_carClassIcon).Field("bonusView", &T::_bonusView);
}

// The inner achievement view holds the handler and the button, so it is that view, not this one,
// which the collect handler receives.
void CollectionsCoilerAchievementView::Repaint(const CoilerTabViewModel::CoilerAchievementModel& model) {
  _achievementView->Repaint(model.achievementModel);
  _detailsView->Repaint(model.detailsModel);
}

void CollectionsCoilerAchievementView::Describe(FieldTable& table) {
  using T = CollectionsCoilerAchievementView;
  table.Field("achievementView", &T::_achievementView).Field("detailsView", &T::_detailsView);
}

void CollectionsExplorerAchievementView::Repaint(const ExplorerTabViewModel::CityAchievement& model) {
  _achievement->Repaint(model.achievement);
  // Both the template and the city's id are looked up as texts, and the city's name then fills
  // {0}.
  _cityLabel->text = Format(Localize(_cityTemplateString), Localize(model.cityId));
  _bonus->Repaint(model.bonus);
}

void CollectionsExplorerAchievementView::Describe(FieldTable& table) {
  using T = CollectionsExplorerAchievementView;
  table.Field("achievement", &T::_achievement).Field("cityLabel", &T::_cityLabel);
  table.Field("cityTemplateString", &T::_cityTemplateString).Field("bonus", &T::_bonus);
}

}  // namespace zr
