#pragma once

#include <string>
#include <vector>

#include "meta/rewards/drop_items_info.h"
#include "platform/canvas/text/label.h"

namespace zr {

namespace schema {
struct LootboxInfo;
struct TLootbox;
}  // namespace schema

// An icon in a text, and an amount. Tiers count from 1 here.
class UICompactReward : public Component {
 public:
  void Repaint(const std::string& key, const std::string& value);  // of a currency or a car model
  void Repaint(const std::string& key, int value) { Repaint(key, std::to_string(value)); }
  void RepaintCurrency(const std::string& key, const std::string& value);
  void RepaintUpgradePart(const std::string& modelId, const std::string& value);
  void RepaintUpgradePartTier(int tier, const std::string& value);

  static std::string GetIconFor(std::string_view key);  // for "Coin", "Gear" and "Tickets"; else empty
  static std::string GetIconForTier(int tier);          // below 1: a random tier
  static void Describe(FieldTable& table);

 private:
  Ref<Label> _icon, _amount;
};

// Sums up what a box holds or may hold in one line, as small cells or as one text.
class UICompactRewardList : public Component {
 public:
  // --- as cells ---
  void RepaintReward(const ItemList& rewards) { RepaintItems(DropItemsInfo::GetItemsFromDrop(rewards)); }
  void RepaintItems(const DropItemsInfo::Counts& items);
  void RepaintLootbox(const schema::LootboxInfo* content);
  void RepaintLootboxTemplate(const schema::TLootbox* box);
  void RepaintLootboxTemplateGuaranted(const schema::TLootbox& box);
  void Clear();
  int GetChildrenCount() const { return int(_children.size()); }

  // --- as a text ---
  void LootboxContentToTextLabel(const schema::TLootbox& box);
  void AtLeastStringToTextLabel(const schema::TLootbox& box);
  bool HasText() const { return !_contentTextLabel->text.empty(); }
  static std::string DropChance(const schema::TLootbox& box);  // the icons of what may come, but need not
  static std::string Amount(const std::string& value);
  static std::string Amount(int value) { return Amount(std::to_string(value)); }
  static std::string MinMax(int min, int max);

  static bool TierHaveChance(int min, int max, double probability);  // it may drop, but isn't certain
  static int MaxAvaliableTier();                                     // from 1
  static ItemList ItemsFromLootbox(const schema::LootboxInfo& content);
  static void Describe(FieldTable& table);

 private:
  UICompactReward& AddCell();

  Ref<UICompactReward> _rewardProto;
  Ref<SceneObject> _listContent;
  Ref<Label> _contentTextLabel;
  std::string _space = "  ";  // between the parts of a text

  std::vector<Ref<UICompactReward>> _children;
};

}  // namespace zr
