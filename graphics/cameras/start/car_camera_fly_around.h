#pragma once

#include <string>
#include <vector>

#include "graphics/cameras/start/animated_car_camera.h"
#include "race/upward/looks/race_cameras.h"

namespace zr {

// Base of the intros that fly round the grid before the countdown. Their routines run on the rig's animator, because
// the race switches the camera's own object off and on whenever it attaches it.
class IntroCarCamera : public AnimatedCarCamera {
 public:
  static bool IsTutorialIntro();
  // By a key or a tap in this frame; never while a race server gives the start.
  static bool IsSkipRequested();
  static void HideBanners();  // and the team markers over the cars
  bool Finish();              // stops the flight and hides the banners; false when that has happened already
  static void Describe(FieldTable& table);

 protected:
  bool RunLateFrame();  // true when the player asks to skip the intro

  TypeCarCamera _nextCamera = TypeCarCamera::CountDown;
  std::vector<std::string> _randomAnimations;  // states of the animator
  float _delayBetweenFlyArounds = 1;           // seconds

  bool _isFinished = false;
  size_t _currentStep = 0;
};

// The intro of a race alone: it visits cars on the grid, or the teammates in a multiplayer race. In a boss trial it stays
// with the boss, and in the tutorial's first race with the player.
class CarCameraFlyAround : public IntroCarCamera {
 public:
  static constexpr float MinSqrDistanceFromBasePoint = 900;  // square metres

  // The nearest start point in use within 30 m, else the point itself.
  static Vec3 NearestSpawnPointTo(const Vec3& point);
  int FlyAroundsCount() const;
  void NextCamera(bool fade);

  void OnStarted() override;
  void OnLateFrame() override;
  static void Describe(FieldTable& table);

 private:
  Routine Run();
  Routine FlyAround();
  void SelectPositions();
  void SelectAnimations();
  void Follow(const SceneObject& car);

  int _numFlyArounds = 3;  // in team races and early in the tutorial
  int _numFlyAroundsNoTeams = 7;
  std::vector<std::string> _randomAnimationsHuge;  // wide enough for a boss
  bool _useRandomAnimation = true;

  std::vector<Vec3> _selectedPositions;
  std::vector<std::string> _selectedAnimations;
  Quat _basePointRotation;
};

// The intro of a team race: the second team and then the first, each with its banner.
class CarCameraFlyAroundTeam : public IntroCarCamera {
 public:
  void SetPosition(int teamIndex);  // to the middle of its start points; nothing for an empty team
  void NextCamera(bool fade);

  void OnStarted() override;
  void OnLateFrame() override;
  static void Describe(FieldTable& table);

 private:
  Routine Run();

  int _animationsPerTeam = 1;

  std::string _prevAnimation;
};

}  // namespace zr
