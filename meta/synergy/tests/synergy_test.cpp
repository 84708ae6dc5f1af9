/*
 * Checks SynergyManager from thresholds to effects on the set street_crew. Cars add up to a level,
 * the level reaches a stage, and a stage gives its effect only once the profile has collected it.
 * The test is one sequence on a shared profile and configuration, so each step relies on what the
 * earlier ones left behind.
 */
#include "meta/modes/tests/progression_test.h"
#include "meta/synergy/synergy_manager.h"
#include "schema/enumerations/common.h"
#include "schema/types/collections.h"

namespace zr {
namespace {

using SynergyTest = ProgressionTest;
using schema::CarModel;

// The set street_crew has stages at 5, 15 and 30 levels, one for each kind of effect.
TEST_F(SynergyTest, StagesAreReachedByLevelsAndCollectedOneAtATime) {
  SynergyManager& synergy = *SynergyManager::Instance();
  schema::ClientProfile& profile = Profile::Client();
  // Level 4 is short of the first threshold, 5 meets it exactly, 29 still misses 30, and 45 stays
  // at the last stage.
  for (const auto& [level, stage] : {std::pair{4, -1}, {5, 1}, {29, 2}, {45, 3}})
    EXPECT_EQ(synergy.GetStageByLevel("street_crew", level), stage);
  // Gives 6: of the two Slugwards only the better counts, and Finsnap adds nothing.
  const SynergyCars weak({{CarModel::Slugward, 4}, {CarModel::Slugward, 6}, {CarModel::Finsnap, 9}});
  // Together 19 levels, past 15 but short of 30, so two collections succeed and the third is
  // refused.
  const SynergyCars strong({{CarModel::Slugward, 10}, {CarModel::Boxbolter, 9}});
  EXPECT_EQ(synergy.GetAvailableLevel(weak, "street_crew"), 6);
  EXPECT_EQ(synergy.GetAvailableLevel(weak, "sport_club"), -1);
  EXPECT_FALSE(synergy.GetCurrentEffect(strong, profile, "street_crew"));

  for (bool isCollected : {true, true, false})
    EXPECT_EQ(synergy.CollectNextAvailableStage(strong, profile, "street_crew"), isCollected);
  EXPECT_EQ(synergy.GetAllCurrentEffects(strong, profile), (SynergyEffects{{0.02f, 0.02f, 0}}));
  // The stage falls with the cars.
  EXPECT_EQ(synergy.GetAllEffectsLevel(weak, profile, schema::SynergyType::DriftTiming), 0);

  EXPECT_EQ(synergy.GetDelta(schema::SynergyType::NitroRestoreTime), 0.02f);  // which only the last stage has

  EXPECT_FALSE(synergy.HaveAnyBonusNotYetCollected());
  // The check takes no list of cars, so the profile itself needs one, and no stage may still count
  // as collected.
  profile.synergyStages.Clear();
  Profile::Instance()->DebugSetCar(Profile::defaultCarBaseId, 5, 1);
  EXPECT_TRUE(synergy.HaveAnyBonusNotYetCollected());

  Config().synergyLevelInfo[1]->level = 20;
  synergy.LateInit();
  EXPECT_EQ(log.Take("Incorrect level data order in remote prefabs for synergy id street_crew"), 1);
  EXPECT_EQ(synergy.GetBonusById("street_crew"), nullptr);
  EXPECT_EQ(synergy.CollectionIds().size(), 2u);
}

}  // namespace
}  // namespace zr
