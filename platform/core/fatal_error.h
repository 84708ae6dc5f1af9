#pragma once

#include <stdexcept>

namespace zr {

// The program can't go on, for instance because the track of the race is damaged. Thrown by a hook or a routine, it
// doesn't end only that: World::Frame throws it once more, and nothing is created in that world any more.
class FatalError : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
};

}  // namespace zr
