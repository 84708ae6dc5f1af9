#pragma once

#include "platform/physics/physics.h"

namespace zr {

// The physics layers between which cars move.
struct CarLayers {
  static int Car() { return Number<0>("Cars"); }  // alive
  static int HugeCars() { return Number<1>("HugeCars"); }
  static int CrashCars() { return Number<2>("CrashCars"); }  // wrecks
  static int Phantom() { return Number<3>("PhantomCars"); }
  static uint32_t LayerMask() { return 1u << Car() | 1u << HugeCars(); }

 private:
  template <int which>
  static int Number(const char* name) {
    static const int number = Layers::Find(name);
    return number;
  }
};

}  // namespace zr
