#pragma once

#include <memory>
#include <string>
#include <vector>

#include "graphics/cameras/car_cameras_asset.h"
#include "race/session/participant.h"
#include "race/session/race_session.h"

namespace zr {

// A race until the race flow takes over: cars stand on the grid, start after a countdown and drive so many laps; then,
// or on the back key, the garage returns. The player steers with left and right, drifts with down and burns nitro with
// up or space; on a touch screen by holding a side, with a swipe down and a swipe up. Stands in a race scene.
class FirstDrive : public Component, public RaceSession {
 public:
  // --- settings ---
  std::vector<std::string> cars;  // templates; the player's first
  std::shared_ptr<CarCamerasAsset> cameras;
  float countdown = 3;  // seconds
  int laps = 3;

  bool IsGameStarted() const override { return RaceTime() >= 0; }
  float RaceTime() const override;
  float CountdownTime() const override { return std::max(-RaceTime(), 0.0f); }
  std::span<const Ref<Participant>> Participants() const override { return _participants; }

  int PlayerLaps() const { return _racers.empty() ? 0 : _racers.front().laps; }

  void OnStarted() override;
  void OnStep() override;
  void OnFrame() override;
  void OnDestroyed() override;
  static void Describe(FieldTable& table);

 private:
  struct Racer {
    std::unique_ptr<Participant> driver;
    bool isBehindFinish = true;
    int laps = -1;  // the grid stands before the line
  };
  void AddRacer(const std::string& car, const Vec3& position, const Quat& rotation);
  void SteerByPlayer(CarController& car);
  static void SteerByRoad(CarController& car);
  void CountLap(Racer& racer) const;
  void Leave();

  std::vector<Racer> _racers;
  std::vector<Ref<Participant>> _participants;
  double _startTime = 0;  // scaled seconds
  Vec3 _finish, _finishForward;
  bool _isLeaving = false;
};

}  // namespace zr
