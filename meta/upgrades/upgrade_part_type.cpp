/*
 * Sorts item ids into kinds of upgrade parts by looking them up in a single table of lower-case
 * enumeration names, which the first call builds and later calls share.
 */
#include "meta/upgrades/upgrade_part_type.h"

#include <map>
#include <string>

#include "foundation/text/reward_strings.h"
#include "foundation/text/text.h"
#include "schema/enumerations/cars.h"
#include "schema/enumerations/common.h"

namespace zr {

UpgradePartType GetItemTypeByName(std::string_view item, bool parseCount) {
  static const std::map<std::string, UpgradePartType> types = [] {
    std::map<std::string, UpgradePartType> byName;
    // A name that two of them share has the later kind.
    auto add = [&](const EnumInfo& info, UpgradePartType type) {
      for (const EnumInfo::Member& member : info.Members()) byName[ToLower(member.name)] = type;
    };
    // The order of these calls sets the precedence, lowest first: a name found among both the
    // models and the tools counts as a Tool.
    add(EnumOf<schema::CarModel>(), UpgradePartType::CarModel);
    add(EnumOf<schema::CarClass>(), UpgradePartType::CarClass);
    add(EnumOf<schema::ClassMaterial>(), UpgradePartType::ClassMaterial);
    add(EnumOf<schema::TierBlueprint>(), UpgradePartType::TierBlueprint);
    add(EnumOf<schema::Tool>(), UpgradePartType::Tool);
    return byName;
  }();
  // With `parseCount`, "abc#5" is looked up as "abc". Text that doesn't parse falls back to the id
  // of a default RewardItem.
  auto found = types.find(
      ToLower(parseCount ? TryToParseIdCountString(item).value_or(RewardItem()).id : std::string(item)));
  return found == types.end() ? UpgradePartType::Unknown : found->second;
}

}  // namespace zr
