#pragma once

#include <memory>
#include <optional>
#include <string>

#include "platform/core/notification.h"
#include "platform/scene/object.h"
#include "race/track/road_position_static.h"
#include "server/cars/car_info.h"

namespace zr {

class CarController;
class CarSpawnPoint;
class DamageDealer;
class Fleet;
class GateScore;
class OwnedCar;
class PowerUpReceiver;
struct Contact;
enum class DestructReason;
enum class RaceStatsType;

namespace schema {
struct League;
}

// A team of 0 or less is nobody's.
inline bool AreTeamMates(int team, int otherTeam) { return team >= 1 && team == otherTeam; }

// How a new car is put on the track.
struct CarPlacement {
  bool attachToSpline = true;  // on the road's surface and along it, rather than exactly where asked
  // 0..1 between the two lanes; any other value keeps the side that was asked for.
  float desiredInterpolation = -1;
};

// One racer of the running race, whichever car it drives at the moment: the local player, another human, a bot, or a car
// that races nobody. It keeps who the racer is, how far its race has come and where it respawns, and turns what its
// car does into race statistics.
//
// Participants outlive their cars. The race, the line-up and the player context own them through std::shared_ptr;
// everybody else holds a Ref.
class Participant : public Living, public std::enable_shared_from_this<Participant> {
 public:
  // How the last car was destroyed.
  struct DestructionInfo {
    DestructReason reason;
    std::string attackerName;
    Ref<CarController> attackerCarController;
    std::optional<Vec3> localCollisionPoint;  // in the frame of the victim's car
  };

  // A place on the road from which a respawn point is chosen.
  struct SavedRoadPosition {
    RoadSegmentRef segment;
    float splinePosition = 0;  // metres along the segment
    float fLaneIndex = 0;      // lane index plus the share of the way to the next lane
  };

  Participant();
  ~Participant() override;

  // --- who it is ---
  std::string id;  // unique within the race
  std::string name, avatarIconId;
  int team = 0;                // 1 or 2 in team races, -1 in solo races, 0 when never set
  int teamServer = 0;          // as the race server numbers the teams
  bool isBot = false;          // driven by the AI; on the race server also a human who isn't connected
  bool isNotPlayable = false;  // ambient cars, bosses, simulation cars
  bool usePool = false;        // its cars come from the car pool and return there
  bool hasAutopilot = false;   // a human racer whose car the AI drives, to try races without a player
  std::shared_ptr<schema::League> league;
  const std::unique_ptr<Fleet> fleet;  // the cars that the racer brought

  bool IsHuman() const { return !isBot && !isNotPlayable; }
  bool IsDrivenByAI() const { return !IsHuman() || hasAutopilot; }
  void SelectTeam(int number) { team = number; }

  // --- its car ---
  Ref<CarController> currentCarController;  // none between the removal of a car and the next spawn
  Ref<CarController> carPrefab;             // the template of that car
  Ref<PowerUpReceiver> powerUpReceiver;
  schema::CarBaseId currentCarName = schema::CarBaseId::None;
  CarInfo::DataPtr carData;  // none when the catalogue doesn't know the car
  int carLevel = 0;
  int lastCarRank = 0;
  int visualPresetId = -1;        // -1 until one is chosen
  int energyCapacitiesCount = 0;  // nitro capacities kept from the last car
  int destructTick = 0;           // server tick in which the respawn began; 0 after a spawn
  bool isNewPlayer = false;       // has had no fully initialised car in this race
  Notification<Participant&> onDestroyCar;

  // `data` names the catalogue entry: the skins of one model share their template.
  CarController& SpawnCar(const CarInfo::DataPtr& data, const Vec3& position, const Quat& rotation, int level,
                          bool attachToSpline);
  CarController& SpawnCar(const CarInfo::DataPtr& data, CarSpawnPoint& point, int level,
                          CarPlacement placement);
  void OnCompleteCarInitialization();
  void UpdateCarRank(const OwnedCar& car);
  void DestroyCar();       // removes the car from the race
  virtual void Destroy();  // the racer leaves the race
  int CarsBroken() const;  // of its fleet

  // --- its race ---
  bool isRaceStarted = false, isRaceEnded = false;
  int positionOnFinish = 0;          // from 1, also for those who failed, from the back; 0 while it drives
  float stoppedTime = 0;             // seconds of race time at which it finished; 0 until then
  float coveredDistancePercent = 0;  // when it finished

  void Reset();  // for the next race
  void StartRace();
  void StopRaceTime();
  void SetNewStatus() { isNewPlayer = true; }
  void ClearNewStatus() { isNewPlayer = false; }

  // --- where it respawns ---
  bool IsTimeToSaveRoadPosition() const;
  void SaveRoadPosition(RoadSegmentRef segment, float splinePosition, float fLaneIndex);
  void ClearRoadPosition() { _hasLastRoadPosition = false; }
  void SaveLastWorldPosition();
  void Debug_SaveLastPosition(const Vec3& position) { _lastWorldPosition = position; }
  bool HasLastRoadPosition() const { return _hasLastRoadPosition; }
  const SavedRoadPosition& LastSaved() const { return _last; }
  const SavedRoadPosition& PreviousSaved() const { return _previous; }  // on the segment before that
  const RoadPositionStatic::Sample& LastRoadPosition() const { return _lastRoadPosition; }
  const std::optional<Vec3>& LastWorldPosition() const { return _lastWorldPosition; }

  // --- how its last car ended ---
  const DestructionInfo& DestructInfo() const { return _destructionInfo; }
  void StoreDestructionInfo(DestructReason reason);
  void StoreDestructionInfo(DestructReason reason, Ref<DamageDealer> dealer, const Contact* contact);
  void ClearDestructionInfo();

  // --- score gates ---
  void PassGate(GateScore& gate);  // continues the combo
  void ResetGatePass(Ref<GateScore> gate);
  void AddGateTime(float seconds);
  void AddGateScore(int points);
  const Ref<GateScore>& LastGate() const { return _lastGateScore; }
  int GateComboCount() const { return _gateComboCount; }

  // --- what its car does, booked as race statistics ---
  void StartJump();
  void AddJumpTime(float seconds);
  void OnCarWrecked();
  void OnJumpPerformed();
  void OnTrickPerformed();
  void FinishJump();
  float JumpDuration() const { return _jumpDuration; }  // seconds of the current or the last jump
  void StartDrift();
  void FinishDrift();
  void AddDriftScore(int points);
  void AddDriveDistance(float metres);
  float UncountedMiles() const { return _distance; }  // less than one
  void ContinueDistance(const Participant& earlier) { _distance = earlier._distance; }
  void AddSpeedStat(int mph);
  void StartWallCollision();
  void StopWallCollision();
  void AddRaceStats(RaceStatsType type);

 private:
  CarController& TakeCar(CarController& car, const CarInfo::DataPtr& data, int level);

  SavedRoadPosition _last, _previous;
  RoadPositionStatic::Sample _lastRoadPosition;
  std::optional<Vec3> _lastWorldPosition;
  bool _hasLastRoadPosition = false;
  double _lastSaveRoadPositionTime = 0;  // real seconds

  DestructionInfo _destructionInfo;
  Ref<GateScore> _lastGateScore;
  int _gateComboCount = 0;

  bool _isInJump = false, _isInDrift = false;
  float _jumpDuration = 0;        // seconds
  float _currentDrift = 0;        // metres driven in the running drift
  float _distance = 0;            // see UncountedMiles
  double _timeSpeedometer = 0;    // game time of the last speed sample
  double _timeWallCollision = 0;  // game time at which the wall contact began; 0 without one
};

using ParticipantPtr = std::shared_ptr<Participant>;

// A human racer: the local player, or a remote one.
class PlayerParticipant : public Participant {
 public:
  PlayerParticipant();  // the local player, from the profile
  PlayerParticipant(std::string id, std::string name, int team, int teamServer, std::string iconId,
                    int level);
};

// A racer that the AI drives. Without a name it gets a generated one.
class BotParticipant : public Participant {
 public:
  BotParticipant(int carLevel, std::string name, int team, std::string iconId);
  void Destroy() override;
};

// A car that races nobody.
class NotPlayableParticipant : public Participant {
 public:
  NotPlayableParticipant();
};

}  // namespace zr
