#pragma once

#include <memory>
#include <string>
#include <vector>

#include "graphics/cameras/car_cameras_asset.h"
#include "race/car/controller/road_position.h"
#include "race/car/rating/car_stats.h"
#include "race/session/participants/participant.h"
#include "race/session/race_session.h"
#include "race/track/track_places.h"

namespace zr {

class CarAIAsset;
class Label;

// A race until the race flow takes over: cars stand on the grid, start after a countdown and drive so many laps; then,
// or on the back key, the garage returns. Destroyed and stuck cars come back on the road. Stands in a race scene.
class FirstDrive : public Component, public RaceSession {
 public:
  // --- settings ---
  std::vector<std::string> cars;  // templates; the player's own replaces the first
  std::shared_ptr<CarCamerasAsset> cameras;
  std::shared_ptr<CarAIAsset> drivers;  // of the other cars
  float countdown = 3;                  // seconds
  int laps = 3;
  Ref<Label> countdownText, placeText, lapText, speedText;

  int PlayerLaps() const { return _racers.empty() ? 0 : _racers.front().laps; }

  float RaceTime() const override;
  bool IsGameStarted() const override { return RaceTime() >= 0; }
  float CountdownTime() const override { return std::max(-RaceTime(), 0.0f); }
  std::span<const Ref<Participant>> Participants() const override { return _participants; }
  int GetPosition(const Participant& driver) const override;
  float GetDistanceToFinish(const CarController& car) const override;
  void ResetCarPosition(Participant& driver, bool avoidOtherCars) override;
  void RespawnCar(Participant& driver) override;

  void OnStarted() override;
  void OnStep() override;
  void OnFrame() override;
  void OnDestroyed() override;
  static void Describe(FieldTable& table);

 private:
  struct Racer {
    std::unique_ptr<Participant> driver;
    CarStats stats;
    std::string car;    // its template
    Vec3 lastPosition;  // of the car, for its return
    float secondsStuck = 0;
    float distanceToFinish = 0;  // metres, a little old away from the line
    int laps = -1;               // the grid stands before the line
  };
  void SpawnCar(Racer& racer, const TrackPlaces::Place& place);
  const TrackPlaces::Place& NearestRespawn(const Vec3& position) const;
  void Watch(Racer& racer);
  void ShowTexts() const;

  std::vector<Racer> _racers;
  std::vector<Ref<Participant>> _participants;
  TrackPlaces _places;
  RoadPosition _finish;
  double _startTime = 0;  // scaled seconds
  bool _isLeaving = false;
};

}  // namespace zr
