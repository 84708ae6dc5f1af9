#pragma once

#include "platform/core/world_state.h"

namespace zr {

// How the difference between the rank of the player's car and the one that an offline race recommends changes his car
// and the bots.
struct RatingInfluence {
  bool isActive = false;
  float engineAccel = 1, nitroPower = 1, maxSpeed = 1;  // factors of the local player's car
  int botsLevelIncrease = 0;

  static RatingInfluence& Current() { return WorldState<RatingInfluence>(); }
  static void Calculate();  // for the race that is about to start
  static void Reset() { Current() = {}; }
  static int CalculateDeltaRating(int recommendedRank);  // the player's current car against it
  static int MissingRank();  // of the player's current car in the selected race; 0 where that recommends none
};

}  // namespace zr
