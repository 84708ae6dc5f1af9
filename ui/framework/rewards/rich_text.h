/*
 * Builds marked-up strings, so that a label can show icons, colours and amounts inside its text. A
 * lookup usually goes in steps: a cash type gives a sprite name, the name gives a tag, and the
 * caller joins the tag with other text. The structs hold only constants and static functions, so
 * nothing has to be created first and no call depends on an earlier one. Results are strings of
 * their own, which may outlive the views passed in.
 */
#pragma once

#include <string>
#include <string_view>

#include "platform/canvas/graphic.h"
#include "schema/enumerations/common.h"

// The words of texts with icons, colours and amounts.

namespace zr {

// Sprites inside texts. Names are those of the atlas "Atlas_for_tags", values that can't be found give empty texts.
struct UIFontSprite {
  // Each further name in such a list needs its own star: without it the declarator would be a
  // single const char, which a text can't initialise.
  static constexpr const char *_atlasName = "Atlas_for_tags",
                              *_atlasNameCurrencyEvents = "Atlas_for_EventCurrency";
  static constexpr const char* Unknown = "";

  // These are pointers to literals, valid for the whole run. Compare them by content, for instance
  // through string_view, since == on two pointers compares addresses.
  static constexpr const char *VaziruruSmth = "vaziruru_smth", *Timer = "icn_timer_clock",
                              *VaziruruCurrency = "vaziruru_currency", *GoldCurrency = "gold_currency",
                              *Cup = "icn_cup_white", *TierRandom = "icn_mini_tier_random",
                              *Tickets = "icn_ticket", *TicketsBooster = "icn_ticket_smth",
                              *Star = "icn_star", *TokenShop = "token_shop", *Arrow = "icn_arrow",
                              *CollectorPoints = "icn_level", *SteelToken = "steelToken",
                              *TARNELToken = "tarnelToken", *SeasonExp = "icn_exp",
                              *AutoraceTicket = "icn_autoticket", *ClassRace = "class_race",
                              *ClassSport = "class_sport", *ClassMuscle = "class_muscle",
                              *ClassExperimental = "class_experimental", *ClassTruck = "class_truck",
                              *Tools = "icn_tools", *CandySkull = "candy_skull", *CandyGreen = "candy_green",
                              *CandyPump = "candy_pump", *IconSkull = "icn_skull", *IconPump = "icn_pump",
                              *IconCar = "icn_car";
  // The families spell their names differently: tier 1 is "icon_tier_1" here, "icn_T1" among the
  // tier icons and "blueprint_t1" among the blueprints. A name can't be made by putting a number
  // behind another family's prefix.
  static constexpr const char *PartsTier1 = "icon_tier_1", *PartsTier2 = "icon_tier_2",
                              *PartsTier3 = "icon_tier_3", *PartsTier4 = "icon_tier_4",
                              *PartsTier5 = "icon_tier_5";
  // This family starts at 0 and so has six names, while parts, tier icons and blueprints run from
  // 1 to 5.
  static constexpr const char *TokenTier0 = "tier_exclusive_0", *TokenTier1 = "tier_exclusive_1",
                              *TokenTier2 = "tier_exclusive_2", *TokenTier3 = "tier_exclusive_3",
                              *TokenTier4 = "tier_exclusive_4", *TokenTier5 = "tier_exclusive_5";
  static constexpr const char *TierIcon1 = "icn_T1", *TierIcon2 = "icn_T2", *TierIcon3 = "icn_T3",
                              *TierIcon4 = "icn_T4", *TierIcon5 = "icn_T5";
  static constexpr const char *BlueprintT1 = "blueprint_t1", *BlueprintT2 = "blueprint_t2",
                              *BlueprintT3 = "blueprint_t3", *BlueprintT4 = "blueprint_t4",
                              *BlueprintT5 = "blueprint_t5";
  // A hash and two hex digits each for red, green and blue, with no alpha. Kinds share values:
  // #B75CFE stands for limited, advanced and improved alike, so a colour can't be turned back into
  // the class it came from.
  static constexpr const char *ColorClassBasic = "#FFFFFF", *ColorClassSpecial = "#00D1FE",
                              *ColorClassLimited = "#B75CFE", *ColorClassExclusive = "#FE5C5C",
                              *ColorClassTarnel = "#FDBB3C", *ColorBlueprintFactory = "#FFFFFF",
                              *ColorBlueprintAdvanced = "#B75CFE", *ColorBlueprintPrototype = "#FDBB3C",
                              *ColorToolCommon = "#FFFFFF", *ColorToolImproved = "#B75CFE",
                              *ColorToolExpert = "#FDBB3C";

  static std::string GetSpriteTag(std::string_view name);
  static std::string GetSpriteTag(std::string_view name, std::string_view color);
  static std::string GetGESpriteTag(std::string_view name);  // of a global event's currency

  static std::string GetSpriteName(schema::TCashType type);
  // The temporary name lives until the end of the full expression, so the view that GetSpriteTag
  // receives stays valid during the call.
  static std::string GetCurrencySpriteTag(schema::TCashType type) {
    return GetSpriteTag(GetSpriteName(type));
  }
  static std::string GetCurrencySpriteTag(std::string_view item);
  static std::string GetTierIcon(schema::CarTier tier);

  // Of upgrade materials, blueprints and tools, by their item ids.
  static std::string GetResourceSpriteName(std::string_view item);
  static std::string GetResourceColor(std::string_view item);
  static std::string GetResourceSpriteTag(std::string_view item);

  // An icon and the amount in the number font.
  static std::string CurrencyString(std::string_view item, int count);
  // Takes the amount as finished text, unlike CurrencyString and UpgradePartString, so the caller
  // chooses how the number is written.
  static std::string CupString(std::string_view number);
  static std::string UpgradePartString(std::string_view item, int count);
};

// The named colours, and tags around texts.
struct UIColor {
  // Black is a very dark blue, not zero in all channels: #091626 is red 9, green 22, blue 38.
  static constexpr const char *Red = "#EC1C26", *Pink = "#E7329D", *Purple = "#AA6DFF",
                              *LightBlue = "#6FE6FF", *Blue = "#017EFF", *Yellow = "#FFF200",
                              *DarkYellow = "#FEBC00", *Orange = "#FFA600", *Gray = "#7A8291",
                              *White = "#FFFFFF", *Black = "#091626";

  // Text first, then colour, the reverse of GetColoredOswaldString. Both are string views, so
  // swapped arguments compile without a warning.
  static std::string GetColoredString(std::string_view text, std::string_view color,
                                      bool useOswaldBold = false);
  // The only overload that takes numbers, so a fraction is cut off on the way in: 2.7f becomes
  // "2". The bold font can't be asked for here.
  static std::string GetColoredString(int number, std::string_view color) {
    return GetColoredString(std::to_string(number), color);
  }
  static std::string GetOswaldString(std::string_view text);  // in the bold number font
  static std::string GetColoredOswaldString(std::string_view color, std::string_view text);
  static std::string GetColoredOswaldString(std::string_view color, int number) {
    return GetColoredOswaldString(color, std::to_string(number));
  }
  // An int picks the overload above and a float this one. A double converts to both equally well,
  // so the call is ambiguous and needs a cast.
  static std::string GetColoredOswaldString(std::string_view color, float number);

  // Also a label; a broken colour changes nothing.
  static void SetColor(Ref<Graphic> graphic, std::string_view color);
};

// Amounts of any size as plain digits; empty below 0.
std::string AmountText(int count);

// Both numbers are ints, so the order of arguments is all that tells progress from goal: 10 and 3
// would read "10/3".
struct ProgressText {
  // "3/10 races": `units` is a localisation key.
  static std::string GetProgressText(int current, int target, std::string_view units);
};

}  // namespace zr
