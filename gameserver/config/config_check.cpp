#include "gameserver/config/config_check.h"

#include <map>
#include <ranges>
#include <set>

#include "foundation/containers/lists.h"
#include "foundation/text/reward_entries.h"
#include "foundation/text/reward_strings.h"
#include "foundation/time/calendar.h"
#include "gameserver/config/catalogue.h"

namespace zr {
namespace {

// Fields of a table whose texts name something else. The target is "table.field", or one of these:
//
//   item        a reward item string, perhaps with a drop weight
//   box         the same, and it must be a box
//   cost        the same, or a grade of the car's class material
//   starReward  a number of stars, "#" and an item
//   bonus       the id of a collection bonus, or "None"
//   date        "dd.MM.yyyy"
//   time        "dd.MM.yyyy HH:mm:ss"
struct ConfigReference {
  std::string_view table;   // empty for the fields at the top of a file
  std::string_view fields;  // separated by blanks
  std::string_view target;
};

constexpr std::string_view anyCar = "carInfoList.carBaseId", anyModel = "carsDefault.carModel";

constexpr ConfigReference configReferences[] = {
    {"initialPrefab", "items", "item"},
    {"initialPrefab", "startCarPack", "carPacks.id"},
    {"initialPrefab", "tutorialBoxStandard tutorialBoxMVP", "box"},
    {"playerLevels", "awardItemIds", "item"},
    {"oneTimeRewards", "rewardPool", "item"},
    {"mailTemplates", "itemIds", "item"},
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
    {"trophyRoad", "awardItemIds", "item"},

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
    {"seasonsConfig", "startTime endTime", "time"},
    {"seasonTrialPrefab", "startTime", "time"},
    {"seasonPass", "freeReward premiumReward", "item"},
    {"seasonTrialTaskPrefab", "trialId", "seasonTrialPrefab.id"},
    {"seasonTrialTaskPrefab", "taskId", "taskPrefabs.id"},
    {"seasonTrialTaskPrefab", "rewards", "item"},
    {"dailyTasks", "id", "taskPrefabs.id"},
    {"dailyTasks", "rewards", "item"},
    {"newUserTasks", "taskId", "taskPrefabs.id"},
    {"newUserTasks", "reward", "item"},
    {"newUserTasksRewards", "reward", "item"},
    {"dailyLoginRewards", "rewards", "item"},
    {"dailyLoginRewards", "date", "date"},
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
    {"dailyDeals", "item price", "item"},
    {"promoCodes", "series", "promoRewards.series"},
    {"levelLetters", "templateKey", "mailTemplates.key"},
    {"levelLetters", "linkId", "mailLinks.id"},
    {"developerKits", "items", "item"},
    {"developerKits", "completedChapters", "campaignChapters.id"},
};

// Tables in which several rows may have one id.
const std::set<std::string_view> tablesWithSharedIds = {"dailyTasks", "seasonTrialPrefab",
                                                        "additionalGameEventCarLimitations",
                                                        "synergyLevelInfo", "globalEventsInvestmentTasks"};

// A list's elements, or the value itself.
Json::Array ElementsOf(const Json& json) {
  return json.IsArray() ? json.Items() : json.IsNull() ? Json::Array() : Json::Array{json};
}

class ConfigCheck {
 public:
  ConfigCheck(const std::vector<ConfigFile>& files, const Catalogue& catalogue) : _catalogue(catalogue) {
    for (const ConfigFile& file : files) CollectNames(file);
    for (const ConfigFile& file : files) {
      for (const ConfigReference& reference : configReferences) Follow(file, reference);
      for (const Json& chapter : file.fields["campaignChapters"].Items())
        if (chapter["normalRaces"].Items().size() > placesOnCampaignMap)
          faults.push_back(Format("{0}: \"{1}\" has more races than the campaign's map has places for, {2}",
                                  file.path, chapter["id"].AsText(), placesOnCampaignMap));
    }
  }

  std::vector<std::string> faults;

 private:
  void CollectNames(const ConfigFile& file) {
    for (const auto& [table, rows] : file.fields.Members())
      for (const Json& row : rows.Items())
        for (const auto& [field, value] : row.Members()) {
          bool repeated = value.IsText() && !_names[table + "." + field].insert(value.AsText()).second;
          if (repeated && field == "id" && !tablesWithSharedIds.contains(table))
            faults.push_back(Format("{0}: {1} has \"{2}\" twice", file.path, table, value.AsText()));
        }
  }

  void Follow(const ConfigFile& file, const ConfigReference& reference) {
    Json::Array rows = ElementsOf(reference.table.empty() ? file.fields : file.fields[reference.table]);
    for (size_t index = 0; index < rows.size(); index++)
      for (auto word : std::views::split(reference.fields, ' ')) {
        std::string_view field(word.begin(), word.end());
        for (const Json& value : ElementsOf(rows[index][field]))
          if (!Exists(value.AsText(), reference.target))
            faults.push_back(Format("{0}: {1}[{2}].{3}: \"{4}\" is no {5}", file.path, reference.table, index,
                                    field, value.AsText(), reference.target));
      }
  }

  bool Exists(const std::string& text, std::string_view target) {
    if (target.find('.') != target.npos) return _names[std::string(target)].contains(text);
    if (target == "date") return ParseDate(text).has_value();
    if (target == "time") return ParseDateTime(text).has_value();
    if (target == "starReward") {
      const std::optional<StarsItem> read = TryToParseStarsItem(text);
      return read && Exists(read->item, "item");
    }
    if (target == "bonus") return text == "None" || Exists(text, "collectionBonuses.id");
    if (const auto item = TryToParseIdCountString(text);
        target == "cost" && item && ParseEnum<schema::ClassMaterialType>(item->id))
      return true;
    std::optional<Item> item = _catalogue.FindItem(text);
    return item && item->count > 0 && (target != "box" || item->type == DropType::Lootbox);
  }

  const Catalogue& _catalogue;
  std::map<std::string, std::set<std::string>> _names;  // the texts of each "table.field"
};

}  // namespace

void CheckConfiguration(const std::vector<ConfigFile>& files, const Catalogue& catalogue) {
  ConfigCheck check(files, catalogue);
  if (!check.faults.empty()) throw std::runtime_error(Join(check.faults, "\n"));
}

}  // namespace zr
