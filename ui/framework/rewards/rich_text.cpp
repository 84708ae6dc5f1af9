/*
 * Builds rich text for labels: sprite tags for currencies and upgrade parts, coloured text, text
 * in the bold font, and progress. An item's id is first sorted by kind, then the names found in it
 * choose sprite and colour from the tables below. The tag and colour helpers at the bottom of this
 * chain are put together into whole strings, such as an icon followed by an amount. Nearly
 * everything returns a string and keeps no state.
 */
#include "ui/framework/rewards/rich_text.h"

#include "foundation/localization/localization.h"
#include "foundation/text/enum_parsing.h"
#include "foundation/text/text.h"
#include "meta/upgrades/upgrade_part_type.h"
#include "platform/canvas/text/text_layout.h"
#include "platform/core/format.h"
#include "platform/core/log.h"
#include "schema/enumerations/cars.h"
#include "schema/enumerations/common.h"

namespace zr {

namespace {

// The value for the member whose name occurs in an item's id; empty when there is none.
template <class E>
struct Choice {
  // One row of a table: an enumeration's member and the sprite or colour that belongs to it.
  E member;
  const char* value;
};
template <class E, size_t count>
std::string Choose(std::string_view item, const Choice<E> (&choices)[count]) {
  // The id is parsed once for the whole table. If no name occurs in it, no row can match and the
  // result is empty.
  auto member = TryParsePartialEnumFromString<E>(item);
  for (const Choice<E>& choice : choices)
    if (member && choice.member == *member) return choice.value;
  return {};
}

// For a member that is already known; one without a row gives an empty string.
template <class E, size_t count>
std::string Choose(E member, const Choice<E> (&choices)[count]) {
  for (const Choice<E>& choice : choices)
    if (choice.member == member) return choice.value;
  return {};
}

using schema::CarClass;
using schema::CarTier;
using schema::ClassMaterialType;
using schema::TCashType;
using schema::TierBlueprintType;
using schema::ToolType;
using Sprites = UIFontSprite;

// GetSpriteName hands these out unchanged, without a tag around them. A new currency needs a row
// here, or its name comes out empty.
constexpr Choice<TCashType> currencySprites[] = {{TCashType::Coin, Sprites::GoldCurrency},
                                                 {TCashType::Gear, Sprites::VaziruruCurrency},
                                                 {TCashType::SteelToken, Sprites::SteelToken},
                                                 {TCashType::TarnelToken, Sprites::TARNELToken},
                                                 {TCashType::Ticket, Sprites::Tickets},
                                                 {TCashType::SeasonExp, Sprites::SeasonExp},
                                                 {TCashType::AutoraceTicket, Sprites::AutoraceTicket}};
constexpr Choice<CarTier> tierIcons[] = {{CarTier::Tier1, Sprites::TierIcon1},
                                         {CarTier::Tier2, Sprites::TierIcon2},
                                         {CarTier::Tier3, Sprites::TierIcon3},
                                         {CarTier::Tier4, Sprites::TierIcon4},
                                         {CarTier::Tier5, Sprites::TierIcon5}};
// Keyed by the car tier in a blueprint's id, while its colour comes from the blueprint type in the
// same id.
constexpr Choice<CarTier> blueprintSprites[] = {{CarTier::Tier1, Sprites::BlueprintT1},
                                                {CarTier::Tier2, Sprites::BlueprintT2},
                                                {CarTier::Tier3, Sprites::BlueprintT3},
                                                {CarTier::Tier4, Sprites::BlueprintT4},
                                                {CarTier::Tier5, Sprites::BlueprintT5}};
constexpr Choice<CarClass> classSprites[] = {{CarClass::Racing, Sprites::ClassRace},
                                             {CarClass::Sport, Sprites::ClassSport},
                                             {CarClass::Muscle, Sprites::ClassMuscle},
                                             {CarClass::Experimental, Sprites::ClassExperimental},
                                             {CarClass::Truck, Sprites::ClassTruck}};
// The material's type gives the colour; its sprite comes from the car class, in the table above.
constexpr Choice<ClassMaterialType> materialColors[] = {
    {ClassMaterialType::Basic, Sprites::ColorClassBasic},
    {ClassMaterialType::Special, Sprites::ColorClassSpecial},
    {ClassMaterialType::Limited, Sprites::ColorClassLimited},
    {ClassMaterialType::Exclusive, Sprites::ColorClassExclusive},
    {ClassMaterialType::Tarnel, Sprites::ColorClassTarnel}};
constexpr Choice<TierBlueprintType> blueprintColors[] = {
    {TierBlueprintType::Factory, Sprites::ColorBlueprintFactory},
    {TierBlueprintType::Advanced, Sprites::ColorBlueprintAdvanced},
    {TierBlueprintType::Prototype, Sprites::ColorBlueprintPrototype}};
constexpr Choice<ToolType> toolColors[] = {{ToolType::Common, Sprites::ColorToolCommon},
                                           {ToolType::Improved, Sprites::ColorToolImproved},
                                           {ToolType::Expert, Sprites::ColorToolExpert}};

}  // namespace

// The name goes in as it is, so a quote within it would end the attribute early.
std::string UIFontSprite::GetSpriteTag(std::string_view name) {
  return Format("<sprite=\"{0}\" name=\"{1}\">", _atlasName, name);
}
std::string UIFontSprite::GetSpriteTag(std::string_view name, std::string_view color) {
  return Format("<sprite=\"{0}\" name=\"{1}\" color=\"{2}\">", _atlasName, name, color);
}
// The same tag as above, but from the atlas of the event currencies.
std::string UIFontSprite::GetGESpriteTag(std::string_view name) {
  return Format("<sprite=\"{0}\" name=\"{1}\">", _atlasNameCurrencyEvents, name);
}

std::string UIFontSprite::GetSpriteName(TCashType type) { return Choose(type, currencySprites); }
std::string UIFontSprite::GetTierIcon(CarTier tier) { return Choose(tier, tierIcons); }

std::string UIFontSprite::GetCurrencySpriteTag(std::string_view item) {
  // The whole id must be a currency's name, in any letter case; a part of it isn't enough, unlike
  // in Choose.
  if (const auto* member = EnumOf<TCashType>().FindIgnoringCase(item))
    return GetCurrencySpriteTag(static_cast<TCashType>(member->value));
  LogError("Unsupported currency id::{0}", item);
  return {};
}

std::string UIFontSprite::GetResourceSpriteName(std::string_view item) {
  switch (GetItemTypeByName(item)) {
    // Tools share one sprite and differ by colour alone.
    case UpgradePartType::Tool: return Tools;
    case UpgradePartType::TierBlueprint: return Choose(item, blueprintSprites);
    case UpgradePartType::ClassMaterial: return Choose(item, classSprites);
    default: return {};
  }
}

std::string UIFontSprite::GetResourceColor(std::string_view item) {
  switch (GetItemTypeByName(item)) {
    case UpgradePartType::Tool: return Choose(item, toolColors);
    case UpgradePartType::TierBlueprint: return Choose(item, blueprintColors);
    case UpgradePartType::ClassMaterial: return Choose(item, materialColors);
    // Other kinds, such as car models, have no colour of their own.
    default: return {};
  }
}

std::string UIFontSprite::GetResourceSpriteTag(std::string_view item) {
  // The tag is written even when name and colour are empty, so the kind should be checked first,
  // as UpgradePartString does.
  return GetSpriteTag(GetResourceSpriteName(item), GetResourceColor(item));
}

std::string UIFontSprite::CurrencyString(std::string_view item, int count) {
  // For an unknown currency the tag is empty, and the blank and the amount remain.
  return GetCurrencySpriteTag(item) + " " + UIColor::GetOswaldString(AmountText(count));
}

// Takes the number as text, so the caller decides how it is written.
std::string UIFontSprite::CupString(std::string_view number) {
  return GetSpriteTag(Cup) + " " + UIColor::GetOswaldString(number);
}

std::string UIFontSprite::UpgradePartString(std::string_view item, int count) {
  std::string icon;
  switch (GetItemTypeByName(item)) {
    case UpgradePartType::ClassMaterial:
    case UpgradePartType::TierBlueprint:
    case UpgradePartType::Tool: icon = GetResourceSpriteTag(item); break;
    // A car model has no sprite by tier or class here; all of them share this one.
    case UpgradePartType::CarModel: icon = GetSpriteTag(TierRandom); break;
    default: break;
  }
  // Kinds without an icon still get the leading blank.
  return icon + " " + UIColor::GetOswaldString(AmountText(count));
}

// A negative count means that no amount is shown: -1 gives an empty text, 0 gives "0".
std::string AmountText(int count) { return count < 0 ? std::string() : std::to_string(count); }

std::string UIColor::GetColoredString(std::string_view text, std::string_view color, bool useOswaldBold) {
  // The colour tag goes inside the font tag, so the bold text is
  // "<font…><color…>text</color></font>".
  std::string colored = Format("<color={0}>{1}</color>", color, text);
  return useOswaldBold ? GetOswaldString(colored) : colored;
}

std::string UIColor::GetOswaldString(std::string_view text) {
  return Format("<font=\"Oswald Bold SDF\">{0}</font>", text);
}

// The colour comes first here but second in GetColoredString. Both are string views, so the
// compiler won't notice a swap.
std::string UIColor::GetColoredOswaldString(std::string_view color, std::string_view text) {
  return GetColoredString(text, color, true);
}
std::string UIColor::GetColoredOswaldString(std::string_view color, float number) {
  return GetColoredString(ToText(number), color, true);
}

void UIColor::SetColor(Ref<Graphic> graphic, std::string_view color) {
  // A colour that can't be parsed leaves the graphic as it was, and only the log tells.
  if (auto parsed = ParseColor(color))
    graphic->color = *parsed;
  else
    LogError("String was not converted");
}

std::string ProgressText::GetProgressText(int current, int target, std::string_view units) {
  // Reaching the target is enough. With 3 of 5, a red "3" is followed by a white "/5 "; with 7 of
  // 5, the number is capped and "5/5 " is all pink. The units are white either way.
  bool done = current >= target;
  return UIColor::GetColoredString(std::min(current, target), done ? UIColor::Pink : UIColor::Red) +
         UIColor::GetColoredString(Format("/{0} ", target), done ? UIColor::Pink : UIColor::White) +
         UIColor::GetColoredString(Localize(units), UIColor::White);
}

}  // namespace zr
