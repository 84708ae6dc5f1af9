/*
 * Creates the shared generator at its first use, seeded from std::random_device.
 */
#include "platform/maths/random.h"

#include <random>

namespace zr {

Random& Random::Shared() {
  static Random shared{std::random_device{}()};
  return shared;
}

}  // namespace zr
