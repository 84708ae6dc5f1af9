/*
 * Gives the whole program access to the settings blocks through static methods, so callers pass no
 * settings object around. The block types are only declared here, and a caller that reads fields
 * also includes the header named above the getter's group. The first call of a getter does the
 * loading and so takes longer than later ones. The blocks are held by static locals, so a
 * reference is good until those are destroyed at program exit.
 */
#pragma once

// The tuning of races, cars and their looks: one block for each subject, read from its own file in
// content/settings/gameplay/ when it is first asked for. A block without a readable file has the code's values. Nothing
// changes a block while the game runs, and readers may keep references.

namespace zr {

// Declarations are enough because the getters return references. Changing the fields of a block
// therefore does not recompile files that include this header alone.
struct AdditionalLocalizedIds;
struct AutoRaceSettings;
struct CarAISettingsBrawlfield;
struct CarAntiCollisionSettings;
struct CarControllerSettings;
struct CarDamageScaleSettings;
struct CarDestructionSettings;
struct CarDraftingSettings;
struct CarDriftSettings;
struct CarDynamicsSettings;
struct CarJumpSettings;
struct CarNitroSettings;
struct CarPhysicsSettings;
struct CarSparksSettings;
struct CarSteeringVisualSettings;
struct CarSuspensionSettings;
struct CarUpgradeSettings;
struct CarVisualDamageSettings;
struct CollisionSettings;
struct ColorSettings;
struct CompetitionSettings;
struct CrossRoadSettings;
struct CurrencySettings;
struct InstantTasksSettings;
struct LaunchMinigameSettings;
struct LocalizationTaskType;
struct LootboxSettings;
struct MailSettings;
struct NearMissSettings;
struct PlayerInputSettings;
struct PlayerNameVariants;
struct RaceEndData;
struct RaceEventsSettings;
struct RaceGoalSetting;
struct RaceJoinSettings;
struct RaceNetworkSettings;
struct RaceSettings;
struct RankDeltaSettings;
struct RespawnSettings;
struct ScoreSettings;
struct SkinSettings;
struct StartSettings;
struct SynergySettings;
struct TeamCompetitionSettings;
struct TrapsSettings;
struct UpgradeSettings;

// Holds no data: the blocks live inside the getters, and no instance is needed.
struct GameplaySettings {
  // --- race_settings.h ---
  static const RaceSettings& Race();
  static const AutoRaceSettings& AutoRace();
  static const CrossRoadSettings& CrossRoad();
  static const CompetitionSettings& Competition();
  static const RaceEndData& RaceEnd();
  // The return type needs zr:: because the method has the same name. Inside this struct the plain
  // name means the method, not the type; the same goes for the other getters spelled this way.
  static const zr::StartSettings& StartSettings();
  static const zr::RaceJoinSettings& RaceJoinSettings();
  static const zr::LaunchMinigameSettings& LaunchMinigameSettings();
  static const RespawnSettings& Respawn();
  static const TeamCompetitionSettings& TeamCompetition();
  static const RaceGoalSetting& RaceGoal();
  static const RankDeltaSettings& RankDelta();
  static const RaceNetworkSettings& NetworkSettings();

  // --- car_settings.h ---
  static const CarDynamicsSettings& CarDynamics();
  static const CarControllerSettings& CarController();
  static const CarNitroSettings& Nitro();
  static const CarAntiCollisionSettings& CarAntiCollision();
  static const CarAISettingsBrawlfield& CarAIBrawlfield();
  static const PlayerInputSettings& PlayerInput();
  static const CarPhysicsSettings& CarPhysics();
  static const CarSteeringVisualSettings& CarSteering();
  static const CarJumpSettings& CarJump();
  static const CarSuspensionSettings& CarSuspension();
  // Getter and type names differ here, so zr:: is not needed.
  static const CarDriftSettings& DriftSettings();
  static const CarDraftingSettings& Drafting();
  static const zr::NearMissSettings& NearMissSettings();

  // --- collision_settings.h ---
  static const TrapsSettings& Traps();
  static const zr::CarSparksSettings& CarSparksSettings();
  static const CarVisualDamageSettings& CarVisualDamage();
  static const zr::CarDestructionSettings& CarDestructionSettings();
  static const zr::CarDamageScaleSettings& CarDamageScaleSettings();
  static const zr::CollisionSettings& CollisionSettings();

  // --- score_settings.h ---
  static const ScoreSettings& Score();
  static const RaceEventsSettings& RaceEvents();
  static const InstantTasksSettings& InstantTasks();

  // --- interface_settings.h ---
  static const UpgradeSettings& Upgrade();
  static const LootboxSettings& Lootboxes();
  static const zr::PlayerNameVariants& PlayerNameVariants();
  static const zr::ColorSettings& ColorSettings();
  static const zr::SynergySettings& SynergySettings();
  static const zr::CurrencySettings& CurrencySettings();
  static const AdditionalLocalizedIds& AdditionalLocalized();
  // Describes how car parameters are shown, while Upgrade() above holds level caps by rarity.
  static const CarUpgradeSettings& CarUpgrade();
  static const zr::MailSettings& MailSettings();
  // Returns SkinSettings; there is no block type with the getter's own name.
  static const SkinSettings& CarSkinSettings();
  static const LocalizationTaskType& DailyTaskDescriptions();
  // Has the same type as DailyTaskDescriptions but is a separate block with a file of its own, so
  // a text changed in one does not show up in the other.
  static const LocalizationTaskType& DailyTaskForOneDescriptions();
};

}  // namespace zr
