/*
 * Gives a racer its cars, remembers where it drove and how a car was lost, and turns its driving
 * into race statistics. Both ways of spawning end in TakeCar, which points the racer at the new
 * car; DestroyCar saves what must outlive that car before letting it go. Jumps, drifts and wall
 * contacts work in pairs: a start sets a flag or a time, and the matching finish books the result
 * and clears it. Reset prepares the same racer for another race.
 */
#include "race/session/participants/participant.h"

#include "foundation/settings/gameplay_settings.h"
#include "foundation/settings/score_settings.h"
#include "platform/core/time.h"
#include "platform/physics/physics.h"
#include "race/car/controller/car_controller.h"
#include "race/car/controller/car_controller_ref.h"
#include "race/car/processor/car_boost_input_manager.h"
#include "race/gameplay/collidables/collidable.h"
#include "race/gameplay/damage/damage_dealer.h"
#include "race/gameplay/damage/gameplay_destructible.h"
#include "race/gameplay/pickups/power_up_receiver.h"
#include "race/net/u_network.h"
#include "race/session/flow/race_end_controller.h"
#include "race/session/gates/gate_score.h"
#include "race/session/participants/bot_names.h"
#include "race/session/scoring/race_score_manager.h"
#include "race/session/scoring/race_stats.h"
#include "race/session/spawning/car_pool_temp.h"
#include "race/session/spawning/car_spawn_manager.h"
#include "race/upward/looks/car_vfx_lifetime.h"
#include "server/cars/rating_manager.h"
#include "server/profile/fleet.h"
#include "server/profile/owned_car.h"
#include "server/profile/profile.h"
#include "services/analytics/event_upload_sdk.h"

namespace zr {
namespace {

constexpr double saveRoadPositionInterval = 0.5;  // real seconds
constexpr float milesPerMetre = 0.00062137097f;

// Statistics count times in hundredths of a second.
int Hundredths(float seconds) { return RoundToInt(seconds * 100); }

// The bytes 10, 27 and 44 read "0A-1B-2C".
std::string HyphenatedHex(std::span<const uint8_t> bytes) {
  std::string text;
  for (const uint8_t byte : bytes)
    text += Format("{0}{1:X}{2:X}", text.empty() ? "" : "-", byte >> 4, byte & 15);
  return text;
}

}  // namespace

// The header only declares Fleet, so the constructor and the destructor must stand here, where the
// type is complete and its unique_ptr can delete it.
Participant::Participant() : fleet(std::make_unique<Fleet>()), _destructionInfo{DestructReason::None} {}
Participant::~Participant() = default;

// --- its car ---

CarController& Participant::SpawnCar(const CarInfo::DataPtr& data, const Vec3& position, const Quat& rotation,
                                     int level, bool attachToSpline) {
  constexpr float middleOfTheRoad = 0.5f;
  return TakeCar(
      CarSpawnManager::SpawnCar(*data, position, rotation, usePool, {attachToSpline, middleOfTheRoad}), data,
      level);
}

CarController& Participant::SpawnCar(const CarInfo::DataPtr& data, CarSpawnPoint& point, int level,
                                     CarPlacement placement) {
  return TakeCar(point.SpawnCar(*data, usePool, placement), data, level);
}

// Overwrites the fields of the earlier car without removing that car, so DestroyCar has to come
// first if there still is one.
CarController& Participant::TakeCar(CarController& car, const CarInfo::DataPtr& data, int level) {
  carPrefab = CarControllerRef(data->prefab).Prefab();
  currentCarController = car;
  currentCarName = data->baseId;
  carData = data;
  carLevel = level;
  powerUpReceiver = car.Get<PowerUpReceiver>();
  destructTick = 0;
  return car;
}

// Only the flag is cleared: LastSaved and PreviousSaved still return the old places, so ask
// HasLastRoadPosition before using them.
void Participant::OnCompleteCarInitialization() {
  ClearRoadPosition();
  ClearNewStatus();
}

void Participant::UpdateCarRank(const OwnedCar& car) { lastCarRank = RatingManager::GetRating(car); }

void Participant::DestroyCar() {
  if (const Ref<CarController> car = currentCarController) {
    // This is read from the controller, so it must be taken before the car is destroyed or goes
    // back to the pool.
    energyCapacitiesCount = car->BoostManager().AvailableCapacities();
    if (!_lastWorldPosition) SaveLastWorldPosition();
    if (car->CarProfile()) car->CarProfile()->SetAlive(car->Destructible()->IsAlive());
    Upward<CarVfxLifetime>::Get().ReleaseParticles(*car);
    if (!usePool)
      zr::Destroy(car->Object());
    else if (const Ref<CarPoolTemp> pool = CarPoolTemp::Instance())
      pool->ReleaseCar(car->Object());
    // The reference is dropped before the listeners run, so they meet a racer without a car. Its
    // name, data and level still describe the lost one.
    currentCarController = {};
    onDestroyCar.SafetyInvoke(*this);
    ResetGatePass({});
  }
  carPrefab = {};
}

void Participant::Destroy() {
  DestroyCar();
  _last.segment = _previous.segment = {};
  _lastGateScore = {};
}

int Participant::CarsBroken() const {
  return static_cast<int>(std::ranges::count(fleet->SelectedCars(), false, &OwnedCar::IsAlive));
}

// --- its race ---

void Participant::Reset() {
  // The begun mile in _distance is left alone, so 0.4 miles from this race count towards the next
  // full one.
  stoppedTime = 0;
  isRaceEnded = isRaceStarted = false;
  positionOnFinish = 0;
  _lastWorldPosition.reset();
  ClearRoadPosition();
  _isInDrift = false;
  _currentDrift = 0;
  _timeSpeedometer = _timeWallCollision = 0;
  ResetGatePass({});
  ClearDestructionInfo();
}

// Its race may have ended already: a client that comes late hears of the finishes before it has the cars.
void Participant::StartRace() { isRaceStarted = true; }

void Participant::StopRaceTime() {
  const Ref<RaceEndController> flow = RaceEndController::Instance();
  if (flow && !UNetwork::IsPureClient()) stoppedTime = flow->Timer().StoppedTime();
}

// --- where it respawns ---

bool Participant::IsTimeToSaveRoadPosition() const {
  return Time::RealNow() - _lastSaveRoadPositionTime > saveRoadPositionInterval;
}

void Participant::SaveRoadPosition(RoadSegmentRef segment, float splinePosition, float fLaneIndex) {
  // The previous place changes only with the segment. After saves at 10 and 20 on segment A and at
  // 5 on segment B, the last place is B at 5 and the previous one A at 20, the latest on A.
  if (segment != _last.segment) _previous = _last;
  _last = {segment, splinePosition, fLaneIndex};
  _hasLastRoadPosition = true;
  SaveLastWorldPosition();
  if (currentCarController && RoadPositionStatic::IsValid(currentCarController->RoadState()))
    _lastRoadPosition = currentCarController->GetRoadSample();
  _lastSaveRoadPositionTime = Time::RealNow();
}

void Participant::SaveLastWorldPosition() {
  if (currentCarController) _lastWorldPosition = currentCarController->Object().Position();
}

// --- how its last car ended ---

void Participant::StoreDestructionInfo(DestructReason reason) {
  _destructionInfo.reason = reason;
  _destructionInfo.localCollisionPoint.reset();
}

void Participant::StoreDestructionInfo(DestructReason reason, Ref<DamageDealer> dealer,
                                       const Contact* contact) {
  StoreDestructionInfo(reason);
  if (dealer) {
    const Ref<Collidable> collidable = dealer->GetCollidable();
    _destructionInfo.attackerName = dealer->opponentName;
    _destructionInfo.attackerCarController = collidable ? collidable->GetCarController() : nullptr;
  }
  // The point is stored relative to the car, so this needs the car and must run before DestroyCar.
  // With an unrotated car at (10, 0, 5), a contact at (11, 0, 5) becomes (1, 0, 0).
  if (currentCarController && contact && contact->count > 0) {
    const SceneObject& car = currentCarController->Object();
    _destructionInfo.localCollisionPoint =
        Inverse(car.Rotation()) * (contact->points[0].point - car.Position());
  }
}

void Participant::ClearDestructionInfo() {
  _destructionInfo.reason = DestructReason::None;
  _destructionInfo.attackerName.clear();
}

// --- score gates ---

void Participant::ResetGatePass(Ref<GateScore> gate) {
  // A gate given here counts as the first of the combo, so the next PassGate looks up number 2.
  // Without one, the next gate is number 1.
  _lastGateScore = gate;
  _gateComboCount = gate ? 1 : 0;
}

void Participant::PassGate(GateScore& gate) {
  _lastGateScore = gate;
  // The count rises before the lookup and stays raised when there is no data for it, so a gate
  // without a bonus still continues the combo.
  const auto* combo = GameplaySettings::RaceEvents().GetGateCombosData(++_gateComboCount);
  if (!combo) return;
  if (!GateScore::IsGateTime()) return AddGateScore(combo->scoreBonus);

  AddGateTime(combo->timeBonus);
  if (UNetwork::IsPureClient()) return;
  RaceScoreManager& scores = *RaceScoreManager::Instance();
  if (team == 1)
    scores.AddTeam1Time(combo->timeBonus);
  else
    scores.AddTeam2Time(combo->timeBonus);
}

void Participant::AddGateTime(float seconds) {
  // Less than half a hundredth rounds to 0 and books nothing: 0.004 s gives 0, while 1.25 s gives
  // 125.
  if (const int time = Hundredths(seconds); time > 0)
    RaceStats::AddStatsForCar(*this, RaceStatsType::GateTime, time);
}

void Participant::AddGateScore(int points) {
  RaceStats::AddStatsForCar(*this, RaceStatsType::GateScore, points);
}

// --- what its car does ---

void Participant::OnCarWrecked() {
  StopWallCollision();  // nobody reports the end of a wreck's contact
  if (_isInDrift) FinishDrift();
  if (!isNotPlayable && !isRaceEnded) RaceStats::AddStatsForCar(id, RaceStatsType::Destroyed);
}

// A bot's jump leaves the flag unset, so AddJumpTime and FinishJump return at once for it and its
// duration stays 0.
void Participant::StartJump() {
  _isInJump = !isBot;
  _jumpDuration = 0;
}

void Participant::AddJumpTime(float seconds) {
  if (!_isInJump || isRaceEnded) return;
  // The exact seconds are summed, while the progress value gets this step in rounded hundredths:
  // 0.016 s reports 2. FinishJump books from the sum, so the rounding of the steps doesn't pile up
  // in the final result.
  _jumpDuration += seconds;
  if (const int time = Hundredths(seconds); time > 0)
    RaceStats::UpdateStatsInProgress(*this, RaceStatsType::JumpDuration, time);
}

void Participant::OnJumpPerformed() {
  if (!currentCarController || isNotPlayable) return;
  if (!isBot) currentCarController->AddBoostCharge(1);
  AddRaceStats(RaceStatsType::SmallRampJump);
}

void Participant::OnTrickPerformed() {
  if (currentCarController && !isNotPlayable) AddRaceStats(RaceStatsType::AirTrick);
}

void Participant::FinishJump() {
  // Taking the flag away makes a second call do nothing. A jump of 1.5 s with a multiplier of 2 is
  // booked as 300.
  if (!std::exchange(_isInJump, false)) return;
  const float multiplier = GameplaySettings::Score().GetScoreStatData(RaceStatsType::JumpDuration).multiplier;
  RaceStats::AddStatsForCar(*this, RaceStatsType::JumpDuration, Hundredths(multiplier * _jumpDuration));
}

void Participant::StartDrift() {
  if (_isInDrift) FinishDrift();  // the car wasn't straight yet
  _isInDrift = true;
}

void Participant::FinishDrift() {
  _isInDrift = false;
  RaceStats::AddStatsForCar(*this, RaceStatsType::DriftLength, RoundToInt(std::exchange(_currentDrift, 0)));
}

void Participant::AddDriftScore(int points) {
  RaceStats::AddStatsForCar(*this, RaceStatsType::DriftScore, points);
}

void Participant::AddDriveDistance(float metres) {
  if (metres <= 0 || isRaceEnded) return;
  if (_isInDrift) _currentDrift += metres;
  // Miles gather until a whole one is full: 0.9996 plus 1 metre (0.00062) gives 1.00022, so 1 is
  // booked and 0.00022 stays.
  _distance += metres * milesPerMetre;
  if (_distance < 1) return;
  const int miles = ToInt(_distance);
  _distance -= static_cast<float>(miles);
  RaceStats::AddStatsForCar(*this, RaceStatsType::DriveDistance, miles);
}

void Participant::AddSpeedStat(int mph) {
  if (mph < 1 || isRaceEnded || Time::Now() - _timeSpeedometer < 1) return;
  _timeSpeedometer = Time::Now();
  RaceStats::AddStatsForCar(*this, RaceStatsType::Speed, mph, false);
}

void Participant::StartWallCollision() {
  if (!isRaceEnded) _timeWallCollision = Time::Now();
}

void Participant::StopWallCollision() {
  if (isRaceEnded || _timeWallCollision == 0) return;
  // The exchange sets the time back to 0, which stands for no contact, so a later report of the
  // same contact's end books nothing. Contacts that round to 0 seconds, such as 0.4, aren't booked
  // either.
  const int seconds = RoundToInt(static_cast<float>(Time::Now() - std::exchange(_timeWallCollision, 0)));
  if (seconds > 0) RaceStats::AddStatsForCar(*this, RaceStatsType::WallCollisions, seconds, false);
}

void Participant::AddRaceStats(RaceStatsType type) { RaceStats::AddStatsForCar(*this, type); }

// --- the kinds ---

PlayerParticipant::PlayerParticipant() {
  // These defaults stand when there is no profile. With a profile whose id is empty the fleet is
  // still loaded, but the id and name stay as here.
  id = "Player";
  name = Profile::playerName;
  team = -1;
  usePool = isNewPlayer = true;
  const Ref<Profile> profile = Profile::Instance();
  if (!profile) return;
  fleet->InitFromFleet(profile->Fleets().CurrentFleet());
  if (profile->profile.id.empty()) return;
  id = HyphenatedHex(*profile->profile.id);
  name = Profile::Server().name;
  avatarIconId = Profile::Server().iconId;
}

PlayerParticipant::PlayerParticipant(std::string id, std::string name, int team, int teamServer,
                                     std::string iconId, int level) {
  this->id = std::move(id);
  this->name = std::move(name);
  this->team = team;
  this->teamServer = teamServer;
  avatarIconId = std::move(iconId);
  carLevel = level;
  usePool = isNewPlayer = true;
  // On the race server a human begins as a bot, so IsDrivenByAI is true for him until this flag is
  // cleared.
  isBot = UNetwork::IsServer();
}

BotParticipant::BotParticipant(int carLevel, std::string name, int team, std::string iconId) {
  id = NewGuid();
  this->name = name.empty() ? BotNames::GetGeneratedName() : std::move(name);
  this->team = team;
  this->carLevel = carLevel;
  avatarIconId = std::move(iconId);
  isBot = usePool = isNewPlayer = true;
}

void BotParticipant::Destroy() {
  Participant::Destroy();
  BotNames::ReleaseName(name);
}

NotPlayableParticipant::NotPlayableParticipant() {
  id = NewGuid();
  name = "Minion";
  isBot = isNotPlayable = usePool = isNewPlayer = true;
}

}  // namespace zr
