#pragma once

#include "platform/scene/object.h"

namespace zr {

class CarController;

// Pays the yards that its car drives into the score while the race's contest is about the longest distance. Counts from
// each start of the car or the contest; a jump of the car ends it until the next.
class CarDistanceManager : public Component {
 public:
  enum class DistanceUnits { Meters, Kilometers, Miles, Yards };
  static float ConvertDistance(float metres, DistanceUnits units);

  void OnCreated() override;
  void OnFrame() override;

 private:
  void Restart();
  void Measure();
  void Pay();

  Ref<CarController> _carController;
  bool _isRunning = false;  // the contest, with the car in it
  bool _distanceCountEnabled = false;
  float _distanceTravelled = 0;      // metres since the start
  float _lastDistanceTravelled = 0;  // paid for
  Vec3 _lastPosition;
  double _updateTimer = 0;  // time of the last payment, seconds
};

}  // namespace zr
