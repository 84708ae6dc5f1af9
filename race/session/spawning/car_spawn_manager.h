#pragma once

#include <map>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "foundation/startup/singletons.h"
#include "race/session/scene/race_type.h"
#include "race/session/spawning/car_spawn_point.h"
#include "schema/enumerations/common.h"

namespace zr {

// Chooses the points at which cars start and respawn, and puts cars there: takes them from the pool, gives them to their
// participants and gives an AI driver to those that no local human drives. A profile car (OwnedCar) names the car to
// spawn, with its level.
class CarSpawnManager : public SingletonDestructible<CarSpawnManager> {
 public:
  using Type = CarSpawnPoint::Type;
  using ProfileCar = std::shared_ptr<OwnedCar>;

  // --- settings ---
  bool attachCarsToSpline = true;

  // A participant has a new car. ReSpawnCar and ServerRespawnCar raise it twice.
  static inline Notification<Participant&> onRespawnCar;
  // Previous id, new participant.
  static inline Notification<const std::string&, Participant&> onReplaceOpponent;

  // --- points: spawn_point_selection.cpp. Those that give a CarSpawnPoint& throw when the scene has no point. ---
  void PrepareSpawnPoints();  // finds their places on the road, and switches off those that have none
  static void ClearRespawnPointsMap();
  static void SetActiveStart(SceneObject& startParent);  // only the start points below it stay on
  static CarSpawnPoint& SelectSpawnPoint(Type type, bool skipDistanceCheckingForOneTimeSpawn = true);
  static CarSpawnPoint& GetBasePoint();
  static Ref<CarSpawnPoint> GetDebugResetPoint();
  static CarSpawnPoint& GetSpawnPointByName(std::string_view name);
  static CarSpawnPoint& GetNearestRespawnPoint(const Participant& player);  // the last one that it has passed
  static CarSpawnPoint& GetNearestRespawnPoint(const Vec3& position);       // in a straight line
  static float DistanceToNearestCar(const Vec3& position);                  // metres
  static void Debug_CheckSpawnPoints();

  // Throws far from any road.
  static RoadPositionStatic::Sample GetRoadSampleByPosition(const Vec3& position);
  // `offset` metres along the road from there; none off the road and at a dead end.
  static std::optional<RoadPositionStatic::Sample> Trace(float offset, const Vec3& position,
                                                         const Vec3& forward);

  // --- cars: car_spawn_manager.cpp ---
  static CarController& SpawnCar(const CarInfo::Data& car, const Vec3& position, const Quat& rotation,
                                 bool usePool, CarPlacement placement);
  static CarController& RespawnPlayer(Participant& player, CarSpawnPoint& point, const ProfileCar& car,
                                      RaceType type);
  static CarController& RespawnPlayer(Participant& player, const Vec3& position, const Quat& rotation,
                                      const ProfileCar& car, RaceType type);
  static CarController& ReSpawnCar(Type type, Participant& participant, const ProfileCar& car, bool resetHP);
  static void InitOpponent(Participant& opponent, const CarInfo::DataPtr& car, CarSpawnPoint& point,
                           bool isPitStop, RaceType type);
  // The manager keeps the car's participant for as long as it has the car. Stars of 0 leave the car's own.
  static CarController& SpawnNotPlayabe(const CarInfo::DataPtr& car, CarSpawnPoint& point, RaceType type,
                                        int level, int stars);
  static CarController& RespawnOurPlayerAtFinish();                      // in place of a wreck or of no car
  static ProfileCar NewProfileCar(schema::CarBaseId baseId, int level);  // throws when the catalogue lacks it
  static void SetupOurPlayer();  // input, camera and normal time for the local player's car

  struct Network {
    static CarController& ServerRespawnCar(Type type, Participant& player, const ProfileCar& car,
                                           bool resetHP);
    static CarController& ClientRespawnPlayer(Participant& player, const Vec3& position, const Quat& rotation,
                                              const ProfileCar& car, std::span<const float> bonuses);
  };

  void OnDisabled() override { _carVisualPresetIds.clear(); }
  static void Describe(FieldTable& table);

 private:
  static CarController& FinishCar(Participant& player, const ProfileCar& car, RaceType type);
  void SetupVisualPreset(Participant& player, CarController& car);

  std::unordered_map<RoadSegmentRef, std::vector<Ref<CarSpawnPoint>>> _respawnPointsMap;
  // Still free, by template; the last goes first.
  std::map<std::string, std::vector<int>> _carVisualPresetIds;
  std::vector<ParticipantPtr> _notPlayables;
};

}  // namespace zr
