/*
 * Checks the raw rows of all configuration files against each other and against the finished item
 * index, and refuses the whole configuration if anything is wrong. A first pass takes down the
 * texts of each "table.field"; a second follows the references listed in `configReferences` and
 * asks FindWhatNoPageShows about each file; a last one looks for repeated and missing numbers. All
 * passes add lines to one list of faults, which CheckConfiguration throws as a single error, so
 * one run shows everything there is to mend.
 */
#include "gameserver/config/config_check.h"

#include <map>
#include <ranges>
#include <set>

#include "foundation/containers/lists.h"
#include "foundation/text/reward_entries.h"
#include "foundation/text/reward_strings.h"
#include "foundation/time/calendar.h"
#include "gameserver/config/catalogue.h"
#include "gameserver/config/page_check.h"
#include "schema/enumerations/cars.h"
#include "schema/enumerations/mail.h"

namespace zr {
namespace {

// Fields of a table whose texts name something else. The target is "table.field", or one of these:
//
//   item        a reward item string, perhaps with a drop weight
//   box         the same, and it must be a box
//   cost        the same, or a grade of the car's class material
//   starReward  a number of stars, "#" and an item
//   bonus       the id of a collection bonus, or "None"
//   road reward an item that the trophy road has a picture for
//   card reward one that a card of the login calendar or of a daily deal can show
//   date        "dd.MM.yyyy"
//   time        "dd.MM.yyyy HH:mm:ss"
//   time of day "HH:mm:ss"
//   event time  "dd.MM.yyyy-HH:mm"
struct ConfigReference {
  std::string_view table;   // empty for the fields at the top of a file
  std::string_view fields;  // separated by blanks
  std::string_view target;
  bool isNeeded = false;  // no row can do without these fields
};

constexpr std::string_view anyCar = "carInfoList.carBaseId", anyModel = "carsDefault.carModel";

// Each entry is followed in each file. One field may have several entries and must then satisfy
// them all: a carModel of carInfoList needs a row in carsDefault, in upgradeParametersByCarModel
// and in carRanks. An absent field passes unless the entry ends in `true`. A new kind of target
// without a dot needs a branch in Exists, or it is treated as a plain item.
constexpr ConfigReference configReferences[] = {
    {"initialPrefab", "items", "item"},
    {"initialPrefab", "startCarPack", "carPacks.id"},
    {"initialPrefab", "tutorialBoxStandard tutorialBoxMVP", "box"},
    {"playerLevels", "awardItemIds", "item"},
    {"oneTimeRewards", "rewardPool", "item"},
    {"mailTemplates", "itemIds", "item"},
    {"mailTemplates", "creationTime", "time of day"},
    {"carPacks", "cars", anyCar},
    {"carsDefault", "carBaseId", anyCar},
    {"carInfoList", "carModel", anyModel},
    {"carInfoList", "carModel", "upgradeParametersByCarModel.carModel"},
    {"carInfoList", "carModel", "carRanks.carModel"},
    {"carInfoList", "carTier", "carTierSettings.tier"},
    {"carSkinList", "carBaseId", anyCar},
    {"carSkinSlots", "price", "item"},
    {"upgradeCarCommonLevels", "upgradeCost", "cost"},

    {"campaignTiers", "chapterIds", "campaignChapters.id"},
    {"campaignTiers", "carImage", anyCar},
    {"campaignTiers", "firstProgressReward secondProgressReward thirdProgressReward", "item"},
    {"campaignChapters", "normalRaces", "campaignRacesPrefab.id"},
    {"campaignChapters", "normalRewards", "starReward"},
    {"campaignChapters", "chapterCompletedReward allHiddenObjectsReward allTricksReward", "item"},
    {"campaignRacesPrefab", "chapterId", "campaignChapters.id"},
    {"campaignRacesPrefab", "tierId", "campaignTiers.id"},
    {"campaignRacesPrefab", "springId", "spring.id"},
    {"campaignRacesPrefab",
     "oneStarGoalRewards oneStarRepeatableRewards hiddenReward tricksReward optionalRaceGoalRewards", "item"},

    {"leagues", "endRaceRewardGroup endRaceEnhancedRewardGroup", "leagueRewardGroups.id"},
    {"leagues", "endSeasonBox", "box"},
    {"leagues", "dailyReward", "item"},
    {"leagues", "carIds", anyModel},
    {"leagueRewardGroups", "rewardPool", "box"},
    {"trophyRoad", "awardItemIds", "road reward", true},

    {"tracks", "id", "shortestRaces.track"},
    {"campaignRacesPrefab", "track", "shortestRaces.track"},
    {"gameEventPrefabs", "track", "shortestRaces.track"},
    {"gameEventPrefabs", "raceGoalIds", "gameEventGoals.id"},
    {"gameEventPrefabs", "dcGoalId", "dailyChallengeGoals.id"},
    {"gameEventPrefabs", "springId", "spring.id"},
    {"gameEventPrefabs", "placeReward placeAbsReward rewardsOnView", "item"},
    {"gameEventPrefabs", "allowedCarModels weeklyChallengeBonusCars", anyModel},
    {"gameEventPrefabs", "weeklyChallengeInstantRewardIds", "weeklyChallengeInstantRewards.id"},
    {"gameEventPrefabs", "weeklyChallengeRankAbsRewardIds weeklyChallengeRankPercentRewardIds",
     "weeklyChallengeRankRewards.id"},
    {"gameEventGoals", "reward", "item"},
    {"dailyChallenge", "gameEventId", "gameEventPrefabs.id"},
    {"dailyChallengeGoals", "rewards", "item"},
    {"weeklyChallengeInstantRewards", "rewards", "item"},
    {"weeklyChallengeRankRewards", "rewards", "item"},

    {"lootboxTemplates", "items", "item"},
    {"lootboxProfiles", "upgradeModelParts upgradeClassParts otherItems", "item"},
    {"lootboxesWithUnifiedDrop", "dropItems guaranteedDropItems seasonDropItems", "item"},
    {"newPlayerMaterialBoxDropSettings", "dropItems", "item"},
    {"lootboxesWithUnifiedDrop", "cars uniqueItems", anyCar},
    {"lootboxesWithUnifiedDrop", "configId", "vehicleBoxConfigs.configId"},
    {"shopItems", "dropItemsIds priceItems", "item"},
    {"goldPacks", "dropItemsIds priceItems", "item"},
    {"gearPacks", "dropItemsIds priceItems", "item"},
    {"offers", "rewards dailyRewards bonusRewards", "item"},
    {"offers", "startDate endDate", "date"},
    {"offers", "leagueId", "leagues.id"},
    {"promoRewards", "rewards", "item"},
    {"adsSettings", "rewards bonusRewards", "item"},
    {"adsRewardsSettings", "levelUpRewardLootboxId eventRaceRewardItemId", "item"},

    {"seasonsConfig", "vipReward extraLevelReward", "item"},
    {"seasonsConfig", "standardShopItemId vipShopItemId upgradeShopItemId", "shopItems.id"},
    {"seasonsConfig", "startTime endTime", "time", true},
    {"seasonTrialPrefab", "startTime", "time", true},
    {"seasonPass", "freeReward premiumReward", "item"},
    {"seasonTrialTaskPrefab", "trialId", "seasonTrialPrefab.id"},
    {"seasonTrialTaskPrefab", "taskId", "taskPrefabs.id"},
    {"seasonTrialTaskPrefab", "rewards", "item"},
    {"dailyTasks", "id", "taskPrefabs.id"},
    {"dailyTasks", "rewards", "item"},
    {"newUserTasks", "taskId", "taskPrefabs.id"},
    {"newUserTasks", "reward", "item"},
    {"newUserTasksRewards", "reward", "item"},
    {"dailyLoginRewards", "rewards", "card reward"},
    {"dailyLoginRewards", "date", "date", true},
    {"firstDayLogin", "rewards", "item"},

    {"carsCollection", "carModel", anyModel},
    {"carsCollection", "bonusId", "collectionBonuses.id"},
    {"skinsCollection", "carId", anyCar},
    {"carUniqueSkins", "skins", anyCar},
    {"upgradesCollection", "cars", anyModel},
    {"upgradesCollection", "levels", "upgradesCollectionLevels.id"},
    {"upgradesCollectionLevels", "bonusId", "collectionBonuses.id"},
    {"collectorLevels", "rewards", "item"},
    {"collections", "cardIds", "collectionCards.id"},
    {"collections", "rewards", "item"},
    {"collectionCards", "carId", anyCar},
    {"achievements", "dropItemsIds", "item"},
    {"achievementsCollection", "stages", "achievementStages.stageId"},
    {"achievementsCollection", "filter", "achievementFilters.filterId"},
    {"achievementStages", "dropItemsIds", "item"},
    {"achievementStages", "bonusId", "bonus"},

    {"globalEvents", "showStartAt startsAt shopOnlyStartAt endsAt", "event time", true},
    {"globalEventShop", "rewards", "item"},
    {"globalEventsRoulette", "commonRewards goodRewards bestRewards", "item"},
    {"globalEventsBingo", "rewards", "item"},
    {"globalEventsBingoRewardCells", "reward", "globalEventsBingo.type"},
    {"globalEventsBingoTasksDrop", "taskId", "globalEventsBingoTasks.id"},
    {"globalEventsInvestmentTasks", "reward", "item"},
    {"globalEventsInvestmentTasks", "shopItemId", "goldPacks.id"},
    {"halloweenSettings",
     "pRouletteRewards pRouletteBestGroup pRouletteGoodGroup pRouletteFillerGroup gRouletteRewards "
     "gRouletteBestGroup gRouletteGoodGroup gRouletteFillerGroup dailyRewards advReward",
     "item"},
    {"halloweenBazaarItems", "items", "item"},
    {"halloweenShop", "rewards", "item"},
    {"halloweenBingoRewards", "reward", "item"},
    {"halloweenBingoRewardCells", "reward", "halloweenBingoRewards.rewardType"},
    {"halloweenBingoTasksDrop", "taskId", "halloweenBingoTasks.id"},
    {"halloweenTaskRewards", "small big", "item"},
    {"halloweenInvestmentTasks", "rewards", "item"},

    {"", "raceRewards leagueWinRewards leagueDefeatRewards", "item"},
    {"", "regularBoxShopItems seasonBoxShopItems", "shopItems.id"},
    {"", "adMaterialBox", "box"},
    {"dailyDeals", "item", "card reward"},
    {"dailyDeals", "price", "item"},
    {"promoCodes", "series", "promoRewards.series"},
    {"levelLetters", "templateKey", "mailTemplates.key"},
    {"levelLetters", "linkId", "mailLinks.id"},
    {"developerKits", "items", "item"},
    {"developerKits", "completedChapters", "campaignChapters.id"},
};

// Tables in which several rows may have one id.
const std::set<std::string_view> tablesWithSharedIds = {
    "dailyTasks",       "seasonTrialPrefab",           "additionalGameEventCarLimitations",
    "synergyLevelInfo", "globalEventsInvestmentTasks", "globalEvents"};

// Tables whose rows have numbers, each of them once.
struct NumberedTable {
  std::string_view table, number;
  std::string_view group;  // the field whose values have rows of their own, if any
  bool isLadder = true;    // it begins at 1 and leaves none out: nobody would get past the gap
};

constexpr NumberedTable numberedTables[] = {
    {"playerLevels", "number"},
    {"collectorLevels", "level"},
    {"seasonPass", "level", "seasonId"},
    {"trophyRoad", "trophy", "", false},
};

// A list's elements, or the value itself.
Json::Array ElementsOf(const Json& json) {
  // Lets Follow treat a single value, a list and a missing field alike: "Gear#250" becomes a list
  // of one, and null a list of none.
  return json.IsArray() ? json.Items() : json.IsNull() ? Json::Array() : Json::Array{json};
}

// The constructor does all the work, and the result is in `faults`, which stays empty for a sound
// configuration.
class ConfigCheck {
 public:
  ConfigCheck(const std::vector<ConfigFile>& files, const Catalogue& catalogue) : _catalogue(catalogue) {
    // The names of all files must be known before the first reference is followed, since a row may
    // refer to one in a later file.
    for (const ConfigFile& file : files) CollectNames(file);
    for (const ConfigFile& file : files) {
      for (const ConfigReference& reference : configReferences) Follow(file, reference);
      // The rules of the pages see one file at a time, while names and numbers are compared across
      // all of them.
      std::ranges::move(FindWhatNoPageShows(file, catalogue), std::back_inserter(faults));
      // This can't be an entry with isNeeded, which would demand a creationTime from every letter:
      // only the one with this key must have it.
      for (const Json& letter : file.fields["mailTemplates"].Items())
        if (letter["key"].AsText() == ToText(schema::MailType::DailyTickets) && !letter.Has("creationTime"))
          faults.push_back(file.path + ": mailTemplates: \"DailyTickets\" has no creationTime");
    }
    for (const NumberedTable& table : numberedTables) CheckNumbers(files, table);
  }

  std::vector<std::string> faults;

 private:
  // Files that share a table add to the same sets, so a reference finds a row in whichever file it
  // stands. Only texts are taken down, not numbers or lists, so a field that serves as a
  // "table.field" target has to hold a text in each row.
  void CollectNames(const ConfigFile& file) {
    for (const auto& [table, rows] : file.fields.Members())
      for (const Json& row : rows.Items())
        for (const auto& [field, value] : row.Members()) {
          // The insertion happens for texts only and reports false when the set already had the
          // value. Most fields may repeat, such as the type of an offer, so only a second "id" is
          // a fault, and the line names the file in which it came second.
          bool repeated = value.IsText() && !_names[table + "." + field].insert(value.AsText()).second;
          if (repeated && field == "id" && !tablesWithSharedIds.contains(table))
            faults.push_back(Format("{0}: {1} has \"{2}\" twice", file.path, table, value.AsText()));
        }
  }

  void CheckNumbers(const std::vector<ConfigFile>& files, const NumberedTable& table) {
    std::map<std::string, std::map<int64_t, std::string>> groups;  // the file of each number
    for (const ConfigFile& file : files)
      for (const Json& row : file.fields[table.table].Items()) {
        const int64_t number = row[table.number].AsInteger();
        // Each group has numbers of its own: seasonPass may have a level 1 for every seasonId, but
        // only one for each. The first file with a number keeps it, and the later one is reported.
        if (!groups[row[table.group].AsText()].emplace(number, file.path).second)
          faults.push_back(
              Format("{0}: {1} has {2} {3} twice", file.path, table.table, table.number, number));
      }
    // The trophies of trophyRoad may leave gaps, so for that table only repeated numbers matter.
    if (!table.isLadder) return;
    // The map hands out the numbers in ascending order, whatever their order in the files. With 1,
    // 2 and 4, the 4 meets an expected 3 and gives "has no level 3 before 4". A number below 1 is
    // reported too, as it differs from the expected 1.
    for (const auto& [group, numbers] : groups)
      for (int64_t expected = 1; const auto& [number, path] : numbers) {
        if (number != expected)
          faults.push_back(Format("{0}: {1} has no {2} {3} before {4}", path, table.table, table.number,
                                  expected, number));
        // Counting goes on from the number found, not from the one expected, so a gap gives one
        // line however wide it is, and the numbers after it give none.
        expected = number + 1;
      }
  }

  void Follow(const ConfigFile& file, const ConfigReference& reference) {
    // With an empty table name the file's top object itself is the only row. A table that is one
    // object instead of a list also becomes one row, and a table that the file lacks gives none.
    Json::Array rows = ElementsOf(reference.table.empty() ? file.fields : file.fields[reference.table]);
    for (size_t index = 0; index < rows.size(); index++)
      for (auto word : std::views::split(reference.fields, ' ')) {
        std::string_view field(word.begin(), word.end());
        const Json::Array values = ElementsOf(rows[index][field]);
        // An empty list counts as missing too. The index in the messages begins at 0.
        if (values.empty() && reference.isNeeded)
          faults.push_back(Format("{0}: {1}[{2}].{3} is missing", file.path, reference.table, index, field));
        for (const Json& value : values)
          if (!Exists(value.AsText(), reference.target))
            faults.push_back(Format("{0}: {1}[{2}].{3}: \"{4}\" is no {5}", file.path, reference.table, index,
                                    field, value.AsText(), reference.target));
      }
  }

  // Tells whether a text is valid for a target. The order matters: a dot marks a "table.field"
  // target, then come the kinds with a format of their own, and what is left must be an item, to
  // which "box", "road reward" and "card reward" add conditions.
  bool Exists(const std::string& text, std::string_view target) {
    // operator[] creates an empty set for a field that no file has, so each reference to it is
    // reported. It is also why this method can't be const.
    if (target.find('.') != target.npos) return _names[std::string(target)].contains(text);
    if (target == "date") return ParseDate(text).has_value();
    if (target == "time") return ParseDateTime(text).has_value();
    // ParseDateTime wants a date as well, so any valid one is put in front: "08:30:00" is read as
    // "01.01.2027 08:30:00".
    if (target == "time of day") return ParseDateTime("01.01.2027 " + text).has_value();
    if (target == "event time") return ParseScheduleTime(text).has_value();
    if (target == "starReward") {
      // The stars only have to be readable; the rest of the text then goes through the same test
      // as any other item.
      const std::optional<StarsItem> read = TryToParseStarsItem(text);
      return read && Exists(read->item, "item");
    }
    if (target == "bonus") return text == "None" || Exists(text, "collectionBonuses.id");
    // Grades of class material aren't in the catalogue's index, so they are accepted here by their
    // name alone. A cost that is no such grade, such as "Gear#250", goes on to the test for items
    // below.
    if (const auto item = TryToParseIdCountString(text);
        target == "cost" && item && ParseEnum<schema::ClassMaterialType>(item->id))
      return true;
    std::optional<Item> item = _catalogue.FindItem(text);
    // Each condition applies to its own target only, so "item" needs no more than a known id and a
    // count above zero. For "box", "Gear#250" is known and has a count of 250, but it is a
    // currency and fails.
    return item && item->count > 0 && (target != "box" || item->type == DropType::Lootbox) &&
           (target != "road reward" || IsOnRoad(text, *item)) &&
           (target != "card reward" ||
            Contains({DropType::Currency, DropType::UpgradePart, DropType::Lootbox}, item->type));
  }

  // As ui/screens/profile/road/ draws them.
  bool IsOnRoad(const std::string& text, const Item& item) {
    using enum schema::TCashType;
    // Boxes are also indexed from lootboxProfiles and lootboxesWithUnifiedDrop, but those don't
    // pass here. The whole text has to equal a boxId, letter case included.
    if (item.type == DropType::Lootbox) return _names["lootboxTemplates.boxId"].contains(text);
    // Currencies of the other enumerations don't get in here; they reach the last line, which
    // takes cars and parts only, and fail there.
    if (item.Is<schema::TCashType>())
      return Contains({Coin, Gear, Ticket, SteelToken, TarnelToken}, item.As<schema::TCashType>());
    // Parts of a model, class materials, blueprints and tools pass, but the parts that stand for a
    // whole car class don't.
    return item.type == DropType::Car || (item.type == DropType::UpgradePart && !item.Is<schema::CarClass>());
  }

  // The constructor of this catalogue is still running during the check, so only what it has
  // filled by then may be used: `prefabs`, `rules` and the item index.
  const Catalogue& _catalogue;
  std::map<std::string, std::set<std::string>> _names;  // the texts of each "table.field"
};

}  // namespace

void CheckConfiguration(const std::vector<ConfigFile>& files, const Catalogue& catalogue) {
  // The exception leaves the constructor of Catalogue, so no catalogue comes into being from a
  // configuration with faults.
  ConfigCheck check(files, catalogue);
  if (!check.faults.empty()) throw std::runtime_error(Join(check.faults, "\n"));
}

}  // namespace zr
