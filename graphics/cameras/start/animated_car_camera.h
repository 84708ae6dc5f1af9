#pragma once

#include "graphics/cameras/car_camera.h"

namespace zr {

class Animator;

// Base of the cameras that an animator moves within a rig. Code places the rig's root, and the camera's state follows
// the animated pose, so that the next camera can fade from it.
class AnimatedCarCamera : public CarCamera {
 public:
  void SetPosition(const Vec3& position) { RigRoot().SetPosition(position); }
  static void Describe(FieldTable& table);

 protected:
  SceneObject& RigRoot() const;
  float PlayMove(const std::string& name);  // from its start; returns its seconds

  void UpdateCamera(float dt, float dtUnscaled) override;
  void OnCarAttach() override {}
  void OnCarSwitch() override {}
  void OnCarDetach() override {}

  Ref<Animator> _animator;  // has a state for each clip, of the same name
};

// The camera with which a race scene starts. It hands over to one of the fly-arounds as soon as it runs.
class CarCameraAnimation : public AnimatedCarCamera {
 public:
  void OnStarted() override;
};

// Plays random moves round the player's car, one after the other. It ignores fades.
class CarCameraIdle : public AnimatedCarCamera {
 public:
  void SetPosition();         // puts the rig on the player's car
  void NextAnim(float time);  // the next move begins after so many seconds and the pause

  void OnStarted() override;
  void OnLateFrame() override;
  static void Describe(FieldTable& table);

 protected:
  void UpdateCamera(float dt, float dtUnscaled) override;

 private:
  void Play();

  std::vector<std::string> _defaultAnimations;  // at least one
  float _pauseBetweenAnimations = 0;            // seconds
  bool _attachToCarPivotAnimation = false;      // the rig moves with the attached car

  double _endTime = -1;  // game time at which the next move begins
  std::string _lastPlayerAnimation;
};

// A random one of the names, and not `previous` unless there is no other.
std::string PickOtherMove(const std::vector<std::string>& names, const std::string& previous);

}  // namespace zr
