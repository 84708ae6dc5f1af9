/*
 * Checks the upgrade rules and their display against a test profile, configuration and server. The
 * tests change the configuration or give items, then compare what UpgradeManager and
 * UpgradeDisplay answer before and after. Calls to the server are followed by AwaitServer, as the
 * checks after them read the profile that the reply has changed.
 */
#include "foundation/settings/gameplay_settings.h"
#include "foundation/settings/interface_settings.h"
#include "meta/bonuses/bonus_manager.h"
#include "meta/modes/tests/progression_test.h"
#include "meta/upgrades/upgrade_display.h"
#include "meta/upgrades/upgrade_manager.h"
#include "schema/types/cars.h"
#include "schema/types/cars_calls.h"
#include "server/calls/car_calls.h"
#include "server/profile/owned_car.h"

namespace zr {
namespace {

using schema::CarModel;
using schema::UpgradeParameter;

// Car asks the profile anew on each call, so the checks after a server call don't hold on to an
// earlier car.
struct UpgradesTest : ProgressionTest {
  static Profile::CarPtr Car() { return Profile::Instance()->GetPlayerSelectedCar(); }
};

TEST_F(UpgradesTest, AnUpgradeCountsFromTheLevelAfterTheOneThatListsIt) {
  schema::CarUpgradeParametersLevel& plan = *Config().upgradeCarParametersLevels[0];
  // The total gain of 6 is shared by the three entries, 2 for each. Level 3 is listed twice, so
  // level 4 has gained 4; level 5 is listed once, so level 6 has gained 6, and nothing is added
  // after that.
  plan.levelsMaxSpeed = {3, 3, 5};
  plan.deltaMaxSpeed = 6.0;
  auto speedAt = [](int level) {
    return UpgradeManager::GetBaseParameterByLevel(Profile::defaultCarBaseId, UpgradeParameter::MaxSpeed,
                                                   level, 1);
  };
  // Measured against level 1, so the car's own base speed drops out and only the gains are
  // compared.
  for (const auto& [level, gain] : {std::pair{3, 0}, {4, 4}, {5, 4}, {6, 6}, {15, 6}})
    EXPECT_FLOAT_EQ(speedAt(level) - speedAt(1), gain);
  // MaxSpeed comes twice because the list above names level 3 twice.
  EXPECT_EQ(UpgradeManager::GetCarUpgrageParametersByLevel(CarModel::Slugward, 3),
            (std::vector{UpgradeParameter::MaxSpeed, UpgradeParameter::MaxSpeed,
                         UpgradeParameter::HandlingLossSpeedKmh, UpgradeParameter::NitroDuration}));
}

TEST_F(UpgradesTest, ThePriceThatIsShownIsTheOneThatTheServerTakes) {
  Give({"Slugward_V01", "Gear#1000", "MuscleBasic#5", "Slugward#10"});
  const UpgradePrice before = UpgradeManager::GetLevelUpPrice(CarModel::Slugward, 1);
  ASSERT_EQ(before.size(), 2u);
  EXPECT_EQ(before[1].resourceIdCount, "MuscleBasic#2");
  EXPECT_EQ(UpgradeManager::GetCountUpgradesAvailableForProfileCars(), 1);  // two skins, one model

  server::LevelUpCar({.carId = Car()->BaseId()});
  AwaitServer();
  const UpgradePrice after = UpgradeManager::GetLevelUpPrice(CarModel::Slugward, 1);
  // The stock must fall by exactly the price shown: 5 held and 2 asked would leave 3.
  EXPECT_EQ(after[1].currentValue, before[1].currentValue - before[1].targetValue);
  EXPECT_FALSE(UpgradeManager::CanUpgradeLevel(*Car(), true));

  // Taken before the star is bought and compared afterwards: the purchase must leave this count
  // unchanged.
  const int missingParts = UpgradeManager::GetMaxUpgradePartsCount(*Car());
  ASSERT_TRUE(UpgradeManager::CanUpgradeStar(*Car(), true));
  server::StarUpCar({.carId = Car()->BaseId()});
  AwaitServer();
  EXPECT_FALSE(UpgradeManager::CanUpgradeStar(*Car(), true));
  EXPECT_EQ(UpgradeManager::GetMaxUpgradePartsCount(*Car()), missingParts);

  // At the highest level the answer is no even with false as the second argument.
  Car()->SetLevel(UpgradeManager::MaxCarLevel());
  EXPECT_FALSE(UpgradeManager::CanUpgradeLevel(*Car(), false));
  // Not owned.
  EXPECT_FALSE(UpgradeManager::CanUpgradeStar(*CarInfo::GetCarByModel(CarModel::Finsnap), false));
}

TEST_F(UpgradesTest, ANewConfigurationBringsNewPricesAndABrokenItemIsLeftOut) {
  // The result is dropped on purpose. Asking once under the old configuration means that a price
  // kept from then would show up in the checks below.
  UpgradeManager::GetLevelUpPrice(CarModel::Slugward, 1);
  // One well-formed item and two broken ones: only the coins may reach the price.
  for (const auto& row : Config().upgradeCarCommonLevels)
    if (row->level == 1) row->upgradeCost = {"Coin#7", "Basic#1#2#x", "nonsense"};
  // The price asked for after this call has to come from the changed rows.
  RemotePrefabsManager::Instance()->Sync();
  const UpgradePrice price = UpgradeManager::GetLevelUpPrice(CarModel::Slugward, 1);
  ASSERT_EQ(price.size(), 1u);
  EXPECT_EQ(price[0].currentValue, Profile::Coins());
  EXPECT_EQ(log.Take("Upgrade cost parse error"), 1);
  log.TakeAll();  // the parser's own
}

TEST_F(UpgradesTest, EveryCarFitsTheBarsAndShowsItsNextGain) {
  for (const auto& base : CarInfo::CarAllList()) {
    for (const ParameterViewModel& row :
         UpgradeDisplay::GetParametersViewModel(*base, UpgradeManager::MaxCarLevel(), maxStars, true)) {
      // At the highest level and stars each visible row must show a gain. addProgress is the point
      // that the bar reaches with the gain and not the gain alone, so at most 1 means that the bar
      // doesn't overflow.
      EXPECT_TRUE(row.showUpgradeDelta) << base->id << ' ' << row.name;
      EXPECT_GT(row.progress, 0) << base->id << ' ' << row.name;
      EXPECT_LE(row.addProgress, 1) << base->id << ' ' << row.name;
    }
    for (const ParameterViewModel& row :
         UpgradeDisplay::GetParametersViewModel(*base, base->Level() + 1, base->Stars(), true))
      EXPECT_TRUE(!row.showUpgradeDelta ||
                  !UpgradeDisplay::GainText(row.type, row.value, row.addValue).empty())
          << base->id << ' ' << row.name;  // a bar that moves has a number that does
  }
  // The bonus of 2 raises the value but not the gain, because it is part of both the present and
  // the next value and cancels out.
  BonusManager::Instance().AddBonus({"TopSpeed", 2});
  const UpgradeDisplay::ValueAndGain speed = UpgradeDisplay::GetCarUpgradeParameter(0, *Car());
  EXPECT_FLOAT_EQ(speed.value, Car()->GetParameter(UpgradeParameter::MaxSpeed) + 2);
  EXPECT_FLOAT_EQ(speed.delta, UpgradeManager::GetCarUpgrageDeltaParameter(CarModel::Slugward,
                                                                           UpgradeParameter::MaxSpeed));
  // The second row's parameter doesn't rise at this level, so its gain is exactly 0.
  EXPECT_EQ(UpgradeDisplay::GetCarUpgradeParameter(1, *Car()).delta, 0);

  const float handling =
      UpgradeDisplay::GetCarUpgradeParameter(*Car(), UpgradeParameter::HandlingLossSpeedKmh);
  // Only the wheel base changes between the two readings, so the drop shows that it takes part in
  // the handling figure.
  for (const auto& row : Config().upgradeParametersByCarModel) row->wheelBase = 1.0;
  EXPECT_LT(UpgradeDisplay::GetCarUpgradeParameter(*Car(), UpgradeParameter::HandlingLossSpeedKmh), handling);
}

TEST_F(UpgradesTest, AMaterialsDescriptionNamesTheLevelsThatNeedIt) {
  const auto texts =
      GameplaySettings::AdditionalLocalized().GetDropItemNameWithDescription("SportSpecial#2", 1);
  ASSERT_TRUE(texts);
  EXPECT_EQ(texts->name, "Special sport parts");
  // Looked up by the material alone, without the class that stands before it in the item's id.
  const LevelsRange levels =
      UpgradeManager::TryFindResourceLevelsRange(EnumOf<schema::ClassMaterial>(), "Special");
  EXPECT_EQ(std::pair(levels.min, levels.max), std::pair(7, 11));
  // 11 is the upper end of the range checked above, so the text must have been filled in from the
  // same tables.
  EXPECT_NE(texts->description.find("11"), std::string::npos) << texts->description;
  EXPECT_EQ(UpgradeManager::TryFindResourceLevelsRange(EnumOf<schema::ClassMaterial>(), "Limited").max,
            UpgradeManager::MaxCarLevel());
}

}  // namespace
}  // namespace zr
