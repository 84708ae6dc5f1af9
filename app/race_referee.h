#pragma once

#include <atomic>
#include <string>

namespace zr {

// Watches a race that runs without a player, and judges whether it went as it should.
class RaceReferee {
 public:
  RaceReferee();
  ~RaceReferee();

  bool IsOver();          // asked after every frame
  void Conclude() const;  // prints the standings; throws std::runtime_error when the race didn't end properly

 private:
  std::atomic<int> _errors = 0;  // lines come from any thread
  int _logListener;
  bool _hasBegun = false;
  std::string _standings;  // as of the last frame after the player's finish
  std::string _failure = "The program ended before the race";
  double _finishedAt = 0;  // game time
};

}  // namespace zr
