/*
 * Turns a list of reward strings into cells and lets the player collect them once. Open stores the
 * rewards and the callback on the screen before it is shown, because OnShow paints from these
 * fields. Repaint replaces the old cells with what CreateCell makes of each string. The collect
 * button and the back key both end in OnCollectPressed, which runs the callback, hides the screen
 * and then goes on to the boxes.
 */
#include "ui/screens/global_events/seasonal/halloween_reward_sequence_screen.h"

#include "foundation/localization/localization.h"
#include "foundation/objects/object_extensions.h"
#include "meta/rewards/drop_items_info.h"
#include "platform/controls/button.h"
#include "ui/screens/boxes/opening/lootbox_opening_screen.h"
#include "ui/widgets/reward_views/currency_reward.h"
#include "ui/widgets/reward_views/reward_item_views.h"
#include "ui/widgets/reward_views/upgrade_part_rewards.h"

namespace zr {

template struct Registered<HalloweenRewardSequenceScreen>;

Ref<HalloweenRewardSequenceScreen> HalloweenRewardSequenceScreen::Open(std::vector<std::string> rewards,
                                                                       std::function<void()> onCollected) {
  const auto screen = ScreenController::Instance().GetScreen<HalloweenRewardSequenceScreen>();
  screen->rewards = std::move(rewards);
  screen->onCollected = std::move(onCollected);
  screen->titleLabel->text = Localize(screen->congratsText);
  screen->receivedLabel->text = Localize(screen->receivedText);
  // OnShow paints a screen that is being opened. One that is already on top gets its new rewards
  // painted here instead.
  if (!ScreenController::Instance().IsTop<HalloweenRewardSequenceScreen>()) return SimpleScreen::Open();
  screen->Repaint();
  return screen;
}

void HalloweenRewardSequenceScreen::OnShow() {
  // Cleared first, so that a second showing without a hide between them does not leave two
  // handlers on the button.
  _collectBtn->onClick.RemoveAll();
  _collectBtn->onClick.Add(this, &HalloweenRewardSequenceScreen::OnCollectPressed);
  Repaint();
}

void HalloweenRewardSequenceScreen::OnHide() { _collectBtn->onClick.RemoveAll(); }

void HalloweenRewardSequenceScreen::Repaint() {
  SetActiveSafe(_cachedItems, false);
  DestroyAndClear(_cachedItems);
  for (const std::string& reward : rewards)
    if (const Ref<SceneObject> cell = CreateCell(reward)) _cachedItems.push_back(cell);
}

// Returns null for a reward that cannot be read, is of another type or is a currency that cannot
// be drawn. Repaint leaves such a reward out, but collecting is not affected.
Ref<SceneObject> HalloweenRewardSequenceScreen::CreateCell(const std::string& reward) {
  const auto shownCopy = [this](auto proto) {
    return InstantiateGroup(proto, 1, _rewardsHolder, true).front();
  };
  const std::optional<DropItem> item = DropItemsInfo::GetOneDropItemInfo(reward);
  if (!item) return {};
  if (item->type == DropType::Lootbox) {
    const auto cell = shownCopy(_lootboxProto);
    // If no box data is found, the copy is still shown, looking as the prototype does.
    if (const auto box =
            std::dynamic_pointer_cast<RewardItemLootboxData>(RewardItemData::GetRewardItem(item->id)))
      cell->Repaint(*box);
    return cell->Object();
  }
  if (item->type == DropType::UpgradePart) {
    const auto cell = shownCopy(_carUpgradePartProto);
    cell->RepaintReward(item->id, item->count, true);
    return cell->Object();
  }
  if (item->type != DropType::Currency || !UICurrencyReward::CanDraw(item->id)) return {};
  const auto cell = shownCopy(_currencyProto);
  cell->RepaintReward(item->id, item->count, false);
  return cell->Object();
}

void HalloweenRewardSequenceScreen::OnCollectPressed() {
  // The callback is taken out of the field before it runs, so a second press finds it empty. It
  // comes before the box loop, so that a profile it applies, as the one from
  // RouletteView::Completion does, is in place by then.
  if (const auto callback = std::exchange(onCollected, {})) callback();
  Hide();
  LootboxOpeningScreen::OpenIfHaveInstantBoxLoop();
}

void HalloweenRewardSequenceScreen::HandleBackPressed(OnComplete onComplete) {
  OnCollectPressed();
  if (onComplete) onComplete();
}

void HalloweenRewardSequenceScreen::Describe(FieldTable& table) {
  using Screen = HalloweenRewardSequenceScreen;
  BaseScreen::Describe(table);
  table.Field("collectBtn", &Screen::_collectBtn);
  table.Field("carUpgradePartProto", &Screen::_carUpgradePartProto);
  table.Field("currencyProto", &Screen::_currencyProto);
  table.Field("lootboxProto", &Screen::_lootboxProto);
  table.Field("rewardsHolder", &Screen::_rewardsHolder);
  table.Field("titleLabel", &Screen::titleLabel);
  table.Field("receivedLabel", &Screen::receivedLabel);
  table.Field("congratsText", &Screen::congratsText);
  table.Field("receivedText", &Screen::receivedText);
}

}  // namespace zr
