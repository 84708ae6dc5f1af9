#pragma once

#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "foundation/startup/singletons.h"
#include "platform/core/notification.h"
#include "race/session/scene/race_type.h"
#include "server/cars/car_info.h"

namespace zr {

class CarAIAsset;
class CarController;
class CarSpawnPoint;
class Participant;
class RaceEndCollider;
class RaceLeaderBoard;
enum class TypeCarCamera;
struct CarAIShare;
struct RaceEvent;
using ParticipantPtr = std::shared_ptr<Participant>;

// The race of a race scene, which is on, paused or off. Turning it on applies the selected race definition to the scene
// and creates the opponents. It also switches the cameras and puts cars back on the road. The countdown and the finish
// are RaceEndController's. The same class runs offline, on the race server and on its clients.
class Race : public SingletonDestructible<Race> {
 public:
  enum class State { On = 0, Pause = 20, Off = 49 };

  // Start and finish of one of the tracks that the scene hosts.
  struct ModeSettings {
    std::string trackCodeName;
    Ref<SceneObject> startGroup;  // the parent of its start points; may be none
    Ref<CarSpawnPoint> start;     // becomes the group's base point
    Ref<RaceEndCollider> finishCollider;
    std::vector<Ref<SceneObject>> stuffing;  // the optional objects that lie along this track
    schema::CarClass recommendedCarClass = schema::CarClass::None;
    static void Describe(FieldTable& table);
  };

  // --- settings ---
  RaceType raceType = RaceType::Main;
  std::shared_ptr<CarAIAsset> carAI;
  std::vector<ModeSettings> modeSettings;
  std::vector<Ref<SceneObject>> rootColliders;     // of the track, for simulations that copy it
  std::vector<Ref<SceneObject>> spectatorCameras;  // one of them shows a paused race
  std::vector<Ref<SceneObject>> stuffing;          // optional objects, which race definitions name
  float countdownPostStartDuration = 2;            // seconds for which countdown effects outlast the start
  bool withoutOpponents = false;                   // for working on a scene

  static inline Notification<> onSwitchStateToOn, onSwitchStateToPause, onSwitchStateToOff;
  static inline Notification<> onDisable;
  static inline Notification<> onRaceStart;  // turned on from off, before the countdown

  // --- state: race.cpp ---
  State GetState() const { return _state; }
  static bool IsOn() { return Instance() && Instance()->_state == State::On; }
  void On();
  void Pause();
  void Off();

  static bool IsLeague();
  static bool IsCampaign();
  static bool IsEvent();
  static bool IsDailyChallenge();

  const Ref<RaceLeaderBoard>& LeaderBoard() const { return _raceLeaderBoard; }
  std::span<const CarAIShare> CarAI() const;  // the kinds of bots for the race's goal
  // The last of that name; null when there is none.
  ModeSettings* GetModeSettings(std::string_view trackCodeName);
  bool OverrideSettingsForCurrentRace(const RaceEvent* race);  // false when the scene doesn't host its track
  void OnPlayerCarSelected() const;

  static bool IsBundleLoaded() { return !Instance() || Instance()->_isBundleLoaded; }
  void StartLoadingBundles();
  void StopLoadingBundles();

  void PrewarmCars() { _isPrewarmedCars = true; }
  bool IsPrewarmedCars() const { return _isPrewarmedCars; }
  static void PrewarmNonPlayable(schema::CarBaseId car, int count);

  // --- opponents, who are all participants but the local player: race_opponents.cpp ---
  const std::vector<ParticipantPtr>& Opponents() const { return _opponents; }
  int OpponentsLimit() const { return _opponentsLimit; }
  bool OpponentsExist() const { return !_opponents.empty(); }
  void CreateOpponents();
  void DestroyOpponentsCars();  // the bots leave the race
  void AddOpponent(const ParticipantPtr& opponent);
  bool RemoveOpponent(const Participant& opponent);  // false when it wasn't one
  Ref<Participant> GetOpponentById(std::string_view id) const;
  Ref<Participant> GetOpponentByIndex(int index) const;
  Ref<Participant> GetParticipantById(std::string_view id) const;
  // Whether any human but `except` is so near that he would see what comes or goes there. One who lies wrecked sees the
  // place of his wreck, also between its removal and his next car.
  static bool IsHumanNear(const Vec3& position, float metres, Ref<Participant> except = {});

  static ParticipantPtr CreateParticipant(bool isBot, std::string name, int team, bool isNotPlayable,
                                          std::string iconId, int level);
  static ParticipantPtr CreateOpponent(const CarInfo::DataPtr& car, CarSpawnPoint& point, int level);
  ParticipantPtr CreateMultiplayerNotPlayableOpponent(const CarInfo::DataPtr& car, CarSpawnPoint& point,
                                                      RaceType type) const;
  static float GetCreateOpponentRandomDelay();  // seconds
  static int CalculateBotLevel();
  static int CalculateBotLevel(int trophies, float random);  // `random` is 0..1

  // --- cameras: race_cameras.cpp ---
  void SelectCamera(TypeCarCamera type, bool fadeIn);
  void SetupCamera();  // for the player's car
  void SetupCamera(Ref<CarController> car, bool setupHud);
  static void SwitchCamera(Ref<SceneObject> from, Ref<SceneObject> to);
  void SetupSceneIntegratedHuds() const;
  static void ActivateCrashCamera(CarController& playerCar, Ref<CarController> opponentCar);
  static void DelayBeforePlayerRespawnBegin(float seconds);
  static void PositionStartCameraAtBasePoint();

  // --- putting cars back on the road: race_resets.cpp ---
  static void ResetCarPosition(Participant& participant);  // destroys its car, which then respawns
  static void ResetClientCar(Participant& participant, const Vec3& position, const Quat& rotation);
  static void Debug_ResetPlayerAtNamedPoint(Participant& participant, std::string_view pointName);
  static void Debug_ResetPlayerAtBase(Participant& participant);
  // Not only for developers: it also saves a player who has left a jump behind the finish. Forced, it acts on a client
  // too, and for a participant whose race has ended.
  static void Debug_ResetPlayerAtNearestSpawnPoint(Participant& participant, bool force);
  static bool IsCarsNear(const CarController& ourCar, const Vec3& position, float distanceSquared);

  void Init() override;
  void LateInit() override;
  void OnStarted() override;
  void OnDisabled() override;
  void OnBeforeDestroy() override;
  static void Describe(FieldTable& table);

 private:
  void StartRace();
  void ApplyTimeLimits(const RaceEvent& race) const;
  Routine LoadBundles();
  void CreateServerMultiplayerRaceOpponents();
  void CreateMultiplayerRaceOpponents();
  void CreateRaceOpponents();

  State _state = State::Off;
  std::vector<ParticipantPtr> _opponents;
  int _opponentsLimit = 0;
  Ref<RaceLeaderBoard> _raceLeaderBoard;
  Ref<SceneObject> _currentSpectatorCamera;
  Routine _bundleLoader;
  bool _isBundleLoaded = false;
  bool _isFullInited = false;
  bool _isPrewarmedCars = false;
};

}  // namespace zr
