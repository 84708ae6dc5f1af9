/*
 * Shows a campaign reward with a claim button, in one form for a chapter and another for a car
 * tier. A helper's UpdateModel copies the reward and the claim handler into a view model, and the
 * view's Repaint paints it. What both forms share is in FillReward and
 * CampaignRewardView::RepaintReward, so each form adds just its own subtitle or difficulty. The
 * handler travels in the model, and RepaintReward stores it for the button.
 */
#include "ui/screens/campaign/rewards/campaign_reward_popups.h"

#include "foundation/objects/object_extensions.h"
#include "foundation/settings/gameplay_settings.h"
#include "foundation/settings/interface_settings.h"
#include "platform/core/log.h"
#include "schema/types/campaign.h"
#include "schema/types/prefabs.h"
#include "server/config/remote_prefabs_manager.h"
#include "ui/widgets/car_labels/car_slot.h"
#include "ui/widgets/reward_cells/reward_cells.h"

namespace zr {

template struct Registered<CampaignChapterRewardView>;
template struct Registered<CampaignTierRewardView>;
template struct Registered<CampaignChapterRewardPopup>;
template struct Registered<CampaignTierRewardPopup>;

using schema::CampaignProgressRewardType;

namespace {

// Fills the fields common to both models through their base type; each helper then adds its own.
void FillReward(CampaignRewardViewModel& model, const CampaignRewardSequence::HotReward& reward,
                std::function<void()> onClaim) {
  model.onClaim = std::move(onClaim);
  model.reward = reward.reward;
  model.dropItemType = reward.dropItemType;
  model.rewardType = reward.rewardType;
  model.isSkin = reward.IsSkin();
}

}  // namespace

// --- both ---

void CampaignRewardView::OnEnabled() { _buttonClaim->onClick.Add(this, &CampaignRewardView::OnClaimPressed); }

// Pairs with OnEnabled, which adds the handler each time. Without the removal, enabling the view
// twice would make one press claim twice. The button is checked because it can be gone by now.
void CampaignRewardView::OnDisabled() {
  if (_buttonClaim) _buttonClaim->onClick.RemoveAll();
}

void CampaignRewardView::OnClaimPressed() {
  // A copy, because the claim may repaint this view.
  if (const std::function<void()> onClaim = _onClaim) onClaim();
}

// Picks the holder by drop type, and at most one of the three is active. Universal parts share the
// currency holder, whereas upgrade parts have their own.
void CampaignRewardView::RepaintReward(const CampaignRewardViewModel& model) {
  // Stored before the type is looked at, so the claim button works even for a reward that cannot
  // be drawn.
  _onClaim = model.onClaim;
  const bool isCar = model.dropItemType == DropType::Car,
             isParts = model.dropItemType == DropType::UpgradePart;
  const bool isCurrency =
      model.dropItemType == DropType::Currency || model.dropItemType == DropType::UniversalPart;
  SetActiveSafe(_backgroundCar, isCar);
  // Depends on the car alone, so an unsupported type gets this background with all holders hidden,
  // and the error below is logged.
  SetActiveSafe(_backgroundResource, !isCar);
  SetActiveSafe(_currencyHolder, isCurrency);
  SetActiveSafe(_carPartsHolder, isParts);
  SetActiveSafe(_carStateHolder, isCar);
  // Independent of the drop type: the label can go with whichever holder is shown.
  SetActiveSafe(_skinLabel, model.isSkin);

  // The same three flags that chose the holder choose what to fill, so a hidden holder is not
  // touched.
  if (isCurrency)
    _currencyHolder->Set(model.reward, false);
  else if (isParts)
    _carPartsHolder->Set(model.reward, false);
  else if (isCar)
    _carSlot->Set(model.reward);
  else
    LogError("CampaignChapterRewardView: Unsupported reward type: {0}", model.dropItemType);
}

void CampaignRewardView::Describe(FieldTable& table) {
  using Self = CampaignRewardView;
  table.Field("backgroundCar", &Self::_backgroundCar).Field("backgroundResource", &Self::_backgroundResource);
  table.Field("buttonClaim", &Self::_buttonClaim).Field("currencyHolder", &Self::_currencyHolder);
  table.Field("carPartsHolder", &Self::_carPartsHolder).Field("carStateHolder", &Self::_carStateHolder);
  table.Field("carSlot", &Self::_carSlot).Field("skinLabel", &Self::_skinLabel);
}

// --- a chapter's reward ---

void CampaignChapterRewardViewModelHelper::UpdateModel(CampaignChapterRewardViewModel& model,
                                                       const CampaignRewardSequence::HotReward& reward,
                                                       std::function<void()> onClaim) {
  FillReward(model, reward, std::move(onClaim));
  model.isStarReward = reward.IsRewardForStar();
  model.taskTargetCount = reward.taskTargetCount;
}

void CampaignChapterRewardView::Repaint(const CampaignChapterRewardViewModel& model) {
  // A star reward overrides its reward type. If isStarReward is true, each of these tests is
  // false, even when rewardType is chapter_complete, and the task subtitle with the star icon is
  // shown.
  const auto isFor = [&](CampaignProgressRewardType type) {
    return !model.isStarReward && model.rewardType == type;
  };
  const bool isForChapter = isFor(CampaignProgressRewardType::chapter_complete);
  SetActiveSafe(_subtitleChapterComplete, isForChapter);
  // The opposite of the line before, so one subtitle is always shown. A reward type without an
  // icon of its own gets the task subtitle with no icon.
  SetActiveSafe(_subtitleTaskComplete, !isForChapter);
  SetActiveSafe(_subtitleTaskIconStar, model.isStarReward);
  SetActiveSafe(_subtitleTaskIconHidden, isFor(CampaignProgressRewardType::all_hidden));
  SetActiveSafe(_subtitleTaskIconTrick, isFor(CampaignProgressRewardType::all_tricks));
  // Set in either case; for a completed chapter the text lies under the hidden task subtitle.
  _subtitleTaskLabel->SetText(model.taskTargetCount);
  RepaintReward(model);
}

void CampaignChapterRewardView::Describe(FieldTable& table) {
  using Self = CampaignChapterRewardView;
  // Called first to add the shared fields. Without it the background, claim button and holders
  // would be missing from this view's table.
  CampaignRewardView::Describe(table);
  table.Field("subtitleChapterComplete", &Self::_subtitleChapterComplete);
  table.Field("subtitleTaskComplete", &Self::_subtitleTaskComplete);
  table.Field("subtitleTaskLabel", &Self::_subtitleTaskLabel);
  table.Field("subtitleTaskIconStar", &Self::_subtitleTaskIconStar);
  table.Field("subtitleTaskIconHidden", &Self::_subtitleTaskIconHidden);
  table.Field("subtitleTaskIconTrick", &Self::_subtitleTaskIconTrick);
}

// Init runs on each update, ahead of the base class's step, and OnDisabled calls Reset on the same
// view.
void CampaignChapterRewardPopup::UpdateView() {
  _view->Init();
  CampaignRewardPopup::UpdateView();
}

void CampaignChapterRewardPopup::OnDisabled() {
  if (_view) _view->Reset();
}

// --- a tier's reward ---

void CampaignTierRewardViewModelHelper::UpdateModel(CampaignTierRewardViewModel& model,
                                                    const CampaignRewardSequence::HotReward& reward,
                                                    std::function<void()> onClaim) {
  FillReward(model, reward, std::move(onClaim));
  model.carTier = reward.tier;
  model.tierProgressPercent = GetTierTargetProgress(reward.rewardType);
}

// Finds the share of a tier's progress at which this reward is given. Just the first settings
// entry is read: tier_progress_2, for example, returns its tierProgressSecondRewardPercent. The
// result is 0 both for missing settings, which are logged, and for other reward types, which are
// not.
int CampaignTierRewardViewModelHelper::GetTierTargetProgress(CampaignProgressRewardType rewardType) {
  const auto& settings = RemotePrefabsManager::Prefabs().campaignProgressSettings;
  if (settings.empty()) {
    LogError("CampaignProgressSettings prefab is null or empty!");
    return 0;
  }

  switch (rewardType) {
    case CampaignProgressRewardType::tier_progress_1: return *settings[0]->tierProgressFirstRewardPercent;
    case CampaignProgressRewardType::tier_progress_2: return *settings[0]->tierProgressSecondRewardPercent;
    case CampaignProgressRewardType::tier_progress_3: return *settings[0]->tierProgressThirdRewardPercent;
    default: return 0;
  }
}

void CampaignTierRewardView::Repaint(const CampaignTierRewardViewModel& model) {
  RepaintReward(model);
  // The label takes two values, the tier's name and the percentage. Tier3 at 50 passes the hard
  // tier's name and 50.
  _tierDifficultyLabel->SetText(GetTierName(model.carTier), model.tierProgressPercent);
  _tierDifficultyImage->color = GetTierColor(model.carTier);
}

// None is treated as the first tier. A value outside the enumerators listed gives an empty name,
// though GetTierColor still returns the easy colour for it.
std::string CampaignTierRewardView::GetTierName(schema::CarTier tier) {
  const auto& texts = GameplaySettings::AdditionalLocalized();
  switch (tier) {
    case schema::CarTier::None:
    case schema::CarTier::Tier1: return Localize(texts.campaignTierEasy);
    case schema::CarTier::Tier2: return Localize(texts.campaignTierMedium);
    case schema::CarTier::Tier3: return Localize(texts.campaignTierHard);
    case schema::CarTier::Tier4: return Localize(texts.campaignTierExpert);
    case schema::CarTier::Tier5: return Localize(texts.campaignTierLegend);
    default: return {};
  }
}

// Not static like GetTierName, because the colours are fields of the view. The default covers None
// and Tier1 as well as unknown values.
Color CampaignTierRewardView::GetTierColor(schema::CarTier tier) const {
  switch (tier) {
    case schema::CarTier::Tier2: return _mediumTierColor;
    case schema::CarTier::Tier3: return _hardTierColor;
    case schema::CarTier::Tier4: return _expertTierColor;
    case schema::CarTier::Tier5: return _legendTierColor;
    default: return _easyTierColor;
  }
}

void CampaignTierRewardView::Describe(FieldTable& table) {
  using Self = CampaignTierRewardView;
  // As in the chapter's view, the shared fields have to be added by the base class before this
  // view's own.
  CampaignRewardView::Describe(table);
  table.Field("tierDifficultyLabel", &Self::_tierDifficultyLabel);
  table.Field("tierDifficultyImage", &Self::_tierDifficultyImage)
      .Field("easyTierColor", &Self::_easyTierColor);
  table.Field("mediumTierColor", &Self::_mediumTierColor).Field("hardTierColor", &Self::_hardTierColor);
  table.Field("expertTierColor", &Self::_expertTierColor).Field("legendTierColor", &Self::_legendTierColor);
}

}  // namespace zr
