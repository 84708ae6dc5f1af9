#pragma once

#include <deque>
#include <map>

#include "platform/input/input.h"
#include "platform/maths/random.h"

namespace zr {

class CarBoostInputManager;
class CarController;

// What a player has learnt. Most steer only for nitro and gates, because cars keep to the road by themselves.
struct DrivingSkills {
  int charges = 0;                  // that he saves up to burn them at once; 0: he burns none
  bool steersThroughBends = false;  // holds the arrow in each, as other games want it
  bool drifts = false, flashesNitro = false, seeksPrizes = false, startsWell = false;
  bool isClumsy = false;  // reacts late, steers too much, drifts at random and forgets his nitro
};

// Drives the local player's car as somebody at the keyboard does: it presses the keys a moment after it has seen why, and
// now and then it looks elsewhere.
class KeyDriver {
 public:
  KeyDriver(const DrivingSkills& skills, uint32_t seed);
  ~KeyDriver();

  void OnFrame();

 private:
  struct Press {
    double time;
    Key key;
    bool isDown;
  };

  void Hold(Key key, bool isDown);
  void Decide(CarController& car);
  void Rev(CarController& car);
  void BurnNitro(CarBoostInputManager& nitro);
  void DriftThroughBends(const CarController& car);
  void DriftAtRandom();
  void SteerThroughBends(const CarController& car);
  void Steer(const CarController& car);

  const DrivingSkills _skills;
  Random _random;
  const double _reactionSeconds;
  const float _misjudgement;  // of the moment to rev, in seconds
  std::map<Key, bool> _isHeld;
  std::deque<Press> _presses;  // that are still on the way to the fingers
  // Seconds of game time.
  double _looksAwayFrom = 0, _looksBackFrom = 0;
  double _tapsEnd = 0, _nitroFrom = 0;
  double _steersUntil = 0;
  float _steersTo = 0;  // metres to the right
  double _driftsFrom = 0, _driftsUntil = 0;
};

}  // namespace zr
