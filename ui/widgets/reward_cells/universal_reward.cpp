/*
 * Turns a reward string into something visible in two ways. UIUniversalReward picks a card
 * template by the reward's type, copies it into the holder and wraps the copy in a
 * UniversalRewardData, which works through the card's capability interfaces without knowing its
 * class. A later Set refills the card while the template stays the same and replaces it otherwise.
 * UnitedRewards makes no copies: it hides its displays and then shows the one that fits the id.
 */
#include "ui/widgets/reward_cells/universal_reward.h"

#include <stdexcept>

#include "foundation/text/reward_strings.h"
#include "meta/rewards/rewards_manager.h"
#include "platform/canvas/canvas.h"
#include "platform/core/log.h"
#include "ui/framework/loading/ui_grayscale.h"
#include "ui/framework/screens/button_effects.h"
#include "ui/widgets/resources/resource_icons.h"
#include "ui/widgets/reward_cells/car_parts.h"
#include "ui/widgets/reward_data/reward_item_data.h"

namespace zr {

template struct Registered<UIUniversalReward>;
template struct Registered<UnitedRewards>;

// The check for the capabilities comes before the card is shown or changed. The grey is then
// cleared, since a copy starts with whatever its template holds.
UniversalRewardData::UniversalRewardData(SceneObject& card)
    : _rewardCollected(card.Get<IDoable>()),
      _rewardLock(card.Get<ILockable>()),
      _reward(card.Get<IReward>()),
      _selectable(card.Get<ISelectable>()),
      _premium(card.Get<IPremium>()),
      _rewardObject(card) {
  if (!IsExist()) throw std::invalid_argument(Format("'{0}' is no reward card", card.name));
  card.SetActive(true);
  SetGrayscale(0, {}, {}, 1);
}

void UniversalRewardData::Set(const RewardState& state) {
  if (!IsExist()) return;
  // The marks come after the reward, so the state's values win over whatever a card's Set does to
  // them.
  _reward->Set(state.rewardId);
  _rewardLock->MarkLocked(state.locked);
  _selectable->MarkSelected(state.selected);
  _rewardCollected->MarkDone(state.collected);
  _premium->MarkPremium(state.premium);
  SetAlpha(state.alpha);
}

void UniversalRewardData::SetGrayscale(float grayscale, const Color& tint, const Color& tone,
                                       float brightness) {
  if (!_rewardObject) return;
  if (const auto grey = _rewardObject->Get<UIGrayscaleWithTint>())
    grey->SetGrayscale(grayscale, tint, tone, brightness);
}

void UniversalRewardData::SetAlpha(float alpha) {
  if (!_rewardObject) return;
  if (const auto group = _rewardObject->Get<CanvasGroup>()) group->alpha = alpha;
}

void UniversalRewardData::ActivateVfx(bool canCollect, bool exclusive) {
  const Ref<UIVfxHolder> vfx = _rewardObject ? _rewardObject->Get<UIVfxHolder>() : Ref<UIVfxHolder>();
  if (!vfx) return;
  vfx->VfxSetActive(UIVfxHolder::VfxTypes::ReadyToCollectReward, canCollect);
  vfx->VfxSetActive(UIVfxHolder::VfxTypes::ExclusiveReward, exclusive);
}

// Leaves an empty wrapper, so IsExist is false afterwards and Set does nothing. It also runs on a
// wrapper that was empty from the start, as when a slot is first filled.
void UniversalRewardData::Destroy() {
  SetActiveSafe(_rewardObject, false);
  // Qualified because the member of the same name hides the namespace's function.
  zr::Destroy(_rewardObject);
  *this = {};
}

void UIUniversalReward::Set(RewardState state) {
  // Overwrites the caller's alpha: with the default settings a locked card gets 0.8, an unlocked
  // one 1.
  state.alpha = state.locked ? _alphaLock : 1;
  const Ref<SceneObject> wanted = TemplateFor(state.rewardId);
  // Two currencies in a row share a template, so the card is refilled; a lootbox after a currency
  // needs a copy of another template. Comparing templates isn't enough, since two rewards without
  // one both give null, and a caller can destroy the card through Item().
  if (_rewardItem.IsExist() && wanted == _itemTemplate) {
    _rewardItem.Set(state);
  } else {
    _rewardItem.Destroy();
    _rewardItem = CreateRewardItem(state);
    _itemTemplate = wanted;
  }
  // ResetGrayTint reads _locked and tints the current card, so both have to be up to date before
  // it runs.
  _locked = state.locked;
  ResetGrayTint();
}

// Doesn't store the flag, so ResetGrayTint can return to the state of the last Set.
void UIUniversalReward::SetGrayTint(bool locked) {
  _rewardItem.SetGrayscale(locked ? _grayscale : 0, {}, _lockTone, locked ? _brightness : 1);
}

// Uses the state's alpha as given and adds no lock tint; Set takes care of both for the slot's own
// card. Other callers have to destroy the result themselves, for example with ClearItems, because
// the slot keeps no record of it.
UniversalRewardData UIUniversalReward::CreateRewardItem(const RewardState& state) {
  const Ref<SceneObject> card = TemplateFor(state.rewardId);
  if (!card) return {};
  UniversalRewardData item(*Copy(card, _rewardHolder));
  item.Set(state);
  return item;
}

std::vector<UniversalRewardData> UIUniversalReward::CreateRewardListItems(
    const std::vector<RewardState>& states) {
  std::vector<UniversalRewardData> items;
  // A reward without a card still adds an empty item, so the result at index i belongs to
  // states[i].
  for (const RewardState& state : states) items.push_back(CreateRewardItem(state));
  return items;
}

void UIUniversalReward::ClearItems(std::vector<UniversalRewardData>& items) {
  for (UniversalRewardData& item : items) item.Destroy();
  items.clear();
}

// An upgrade part is told apart by its part type, and a skin from a car by its item id. A drop
// type without a case gives null, and no card is made.
Ref<SceneObject> UIUniversalReward::TemplateFor(const std::string& rewardId) const {
  const UpgradePartType partType = GetItemTypeByName(rewardId, true);
  switch (DropItemsInfo::GetDropItemType(rewardId)) {
    case DropType::Currency: return _currencyReward;
    case DropType::UpgradePart:
      return partType == UpgradePartType::CarModel
                 ? _carPartsReward
                 : ByMaterialKind(partType, _classMaterialsReward, _blueprintsReward, _toolsReward);
    case DropType::Lootbox: return _lootboxReward;
    case DropType::Car:
      return RewardsManager::IsSkin(DropItemsInfo::GetItemId(rewardId)) ? _skinReward : _carReward;
    default: return {};
  }
}

void UIUniversalReward::Describe(FieldTable& table) {
  table.Field("carReward", &UIUniversalReward::_carReward);
  table.Field("carPartsReward", &UIUniversalReward::_carPartsReward);
  table.Field("currencyReward", &UIUniversalReward::_currencyReward);
  table.Field("classMaterialsReward", &UIUniversalReward::_classMaterialsReward);
  table.Field("blueprintsReward", &UIUniversalReward::_blueprintsReward);
  table.Field("toolsReward", &UIUniversalReward::_toolsReward);
  table.Field("lootboxReward", &UIUniversalReward::_lootboxReward);
  table.Field("skinReward", &UIUniversalReward::_skinReward);
  table.Field("rewardHolder", &UIUniversalReward::_rewardHolder);
  table.Field("lockTone", &UIUniversalReward::_lockTone);
  table.Field("grayscale", &UIUniversalReward::_grayscale);
  table.Field("brightness", &UIUniversalReward::_brightness);
  table.Field("alphaLock", &UIUniversalReward::_alphaLock);
}

void UnitedRewards::Set(const std::string& item) {
  if (const auto read = TryToParseIdCountString(item))
    Set(read->id, read->count);
  else
    DisableAllItems();
}

void UnitedRewards::Set(const std::string& id, int count) {
  // Hides the display of the previous reward; the branches below switch on at most one.
  DisableAllItems();
  _isSet = true;
  const DropType type = DropItemsInfo::GetDropItemType(id);
  const UpgradePartType partType = GetItemTypeByName(id);
  if (type == DropType::Currency) {
    SetActiveSafe(_currency, true);
    _currency->Set(id, count);
  } else if (id == "UVP") {  // parts that fit every car, the leagues' daily reward
    SetActiveSafe(_currency, true);
    // The id UVP with a count of 5 becomes the item string "UVP#5", from which the record is
    // built. This branch comes before the type check, which logs the remaining types other than
    // upgrade parts as unsupported.
    _currency->Set(RewardItemUVPData(Format("{0}#{1}", id, count)));
  } else if (type != DropType::UpgradePart) {
    LogError("Unsupported drop type({0})", id);
  } else if (partType == UpgradePartType::CarModel) {
    SetActiveSafe(_carParts, true);
    _carParts->Set(id, count);
  } else if (const auto material =
                 ByMaterialKind(partType, _classMaterialsIcon, _blueprintsIcon, _toolsIcon)) {
    SetActiveSafe(material, true);
    material->Repaint(id, count);
  }
}

void UnitedRewards::OnCreated() {
  // Hiding everything here after an earlier Set would wipe out the display it has just switched
  // on.
  if (!_isSet) DisableAllItems();
}

void UnitedRewards::DisableAllItems() {
  SetActiveSafe(
      std::vector<Ref<Component>>{_currency, _carParts, _classMaterialsIcon, _blueprintsIcon, _toolsIcon},
      false);
}

void UnitedRewards::Describe(FieldTable& table) {
  table.Field("currency", &UnitedRewards::_currency);
  table.Field("carParts", &UnitedRewards::_carParts);
  table.Field("classMaterialsIcon", &UnitedRewards::_classMaterialsIcon);
  table.Field("blueprintsIcon", &UnitedRewards::_blueprintsIcon);
  table.Field("toolsIcon", &UnitedRewards::_toolsIcon);
}

}  // namespace zr
