/*
 * Shows one reward of the road and carries out its claim. Setup stores the milestone and paints
 * its state, while Repaint fills in the picture and amount. TakeReward sends the claim, and on
 * success OnClaimed repaints from the profile, plays the effects and opens further screens. A view
 * that shows a league has no milestone data, so it can't be claimed.
 */
#include "ui/screens/profile/road/roadmap_reward.h"

#include "foundation/localization/localization.h"
#include "foundation/objects/object_extensions.h"
#include "foundation/text/reward_strings.h"
#include "foundation/upward/tutorial_state.h"
#include "meta/leagues/trophy_road.h"
#include "meta/rewards/drop_items_info.h"
#include "platform/canvas/canvas.h"
#include "platform/core/log.h"
#include "schema/types/lootboxes.h"
#include "schema/types/prefabs.h"
#include "schema/types/progress_calls.h"
#include "server/calls/league_calls.h"
#include "server/cars/car_info.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/profile/profile.h"
#include "server/upward/reward_screens.h"
#include "services/events/progress/analytic_event_content_unlock.h"
#include "ui/framework/loading/icon_manager.h"
#include "ui/framework/loading/ui_grayscale.h"
#include "ui/framework/popups/wait_popup_screen.h"
#include "ui/screens/garage/car_list/car_list_service.h"
#include "ui/screens/profile/profile_screen.h"
#include "ui/upward/lootbox_screens.h"
#include "ui/widgets/resources/item_movement_launcher.h"
#include "ui/widgets/resources/resource_icons.h"
#include "ui/widgets/reward_views/upgrade_part_rewards.h"

namespace zr {

void RoadmapRewardFX::Describe(FieldTable& table) {
  table.Field("idleFX", &RoadmapRewardFX::_idleFX);
  table.Field("readyFX", &RoadmapRewardFX::_readyFX);
  table.Field("collectFX", &RoadmapRewardFX::_collectFX);
}
template struct Registered<RoadmapRewardFX>;

// Switches the claim effect off with the view, so it isn't still on when the view is enabled
// again.
void RoadmapRewardFX::OnDisabled() { SetActiveSafe(_collectFX, false); }

void RoadmapReward::Describe(FieldTable& table) {
  table.Field("icon", &RoadmapReward::icon, "none");
  table.Field("label", &RoadmapReward::label, "none");
  table.Field("rewardTakenIcon", &RoadmapReward::rewardTakenIcon, "none");
  table.Field("upgradePart", &RoadmapReward::upgradePart, "none");
  table.Field("resourceIcon", &RoadmapReward::resourceIcon, "none");
  table.Field("rewardFX", &RoadmapReward::_rewardFX, "none");
  table.Field("readyFx", &RoadmapReward::_readyFx, "none");
  table.Field("rewardBkgIcon", &RoadmapReward::_rewardBkgIcon, "none");
}
template struct Registered<RoadmapReward>;

// The milestone passed on has only its trophies filled in, so the trophy count alone identifies a
// reward here.
bool RoadmapReward::RewardWasTaken(int trophies) {
  return TrophyRoad::IsRewardCollected({.trophy = trophies});
}

bool RoadmapReward::CanTake() const {
  return data && !RewardWasTaken() && TrophyRoad::WasReached(data->trophy);
}

std::optional<schema::CarBaseId> RoadmapReward::IsHaveRewardCar(
    const schema::TTrophyRoadMilestone& milestone) {
  const std::optional<schema::CarBaseId> car = TrophyRoad::GetAwardCar(milestone);
  return car && CarListService::IsHaveCar(*car) ? car : std::nullopt;
}

// --- showing ---

void RoadmapReward::Setup(std::shared_ptr<schema::TTrophyRoadMilestone> milestone) {
  // Must be set first and must not be null, as RepaintAvailability reads the trophies from it.
  data = std::move(milestone);
  RepaintAvailability();
}

// A car is tested first and gets a picture without an amount. An item that is neither a car nor a
// readable id with count leaves the view as it was.
void RoadmapReward::Repaint(const std::string& item) {
  if (CarInfo::IsCar(item)) {
    IconManager::GetCarIconAsync(item, icon);
  } else if (const std::optional<RewardItem> parsed = TryToParseIdCountString(item)) {
    ShowPicture(item, parsed->id, parsed->count);
    RepaintAmount(parsed->count);
  }
}

void RoadmapReward::ShowPicture(const std::string& item, const std::string& id, int count) {
  switch (DropItemsInfo::GetDropItemType(item)) {
    case DropType::Lootbox:
      // A lootbox is matched by the whole item string, not by the parsed id. Without a matching
      // template the icon keeps its picture.
      for (const auto& box : *RemotePrefabsManager::Prefabs().lootboxTemplates)
        if (*box->boxId == item) IconManager::GetLootboxIconAsync(box->iconId, icon);
      break;
    case DropType::UpgradePart:
      // Parts of a car model have a view of their own, which the layout must supply; other parts
      // use the resource icon if there is one.
      if (GetItemTypeByName(id) == UpgradePartType::CarModel)
        upgradePart->RepaintReward(id, count, false);
      else if (resourceIcon)
        resourceIcon->Repaint(id, count);
      break;
    case DropType::Currency:
      // Only a drop that comes down to a single currency gets a picture. The count goes along with
      // the type when the icon is requested.
      if (const auto cash = DropItemsInfo::GetOneCurrencyDrop(item).TryExtractSingleCurrency())
        IconManager::GetCurrencyIconAsync(ToText(cash->type), count,
                                          {this, [this](const zr::Icon& sprite) { icon->sprite = sprite; }});
      break;
    default: LogError("Unknown drop type::{0}", item);
  }
}

void RoadmapReward::RepaintAmount(int amount) {
  if (label) label->text = std::to_string(amount);
}

void RoadmapReward::RepaintLeague(const schema::League& league) {
  IconManager::GetLeagueIconAsync(league.id, icon);
  label->text = Localize(league.leagueName);
}

// The grey level sits on a component found upward from the picture, so everything that component
// governs changes too. A picture that the layout lacks is skipped.
void RoadmapReward::SetGrayscale(Ref<Component> component, float level) {
  if (!component) return;
  if (const auto grayscale = component->Object().GetInParents<UIGrayscale>(true))
    grayscale->SetGrayscale(level);
}

// Works only with a milestone set. A reward still ahead shows the idle effect, one that is reached
// but unclaimed the ready effect, and a claimed one neither. Grey is set in both directions, but
// alpha is only lowered: an unclaimed reward keeps the alpha its group has.
void RoadmapReward::RepaintAvailability() {
  constexpr float claimedAlpha = 0.9f, claimedGrey = 0.9f;
  const bool claimed = RewardWasTaken(), reached = TrophyRoad::WasReached(data->trophy);
  if (const auto group = claimed && icon ? icon->Object().GetInParents<CanvasGroup>(true) : nullptr)
    group->alpha = claimedAlpha;
  for (const Ref<Component>& picture : std::initializer_list<Ref<Component>>{icon, upgradePart, resourceIcon})
    SetGrayscale(picture, claimed ? claimedGrey : 0);
  if (_rewardFX) {
    _rewardFX->ShowIdleFX(!reached);
    _rewardFX->ShowReadyFX(reached && !claimed);
  }
  SetActiveSafe(rewardTakenIcon, claimed);
  SetActiveSafe(label, !claimed);
  if (_rewardBkgIcon) _rewardBkgIcon->Get<Image>()->SetEnabled(!claimed);
}

// --- claiming ---

void RoadmapReward::TakeReward() {
  constexpr float waitPopupDelay = 0.5f;  // seconds
  if (Tutorial().EnableTutorial() && RewardWasTaken())
    return onTakeReward.SafetyInvoke();  // its step waits for this
  // The flag stops a second tap from sending another claim while the first is under way.
  if (!CanTake() || _waiting) return;
  _waiting = true;
  // Called ahead of the request, while the profile still lacks the reward.
  AnalyticEventContentUnlock::BeforePickUpTrophyRoadReward();
  // The handlers that end the wait popup aren't bound to this object, unlike those that touch its
  // state, so closing the popup doesn't depend on the view.
  const auto send = [this](std::shared_ptr<WaitPopupScreen::Timeout> wait) {
    server::GetTrophyRoadReward({.trophyRoadMilestone = data->trophy})
        .OnResult([wait] { wait->Done(); })
        .OnResult(this,
                  [this](const schema::TGetTrophyRoadRewardResponse& reply) {
                    // With any other code nothing is repainted and no listener is told; the reward
                    // can be tapped again once the flag is cleared.
                    if (reply.code == schema::TGetTrophyRoadRewardResult::success) OnClaimed(reply);
                  })
        .OnError([wait](const std::exception& error) {
          LogError("{0}", error.what());
          wait->Done();
        })
        .OnComplete(this, [this] { _waiting = false; });
  };
  WaitPopupScreen::TimeoutAware(send, waitPopupDelay);
}

// The profile has the reward by now.
void RoadmapReward::OnClaimed(const schema::TGetTrophyRoadRewardResponse& reply) {
  // With an instant box waiting, a different event is sent, since the box is opened only at the
  // end of this method.
  if (Profile::Server().lootboxInventory->instantBoxes.empty())
    AnalyticEventContentUnlock::PickUpTrophyRoadReward(*data);
  else
    AnalyticEventContentUnlock::BeforePickUpTrophyRoadLootbox();
  // Reads the claimed state back from the profile, so it would change nothing if called before the
  // profile is updated.
  RepaintAvailability();
  if (_rewardFX) _rewardFX->ShowCollectFX();

  // The flying amounts come from what the milestone names, not from the reply. Only coins and
  // gears fly, starting at the icon or, without one, at this object.
  const Currencies amounts = DropItemsInfo::GetCurrencyDrop(data->awardItemIds);
  for (const schema::TCashType type : {schema::TCashType::Coin, schema::TCashType::Gear})
    if (const int amount = amounts.GetByCashType(type); amount > 0)
      ItemMovementLauncher::Launch<ProfileScreen>(icon ? icon->Object() : Object(), type, amount, {});
  // In place of a second car, or of parts that the car can't use, came what the road hasn't named.
  if (*reply.rewards != *data->awardItemIds) Upward<RewardScreens>::Get().Open({.rewards = reply.rewards});
  // One notification serves all rewards and doesn't say which was taken. Listeners hear of it
  // before the box opens.
  onTakeReward.SafetyInvoke();
  Upward<LootboxScreens>::Get().OpenIfHaveInstantBox(false);
}

}  // namespace zr
