#pragma once

#include <string>

#include "platform/canvas/pointer.h"
#include "sound/sound_event.h"

namespace zr {

class GarageCarPlatform;

// Spins the car's platform: slowly by itself, with a sideways drag, and on after a fling. A tap leads to the car's screen.
// It stands on an area of a screen that catches touches. The spin is shared, so it goes on from screen to screen.
class GaragePlatformRotator : public Component, public DragHandler, public PointerClickHandler {
 public:
  Ref<GarageCarPlatform> Platform() const;
  SoundEvent& RotateSound() { return _rotateOnlyCurrentCar ? _rotateSoundIndividual : _rotateSoundGeneral; }

  void OnStarted() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnFrame() override;
  void OnBeginDrag(PointerEvent& event) override;
  void OnDrag(PointerEvent& event) override;
  void OnEndDrag(PointerEvent& event) override;
  void OnPointerClick(PointerEvent& event) override;
  static void Describe(FieldTable& table);

 private:
  void Turn(float degrees) const;
  bool IsCarAt(Vec2 pixel) const;

  // --- settings ---
  float _startSpeed = 0;         // degrees per second, when left alone
  float _dragSpeed = 420;        // degrees for the width of the screen
  float _decelerationSpeed = 2;  // per second; how fast a fling dies down
  bool _rotateOnlyCurrentCar = true;
  bool _openCar3DView = false;  // else a tap on the car opens its upgrade screen
  std::string _carsLayer = "Garage";
  float _angleRange = 60;  // degrees by which a drag may leave the horizontal
  SoundEvent _rotateSoundGeneral{"menu_car_swipe_general"},
      _rotateSoundIndividual{"menu_car_swipe_individual"};

  bool _isDrag = false;
  Ref<GarageCarPlatform> _platform;  // the one that was current at the start
  double _dragStartTime = 0;
  Vec2 _prevPos;  // pixels
};

}  // namespace zr
