/*
 * Shows one achievement of a chain in a row and lets the player collect its reward. SetAchievement
 * fills the row and SetState switches everything that depends on whether it can be collected.
 * Collect asks the game server for the reward; on success the row moves to the next achievement of
 * the chain, and on failure it stays as it is. The functions at the end order the achievements and
 * build whole lists of such rows.
 */
#include "ui/screens/collections/achievement_lists/achievement_list_item.h"

#include "foundation/containers/lists.h"
#include "foundation/localization/localization.h"
#include "foundation/objects/object_extensions.h"
#include "meta/achievements/achievement_controller.h"
#include "meta/rewards/drop_items_info.h"
#include "schema/types/achievements.h"
#include "server/calls/shop_calls.h"
#include "server/facade/behind_wait_popup.h"
#include "server/profile/profile.h"
#include "services/events/progress/analytic_event_objective.h"
#include "ui/framework/loading/icon_manager.h"
#include "ui/framework/rewards/rich_text.h"
#include "ui/framework/rewards/ui_helper.h"
#include "ui/screens/collections/achievement_lists/collections_screen.h"
#include "ui/screens/collections/common/collections_tab_view.h"
#include "ui/widgets/resources/item_movement_launcher.h"

namespace zr {

template struct Registered<AchievementListItem>;

namespace {

// Looks in the server's copy of the profile, so a reward counts as received once that copy lists
// it.
bool WasRewardReceived(const std::string& achievementId) {
  return Contains(*Profile::Server().achievementRewardReceived, achievementId);
}

}  // namespace

// Also used to move the row along its chain, so it has to replace everything that came from the
// earlier achievement. The argument must not be null.
void AchievementListItem::SetAchievement(std::shared_ptr<Achievement> achievement) {
  _achievement = std::move(achievement);
  _achievementId = _achievement->Id();
  const schema::AchievementPrefab& data = _achievement->Data();
  IconManager::GetAchievementIconAsync(*data.iconName, _icon);
  _nameLabel->text = Localize(data.name);

  _progressAmount = _achievement->Progress();
  SetState(!WasRewardReceived(_achievementId) && _achievement->Success());
  _progress->fillAmount = _progressAmount;
  _achievement->prevValue = _achievement->Current();
  _progressLabel->text = ProgressText::GetProgressText(_achievement->Current(), data.count, *data.units);

  const CoinsAndXp reward = GetCoinsAndXpCount(*_achievement);
  _rewardCoinsCount = reward.coins;
  _coins->text = std::to_string(reward.coins);
  _xpLabel->text = std::to_string(reward.xp);
}

// Keeps the glow, the done group and the button in step with the flag that Collect checks.
void AchievementListItem::SetState(bool canBeCollected) {
  _canBeCollected = canBeCollected;
  _progressGlow->SetActive(canBeCollected);
  _groupDone->SetActive(canBeCollected);
  _btnCollect->interactable = canBeCollected;
}

// Prizes name their coins as cash packs or as plain currency.
AchievementListItem::CoinsAndXp AchievementListItem::GetCoinsAndXpCount(const Achievement& achievement) {
  const ItemList prizes = achievement.GetPrizes();
  // Both sources are added: a cash pack of 300 and plain currency of 200 show as 500. The
  // experience isn't set and stays 0.
  return {.coins = DropItemsInfo::GetCountItemsFromDropByType(prizes, DropType::CashPack) +
                   Currencies::FromItemsList(prizes, true).vaziruru};
}

void AchievementListItem::OnEnabled() {
  UIHelper::SetAction(_btnCollect, this, [this] { Collect(); });
  // What can be collected may have changed while the row was off. A row that has no achievement
  // yet is skipped, as SetAchievement will set its state.
  if (_achievement && ScreenController::Instance().IsTop<CollectionsScreen>())
    SetState(!WasRewardReceived(_achievementId) && _achievement->CanBeCollected());
}

// The achievement counts as collected only once it is paid; after a failure the button can be pressed again.
void AchievementListItem::Collect() {
  // The second flag stops another press from asking for the same reward while the first request is
  // still open.
  if (!_canBeCollected || _waitToCollect) return;
  _btnAnimator->SetTrigger("Disabled");
  _animator->SetTrigger("collect");
  const std::shared_ptr<Achievement> achievement =
      AchievementController::Instance()->GetAchievementById(_achievementId);
  // The controller no longer knows this achievement, so there is nothing to ask the server for and
  // the row moves on at once.
  if (!achievement) return SwitchToNextLevelAchievement();

  constexpr auto objective = AnalyticEventObjective::ObjectiveType::Achievement;
  _waitToCollect = true;
  AnalyticEventObjective::CompleteBefore(objective, _achievementId);
  // Collecting empties the controller's list, so the row finds the chain's next link first.
  BehindWaitPopup(server::AddOneTimeReward(_achievementId))
      .OnResult(this, [this] { OnCollected(); })
      .OnResult([achievement] {
        // Holds the achievement itself and uses nothing of the row, which by now may already show
        // the next one.
        achievement->SetupCollected();
        AnalyticEventObjective::Complete(objective);
      })
      .OnError(this, [this] { _waitToCollect = false; });
}

void AchievementListItem::OnCollected() {
  // Read before the switch, which overwrites the field: if this reward is 500 and the next one
  // 1000, 500 coins must fly.
  const int coins = _rewardCoinsCount;
  SwitchToNextLevelAchievement();
  if (ScreenController::Instance().IsTop<CollectionsScreen>())
    LaunchFrom(*_rewardIcon, ItemMovementLauncher::GetCashString(schema::TCashType::Coin), coins, {});
}

void AchievementListItem::SwitchToNextLevelAchievement() {
  // Cleared first, so that the next achievement can be collected from the same row.
  _waitToCollect = false;
  if (std::shared_ptr<Achievement> next =
          AchievementController::Instance()->GetNextLevelAchievement(*_achievement)) {
    SetAchievement(std::move(next));
  } else {
    // The end of the chain: the row keeps showing its last achievement, without a button.
    SetActiveSafe(_btnCollect, false);
    SetState(false);
  }
}

void AchievementListItem::Describe(FieldTable& table) {
  using T = AchievementListItem;
  table.Field("icon", &T::_icon).Field("nameLabel", &T::_nameLabel).Field("progress", &T::_progress);
  table.Field("progressLabel", &T::_progressLabel).Field("groupDone", &T::_groupDone);
  table.Field("background", &T::_background, "none").Field("backgroundDone", &T::_backgroundDone, "none");
  table.Field("coins", &T::_coins).Field("btnCollect", &T::_btnCollect);
  table.Field("btnAnimator", &T::_btnAnimator).Field("rewardIcon", &T::_rewardIcon);
  table.Field("animator", &T::_animator).Field("progressGlow", &T::_progressGlow);
  table.Field("xpLabel", &T::_xpLabel).Field("fillSpeed", &T::_fillSpeed);
}

ChainAchievements ActiveAchievementsReachedFirst() {
  ChainAchievements achievements = AchievementController::Instance()->GetActivateAchievementList();
  // Moves those already reached to the front and keeps the order within both groups: with B and D
  // reached, A B C D becomes B D A C.
  std::ranges::stable_partition(achievements, &Achievement::Success);
  return achievements;
}

void RebuildAchievementRows(std::vector<Ref<AchievementListItem>>& rows, Ref<AchievementListItem> prototype,
                            const ChainAchievements& achievements, const Living* owner,
                            const std::function<void()>& onCollect) {
  // The old rows go first, so references to them must not be used after this call.
  DestroyAndClear(rows);
  for (const std::shared_ptr<Achievement>& achievement : achievements) {
    const Ref<AchievementListItem> row = rows.emplace_back(Copy(prototype, prototype->Object().Parent()));
    // Filled before it is switched on, so that the prototype's own content is never seen.
    row->SetAchievement(achievement);
    row->Object().SetActive(true);
    row->onCollect.Add(owner, onCollect);
  }
}

}  // namespace zr
