#pragma once

namespace zr {

// How a difference between the player's rating and the race's changes his car and the bots. Neutral until the rating
// is compared.
struct RatingInfluence {
  bool isActive = false;
  float engineAccel = 1, nitroPower = 1, maxSpeed = 1;  // factors of the local player's car
  int botsLevelIncrease = 0;

  static inline RatingInfluence& Current() {
    static RatingInfluence current;
    return current;
  }
};

}  // namespace zr
