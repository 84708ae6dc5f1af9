#pragma once

#include <vector>

#include "platform/core/notification.h"
#include "platform/maths/curve.h"
#include "platform/scene/object.h"

namespace zr {

class CarController;
class Participant;

// The finishing sequence. A car that has crossed the line drifts on as a phantom, brakes and is frozen, while the camera
// swings around the player's car. Once the player's race has ended the other cars' sequences are cut short and the result
// follows. On the race server every sequence completes at once.
class RaceEndEffectProcessor {
 public:
  // --- settings; the curves run over 0..1 of the player's sequence ---
  // Degrees added to the camera.
  Curve horizontalRotationOverTimeNormalized, verticalRotationOverTimeNormalized;
  Curve offsetOverTimeNormalized;  // metres added to its distance
  float finishAnimDuration = 2;    // seconds; bots take longer
  float resultScreenDelay = 1;     // seconds

  Notification<Participant&> onParticipantFinished;  // its sequence is complete

  void AddFinishingCar(CarController& car);
  void ProcessFinish();  // once per physics step

  static void Describe(FieldTable& table);

 private:
  // The participant is kept beside the car, because a pooled car may have another racer by the next step.
  struct CarData {
    Ref<CarController> car;
    Ref<Participant> participant;
    double finishTime;  // physics time at which its sequence began

    bool HasCar() const;  // the participant still has that car, and it is whole
  };

  void AddRespawnedCars();
  void Animate(const CarData& data);
  void Complete(const CarData& data);
  void CutShort();
  float AnimDuration(const CarController& car) const;    // seconds
  float NormalizedTime(const CarController& car) const;  // 0 for a car that isn't finishing

  void AnimateCamera();
  void FollowLeader();
  void SetupCamera(CarController& car);
  void StartFinishCamera();

  std::vector<CarData> _finishingCars;
  std::vector<Ref<Participant>> _finishedParticipants;
  Ref<CarController> _currentCar;  // that the camera follows
  float _swing = 1;                // 1 if the camera swings round its left side, -1 the right one
  bool _finished = false;          // the sequences were cut short
  double _lastTimeCameraOrientation = 0;
};

}  // namespace zr
