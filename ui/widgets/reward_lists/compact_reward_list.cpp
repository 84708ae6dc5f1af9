/*
 * Shows rewards and loot box contents in little space, either as cells with an icon and an amount
 * or as one line of text with icon tags. The cell methods clear the row and then add a copy of the
 * template for each entry. The text methods join the same kind of icons and amounts into a string
 * for a label, or return it. Both draw on PartsByTier for what a box may hold per tier, and a tier
 * counts as guaranteed, possible or impossible by its minimum, maximum and probability.
 */
#include "ui/widgets/reward_lists/compact_reward_list.h"

#include "meta/bonuses/bonus_manager.h"
#include "meta/registry/player_stats_service.h"
#include "schema/types/lootboxes.h"
#include "server/profile/owned_car.h"
#include "server/profile/profile.h"
#include "ui/framework/rewards/rich_text.h"
#include "ui/widgets/display/optional_parts.h"
#include "ui/widgets/reward_data/car_tiers.h"
#include "ui/widgets/reward_lists/copied_reward_lists.h"
#include "ui/widgets/reward_views/currency_reward.h"

namespace zr {

template struct Registered<UICompactReward>;
template struct Registered<UICompactRewardList>;

namespace {

struct TierParts {
  int tier, min, max;
  double probability;

  // The probability is a fraction here, with 1 for certain. A minimum of 2 at probability 1 is
  // guaranteed; a minimum of 0 is not, even at probability 1, since the amount may still be none.
  bool IsGuaranteed() const { return min >= 1 && probability == 1; }
};

// The best tier first. Empty for a box without car parts.
std::vector<TierParts> PartsByTier(const schema::TLootbox& box) {
  if (box.totalModelParts <= 0 || box.amountTypesModel <= 0) return {};
  return {{5, box.minPartsTier5, box.maxPartsTier5, box.probabilityPartsTier5},
          {4, box.minPartsTier4, box.maxPartsTier4, box.probabilityPartsTier4},
          {3, box.minPartsTier3, box.maxPartsTier3, box.probabilityPartsTier3},
          {2, box.minPartsTier2, box.maxPartsTier2, box.probabilityPartsTier2}};
}

// Any value below 1 would give the same icon in GetIconForTier; no real tier in PartsByTier is
// that low.
constexpr int randomTier = -1;

}  // namespace

// Kinds other than upgrade parts and currencies leave both texts of the cell unchanged.
void UICompactReward::Repaint(const std::string& key, const std::string& value) {
  const DropType type = DropItemsInfo::GetDropItemType(key);
  if (type == DropType::UpgradePart) RepaintUpgradePart(key, value);
  if (type == DropType::Currency) RepaintCurrency(key, value);
}

void UICompactReward::RepaintCurrency(const std::string& key, const std::string& value) {
  _icon->text = GetIconFor(key);
  _amount->text = value;
}

// An id that isn't a car model, such as that of a part for no particular model, gets the icon for
// a random tier.
void UICompactReward::RepaintUpgradePart(const std::string& modelId, const std::string& value) {
  const auto model = TryParseIgnoreCase<schema::CarModel>(modelId);
  RepaintUpgradePartTier(model ? TierNumber(CarInfo::GetTierByCarModel(*model)) : randomTier, value);
}

void UICompactReward::RepaintUpgradePartTier(int tier, const std::string& value) {
  _icon->text = GetIconForTier(tier);
  _amount->text = value;
}

// Coin and Gear are compared through SameType, but "Tickets" must match exactly. Any other key
// gives an empty string, and so a cell without an icon.
std::string UICompactReward::GetIconFor(std::string_view key) {
  for (const auto type : {schema::TCashType::Coin, schema::TCashType::Gear})
    if (UICurrencyReward::SameType(key, type)) return UIFontSprite::GetCurrencySpriteTag(type);
  return key == "Tickets" ? UIFontSprite::GetSpriteTag(UIFontSprite::Tickets) : "";
}

std::string UICompactReward::GetIconForTier(int tier) {
  return UIFontSprite::GetSpriteTag(tier < 1 ? UIFontSprite::TierRandom : Format("icon_tier_{0}", tier));
}

void UICompactReward::Describe(FieldTable& table) {
  table.Field("icon", &UICompactReward::_icon);
  table.Field("amount", &UICompactReward::_amount);
}

// The copy is switched on explicitly, so the template itself may stay hidden. The reference is to
// the cell and not to the vector's element, so adding further cells doesn't invalidate it.
UICompactReward& UICompactRewardList::AddCell() {
  _children.push_back(Copy(_rewardProto, _listContent));
  _children.back()->Object().SetActive(true);
  return *_children.back();
}

void UICompactRewardList::Clear() {
  SetActiveSafe(_children, false);
  DestroyAndClear(_children);
}

void UICompactRewardList::RepaintItems(const DropItemsInfo::Counts& items) {
  Clear();
  for (const auto& [id, count] : items) AddCell().Repaint(id, count);
}

// A null content is painted as an empty list.
void UICompactRewardList::RepaintLootbox(const schema::LootboxInfo* content) {
  RepaintReward(content ? ItemsFromLootbox(*content) : ItemList());
}

// The row is cleared before the check, so a null box leaves it empty. The currency bonus moves
// both ends of a range: 10 to 20 with a bonus of 5 shows as 15 to 25. Whether a cell appears
// depends on the box's own maximum, so the bonus alone doesn't bring one up. Tickets need a
// probability of at least 1, and parts are shown as one total without a tier.
void UICompactRewardList::RepaintLootboxTemplate(const schema::TLootbox* box) {
  Clear();
  if (!box) return;
  const int extra = ToInt(BonusManager::Instance().GetBonus(schema::TCollectionBonusType::ExtraCurrency));
  if (box->maxHard > 0) AddCell().RepaintCurrency("Coin", MinMax(box->minHard + extra, box->maxHard + extra));
  if (box->maxSoft > 0) AddCell().RepaintCurrency("Gear", MinMax(box->minSoft + extra, box->maxSoft + extra));
  if (box->maxTickets > 0 && box->probabilityTickets >= 1)
    AddCell().RepaintCurrency("Tickets", MinMax(box->minTickets, box->maxTickets));
  if (box->totalModelParts > 0)
    AddCell().RepaintUpgradePartTier(randomTier, std::to_string(*box->totalModelParts));
}

// Shows the minimum of each guaranteed tier, best first, and leaves out tiers above the highest
// one available to the player. AtLeastStringToTextLabel puts the same minimums into text, but
// without that limit.
void UICompactRewardList::RepaintLootboxTemplateGuaranted(const schema::TLootbox& box) {
  Clear();
  for (const TierParts& parts : PartsByTier(box))
    if (parts.IsGuaranteed() && parts.tier <= MaxAvaliableTier())
      AddCell().RepaintUpgradePartTier(parts.tier, std::to_string(parts.min));
}

// The amounts are the box's own, without the currency bonus that RepaintLootboxTemplate adds.
void UICompactRewardList::LootboxContentToTextLabel(const schema::TLootbox& box) {
  std::string text;
  if (box.maxHard > 0)
    text += UICompactReward::GetIconFor("Coin") + Amount(MinMax(box.minHard, box.maxHard)) + _space;
  if (box.maxSoft > 0)
    text += UICompactReward::GetIconFor("Gear") + Amount(MinMax(box.minSoft, box.maxSoft)) + _space;
  if (box.totalModelParts > 0)
    text += UICompactReward::GetIconForTier(randomTier) + Amount(*box.totalModelParts);
  SetTextSafe(_contentTextLabel, text);
}

void UICompactRewardList::AtLeastStringToTextLabel(const schema::TLootbox& box) {
  std::string text;
  for (const TierParts& parts : PartsByTier(box))
    if (parts.IsGuaranteed()) text += UICompactReward::GetIconForTier(parts.tier) + Amount(parts.min);
  SetTextSafe(_contentTextLabel, text);
}

// Collects icons for what may drop without a promised amount: coins and gears when their minimum
// is 0, and tickets at any probability above 0. Of the car parts, just the best fitting tier is
// named. If the player's highest tier is 4, tier 5 is passed over; if tier 4 is guaranteed, it is
// passed over too; tier 3 at probability 0.3 with a maximum of 2 is then added, and the loop
// stops.
std::string UICompactRewardList::DropChance(const schema::TLootbox& box) {
  std::string text;
  const auto add = [&](const std::string& icon) { text += (text.empty() ? "" : " ") + icon; };
  if (box.maxHard > 0 && box.minHard == 0) add(UICompactReward::GetIconFor("Coin"));
  if (box.maxSoft > 0 && box.minSoft == 0) add(UICompactReward::GetIconFor("Gear"));
  if (box.maxTickets > 0 && box.probabilityTickets > 0) add(UICompactReward::GetIconFor("Tickets"));
  for (const TierParts& parts : PartsByTier(box)) {
    if (parts.tier > MaxAvaliableTier() || !TierHaveChance(parts.min, parts.max, parts.probability)) continue;
    add(UICompactReward::GetIconForTier(parts.tier));
    break;
  }
  return text;
}

std::string UICompactRewardList::Amount(const std::string& value) {
  return " " + UIColor::GetOswaldString(value) + " ";
}

std::string UICompactRewardList::MinMax(int min, int max) { return MinMaxText(min, max); }

// True for a tier that is possible but not guaranteed. A range of 0 to 2 at probability 1
// qualifies, because it may give none, and so does 1 to 2 at probability 0.5.
bool UICompactRewardList::TierHaveChance(int min, int max, double probability) {
  return probability != 0 && !(min >= 1 && probability == 1) && max != 0;
}

// Takes the higher of two sources, so 3 from the statistics and 4 from the profile's cars give 4.
int UICompactRewardList::MaxAvaliableTier() {
  return TierNumber(
      std::max(PlayerStatsService::GetMaxAvailableTier(), Profile::Instance()->MaxCarTierByCars()));
}

ItemList UICompactRewardList::ItemsFromLootbox(const schema::LootboxInfo& content) {
  ItemList items;
  UIRewardList::FillItemsFromLootbox(items, content, false);
  return items;
}

void UICompactRewardList::Describe(FieldTable& table) {
  table.Field("rewardProto", &UICompactRewardList::_rewardProto, "none");
  table.Field("listContent", &UICompactRewardList::_listContent, "none");
  table.Field("contentTextLabel", &UICompactRewardList::_contentTextLabel, "none");
  table.Field("space", &UICompactRewardList::_space);
}

}  // namespace zr
