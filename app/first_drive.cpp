/*
 * Runs a lap race from the grid to the return to the garage. The start creates the racers and
 * spawns their cars, each step looks for stuck cars and finished laps, and each frame decides
 * whether to leave. The racers list is shared by all of this: it owns the participants, and its
 * first entry is the player. Reset and respawn are given a participant and use the nearest respawn
 * place.
 */
#include "app/first_drive.h"

#include "foundation/scenes/loading_scene_manager.h"
#include "graphics/cameras/car_camera.h"
#include "platform/format.h"
#include "platform/input.h"
#include "platform/time.h"
#include "race/car/ai/car_ai.h"
#include "race/car/car_controller.h"
#include "race/track/road.h"

namespace zr {

template struct Registered<FirstDrive>;

float FirstDrive::RaceTime() const { return static_cast<float>(Time::Now() - _startTime); }

// Registers all racers before the first car is spawned. The grid places are then shifted by half
// the field: with eight racers the player, at index 0, gets place 4, and index 4 wraps round to
// place 0.
void FirstDrive::OnStarted() {
  // The start lies ahead by the countdown, so RaceTime is negative until then: with a countdown of
  // 3 it begins at -3.
  _startTime = Time::Now() + countdown;
  Upward<RaceSession>::Offer(this);
  _places = TrackPlaces::Find(*Road::Instance()->track);
  // The shorter of the two lists limits the field, so no racer is left without a grid place.
  const size_t count = std::min(cars.size(), _places.grid.size());
  for (size_t i = 0; i < count; ++i) {
    Racer& racer = _racers.emplace_back();
    // Kept on the heap, so that the references in PlayerContext and `_participants` stay valid
    // when `_racers` grows.
    racer.driver = std::make_unique<Participant>();
    racer.driver->id = Format("racer {0}", i + 1);
    racer.driver->isBot = i > 0;
    racer.car = cars[i];
    if (i == 0) PlayerContext::player = *racer.driver;
    _participants.push_back(*racer.driver);
  }
  // The player starts from the middle of the field.
  for (size_t i = 0; i < count; ++i) SpawnCar(_racers[i], _places.grid[(i + count / 2) % count]);
}

void FirstDrive::SpawnCar(Racer& racer, const TrackPlaces::Place& place) {
  const Ref<CarController> car = Copy(Resources::LoadTemplate<CarController>(racer.car));
  if (!car) return;
  // The car is set slightly above the place, while the road position below uses the place itself.
  car->Object().SetPose(place.position + Vec3::Up() * 0.4f, place.rotation);
  RoadPosition position;
  RoadPositionStatic::AttachToRoad(position, place.position, place.rotation * Vec3::Forward());
  car->Init(position);
  car->OnSpawn();
  car->CompleteInitialization(*racer.driver, {});
  car->OnAttachParticipant(true, false);
  // Bots leave the function here, since input and camera are set up for the player's car alone.
  if (racer.driver->isBot) {
    if (const Ref<CarAI> driver = CarAIManager::TryAddAI(*car))
      driver->Init(drivers->CurrentAISettings(0), RaceType::Vantor);
    return;
  }
  car->SetupInput();
  cameras->SelectCamera(TypeCarCamera::Race, false);
  CarCamera& camera = *CarCamerasAsset::CurrentCamera();
  camera.AttachToCar(*car);
  camera.Object().SetActive(true);
}

// Needs at least one respawn place, because the result of min_element is dereferenced unchecked.
// At equal distance the first place wins.
const TrackPlaces::Place& FirstDrive::NearestRespawn(const Vec3& position) const {
  return *std::ranges::min_element(_places.respawns, {}, [&](const TrackPlaces::Place& place) {
    return Distance(place.position, position);
  });
}

// Moves the car that the driver has, which must exist, whereas RespawnCar makes a new one.
void FirstDrive::ResetCarPosition(Participant& driver, bool) {
  CarController& car = *driver.currentCarController;
  const TrackPlaces::Place& place = NearestRespawn(car.Object().Position());
  car.Object().SetPose(place.position + Vec3::Up() * 0.4f, place.rotation);
  car.ResetState(true);
}

// Starts from the position that Watch noted last, so it does not need the old car.
void FirstDrive::RespawnCar(Participant& driver) {
  for (Racer& racer : _racers)
    if (racer.driver.get() == &driver) SpawnCar(racer, NearestRespawn(racer.lastPosition));
}

void FirstDrive::OnStep() {
  for (Racer& racer : _racers)
    if (racer.driver->currentCarController) Watch(racer);
}

void FirstDrive::Watch(Racer& racer) {
  CarController& car = *racer.driver->currentCarController;
  racer.lastPosition = car.Object().Position();
  // The first four seconds are exempt, as cars are still getting up to speed.
  const bool isStuck = RaceTime() > 4 && !car.IsDestroy() && car.CurrentSpeedMs() < 3;
  // The slow time must be unbroken: one step at 3 m/s or more sets it back to 0.
  racer.secondsStuck = isStuck ? racer.secondsStuck + Time::Step() : 0;
  if (racer.secondsStuck > 1.5f) car.Reset();

  const TrackPlaces::Place& finish = _places.finish;
  const Vec3 way = racer.lastPosition - finish.position;
  // Far from the finish a car can also cross the plane of the line. Such crossings are ignored,
  // and the remembered side stays as it was.
  if (Length(way) > 40) return;
  // The dot product is negative before the line: 2 units short of it gives -2, and 1 unit past it
  // gives 1. The change from behind to not behind counts the lap.
  const bool isBehind = Dot(way, finish.rotation * Vec3::Forward()) < 0;
  if (racer.isBehindFinish && !isBehind) ++racer.laps;
  racer.isBehindFinish = isBehind;
}

void FirstDrive::OnFrame() {
  // Frames can still come while the garage loads, so the flag makes sure that loading starts once.
  if (_isLeaving || (!Input::WentDown(Key::Back) && PlayerLaps() < laps)) return;
  _isLeaving = true;
  LoadingSceneManager::StartLoading(SceneName::Garage_new);
}

// The player's participant belongs to `_racers` and goes with this object, so the shared reference
// is cleared.
void FirstDrive::OnDestroyed() { PlayerContext::player = {}; }

void FirstDrive::Describe(FieldTable& table) {
  table.Field("cars", &FirstDrive::cars).Field("cameras", &FirstDrive::cameras);
  table.Field("drivers", &FirstDrive::drivers).Field("countdown", &FirstDrive::countdown);
  table.Field("laps", &FirstDrive::laps);
}

}  // namespace zr
