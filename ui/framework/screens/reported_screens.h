#pragma once

#include <string>

// A screen that has one of these interfaces adds its subject to the "navigation" analytics event.

namespace zr {

class IActiveGameEventScreen {
 public:
  virtual ~IActiveGameEventScreen() = default;
  virtual std::string ActiveGameEvent() const = 0;  // may be empty
};

// For WaysToEarnResourcePopup.
class IResourceInfoScreen {
 public:
  virtual ~IResourceInfoScreen() = default;
  virtual std::string ResourceId() const = 0;
};

}  // namespace zr
