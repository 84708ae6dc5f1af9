/*
 * Fills the cells that show upgrade parts as a reward, and the card for a mission's first reward.
 * The car cell and the class cell store the item and its count, draw the fixed parts, then either
 * set the progress at once or start a routine that raises it frame by frame. Their totals come
 * from the inventory at each step, and the car cell compares them with what the next step needs. A
 * repaint stops the earlier routine first, so that two never write to the same bar or label.
 */
#include "ui/widgets/reward_views/upgrade_part_rewards.h"

#include <cmath>

#include "foundation/maths/approximately.h"
#include "foundation/time/coroutine_starter.h"
#include "meta/inventory/inventory.h"
#include "meta/rewards/drop_items_info.h"
#include "meta/rewards/item_handlers.h"
#include "meta/upgrades/upgrade_manager.h"
#include "platform/core/log.h"
#include "schema/find_record.h"
#include "schema/types/campaign.h"
#include "schema/types/cars.h"
#include "schema/types/prefabs.h"
#include "server/config/remote_prefabs_manager.h"
#include "server/profile/owned_car.h"
#include "server/profile/profile.h"
#include "ui/framework/loading/icon_manager.h"
#include "ui/framework/popups/tooltips.h"
#include "ui/framework/rewards/rich_text.h"
#include "ui/framework/templates/theme.h"
#include "ui/widgets/car_labels/car_slot.h"
#include "ui/widgets/display/optional_parts.h"
#include "ui/widgets/resources/resource_icons.h"
#include "ui/widgets/reward_data/car_tiers.h"

namespace zr {

template struct Registered<UICarUpgradePart>;
template struct Registered<UIClassUpgradePart>;
template struct Registered<UIRewardCard>;

namespace {

// Shared by both routines, so the car bar and the class total wait equally long.
constexpr float gainDelay = 0.2f;  // seconds before a total begins to climb

}  // namespace

int OwnedUpgradeParts(std::string_view id) {
  return Inventory::Instance() ? Inventory::Instance()->upgradeParts.GetCount(id) : 0;
}

int PartsForNextUpgrade(const OwnedCar& car) {
  const auto cost = UpgradeManager::GetCostCarUpgradeByLevel(car.ModelId(), car.data->tier, car.Level());
  // A level cost above 0 wins. Stars are asked only when there is no cost entry or the entry takes
  // no model parts.
  if (cost && cost->levelUpCarParts > 0) return cost->levelUpCarParts;
  // Clamped so that callers, which test for more than 0, never see a negative need.
  return std::max(0, UpgradeManager::GetPartsForNextStar(car.Stars()));
}

void UICarUpgradePart::RepaintReward(const std::string& itemId, int count, bool isAlreadyInInventory) {
  _itemId = itemId;
  _count = count;
  _isAlreadyInInventory = isAlreadyInInventory;
  // An id that names no model becomes None, and the lookup below then decides whether there is a
  // car to draw.
  _model = TryParseIgnoreCase<schema::CarModel>(itemId).value_or(schema::CarModel::None);
  // Has to come before a new start. The routine lives on the shared host and reads _count on each
  // pass, so an old one would go on drawing over the new reward.
  _gain.Stop();
  // Set before the lookup, so the count is right even when the model is unknown.
  SetCountText(count);
  const CarInfo::DataPtr car = CarInfo::GetDataByModel(_model);
  if (!car) return ShowNoCar();

  SetTextSafe(_nameText, DropItemsInfo::GetHandler(itemId).GetName(itemId));
  ShowIcon(_carImage, IconManager::GetCarIcon(ToText(car->baseId)));
  SetActiveSafe(_carClass, true);
  if (_carClass) _carClass->Set(car->carClass);
  ShowTier(car->tier);
  // A need of 0 means that there is nothing left to collect for, so the bar and the upgrade icon
  // stay hidden.
  const bool hasNextStep = GetNeededParts() > 0;
  SetActiveSafe(_progressBarRoot, _showProgressBar && hasNextStep);
  // The routine begins with the same call as the other branch, so both start from the current
  // total.
  if (_progressBar && _animateProgressBar)
    _gain = CoroutineStarter::StartCoroutine(RepaintProgressAsync(this));
  else if (_progressBar)
    RepaintCurrentProgress();
  SetActiveSafe(_newIcon, !Profile::HasCar(car->baseId));
  // The two icons exclude each other: a car that the player lacks is new, and one that he has is
  // marked only if it has a next step.
  SetActiveSafe(_upgradeIcon, Profile::HasCar(car->baseId) && hasNextStep);
  if (_carRarity) IconManager::GetRarityIconAsync(ToText(car->rarity), IconInto(_carRarity));
  SetTooltipSafe(_resourceTooltip, itemId);
}

// Clears what the previous reward may have left in a reused cell: name, pictures, tier, bar and
// icons. The count stays, since the caller has just set it.
void UICarUpgradePart::ShowNoCar() {
  LogError("Model not found::{0}", _itemId);
  SetTextSafe(_nameText, "");
  ShowIcon(_carImage, nullptr);
  ShowIcon(_carRarity, nullptr);
  ShowTier(schema::CarTier::None);
  SetActiveSafe(_carClass, false);
  SetActiveSafe(std::vector{_progressBarRoot, _newIcon, _upgradeIcon}, false);
}

// Does nothing before the first reward, while the id is empty. The id is passed as a reference to
// the field itself, so RepaintReward must not clear _itemId before it has read its argument.
void UICarUpgradePart::Repaint() {
  if (!_itemId.empty()) RepaintReward(_itemId, _count, _isAlreadyInInventory);
}

// Stores neither tier nor count, so a later Repaint() draws the last real reward and not this
// template.
void UICarUpgradePart::RepaintLootboxTemplate(schema::CarTier tier, int count) {
  SetCountText(count);
  ShowTier(tier);
  if (_tierIcon)
    IconManager::GetMiniIconAsync(
        tier == schema::CarTier::None ? UIFontSprite::TierRandom : Format("icon_tier_{0}", TierNumber(tier)),
        IconInto(_tierIcon));
}

void UICarUpgradePart::ShowTier(schema::CarTier tier) {
  SetActiveSafe(_tier, tier != schema::CarTier::None);
  // For None, or without a tier label, the method ends here and the back keeps the colour it had.
  if (!_tierText || tier == schema::CarTier::None) return;
  _tierText->text = TierText(tier);
  SetTierBackColor(tier);
}

void UICarUpgradePart::SetTierBackColor(schema::CarTier tier) {
  // A tier without a colour of its own gets the default one.
  SetColorSafe(_tier, TierColor(tier).value_or(Color{}));
}

void UICarUpgradePart::SetCountText(int count, const std::string& hexColor) {
  // The "x" is joined before the colouring, so it takes the same colour as the number.
  SetTextSafe(_countText, ColoredIf("x" + AmountText(count), hexColor));
}

void UICarUpgradePart::AnimateCounter(int from, int to, const std::string& hexColor) {
  // Each step goes through SetCountText, so a moving count has the same prefix and colour as a
  // still one.
  AnimateCountLabel(_countText, from, to, [this, hexColor](int count) { SetCountText(count, hexColor); });
}

// An owned car of this model sets the need by its next upgrade. Only when the loop finds none does
// the price of the car itself apply.
int UICarUpgradePart::GetNeededParts() const {
  for (const Profile::CarPtr& car : Profile::Instance()->CarList())
    if (car->ModelId() == _model) return PartsForNextUpgrade(*car);
  return CarInfo::CostCarParts(_model);
}

// Draws the bar as it stands after `added` of the `count` new parts. With 12 owned and 5 of them
// new and already in the inventory, the start is 12 - 5 = 7 and the end 12. If the 5 are not in
// yet, the bar goes from 12 to 17. A count of 0, as RepaintCurrentProgress passes, takes nothing
// off.
void UICarUpgradePart::RepaintProgressOnGainParts(float added, int count) {
  int before = OwnedUpgradeParts(ToText(_model));
  // The second test keeps the start from going below 0 when the player holds fewer parts than the
  // reward.
  if (_isAlreadyInInventory && before >= count) before -= count;
  RepaintProgressIndicator(float(before) + added, GetNeededParts());
}

// Needs _progressBar, which RepaintReward tests before it gets here. With 7.5 owned and 10 needed
// the fill is 0.75 and the plain label reads "7/10".
void UICarUpgradePart::RepaintProgressIndicator(float owned, int needed) {
  // A need of 0 would divide by zero, so it gives an empty bar. More parts than needed stop at a
  // full one.
  const float fill = needed == 0 ? 0 : Clamp01(owned / float(needed));
  _progressBar->fillAmount = fill;
  // The animation passes quarters of a part, and rounding down keeps the label from counting a
  // part before it is complete.
  const int shown = ToInt(std::floor(owned));
  const bool isPlain = _progressText.empty() || _forceSimpleProgressText;
  SetTextSafe(_progressLabel, Format(isPlain           ? "{0}/{1}"
                                     : needed <= shown ? _progressDoneText
                                                       : _progressText,
                                     shown, needed));
  SetProgressColor(owned >= float(needed));
  if (!_flare) return;
  // The flare marks the edge of a partly filled bar, so it is hidden when the bar is empty or
  // full.
  _flare->Object().SetActive(!Approximately(fill, 1) && !Approximately(fill, 0));
  // Runs from y - x at an empty bar to 0 at a full one. With a range of (10, 110) and a fill of
  // 0.25 the Lerp gives 35 and the position is 110 - 35 = 75.
  _flare->anchoredPosition.y = _flareRange.y - Lerp(_flareRange.x, _flareRange.y, fill);
}

void UICarUpgradePart::SetProgressColor(bool done) {
  const Theme& theme = Theme::Instance();
  // A theme without the named box leaves the bar's sprite alone, but the label still changes
  // colour.
  if (const Theme::Box* look = theme.FindBox(done ? _progressDone : _progressRegular))
    _progressBar->sprite = theme.SpriteOf(*look);
  SetColorSafe(_progressLabel, done ? _txtColorDone : _txtColorRegular);
}

// Runs on the shared host, so it goes on while the cell is hidden.
Routine UICarUpgradePart::RepaintProgressAsync(Ref<UICarUpgradePart> self) {
  // A reward of 5 needs 20 steps after the first, a third of a second at 60 frames a second. A
  // quarter is exact in binary, so the sum meets the count exactly and the last pass draws the
  // full total. A step such as 0.1 could miss it.
  constexpr float partsPerFrame = 0.25f;
  self->RepaintCurrentProgress();
  co_await Seconds(gainDelay);
  // The cell may be destroyed during a wait while the host keeps the routine running, so self is
  // tested again on each pass before it is used.
  for (float added = 0; self && added <= float(self->_count); added += partsPerFrame) {
    self->RepaintProgressOnGainParts(added, self->_count);
    co_await NextFrame();
  }
}

void UICarUpgradePart::Describe(FieldTable& table) {
  table.Field("tierText", &UICarUpgradePart::_tierText, "none");
  table.Field("tier", &UICarUpgradePart::_tier, "none");
  table.Field("tierIcon", &UICarUpgradePart::_tierIcon, "none");
  table.Field("nameText", &UICarUpgradePart::_nameText, "none");
  table.Field("carClass", &UICarUpgradePart::_carClass, "none");
  table.Field("carImage", &UICarUpgradePart::_carImage);
  table.Field("countText", &UICarUpgradePart::_countText);
  table.Field("flareRange", &UICarUpgradePart::_flareRange);
  table.Field("flare", &UICarUpgradePart::_flare, "none");
  table.Field("carRarity", &UICarUpgradePart::_carRarity, "none");
  table.Field("showProgressBar", &UICarUpgradePart::_showProgressBar);
  table.Field("animateProgressBar", &UICarUpgradePart::_animateProgressBar);
  table.Field("progressBarRoot", &UICarUpgradePart::_progressBarRoot, "none");
  table.Field("progressBar", &UICarUpgradePart::_progressBar, "none");
  table.Field("progressLabel", &UICarUpgradePart::_progressLabel, "none");
  table.Field("progressText", &UICarUpgradePart::_progressText);
  table.Field("progressDoneText", &UICarUpgradePart::_progressDoneText);
  table.Field("newIcon", &UICarUpgradePart::_newIcon, "none");
  table.Field("upgradeIcon", &UICarUpgradePart::_upgradeIcon, "none");
  table.Field("progressRegular", &UICarUpgradePart::_progressRegular);
  table.Field("progressDone", &UICarUpgradePart::_progressDone);
  table.Field("txtColorDone", &UICarUpgradePart::_txtColorDone);
  table.Field("txtColorRegular", &UICarUpgradePart::_txtColorRegular);
  table.Field("resourceTooltip", &UICarUpgradePart::_resourceTooltip, "none");
}

void UIClassUpgradePart::RepaintReward(const std::string& itemId, int count) {
  _itemId = itemId;
  _count = count;
  SetTextSafe(_nameText, DropItemsInfo::GetHandler(itemId).GetName(itemId));
  RepaintLootboxTemplate(itemId, count);
  if (!_totalCountText) return;
  // Needed before either branch, or a climb still running would overwrite the total that is set
  // here.
  StopAllRoutines();
  // A cell that is not visible in the scene gets its final total at once.
  if (_animateCounter && Object().IsActiveInHierarchy())
    StartRoutine(RepaintProgressAsync());
  else
    RepaintProgress(count);
}

void UIClassUpgradePart::RepaintLootboxTemplate(const std::string& itemId, int count) {
  SetTextSafe(_countText, "x " + AmountText(count));
  // An empty id is replaced by the name of the class None, so that a card can still be asked for.
  IconManager::GetCarClassCardAsync(itemId.empty() ? ToText(schema::CarClass::None) : itemId,
                                    IconInto(_classImage));
}

// Adds to what the inventory holds at the time of the call, so the reward itself must not be in it
// yet: 20 owned and 12 added read 32.
void UIClassUpgradePart::RepaintProgress(int added) {
  SetTextSafe(_totalCountText, std::to_string(OwnedUpgradeParts(_itemId) + added));
}

Routine UIClassUpgradePart::RepaintProgressAsync() {
  constexpr int partsPerFrame = 5;
  RepaintProgress(0);
  co_await Seconds(gainDelay);
  for (int added = 0; added <= _count; added += partsPerFrame) {
    RepaintProgress(added);
    co_await NextFrame();
  }
  // Steps of 5 can miss the count. A reward of 12 draws 0, 5 and 10, and this line brings it to
  // 12.
  RepaintProgress(_count);
}

void UIClassUpgradePart::Describe(FieldTable& table) {
  table.Field("nameText", &UIClassUpgradePart::_nameText, "none");
  table.Field("classImage", &UIClassUpgradePart::_classImage);
  table.Field("countText", &UIClassUpgradePart::_countText);
  table.Field("animateCounter", &UIClassUpgradePart::_animateCounter);
  table.Field("totalCountText", &UIClassUpgradePart::_totalCountText, "none");
}

// The empty optional tells a missing mission apart from one whose reward list is empty.
std::optional<ItemList> UIRewardCard::FirstTimeRewardOf(const std::string& missionId) {
  if (const auto mission = FindRecord(RemotePrefabsManager::Prefabs().campaignRewardPrefabs,
                                      &schema::TCampaignRewardsPrefab::id, missionId))
    return *mission->firstTimeReward;
  LogError("Can't find {0} mission reward!", missionId);
  return std::nullopt;
}

void UIRewardCard::Repaint(const std::string& missionId) {
  // For an unknown mission the card keeps what it showed, and the lookup has already logged the
  // error.
  if (const auto rewards = FirstTimeRewardOf(missionId)) RepaintReward(*rewards);
}

void UIRewardCard::RepaintReward(const ItemList& rewards) {
  const DropItemsInfo::Counts parts = DropItemsInfo::GetItemsFromDropByType(rewards, DropType::UpgradePart);
  if (parts.empty()) {
    std::string all;
    // Joins the rewards for the log: "a" and "b" become "a,b".
    for (const std::string& reward : rewards) all += (all.empty() ? "" : ",") + reward;
    return LogError("Can't find drop items for rewards: {0}!", all);
  }
  // One entry is drawn, the first in the order that Counts keeps, and the rest are ignored.
  const auto& [id, count] = *parts.begin();
  const IDropItems& handler = DropItemsInfo::GetHandler(id);
  SetTextSafe(_nameText, handler.GetName(id));
  ShowIcon(_carImage, handler.GetIcon(id));
  SetTextSafe(_countText, "x " + AmountText(count));

  const CarInfo::DataPtr car =
      CarInfo::GetDataByModel(TryParseIgnoreCase<schema::CarModel>(id).value_or(schema::CarModel::None));
  // Tier and class come from the car. For an id that is no known model the tier is blank and the
  // class picture hidden, while the name, picture and count above come from the handler and stay.
  SetActiveSafe(_classImage, car != nullptr);
  SetTextSafe(_tierText, car ? TierText(car->tier) : "");
  if (car) IconManager::GetCarClassIconAsync(ToText(car->carClass), IconInto(_classImage));
}

void UIRewardCard::Describe(FieldTable& table) {
  table.Field("tierText", &UIRewardCard::_tierText);
  table.Field("nameText", &UIRewardCard::_nameText);
  table.Field("classImage", &UIRewardCard::_classImage);
  table.Field("carImage", &UIRewardCard::_carImage);
  table.Field("countText", &UIRewardCard::_countText);
}

void UIUpgradePart::RepaintReward(const std::string& itemId, int count) {
  classUpgradePart->Object().SetActive(false);
  carUpgradePart->Object().SetActive(false);  // so that its animations start anew
  carUpgradePart->Object().SetActive(true);
  // The false says that the parts are not in the inventory yet, so the bar climbs from the present
  // total upwards.
  carUpgradePart->RepaintReward(itemId, count, false);
}

void UIUpgradePart::Describe(FieldTable& table) {
  table.Field("carUpgradePart", &UIUpgradePart::carUpgradePart);
  table.Field("classUpgradePart", &UIUpgradePart::classUpgradePart);
}
template struct Registered<UIUpgradePart>;

}  // namespace zr
