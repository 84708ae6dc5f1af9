#pragma once

#include "graphics/cameras/car_camera.h"

namespace zr {

// Stands close to the player's car during the countdown and trembles with its engine. Attaching it opens the start
// minigame and cuts the countdown short.
class CarCameraCountdown : public CarCamera {
 public:
  Vec3 positionOffset;       // metres along the car's axes
  Vec3 rotation;             // degrees, added to the car's
  Curve shakeAmpOverRpm;     // degrees of yaw over the minigame's needle
  Curve shakePeriodOverRpm;  // seconds; must stay above 0
  Curve waveCurve;           // one period

  static void Describe(FieldTable& table);

 protected:
  void UpdateCamera(float dt, float dtUnscaled) override;
  void OnCarAttach() override;
  void OnCarSwitch() override {}
  void OnCarDetach() override;

 private:
  void SetRpm(float rpm) { _rpm = rpm; }
  void OnAccelerateButton(bool accelerate);

  float _rpm = 0;
  float _time = 0;  // phase of the wave
};

}  // namespace zr
