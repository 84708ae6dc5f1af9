/*
 * Checks how the bonus manager adds up, limits and applies bonuses, and how their values read as
 * text. The first two tests replace the configured bonuses through Define, so that their sums can
 * be followed by hand. The last one leaves the configuration alone and checks that what it hands
 * out stays within its own maxima.
 */
#include "meta/bonuses/bonus_lists.h"
#include "meta/bonuses/bonus_texts.h"
#include "meta/modes/tests/progression_test.h"
#include "schema/types/collections.h"

namespace zr {
namespace {

using schema::CarModel;
using BonusType = schema::TCollectionBonusType;

struct BonusesTest : ProgressionTest {
  // Each with a maximum of 20, which is worth 3 of rank.
  static BonusManager& Define(const std::vector<std::string>& ids) {
    Config().collectionBonuses.Edit().clear();
    for (const std::string& id : ids)
      Config().collectionBonuses.Edit().push_back(
          std::make_shared<schema::CollectionBonus>(schema::CollectionBonus{
              .id = id, .isEnabled = true, .categoryId = "Speed", .maxValue = 20.0, .maxCarRankGain = 3}));
    // Init comes after the rows are in place, so that the manager starts from the new list.
    BonusManager::Instance().Init();
    return BonusManager::Instance();
  }
};

// Three scopes add up: 5 for all cars, 7 for two cars and 9 for one scene. Slugward gets 5 + 7 =
// 12 in NY_BIG, and in TOKYO 21, which is cut to the maximum of 20 and logged.
TEST_F(BonusesTest, AddUpByScopeAndAreHeldToTheirMaximum) {
  BonusManager& bonuses = Define({"TopSpeed"});
  bonuses.AddBonus({"TopSpeed", 5});
  bonuses.AddBonus({CarModel::Slugward, CarModel::Whiskdash}, {"TopSpeed", 7});
  bonuses.AddBonus(SceneName::TOKYO, {"TopSpeed", 9});
  bonuses.AddBonus({"NitroTime", 5});  // undefined
  bonuses.AddBonus({"None", 0});
  // A negative bonus is refused with a log line; the general sum below is still 5.
  bonuses.AddBonus({"TopSpeed", -5});
  EXPECT_EQ(log.Take("anti-bonus"), 1);

  EXPECT_EQ(bonuses.GetBonus(BonusType::TopSpeed), 5);
  EXPECT_EQ(bonuses.GetBonus(BonusType::NitroTime), 0);
  EXPECT_EQ(bonuses.GetBonus(CarModel::Slugward, SceneName::NY_BIG, "TopSpeed"), 12);
  EXPECT_EQ(bonuses.GetBonus(CarModel::Slugward, SceneName::TOKYO, "TopSpeed"), 20);
  EXPECT_EQ(log.Take("clamps to max_value=20 for 'Slugward' at 'TOKYO'!"), 1);
  EXPECT_EQ(bonuses.GetCategoryLevel(BonusCategoryType::Speed), 3);
  // The rank gain is the share of the maximum times 3, brought to a whole number: 5 / 20 * 3 =
  // 0.75 counts as 1, and Slugward's 12 / 20 * 3 = 1.8 as 2.
  EXPECT_EQ(bonuses.GetOverallBonusCarRankGain(CarModel::Boxbolter), 1);
  EXPECT_EQ(bonuses.GetOverallBonusCarRankGain(CarModel::Slugward), 2);
}

TEST_F(BonusesTest, BecomeFactorsExtraDropsAndTexts) {
  BonusManager& bonuses = Define({"DriftDeceleration", "NitroTime", "SurfaceFlotation", "TopSpeed",
                                  "RespawnTime", "ExtraSpecialMaterials"});
  // The same 15 is used in four ways: as a reduction (1 - 0.15), as an increase (1 + 0.15), as a
  // bare fraction (0.15) and unchanged (15).
  const std::pair<BonusType, float> products[] = {{BonusType::DriftDeceleration, 0.85f},
                                                  {BonusType::NitroTime, 1.15f},
                                                  {BonusType::SurfaceFlotation, 0.15f},
                                                  {BonusType::TopSpeed, 15}};
  for (const auto& [type, product] : products) {
    bonuses.AddBonus({ToText(type), 15});
    EXPECT_FLOAT_EQ(bonuses.GetBonusProduct(CarModel::Slugward, SceneName::NY_BIG, type), product);
  }

  bonuses.AddBonus({"ExtraSpecialMaterials", 1.7f});
  // Only the SportSpecial range grows, and by whole pieces: with 1.7 extra, 2 to 4 becomes 3 to 5.
  // The 12.5 of the car's entry comes back as 12, while its range stays.
  EXPECT_EQ(bonuses.AddBonusToRewards({"SportSpecial#50#2#4", "SportBasic#3", "Slugward#12.5#1#2", "Gear#9"}),
            (std::vector<std::string>{"SportSpecial#50#3#5", "SportBasic#3", "Slugward#12#1#2", "Gear#9"}));

  // 10 * 0.621 = 6.2, shown without decimals. The respawn bonus turns negative, and its zero must
  // not read "-0".
  EXPECT_EQ(BonusTexts::GetUIStringForBonus("TopSpeed", 10), "+6");
  EXPECT_EQ(BonusTexts::GetUIStringForBonus("RespawnTime", 2), "-2");
  EXPECT_EQ(BonusTexts::GetUIStringForBonus("RespawnTime", 0), "0");
  EXPECT_EQ(BonusTexts::GetUIStringForBonus(5, true, false), "5%");
  EXPECT_EQ(BonusTexts::GetUIStringForBonus(2.5, false, true), "+2.50");
  EXPECT_EQ(BonusTexts::GetUIStringForBonusImproveLabel("", "+1", false), "<color=#FFFFFF>+1</color>");
}

// Otherwise the last claims would be worth nothing.
TEST_F(BonusesTest, AllThatTheGameOffersFitsUnderTheMaxima) {
  // Adds up, by bonus id, what the default car's collections give and what the collector levels
  // give in total up to the last one.
  std::map<std::string, float> sums;
  for (const BonusItem& line : CollectionsUtils::GetBonusesByCar(Profile::defaultCarBaseId))
    sums[line.bonusId] += line.bonusValue;
  // Takes the last row for the highest level, so the rows must stand in ascending order.
  const int lastLevel = *Config().collectorLevels->back()->level;
  for (const BonusViewData& bonus : CollectionsUtils::GetBonusViewDataAtLevelTotal(lastLevel))
    sums[bonus.id] += bonus.value;
  // Guards the loop below, which would also pass if no bonuses had been found.
  EXPECT_GT(sums["TopSpeed"], 0);
  for (const auto& [id, sum] : sums) EXPECT_LE(sum, BonusManager::Instance().GetBonusData(id).maxValue) << id;
  EXPECT_GT(CollectionsUtils::GetCarMaxBonusesRank(Profile::defaultCarBaseId), 0);
  EXPECT_FALSE(CollectionsUtils::GetCarsFromLootboxes().empty());

  const std::vector<BonusViewData> total = CollectionsUtils::GetBonusViewDataAtLevelTotal(8);
  // The order counts as well: TopSpeed must come first in the list.
  EXPECT_EQ(std::pair(total.front().id, total.front().value), std::pair(std::string("TopSpeed"), 1.f));
}

}  // namespace
}  // namespace zr
