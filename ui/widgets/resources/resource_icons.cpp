/*
 * Fills icon widgets from an item's id and amount: picture, count, name and tooltip.
 * UICountedResource holds the labels that the currency and material icons have in common, and
 * those two add their own way of finding pictures. Currency and lootbox pictures are requested
 * asynchronously, while material pictures come straight from the settings. UIUniversalResourceIcon
 * sits on top, picking one of its child icons by the kind of drop and handing out pooled copies
 * for lists. These widgets get reused, so a new item has to replace or hide what the last one
 * left.
 */
#include "ui/widgets/resources/resource_icons.h"

#include "foundation/settings/gameplay_settings.h"
#include "foundation/settings/interface_settings.h"
#include "foundation/text/reward_strings.h"
#include "meta/rewards/lootbox_item_handler.h"
#include "ui/framework/loading/icon_manager.h"
#include "ui/framework/popups/tooltips.h"
#include "ui/framework/rewards/drop_items_utils.h"
#include "ui/framework/rewards/rich_text.h"
#include "ui/framework/rewards/ui_helper.h"
#include "ui/widgets/display/optional_parts.h"
#include "ui/widgets/resources/resources_settings.h"
#include "ui/widgets/reward_data/drop_reward_item_data.h"

namespace zr {

template struct Registered<UIIconCurrency>;
template struct Registered<UIResourcesIcon>;
template struct Registered<UIIconLootbox>;
template struct Registered<UIUniversalResourceIcon>;

void SetTooltipSafe(Ref<CommonTooltipView> tooltip, const std::string& item, int count) {
  if (tooltip) tooltip->SetResourceInfo(item, count);
}

// Without a label nothing runs and setCount isn't called, so a caller can't count on it to deliver
// the final number.
void AnimateCountLabel(Ref<Label> label, int from, int to, std::function<void(int)> setCount) {
  constexpr float seconds = 1, scale = 1.15f;
  if (label)
    DropItemsUtils::AnimateCounterWithScale(label->Object(), from, to, std::move(setCount), seconds, scale);
}

void UICountedResource::SetCountText(int count, const std::string& hexColor) {
  SetCountText(AmountText(count), hexColor);
}

// The colour is made part of the text here, for both labels. SetTextColor instead changes the
// colour of the count label itself and leaves the format label alone.
void UICountedResource::SetCountText(const std::string& text, const std::string& hexColor) {
  SetTextSafe(_countLabel, ColoredIf(text, hexColor));
  FormatSafe(_formatLabel, ColoredIf(text, hexColor));
}

void UICountedResource::SetTextColor(const Color& color) { SetColorSafe(_countLabel, color); }

void UICountedResource::AnimateCounter(int from, int to, const std::string& hexColor) {
  // The steps go through SetCountText, so the format label counts along although the animation
  // runs on the count label. The colour is copied into the callback because the animation goes on
  // after this call has returned.
  AnimateCountLabel(_countLabel, from, to, [this, hexColor](int count) { SetCountText(count, hexColor); });
}

void UICountedResource::SetDescription(const std::string& item) {
  if (!_descLabel) return;
  const auto texts = GameplaySettings::AdditionalLocalized().GetDropItemNameWithDescription(item);
  // An item without a known name clears the label, so a reused icon doesn't keep the previous
  // name.
  _descLabel->SetText(texts ? texts->name : "");
}

void UICountedResource::Describe(FieldTable& table) {
  table.Field("countLabel", &UICountedResource::_countLabel, "none");
  table.Field("formatLabel", &UICountedResource::_formatLabel, "none");
  table.Field("descLabel", &UICountedResource::_descLabel, "none");
  table.Field("resourceTooltip", &UICountedResource::_resourceTooltip, "none");
}

void UIIconCurrency::Set(const std::string& currency, int count, float alpha) {
  SetIcon(currency, count, alpha);
  SetCountText(count);
  SetTooltipSafe(_resourceTooltip, currency);
}

void UIIconCurrency::Set(const std::string& item) {
  // A text that can't be read as id and count leaves the icon as it was.
  if (const auto read = TryToParseIdCountString(item)) Set(read->id, read->count);
}

void UIIconCurrency::Set(const DropRewardItemData& drop) {
  // The largest possible count goes into the choice of the picture, while the label shows the
  // drop's own text for its amount.
  SetIcon(drop.id, drop.maxCount);
  SetCountText(drop.CountText());
}

void UIIconCurrency::Set(const RewardItemUVPData& parts) {
  ShowIcon(_icon, IconManager::GetSpecialTierIcon(parts.id, false));
  SetCountText(parts.count);
  SetDescription(parts.id);
  SetTooltipSafe(_resourceTooltip, parts.id);
}

void UIIconCurrency::SetIcon(const std::string& currency, int count, float alpha) {
  // The transparency is set right away and doesn't wait for the picture, which is requested below
  // and may arrive later. The amount goes along with the request because the picture is looked up
  // by currency and count.
  if (_icon) _icon->SetAlpha(alpha);
  IconManager::GetCurrencyIconAsync(currency, count, IconInto(_icon));
  SetDescription(currency);
}

void UIIconCurrency::Describe(FieldTable& table) {
  UICountedResource::Describe(table);
  table.Field("icon", &UIIconCurrency::_icon);
}

void UIResourcesIcon::SetIcon(const std::string& partId) {
  // The pictures are set before the two images are switched on or off together. For an id that
  // isn't recognised both are hidden, but the description is still looked up.
  const bool isKnown = SetupIcon(partId);
  SetActiveSafe(_frameIcon, isKnown);
  SetActiveSafe(_mainIcon, isKnown);
  SetDescription(partId);
}

// Returns whether the id could be read. Values are parsed before a picture is touched, so a
// failure leaves both images unchanged and SetIcon can simply hide them.
bool UIResourcesIcon::SetupIcon(const std::string& partId) {
  switch (GetItemTypeByName(partId)) {
    case UpgradePartType::Tool: {
      const auto type = TryParsePartialEnumFromString<schema::ToolType>(partId);
      if (!type) return false;
      ShowIcon(_frameIcon, _settings->GetToolSprite(*type));
      ShowIcon(_mainIcon, nullptr);  // an emblem may be left of the resource that the icon showed before
      return true;
    }
    case UpgradePartType::TierBlueprint: {
      const auto tier = TryParsePartialEnumFromString<schema::CarTier>(partId);
      const auto type = TryParsePartialEnumFromString<schema::TierBlueprintType>(partId);
      // The same id has to yield both the tier and the blueprint type. One of them alone isn't
      // enough, as the emblem comes from the first and the frame from the second.
      if (!tier || !type) return false;
      ShowIcon(_mainIcon, _settings->GetSpriteTier(*tier));
      ShowIcon(_frameIcon, _settings->GetBlueprintSprite(*type));
      return true;
    }
    case UpgradePartType::ClassMaterial: {
      const auto carClass = TryParsePartialEnumFromString<schema::CarClass>(partId);
      const auto grade = TryParsePartialEnumFromString<schema::ClassMaterialType>(partId);
      // As with blueprints, two values come from one id: the class gives the emblem and the grade
      // gives the frame.
      if (!carClass || !grade) return false;
      ShowIcon(_mainIcon, _settings->GetSpriteClass(*carClass));
      ShowIcon(_frameIcon, _settings->GetMaterialSprite(*grade));
      return true;
    }
    default: return false;
  }
}

// SetIcon alone changes neither count nor tooltip, which is how UIUniversalResourceIcon uses it.
// This adds both.
void UIResourcesIcon::Repaint(const std::string& partId, int count) {
  SetIcon(partId);
  SetCountText(count);
  SetTooltipSafe(_resourceTooltip, partId);
}

void UIResourcesIcon::Repaint(const std::string& item) {
  if (const auto read = TryToParseIdCountString(item)) Repaint(read->id, read->count);
}

void UIResourcesIcon::Describe(FieldTable& table) {
  UICountedResource::Describe(table);
  table.Field("settings", &UIResourcesIcon::_settings);
  table.Field("frameIcon", &UIResourcesIcon::_frameIcon);
  table.Field("mainIcon", &UIResourcesIcon::_mainIcon);
}

void UIIconLootbox::Set(const std::string& boxId, float alpha, bool commonVehicleBox) {
  // Read again when the picture arrives. If the flag has been cleared by then, the late picture is
  // dropped, and a new Set allows pictures again.
  _isActive = true;
  if (_icon) _icon->SetAlpha(alpha);
  const auto show = IconInto(_icon);
  // A box without an icon id starts no request, but its transparency and tooltip are still set.
  if (const std::string iconId = LootboxItemHandler::GetIconId(boxId, commonVehicleBox); !iconId.empty())
    IconManager::GetLootboxIconAsync(iconId, OnIcon(this, [this, show](const Icon& icon) {
                                       if (_isActive) show(icon);
                                     }));
  SetTooltipSafe(_resourceTooltip, boxId);
}

void UIIconLootbox::Describe(FieldTable& table) {
  table.Field("icon", &UIIconLootbox::_icon);
  table.Field("resourceTooltip", &UIIconLootbox::_resourceTooltip, "none");
}

std::vector<Ref<UIUniversalResourceIcon>> UIUniversalResourceIcon::GetIcons(int count) {
  // On the first call this icon becomes the pattern for the pool and hides itself, so it isn't one
  // more entry beside the icons returned. Later calls skip this step and take icons from the
  // existing pool, under the same parent.
  if (!_pool.IsInitialized()) {
    _pool.Init(this, Object().Parent());
    Object().SetActive(false);
  }
  return _pool.ReleaseAllExtraAndGetRangeIncludingActive(count, Object().Parent());
}

void UIUniversalResourceIcon::SetIcon(const std::string& id, int count, std::function<void()> onClick,
                                      const std::vector<std::string>& labelValues) {
  const DropType type = DropItemsInfo::GetDropItemType(id);
  // The name is examined for upgrade parts alone. Other drops count as Unknown, so a currency
  // can't be mistaken for a material because of its name.
  const UpgradePartType partType =
      type == DropType::UpgradePart ? GetItemTypeByName(id) : UpgradePartType::Unknown;
  const Ref<UIResourcesIcon> material =
      ByMaterialKind(partType, _iconClassMaterial, _iconTierBlueprint, _iconTool);
  // All three are visited, not just the chosen one, because a reused icon may still show the
  // material of its last item.
  for (const auto& icon : {_iconClassMaterial, _iconTierBlueprint, _iconTool})
    SetActiveSafe(icon, icon == material);
  SetActiveSafe(_iconCurrency, type == DropType::Currency);
  if (material) material->SetIcon(id);
  // The amount goes to the currency icon, whereas a material gets the id alone. Amounts for
  // materials have to come in through labelValues.
  if (type == DropType::Currency && _iconCurrency) _iconCurrency->Set(id, count);

  if (_label) _label->SetListText(labelValues);
  // The callback keeps its own copy of onClick for clicks that come later. An empty one is allowed
  // and makes the click do nothing, where calling it directly would throw.
  if (_button)
    UIHelper::SetAction(_button, this, [onClick] {
      if (onClick) onClick();
    });
}

void UIUniversalResourceIcon::Describe(FieldTable& table) {
  table.Field("iconCurrency", &UIUniversalResourceIcon::_iconCurrency);
  table.Field("iconClassMaterial", &UIUniversalResourceIcon::_iconClassMaterial);
  table.Field("iconTierBlueprint", &UIUniversalResourceIcon::_iconTierBlueprint);
  table.Field("iconTool", &UIUniversalResourceIcon::_iconTool);
  table.Field("label", &UIUniversalResourceIcon::_label, "none");
  table.Field("button", &UIUniversalResourceIcon::_button, "none");
}

}  // namespace zr
