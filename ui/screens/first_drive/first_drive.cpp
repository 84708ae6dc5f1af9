/*
 * Runs a whole lap race on its own, from the grid to the return to the garage. OnStarted finds the
 * track's places, fills _racers and only then spawns the cars. From there OnStep lets Watch keep
 * each car's last position, laps and distance to the line, while OnFrame shows them and decides
 * when to leave. The first racer is the player throughout. What belongs to the race lives in Racer
 * and not in the car, so a car can be replaced without losing its progress.
 */
#include "ui/screens/first_drive/first_drive.h"

#include "foundation/scenes/loading_scene_manager.h"
#include "graphics/cameras/car_camera.h"
#include "platform/canvas/label.h"
#include "platform/core/format.h"
#include "platform/core/time.h"
#include "platform/input/input.h"
#include "race/car/ai/car_ai.h"
#include "race/car/controller/car_controller.h"
#include "race/track/road.h"
#include "ui/screens/first_drive/first_garage.h"

namespace zr {

// An explicit instantiation: it makes the compiler emit the template's members for this type
// although no code here uses them.
template struct Registered<FirstDrive>;

// Negative during the countdown: with 3 seconds it runs from -3 to 0, the start. The difference is
// taken in double and narrowed afterwards, which keeps it exact late in a long session.
float FirstDrive::RaceTime() const { return static_cast<float>(Time::Now() - _startTime); }

void FirstDrive::OnStarted() {
  _startTime = Time::Now() + countdown;
  Upward<RaceSession>::Offer(this);
  _places = TrackPlaces::Find(*Road::Instance()->track);
  RoadPositionStatic::AttachToRoad(_finish, _places.finish.position,
                                   _places.finish.rotation * Vec3::Forward());
  // Cars beyond the places of the grid are left out.
  const size_t count = std::min(cars.size(), _places.grid.size());
  // Spawning waits for a second loop, when the list is complete. With six cars its shift by count
  // / 2 puts racer 0 on place 3 and racer 3 on place 0.
  for (size_t i = 0; i < count; ++i) {
    Racer& racer = _racers.emplace_back();
    // On the heap, so that the references in _participants and PlayerContext stay valid when
    // _racers grows and moves its elements.
    racer.driver = std::make_unique<Participant>();
    racer.driver->id = Format("racer {0}", i + 1);
    racer.driver->isBot = i > 0;
    racer.car = cars[i];
    if (i == 0) {
      PlayerContext::player = *racer.driver;
      // Without an owned car the player drives the first template with default stats.
      if (const Profile::CarPtr owned = FirstGarage::PlayersCar()) {
        racer.driver->carData = owned->data;
        racer.car = owned->data->prefab;
        racer.stats = CarStats::Of(*owned);
      }
    }
    _participants.push_back(*racer.driver);
  }
  // The player starts from the middle of the field.
  for (size_t i = 0; i < count; ++i) SpawnCar(_racers[i], _places.grid[(i + count / 2) % count]);
}

void FirstDrive::SpawnCar(Racer& racer, const TrackPlaces::Place& place) {
  const Ref<CarController> car = Copy(Resources::LoadTemplate<CarController>(racer.car));
  // The racer then stays in the list without a car; OnStep passes over it.
  if (!car) return;
  // Set down 0.4 above the place, so that the car doesn't start inside the road.
  car->Object().SetPose(place.position + Vec3::Up() * 0.4f, place.rotation);
  RoadPosition position;
  RoadPositionStatic::AttachToRoad(position, place.position, place.rotation * Vec3::Forward());
  car->Init(position);
  car->OnSpawn();
  car->CompleteInitialization(*racer.driver, racer.stats);
  car->OnAttachParticipant(true, false);
  if (racer.driver->isBot) {
    if (const Ref<CarAI> driver = CarAIManager::TryAddAI(*car))
      driver->Init(drivers->CurrentAISettings(0), RaceType::Vantor);
    return;
  }
  car->SetupInput();
  // The camera is chosen before it is asked for below. A respawn comes through here too, which
  // ties the camera to the new car.
  cameras->SelectCamera(TypeCarCamera::Race, false);
  CarCamera& camera = *CarCamerasAsset::CurrentCamera();
  camera.AttachToCar(*car);
  camera.Object().SetActive(true);
}

// Nearest in a straight line, not along the road. The track needs at least one respawn place,
// since the result is dereferenced.
const TrackPlaces::Place& FirstDrive::NearestRespawn(const Vec3& position) const {
  return *std::ranges::min_element(_places.respawns, {}, [&](const TrackPlaces::Place& place) {
    return Distance(place.position, position);
  });
}

// Moves the car that the driver already has, so the driver must have one; RespawnCar builds a new
// one.
void FirstDrive::ResetCarPosition(Participant& driver, bool) {
  CarController& car = *driver.currentCarController;
  const TrackPlaces::Place& place = NearestRespawn(car.Object().Position());
  car.Object().SetPose(place.position + Vec3::Up() * 0.4f, place.rotation);
  car.ResetState(true);
}

// Goes by the last position that Watch noted, as the old car may be gone. Laps and distance stay
// with the racer.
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
  // Slow cars count as stuck only after four seconds of racing, which gives the field time to pull
  // away. A single step at 3 m/s or more sets the time back to zero.
  const bool isStuck = RaceTime() > 4 && !car.IsDestroy() && car.CurrentSpeedMs() < 3;
  racer.secondsStuck = isStuck ? racer.secondsStuck + Time::Step() : 0;
  if (racer.secondsStuck > 1.5f) car.Reset();

  // The way along the road costs something: each car's turn comes five times a second, and in every step near the line.
  const auto turn = static_cast<int64_t>(&racer - _racers.data());
  const bool isNearFinish = Distance(racer.lastPosition, _places.finish.position) < 40;
  // The racer's index spreads the work over the frames: racer 0 is due in frame 12, racer 1 in
  // frame 11.
  if (!isNearFinish && (Time::Frame() + turn) % 12 != 0) return;
  const float distance = GetDistanceToFinish(car);
  // The old distance is kept; storing this value would look like a leap and count a lap.
  if (distance == Road::unreachable) return;
  // Over the line the distance leaps to a whole lap, and back again for a car that is put back before it.
  constexpr float leap = 300;  // metres
  // From 5 m before the line to 1990 m after it is a leap of 1985, so a lap is added. The first
  // crossing only lifts laps from -1 to 0. As the first comparison is with 0, the grid must stand
  // less than 300 m before the line.
  const float before = std::exchange(racer.distanceToFinish, distance);
  if (distance > before + leap) ++racer.laps;
  if (distance < before - leap) --racer.laps;
}

float FirstDrive::GetDistanceToFinish(const CarController& car) const {
  const RoadPosition& place = car.RoadState();
  // On the finish's own segment, a car beyond the line has nearly a whole lap to go: the rest of
  // this segment plus the way from the next one. At 40 on a segment of 100, that rest is 60.
  const bool isPastLine =
      place.segmentId == _finish.segmentId && place.splineParameter > _finish.splineParameter;
  if (!isPastLine) return Road::GetDistanceTo(place, _finish);
  const RoadSegment& segment = *Road::GetSegmentByIndex(place.segmentId);
  const RoadPosition next{.segmentId = segment.RightEdge().defaultSegment->segment->Id()};
  return segment.Lanes().front().Length() - place.splineParameter + Road::GetDistanceTo(next, _finish);
}

int FirstDrive::GetPosition(const Participant& driver) const {
  const auto own =
      std::ranges::find_if(_racers, [&](const Racer& racer) { return racer.driver.get() == &driver; });
  // A driver who isn't in this race has no place.
  if (own == _racers.end()) return -1;
  // Counts the racers ahead: more laps win, then the shorter distance, negated so that greater
  // means better. On equal laps, 150 m left beats 200 m. The strict comparison leaves out the
  // driver, and equal racers share a place.
  return 1 + static_cast<int>(std::ranges::count_if(_racers, [&](const Racer& racer) {
           return std::pair(racer.laps, -racer.distanceToFinish) >
                  std::pair(own->laps, -own->distanceToFinish);
         }));
}

void FirstDrive::ShowTexts() const {
  const Ref<CarController> car = PlayerContext::Car();
  const float time = RaceTime();
  // Rounded up, so 2.3 seconds before the start show 3. GO! stays for the first second of the
  // race.
  countdownText->text = time < 0 ? Format("{0}", ToInt(std::ceil(-time))) : time < 1 ? "GO!" : "";
  placeText->text = Format("{0}/{1}", GetPosition(*_racers.front().driver), _racers.size());
  // Clamped at both ends: -1 laps on the grid show lap 1, and three finished laps of three still
  // show 3.
  lapText->text = Format("LAP {0}/{1}", std::clamp(PlayerLaps() + 1, 1, laps), laps);
  speedText->text = Format("{0} km/h", car ? RoundToInt(std::fabs(car->CurrentSpeedKmh())) : 0);
}

void FirstDrive::OnFrame() {
  if (countdownText && !_racers.empty()) ShowTexts();
  // Once leaving has begun nothing gets past this line, so the garage is loaded only once even if
  // the back key is pressed again.
  if (_isLeaving || (!Input::WentDown(Key::Back) && PlayerLaps() < laps)) return;
  _isLeaving = true;
  LoadingSceneManager::StartLoading(SceneName::Garage_new);
}

// The player's participant belongs to _racers and goes with them, so the global context must let
// go of it.
void FirstDrive::OnDestroyed() { PlayerContext::player = {}; }

void FirstDrive::Describe(FieldTable& table) {
  table.Field("cars", &FirstDrive::cars).Field("cameras", &FirstDrive::cameras);
  table.Field("drivers", &FirstDrive::drivers).Field("countdown", &FirstDrive::countdown);
  table.Field("laps", &FirstDrive::laps).Field("countdownText", &FirstDrive::countdownText);
  table.Field("placeText", &FirstDrive::placeText).Field("lapText", &FirstDrive::lapText);
  table.Field("speedText", &FirstDrive::speedText);
}

}  // namespace zr
