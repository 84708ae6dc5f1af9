/*
 * Paints one difficulty card and wires its buttons. Repaint fills in the texts, the lock state and
 * the reward counts, then starts a routine that writes the tooltips over the following frames. The
 * lock state may be painted twice: locked at once, and unlocked after a delay if the card is to
 * animate. Texts, states and handlers are replaced at each repaint, so one card can show different
 * difficulties in turn.
 */
#include "ui/screens/daily_cards/daily_difficulty_view.h"

#include <algorithm>

#include "foundation/localization/localization.h"
#include "foundation/objects/object_extensions.h"
#include "foundation/settings/gameplay_settings.h"
#include "foundation/settings/interface_settings.h"
#include "foundation/time/coroutine_starter.h"
#include "meta/upgrades/upgrade_manager.h"
#include "platform/canvas/text/label.h"
#include "platform/controls/button.h"
#include "platform/controls/toggle.h"
#include "ui/framework/loading/icon_manager.h"
#include "ui/widgets/display/optional_parts.h"
#include "ui/widgets/kit/collections_shield.h"

namespace zr {

template struct Registered<DailyChallangeDifficultyView>;

void DailyChallangeDifficultyView::Repaint(const DifficultyViewModel& model, Action onCollectionBonusesInfo,
                                           Action onLockedClick, Action onClick) {
  // Has to precede the check of IsActiveAndEnabled below and the delayed unlock, which is started
  // on this component.
  Object().SetActive(true);
  _nameLabel->text = model.name;
  _mayDropLabel->text = model.mayDrop;
  RepaintAvailableState(model);
  IconManager::GetCampaignGoalIconAsync(model.icon, IconInto(_icon));
  _goalNameLabel->text = model.goal;
  _accordion->SetIsOn(model.isSelected);
  _outlineFrame->SetActive(model.isSelected);

  for (const auto& [item, count] : {std::pair(&_factoryBlueprintsReward, model.factoryBlueprintCount),
                                    std::pair(&_advancedBlueprintsReward, model.advancedBlueprintCount),
                                    std::pair(&_prototypeBlueprintsReward, model.prototypeBlueprintCount)}) {
    item->root->SetActive(count > 0);
    item->countLabel->text = std::to_string(count);
  }
  // Even now a parent may be inactive; the tooltips then keep their text until a later repaint.
  if (IsActiveAndEnabled()) StartRoutine(SetRewardsTooltipAsync());

  // Repaints reuse the card, so without this the handlers of earlier ones would pile up.
  _button->onClick.RemoveAll();
  // Goes by avaliable alone: during the unlock delay the card still looks locked but already takes
  // onClick. An empty action adds no handler.
  if (const Action& action = model.avaliable ? onClick : onLockedClick) _button->onClick.Add(this, action);
  _collectionBonusesInfoIcon->Init(std::move(onCollectionBonusesInfo));
  SetActiveSafe(_collectionBonusesInfoIcon, model.isSelected);
}

void DailyChallangeDifficultyView::RepaintAvailableState(const DifficultyViewModel& model) {
  _unlocking.Stop();  // the card may have shown another difficulty
  _unlockFxAnimation->SetActive(false);
  // A card with avaliable and animateUnlock both true is painted locked first and, after 0.8
  // seconds by default, unlocked along with the effect.
  RepaintAvailableState(model.avaliable && !model.animateUnlock);
  if (!model.animateUnlock) return;
  _unlocking = CoroutineStarter::InvokeAfterDelay(this, _unlockFxAnimationDelaySeconds, [this] {
    _unlockFxAnimation->SetActive(true);
    RepaintAvailableState(true);
  });
}

// Touches colours and icons alone, so the delayed unlock can call it without a model.
void DailyChallangeDifficultyView::RepaintAvailableState(bool available) {
  _nameLabel->color = available ? _nameEnabledColor : _nameDisabledColor;
  _goalLabel->color = available ? _goalEnabledColor : _goalDisabledColor;
  _nameBackImage->color = available ? _nameEnabledBackColor : _nameDisabledBackColor;
  _goalBackImage->color = available ? _goalEnabledBackColor : _goalDisabledBackColor;
  _lockIcon->SetActive(!available);
  _goalIcon->SetActive(available);
}

Routine DailyChallangeDifficultyView::SetRewardsTooltipAsync() {
  using enum schema::TierBlueprint;
  const Blueprints factory = {Tier1Factory, Tier2Factory, Tier3Factory, Tier4Factory, Tier5Factory};
  const Blueprints advanced = {Tier1Advanced, Tier2Advanced, Tier3Advanced, Tier4Advanced, Tier5Advanced};
  const Blueprints prototype = {Tier1Prototype, Tier2Prototype, Tier3Prototype, Tier4Prototype,
                                Tier5Prototype};
  using enum schema::TierBlueprintType;
  // The grades run one after another: with five blueprints each and a frame per blueprint, the
  // last label is set some 15 frames after the start. The texts don't depend on the model.
  co_await SetRewardTooltipDesc(Factory, factory, _factoryBlueprintsReward.tooltipDescLabel);
  co_await SetRewardTooltipDesc(Advanced, advanced, _advancedBlueprintsReward.tooltipDescLabel);
  co_await SetRewardTooltipDesc(Prototype, prototype, _prototypeBlueprintsReward.tooltipDescLabel);
}

// Merges the level ranges of one grade's blueprints and writes the result to the label. The group
// and the label are taken by value, as a coroutine keeps its own copies of such parameters while
// it is suspended.
Routine DailyChallangeDifficultyView::SetRewardTooltipDesc(schema::TierBlueprintType grade, Blueprints group,
                                                           Ref<Label> label) {
  // -1 marks that no range has been found yet.
  LevelsRange levels{-1, -1};
  for (const schema::TierBlueprint blueprint : group) {
    const LevelsRange used =
        UpgradeManager::TryFindResourceLevelsRange(EnumOf<schema::TierBlueprint>(), ToText(blueprint));
    // A blueprint whose max is 0 or less is passed over. Ranges 1 to 5 and 4 to 9 join into 1 to
    // 9.
    if (used.max > 0)
      levels = {levels.min < 0 ? used.min : std::min(levels.min, used.min), std::max(levels.max, used.max)};
    // Spreads the lookups over frames instead of doing them all in one.
    co_await NextFrame();
  }
  label->text = Format(Localize(GameplaySettings::AdditionalLocalized().blueprintsDesc),
                       Localize(UpgradeManager::Instance()->tierBlueprintToLocale.prefix + ToText(grade)), "",
                       levels.min, levels.max);
}

void DailyChallangeDifficultyView::RewardItem::Describe(FieldTable& table) {
  table.Field("root", &RewardItem::root);
  table.Field("countLabel", &RewardItem::countLabel);
  table.Field("tooltipDescLabel", &RewardItem::tooltipDescLabel);
}

// _unlocking is left out, as it is state that a repaint creates.
void DailyChallangeDifficultyView::Describe(FieldTable& table) {
  using View = DailyChallangeDifficultyView;
  table.Field("nameLabel", &View::_nameLabel);
  table.Field("goalLabel", &View::_goalLabel);
  table.Field("nameBackImage", &View::_nameBackImage);
  table.Field("goalBackImage", &View::_goalBackImage);
  table.Field("lockIcon", &View::_lockIcon);
  table.Field("goalIcon", &View::_goalIcon);
  table.Field("mayDropLabel", &View::_mayDropLabel);
  table.Field("icon", &View::_icon);
  table.Field("goalNameLabel", &View::_goalNameLabel);
  table.Field("button", &View::_button);
  table.Field("outlineFrame", &View::_outlineFrame);
  table.Field("accordion", &View::_accordion);
  table.Field("collectionBonusesInfoIcon", &View::_collectionBonusesInfoIcon);
  table.Field("factoryBlueprintsReward", &View::_factoryBlueprintsReward);
  table.Field("advancedBlueprintsReward", &View::_advancedBlueprintsReward);
  table.Field("prototypeBlueprintsReward", &View::_prototypeBlueprintsReward);
  table.Field("goalEnabledColor", &View::_goalEnabledColor);
  table.Field("goalDisabledColor", &View::_goalDisabledColor);
  table.Field("nameEnabledColor", &View::_nameEnabledColor);
  table.Field("nameDisabledColor", &View::_nameDisabledColor);
  table.Field("nameEnabledBackColor", &View::_nameEnabledBackColor);
  table.Field("nameDisabledBackColor", &View::_nameDisabledBackColor);
  table.Field("goalEnabledBackColor", &View::_goalEnabledBackColor);
  table.Field("goalDisabledBackColor", &View::_goalDisabledBackColor);
  table.Field("unlockFxAnimation", &View::_unlockFxAnimation);
  table.Field("unlockFxAnimationDelaySeconds", &View::_unlockFxAnimationDelaySeconds);
}

}  // namespace zr
