#include "app/first_drive.h"

#include "foundation/scenes/loading_scene_manager.h"
#include "graphics/cameras/car_camera.h"
#include "platform/format.h"
#include "platform/input.h"
#include "platform/time.h"
#include "race/car/car_controller.h"
#include "race/track/road.h"
#include "race/track/track_places.h"

namespace zr {

template struct Registered<FirstDrive>;

float FirstDrive::RaceTime() const { return static_cast<float>(Time::Now() - _startTime); }

void FirstDrive::OnStarted() {
  _startTime = Time::Now() + countdown;
  Upward<RaceSession>::Offer(this);
  const TrackPlaces places = TrackPlaces::Find(*Road::Instance()->track);
  _finish = places.finish.position;
  _finishForward = places.finish.rotation * Vec3::Forward();
  // The player starts from the middle of the field.
  const size_t count = std::min(cars.size(), places.grid.size());
  for (size_t i = 0; i < count; ++i) {
    const TrackPlaces::Place& place = places.grid[(i + count / 2) % count];
    AddRacer(cars[i], place.position, place.rotation);
  }
  if (_racers.empty()) return;
  cameras->SelectCamera(TypeCarCamera::Race, false);
  const Ref<CarCamera> camera = CarCamerasAsset::CurrentCamera();
  camera->AttachToCar(*PlayerContext::Car());
  camera->Object().SetActive(true);
}

void FirstDrive::AddRacer(const std::string& car, const Vec3& position, const Quat& rotation) {
  const Ref<CarController> made = Copy(Resources::LoadTemplate<CarController>(car));
  if (!made) return;
  made->Object().SetPose(position, rotation);
  RoadPosition place;
  RoadPositionStatic::AttachToRoad(place, position, rotation * Vec3::Forward());
  made->Init(place);
  made->OnSpawn();

  Racer& racer = _racers.emplace_back();
  racer.driver = std::make_unique<Participant>();
  Participant& driver = *racer.driver;
  driver.id = Format("racer {0}", _racers.size());
  driver.isBot = _racers.size() > 1;
  if (!driver.isBot) PlayerContext::player = driver;
  _participants.push_back(driver);
  made->CompleteInitialization(driver, {});
  made->OnAttachParticipant(true, false);
}

void FirstDrive::OnStep() {
  for (Racer& racer : _racers) {
    const Ref<CarController> car = racer.driver->currentCarController;
    if (!car) continue;
    if (racer.driver->isBot)
      SteerByRoad(*car);
    else
      SteerByPlayer(*car);
    CountLap(racer);
  }
}

void FirstDrive::SteerByPlayer(CarController& car) {
  CarClientInput& input = car.ClientInput();
  float steering =
      static_cast<float>(Input::IsDown(Key::Right)) - static_cast<float>(Input::IsDown(Key::Left));
  bool drifts = Input::IsDown(Key::Down), boosts = Input::WentDown(Key::Up) || Input::WentDown(Key::Space);
  for (const Touch& touch : Input::Touches()) {
    const float swipe = touch.delta.y / Screen::Dpi();  // inches in this frame
    drifts = drifts || swipe < -0.1f;
    boosts = boosts || swipe > 0.1f;
    steering = touch.position.x * 2 < static_cast<float>(Screen::Width()) ? -1 : 1;
  }
  input.strafeValue = ToInteger<int8_t>(steering * 100);
  input.onSwipeDown = drifts;
  if (boosts && !car.BoostManager().IsApply() && IsGameStarted()) car.BoostManager().Apply(1);
}

// Towards a point some way ahead on the line that it is on.
void FirstDrive::SteerByRoad(CarController& car) {
  if (!RoadPositionStatic::IsValid(car.RoadState())) return;
  RoadPositionStatic::Sample ahead;
  RoadPositionStatic::TraceForward(car.RoadState(), 6 + car.CurrentSpeedMs() * 0.6f, ahead);
  const float angle =
      SignedAngle(car.Object().Forward(), ahead.position - car.Object().Position(), Vec3::Up());
  car.ClientInput().strafeValue = ToInteger<int8_t>(Clamp(angle * 10, -100, 100));
}

void FirstDrive::CountLap(Racer& racer) const {
  const Vec3 way = racer.driver->currentCarController->Object().Position() - _finish;
  if (Length(way) > 40) return;
  const bool isBehind = Dot(way, _finishForward) < 0;
  if (racer.isBehindFinish && !isBehind) ++racer.laps;
  racer.isBehindFinish = isBehind;
}

void FirstDrive::OnFrame() {
  if (Input::WentDown(Key::Back) || PlayerLaps() >= laps) Leave();
}

void FirstDrive::Leave() {
  if (!std::exchange(_isLeaving, true)) LoadingSceneManager::StartLoading(SceneName::Garage_new);
}

void FirstDrive::OnDestroyed() { PlayerContext::player = {}; }

void FirstDrive::Describe(FieldTable& table) {
  table.Field("cars", &FirstDrive::cars).Field("cameras", &FirstDrive::cameras);
  table.Field("countdown", &FirstDrive::countdown).Field("laps", &FirstDrive::laps);
  table.Priority(-10);  // before the cars' own step
}

}  // namespace zr
