#pragma once

#include <functional>

#include "foundation/upward.h"

namespace zr {

// The screen of the collections, which is also the player's profile.
class CollectionScreens {
 public:
  class Absent;
  virtual ~CollectionScreens() = default;

  virtual void Open(std::function<void()> onOpened) = 0;
};

class CollectionScreens::Absent : public CollectionScreens {
  void Open(std::function<void()> onOpened) override { onOpened(); }
};

}  // namespace zr
