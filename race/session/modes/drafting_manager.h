#pragma once

#include "foundation/startup/singletons.h"

namespace zr {

class CarController;

// The geometry of the slipstream behind a car and its strength by speed. Races don't use slipstreams: the manager
// switches itself off in its first physics step.
class DraftingManager : public SingletonDestructible<DraftingManager> {
 public:
  struct DraftingZone {
    Vec3 origin;                           // the middle of the car's rear face
    Vec3 horzDir, vertDir, longitudeDir;   // the car's right, up and back
    float horzLength = 0, vertLength = 0;  // metres to each side of the origin
  };

  // --- settings ---
  float horzExpand = 0.5f, vertExpand = 0.5f, longExpand = 10;  // metres beyond the car's box
  float speedToDraftingMul = 0, speedToDraftingAdd = 0;

  DraftingZone GetDraftingZone(const CarController& car) const;
  float SpeedToDraftingFactor(float speed) const {
    return Clamp01(speedToDraftingMul * speed + speedToDraftingAdd);
  }

  void OnStep() override { Object().SetActive(false); }
  static void Describe(FieldTable& table);
};

}  // namespace zr
