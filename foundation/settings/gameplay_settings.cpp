/*
 * Defines the getters of GameplaySettings, which load a settings block at the first call and
 * return that same object at later ones. BLOCK ties a block type, a getter name and a file name
 * together, and LoadBlock does the reading. Every getter keeps its block in a static local of its
 * own, so the getters share no state and may be called in any order. Content must be readable by
 * the first call, because whatever LoadBlock returns then stays for the rest of the run.
 */
#include "foundation/settings/gameplay_settings.h"

#include <memory>

#include "foundation/settings/car_settings.h"
#include "foundation/settings/collision_settings.h"
#include "foundation/settings/interface_settings.h"
#include "foundation/settings/race_settings.h"
#include "foundation/settings/score_settings.h"
#include "platform/content/resources.h"
#include "platform/core/format.h"

namespace zr {

namespace {

// The result is never null, so the getters can dereference it without a test. It points to a const
// block, which keeps readers from changing it.
template <class Block>
std::shared_ptr<const Block> LoadBlock(const char* file) {
  // The name is put behind the folder without an extension: "race" asks for
  // "settings/gameplay/race".
  std::shared_ptr<Block> block = Resources::Load<Block>(Format("settings/gameplay/{0}", file));
  // A null result becomes a block with its default member values, such as an updateMailTimeout of
  // 5 in MailSettings.
  return block ? block : std::make_shared<Block>();
}

}  // namespace

// The race reads these in every physics step: after the first time this is one test and a pointer.
#define BLOCK(Type, getter, file)                        \
  template struct Registered<zr::Type>;                  \
  const zr::Type& GameplaySettings::getter() {           \
    static const auto block = LoadBlock<zr::Type>(file); \
    return *block;                                       \
  }

// Expands to GameplaySettings::Race() with a static filled from "race". A type may stand in one
// BLOCK line only, since each line also instantiates Registered for it explicitly.
BLOCK(RaceSettings, Race, "race")
BLOCK(AutoRaceSettings, AutoRace, "auto_race")
BLOCK(CrossRoadSettings, CrossRoad, "cross_road")
BLOCK(CompetitionSettings, Competition, "competition")
BLOCK(RaceEndData, RaceEnd, "race_end")
BLOCK(StartSettings, StartSettings, "start")
BLOCK(RaceJoinSettings, RaceJoinSettings, "race_join")
BLOCK(LaunchMinigameSettings, LaunchMinigameSettings, "launch_minigame")
BLOCK(RespawnSettings, Respawn, "respawn")
BLOCK(TeamCompetitionSettings, TeamCompetition, "team_competition")
BLOCK(RaceGoalSetting, RaceGoal, "race_goal")
BLOCK(RankDeltaSettings, RankDelta, "rank_delta")
BLOCK(RaceNetworkSettings, NetworkSettings, "network")

BLOCK(CarDynamicsSettings, CarDynamics, "car_dynamics")
BLOCK(CarControllerSettings, CarController, "car_controller")
BLOCK(CarNitroSettings, Nitro, "nitro")
BLOCK(CarAntiCollisionSettings, CarAntiCollision, "car_anti_collision")
BLOCK(CarAISettingsBrawlfield, CarAIBrawlfield, "car_ai_brawlfield")
BLOCK(PlayerInputSettings, PlayerInput, "player_input")
BLOCK(CarPhysicsSettings, CarPhysics, "car_physics")
BLOCK(CarSteeringVisualSettings, CarSteering, "car_steering")
BLOCK(CarJumpSettings, CarJump, "car_jump")
BLOCK(CarSuspensionSettings, CarSuspension, "car_suspension")
BLOCK(CarDriftSettings, DriftSettings, "drift")
BLOCK(CarDraftingSettings, Drafting, "drafting")
BLOCK(NearMissSettings, NearMissSettings, "near_miss")

BLOCK(TrapsSettings, Traps, "traps")
BLOCK(CarSparksSettings, CarSparksSettings, "car_sparks")
BLOCK(CarVisualDamageSettings, CarVisualDamage, "car_visual_damage")
BLOCK(CarDestructionSettings, CarDestructionSettings, "car_destruction")
BLOCK(CarDamageScaleSettings, CarDamageScaleSettings, "car_damage_scale")
BLOCK(CollisionSettings, CollisionSettings, "collision")

BLOCK(ScoreSettings, Score, "score")
BLOCK(RaceEventsSettings, RaceEvents, "race_events")
BLOCK(InstantTasksSettings, InstantTasks, "instant_tasks")

BLOCK(UpgradeSettings, Upgrade, "upgrade")
BLOCK(LootboxSettings, Lootboxes, "lootboxes")
BLOCK(PlayerNameVariants, PlayerNameVariants, "player_name_variants")
BLOCK(ColorSettings, ColorSettings, "color")
BLOCK(SynergySettings, SynergySettings, "synergy")
BLOCK(CurrencySettings, CurrencySettings, "currency")
BLOCK(AdditionalLocalizedIds, AdditionalLocalized, "additional_localized")
BLOCK(CarUpgradeSettings, CarUpgrade, "car_upgrade")
BLOCK(MailSettings, MailSettings, "mail")
BLOCK(SkinSettings, CarSkinSettings, "car_skin")
BLOCK(LocalizationTaskType, DailyTaskDescriptions, "daily_task_descriptions")

#undef BLOCK

const LocalizationTaskType& GameplaySettings::DailyTaskForOneDescriptions() {
  // Written out by hand because LocalizationTaskType already has its BLOCK line above, and a
  // second one would instantiate Registered for it twice.
  static const auto block = LoadBlock<LocalizationTaskType>("daily_task_for_one_descriptions");
  return *block;
}

}  // namespace zr
