/*
 * Fills one achievement row and handles the collection of its prizes. SetAchievement paints the
 * row and stores the achievement's id, and CollectPrizes later finds the achievement by that id.
 * The server's answer either hands out the prizes or brings the row back to its state before the
 * tap.
 */
#include "ui/screens/garage/cards/achievement_record.h"

#include "foundation/localization/localization.h"
#include "meta/achievements/achievement_controller.h"
#include "meta/rewards/drop_items_info.h"
#include "schema/types/achievements.h"
#include "server/calls/shop_calls.h"
#include "server/facade/behind_wait_popup.h"
#include "ui/widgets/display/optional_parts.h"

namespace zr {

template struct Registered<AchievementRecord>;

void AchievementRecord::SetAchievement(const Achievement& achievement) {
  const schema::AchievementPrefab& data = achievement.Data();
  const int coins = DropItemsInfo::GetCurrencyDrop(*data.dropItemsIds).vaziruru;
  achievementId = achievement.Id();
  title->text = Localize(data.name);
  description->text = Localize(data.description);
  // The count is capped at the goal, so 12 steps towards 10 read "10 / 10".
  progressValue->text = Format("{0} / {1}", std::min(achievement.Current(), *data.count), *data.count);
  progress->fillAmount = achievement.Progress();
  coinsValue->text = std::to_string(coins);
  SetActiveSafe(coinsValue, coins > 0);
  SetActiveSafe(collectPrizes, achievement.CanBeCollected());
  prizeLabel->SetActive(!achievement.CanBeCollected());
}

// The achievement counts as collected only once the server has paid its prizes. After a failure the button comes back.
void AchievementRecord::CollectPrizes() {
  // The button goes before the request is sent, so a second tap can't ask for the same prizes
  // while the first is on its way.
  SetActiveSafe(collectPrizes, false);
  const auto achievement = AchievementController::Instance()->GetAchievementById(achievementId);
  const ItemList prizes = achievement ? achievement->GetPrizes() : ItemList();
  // An achievement that isn't found gives an empty list too, so the callbacks below can use the
  // pointer unchecked.
  if (prizes.empty()) return;
  BehindWaitPopup(server::AddOneTimeReward(achievementId))
      .OnResult([achievement, prizes] {
        DropItemsInfo::DropSimpleItemsAndLuanch(prizes);
        achievement->SetupCollected();
      })
      .OnError(this, [this, achievement] {
        // The row may show another achievement by the time the failure arrives, and then it must
        // not be painted over.
        if (achievement->Id() == achievementId) SetAchievement(*achievement);
      });
}

void AchievementRecord::Describe(FieldTable& table) {
  using T = AchievementRecord;
  table.Field("title", &T::title)
      .Field("description", &T::description)
      .Field("progressValue", &T::progressValue);
  table.Field("progress", &T::progress)
      .Field("coinsValue", &T::coinsValue)
      .Field("expValue", &T::expValue, "none");
  table.Field("prizeLabel", &T::prizeLabel).Field("collectPrizes", &T::collectPrizes);
}

}  // namespace zr
