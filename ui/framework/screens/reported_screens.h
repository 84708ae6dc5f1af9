#pragma once

#include <string>

namespace zr {

// A screen that shows a game event, which the "navigation" analytics event then names.
class IActiveGameEventScreen {
 public:
  virtual ~IActiveGameEventScreen() = default;
  virtual std::string ActiveGameEvent() const = 0;  // may be empty
};

}  // namespace zr
