/*
 * Turns a tap during a lesson into a claimed reward. The trophy road's item lifts the first
 * claimable reward above the rest of the screen, lays a tap catcher and a marker over it, and on
 * the tap claims it, undoes the lifting and reports its step as finished. The vehicle box's item
 * sends the server a request for a one-time reward and opens the box only when the answer arrives.
 * Both can be switched on repeatedly, because SetActive begins by taking away the handler of an
 * earlier call.
 */
#include "ui/tutorial/items/reward_items.h"

#include <algorithm>

#include "foundation/objects/object_extensions.h"
#include "meta/lootboxes/lootbox_service.h"
#include "meta/registry/services_manager.h"
#include "platform/canvas/canvas.h"
#include "platform/controls/button.h"
#include "platform/core/log.h"
#include "schema/find_record.h"
#include "schema/types/leagues.h"
#include "schema/types/prefabs.h"
#include "server/calls/shop_calls.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/profile/profile.h"
#include "ui/screens/garage/menu/garage_screen.h"
#include "ui/screens/profile/road/roadmap_reward.h"
#include "ui/screens/shop/shop_screen_with_tabs.h"
#include "ui/screens/unpack/screen/unpack_screen.h"
#include "ui/tutorial/scripted/hints/tutorial_tap_receiver.h"

namespace zr {

template struct Registered<DynamicTutorialUITrophyRewardItem>;
template struct Registered<DynamicTutorialUIVehicleBox>;

namespace {

// An existing canvas is used again, so lifting the same object twice changes only its order. The
// order counts only together with overrideSorting, which is the flag that Lower takes back.
void GiveOwnLayer(SceneObject& object, int sortingOrder) {
  Canvas& canvas = *GetOrCreate<Canvas>(object.Get<AnchoredRect>());
  canvas.overrideSorting = true;
  canvas.sortingOrder = sortingOrder;
}

// An unknown id gives an empty list, which OnClick takes to mean that there is no car to ask
// about.
ItemList OneTimeRewardPool(const std::string& id) {
  const auto group =
      FindRecord(RemotePrefabsManager::Prefabs().oneTimeRewards, &schema::TLeagueRewardGroup::id, id);
  return group ? *group->rewardPool : ItemList();
}

ShopItemCost::Drops AsOneBox(const ItemList& items) {
  const auto box = std::make_shared<schema::TItems>();
  box->ids = items;
  return {box};
}

// The tutorial's popup lies over the shop, which therefore only leaves the stack.
void LeaveShopForGarage() {
  ShopScreenWithTabs::Hide();
  GarageScreen::Show();
}

}  // namespace

// --- the trophy road ---

void DynamicTutorialUITrophyRewardItem::SetActive(bool state) {
  // Comes before the search, which replaces _rewardItem: the reward of an earlier activation has
  // to get its old layer back while it is still known.
  Lower();
  if (!state || !FindRewardItem()) return;
  if (_rewardItem->RewardWasTaken())
    return LogInfo("TUTOR: DynamicTutorialUITrophyRewardItem: reward was already taken!");
  LogInfo("TUTOR: ========= DTTrophyItem Initialize ============");
  SetUpTapCatcher();
  SetUpMarker();
  SetUpReadyEffect();
}

// Takes the first match in the order of the children. Without a match _rewardItem becomes null, so
// a reward from an earlier step can't be claimed by mistake. A reward without an icon counts as
// not found.
bool DynamicTutorialUITrophyRewardItem::FindRewardItem() {
  const auto rewards = Object().GetAllInChildren<RoadmapReward>();
  const auto found = std::ranges::find_if(rewards, [](const auto& reward) { return reward->CanTake(); });
  _rewardItem = found == rewards.end() ? nullptr : *found;
  if (!_rewardItem)
    LogInfo(
        "TUTOR: DynamicTutorialUITrophyRewardItem: failed to initialize. RewardItem not found! Maybe tutor already "
        "completed or this could be an error.");
  else if (!_rewardItem->Icon())
    LogError("TUTOR: DynamicTutorialUITrophyRewardItem: failed to initialize. RewardItem.Icon is null!");
  return _rewardItem && _rewardItem->Icon();
}

// "Claim" stands above the reward, and whoever is asked to claim it taps there, too.
void DynamicTutorialUITrophyRewardItem::SetUpTapCatcher() {
  constexpr float claimMarkHeight = 70;  // canvas units
  SceneObject& reward = _rewardItem->Object();
  GiveOwnLayer(reward, _sortingOrder);
  _canvasObject = SceneObject::Create("tutorial", reward);
  // The negative inset lets the catcher reach 70 units past the reward's own edge.
  _canvasObject->Add<AnchoredRect>().Stretch(0, 0, 0, -claimMarkHeight);
  // With the default order of 29 the reward lies at 29, the catcher at 30 and the marker at 31.
  GiveOwnLayer(*_canvasObject, _sortingOrder + 1);
  _canvasObject->Add<Raycaster>();
  _canvasObject->Add<TutorialUITapReceiver>();
  TutorialUITapReceiver::onTap.Add(this, &DynamicTutorialUITrophyRewardItem::OnTap);
}

// The marker is optional. It becomes a child of the catcher, so destroying the catcher in Lower
// removes it as well.
void DynamicTutorialUITrophyRewardItem::SetUpMarker() {
  if (!_markerPrototype) return;
  _markerInstance = Copy(_markerPrototype, _canvasObject);
  GiveOwnLayer(*_markerInstance, _sortingOrder + 2);
}

void DynamicTutorialUITrophyRewardItem::SetUpReadyEffect() const {
  const Ref<SceneObject> effect = _rewardItem->ReadyFX();
  if (!effect) return;
  // Scale and position are set outright instead of being multiplied, so a second activation
  // doesn't enlarge the effect further.
  effect->SetLocalScale({1.5f, 1.5f, 1.5f});
  effect->SetLocalPosition({0.2f, 0.25f, 0});
}

// The road may have lost the reward since the step began; then the tap only finishes the step. The
// finish is reported last, so whoever reacts to it finds the catcher gone and the reward back in
// its layer.
void DynamicTutorialUITrophyRewardItem::OnTap() {
  if (_rewardItem) _rewardItem->TakeReward();
  TutorialUITapReceiver::Clear();
  Lower();
  InvokeOnFinish();
}

// Works at any time, also when nothing has been lifted. The handler has to go because onTap is
// shared by the whole class and not owned by this item.
void DynamicTutorialUITrophyRewardItem::Lower() {
  TutorialUITapReceiver::onTap.Remove(this, &DynamicTutorialUITrophyRewardItem::OnTap);
  if (const Ref<Canvas> layer = _rewardItem ? _rewardItem->Get<Canvas>() : nullptr)
    layer->overrideSorting = false;
  SetActiveSafe(_canvasObject, false);
  // The exchange empties the member, so the next call has nothing left to destroy.
  Destroy(std::exchange(_canvasObject, {}));
}

void DynamicTutorialUITrophyRewardItem::Describe(FieldTable& table) {
  DynamicTutorialUITaggedItem::Describe(table);
  table.Field("markerPrototype", &DynamicTutorialUITrophyRewardItem::_markerPrototype, "none");
  table.Field("sortingOrder", &DynamicTutorialUITrophyRewardItem::_sortingOrder);
}

// --- the vehicle box ---

void DynamicTutorialUIVehicleBox::SetActive(bool state) {
  // Without this a second activation would add OnClick again, and one tap would ask for the reward
  // twice.
  _button->onClick.RemoveAll();
  if (state) _button->onClick.Add(this, &DynamicTutorialUIVehicleBox::OnClick);
  // OnClick switches the button off, so each activation has to make it usable again.
  _button->interactable = true;
  SetActiveSafe(_button, state);
}

void DynamicTutorialUIVehicleBox::OnClick() {
  // The pool for players without the car must begin with that car: its first entry decides which
  // reward is due. If the pool is empty or the entry names no car, the choice falls on
  // _rewardWithoutCar.
  const ItemList withoutCar = OneTimeRewardPool(_rewardWithoutCar);
  const auto car = withoutCar.empty() ? std::nullopt : ParseEnum<schema::CarBaseId>(withoutCar.front());
  const std::string& rewardId = car && Profile::HasCar(*car) ? _rewardWithCar : _rewardWithoutCar;
  // Whichever it was, the box has been opened: its car would turn the second opening into the other reward.
  if (Profile::HasOneTimeReward(_rewardWithCar) || Profile::HasOneTimeReward(_rewardWithoutCar))
    return LeaveShopForGarage();
  // Stays off while the server is answering, so an impatient second tap sends no second request.
  _button->interactable = false;
  // The reward's pool is looked up as the request is sent and kept in the handler until the
  // answer. If the request fails, the player still gets back to the garage and isn't held in the
  // shop.
  server::AddOneTimeReward(rewardId)
      .OnResult(this,
                [rewards = OneTimeRewardPool(rewardId), withoutCar] {
                  // The first list is the reward that was asked for, the second is the pool for
                  // players without the car, whichever of the two was granted. At least one
                  // vehicle box must exist, as at(0) throws on an empty list.
                  UnpackScreen::OpenBox(ServicesManager::GetLootboxService()->VehicleBoxes().at(0), 1,
                                        AsOneBox(rewards), AsOneBox(withoutCar));
                })
      .OnError(this, [] { LeaveShopForGarage(); });
}

void DynamicTutorialUIVehicleBox::Describe(FieldTable& table) {
  using Self = DynamicTutorialUIVehicleBox;
  DynamicTutorialUITaggedItem::Describe(table);
  table.Field("button", &Self::_button);
  table.Field("rewardWithCar", &Self::_rewardWithCar).Field("rewardWithoutCar", &Self::_rewardWithoutCar);
}

}  // namespace zr
