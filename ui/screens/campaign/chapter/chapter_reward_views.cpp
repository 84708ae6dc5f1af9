/*
 * Draws a chapter's heading and its reward cells from parts of the chapter's view model. The
 * reward views follow one pattern: they hide their cells, work out the drop type of the reward,
 * then fill and show the one cell that fits. A reward that fits no cell is logged and leaves the
 * cells hidden. Where a view gets a list of rewards, it draws just the first. The views decide
 * nothing about claiming; they show the flags that the model brings.
 */
#include "ui/screens/campaign/chapter/chapter_reward_views.h"

#include "foundation/localization/numbers.h"
#include "meta/rewards/drop_items_info.h"
#include "platform/controls/button.h"
#include "platform/core/log.h"
#include "ui/framework/loading/icon_manager.h"
#include "ui/framework/rewards/ui_helper.h"
#include "ui/screens/campaign/tiers/ui_campaign_complexity_label.h"
#include "ui/widgets/car_labels/car_slot.h"
#include "ui/widgets/resources/resource_icons.h"
#include "ui/widgets/reward_cells/car_parts.h"
#include "ui/widgets/reward_cells/card_holders.h"
#include "ui/widgets/reward_cells/reward_cells.h"
#include "ui/widgets/reward_data/reward_item_data.h"

namespace zr {

template struct Registered<ChapterInfoView>;
template struct Registered<ChapterStarRewardView>;
template struct Registered<ChapterProgressRewardView>;
template struct Registered<ChapterCompletedRewardView>;

namespace {

// Shared by the star reward and the chapter's completion reward. It shows the card but hides no
// other, so callers must have deactivated their cells before.
void ShowSkin(UICarSkinHolder& card, const RewardItemCarData& skin, bool isClaimed) {
  card.SkinSlot()->Set(skin.carData);
  card.MarkDone(isClaimed);
  card.Object().SetActive(true);
}

}  // namespace

// --- the heading ---

void ChapterInfoView::Repaint(const CampaignChapterScreenViewModel::ChapterInfo& model) {
  _tierComplexity->SetIcon(model.tierComplexityIcon);
  _carClassIcon->Set(model.carClass);
  _chapterLabel->text = ToText(model.carClass);
  SetBackgroundIcon(model.tierBackground);
  RepaintProgress(model.tierProgressInPercents);
}

void ChapterInfoView::SetBackgroundIcon(const std::string& iconName) {
  // With an empty name nothing is requested, and the image keeps the background it had.
  if (!iconName.empty()) IconManager::GetCampaignSmallBackAsync(iconName, _background);
}

void ChapterInfoView::RepaintProgress(int percent) {
  // The fill amount runs from 0 to 1 while the model counts in percent: 45 gives a fill of 0.45
  // and the text "45%" before localization.
  _tierProgressImage->fillAmount = float(percent) * 0.01f;
  _tierProgressNumber->text = LocalizeNumber(Format("{0}%", percent));
}

void ChapterInfoView::Describe(FieldTable& table) {
  using Self = ChapterInfoView;
  table.Field("tierComplexity", &Self::_tierComplexity).Field("carClassIcon", &Self::_carClassIcon);
  table.Field("chapterLabel", &Self::_chapterLabel).Field("tierProgressImage", &Self::_tierProgressImage);
  table.Field("tierProgressNumber", &Self::_tierProgressNumber).Field("background", &Self::_background);
}

// --- stars ---

void ChapterStarRewardView::Init(std::function<void()> onSelect) {
  // The action is attached once here; Repaint later switches the button on and off through its
  // interactable flag, without touching the action.
  UIHelper::SetAction(Get<Button>(), this, std::move(onSelect));
  _currency->SetKeepStateOnDisable(true);
  _carParts->SetKeepStateOnDisable(true);
}

void ChapterStarRewardView::Repaint(const Model& model, const Color& readyColor, const Color& defaultColor) {
  _progressImage->fillAmount = model.progress;
  _progressImage->color = model.canBeClaimed ? readyColor : defaultColor;
  _targetLabel->text = std::to_string(model.targetCount);
  // A reward that is already claimed or not yet reached can't be tapped, so the action from Init
  // runs for claimable ones.
  Get<Button>()->interactable = model.canBeClaimed;
  RepaintReward(model);
}

// A template because the two cell types are used through the same calls, Object() and Set() with a
// reward and a claimed flag, without needing a common base here.
template <class Cell>
void ChapterStarRewardView::RepaintCurrencyOrParts(Cell& cell, const Model& model) {
  cell.Object().SetActive(true);
  cell.Set(model.reward, model.isClaimed);
}

void ChapterStarRewardView::RepaintReward(const Model& model) {
  // Must come before the switch: a view repainted from a currency to a skin would otherwise show
  // both cells.
  DeactivateRewardHolders();
  switch (const DropType type = DropItemsInfo::GetDropItemType(model.reward)) {
    case DropType::Currency:
    // Universal parts are drawn in the currency cell; only upgrade parts use the car part cell.
    case DropType::UniversalPart: return RepaintCurrencyOrParts(*_currency, model);
    case DropType::UpgradePart: return RepaintCurrencyOrParts(*_carParts, model);
    case DropType::Car: return RepaintSkin(model);
    default: LogError("ChapterStarRewardView: unsupported reward: {0}. Drop type = {1}", model.reward, type);
  }
}

void ChapterStarRewardView::DeactivateRewardHolders() {
  SetActiveSafe(std::vector<Ref<Component>>{_currency, _carParts, _skin}, false);
}

void ChapterStarRewardView::RepaintSkin(const Model& model) {
  // The cast gives null both for a missing item and for one that isn't car data, so a single test
  // covers these cases and cars that aren't skins. On an error the skin cell stays hidden.
  const auto car = std::dynamic_pointer_cast<RewardItemCarData>(RewardItemData::GetRewardItem(model.reward));
  if (car && car->isSkin)
    ShowSkin(*_skin, *car, model.isClaimed);
  else
    LogError("CampaignStarRewardView: reward is not a skin: {0}!", model.reward);
}

void ChapterStarRewardView::Describe(FieldTable& table) {
  using Self = ChapterStarRewardView;
  table.Field("currency", &Self::_currency).Field("carParts", &Self::_carParts).Field("skin", &Self::_skin);
  table.Field("progressImage", &Self::_progressImage).Field("targetLabel", &Self::_targetLabel);
}

// --- hidden objects and tricks ---

void ChapterProgressRewardView::Repaint(const CampaignChapterScreenViewModel::RewardProgress& model,
                                        const std::string& countFormat) {
  // Both cells are hidden before the reward is looked at, so an empty or unsupported list leaves
  // just the counter, which is updated in any case.
  SetActiveSafe(_currency, false);
  SetActiveSafe(_carParts, false);
  _progressLabel->text = Format(countFormat, model.currentCount, model.maxCount);

  const Ref<Component> cell = GetActiveReward(model.rewards);
  if (!cell) return;
  cell->Object().SetActive(true);
  // GetActiveReward returns a plain Component, so the cell is reached through its interface. Both
  // cell types must implement IAnimationCollectingReward, as a failed cast of a reference throws.
  dynamic_cast<IAnimationCollectingReward&>(*cell).Set(model.rewards.front(), model.isClaimed);
}

Ref<Component> ChapterProgressRewardView::GetActiveReward(const ItemList& rewards) const {
  // An empty list is a normal case and returns null silently, whereas an unsupported type returns
  // null with an error. It also protects the calls to front() below.
  if (rewards.empty()) return {};

  const DropType type = DropItemsInfo::GetDropItemType(rewards.front());
  if (type == DropType::Currency || type == DropType::UniversalPart) return _currency;
  if (type == DropType::UpgradePart) return _carParts;
  LogError("ChapterProgressRewardView: unsupported reward: {0}. Drop type = {1}", rewards.front(), type);
  return {};
}

void ChapterProgressRewardView::Describe(FieldTable& table) {
  using Self = ChapterProgressRewardView;
  table.Field("currency", &Self::_currency).Field("carParts", &Self::_carParts);
  table.Field("progressLabel", &Self::_progressLabel);
}

// --- the whole chapter ---

void ChapterCompletedRewardView::Repaint(
    const CampaignChapterScreenViewModel::ChapterCompletedReward& model) {
  DeactivateAll();
  if (model.rewards.empty())
    return LogError("ChapterCompletedRewardView.Repaint(): reward is null or empty!");

  const RewardItemData::Ptr item = RewardItemData::GetRewardItem(model.rewards.front());
  // Without an item the type is looked up from the reward's text, just so that the error below can
  // name it; both drawing branches require the item.
  const DropType type = item ? item->rewardType : DropItemsInfo::GetDropItemType(model.rewards.front());
  // The reference cast relies on items of type Car being RewardItemCarData; it would throw for
  // another class.
  if (item && type == DropType::Car)
    RepaintCar(dynamic_cast<const RewardItemCarData&>(*item), model.isClaimed);
  else if (item && type == DropType::Currency)
    RepaintCurrency(*item, model.isClaimed);
  else
    LogError("ChapterCompletedRewardView.Repaint(): reward {0} of type {1} is NOT supported!",
             model.rewards.front(), type);
}

void ChapterCompletedRewardView::DeactivateAll() {
  SetActiveSafe(std::vector<Ref<Component>>{_carHolder, _currencyHolder, _skinHolder}, false);
}

void ChapterCompletedRewardView::RepaintCurrency(const RewardItemData& currency, bool isClaimed) {
  SetActiveSafe(_currencyHolder, true);
  _currencyHolder->IconCurrency()->Set(currency.id, currency.count);
  _currencyHolder->MarkDone(isClaimed);
}

void ChapterCompletedRewardView::RepaintCar(const RewardItemCarData& car, bool isClaimed) {
  // A skin and a whole car share the drop type Car, and isSkin picks the holder.
  if (car.isSkin) return ShowSkin(*_skinHolder, car, isClaimed);
  _carHolder->Set(&car, isClaimed, true);
  SetActiveSafe(_carHolder, true);
}

void ChapterCompletedRewardView::Describe(FieldTable& table) {
  using Self = ChapterCompletedRewardView;
  table.Field("carHolder", &Self::_carHolder).Field("currencyHolder", &Self::_currencyHolder);
  table.Field("skinHolder", &Self::_skinHolder);
}

}  // namespace zr
