#pragma once

#include <string>

#include "foundation/upward.h"

namespace zr {

// The name under which the screens show the local player.
class PlayerName {
 public:
  class Absent;
  virtual ~PlayerName() = default;

  virtual std::string PlayerNameForUI() const = 0;
};

class PlayerName::Absent : public PlayerName {
  std::string PlayerNameForUI() const override { return {}; }
};

}  // namespace zr
