/*
 * Answers the screens' questions about colours, pictures, icon amounts and item texts from the
 * settings blocks, and lists the fields of those blocks for the field tables. Most lookups search
 * a list with FindEntry and give a neutral value when nothing matches, so callers get no error.
 * The longest path is GetDropItemNameWithDescription: it asks DropFacts for the kind of an item,
 * finds the texts for that kind in locStrings, and fills them in, with DescribeResource and
 * NameInside helping for materials, blueprints and tools. The Describe methods pair names with
 * members, and a list of structs relies on the Describe of its entry type.
 */
#include "foundation/settings/interface_settings.h"

#include "foundation/containers/lists.h"
#include "foundation/text/enum_parsing.h"
#include "foundation/text/reward_strings.h"
#include "foundation/text/text.h"
#include "platform/canvas/sprites/sprite.h"
#include "platform/core/log.h"
#include "schema/enumerations/cars.h"
#include "schema/enumerations/common.h"

namespace zr {

// A type without an entry gets a default Color, so callers cannot tell a missing entry from one
// that has that colour.
Color ColorSettings::GetEventColor(schema::TGameEventType type) const {
  const EventColor* found = FindEntry(eventColors, &EventColor::eventType, type);
  return found ? found->color : Color();
}

// An entry whose type was left unset keeps None and so gives the colour for that goal type.
Color ColorSettings::GetRaceTypeColor(schema::TRaceGoalType type) const {
  const RaceGoalColor* found = FindEntry(raceGoalColors, &RaceGoalColor::type, type);
  return found ? found->color : Color();
}

// The text does not come from colorsRarity, so a rarity has to be set up in both places to have a
// text and a colour.
std::string SkinSettings::GetRarityLocalize(schema::CarSkinRarity rarity) const {
  return skinRarityLocalization.GetLocalize(rarity);
}

// Reads the same entry as GetBgRarity, so one entry carries both the colour and the picture of a
// rarity.
Color SkinSettings::GetColorRarity(schema::CarSkinRarity rarity) const {
  const SkinRarityColor* found = FindEntry(colorsRarity, &SkinRarityColor::rarity, rarity);
  return found ? found->color : Color();
}

// Callers must expect null: it comes back when the rarity has no entry or its entry has no path.
// Resources is asked again at every call, as nothing is kept here.
std::shared_ptr<Sprite> SkinSettings::GetBgRarity(schema::CarSkinRarity rarity) const {
  const SkinRarityColor* found = FindEntry(colorsRarity, &SkinRarityColor::rarity, rarity);
  return found && !found->background.empty() ? Resources::Load<Sprite>(found->background) : nullptr;
}

const std::vector<int>& CurrencySettings::GetRequiredAmountIcon(std::string_view name) const {
  // Static because the method returns a reference: a local or temporary vector would be gone by
  // the time the caller reads it.
  static const std::vector<int> none;
  const Item* found = FindEntry(list, &Item::name, name);
  return found ? found->requiredAmountPerIconLevel : none;
}

// These defaults serve as text keys and as patterns. For currencies {0} is the name and {1} the
// amount; for car parts {0} is the part. The kinds that the switch in
// GetDropItemNameWithDescription handles but that are missing here reach it only when a settings
// file lists them.
AdditionalLocalizedIds::AdditionalLocalizedIds()
    : locStrings{{ExplicitDropType::Glintgold, "Glintgold", "Glintgold {1} Description"},
                 {ExplicitDropType::Vaziruru, "Vaziruru", "Vaziruru {1} Description"},
                 {ExplicitDropType::CarParts, "Car Parts {0}", "Car Parts {0} Description"},
                 {ExplicitDropType::Tickets, "Tickets", "Tickets {1} Description"},
                 {ExplicitDropType::SteelTokens, "SteelTokens", "SteelTokens {1} Description"},
                 {ExplicitDropType::TarnelTokens, "TarnelTokens", "TarnelTokens {1} Description"}} {}

std::string AdditionalLocalizedIds::GetPositionText(int position) const {
  // The negative test has to come first, since the cast would turn -1 into a huge number. Past the
  // end of the list the plain number is shown: with three entries, position 2 gives the third text
  // and position 3 gives "4".
  if (position < 0 || static_cast<size_t>(position) >= placeNumberDeclensions.size())
    return std::to_string(position + 1);
  return Localize(placeNumberDeclensions[static_cast<size_t>(position)]);
}

namespace {

using NameAndDescription = AdditionalLocalizedIds::NameAndDescription;
using DropFacts = Upward<DropItemFacts>;

// Materials, blueprints and tools: the levels that need one are those of the item id.
template <class Kind>
NameAndDescription DescribeResource(std::optional<Kind> kind, std::string_view levelId,
                                    const std::string& pattern, const std::string& use) {
  // An id that matches no member gives two empty strings. The caller returns them as a value,
  // which is not the same as the nullopt for items without text.
  if (!kind) return {};
  std::string name = DropFacts::Get().GetName(*kind);
  // levelId can differ from the item's id: class materials are looked up with the class cut out.
  DropItemFacts::LevelRange levels = DropFacts::Get().FindResourceLevelsRange(levelId);
  // The pattern's numbering depends on use. Without it the levels are {1} and {2}, as in
  // toolsDesc; with it they move to {2} and {3}, as in materialsDesc and blueprintsDesc.
  std::string description = use.empty() ? Format(Localize(pattern), name, levels.first, levels.last)
                                        : Format(Localize(pattern), name, use, levels.first, levels.last);
  // The name may be moved only now, because Format above still reads it.
  return {std::move(name), std::move(description)};
}

// Finds which member of E is named somewhere inside the id and returns its text. If none is, the
// text of E() is returned, so the result does not show that the search failed.
template <class E>
std::string NameInside(const std::string& id) {
  std::optional<E> member = TryParsePartialEnumFromString<E>(id);
  return ToText(member.value_or(E()));
}

}  // namespace

// Three outcomes are possible: nullopt when there is no text for the item or an exception was
// caught, a pair of empty strings when the kind is known but the part, resource or car is not, and
// otherwise the finished texts.
std::optional<NameAndDescription> AdditionalLocalizedIds::GetDropItemNameWithDescription(
    std::string_view item, int itemCount) const try {
  const ExplicitDropType kind = DropFacts::Get().GetExplicitDropType(item);
  const LocData* texts = FindEntry(locStrings, &LocData::dropType, kind);
  // A string that cannot be parsed does not end the call: it goes on with a default RewardItem.
  const RewardItem parsed = TryToParseIdCountString(item).value_or(RewardItem());
  const std::string& id = parsed.id;
  // Kinds without an entry in locStrings end in this branch, so texts is not null in the switch
  // below.
  if (!texts) {
    // The currencies of limited-time events are of no such kind. The text table has them by their ids.
    const std::string key = cashTypeLocalization.prefix + ToLower(id);
    // Localize hands back the key itself when it has no text for it, and that is the test for an
    // unknown item here. The key is in lower case, so an id "Coin" is looked up as the prefix
    // followed by "coin".
    if (Localize(key) == key) return std::nullopt;
    return NameAndDescription{Localize(key), Localize(key + " description")};
  }
  switch (kind) {
    // These kinds differ only in their texts: the name goes in as {0} and the amount as {1}.
    case ExplicitDropType::Glintgold:
    case ExplicitDropType::Vaziruru:
    case ExplicitDropType::Tickets:
    case ExplicitDropType::SteelTokens:
    case ExplicitDropType::TarnelTokens:
    case ExplicitDropType::AutoraceTicket:
    case ExplicitDropType::SeasonExp: {
      std::string name = Localize(texts->name);
      // An itemCount of 1 means that the caller gave no count. For a string with count 50,
      // itemCount 1 shows 50 and itemCount 3 shows 3, so a caller cannot ask for exactly 1 in
      // place of the 50.
      return NameAndDescription{
          name, Format(Localize(texts->description), name, itemCount != 1 ? itemCount : parsed.count)};
    }
    case ExplicitDropType::UVP:
    case ExplicitDropType::Tier1Parts:
    case ExplicitDropType::Tier2Parts:
    case ExplicitDropType::Tier3Parts:
    case ExplicitDropType::Tier4Parts:
    case ExplicitDropType::Tier5Parts: {
      // The number is the distance from UVP in the enum: UVP itself gives "T0", the next member
      // "T1". The part kinds must therefore stay right behind UVP and in order of tier.
      const std::string tier = Format("T{0}", int(kind) - int(ExplicitDropType::UVP));  // UVP fits all
      return NameAndDescription{Format(Localize(texts->name), tier),
                                Format(Localize(texts->description), tier)};
    }
    case ExplicitDropType::CarParts: {
      std::optional<std::string> part = DropFacts::Get().GetHandlerName(id);
      // The kind is known but the part is not, so the caller gets empty texts instead of nullopt.
      if (!part) return NameAndDescription();
      return NameAndDescription{Format(Localize(texts->name), *part),
                                Format(Localize(texts->description), *part)};
    }
    case ExplicitDropType::ClassMaterials: {
      // Upgrade tables name materials without the class.
      std::string carClass = NameInside<schema::CarClass>(id), levelId = id;
      // Both sides are lowered to ignore case, but the offset is used on the unlowered id, which
      // works as long as ToLower keeps the length. A 5-letter class found at offset 0 of a
      // 12-letter id leaves the last 7 letters; without a match the id stays whole.
      if (size_t at = ToLower(id).find(ToLower(carClass)); at != std::string::npos)
        levelId.erase(at, carClass.size());
      // The material is parsed from the full id; the shortened one serves only for the search of
      // levels.
      return DescribeResource(TryParsePartialEnumFromString<schema::ClassMaterial>(id), levelId,
                              materialsDesc, carClass);
    }
    case ExplicitDropType::Blueprints:
      // Here the whole id has to name a blueprint, unlike class materials, where a partial match
      // is enough. The tier found inside it becomes {1} of blueprintsDesc.
      return DescribeResource(TryParseIgnoreCase<schema::TierBlueprint>(id), id, blueprintsDesc,
                              NameInside<schema::CarTier>(id));
    case ExplicitDropType::Tool:
      // The empty use selects the shorter numbering in DescribeResource, since toolsDesc has no
      // place for a class or tier.
      return DescribeResource(TryParseIgnoreCase<schema::Tool>(id), id, toolsDesc, "");
    case ExplicitDropType::Car: {
      std::optional<DropItemFacts::CarFacts> car = DropFacts::Get().FindCar(id);
      if (!car) return NameAndDescription();
      // The title is used as it comes from DropFacts, while tier and class are turned into text
      // keys and localized.
      return NameAndDescription{car->title, Format(Localize(carDesc), car->title, Localize(ToText(car->tier)),
                                                   Localize(ToText(car->carClass)))};
    }
    // Reached when locStrings has an entry for a kind that no case above handles. A new kind thus
    // needs a case as well as its texts.
    default: LogError("Unsupported drop type::{0}", item); return std::nullopt;
  }
} catch (const std::exception& error) {  // one bad item must not take a whole screen down
  // This handler belongs to the whole function, so the locals of the body are gone here. The
  // parameter item is still alive, which is why the log names the item by it.
  LogError("The text of the item {0}: {1}", item, error.what());
  return std::nullopt;
}

// The string is the name in the table and does not follow the member, so renaming the member
// leaves the name as it was. The alias lets the lines look alike in every Describe.
void ColorSettings::EventColor::Describe(FieldTable& table) {
  using Settings = EventColor;
  table.Field("eventType", &Settings::eventType);
  table.Field("color", &Settings::color);
}

void ColorSettings::RaceGoalColor::Describe(FieldTable& table) {
  using Settings = RaceGoalColor;
  table.Field("type", &Settings::type);
  table.Field("color", &Settings::color);
}

void ColorSettings::Describe(FieldTable& table) {
  using Settings = ColorSettings;
  table.Field("cardRarityColors", &Settings::cardRarityColors);
  table.Field("tierColors", &Settings::tierColors);
  table.Field("campaignTierColors", &Settings::campaignTierColors);
  table.Field("universalTierColor", &Settings::universalTierColor);
  table.Field("teamColors", &Settings::teamColors);
  // The entries are structs, so their own fields come from EventColor::Describe.
  table.Field("eventColors", &Settings::eventColors);
  table.Field("raceGoalColors", &Settings::raceGoalColors);
  table.Field("rarityColors", &Settings::rarityColors);
}

void SkinSettings::SkinRarityColor::Describe(FieldTable& table) {
  using Settings = SkinRarityColor;
  table.Field("rarity", &Settings::rarity);
  table.Field("color", &Settings::color);
  table.Field("background", &Settings::background);
}

void SkinSettings::Describe(FieldTable& table) {
  using Settings = SkinSettings;
  table.Field("skinRarityLocalization", &Settings::skinRarityLocalization);
  // One list feeds both GetColorRarity and GetBgRarity.
  table.Field("colorsRarity", &Settings::colorsRarity);
}

void SynergySettings::Data::Describe(FieldTable& table) {
  using Settings = Data;
  table.Field("type", &Settings::type);
  table.Field("name", &Settings::name);
  table.Field("description", &Settings::description);
  table.Field("color", &Settings::color);
  table.Field("unit", &Settings::unit);
  table.Field("unitMultiple", &Settings::unitMultiple);
}

void SynergySettings::Describe(FieldTable& table) {
  using Settings = SynergySettings;
  table.Field("settings", &Settings::settings);
}

void CurrencySettings::Item::Describe(FieldTable& table) {
  using Settings = Item;
  // GetRequiredAmountIcon searches by this field, not by localizedName.
  table.Field("name", &Settings::name);
  table.Field("requiredAmountPerIconLevel", &Settings::requiredAmountPerIconLevel);
  table.Field("localizedName", &Settings::localizedName);
}

void CurrencySettings::Describe(FieldTable& table) {
  using Settings = CurrencySettings;
  table.Field("list", &Settings::list);
}

void AdditionalLocalizedIds::LocData::Describe(FieldTable& table) {
  using Settings = LocData;
  table.Field("dropType", &Settings::dropType);
  table.Field("name", &Settings::name);
  table.Field("description", &Settings::description);
}

void AdditionalLocalizedIds::Describe(FieldTable& table) {
  using Settings = AdditionalLocalizedIds;
  table.Field("teamNames", &Settings::teamNames);
  table.Field("freePrice", &Settings::freePrice);
  table.Field("waitingForServerMessage", &Settings::waitingForServerMessage);
  table.Field("waitingForPlayersMessage", &Settings::waitingForPlayersMessage);
  // The order of this list matters: GetPositionText uses the position as the index.
  table.Field("placeNumberDeclensions", &Settings::placeNumberDeclensions);
  table.Field("timeScoreText", &Settings::timeScoreText);
  table.Field("pointScoreText", &Settings::pointScoreText);
  table.Field("materialsDesc", &Settings::materialsDesc);
  table.Field("blueprintsDesc", &Settings::blueprintsDesc);
  table.Field("toolsDesc", &Settings::toolsDesc);
  table.Field("carDesc", &Settings::carDesc);
  table.Field("buyBattlePassDesc", &Settings::buyBattlePassDesc);
  table.Field("facebookWLButton", &Settings::facebookWLButton);
  table.Field("facebookWLDescription", &Settings::facebookWLDescription);
  table.Field("facebookWLTitle", &Settings::facebookWLTitle);
  table.Field("waysToGetPopupTitle", &Settings::waysToGetPopupTitle);
  // The constructor has already put six entries into this list before any field is set from
  // outside.
  table.Field("locStrings", &Settings::locStrings);
  table.Field("cashTypeLocalization", &Settings::cashTypeLocalization);
  table.Field("childTextTimer", &Settings::childTextTimer);
  table.Field("childFormatTimer", &Settings::childFormatTimer);
  table.Field("campaignTierEasy", &Settings::campaignTierEasy);
  table.Field("campaignTierMedium", &Settings::campaignTierMedium);
  table.Field("campaignTierHard", &Settings::campaignTierHard);
  table.Field("campaignTierExpert", &Settings::campaignTierExpert);
  table.Field("campaignTierLegend", &Settings::campaignTierLegend);
  table.Field("leagueUnlockTier", &Settings::leagueUnlockTier);
  // Starts as three empty strings, not as an empty list.
  table.Field("yearLocaleDeclensions", &Settings::yearLocaleDeclensions);
}

void CarUpgradeSettings::CarStatData::Describe(FieldTable& table) {
  using Settings = CarStatData;
  table.Field("statType", &Settings::statType);
  table.Field("stateName", &Settings::stateName);
  table.Field("min", &Settings::min);
  table.Field("max", &Settings::max);
  // The shown range is kept apart from min and max, so the displayed numbers can be changed
  // without touching the parameter's own range.
  table.Field("viewMin", &Settings::viewMin);
  table.Field("viewMax", &Settings::viewMax);
  table.Field("visible", &Settings::visible);
  table.Field("additionalStatType", &Settings::additionalStatType);
}

void CarUpgradeSettings::Describe(FieldTable& table) {
  using Settings = CarUpgradeSettings;
  table.Field("minMaxCoef", &Settings::minMaxCoef);
  table.Field("data", &Settings::data);
}

void MailSettings::Describe(FieldTable& table) {
  using Settings = MailSettings;
  table.Field("seasonEndMaxLeagueText", &Settings::seasonEndMaxLeagueText);
  table.Field("weeklyResourcePackZeroDaysLeftText", &Settings::weeklyResourcePackZeroDaysLeftText);
  // Counted in seconds; without a value from outside it stays at 5.
  table.Field("updateMailTimeout", &Settings::updateMailTimeout);
}

void LocalizationTaskType::Describe(FieldTable& table) {
  using Settings = LocalizationTaskType;
  // The daily_task_descriptions and daily_task_for_one_descriptions blocks both use this one field
  // name.
  table.Field("texts", &Settings::texts);
}

void UpgradeSettings::RarityLevelCap::Describe(FieldTable& table) {
  using Settings = RarityLevelCap;
  table.Field("rarity", &Settings::rarity);
  table.Field("levelCap", &Settings::levelCap);
}

void UpgradeSettings::Describe(FieldTable& table) {
  using Settings = UpgradeSettings;
  table.Field("rarityLevelCap", &Settings::rarityLevelCap);
}

void LootboxSettings::Describe(FieldTable& table) {
  using Settings = LootboxSettings;
  table.Field("speedUpPriceCoef", &Settings::speedUpPriceCoef);
  table.Field("speedUpCashType", &Settings::speedUpCashType);
}

void PlayerNameVariants::Describe(FieldTable& table) {
  using Settings = PlayerNameVariants;
  table.Field("nameParts", &Settings::nameParts);
}

}  // namespace zr
