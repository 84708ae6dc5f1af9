/*
 * Fills the places of the weekly pack's rewards with icons. Add picks a template by the item's
 * drop type, copies it into the placeholder's holder and lets the copy paint itself from the item.
 * Callers ask CanShow first, since Add doesn't check the item again. The copies, and other objects
 * handed over through Adopt, are collected in one list, and Clear removes them together before the
 * next repaint.
 */
#include "ui/screens/offers/weekly/offer_reward_placeholder.h"

#include "foundation/containers/lists.h"
#include "foundation/settings/gameplay_settings.h"
#include "foundation/settings/interface_settings.h"
#include "foundation/text/enum_parsing.h"
#include "foundation/text/reward_strings.h"
#include "server/items/item_registry.h"
#include "ui/widgets/display/optional_parts.h"
#include "ui/widgets/resources/resource_icons.h"
#include "ui/widgets/reward_cells/car_parts.h"

namespace zr {

template struct Registered<OfferRewardPlaceholder>;

namespace {

// The icon writes its amount and name into the placeholder's labels. They are lent before the icon
// is filled, so that the filling already finds them.
void LendLabels(UICountedResource& icon, const OfferRewardPlaceholder& placeholder) {
  icon.SetFormatLabel(placeholder.amountLabel);
  icon.SetDescLabel(placeholder.descLabel);
}

}  // namespace

bool HasWeeklyPackCar(const ItemList& rewards) { return ContainsEnumOfType<schema::CarBaseId>(rewards); }

void OfferRewardPlaceholder::Describe(FieldTable& table) {
  using Self = OfferRewardPlaceholder;
  table.Field("holder", &Self::holder)
      .Field("amountLabel", &Self::amountLabel, "none")
      .Field("descLabel", &Self::descLabel);
}

bool WeeklyRewardIcons::CanShow(const std::string& item) {
  using enum ExplicitDropType;
  const ExplicitDropType type = ItemRegistry::GetExplicitDropType(item);
  // These four kinds carry an id and a count, so the text must also parse. PrepareCarPartReward
  // relies on this when it takes the parsed value without a check.
  if (type == CarParts || type == ClassMaterials || type == Blueprints || type == Tool)
    return TryToParseIdCountString(item).has_value();
  return Contains(ItemRegistry::CurrencyExplicitDropTypes(), type);
}

std::string WeeklyRewardIcons::NameOf(const std::string& itemId, int count) {
  const auto texts = GameplaySettings::AdditionalLocalized().GetDropItemNameWithDescription(itemId, count);
  return texts ? texts->name : std::string();
}

// Expects an item that passed CanShow. The default branch is meant for the currencies, but it
// would treat an item of any other type as a currency too.
void WeeklyRewardIcons::Add(const std::string& item, OfferRewardPlaceholder& placeholder, bool fillsLabels) {
  placeholder.Object().SetActive(true);
  switch (ItemRegistry::GetExplicitDropType(item)) {
    case ExplicitDropType::CarParts: return PrepareCarPartReward(item, placeholder, fillsLabels);
    case ExplicitDropType::ClassMaterials:
      return PrepareResource(item, placeholder, materialsPrefab, fillsLabels);
    case ExplicitDropType::Blueprints:
      return PrepareResource(item, placeholder, blueprintsPrefab, fillsLabels);
    case ExplicitDropType::Tool: return PrepareResource(item, placeholder, toolsPrefab, fillsLabels);
    default: return PrepareCurrencyReward(item, placeholder, fillsLabels);
  }
}

void WeeklyRewardIcons::Clear() {
  // Switched off before they are destroyed, so the old icons are out of sight at once, whenever
  // the destruction itself takes effect.
  SetActiveSafe(_rewardObjects, false);
  DestroyAndClear(_rewardObjects);
}

// Makes the copy a child of the holder and switches it on, so the template itself may be inactive.
// The copy is recorded for Clear, and the returned reference must not be used after that.
template <class Icon>
Icon& WeeklyRewardIcons::CopyInto(Ref<Icon> prefab, OfferRewardPlaceholder& placeholder) {
  const Ref<Icon> icon = Copy(prefab, placeholder.holder);
  SetActiveSafe(icon, true);
  Adopt(icon->Object());
  return *icon;
}

void WeeklyRewardIcons::PrepareCurrencyReward(const std::string& item, OfferRewardPlaceholder& placeholder,
                                              bool fillsLabels) {
  UIIconCurrency& icon = CopyInto(currencyPrefab, placeholder);
  if (fillsLabels) LendLabels(icon, placeholder);
  icon.Set(item);
}

void WeeklyRewardIcons::PrepareCarPartReward(const std::string& item, OfferRewardPlaceholder& placeholder,
                                             bool fillsLabels) {
  const RewardItem parts = TryToParseIdCountString(item).value();
  UICarParts& icon = CopyInto(carPartsPrefab, placeholder);
  // The labels are written here directly instead of being lent to the icon. For 30 parts the
  // amount label is formatted with 30, and the other one with the name that the texts give for
  // that count.
  if (fillsLabels) {
    FormatSafe(placeholder.amountLabel, parts.count);
    FormatSafe(placeholder.descLabel, NameOf(parts.id, parts.count));
  }
  // The id is matched to a car model regardless of case. If none matches, the copy stays as the
  // template has it, though the labels are already written.
  if (const auto model = TryParseIgnoreCase<schema::CarModel>(parts.id)) icon.Set(*model, parts.count);
}

// Materials, blueprints and tools share one icon class and differ only in the template passed in.
void WeeklyRewardIcons::PrepareResource(const std::string& item, OfferRewardPlaceholder& placeholder,
                                        Ref<UIResourcesIcon> prefab, bool fillsLabels) {
  UIResourcesIcon& icon = CopyInto(prefab, placeholder);
  if (fillsLabels) LendLabels(icon, placeholder);
  icon.Repaint(item);
}

void WeeklyRewardIcons::Describe(FieldTable& table) {
  using Self = WeeklyRewardIcons;
  table.Field("carPartsPrefab", &Self::carPartsPrefab).Field("currencyPrefab", &Self::currencyPrefab);
  table.Field("materialsPrefab", &Self::materialsPrefab).Field("blueprintsPrefab", &Self::blueprintsPrefab);
  table.Field("toolsPrefab", &Self::toolsPrefab);
}

}  // namespace zr
